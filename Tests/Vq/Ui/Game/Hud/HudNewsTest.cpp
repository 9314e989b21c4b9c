// What the herald's news bring up: unlocks, rewards, promotions and the rest. And the windows around
// missions.

#include "Base/Rtl/Str.h"
#include "Base/Rtl/Time.h"
#include "Engine/Controls/Edit/CtlEdit.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Net/Msg/MsgChannel.h"
#include "Sandbox/Server/Char/Discoveries.h"
#include "Sandbox/Server/Char/Factions.h"
#include "Sandbox/Server/Char/Progress.h"
#include "Sandbox/Server/Fight/Buffs.h"
#include "Sandbox/Server/Fight/Harm.h"
#include "Sandbox/Server/Match/Assets.h"
#include "Sandbox/Server/Story/Assets.h"
#include "Sandbox/Server/Story/Quest.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Chat/ChatLog.h"
#include "Vq/Comm/CommCli.h"
#include "Vq/Const/ConstChar.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Pref/PrefTable.h"
#include "Vq/Protocol/CharTalkMsg.h"
#include "Vq/Protocol/MissionEntryMsg.h"
#include "Vq/Protocol/MissionPlayMsg.h"
#include "Vq/Protocol/PartyMsg.h"
#include "Vq/Ui/Controls/UiCtlUrl.h"
#include "Vq/Ui/Game/Camera/GmCam.h"
#include "Vq/Ui/Game/Help/GmHelpGuide.h"
#include "Vq/Ui/Game/Help/GmHelpRecent.h"
#include "Vq/Ui/Game/Missions/GmSelectMission.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"
#include "Vq/Ui/Game/Panels/GmNoticeMsg.h"
#include "Vq/Ui/Game/Panels/GmPartyMsg.h"
#include "Vq/Ui/Game/Panels/GmTalkMsg.h"
#include "Vq/Ui/Msg/UiMsgAgentView.h"
#include "Vq/Ui/Msg/UiMsgCharWorld.h"
#include "Vq/Ui/Msg/UiMsgGame.h"
#include "Vq/Ui/Msg/UiMsgHud.h"
#include "Vq/Ui/Msg/UiMsgParty.h"
#include "Vq/Ui/Msg/UiMsgRoot.h"
#include "Vq/Ui/Screen/UiScreens.h"
#include "Vq/Ui/Settings/UiSettings.h"

namespace {

class News : public testing::Test {
protected:
    void Ask(std::initializer_list<TextId> replies, EFolk whom = FOLK_HERALD) {
        if (!stage.GetDialog(DLG_NPC_INTERACT)) stage.TalkTo(whom);
        stage.Reply(replies);
    }
    size_t CountNotices() const { return notices.size(); }

    CPlayStage stage;
    UiTest& ui = stage.ui;
    const std::vector<UiChatText>& notices = ui.Spy(UI_MSG_CHAT_TEXT);
};

TEST_F(News, UnlocksTakeTurnsAndAreWrittenDownWhenTheyShow) {
    Ask({TEXT_HERALD_NEWS, TEXT_NEWS_UNLOCKS, TEXT_NEWS_SKILL, TEXT_NEWS_UPGRADE, TEXT_NEWS_HERO,
         TEXT_NEWS_PLACE});
    EXPECT_TRUE(DiscoveriesCanTravelTo(stage.client.GetPlayer(), MISSION_RUIN));
    ui.Key(KEY_ESCAPE);
    for (const char* picture : {"HudUnlockSkill", "HudUnlockUpgrade", "HudUnlockHero", "HudUnlockPlace"}) {
        const size_t before = CountNotices();
        ASSERT_TRUE(stage.WaitFor([&] { return ui.Shows("GmUnlockBlurb"); })) << picture;
        stage.Wait(1.5f);
        EXPECT_LE(CountNotices(), before + 1) << picture;
        EXPECT_EQ(ui.Audit(), "") << picture;
        stage.Photograph(picture);
        ui.Find("GmUnlockBlurb").DoubleClick();
    }
    EXPECT_TRUE(stage.WaitFor([&] { return !stage.GetChild(CONTROL_UNLOCK_BLURB); }));
}

TEST_F(News, RewardsAreShownWithTheirEmblemAndEnd) {
    Ask({TEXT_HERALD_NEWS, TEXT_NEWS_REWARDS});
    const std::pair<TextId, const char*> rewards[] = {{TEXT_NEWS_QUEST, "HudRewardQuest"},
                                                      {TEXT_NEWS_OLD_QUEST, "HudRewardLogged"},
                                                      {TEXT_NEWS_MEDALS, "HudRewardMedals"},
                                                      {TEXT_NEWS_GOAL, "HudRewardGoal"},
                                                      {TEXT_NEWS_CLEARED, "HudRewardCleared"}};
    for (const auto& [reply, picture] : rewards) {
        Ask({reply});
        EXPECT_TRUE(ui.Shows("GmReward"));
        stage.Wait(1.5f);
        EXPECT_EQ(ui.Audit(), "") << picture;
        stage.Photograph(picture);
    }
    stage.Wait(10);
    EXPECT_FALSE(stage.GetChild(CONTROL_REWARD));

    // Without texts, only the emblem holds the screen.
    for (const bool isHardMode : {false, true}) {
        MsgChannelGet().Deliver(PartyMsgHardMode{isHardMode});
        for (const auto& [message, completion, picture] :
             {std::tuple{&UI_MSG_MISSION_MEDAL, UiCompletion{.rewards = {}, .medal = 1}, "HudEmblemMedal"},
              {&UI_MSG_MISSION_COMPLETE, UiCompletion{.rewards = {}, .goalsBefore = 1, .goalsGained = 2},
               "HudEmblemGoal"}}) {
            FrameBroadcastMsg(*message, completion);
            stage.Wait(2.5f);
            EXPECT_TRUE(stage.GetChild(CONTROL_REWARD)) << picture << isHardMode;
            stage.Photograph(picture + std::to_string(isHardMode));
            stage.Wait(8);
            EXPECT_FALSE(stage.GetChild(CONTROL_REWARD)) << picture << isHardMode;
        }
    }
}

TEST_F(News, TheQuestIsRewardedAndTheTourSkipped) {
    Ask({TEXT_CAPTAIN_ASK, TEXT_CAPTAIN_ACCEPT}, FOLK_CAPTAIN);
    stage.Travel(MISSION_COUNTRY);
    for (uint32_t wolf = 0; wolf < QUEST_WOLF_COUNT; ++wolf)
        HarmKill(stage.AddAhead(FOLK_WOLF, 300, TEAM_MONSTERS), &stage.GetOwn());
    stage.Travel(MISSION_TOWN);
    Ask({TEXT_CAPTAIN_REWARD}, FOLK_CAPTAIN);
    stage.Wait(1);
    const std::u16string reward = StrPrintf(u"1,800 experience and %u gold", QUEST_GOLD);
    EXPECT_EQ(ui.Find("GmReward/CtlTextMl").GetText(), reward);
    stage.Photograph("HudQuestDone");
    EXPECT_FALSE(CharCliQuestGetActive());

    stage.Reply({TEXT_SAY_FAREWELL});
    Ask({TEXT_ELDER_ASK_TOUR}, FOLK_ELDER);
    ASSERT_TRUE(stage.WaitFor([&] { return ui.Shows("GmCinematicSkipButton"); }));
    stage.Wait(1.5f);
    EXPECT_FALSE(ui.Shows("GmSkBar"));
    stage.Photograph("HudTour");
    ui.Find("GmCinematicSkipButton").Click();
    EXPECT_TRUE(stage.WaitFor([&] { return !ui.Shows("GmOverlay") && ui.Shows("GmSkBar"); }, 2));
    stage.Wait(1);
    stage.Photograph("HudTourSkipped");
}

TEST_F(News, TheRestIsShownOnceEachAndLeavesNothing) {
    Ask({TEXT_HERALD_NEWS, TEXT_NEWS_WORDS, TEXT_NEWS_NOTICE, TEXT_NEWS_BLURBS, TEXT_NEWS_HINT,
         TEXT_NEWS_COUNTDOWN, TEXT_NEWS_SPIRITS});
    std::map<std::string, const char*> awaited = {{"GmNotifyText", "HudNewsNotice"},
                                                  {"GmBlurbList/CtlTextMl", "HudNewsBlurbs"},
                                                  {"GmHint/GmCtlSkImage", "HudNewsHint"}};
    ui.Key(KEY_ESCAPE);
    for (int second = 0; second < 60 && !awaited.empty(); ++second) {
        stage.Wait(1);
        std::erase_if(awaited, [&](const auto& notice) {
            if (!ui.Shows(notice.first)) return false;
            stage.Wait(0.5f);
            EXPECT_EQ(ui.Audit(), "") << notice.first;
            stage.Photograph(notice.second);
            return true;
        });
    }
    EXPECT_TRUE(awaited.empty());
    stage.Wait(12);
    for (const char* kind : {"GmNotifyText", "GmHint"}) EXPECT_FALSE(ui.Shows(kind)) << kind;
}

TEST_F(News, APromotionCountsDownAndLeadsToTheShop) {
    constexpr uint32_t itemOfRetailers = 68;
    NetAccountItems items;
    items.items.Add({.kind = itemOfRetailers, .count = 1});
    EventPost(NET_EVENT_ACCOUNT_ITEMS, items);
    Ask({TEXT_HERALD_NEWS, TEXT_NEWS_WORDS, TEXT_NEWS_OFFER});
    stage.Wait(1);
    EXPECT_EQ(ui.Audit(), "");
    stage.Photograph("HudPromotion");
    const std::u16string before = ui.Find("GmPromotion").GetText();
    stage.Wait(61);
    EXPECT_NE(ui.Find("GmPromotion").GetText(), before);
    ui.Find("GmPromotion/CtlTextBtn").Click();
    ui.FindText(u"OK").Click();
    EXPECT_EQ(stage.client.openedAddresses.size(), 1u);

    // The game's own store is closed.
    EventPost(NET_EVENT_ACCOUNT_ITEMS, {});
    Ask({TEXT_NEWS_OFFER});
    EXPECT_TRUE(ui.Shows("GmPromotion"));
    EXPECT_FALSE(ui.Shows("GmPromotion/CtlTextBtn"));

    UiScreens screens = UiScreensGet();
    screens.isStoreOpen = true;
    UiScreensSet(screens);
    Ask({TEXT_NEWS_OFFER});
    ui.Find("GmPromotion/CtlTextBtn").Click();
    EXPECT_FALSE(ui.Shows("GmPromotion"));
    EXPECT_FALSE(FrameBroadcastMsg(UI_MSG_QUERY_STORE_WANTED));
    ui.FindText(u"OK").Click();
    EXPECT_TRUE(FrameBroadcastMsg(UI_MSG_QUERY_STORE_WANTED));
    EXPECT_TRUE(stage.WaitFor([&] { return UiGetState() == UI_STATE_PREGAME_CHAR_SELECT; }));
}

TEST_F(News, TheTeamsOfAMatchIntroduceThemselves) {
    stage.Travel(MISSION_ARENA);
    ASSERT_TRUE(ui.Shows("GmMatch"));
    stage.Wait(3.5f);
    EXPECT_EQ(ui.Audit(), "");
    stage.Photograph("HudMatch");
    stage.Wait(12);
    EXPECT_FALSE(ui.Shows("GmMatch"));
}

TEST_F(News, WhatAFoeDoesAtOnceCoversNeitherHimNorTheScores) {
    stage.Travel(MISSION_ARENA);
    const AgentId foe = stage.AddAhead(FOLK_BANDIT, 300, TEAM_MONSTERS).agent;
    const uint32_t skill = CharCliSkillbarGetSlot(CharCliAgentGetControlled(), 0).skill.skill;
    AvSetTarget(foe);
    FrameBroadcastMsg(UI_MSG_SKILL_USED, {foe, skill});
    stage.Wait(0.3f);
    stage.Photograph("HudFoesSkill");
    const RectF use = ui.Find("GmSkMonitor/GmCtlSkProgress").GetRect();
    for (const uint32_t part : {CONTROL_TARGET, CONTROL_SCORE_SUMMARY, CONTROL_MISSION_STATUS}) {
        const FrameId frame = stage.GetChild(part);
        ASSERT_TRUE(frame) << part;
        const RectF shared = MathRectIntersect(use, FrameGetScreenRect(frame));
        EXPECT_TRUE(std::min(shared.Width(), shared.Height()) < 0.5f) << part;
    }
}

TEST_F(News, TheHudAgreesWithTheServerThroughAFight) {
    stage.Travel(MISSION_COUNTRY);
    CActor& own = stage.GetOwn();
    const auto compare = [&](const char* when) {
        stage.Wait(0.5f);
        const std::u16string shown = ui.Find("StatHealth").GetText();
        std::u16string_view health = shown;
        EXPECT_NEAR(StrToUnsigned(health).value_or(0), BodyGetHealth(own), 3) << when;
    };
    CActor& wolf = stage.AddAhead(FOLK_WOLF, 150, TEAM_MONSTERS);
    HarmDamage(own, &wolf, 40);
    compare("after a blow");

    uint32_t upkept = 1;
    while (upkept < SKILLS && ConstSkillGetData(upkept).values[2].low != SKILL_VALUE_UPKEEP) ++upkept;
    BuffAdd(own, own, ConstSkillGetData(upkept), 5, 0);
    stage.Wait(1);
    ui.Find("GmEffectSkillIcon").Hover();
    ui.Find("GmEffectUpkeepIcon").DoubleClick();
    stage.Wait(0.5f);
    EXPECT_FALSE(BuffHas(own, upkept));
    EXPECT_FALSE(ui.Shows("GmEffectUpkeepIcon") || ui.Shows("GmEffectSkillIcon"));

    HarmKill(own, &wolf);
    compare("dead");
    HarmRaise(own, 0.5f);
    compare("risen");
    ProgressGainExperience(*own.player, 2500);
    stage.Wait(0.5f);
    EXPECT_EQ(ui.Find("LevelProgress").GetText().find(StrPrintf(u"Level %u", BodyOf(own).level)), 0u);
    // "Spend Your Points" shows until it is pressed, or no points are left.
    const auto showsSpend = [&] { return ui.Shows("LevelProgress/UiCtlBtn"); };
    PrefSetFlag(PREF_FLAG_HINT_ATTRIBUTES, true);
    EXPECT_TRUE(showsSpend());
    MsgChannelGet().Deliver(CharMsgAttribPointsAvail{CharCliAgentGetControlled(), 0});
    EXPECT_FALSE(showsSpend());
    PrefSetFlag(PREF_FLAG_HINT_ATTRIBUTES, true);
    ui.Find("LevelProgress/UiCtlBtn").Click();
    EXPECT_FALSE(showsSpend());
    stage.Travel(MISSION_TOWN);
    EXPECT_FALSE(showsSpend());
}

// The view of the old map says that it goes, which must not end the game.
TEST_F(News, AnotherMapOfTheSameGameComesBehindALoadingScreen) {
    CPlayer& player = stage.client.GetPlayer();
    const AgentId agent = player.GetActor()->agent;
    const PlaceInfo& place = PLACES[PLACE_HARBOUR];
    player.game.GetMoves().RemoveViewer(player);
    MsgConnSend(player, MissionMsgChangeMap{
                            {.player = player.id, .mission = MISSION_HAVEN, .map = MISSION_MAP_OUTPOST},
                            {place.fileId, place.start.at},
                            player.GetName(),
                            0});
    ui.Wait(1);
    ASSERT_EQ(UiGetState(), UI_STATE_LOADING);
    EXPECT_EQ(ui.Audit(), "");
    player.game.GetMoves().AddViewer(player);
    MsgConnSend(player, AgentMsgValue{agent, CHAR_CONTROL_TAKE | CHAR_CONTROL_NEW_PLAYER});
    stage.WaitForMap(MISSION_HAVEN);
    EXPECT_EQ(AvGetControlledAgent(), agent);
    stage.Wait(1);
    stage.Photograph("HudOtherMap");
    ui.ForgiveErrors("PathGetProp");  // some stand on what only the town has
}

TEST_F(News, AnArrivalIsNamedAlsoWhereAGuildMayHoldThePlace) {
    for (const uint32_t mission : {MISSION_HAVEN, MISSION_TOWN}) {
        ASSERT_TRUE(TravelSend(stage.client.GetPlayer(), {mission}));
        stage.WaitForMap(mission);
        EXPECT_TRUE(stage.WaitFor([&] { return ui.Shows("GmLabel/0"); })) << mission;
        EXPECT_EQ(ui.Find("GmLabel/0").GetText(),
                  ui.Decode(TextEncodeId(ConstMissionGetClientData(mission).name)));
    }
}

TEST_F(News, NamesFollowATurningCameraAtOnceAndRestWithIt) {
    stage.Travel(MISSION_COUNTRY);
    std::vector<AgentId> hounds;
    for (const float distance : {240.0f, 243.0f, 246.0f})
        hounds.push_back(stage.AddAhead(FOLK_HOUND, distance, TEAM_PLAYERS).agent);
    ui.KeyDown(KEY_ALT);
    stage.Wait(2);
    const auto locate = [&] {
        std::vector<RectF> names;
        for (const AgentId hound : hounds)
            names.push_back(FrameGetScreenRect(stage.GetChild(CONTROL_NAME_FIRST + hound)));
        return names;
    };
    const std::vector<RectF> first = locate();
    for (int frame = 0; frame < 30; ++frame) {
        ui.Step(16);
        EXPECT_EQ(locate(), first) << frame;
    }
    for (int frame = 0; frame < 10; ++frame) {
        GmCamRotate(CAM_ROTATE_ANGLES, {30, 0}, 720);
        ui.Step(16);
        const std::vector<RectF> names = locate();
        for (size_t i = 0; i < names.size(); ++i) {
            const Coord3f feet = AvGetPosition(hounds[i]);
            EXPECT_NEAR((names[i].x0 + names[i].x1) / 2, stage.GetScreenPoint(Coord2f{feet.x, feet.y}).x, 2);
        }
    }
    EXPECT_GT(std::abs(locate()[0].x0 - first[0].x0), 50);
}

TEST_F(News, AMissionIsChosenByHandOrByLot) {
    PartyMissionChoice choice;
    choice.missions = {MISSION_ARENA, MISSION_RUIN, MISSIONS - 1};
    choice.foes.Add({70, TEXT_NEWS_QUEST.id, TEXT_NEWS_GREETS.id});
    choice.foes.Add({71, TEXT_NEWS_GOAL.id, TEXT_NEWS_WHICH.id});
    const auto& chosen = ui.Spy(SELECT_MISSION_NOTIFY_CHOSEN);
    const RectF place = {300, 100, 820, 640};
    const auto open = [&](const PartyMissionChoice* offered) {
        return ui.Open(GmSelectMissionProc(offered), place);
    };

    const UiTarget dialog = open(&choice);
    EXPECT_EQ(ui.Audit(), "");
    stage.Photograph("SelectMission");
    ui.FindText(ConstMissionGetClientData(MISSION_RUIN).name).DoubleClick();
    EXPECT_FALSE(dialog.Exists());
    choice.missions = {MISSION_ARENA};
    open(&choice).Find("0").Click();
    ASSERT_EQ(chosen.size(), 2u);
    EXPECT_EQ(chosen[0].mission, uint32_t{MISSION_RUIN});
    EXPECT_EQ(chosen[1].mission, uint32_t{MISSION_ARENA});
    for (const GmMissionPick& pick : chosen) EXPECT_TRUE(pick.foes == 70 || pick.foes == 71);

    choice = {};
    for (const PartyMissionChoice* nothing : {&choice, static_cast<PartyMissionChoice*>(nullptr)})
        open(nothing).Find("1").Click();
}

TEST_F(News, TheHelpGuideLinksToWhatThePlayerDoes) {
    for (const uint32_t mission : {2, 3, 2, 4, 5, 6, 7}) GmHelpAddMission(mission, MISSION_MAP_OUTPOST);
    TArray<uint32_t> recent;
    for (const GmHelpMission& place : GmHelpGetMissions()) recent.Add(place.mission);
    EXPECT_EQ(recent, (TArray<uint32_t>{7, 6, 5, 4, 2}));

    PrefSetFlag(PREF_FLAG_CONFIRM_WIKI, false);
    stage.Command(CONST_KEY_PANEL_HELP);
    EXPECT_EQ(ui.Audit(), "");
    stage.Photograph("HelpGuide");
    ui.Find("HelpGuide/UiCtlEdit").Click();
    ui.Type(u"clay & water");
    ui.Key(KEY_RETURN);
    ASSERT_EQ(stage.client.openedAddresses.size(), 1u);
    EXPECT_NE(stage.client.openedAddresses[0].find("?search=clay+%26+water"), std::string::npos);
    ui.ForgiveErrors("There's no type string");  // not all of the places have an outpost
}

TEST_F(News, ByTouchAPanelFillsTheScreen) {
    stage.SetTouchLayout(true);
    stage.Wait(1);
    EXPECT_EQ(ui.Audit(), "");
    stage.Photograph("HudTouch");
    stage.Command(CONST_KEY_PANEL_HELP);
    EXPECT_GT(ui.Find("MobileMenu").GetRect().Width(), 1200);
    EXPECT_TRUE(ui.Shows("MobileMenu/GmHelpGuide"));
    stage.Photograph("HudMobileMenu");
    stage.Command(CONST_KEY_PANEL_HELP);
    EXPECT_FALSE(ui.Shows("MobileMenu"));
    stage.Command(CONST_KEY_PANEL_SKILLS);
    EXPECT_TRUE(ui.Shows("MobileMenu/AttribFrame"));
    stage.Command(CONST_KEY_PANEL_SKILLS);
    stage.SetTouchLayout(false);
}

// Nobody has moved them yet.
TEST(HudPlaces, AllPartsKeepApartOnScreensOfAnySize) {
    constexpr uint32_t parts[] = {
        CONTROL_CHAT,           CONTROL_HEALTH,        CONTROL_ENERGY,          CONTROL_SKILL_BAR,
        CONTROL_SKILL_UPKEEP,   CONTROL_SKILL_WARMUP,  CONTROL_EFFECTS,         CONTROL_LEVEL_PROGRESS,
        CONTROL_TARGET,         CONTROL_SKILL_MONITOR, CONTROL_START_MENU,      CONTROL_DAMAGE_MONITOR,
        CONTROL_MISSION_STATUS, CONTROL_TASK_TRACKER,  CONTROL_COMPASS,         CONTROL_WEAPON_BAR,
        CONTROL_PARTY_MAIN,     CONTROL_DISTRICT,      CONTROL_MISSION_PROGRESS};
    CPlayStage stage({.mission = MISSION_COUNTRY});
    while (!stage.ui.Shows("Chat/Filters")) stage.ui.Find("Chat/BtnStateSwitch").Click();

    const AgentId own = CharCliAgentGetControlled();
    const uint32_t skill = CharCliSkillbarGetSlot(own, 0).skill.skill;
    for (const float distance : {260.0f, 330.0f, 420.0f}) stage.AddAhead(FOLK_WOLF, distance, TEAM_MONSTERS);
    stage.Command(CONST_KEY_TARGET_NEAREST);
    for (uint32_t id = 0; id < 6; ++id) {
        const CharBuffTarget buff = {skill + id, 3, 901 + id, own, 30, TimeGetMs()};
        FrameBroadcastMsg(UI_MSG_BUFF_TARGET_ADD, {own, &buff});
        const CharBuffSource upkeep = {skill + id, 5, 951 + id, own};
        if (id < 3) FrameBroadcastMsg(UI_MSG_BUFF_SOURCE_ADD, {own, &upkeep});
    }
    const CodedView caption = TextEncodeId(TEXT_MATCH_HOLD_RING);
    MsgChannelGet().Deliver(MissionMsgBarAdd{3, caption.GetWords(), {}, {}});
    FrameBroadcastMsg(UI_MSG_PARTY_COUNTDOWN, {caption, true, 45});

    for (const Coord2u size : {Coord2u{800, 600}, {1024, 768}, {1280, 720}, {1920, 1080}, {3440, 1440}})
        for (int32_t scale = UI_SCALE_SMALLEST; scale <= 2; ++scale) {
            stage.ui.Resize(size);
            // Who chooses larger controls than his screen has room for lets them lie on each other.
            if (const Coord2f units = FrameGetScreenSizeAt(scale); units.x < 768 || units.y < 576) continue;
            UiSettingSet(UiSettingsGetScale(), scale);
            stage.Wait(0.5f);
            const std::string name = StrPrintf("%ux%u-%d", size.x, size.y, scale);
            EXPECT_EQ(stage.ui.Audit(), "") << name;
            stage.Photograph("Hud" + name);
            for (const uint32_t a : parts)
                for (const uint32_t b : parts) {
                    const FrameId one = stage.GetChild(a), other = stage.GetChild(b);
                    if (a >= b || !one || !other || !FrameIsVisible(one) || !FrameIsVisible(other)) continue;
                    const RectF first = FrameGetScreenRect(one), second = FrameGetScreenRect(other);
                    EXPECT_FALSE(std::min(first.x1, second.x1) > std::max(first.x0, second.x0) + 0.5f &&
                                 std::min(first.y1, second.y1) > std::max(first.y0, second.y0) + 0.5f)
                        << name << ": " << a << " and " << b;
                }
        }
}

TEST(Gains, StandApart) {
    CPlayStage stage({.mission = MISSION_COUNTRY, .size = {800, 600}});
    stage.ui.SetLanguage(TEXT_LANGUAGE_GERMAN);
    stage.Wait(2);
    ProgressGainExperience(stage.client.GetPlayer(), 1300);
    FactionsEarn(stage.client.GetPlayer(), FACTION_YARD, 500);
    constexpr std::u16string_view experience = u"+1.300 Erfahrung", standing = u"500";
    ASSERT_TRUE(
        stage.WaitFor([&] { return stage.ui.ShowsText(experience) && stage.ui.ShowsText(standing); }, 5));
    stage.Wait(0.3f);
    stage.Photograph("HudGains");
    EXPECT_TRUE(MathRectIsEmpty(
        MathRectIntersect(stage.ui.FindText(experience).GetRect(), stage.ui.FindText(standing).GetRect())));
}

}  // namespace
