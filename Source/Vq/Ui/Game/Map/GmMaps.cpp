#include "Vq/Ui/Game/Map/GmMaps.h"

#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Game/Map/GmMapWorld.h"
#include "Vq/Ui/Game/Panels/GmDragMsg.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"
#include "Vq/Ui/Game/Panels/GmMapMsg.h"

namespace {

constexpr float MAPS_FADE_SECONDS = 0.3f;

class CMaps {
public:
    explicit CMaps(IGmView& view) : m_view(view) {
        view.On(GM_VIEW_MSG_TOGGLE, [this](const GmMenuItem* item) {
            if (item == &START_MENU_WORLD_MAP) IsOpen() ? Close() : Open();
        });
        view.On(GM_VIEW_MSG_UNCOVER, [this](bool& wasCovered) {
            if (!IsOpen()) return;
            wasCovered = true;
            Close();
        });
        view.On(FRAME_MSG_TIMER, [this](const FrameMsgTimer& timer) {
            if (timer.code == CONTROL_WORLD_MAP) m_view.children.ShowHud(SHOW_WORLD_MAP, false);
        });
        view.On(CONTROL_WORLD_MAP, WORLD_MAP_NOTIFY_CLOSE, [this] { Close(); });
        view.On(CONTROL_WORLD_MAP, FRAME_NOTIFY_DESTROYED, [this] { Uncover(); });

        view.On(DLG_MAP_WINDOW, MAP_WINDOW_NOTIFY_CLICK,
                [&](Coord2f point) { view.children.Send(CONTROL_COMPASS, COMPASS_MSG_MAP_CLICK, point); });
        view.On(FRAME_MSG_DRAG_OVER, [](const FrameMsgDrag& drag, int32_t& result) {
            if (drag.kind == MOUSE_OP_DRAG_COMPASS_FLAG) result = GM_DROP_FLAG;
        });
        view.On(FRAME_MSG_DROP, [&](const FrameMsgDrag& drag, int32_t& result) {
            if (drag.kind == MOUSE_OP_DRAG_COMPASS_FLAG)
                result = view.children.Send(CONTROL_COMPASS, COMPASS_MSG_DROP_ON_WORLD, drag);
        });
    }
    ~CMaps() { FrameKillTimer(m_view.frame, CONTROL_WORLD_MAP); }

private:
    bool IsOpen() const { return m_view.children.Has(CONTROL_WORLD_MAP) && !m_isClosing; }

    void Open() {
        FrameId map = m_view.children.Get(CONTROL_WORLD_MAP);
        if (!map)
            map = m_view.children.Create(CONTROL_WORLD_MAP, GmMapWorldProc(MissionCliGetMissionWorld()),
                                         {FRAME_STYLE_FILL_PARENT | FRAME_STYLE_POPUP});
        m_isClosing = false;
        FrameGamepadRegister(map);
        FrameFadeOpacity(map, 0, 1, MAPS_FADE_SECONDS);
        FrameRestartTimer(m_view.frame, CONTROL_WORLD_MAP, MAPS_FADE_SECONDS);
        FrameSendMsg(map, WORLD_MAP_MSG_SHOW, true);
    }

    void Close() {
        if (!IsOpen()) return;
        const FrameId map = m_view.children.Get(CONTROL_WORLD_MAP);
        Uncover();
        m_isClosing = true;
        FrameSendMsg(map, WORLD_MAP_MSG_SHOW, false);
        FrameFadeOpacity(map, 1, 0, MAPS_FADE_SECONDS, FRAME_FADE_DESTROY);
    }

    void Uncover() {
        FrameKillTimer(m_view.frame, CONTROL_WORLD_MAP);
        if (m_view.children.IsHudHiddenBy(SHOW_WORLD_MAP)) m_view.children.ShowHud(SHOW_WORLD_MAP, true);
    }

    IGmView& m_view;
    bool m_isClosing = false;
};

}  // namespace

std::shared_ptr<void> GmMapsJoin(IGmView& view) { return std::make_shared<CMaps>(view); }
