#include "Base/Rtl/Math.h"
#include "Engine/Agent/Agent.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Protocol/CharQuestMsg.h"
#include "Vq/Protocol/CharSceneMsg.h"
#include "Vq/Ui/Game/Compass/CompassDisc.h"

namespace {

TEST(CompassDisc, LeadsThereAndBack) {
    const CompassDisc disc = {{12, 30}, 180, {-4000, 9000}, {0.6f, -0.8f}};
    for (const Coord2f point : {Coord2f{100, 100}, {50, 70}, {140, 160}}) {
        const Coord2f back = disc.ToFrame(disc.ToWorld(point));
        EXPECT_NEAR(back.x, point.x, 0.01f);
        EXPECT_NEAR(back.y, point.y, 0.01f);
    }
    // What lies ahead is above, and its right hand side is on the right.
    const Coord2f ahead = disc.GetOffset(disc.center + disc.up * 1000.0f),
                  right = disc.GetOffset(disc.center + Coord2f{disc.up.y, -disc.up.x} * 1000.0f);
    EXPECT_GT(ahead.y, 0.09f);
    EXPECT_GT(right.x, 0.09f);
    const Coord2f far = disc.ToFrame(disc.center + disc.up * 9e6f, CompassDisc::RADIUS);
    EXPECT_NEAR(far.y, 30 + 180 * (0.5f + CompassDisc::RADIUS), 0.1f);
}

struct CompassPlay : testing::Test {
    UiTarget Find(CPlayStage& stage) { return {stage.ui, stage.GetChild(CONTROL_COMPASS)}; }
};

TEST_F(CompassPlay, ShowsTheTownAndWhatOthersPointOut) {
    CPlayStage stage;
    stage.Wait(1);
    stage.Photograph("CompassTown");
    const Coord2f start = AgentGetPoint(stage.GetOwn().agent).Xy();
    const UiTarget compass = Find(stage);
    compass.Click();
    compass.At({60, 120}).DragBy({50, -30});
    // No click and no line on it walks or selects.
    stage.Wait(1);
    EXPECT_EQ(AgentGetPoint(stage.GetOwn().agent).Xy(), start);
    for (uint32_t i = 0; i < 12; ++i)
        MsgChannelGet().Deliver(CharMsgCompassPing{{int16_t(i * 9), int16_t(-i * 7)}, 0xFF00FF00});
    stage.Wait(0.3f);
    stage.Photograph("CompassPings");
    PrefSetFlag(PREF_FLAG_COMPASS_LOCK, true);
    stage.Wait(4);
    stage.Photograph("CompassNorthUp");
    EXPECT_EQ(stage.ui.Audit(), "");
    stage.ui.Monkey(11, 200);
}

TEST_F(CompassPlay, SendsCompanionsWhereAFlagIsDropped) {
    CPlayStage stage({.mission = MISSION_COUNTRY});
    stage.Wait(1);
    stage.Photograph("CompassCountry");
    // A quest that is far away is pointed to.
    constexpr uint32_t QUEST = 1;
    const Coord2f own = AgentGetPoint(stage.GetOwn().agent).Xy(),
                  far = own + (stage.GetAhead(1) - own) * -9000.0f;
    MsgChannelGet().Deliver(CharMsgQuestAdd{QUEST, 0, {}});
    MsgChannelGet().Deliver(CharMsgQuestActive{QUEST, {{far.x, far.y, 0}, MISSION_COUNTRY}});
    stage.Wait(2);
    stage.Photograph("CompassQuest");
    const UiTarget compass = Find(stage);
    // With nobody to send there are no buttons, and its key does nothing.
    stage.Command(CONST_KEY_COMMAND_HENCHMEN);
    stage.Wait(0.5f);
    compass.Click();
    EXPECT_FALSE(CharCliPartyFlagGet());
}

TEST_F(CompassPlay, SendsHeroesByTheirButtonsAndKeys) {
    CPlayStage stage;
    UiTest& ui = stage.ui;
    for (uint32_t hero = 1; hero < 4; ++hero) CharCliHeroAdd(hero);
    ASSERT_TRUE(stage.WaitFor([] { return CharCliGetHeroes().size() == 3; }));
    stage.Travel(MISSION_COUNTRY);
    ASSERT_TRUE(stage.WaitFor([] { return CharCliGetHeroes().size() == 3; }));
    const UiTarget compass = Find(stage), party = compass.At({58, 19}), first = compass.At({78, 14});
    const auto getFlag = [](size_t hero) { return CharCliGetHeroes()[hero].flag; };
    stage.Photograph("CompassHeroes");

    party.Click();
    compass.At({110, 130}).Click();
    EXPECT_TRUE(ui.WaitFor([] { return CharCliPartyFlagGet().has_value(); }));
    const auto where = CharCliPartyFlagGet();
    // He takes up the party's, thinks better of it, and places a hero's.
    party.Click();
    first.Click();
    compass.At({60, 110}).Click();
    EXPECT_TRUE(ui.WaitFor([&] { return getFlag(0).has_value(); }));
    EXPECT_EQ(CharCliPartyFlagGet(), where);
    party.Hover();
    stage.Photograph("CompassFlags");
    EXPECT_EQ(ui.Audit(), "");

    // A key twice takes the flag away, and the last button all.
    stage.Command(CONST_KEY_COMMAND_HERO1);
    stage.Command(CONST_KEY_COMMAND_HERO1);
    EXPECT_TRUE(ui.WaitFor([&] { return !getFlag(0); }));
    compass.At({136, 38}).Click();
    EXPECT_TRUE(ui.WaitFor([] { return !CharCliPartyFlagGet(); }));
    // It may also be dropped in the world.
    const Coord2f ground = stage.GetAhead(400);
    party.Click();
    ui.ClickAt(stage.GetScreenPoint(ground));
    EXPECT_TRUE(ui.WaitFor([&] {
        const auto flag = CharCliPartyFlagGet();
        return flag && MathLength(flag->Xy() - ground) < 100;
    }));
    // A hero may leave while his flag is in the player's hand.
    first.Click();
    CharCliHeroKick(CharCliGetHeroes()[0].hero);
    ui.Wait(1);
    compass.At({60, 110}).Click();
    ui.Monkey(5, 200);
}

}  // namespace
