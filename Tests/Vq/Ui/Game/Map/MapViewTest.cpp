// The pictures of the world, drawn by the whole client. With TESSARINE_PICTURES set, they leave some in
// Build/Gallery.
#include "Net/Msg/MsgChannel.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Protocol/CharMapMsg.h"
#include "Vq/Ui/Game/Chart/GmMapPlaces.h"
#include "Vq/Ui/Game/Map/GmMapView.h"

namespace {

// The window of a map, as far as its picture goes.
class CMapHost final : public CFrameClass {
public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= FRAME_STYLE_RENDER_3D;
        return {};
    }
    void OnFrameCreate(CGmMapView* view) {
        m_view = view;
        FrameRegisterMsg(m_frame, UI_MSG_EXPLORED_CHANGED);
    }
    void OnFrameRender3d(const FrameMsgRender3d& render) override {
        m_view->Update(render.seconds);
        m_view->Render();
        m_view->RenderMarks();
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_EXPLORED_CHANGED, [&] { m_view->OnExploredChanged(); });
    }

private:
    CGmMapView* m_view = nullptr;
};
constinit const TFrameProc<CGmMapView*> MapHostProc = FrameProcOf<CMapHost>("MapHost");

class MapView : public testing::Test {
protected:
    void Show(const RectF& area) {
        view.SetVisibleArea(area);
        view.SetViewRect(area);
    }
    // Those that lie within so many cells.
    static void Explore(Coord2i middle, int32_t radius) {
        for (int32_t y = -radius; y <= radius; ++y)
            for (int32_t x = -radius; x <= radius; ++x)
                if (x * x + y * y <= radius * radius)
                    MsgChannelGet().Deliver(CharMsgExplore{{uint32_t(middle.x + x), uint32_t(middle.y + y)}});
    }

    CPlayStage stage{{.draws = true, .size = {800, 600}}};
    UiTest& ui = stage.ui;
    CGmMapView view{0, MAP_VIEW_MIST};
    const UiTarget window = ui.Open(MapHostProc(&view), RectF{0, 0, 800, 600});
};

TEST_F(MapView, Pictures) {
    if (!std::getenv("TESSARINE_PICTURES")) GTEST_SKIP() << "Only for looking at.";
    const Coord2f at = {3500, 3900};
    const RectF open = {at.x - 400, at.y - 300, at.x + 400, at.y + 300};
    Show(open);
    ui.Wait(1);
    stage.Photograph("MapViewFresh");
    Explore({106, 126}, 20);
    ui.Wait(1);
    stage.Photograph("MapViewOpen");
    view.SetDetailAmount(0);
    Show({-1024, 0, 9216 + 2048, 9216});
    ui.Wait(1);
    stage.Photograph("MapViewAfar");
    view.SetDetailAmount(0.5f);
    Show({at.x - 2400, at.y - 1800, at.x + 2400, at.y + 1800});
    ui.Wait(1);
    stage.Photograph("MapViewHalf");
}

}  // namespace
