#include "Vq/Ui/Pregame/Cards/CardTrack.h"

void CCardTrack::Build(const UiCardSelectParams& params, float aspect) {
    ASSERT(params.visibleCards >= 2);
    constexpr float SELECTED_SCALE = 1.2f;
    m_visibleCards = params.visibleCards;
    m_visibleWidth = std::max(2.0f, SELECTED_SCALE * params.cardSize.y * aspect);

    const float radius = (params.cardSize.x + m_visibleWidth) / 2;
    const uint32_t segments = std::max(m_visibleCards - 2, 1u);
    m_points.Clear();
    for (uint32_t i = 0; i <= segments; ++i) {
        const float angle = MATH_PI * static_cast<float>(i) / static_cast<float>(segments);
        m_points.Add({-radius * std::cos(angle), 0,
                      params.endDepth + radius * (params.bulge - params.endDepth) * std::sin(angle)});
    }
}

// Evaluates a Catmull-Rom spline.
CCardTrack::Point CCardTrack::GetPoint(float place) const {
    const size_t last = m_points.Count() - 1;
    const float along = std::clamp(place, 0.0f, 1.0f) * static_cast<float>(last);
    const size_t before = std::min(static_cast<size_t>(along), last - 1);
    const Coord3f &p0 = m_points[before ? before - 1 : 0], &p1 = m_points[before], &p2 = m_points[before + 1],
                  &p3 = m_points[std::min(before + 2, last)];
    const Coord3f a = (p1 * 3 + p3 - p0 - p2 * 3) * 0.5f, b = p2 * 2 + p0 - (p1 * 5 + p3) * 0.5f,
                  c = (p2 - p0) * 0.5f;
    const float f = along - static_cast<float>(before);
    return {((a * f + b) * f + c) * f + p1, (a * (3 * f) + b * 2) * f + c};
}

float CCardTrack::GetPlace(uint32_t card) const {
    const float fromMiddle = static_cast<float>(card) - (static_cast<float>(m_cardCount) - 1) / 2;
    return 0.5f + fromMiddle * GetSpacing() + m_scroll.value;
}

void CCardTrack::Step(float seconds) {
    m_scroll.Step(seconds);
    Clamp();
}

void CCardTrack::ScrollBy(float places) {
    constexpr float AT_REST = 0.001f;
    if (std::abs(m_scroll.value - m_scroll.target) >= AT_REST) return;
    m_scroll.target = m_scroll.value += places;
    Clamp();
}

void CCardTrack::ScrollIntoView(uint32_t card) {
    if (IsInFullView(card)) return;
    uint32_t first = 0;
    while (first < m_cardCount && !IsInView(first)) ++first;
    // One place from the end that it came in by.
    const float place = GetPlace(card), places = static_cast<float>(m_visibleCards) - 3,
                stop = GetPlace(first) + (place < MARGIN ? 1 : places) * GetSpacing();
    m_scroll.target = m_scroll.value + stop - place;
}

void CCardTrack::Clamp() {
    const bool allFit = m_cardCount + 2 <= m_visibleCards;
    const float limit = allFit ? 0 : static_cast<float>(m_cardCount + 3 - m_visibleCards) / 2 * GetSpacing();
    if (std::abs(m_scroll.value) > limit)
        m_scroll.target = m_scroll.value = std::copysign(limit, m_scroll.value);
}
