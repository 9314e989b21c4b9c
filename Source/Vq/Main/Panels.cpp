#include "Vq/Main/Panels.h"

#include "Vq/Ui/Game/AgentText/At.h"
#include "Vq/Ui/Game/Attributes/AttribFrame.h"
#include "Vq/Ui/Game/AutoTourn/AtnMain.h"
#include "Vq/Ui/Game/Book/BkMain.h"
#include "Vq/Ui/Game/Chat/GmChat.h"
#include "Vq/Ui/Game/Commanders/GmCommander.h"
#include "Vq/Ui/Game/Compass/Compass.h"
#include "Vq/Ui/Game/Credits/Credits.h"
#include "Vq/Ui/Game/Effects/GmEffect.h"
#include "Vq/Ui/Game/Feat/FeatBoard.h"
#include "Vq/Ui/Game/Friends/GmAnnouncement.h"
#include "Vq/Ui/Game/Friends/GmFriendsList.h"
#include "Vq/Ui/Game/Friends/GmPerson.h"
#include "Vq/Ui/Game/Guild/GuildContext.h"
#include "Vq/Ui/Game/Help/GmHelpGuide.h"
#include "Vq/Ui/Game/Help/GmHelpRecent.h"
#include "Vq/Ui/Game/Hud/GmCameraSwipeZone.h"
#include "Vq/Ui/Game/Hud/GmLevelProgress.h"
#include "Vq/Ui/Game/Hud/GmMissionProgress.h"
#include "Vq/Ui/Game/Hud/GmMissionStatus.h"
#include "Vq/Ui/Game/Hud/GmMonitors.h"
#include "Vq/Ui/Game/Inventory/GmInventory.h"
#include "Vq/Ui/Game/ItemParts/GmTipItem.h"
#include "Vq/Ui/Game/Looks/GmDye.h"
#include "Vq/Ui/Game/Looks/GmHairStyle.h"
#include "Vq/Ui/Game/Looks/GmMercenaryRoster.h"
#include "Vq/Ui/Game/Map/GmMapWindow.h"
#include "Vq/Ui/Game/Map/GmMaps.h"
#include "Vq/Ui/Game/Merchant/GmMerchant.h"
#include "Vq/Ui/Game/Merchant/VnFrame.h"
#include "Vq/Ui/Game/Missions/GmMatch.h"
#include "Vq/Ui/Game/Missions/GmReward.h"
#include "Vq/Ui/Game/Missions/GmSelectMission.h"
#include "Vq/Ui/Game/Notices/GmCinematicEffects.h"
#include "Vq/Ui/Game/Notices/GmLabel.h"
#include "Vq/Ui/Game/Notices/GmNotices.h"
#include "Vq/Ui/Game/Notices/GmPromotion.h"
#include "Vq/Ui/Game/Notices/GmUnlockBlurb.h"
#include "Vq/Ui/Game/Observe/ObControls.h"
#include "Vq/Ui/Game/Observe/ObGameSelect.h"
#include "Vq/Ui/Game/Panels/GmCommanderMsg.h"
#include "Vq/Ui/Game/Panels/GmInventoryMsg.h"
#include "Vq/Ui/Game/Panels/GmMapMsg.h"
#include "Vq/Ui/Game/Panels/GmPartyMsg.h"
#include "Vq/Ui/Game/Panels/GmSkillMsg.h"
#include "Vq/Ui/Game/Panels/GmStartMenuMsg.h"
#include "Vq/Ui/Game/Panels/GmTalkMsg.h"
#include "Vq/Ui/Game/Panels/GmTradeMsg.h"
#include "Vq/Ui/Game/Party/GmParty.h"
#include "Vq/Ui/Game/Party/GmPartyContext.h"
#include "Vq/Ui/Game/Party/PtBattleGuide.h"
#include "Vq/Ui/Game/Party/PtMinionRoster.h"
#include "Vq/Ui/Game/Party/PtObservedParties.h"
#include "Vq/Ui/Game/Party/PtSearch.h"
#include "Vq/Ui/Game/PvpItem/PvpItem.h"
#include "Vq/Ui/Game/Quest/QuestLog.h"
#include "Vq/Ui/Game/Quest/QuestTracker.h"
#include "Vq/Ui/Game/Score/ScoreChartTop.h"
#include "Vq/Ui/Game/Score/ScoreSummary.h"
#include "Vq/Ui/Game/Skills/Bar/GmSkBar.h"
#include "Vq/Ui/Game/Skills/Deck/GmDeckBuilder.h"
#include "Vq/Ui/Game/Skills/Learn/GmSkLearn.h"
#include "Vq/Ui/Game/Skills/List/GmCtlSkListContext.h"
#include "Vq/Ui/Game/Skills/Monitor/GmSkMonitor.h"
#include "Vq/Ui/Game/Status/GmAgentStatus.h"
#include "Vq/Ui/Game/Talk/GmAgentDialogue.h"
#include "Vq/Ui/Game/Talk/GmNpc.h"
#include "Vq/Ui/Game/Templates/TemplatesDialogs.h"
#include "Vq/Ui/Game/Trade/GmTrade.h"
#include "Vq/Ui/Game/Weapons/GmWeaponBar.h"
#include "Vq/Ui/Options/Options.h"

// Vq/Ui/Game/Panels/GmPanels.h says what each row takes.
GmPanels ModulesGetPanels() {
    GmPanels panels;
    panels.dialogs = {
        {DLG_ANNOUNCEMENT, &GmAnnouncementProc},
        {DLG_ATTRIBUTES, &AttribFrameProc},
        {DLG_AUTO_TOURN, &AtnMainProc},
        {DLG_DECK_BUILDER, &GmDeckBuilderProc},
        {DLG_DYE, &GmDyeProc},
        {DLG_FEAT_BOARD, &FeatBoardProc},
        {DLG_FRIENDS, &GmFriendsListProc},
        {DLG_GUILD, &GuildContextProc},
        {DLG_HAIR_STYLE, &GmHairStyleProc},
        {DLG_HELP_GUIDE, &GmHelpGuideProc},
        {DLG_INVENTORY, &InvProc},
        {DLG_INV_ACCOUNT, &InvAccountProc},
        {DLG_INV_AGGREGATE, &InvAggregateProc},
        {DLG_INV_AUXILIARY, &InvAuxProc},
        {DLG_INV_EQUIP_SET, &InvEquipSetProc},
        {DLG_INV_UPGRADE, &InvUpgradeProc},
        {DLG_MAP_WINDOW, &GmMapWindowProc},
        {DLG_MERCENARY_ROSTER, &GmMercenaryRosterProc},
        {DLG_NPC_INTERACT, &GmNpcProc},
        {DLG_OBSERVE_SELECT, &ObGameSelectProc},
        {DLG_PARTY_BATTLE, &PtBattleGuideProc},
        {DLG_PARTY_CONTEXT_MENU, &GmPartyContextProc},
        {DLG_PARTY_MINIONS, &PtMinionRosterProc},
        {DLG_PARTY_SEARCH, &PtSearchProc},
        {DLG_PET_COMMANDER, &GmPetCommanderProc},
        {DLG_PVP_ITEM_CREATE, &PvpItemCreateProc},
        {DLG_QUEST, &QuestLogProc},
        {DLG_SALVAGE, &InvSalvageProc},
        {DLG_SCORE_CHART, &ScoreChartTopProc},
        {DLG_SELECT_MISSION, &GmSelectMissionProc},
        {DLG_SKILL_CAPTURE, &GmSkCaptureProc},
        {DLG_SKILL_PLACE, &GmSkPlaceProc},
        {DLG_SKILL_TOME, &GmSkTomeProc},
        {DLG_TEMPLATES_CODE_EQUIP, &TemplatesCodeProc},
        {DLG_TEMPLATES_CODE_SKILL, &TemplatesCodeProc},
        {DLG_TEMPLATES_LOAD_EQUIP, &TemplatesLoadProc},
        {DLG_TEMPLATES_LOAD_SKILL, &TemplatesLoadProc},
        {DLG_TEMPLATES_MANAGE, &TemplatesManageProc},
        {DLG_TEMPLATES_SAVE_EQUIP, &TemplatesSaveProc},
        {DLG_TEMPLATES_SAVE_SKILL, &TemplatesSaveProc},
        {DLG_TRADE, &GmTradeProc},
        {DLG_MERCHANT, &VnFrameProc},
        {DLG_MERCHANT_TALK, &VnFrameProc},
        {DLG_VOTE, &GmVoteProc},
    };
    for (const GmDialog<>& hero : DLG_HERO_COMMANDERS) panels.dialogs.Add({hero, &GmAgentCommanderProc});
    for (const GmDialog<AgentId>& pet : DLG_HERO_PET_COMMANDERS)
        panels.dialogs.Add({pet, &GmPetCommanderProc});
    panels.menu = {&START_MENU_GAME_MENU, &START_MENU_OPTIONS, &START_MENU_WORLD_MAP, &START_MENU_PARTY,
                   &START_MENU_LEAVE_OBSERVER};

    // Conversations
    panels.spokenLine = &GmAgentDialogueProc;

    // Skills and templates
    panels.skillBar = [] { return GmChild(GmSkBarProc(), GmSkBarGetHudStyles()); };
    panels.whileInView.Add(GmDeckBuilderJoin);
    panels.whileInView.Add(GmSkLearnJoin);
    panels.whileLoggedIn.Add(GmCtlSkListContextCreate);
    panels.whileInView.Add(GmCtlSkListContextFollowRanks);
    panels.skillMonitor = &GmSkMonitorProc;
    panels.skillWarmup = &GmSkWarmupProc;
    panels.whileInView.Add(TemplatesJoin);

    // The HUD, the chat and texts over agents
    panels.chat = &GmChatProc;
    panels.health = GmAgentStatusGetHealthBar;
    panels.energy = GmAgentStatusGetEnergyBar;
    panels.targetStatus = {&GmAgentStatusProc, AGENT_STATUS_STYLE_SHOW_HEALTH};
    panels.agentName = {&GmAgentDollLabelProc, AGENT_LABEL_STYLE_NO_LEVEL};
    panels.levelProgress = &GmLevelProgressProc;
    panels.effects = {&GmEffectProc, GM_EFFECT_STYLE_FILL};
    panels.upkeep = {&GmEffectProc, GM_EFFECT_STYLE_FILL | GM_EFFECT_STYLE_UPKEEP};
    panels.damageMonitor = &GmDmgMonitorProc;
    panels.missionProgress = &GmMissionProgressProc;
    panels.missionStatus = &GmMissionStatusProc;
    panels.swipeZone = &GmCameraSwipeZoneProc;
    panels.whileInView.Add(GmAnimJoin);
    panels.perf = &GmPerfProc;
    panels.notifyText = &GmNotifyTextProc;
    panels.hint = &GmHintProc;
    panels.blurbs = &GmBlurbListProc;
    panels.unlockBlurb = &GmUnlockBlurbProc;
    panels.whileInView.Add(GmPromotionJoin);
    panels.whileInView.Add(GmRewardJoin);
    panels.whileInView.Add(GmMatchJoin);
    panels.whileLoggedIn.Add(GmHelpRecentCreate);
    panels.whileInView.Add(GmHelpRecentJoin);
    panels.cinematicEffects = &GmCinematicEffectsProc;
    panels.screenFlash = &GmOverlayProc;
    panels.whileInView.Add(GmLabelJoin);
    panels.namePlate = &AtNameProc;
    panels.partyLabel = &AtPartyProc;
    panels.speechBubble = &AtMonologProc;
    panels.agentGlyph = &AtImageProc;
    panels.floatingText = &AtFloatProc;
    panels.modelText = &AtModelTextProc;
    panels.floatingNumber = &AtModelNumberProc;
    panels.onRender.Add(AtUpdate);

    // Maps
    panels.compass = &CompassProc;
    panels.whileInView.Add(GmMapsJoin);

    // Items and merchants
    panels.whileInView.Add(GmBagsJoin);
    panels.whileInView.Add(GmDropJoin);
    panels.whileInView.Add(GmKitsJoin);
    panels.whileInView.Add(GmTradeJoin);
    panels.whileInView.Add(GmMerchantJoin);
    panels.itemTip = {&GmTipItemProc, TIP_ITEM_STYLE_WEARER_LEVEL};
    panels.weaponBar = &GmWeaponBarProc;
    panels.bundle = &GmBundleProc;

    // Parties, battles and observing
    panels.whileInView.Add(GmPartyJoin);
    panels.whileInView.Add(GmPartyMissionsJoin);
    panels.whileInView.Add(GmCommandersJoin);
    panels.observeAuto = &ObControlsProc;
    panels.observedParties = &PtObservedPartiesHudProc;
    panels.whileInView.Add(AtnJoin);
    panels.whileInView.Add(ScoreSummaryJoin);

    // The character, friends and guilds
    panels.whileInView.Add(CreditsJoin);
    panels.taskTracker = &QuestTaskTrackerProc;
    panels.whileLoggedIn.Add(GuildContextCreate);
    panels.whileLoggedIn.Add(GmPersonCreate);
    panels.whileInView.Add(GmPersonJoin);
    panels.whileInView.Add(GmAnnouncementJoin);
    panels.whileInView.Add(FeatBoardJoin);
    panels.book = &BkMainProc;

    // For developers
    panels.devSound = &DlgDevSoundProc;
    panels.devText = &DlgDevTextProc;

    return panels;
}
