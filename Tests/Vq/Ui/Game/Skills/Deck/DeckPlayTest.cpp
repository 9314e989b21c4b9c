// Composing a bar, learning skills and using them, with real input against the sandbox.
#include "Base/Rtl/Random.h"
#include "Engine/Agent/Agent.h"
#include "Engine/Controls/Basic/CtlText.h"
#include "Engine/Controls/List/CtlDropList.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Sandbox/Server/Char/Progress.h"
#include "Sandbox/Server/Fight/Assets.h"
#include "Sandbox/Server/Fight/Buffs.h"
#include "Sandbox/Server/Fight/Harm.h"
#include "Sandbox/Server/Fight/Skills.h"
#include "Sandbox/Server/Items/Items.h"
#include "Tests/Vq/Ui/Game/Skills/Deck/DeckStage.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Const/ConstSealedDeck.h"
#include "Vq/Ui/Game/Panels/GmSkillMsg.h"
#include "Vq/Ui/Game/Panels/GmTradeMsg.h"
#include "Vq/Ui/Game/Skills/GmSkHelpers.h"
#include "Vq/Ui/Game/Skills/Image/GmCtlSkImage.h"
#include "Vq/Ui/Game/Skills/Learn/GmSkLearn.h"
#include "Vq/Ui/Game/Skills/List/GmCtlSkList.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

namespace {

constexpr uint32_t READY = 11;  // the sheen over an icon

FrameId GetImage(FrameId bar, uint32_t slot) {
    constexpr uint32_t IMAGE = 2;
    return FrameGetChild(FrameGetChild(bar, slot), IMAGE);
}

// A foe that stands still, and outlasts the test.
CActor& AddFoe(CPlayStage& stage) {
    CActor& foe = stage.AddAhead(FOLK_FARMER, 200, TEAM_MONSTERS);
    BodySetArms(foe, {.damageMin = 0, .damageMax = 0, .health = 100'000});
    stage.Wait(1);
    AvSetTarget(foe.agent);
    return foe;
}

class SkillPlay : public CDeckStage, public testing::WithParamInterface<uint32_t> {
protected:
    void SetUp() override { stage.client.sandbox->game->GetLine().delayMs = GetParam(); }

    bool IsRecharging(uint32_t slot) const { return CharCliSkillbarGetSlot(GetOwn(), slot).recharge; }
    bool ShowsWipe(uint32_t slot) const {
        constexpr uint32_t WIPE = 12;
        return bool(FrameGetChild(GetImage(stage.GetChild(CONTROL_SKILL_BAR), slot), WIPE));
    }
};

INSTANTIATE_TEST_SUITE_P(DelayMs, SkillPlay, testing::Values(0, 200));

TEST_P(SkillPlay, ABarIsComposedByDragging) {
    const uint32_t elite = POOLS.elite.first, otherElite = elite + 1;
    Learn({elite, otherElite});
    Bar expected = GetBar();
    EXPECT_EQ(std::ranges::count(expected, SKILL_EMPTY), 0);
    const UiTarget builder = OpenDeckBuilder();
    EXPECT_TRUE(ui.Shows("SkillBar/GmSkDarkener"));
    // With the attributes folded there is room for the list.
    builder.Find("GmDeckBuilderAttribPanel/UiCtlGroupHeader").Click();

    FindEntry(elite).DragTo(FindSlot(0));
    FindEntry(otherElite).DragTo(FindSlot(1));
    expected[0] = SKILL_EMPTY;
    expected[1] = otherElite;
    EXPECT_EQ(GetBar(), expected);

    FindSlot(2).DragTo(FindSlot(3));
    std::swap(expected[2], expected[3]);
    // Off the bar: onto the window, and onto the world.
    FindSlot(4).DragTo(builder.Find("GmCtlSkList"));
    FindSlot(5).DragBy({-300, 200});
    expected[4] = expected[5] = SKILL_EMPTY;
    FindEntry(otherElite).DragTo(FindSlot(4));
    std::swap(expected[1], expected[4]);
    // What comes into the slot meanwhile stays there.
    const Coord2f slot = FindSlot(6).GetPoint();
    ui.MouseMove(slot);
    ui.MouseDown();
    ui.MouseMove(slot + Coord2f{-300, 200});
    CharCliSkillbarSwapSlots(GetOwn(), 6, 7);
    ui.MouseUp();
    std::swap(expected[6], expected[7]);
    EXPECT_EQ(GetBar(), expected);
    stage.Wait(1);
    EXPECT_EQ(GetBar(), expected);
    EXPECT_EQ(GetServersBar(), expected);

    // In a fight the list is only read.
    stage.Travel(MISSION_COUNTRY);
    EXPECT_EQ(GetBar(), expected);
    EXPECT_EQ(FrameSendMsg(ui.Find("GmCtlSkList"), GM_CTL_SKILL_LIST_MSG_GET_SELECTION).skill, otherElite);
    Show("DeckInFight");
    FindEntry(elite).DragTo(FindSlot(0));
    EXPECT_EQ(GetBar(), expected);
}

TEST_P(SkillPlay, PointsBuyRanksUntilTheyAreSpent) {
    OpenDeckBuilder();
    const ECharAttrib attribute = CharCliAttribGetListed(GetOwn())[0].attribute;
    const auto find = [&](const char* name) {
        return ui.Find(StrPrintf("AttribList/CtlFrameList/%u/%s", uint32_t(attribute), name));
    };
    const auto getRank = [&] { return CharCliAttribGet(GetOwn(), attribute).baseValue; };
    const auto getServersRank = [&] { return BuildOf(stage.GetOwn()).plan.ranks[attribute]; };
    const auto getTip = [&] {
        ui.WaitFor([&] { return ui.Shows("UiTipFactory/0"); });
        return ui.Find("UiTipFactory/0").GetText();
    };
    const auto getStep = [&] { return StrPrintf(u"from %d to %d", getRank(), getRank() + 1); };
    const int32_t first = getRank();
    find("BtnInc").Hover();
    EXPECT_NE(getTip().find(getStep()), std::u16string::npos);
    while (FrameIsEnabled(find("BtnInc"))) find("BtnInc").Click();
    EXPECT_NE(getTip().find(getStep()), std::u16string::npos);
    Show("DeckAttributes");
    const int32_t last = getRank();
    EXPECT_GT(last, first + 1);
    EXPECT_LT(CharCliAttribGetPointsAvail(GetOwn()), CharCliAttribGet(GetOwn(), attribute).costIncrease);
    stage.Wait(1);
    EXPECT_EQ(getServersRank(), last);

    find("BtnDec").Click();
    EXPECT_TRUE(FrameIsEnabled(find("BtnInc")));
    stage.Wait(1);
    EXPECT_EQ(getServersRank(), last - 1);
    EXPECT_EQ(CtlTextGetDecodedText(find("Level")), StrPrintf(u"%d", last - 1));
}

TEST_P(SkillPlay, AllEightFireByKeyClickAndGamepad) {
    BuildPlaceSkill(stage.GetOwn(), 7, POOLS.fixed.first + 9);  // nobody is there to be revived
    stage.Travel(MISSION_COUNTRY);
    AddFoe(stage);
    const std::function<void(uint32_t)> ways[] = {
        [&](uint32_t slot) { ui.Key('1' + slot); },
        [&](uint32_t slot) { ui.Find(StrPrintf("SkillBar/%u", slot)).Click(); },
        [&](uint32_t slot) {
            constexpr uint32_t BUTTONS[] = {GAMEPAD_BOTTOM, GAMEPAD_RIGHT, GAMEPAD_LEFT, GAMEPAD_TOP};
            const uint32_t trigger = slot < 4 ? GAMEPAD_LEFT_TRIGGER : GAMEPAD_RIGHT_TRIGGER;
            ui.PadDown(trigger);
            ui.Pad(BUTTONS[slot % 4]);
            ui.PadUp(trigger);
        },
    };
    for (const auto& fire : ways)
        for (uint32_t slot = 0; slot < CHAR_SKILL_HOTKEYS; ++slot) {
            ASSERT_TRUE(stage.WaitFor([&] { return !IsRecharging(slot); }));
            BodySetFractions(stage.GetOwn(), 1, 1);
            fire(slot);
            ASSERT_TRUE(stage.WaitFor([&] { return IsRecharging(slot); }, 5)) << &fire - ways << " " << slot;
            EXPECT_TRUE(ShowsWipe(slot));
        }

    ui.Key('1');
    ASSERT_TRUE(ui.WaitFor([&] { return IsRecharging(0); }));
    int framesApart = 0;
    while (IsRecharging(0) || ShowsWipe(0)) {
        framesApart += IsRecharging(0) != ShowsWipe(0);
        ui.Step(16);
    }
    EXPECT_LE(framesApart, 1);
}

TEST_P(SkillPlay, TheTrainerTeachesInEveryWay) {
    ProgressGainExperience(stage.client.GetPlayer(), 2000);
    WaitForDialog(DLG_DECK_BUILDER);  // for the first attribute points
    ui.Find("SkillBar/0").Click();
    ItemsGive(stage.client.GetPlayer(), {}, 50);
    AskTrainer(u"Teach me a skill.");
    WaitForDialog(DLG_MERCHANT);
    stage.Photograph("MerchantLessons");
    ui.Find("Vendor/BtnAccept").Click();  // the first lesson is chosen already
    WaitForDialog(DLG_SKILL_PLACE);
    EXPECT_FALSE(ui.Shows("GmUnlockBlurb")) << "the dialog tells of it already";
    ui.Find("Vendor/BtnExit").Click();
    EXPECT_FALSE(FrameIsEnabled(ui.Find("BtnEquip")));
    ui.Find("SkillIcon1").Click();
    ui.Find("SkillIcon3").Click();
    Show("SkillPlace");
    ui.Find("BtnEquip").Click();
    stage.Wait(1);
    EXPECT_EQ(GetBar()[2], POOLS.elite.first);

    AskTrainer(u"How is a skill captured?");
    WaitForDialog(DLG_SKILL_CAPTURE);
    FindEntry(POOLS.fixed.first).Click();
    EXPECT_FALSE(FrameIsEnabled(ui.FindText(u"Capture")));
    FindEntry(POOLS.elite.first + 2).Click();
    Show("SkillCapture");
    ui.FindText(u"Capture").Click();
    WaitForDialog(DLG_SKILL_PLACE);
    const Bar before = GetBar();
    ui.Find("SkillIcon1").Click();
    ui.Key(KEY_ESCAPE);
    stage.Wait(1);
    EXPECT_EQ(CharCliSkillGetCopyCount(POOLS.elite.first + 2), 1u);
    EXPECT_EQ(GetServersBar(), before);

    const uint32_t inTome = POOLS.fixed.first + SKILL_PLAIN_ORIGINALS;
    AskTrainer(u"Could I learn from a book?");
    WaitForDialog(DLG_SKILL_TOME);
    FindEntry(inTome).Click();
    Show("SkillTome");
    ui.FindText(u"Learn").Click();
    EXPECT_TRUE(stage.WaitFor([&] { return CharCliSkillGetCopyCount(inTome) == 1; }, 2));

    OpenDeckBuilder();
    const UiTarget professions = ui.Find("DeckBuilder/UiCtlDropList");
    EXPECT_FALSE(FrameIsEnabled(professions));
    AskTrainer(u"Teach me a second trade.");
    ASSERT_TRUE(stage.WaitFor([&] { return FrameIsEnabled(professions); }, 2));
    ui.FindText(u"Farewell.").Click();
    stage.Wait(0.5f);
    // Skills of a profession that he has left stay his.
    for (const bool isWeaver : {true, false}) {
        professions.Click();
        ui.FindText(isWeaver ? u"Kilnwright / Weaver" : u"Kilnwright / Fowler").Click();
        stage.Wait(1);
        EXPECT_EQ(BuildOf(stage.GetOwn()).secondary == CHAR_PROFESSION_WEAVER, isWeaver);
        EXPECT_TRUE(FrameSendMsg(ui.Find("DeckBuilder/GmCtlSkList"), GM_CTL_SKILL_LIST_MSG_GET_COPY_COUNT,
                                 ConstSkillGetPools(CHAR_PROFESSION_WEAVER).fixed.first));
    }
    AskTrainer(u"Teach me a skill.");
    WaitForDialog(DLG_MERCHANT);
    for (const ECharProfession taught : {CHAR_PROFESSION_KILNWRIGHT, CHAR_PROFESSION_FOWLER})
        EXPECT_TRUE(FrameSendMsg(ui.Find("VnLearnSkill/GmCtlSkList"), GM_CTL_SKILL_LIST_MSG_GET_COPY_COUNT,
                                 ConstSkillGetPools(taught).elite.first + 1));
}

using Skills = CDeckStage;

TEST_F(Skills, WhatIsDealtStaysInTheSealedYard) {
    const Bar own = GetBar();
    AskTrainer(u"What is the Sealed Yard?");
    ui.FindText(u"Take me to the Sealed Yard.").Click();
    stage.WaitForMap(MISSION_SEALED);
    OpenDeckBuilder();
    const auto count = [&](uint32_t skill) {
        return FrameSendMsg(ui.Find("GmCtlSkList"), GM_CTL_SKILL_LIST_MSG_GET_COPY_COUNT, skill);
    };
    const auto deal = [](ECharProfession profession) {
        return ConstSealedDeckBuild(PrefGetValue(PREF_VALUE_SEALED_SEED), SEALED_DECK_SIZE, profession);
    };
    const TArray<uint32_t> deck = deal(CHAR_PROFESSION_KILNWRIGHT);
    const uint32_t dealt = deck[deck.Count() - 1], foreign = deal(CHAR_PROFESSION_MASON)[0];
    for (uint32_t skill = POOLS.fixed.first; skill < POOLS.elite.GetEnd(); ++skill)
        ASSERT_EQ(count(skill), std::ranges::count(deck, skill)) << skill;
    FindEntry(dealt).DragTo(FindSlot(0));
    stage.Wait(1);
    EXPECT_EQ(GetServersBar()[0], dealt);

    EXPECT_EQ(count(foreign), 0u);
    ui.Find("GmCtlSkList/1").Click();
    ui.FindText(u"The whole deal").Click();
    EXPECT_EQ(count(foreign), 1u);
    Show("DeckSealed");

    stage.Travel(MISSION_TOWN);
    EXPECT_EQ(GetBar(), own);
}

TEST_F(Skills, TheCommonOnesDoWhatTheySay) {
    for (uint32_t slot = 0; slot < SKILL_COMMONS.count; ++slot) {
        Learn({SKILL_COMMONS.first + slot});
        ASSERT_TRUE(BuildPlaceSkill(stage.GetOwn(), slot, SKILL_COMMONS.first + slot));
    }
    stage.Travel(MISSION_COUNTRY);
    CActor& own = stage.GetOwn();
    const auto use = [&](uint32_t skill, AgentId target) {
        const uint32_t slot = skill - SKILL_COMMONS.first;
        AvSetTarget(target);
        stage.Command(CONST_KEY_SKILL1 + slot);
        EXPECT_TRUE(stage.WaitFor([&] { return CharCliSkillbarGetSlot(GetOwn(), slot).recharge != 0; }, 5))
            << skill;
    };

    const SkillData& cry = ConstSkillGetData(SKILL_HUNTERS_CRY);
    for (const uint32_t rank : {0, 10}) {
        EXPECT_EQ(GmSkGetRank(cry.id, GetOwn()), rank);
        EXPECT_EQ(BuildGetSkillRank(own, cry), rank);
        for (int wolf = 0; wolf < 3; ++wolf)
            HarmDamage(stage.AddAhead(FOLK_WOLF, 300, TEAM_MONSTERS), &own, 1000);
        stage.Wait(1);
    }

    use(SKILL_BORROWED_FIRE, stage.AddAhead(FOLK_WOLF, 300, TEAM_MONSTERS).agent);
    stage.Wait(6);
    const CharVitals& vitals = CharCliAgentGetVitals(GetOwn());
    EXPECT_LT(BodyGetEnergy(own), vitals.energy.GetMax() - 6);
    EXPECT_NEAR(BodyGetEnergy(own), vitals.energyLimit.Peek(AgentGetTime()), 0.5);

    // The skill waits for a burden, and so does its icon.
    CActor& farmer = AddFoe(stage);
    const FrameId icon = GetImage(stage.GetChild(CONTROL_SKILL_BAR), SKILL_LAST_STRAW - SKILL_COMMONS.first);
    EXPECT_FALSE(FrameGetChild(icon, READY));
    EXPECT_EQ(SkillCheck(own, ConstSkillGetData(SKILL_LAST_STRAW), &farmer), TEXT_REFUSED_NEEDS);
    BuffAdd(farmer, own, ConstSkillGetData(POOLS.fixed.first + 2), 1, 60);
    stage.Wait(0.5f);
    EXPECT_TRUE(FrameGetChild(icon, READY));
    use(SKILL_LAST_STRAW, farmer.agent);
    HarmDamage(farmer, &own, 1'000'000);
    EXPECT_EQ(SkillCheck(own, cry, &farmer), TEXT_REFUSED_NO_TARGET);

    use(SKILL_TENDED_FLAME, GetOwn());
    stage.Wait(20);
    EXPECT_EQ(CharCliGetUpkeeps(GetOwn()).size(), 1u);
    EXPECT_EQ(BuffGetTotal(own, SKILL_DEED_MEND), 3u);

    // The skill's variant is listed where there are matches, and the bar gets the skill itself.
    ASSERT_TRUE(TravelSend(stage.client.GetPlayer(), {MISSION_ARENA}));
    stage.WaitForMap(MISSION_ARENA);
    OpenDeckBuilder();
    FindEntry(SKILL_GIFT_SWORN).DragTo(FindSlot(7));
    stage.Wait(1);
    EXPECT_EQ(GetServersBar()[7], SKILL_GIFT);
    MsgConnSend(stage.client.GetPlayer(), CharMsgSkillLose{SKILL_GIFT});
    stage.Wait(1);
    EXPECT_FALSE(ui.Shows(StrPrintf("GmCtlSkListPage/%u", SKILL_GIFT_SWORN)));
}

TEST_F(Skills, EachFindsTheTargetThatItSuits) {
    constexpr uint32_t BOLT = 0, HEAL = 1;
    uint32_t heal = POOLS.fixed.first;
    while (ConstSkillGetData(heal).deed != SKILL_DEED_HEAL) ++heal;
    BuildPlaceSkill(stage.GetOwn(), HEAL, heal);
    CharCliHeroAdd(CharCliGetHeroPool()[0].hero);
    stage.Wait(1);
    stage.Travel(MISSION_COUNTRY);
    ASSERT_EQ(CharCliGetHeroes().size(), 1u);
    const AgentId hero = CharCliGetHeroes()[0].agent;
    CActor &own = stage.GetOwn(), &foe = stage.AddAhead(FOLK_FARMER, 300, TEAM_MONSTERS);
    BodySetArms(foe, {.damageMin = 0, .damageMax = 0, .health = 100'000});
    const auto use = [&](uint32_t slot) {
        GmSkUseByHotkey(GetOwn(), slot);
        return stage.WaitFor([&] { return CharCliSkillbarGetSlot(GetOwn(), slot).recharge != 0; }, 4);
    };

    // The foe can't be healed, so that goes to the player; and a friend can't be burnt.
    BodySetFractions(own, 0.5f, 1);
    AvSetTarget(foe.agent);
    EXPECT_TRUE(use(HEAL));
    EXPECT_GT(BodyGetHealth(own), BodyOf(own).health.GetMax() * 0.5f + 10);
    EXPECT_EQ(AvGetManualTarget(), foe.agent);
    AvSetTarget(hero);
    AvSetAutoTargetFacing(false);
    stage.Wait(0.5f);
    EXPECT_FALSE(use(BOLT));

    // The one that is aimed at takes its place.
    AvSetAutoTargetFacing(true);
    AvSetAutoTargetIgnoreManual(true);
    ASSERT_TRUE(stage.WaitFor([&] { return AvGetAutoTarget() == foe.agent; }, 3));
    EXPECT_TRUE(use(BOLT));
    EXPECT_TRUE(stage.WaitFor([&] { return foe.GetState<HarmMemory>().attacker == GetOwn(); }, 2));
}

TEST_P(SkillPlay, RandomDragsLoadsAndServerChangesKeepTheBarSound) {
    Learn({POOLS.elite.first, POOLS.elite.first + 1, POOLS.elite.first + 2, SKILL_HUNTERS_CRY});
    const TArray<uint32_t> owned = CharCliSkillGetOwned();
    ui.Resize({1920, 1080});  // where the list shows them all
    const UiTarget builder = OpenDeckBuilder();
    CRandom random(7);
    const auto anySlot = [&] { return random.GetUnsigned() % CHAR_SKILL_HOTKEYS; };
    const auto anySkill = [&] { return owned[random.GetUnsigned() % owned.Count()]; };
    const FrameId bars[] = {builder.Find("GmSkBar"), stage.GetChild(CONTROL_SKILL_BAR)};
    const auto checkBar = [&] {
        const Bar bar = GetBar();
        int elites = 0;
        for (uint32_t slot = 0; slot < bar.size(); ++slot) {
            elites += (ConstSkillGetData(bar[slot]).flags & SKILLFLAG_ELITE) != 0;
            EXPECT_TRUE(!bar[slot] ||
                        std::ranges::count(bar, bar[slot]) <= CharCliSkillGetCopyCount(bar[slot]));
            for (const FrameId shown : bars)
                EXPECT_EQ(FrameSendMsg(GetImage(shown, slot), GM_CTL_SKILL_IMAGE_MSG_GET_SKILL), bar[slot]);
        }
        EXPECT_LE(elites, 1);
    };
    for (int round = 0; round < 80 && !HasFailure(); ++round) {
        SCOPED_TRACE(round);
        switch (random.GetUnsigned() % 8) {
            case 0: FindSlot(anySlot()).DragTo(builder.Find("GmCtlSkList")); break;
            case 1: BuildPlaceSkill(stage.GetOwn(), anySlot(), anySkill()); break;
            case 2: CharCliSkillbarLoad(GetOwn(), BuildMakeUsual(CHAR_PROFESSION_KILNWRIGHT, 1).bar); break;
            case 3:
            case 4: FindSlot(anySlot()).DragTo(FindSlot(anySlot())); break;
            default: FindEntry(anySkill()).DragTo(FindSlot(anySlot()));
        }
        checkBar();
        if (round % 10 < 9) continue;
        stage.Wait(1);
        EXPECT_EQ(GetBar(), GetServersBar());
    }
}

}  // namespace
