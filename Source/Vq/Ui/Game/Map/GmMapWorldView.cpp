#include "Vq/Ui/Game/Map/GmMapWorldView.h"

namespace {

RectF GetTravelRect(uint32_t world) {
    const auto& [x0, y0, x1, y1] = ConstWorldGetData(world).rect;
    return {float(x0), float(y0), float(x1), float(y1)};
}

}  // namespace

CGmMapWorldView::CGmMapWorldView(uint32_t world) : m_world(GetTravelRect(world)) {
    constexpr float GLIDE_SECONDS = 0.25f;
    m_center = {GLIDE_SECONDS, GetMiddle(), GetMiddle(), {}};
}

GmMapChart CGmMapWorldView::GetChart() const {
    // Units of the map per UI unit in the overview, where the shorter side shows the whole world.
    const float all = m_size.x < m_size.y ? m_world.Width() / m_size.x : m_world.Height() / m_size.y;
    const float units = m_openness + all * (1 - m_openness);
    return {GetMiddle() * (1 - m_openness) + m_center.value * m_openness, 1 / units, m_size};
}

Coord2f CGmMapWorldView::Clamp(Coord2f center) const {
    return {GmMapClampCenter(center.x, m_size.x, m_world.x0, m_world.x1),
            GmMapClampCenter(center.y, m_size.y, m_world.y0, m_world.y1)};
}

void CGmMapWorldView::SetSize(Coord2f size) {
    m_size = size;
    JumpTo(m_center.target);
}

bool CGmMapWorldView::Update(float seconds) {
    // The spring never quite arrives.
    constexpr float ARRIVED = 0.05f;
    if (m_center.value == m_center.target) return false;
    m_center.Step(seconds);
    if (MathLengthSq(m_center.value - m_center.target) < ARRIVED * ARRIVED) JumpTo(m_center.target);
    return true;
}
