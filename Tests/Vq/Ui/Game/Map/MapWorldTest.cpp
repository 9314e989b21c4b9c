// The world map, played in the whole client.
#include "Engine/Agent/World/AgentMsg.h"
#include "Engine/Frame/Draw/IFrameDraw.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Net/Msg/MsgChannel.h"
#include "Sandbox/Server/Char/Discoveries.h"
#include "Sandbox/Server/Entry/Travel.h"
#include "Tests/Vq/Ui/Game/Fixture/Observe.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Protocol/CharQuestMsg.h"
#include "Vq/Ui/Game/Map/Assets.h"
#include "Vq/Ui/Msg/UiMsgRoot.h"
#include "Vq/Ui/Widgets/Assets.h"

namespace {

class MapWorld : public testing::Test {
protected:
    explicit MapWorld(const PlayStageDesc& desc = {}) : stage(desc) {}

    void Open() {
        stage.Command(CONST_KEY_PANEL_WORLD_MAP);
        stage.Wait(1);
    }
    bool IsOpen() const { return FrameIsValid(stage.GetChild(CONTROL_WORLD_MAP)); }
    void Find(uint32_t mission) {
        DiscoveriesUnlock(stage.client.GetPlayer(), mission);
        stage.Wait(0.5f);
    }
    bool Shows(uint32_t mission) { return ui.Shows(GetPath(mission)); }
    UiTarget GetTag(uint32_t mission) { return ui.Find(GetPath(mission)); }
    static constexpr uint32_t FIRST_LOCATION = 9;
    static std::string GetPath(uint32_t mission) {
        return StrPrintf("GmMapWorld/%u/GmMapCtlLocationTag", FIRST_LOCATION + mission);
    }

    void ZoomOut() {
        const Coord2f size = FrameGetScreenSize();
        ui.MouseMove({size.x * 0.75f, size.y * 0.7f});
        ui.MouseDown();
        stage.Wait(1);
        ui.MouseUp();
    }

    CPlayStage stage;
    UiTest& ui = stage.ui;
};

TEST_F(MapWorld, TravelsToWhatHasBeenFound) {
    Open();
    EXPECT_TRUE(Shows(MISSION_TOWN));
    EXPECT_FALSE(Shows(MISSION_ARENA));
    ZoomOut();
    // The player knows only the name of where a quest leads, until he has been there.
    MsgConnSend(stage.client.GetPlayer(), CharMsgQuestTake{1, {GAME_MSG_NOWHERE, MISSION_ARENA}, 0, {}});
    stage.Wait(0.5f);
    EXPECT_FALSE(Shows(MISSION_ARENA));
    Find(MISSION_ARENA);
    EXPECT_TRUE(Shows(MISSION_ARENA));

    // A click there opens that part, where a double click travels.
    const Coord2f arena = GetTag(MISSION_ARENA).GetPoint();
    ui.ClickAt(arena);
    stage.Wait(1);
    GetTag(MISSION_ARENA).DoubleClick();
    stage.WaitForMap(MISSION_ARENA);
    EXPECT_FALSE(IsOpen());
}

TEST_F(MapWorld, MakesRoomForNamesThatComeLateAndGoesWithEscape) {
    ui.LateTexts();
    Open();
    const UiTarget town = ui.Find(StrPrintf("GmMapWorld/%u", FIRST_LOCATION + MISSION_TOWN));
    const RectF rect = town.GetRect();
    EXPECT_NEAR(rect.Width(), FrameMeasureUnbounded(town).x, 1);
    EXPECT_NEAR(rect.Height(), FrameMeasureUnbounded(town).y, 1);
    ui.Key(KEY_ESCAPE);
    EXPECT_TRUE(stage.WaitFor([&] { return !IsOpen(); }, 3));
}

TEST_F(MapWorld, TravelsToAnotherDistrictFromThePanel) {
    Open();
    const auto& journeys = ui.Spy(UI_MSG_DISTRICT_TRAVEL);
    GetTag(MISSION_TOWN).Click();
    const UiTarget info = ui.Find("GmMapInfo");
    // Beside the place, towards the middle.
    const RectF screen = {0, 0, FrameGetScreenSize().x, FrameGetScreenSize().y}, rect = info.GetRect();
    EXPECT_TRUE(rect.x0 >= 0 && rect.y0 >= 0 && rect.x1 <= screen.x1 && rect.y1 <= screen.y1);
    EXPECT_EQ(ui.Audit(), "");
    ui.FindText(TEXT_TRAVEL).Click();
    ASSERT_EQ(journeys.size(), 1u);
    EXPECT_EQ(journeys[0].mission, uint32_t{MISSION_TOWN});
    EXPECT_FALSE(info.Exists());
    EXPECT_TRUE(stage.WaitFor([&] { return !IsOpen(); }, 3));
}

TEST_F(MapWorld, IsDraggedByHandAndKeepsWithinTheWorld) {
    Open();
    const UiTarget tag = GetTag(MISSION_TOWN);
    const Coord2f before = tag.GetPoint(), way = {-150, 90};
    const UiTarget map = ui.Find("GmMapWorld").At({900, 500});
    map.DragBy(way);
    EXPECT_LT(MathLength(tag.GetPoint() - before - way), 2);
    // A short press neither drags nor zooms.
    map.Click();
    stage.Wait(1);
    EXPECT_LT(MathLength(tag.GetPoint() - before - way), 2);
    for (int i = 0; i < 30; ++i) ui.Find("GmMapWorld").At({100, 500}).DragBy({1000, -400});
    EXPECT_FALSE(Shows(MISSION_TOWN));
    EXPECT_EQ(ui.Audit(), "");
    ui.Resize({800, 600});
    EXPECT_EQ(ui.Audit(), "");
}

TEST_F(MapWorld, ZoomsByGamepadAndLivesWithAnyPlayer) {
    Find(MISSION_ARENA);
    stage.Command(CONST_KEY_PANEL_WORLD_MAP);
    for (const bool isOverview : {false, true, false}) {
        stage.Wait(1);
        EXPECT_EQ(Shows(MISSION_ARENA), isOverview);
        ui.Pad(GAMEPAD_RIGHT_TRIGGER);
    }
    ui.Pad(GAMEPAD_BOTTOM);
    EXPECT_GT(IFrameDrawGetPosition(*IFrameFind(ui.Find("GmMapWorld/UiInputGuide"))),
              IFrameDrawGetPosition(*IFrameFind(ui.Find("GmMapWorld"))))
        << "the press covers no hint";
    ui.Monkey(5, 400);
}

TEST_F(MapWorld, OpensWhereThePlayerWasWhileNobodySeesHim) {
    Find(MISSION_ARENA);
    Open();
    stage.Command(CONST_KEY_PANEL_WORLD_MAP);
    stage.Wait(1);
    MsgChannelGet().Deliver(AgentMsgRemove{stage.GetOwn().agent});
    Open();
    EXPECT_TRUE(Shows(MISSION_TOWN) && !Shows(MISSION_ARENA));
    ui.ForgiveErrors("there is no such agent");
}

TEST_F(MapWorld, LeadsBackFromPlacesThatItDoesNotShow) {
    for (const uint32_t mission : {MISSION_SEALED, MISSION_DUELS}) {
        ASSERT_TRUE(TravelSend(stage.client.GetPlayer(), {mission}));
        stage.WaitForMap(mission);
        Open();
        ZoomOut();
        EXPECT_TRUE(Shows(MISSION_TOWN)) << mission;
        stage.Command(CONST_KEY_PANEL_WORLD_MAP);
        stage.Wait(1);
    }
}

TEST_F(MapWorld, HasAMapOfItsOwnForWhatLiesOutside) {
    stage.Travel(MISSION_RUIN);
    Open();
    EXPECT_FALSE(ui.Shows("GmMapWorld/GmMapWindow"));
    ui.FindText(TEXT_MAP).Click();
    EXPECT_TRUE(ui.Shows("GmMapWorld/GmMapWindow"));
    EXPECT_EQ(ui.Audit(), "");
    stage.Command(CONST_KEY_PANEL_WORLD_MAP);
    stage.Wait(1);
    ASSERT_FALSE(IsOpen());
    // The player's choice stays.
    Open();
    EXPECT_TRUE(ui.Shows("GmMapWorld/GmMapWindow"));
    ui.FindText(TEXT_MAP).Click();
    EXPECT_FALSE(ui.Shows("GmMapWorld/GmMapWindow"));
}

TEST_F(MapWorld, ShowsAnObserverTheWholeWorld) {
    Find(MISSION_ARENA);
    Observe(stage);
    Open();
    EXPECT_TRUE(Shows(MISSION_TOWN) && Shows(MISSION_ARENA));
    EXPECT_EQ(ui.Audit(), "");
    ui.ClickAt(GetTag(MISSION_TOWN).GetPoint());
    stage.Wait(1);
    EXPECT_TRUE(Shows(MISSION_TOWN) && !Shows(MISSION_ARENA));
}

}  // namespace
