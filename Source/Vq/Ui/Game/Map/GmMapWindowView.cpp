#include "Vq/Ui/Game/Map/GmMapWindowView.h"

#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Game/Chart/GmMapPlaces.h"
#include "Vq/Ui/Game/Panels/GmContext.h"

namespace {

constexpr float ZOOM_MIN = 1, ZOOM_MAX = 3.5f;

RectF ToFloat(const WorldMapRect& rect) {
    return {float(rect.x0), float(rect.y0), float(rect.x1), float(rect.y1)};
}

// The whole world for a map that lies in it; otherwise only the map.
RectF FindBounds(const WorldMapRect& place) {
    const WorldMapRect& world = ConstWorldGetData(MissionCliGetMissionWorld()).rect;
    const bool isOfWorld = !GmMapIsFullyRevealed() && MathRectOverlap(place, world);
    return ToFloat(isOfWorld ? world : place);
}

}  // namespace

CGmMapWindowView::CGmMapWindowView(bool showsAll)
    : m_showsAll(showsAll),
      m_place(GmMapGetShownPlace()),
      m_bounds(FindBounds(m_place)),
      m_followed(ToFloat(m_place).Center()),
      m_center{1, m_followed, m_followed, {}} {
    m_followed = FindFollowed();
    JumpTo(m_followed);
}

float CGmMapWindowView::GetZoom() const { return m_showsAll ? 1 : GmContextGet().mapWindowZoom; }

Coord2f CGmMapWindowView::Clamp(Coord2f center) const {
    if (m_showsAll) center = ToFloat(m_place).Center();
    const Coord2f seen = m_size * (1 / GetZoom());
    return {GmMapClampCenter(center.x, seen.x, m_bounds.x0, m_bounds.x1),
            GmMapClampCenter(center.y, seen.y, m_bounds.y0, m_bounds.y1)};
}

void CGmMapWindowView::JumpTo(Coord2f center) { m_center.value = m_center.target = Clamp(center); }

void CGmMapWindowView::SetSize(Coord2f size) {
    m_size = size;
    JumpTo(m_center.target);
}

void CGmMapWindowView::SetZoom(float zoom) {
    GmContextGet().mapWindowZoom = std::clamp(zoom, ZOOM_MIN, ZOOM_MAX);
    JumpTo(m_center.target);
}

Coord2f CGmMapWindowView::FindFollowed() const {
    if (const AgentId agent = AvGetControlledAgent(); AvValidate(agent)) {
        const Coord3f at = AvGetPosition(agent);
        return ToMap({at.x, at.y});
    }
    const CharMarker* marker = CharCliMarkerGet(AvGetControlledMarker());
    return marker ? ToMap(marker->point.Xy()) : m_followed;
}

void CGmMapWindowView::Update(float seconds) {
    constexpr float STILL = 0.02f, OBSERVER_HOLD_SECONDS = 6, HOLD_SECONDS = 1;
    const Coord2f followed = FindFollowed();
    const bool hasMoved = MathLengthSq(followed - m_followed) > STILL * STILL;
    m_followed = followed;
    m_holdSeconds = std::max(0.0f, m_holdSeconds - seconds);
    m_center.Step(seconds);

    const bool isObserver = MissionCliIsObserver();
    if (m_isHeld) {
        if (isObserver || hasMoved) m_holdSeconds = isObserver ? OBSERVER_HOLD_SECONDS : HOLD_SECONDS;
        return;
    }
    bool mustFollow = hasMoved;
    if (isObserver) {
        // An observer's target may move within the picture, but not near its edge.
        const RectF area = GetChart().GetArea();
        const float margin = std::min(area.Width(), area.Height()) / 8;
        mustFollow = followed.x <= area.x0 + margin || followed.x >= area.x1 - margin ||
                     followed.y <= area.y0 + margin || followed.y >= area.y1 - margin;
    }
    if (mustFollow && m_holdSeconds == 0) GlideTo(followed);
}
