// The map of the player's place, played in the whole client.
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Map/Map.h"
#include "Net/Msg/MsgChannel.h"
#include "Tests/Vq/Ui/Game/Fixture/Observe.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Protocol/CharMapMsg.h"
#include "Vq/Ui/Game/Chart/GmMapChart.h"
#include "Vq/Ui/Game/Chart/GmMapPlaces.h"
#include "Vq/Ui/Game/Panels/GmContext.h"
#include "Vq/Ui/Game/Panels/GmMapMsg.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

namespace {

class MapWindow : public testing::Test {
protected:
    MapWindow() {
        stage.Travel(MISSION_COUNTRY);
        stage.Command(CONST_KEY_PANEL_MAP);
        stage.Wait(2);
    }

    UiTarget GetWindow() { return ui.Find("GmMapWindow"); }
    // What a point of the ground has on the screen. The map follows the player, who stands in its middle.
    Coord2f GetPoint(Coord2f ground) {
        const Coord2f way = ground - stage.GetOwn().GetPoint().Xy();
        const float scale = GmContextGet().mapWindowZoom / XY_DIST;
        return GetMiddle() + way * scale;
    }
    Coord2f GetMiddle() {
        const RectF rect = FrameGetClipRect(GetWindow());
        return rect.Center();
    }
    CPlayStage stage;
    UiTest& ui = stage.ui;
};

TEST_F(MapWindow, ZoomsAndIsDragged) {
    for (int i = 0; i < 12; ++i) GetWindow().Wheel(1);
    EXPECT_FLOAT_EQ(GmContextGet().mapWindowZoom, 3.5f);
    for (int i = 0; i < 12; ++i) GetWindow().Wheel(-1);
    EXPECT_FLOAT_EQ(GmContextGet().mapWindowZoom, 1);
    GetWindow().Wheel(2);
    EXPECT_FLOAT_EQ(GmContextGet().mapWindowZoom, 2);
    stage.Command(CONST_KEY_PANEL_MAP);
    stage.Command(CONST_KEY_PANEL_MAP);
    EXPECT_FLOAT_EQ(GmContextGet().mapWindowZoom, 2);
    for (const Coord2u size : {Coord2u{1280, 720}, Coord2u{800, 600}}) {
        ui.Resize(size);
        EXPECT_EQ(ui.Audit(), "");
    }
}

TEST_F(MapWindow, TellsOfAMarkerWhereTheGroundIsKnown) {
    const CharMarker& marker = CharCliGetMarkers()[0];
    const std::u16string name = ui.Decode(marker.name);
    ui.MouseMove(GetPoint(marker.point.Xy()));
    stage.Wait(1);
    EXPECT_TRUE(ui.ShowsText(name));
    MsgChannelGet().Deliver(CharMsgMarkerRemove{marker.id});
    stage.Wait(1);
    EXPECT_FALSE(ui.ShowsText(name));
}

TEST_F(MapWindow, TakesAFlagFromTheCompass) {
    const auto& clicks = ui.Spy(MAP_WINDOW_NOTIFY_CLICK);
    const Coord2f goal = stage.GetOwn().GetPoint().Xy() + Coord2f{1500, 900};
    ui.MouseMove({300, 300});
    FrameBeginDrag(stage.GetView(), MOUSE_LEFT, FRAME_DRAG_UNTIL_PRESS, 0);
    ui.MouseMove(GetPoint(goal));
    ui.MouseDown();
    ui.MouseUp();
    ASSERT_EQ(clicks.size(), 1u);
    EXPECT_LT(MathLength(clicks[0] - goal), XY_DIST);
}

TEST(MapWindowOfObserver, LetsHimChooseWhomToWatch) {
    CPlayStage stage;
    UiTest& ui = stage.ui;
    Observe(stage);
    ASSERT_TRUE(stage.GetDialog(DLG_MAP_WINDOW));  // by itself
    EXPECT_FLOAT_EQ(GmContextGet().mapWindowZoom, 2.5f);
    const UiTarget window = ui.Find("GmMapWindow");
    const auto& choices = ui.Spy(UI_MSG_GAME_SELECT);
    TArray<AgentId> people;
    AvFindAgents(AV_FILTER_FOE | AV_FILTER_PLAYER | AV_FILTER_FRIEND, people);
    ASSERT_FALSE(people.IsEmpty());
    const GmMapChart chart = {{48, 48}, 2.5f, FrameGetClientSize(window)};
    const Coord3f at = AvGetPosition(people[0]);
    const Coord2f point = chart.ToLocal(GmMapWorldToMap(GmMapGetShownPlace(), {at.x, at.y}));
    ui.ClickAt(FrameConvertPoint(window, point, {}));
    ASSERT_EQ(choices.size(), 1u);
    EXPECT_TRUE(AvValidate(choices[0].id));
    ui.Monkey(9, 200);
}

}  // namespace
