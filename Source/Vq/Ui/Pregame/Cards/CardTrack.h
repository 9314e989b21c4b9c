// The carousel's curved track, and how far its row of cards has scrolled along it. A place on the track goes
// from 0 at the left end to 1 at the right. Only computes.
#pragma once

#include "Base/Rtl/Math.h"
#include "Vq/Ui/Pregame/Cards/UiCardSelect.h"

class CCardTrack {
public:
    static constexpr float VIEWER_DISTANCE = 1.3032253f;  // from depth 0

    // `aspect` is the frame's width over its height.
    void Build(const UiCardSelectParams& params, float aspect);
    // The width that is visible at depth 0.
    float GetVisibleWidth() const { return m_visibleWidth; }

    struct Point {
        Coord3f position, tangent;
    };
    Point GetPoint(float place) const;

    void SetCardCount(uint32_t count) { m_cardCount = count; }
    float GetPlace(uint32_t card) const;
    bool IsInView(uint32_t card) const { return GetPlace(card) >= 0 && GetPlace(card) <= 1; }
    // False near the track's ends, where a card is seen from the side.
    bool IsInFullView(uint32_t card) const {
        return GetPlace(card) >= MARGIN && GetPlace(card) <= 1 - MARGIN;
    }

    void Step(float seconds);
    // Scrolls at once. Does nothing while the row is moving.
    void ScrollBy(float places);
    void ScrollIntoView(uint32_t card);

private:
    static constexpr float MARGIN = 0.1f;

    float GetSpacing() const { return 1 / static_cast<float>(m_visibleCards - 1); }
    void Clamp();

    TArray<Coord3f> m_points;
    float m_visibleWidth = 2;
    uint32_t m_visibleCards = 2, m_cardCount = 0;
    TSpringDamp<float> m_scroll{0.5f, 0, 0, 0};
};
