// The list, the deck builder and the dialogs, one by one.
#include "Engine/Controls/List/CtlDropList.h"
#include "Engine/Controls/Scroll/CtlView.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Sandbox/Server/Fight/Companions.h"
#include "Sandbox/Server/Items/Items.h"
#include "Sandbox/Server/Social/Unlocks.h"
#include "Tests/Vq/Ui/Game/Skills/Deck/DeckStage.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Ui/Game/Panels/GmRosterMsg.h"
#include "Vq/Ui/Game/Panels/GmSkillMsg.h"
#include "Vq/Ui/Game/Skills/Deck/GmDeckBuilder.h"
#include "Vq/Ui/Game/Skills/Learn/GmSkLearn.h"
#include "Vq/Ui/Game/Skills/List/GmCtlSkList.h"
#include "Vq/Ui/Msg/UiMsgGame.h"
#include "Vq/Ui/Msg/UiMsgMerchant.h"

namespace {

class SkillList : public CDeckStage {
protected:
    void Add(uint32_t skill) { FrameSendMsg(list, GM_CTL_SKILL_LIST_MSG_ADD, {skill}); }
    uint32_t GetSelected() { return FrameSendMsg(list, GM_CTL_SKILL_LIST_MSG_GET_SELECTION).skill; }
    void SortBy(ESkillListSort method) { PrefSetValue(PREF_VALUE_SKILL_LIST_SORT_METHOD, method); }

    // The headers and the skills' names that are in sight, from the top.
    std::string Read() {
        TArray<FrameId> lines = CtlGetChildren(list.Find("GmCtlSkListPage"));
        std::ranges::sort(lines, {}, [](FrameId line) { return -FrameGetScreenRect(line).y0; });
        std::string text;
        for (const FrameId line : lines) {
            const uint32_t skill = FrameGetChildCode(line) & 0xFFFF;
            text += StrToUtf8(skill ? ui.Decode(TextEncodeId(ConstSkillGetData(skill).name))
                                    : UiTarget(ui, line).GetText()) +
                    "; ";
        }
        return text;
    }

    static constexpr uint32_t CINDER = POOLS.fixed.first, CLINKER = CINDER + 3,
                              WHITE_HEAT = POOLS.elite.first;
    static constexpr uint32_t KEYSTONE_BLOW = ConstSkillGetPools(CHAR_PROFESSION_MASON).fixed.first + 1;
    const UiTarget list = ui.Open(GmCtlSkListProc(), {400, 100, 800, 700});
};

TEST_F(SkillList, GroupsAndOrdersInEveryWay) {
    ui.LateTexts();
    FrameSendMsg(list, GM_CTL_SKILL_LIST_MSG_SET_USER, GetOwn());
    for (const uint32_t skill : {WHITE_HEAT, CLINKER, uint32_t{SKILL_HUNTERS_CRY}, KEYSTONE_BLOW, CINDER})
        Add(skill);
    FrameSendMsg(list, GM_CTL_SKILL_LIST_MSG_SELECT, CLINKER);
    const std::pair<ESkillListSort, std::string> cases[] = {
        {SKILL_LIST_SORT_BY_ELITE,
         "Elite skills (1); White Heat; Plain skills (4); Cinder; Clinker; Hunter's Cry; Keystone Blow; "},
        {SKILL_LIST_SORT_BY_ATTRIBUTE,
         "Ember (2); Cinder; White Heat; Hammerfall (1); Keystone Blow; Slag (1); Clinker; " +
             StrToUtf8(ui.Decode(TextEncodeId(ConstTitleGetClientData(SKILL_TITLE_HUNTER).name))) +
             " (1); Hunter's Cry; "},
        {SKILL_LIST_SORT_BY_COST,
         "Blows needed: 5 (1); Keystone Blow; 5 energy (2); Cinder; Hunter's Cry; 10 energy (1); Clinker; 25 "
         "energy (1); White Heat; "},
        {SKILL_LIST_SORT_BY_PROFESSION,
         "For every profession (1); Hunter's Cry; Kilnwright, first profession (3); Cinder; Clinker; White "
         "Heat; Mason, not yours (1); Keystone Blow; "},
        {SKILL_LIST_SORT_BY_TYPE,
         "Craft (4); Cinder; Clinker; Hunter's Cry; White Heat; Hammer Attack (1); Keystone Blow; "},
        {SKILL_LIST_SORT_BY_ACTIVATION,
         "Takes effect at once (1); Keystone Blow; Takes effect in 1 s (3); Cinder; Clinker; Hunter's Cry; "
         "Takes effect in 2 s (1); White Heat; "},
    };
    for (const auto& [method, expected] : cases) {
        SortBy(method);
        ui.Wait(0.5f);
        EXPECT_EQ(Read(), expected);
        EXPECT_EQ(GetSelected(), CLINKER);
        EXPECT_EQ(list.Find("GmCtlSkCard/TxtName").GetText(), u"Clinker");
    }
}

TEST_F(SkillList, CountsCopiesAndForgetsEmptyGroups) {
    SortBy(SKILL_LIST_SORT_BY_ELITE);
    for (const uint32_t skill : {WHITE_HEAT, CINDER, CINDER, CINDER}) Add(skill);
    EXPECT_EQ(GetSelected(), WHITE_HEAT);
    for (const uint32_t skill : {CINDER, CLINKER, WHITE_HEAT, WHITE_HEAT})
        FrameSendMsg(list, GM_CTL_SKILL_LIST_MSG_REMOVE, skill);
    EXPECT_EQ(Read(), "Plain skills (2); Cinder; Cinder; ");
    EXPECT_EQ(GetSelected(), CINDER);

    // Nobody allows a drag here, and a low list has no card.
    FindEntry(CINDER).Hover();
    ui.MouseDown();
    EXPECT_FALSE(FrameGetChild(FrameGetRoot(), FRAME_CODE_DRAG));
    ui.MouseUp();
    FrameSetHeight(list, 200);
    EXPECT_FALSE(ui.Shows("GmCtlSkCard"));
}

TEST_F(SkillList, OfAllSkillsOnlyThoseInSightHaveFrames) {
    SortBy(SKILL_LIST_SORT_BY_ELITE);
    for (uint32_t skill = 1; skill < SKILLS; ++skill)
        if (ConstSkillGetData(skill).isPlayable) Add(skill);
    const FrameId page = list.Find("GmCtlSkListPage");
    CtlViewSetScrollPosV(FrameGetChild(list, 0), 1'000'000);
    ui.Step();
    EXPECT_LT(CtlGetChildren(page).Count(), 25u);
    EXPECT_TRUE(Read().ends_with("Yarrow Poultice, Thrifty; "));
}

using DeckBuilder = CDeckStage;

TEST_F(DeckBuilder, GroupsOfAttributesFollowTheRanksUntilThePlayerDecides) {
    OpenDeckBuilder();
    PrefSetValue(PREF_VALUE_SKILL_LIST_SORT_METHOD, SKILL_LIST_SORT_BY_ATTRIBUTE);
    const std::string bellows = StrPrintf("GmCtlSkListPage/%u", POOLS.fixed.first + 8);
    EXPECT_FALSE(ui.Shows(bellows));
    CharCliAttribIncrease(GetOwn(), ATTRIB_DRAUGHT);
    EXPECT_TRUE(ui.Shows(bellows));
    ui.FindText(u"Draught (2)").Click();
    CharCliAttribIncrease(GetOwn(), ATTRIB_DRAUGHT);
    stage.Wait(1);
    for (int time = 0; time < 2; ++time) stage.Command(CONST_KEY_PANEL_SKILLS);
    EXPECT_FALSE(ui.Shows(bellows));
    ui.FindText(u"Draught (2)").Click();
    EXPECT_TRUE(ui.Shows(bellows));
    for (int rank = 0; rank < 2; ++rank) CharCliAttribDecrease(GetOwn(), ATTRIB_DRAUGHT);
    EXPECT_FALSE(ui.Shows(bellows));
}

TEST_F(DeckBuilder, ItsPartsFollowEachOtherToAHeroAndBack) {
    CPlayer& player = stage.client.GetPlayer();
    const SkillPools masons = ConstSkillGetPools(CHAR_PROFESSION_MASON);
    const uint32_t forHero = masons.main.first + 20;
    CharCliHeroAdd(CharCliGetHeroPool()[0].hero);
    stage.Wait(1);
    ASSERT_EQ(CharCliGetHeroes().size(), 1u);
    const AgentId hero = CharCliGetHeroes()[0].agent;

    PrefSetFlag(PREF_FLAG_DECK_SKILL_LIST, true);
    PrefSetValue(PREF_VALUE_SKILL_LIST_SORT_METHOD, SKILL_LIST_SORT_BY_ELITE);
    const UiTarget skills = ui.Open(GmDeckBuilderProc({0, DECK_BUILDER_PART_SKILLS}), {20, 150, 470, 700});
    const FrameId list = skills.Find("GmCtlSkList");
    FindEntry(POOLS.fixed.first + 3).Click();
    const UiTarget professions =
        ui.Open(GmDeckBuilderProc({hero, DECK_BUILDER_PART_PROFESSIONS}), {800, 600, 1200, 650});
    EXPECT_EQ(CtlDropListGetCount(professions.Find("UiCtlDropList")), CHAR_PROFESSIONS - 1);
    const auto lists = [&](uint32_t skill) {
        return FrameSendMsg(list, GM_CTL_SKILL_LIST_MSG_GET_COPY_COUNT, skill);
    };
    EXPECT_FALSE(lists(forHero));

    for (const uint32_t skill : {POOLS.main.first, uint32_t{SKILL_HUNTERS_CRY}, forHero})
        ASSERT_TRUE(UnlockGrant(player, UNLOCK_SKILL, skill));
    stage.Wait(1);
    EXPECT_FALSE(lists(POOLS.main.first) || lists(SKILL_HUNTERS_CRY));
    FindEntry(forHero).DragTo(skills.Find("GmSkBar/2"));
    stage.Wait(1);
    EXPECT_EQ(BuildOf(*player.game.FindActor(hero)).plan.bar[2], forHero);

    FrameDestroy(professions);
    EXPECT_EQ(FrameBroadcastMsg(UI_MSG_DECK_BUILDER_GET_AGENT), hero);
    FrameBroadcastMsg(UI_MSG_DECK_BUILDER_AGENT, GetOwn());
    EXPECT_EQ(FrameSendMsg(list, GM_CTL_SKILL_LIST_MSG_GET_SELECTION).skill, POOLS.fixed.first + 3);
    // A stranger has nothing to show.
    FrameBroadcastMsg(UI_MSG_DECK_BUILDER_AGENT, stage.Find(FOLK_CAPTAIN).agent);
    EXPECT_TRUE(FrameSendMsg(list, GM_CTL_SKILL_LIST_MSG_IS_EMPTY));
    EXPECT_TRUE(ui.ShowsText(u"There are no skills to choose from yet."));
}

TEST_F(DeckBuilder, ProfessionsThatMakeNoSenseLeaveNothingToChoose) {
    BuildUnlockSecondary(stage.client.GetPlayer());
    OpenDeckBuilder();
    const UiTarget professions = ui.Find("DeckBuilder/UiCtlDropList");
    EXPECT_TRUE(FrameIsEnabled(professions));
    MsgConnSend(stage.client.GetPlayer(),
                CharMsgProfessions{GetOwn(), CHAR_PROFESSION_NONE, CHAR_PROFESSION_NONE, false});
    stage.Wait(0.5f);
    EXPECT_FALSE(FrameIsEnabled(professions));
}

TEST_F(DeckBuilder, EveryViewIsSound) {
    Learn({POOLS.elite.first, SKILL_HUNTERS_CRY, SKILL_TENDED_FLAME, SKILL_BORROWED_FIRE, SKILL_GIFT});
    CharCliSkillbarSetSlot(GetOwn(), 1, {});
    stage.Command(CONST_KEY_PANEL_SKILLS);
    Show("DeckDescriptions");
    ui.FindText(u"Choose a skill for it.").Click();
    ui.Find("GmCtlSkList/2").Click();
    Show("DeckSortMenu");
    ui.FindText(u"By profession").Click();
    FindEntry(SKILL_BORROWED_FIRE).Click();
    Show("DeckRows");
    for (const auto& [view, picture] :
         {std::pair{u"Small icons", "DeckSmall"}, {u"Large icons", "DeckLarge"}}) {
        ui.Find("GmCtlSkList/3").Click();
        ui.FindText(view).Click();
        Show(picture);
    }
    ui.Find("GmDeckBuilderToggle").Click();
    EXPECT_TRUE(ui.Shows("GmDeckBuilderSkillRows"));
}

TEST_F(DeckBuilder, AndTheDialogsOutlastAMonkey) {
    ui.LateTexts();
    for (uint32_t seed = 1; seed <= 3; ++seed) {
        const uint32_t skills[] = {POOLS.elite.first, POOLS.fixed.first, SKILL_EMPTY};
        PrefSetFlag(PREF_FLAG_DECK_SKILL_LIST, true);
        if (!stage.GetDialog(DLG_DECK_BUILDER)) FrameBroadcastMsg(UI_MSG_DECK_BUILDER_OPEN, 0);
        FrameBroadcastMsg(UI_MSG_OPEN_SKILL_CAPTURE, {std::array{GetOwn(), AgentId{999}}, skills});
        FrameBroadcastMsg(UI_MSG_SKILL_PLACE_OPEN, {skills[seed - 1], 0, seed == 2});
        if (seed == 1) Show("SkillLent");
        ui.Monkey(seed, 300);
    }
}

using SkillDialogs = CDeckStage;

TEST_F(SkillDialogs, FollowWhatTheServerSays) {
    const uint32_t offered[] = {POOLS.elite.first, POOLS.fixed.first};
    FrameBroadcastMsg(UI_MSG_OPEN_SKILL_CAPTURE, {std::array{GetOwn()}, offered});
    EXPECT_TRUE(FrameIsEnabled(ui.FindText(u"Capture")));
    Learn({POOLS.elite.first});
    EXPECT_FALSE(FrameIsEnabled(ui.FindText(u"Capture")));
    EXPECT_TRUE(ui.ShowsText(u"You already know all that there is to capture here."));
    MsgConnSend(stage.client.GetPlayer(), CharMsgCaptureEnd{});
    EXPECT_TRUE(stage.WaitFor([&] { return !stage.GetDialog(DLG_SKILL_CAPTURE); }, 1));

    ASSERT_TRUE(ItemsOpenTome(stage.client.GetPlayer(), CHAR_PROFESSION_WEAVER));
    WaitForDialog(DLG_SKILL_TOME);
    FrameBroadcastMsg(UI_MSG_PROFESSIONS_CHANGED,
                      {GetOwn(), CHAR_PROFESSION_KILNWRIGHT, CHAR_PROFESSION_MASON});
    EXPECT_FALSE(stage.GetDialog(DLG_SKILL_TOME));
}

}  // namespace
