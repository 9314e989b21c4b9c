#include "Base/Rtl/Math.h"
#include "Base/Rtl/Random.h"
#include "Engine/Agent/Agent.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Sandbox/Server/Fight/Combat.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Comm/CommCli.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Protocol/CharHeroMsg.h"
#include "Vq/Protocol/CharMapMsg.h"
#include "Vq/Protocol/CharQuestMsg.h"
#include "Vq/Protocol/CharSceneMsg.h"
#include "Vq/Ui/Game/Camera/GmCam.h"
#include "Vq/Ui/Game/Chart/Assets.h"
#include "Vq/Ui/Game/Compass/CompassDisc.h"
#include "Vq/Ui/Game/Panels/GmMapMsg.h"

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

TEST_F(CompassPlay, PointsToTheQuest) {
    CPlayStage stage({.mission = MISSION_COUNTRY});
    stage.Wait(1);
    stage.Photograph("CompassCountry");
    // A quest that is far away is pointed to.
    constexpr uint32_t QUEST = 1;
    const Coord2f own = AgentGetPoint(stage.GetOwn().agent).Xy(),
                  far = own + (stage.GetAhead(1) - own) * -9000.0f;
    MsgChannelGet().Deliver(CharMsgQuestTake{QUEST, {{far.x, far.y, 0}, MISSION_COUNTRY}, 0, {}});
    EXPECT_TRUE(stage.ui.Shows("CompassQuestEffect"));
    stage.Wait(0.4f);
    stage.Photograph("CompassNewQuest");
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
    const UiTarget compass = Find(stage), party = compass.At({58, 19}), first = compass.At({78, 14}),
                   clear = compass.At({136, 38});
    const auto getFlag = [](size_t hero) { return CharCliGetHeroes()[hero].flag; };
    stage.Photograph("CompassHeroes");
    clear.Click();  // it is off, but the click doesn't go through to the world

    party.Click();
    compass.At({110, 130}).Click();
    EXPECT_TRUE(ui.WaitFor([] { return CharCliPartyFlagGet().has_value(); }));
    const auto where = CharCliPartyFlagGet();
    // The player takes up the party's flag, thinks better of it, and places a hero's.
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
    clear.Click();
    EXPECT_TRUE(ui.WaitFor([] { return !CharCliPartyFlagGet(); }));
    // Where there is no flag, the key takes none out of his hand.
    party.Click();
    stage.Command(CONST_KEY_COMMAND_HERO1);
    stage.Command(CONST_KEY_COMMAND_HERO1);
    compass.At({110, 130}).Click();
    EXPECT_TRUE(ui.WaitFor([] { return CharCliPartyFlagGet().has_value(); }));
    clear.Click();
    EXPECT_TRUE(ui.WaitFor([] { return !CharCliPartyFlagGet(); }));
    // A flag that is dropped on the sky is gone, and can be taken up again.
    GmCamRotate(CAM_ROTATE_ANGLES, {0, 300}, 720);
    stage.Wait(0.5f);
    const Coord2f sky = {FrameGetScreenSize().x / 2, FrameGetScreenSize().y * 0.9f};
    party.Click();
    ui.ClickAt(sky);
    party.Click();
    compass.At({110, 130}).Click();
    EXPECT_TRUE(ui.WaitFor([] { return CharCliPartyFlagGet().has_value(); }));
    clear.Click();
    EXPECT_TRUE(ui.WaitFor([] { return !CharCliPartyFlagGet(); }));
    GmCamRotate(CAM_ROTATE_ANGLES, {0, -300}, 720);
    stage.Wait(0.5f);
    // A flag may also be dropped in the world, and chat lines let it pass.
    CommCliPostCodedText(COMM_TYPE_NOTICE, TextEncodeId(TEXT_ID_LITERAL, u"In the way"));
    stage.Wait(0.1f);
    party.Click();
    ui.ClickAt(ui.FindText(u"In the way").At({150, 8}).GetPoint());
    EXPECT_TRUE(ui.WaitFor([] { return CharCliPartyFlagGet().has_value(); }));
    clear.Click();
    EXPECT_TRUE(ui.WaitFor([] { return !CharCliPartyFlagGet(); }));
    const Coord2f ground = stage.GetAhead(400);
    party.Click();
    ui.ClickAt(stage.GetScreenPoint(ground));
    EXPECT_TRUE(ui.WaitFor([&] {
        const auto flag = CharCliPartyFlagGet();
        return flag && MathLength(flag->Xy() - ground) < 100;
    }));
    // The heroes go to the flag, and come back when it is taken away.
    const auto isNear = [&](Coord2f point) {
        const Coord2f hero = AgentGetPoint(CharCliGetHeroes()[0].agent).Xy();
        return MathLength(hero - point) < 250;
    };
    EXPECT_TRUE(stage.WaitFor([&] { return isNear(ground); }));
    // On the map of the mission, too.
    stage.Command(CONST_KEY_PANEL_MAP);
    stage.Wait(1);
    party.Click();
    UiTarget(ui, stage.GetDialog(DLG_MAP_WINDOW)).Click();
    EXPECT_TRUE(ui.WaitFor([&] {
        const auto flag = CharCliPartyFlagGet();
        return flag && MathLength(flag->Xy() - ground) > 100;
    }));
    stage.Command(CONST_KEY_PANEL_MAP);
    clear.Click();
    EXPECT_TRUE(stage.WaitFor([&] { return isNear(AgentGetPoint(stage.GetOwn().agent).Xy()); }));
    // A hero may leave while his flag is in the player's hand.
    first.Click();
    CharCliHeroKick(CharCliGetHeroes()[0].hero);
    ui.Wait(1);
    compass.At({60, 110}).Click();
    ui.Monkey(5, 200);
}

TEST_F(CompassPlay, SendsHenchmenWhoFightThereAndComeBack) {
    CPlayStage stage;
    const auto findHenchman = [] {
        const auto henchmen = PartyCliGetHenchmen(PARTY_OWN);
        return henchmen.empty() ? 0 : henchmen[0].agent;
    };
    PartyCliInviteAgent(stage.Find(FOLK_HENCHMEN[0]).agent);
    ASSERT_TRUE(stage.WaitFor([&] { return findHenchman() != 0; }));
    stage.Travel(MISSION_COUNTRY);
    ASSERT_TRUE(stage.WaitFor([&] { return AvValidate(findHenchman()); }));
    const auto isNear = [&](Coord2f point) {
        return MathLength(AgentGetPoint(findHenchman()).Xy() - point) < 300;
    };

    constexpr float DISTANCE = 1100;
    CActor& wolf = stage.AddAhead(FOLK_WOLF, DISTANCE, TEAM_MONSTERS);
    const Coord2f there = stage.GetAhead(DISTANCE);
    const UiTarget compass = Find(stage);
    const float side = compass.GetRect().Width();
    compass.At({58, 19}).Click();
    compass.At({side / 2, side * (0.6f + DISTANCE * CompassDisc::RADIUS / CompassDisc::WORLD_RADIUS)})
        .Click();
    EXPECT_TRUE(stage.WaitFor([&] { return isNear(there); }));
    stage.Photograph("CompassHenchman");
    CombatAttack(wolf, *wolf.game.FindActor(findHenchman()));
    EXPECT_TRUE(stage.WaitFor([&] { return wolf.isDead; }, 90));
    compass.At({136, 38}).Click();
    EXPECT_TRUE(stage.WaitFor([&] { return isNear(AgentGetPoint(stage.GetOwn().agent).Xy()); }));
}

TEST_F(CompassPlay, IsClearOnAnyGround) {
    for (const Coord2u size : {Coord2u{800, 600}, {1920, 1080}}) {
        CPlayStage stage({.mission = MISSION_COUNTRY, .size = size});
        const auto check = [&](const char* ground) {
            stage.Wait(1);
            stage.Photograph(StrPrintf("Compass%s%u", ground, size.x));
            EXPECT_EQ(stage.ui.Audit(), "") << ground;
        };
        const auto go = [&](const char* spot) {
            stage.client.Teleport(GameGetPoint(stage.GetOwn().game.GetPlace().GetSpot(spot)));
        };
        go("clearing");
        check("Wood");
        go("jetty");
        check("Shore");
        stage.Travel(MISSION_ARENA);
        check("Arena");
        if (size.x < 1000) continue;
        stage.SetTouchLayout(true);
        check("ByTouch");
    }
}

TEST_F(CompassPlay, TakesWhateverTheServerSays) {
    CPlayStage stage({.mission = MISSION_COUNTRY});
    CRandom random(5);
    const auto draw = [&](uint32_t count) { return (random.GetUnsigned() >> 8) % count; };
    const auto drawKnot = [&] { return CharKnot{int16_t(draw(65'536)), int16_t(draw(65'536))}; };
    const auto drawPlace = [&]() -> GameMsgPlace {
        constexpr float REACH[] = {100, 9000, 3e7f, 1e30f};
        if (!draw(4)) return GAME_MSG_NOWHERE;
        const float reach = REACH[draw(std::size(REACH))];
        return {float(draw(200)) / 100 * reach - reach, float(draw(200)) / 100 * reach - reach,
                uint16_t(draw(9))};
    };
    const auto tell = [](const auto& message) { MsgChannelGet().Deliver(message); };
    for (uint32_t step = 0; step < 300; ++step) {
        switch (draw(9)) {
            case 0: {
                CharMsgCompassStroke stroke = {uint16_t(draw(3)), draw(5), {}};
                for (uint32_t knot = draw(CHAR_MAX_DRAW_MINIMAP_KNOT_COUNT); knot--;)
                    stroke.knots.Add(drawKnot());
                tell(stroke);
                break;
            }
            case 1: tell(CharMsgCompassPing{drawKnot(), random.GetUnsigned()}); break;
            case 2: tell(CharMsgPartyFlag{drawPlace()}); break;
            case 3:
                if (const auto heroes = CharCliGetHeroes(); !heroes.empty())
                    tell(CharMsgHeroFlag{heroes[draw(uint32_t(heroes.size()))].agent, drawPlace()});
                break;
            case 4: {
                const GameMsgPlace place = drawPlace();
                if (std::isfinite(place.x))
                    tell(CharMsgMarkerSet{draw(40) * 0x4000'0001 + 1,
                                          {place.x, place.y, 0},
                                          uint8_t(draw(9)),
                                          draw(4),
                                          draw(2) ? PICTURE_MAP_FOOTPRINT.fileId : 0,
                                          {}});
                break;
            }
            case 5: tell(CharMsgMarkerRemove{draw(40) * 0x4000'0001 + 1}); break;
            case 6:
                tell(CharMsgQuestAdd{1, 0, {}});
                tell(CharMsgQuestActive{1, {drawPlace(), MISSION_COUNTRY}});
                break;
            case 7: CharCliHeroAdd(1 + draw(4)); break;
            case 8: CharCliHeroKick(1 + draw(4)); break;
        }
        if (!draw(30)) Find(stage).At({float(50 + draw(70)), float(60 + draw(70))}).Click();
        stage.ui.Step(draw(10) ? 16 : 400);
    }
    stage.ui.Monkey(3, 50);
    stage.ui.ForgiveErrors("PathGetProp");  // a plane that the map hasn't
}

}  // namespace
