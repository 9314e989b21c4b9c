#include "Vq/Ui/Game/Map/GmMapOutside.h"

#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Map/Map.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Game/Chart/GmMapPlaces.h"
#include "Vq/Ui/Game/Map/GmMapWindow.h"

CGmMapOutside::CGmMapOutside(FrameId frame, uint32_t childCode, const RectF& world)
    : m_frame(frame), m_childCode(childCode), m_world(world) {
    const uint32_t mission = MissionCliGetMissionId();
    if (!MissionCliIsObserver() && float(GmMapGetPlace().y0) > world.y1 &&
        ConstMissionGetClientData(mission).location != Coord2u{})
        m_entrance = GmMapGetMissionLocation(mission);
}

FrameId CGmMapOutside::GetWindow() const { return FrameGetChild(m_frame, m_childCode); }

void CGmMapOutside::Open() const {
    const FrameId window = FrameCreate(m_frame, MAP_WINDOW_STYLE_EMBEDDED | FRAME_STYLE_MEASURED, m_childCode,
                                       GmMapWindowProc(), u"StandsOut");
    FrameAddClass(window, UiCtlDlgProc().WithFlags(UI_CTL_DLG_CLOSE | UI_CTL_DLG_NO_CLOSE_KEYS |
                                                   UI_CTL_DLG_NO_PLACE_BROADCAST));
    FrameSetLayer(window, 1);
}

// The window's area on the world map, where one tile of its map takes one unit.
RectF CGmMapOutside::GetArea() const {
    constexpr float BESIDE = 28;
    const RectF map = MapGetRect();
    const Coord2f size = {map.Width() / XY_DIST, map.Height() / XY_DIST}, at = *m_entrance;
    const float x = at.x < m_world.Width() / 2 ? at.x + BESIDE : at.x - size.x - BESIDE,
                y = at.y < m_world.Height() / 2 ? at.y + BESIDE : at.y - size.y - BESIDE;
    return {x, y, x + size.x, y + size.y};
}

Coord2f CGmMapOutside::GetMiddle() const {
    const RectF area = GetArea();
    return area.Center();
}

void CGmMapOutside::Place(const GmMapChart& chart) const {
    const FrameId window = GetWindow();
    if (!window) return;
    const RectF area = GetArea();
    FrameSetPosSize(window, chart.ToLocal({area.x0, area.y1}), area.Size() * chart.scale);
    FrameSendMsg(window, MAP_WINDOW_MSG_SET_ANCHOR, chart.ToLocal(*m_entrance));
}
