// What makes a character and her company: skills, attributes, builds, heroes, errands.
#include <numeric>

#include "Engine/Text/Assets.h"
#include "Sandbox/Server/Char/Build.h"
#include "Sandbox/Server/Char/Factions.h"
#include "Sandbox/Server/Char/Progress.h"
#include "Sandbox/Server/Items/Items.h"
#include "Sandbox/Server/Social/Unlocks.h"
#include "Sandbox/Server/Story/Assets.h"
#include "Sandbox/Server/Story/Quest.h"
#include "Tests/Vq/Main/Player/Deeds.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Const/ConstSkillPlan.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Game/Party/Assets.h"
#include "Vq/Ui/Game/Quest/Assets.h"
#include "Vq/Ui/Game/Templates/Assets.h"
#include "Vq/Ui/Game/Templates/TemplatesHelpers.h"

namespace {

void MeetCaptain(CSession& session) {
    CharCliQuestAbandon(QUEST_WOLVES);
    DeedVisit<FOLK_CAPTAIN>(session);
}
void TakeErrand(CSession& session) {
    MeetCaptain(session);
    CHand hand(session, HAND_MOUSE, {});
    if (hand.ClickText(TEXT_CAPTAIN_ASK)) hand.ClickText(TEXT_CAPTAIN_ACCEPT);
}
// One that can be seen without scrolling.
constexpr uint32_t IN_TOME = ConstSkillGetPools(CHAR_PROFESSION_MASON).fixed.first + 14;
Ware GetTome() {
    Ware tome = WareOfSundry(SUNDRY_TOME);
    tome.amount = CHAR_PROFESSION_MASON;
    return tome;
}

// Whatever has been moved before.
void ArrangeBar(CSession& session) {
    std::array<uint32_t, CHAR_SKILL_HOTKEYS> skills;
    std::iota(skills.begin(), skills.end(), ConstSkillGetPools(CHAR_PROFESSION_MASON).fixed.first);
    CharCliSkillbarLoad(session.stage.GetOwn().agent, skills);
    session.stage.Wait(0.5f);
}

constexpr Deed DEEDS_OF_SKILLS[] = {
    {.name = "learns a skill",
     .prepare =
         [](CSession& session) {
             ProgressGainSkillPoints(session.stage.client.GetPlayer(), 1);
             DeedVisit<FOLK_TRAINER>(session);
         },
     .act =
         [](CHand& hand) {
             return hand.ClickText(u"Teach me a skill.") && hand.Click("VnLearnSkill/BtnAccept");
         },
     .change = "Unlocks +1, gold -50, knows Bring Down the Arch: yes, skill points -1"},
    {.name = "spends an attribute point",
     .prepare = [](CSession& session) { session.stage.Command(CONST_KEY_PANEL_SKILLS); },
     .act = [](CHand& hand) { return hand.Click("AttribList/CtlFrameList/20/BtnInc"); },
     .change = "Hammerfall +1"},
    {.name = "saves a build",
     .prepare = [](CSession&) {},
     .act =
         [](CHand& hand) {
             return hand.Press(CONST_KEY_TEMPLATE_LOAD_EQUIPMENT + 4) &&
                    hand.Click("TempltSaveSkill/UiCtlEdit") && hand.Type(u"Mine") &&
                    hand.ClickText(TEXT_TEMPLATES_SAVE);
         },
     .change = "template Mine: saved",
     .traits = DEED_TYPES},
    {.name = "loads a build",
     .prepare =
         [](CSession& session) {
             ArrangeBar(session);
             const AgentId own = session.stage.GetOwn().agent;
             if (!AccountCliTemplateSave(u"Hers", TemplatesSkillDataFromAgent(own))) return;
             CharCliSkillbarSetSlot(own, 0, {});
             session.stage.Wait(0.5f);
         },
     .act =
         [](CHand& hand) {
             return hand.Press(CONST_KEY_TEMPLATE_LOAD_SKILLS) && hand.ClickText(u"Hers") &&
                    hand.ClickText(TEXT_TEMPLATES_LOAD);
         },
     .change = "skill 1: Chisel Cut"},
    {.name = "chooses a second profession",
     .prepare =
         [](CSession& session) {
             BuildUnlockSecondary(session.stage.client.GetPlayer());
             session.stage.Command(CONST_KEY_PANEL_SKILLS);
         },
     .act =
         [](CHand& hand) {
             return hand.Click("DeckBuilder/UiCtlDropList") && hand.ClickText(u"Mason / Weaver");
         },
     .change = "knows Close Weave: yes, knows Flying Shuttle: yes, knows Loose End: yes, "
               "knows Moth in the Cloth: yes, knows Neat Stitches: yes, knows Patchwork: yes, "
               "knows Pinprick: yes, knows Slipknot: yes, knows Tangle: yes, knows Wind the Bobbin: yes, "
               "second profession +6"},
    {.name = "unlocks a hero",
     .prepare =
         [](CSession& session) {
             constexpr uint32_t enough = 9000;
             FactionsEarn(session.stage.client.GetPlayer(), FACTION_YARD, enough);
             DeedVisit<FOLK_QUARTERMASTER>(session);
         },
     .act =
         [](CHand& hand) {
             return hand.ClickText(TEXT_QUARTERMASTER_OPEN) && hand.Click("VnUnlockHero/BtnUnlock");
         },
     .change = "Unlocks +1, points with faction 2 -3000"},
    {.name = "hires a mercenary",
     .prepare = DeedVisit<FOLK_QUARTERMASTER>,
     .act =
         [](CHand& hand) {
             return hand.ClickText(TEXT_QUARTERMASTER_MERCENARIES) && hand.Click("GmMercenaryRoster/Random");
         },
     .change = "Mercenaries +1"},
    {.name = "takes a hero along",
     .prepare =
         [](CSession& session) {
             // The key would lead to an invitation that waits. The help has a button of that name, too.
             CHand(session, HAND_MOUSE, {})
                 .ClickText(session.ui.Decode(TextEncodeId(TEXT_PT_SEARCH)), "Party");
         },
     .act =
         [](CHand& hand) {
             return hand.ClickText(TEXT_PT_SEARCH_HEROES) &&
                    hand.Click("PtSearchHeroList/GmCtlGroupList/2") && hand.ClickText(TEXT_PT_TAKE_HERO);
         },
     .change = "Hedging Glaive on her +1, companions +1"},
    {.name = "takes the captain's errand",
     .prepare = MeetCaptain,
     .act =
         [](CHand& hand) { return hand.ClickText(TEXT_CAPTAIN_ASK) && hand.ClickText(TEXT_CAPTAIN_ACCEPT); },
     .change = "quest 1: taken"},
    {.name = "abandons the captain's errand",
     .prepare =
         [](CSession& session) {
             TakeErrand(session);
             session.stage.Command(CONST_KEY_PANEL_QUESTS);
         },
     .act = [](CHand& hand) { return hand.ClickText(TEXT_QUEST_ABANDON) && hand.ClickText(TEXT_OK); },
     .change = "quest 1: no more"},
    {.name = "learns from a tome",
     .prepare =
         [](CSession& session) {
             ASSERT(UnlockGrant(session.stage.client.GetPlayer(), UNLOCK_SKILL, IN_TOME));
             DeedGive(session, {GetTome()});
             DeedOpenBags(session);
         },
     .act =
         [](CHand& hand) {
             return hand.UseThing(GetTome()) &&
                    hand.Click(StrPrintf("SkillTome/GmCtlSkListPage/%u", IN_TOME)) &&
                    hand.ClickText(u"Learn");
         },
     .change = "Copybook -1, knows Set Like Stone, Quick: yes"},
    {.name = "moves a skill on the bar",
     .prepare =
         [](CSession& session) {
             ArrangeBar(session);
             PrefSetFlag(PREF_FLAG_DECK_SKILL_LIST, true);
             session.stage.Command(CONST_KEY_PANEL_SKILLS);
         },
     .act = [](CHand& hand) { return hand.Drag("DeckBuilder/GmSkBar/0", "DeckBuilder/GmSkBar/1"); },
     .change = "skill 1: Keystone Blow, skill 2: Chisel Cut"},
};

}  // namespace

std::span<const Deed> DeedsGetOfSkills() { return DEEDS_OF_SKILLS; }
