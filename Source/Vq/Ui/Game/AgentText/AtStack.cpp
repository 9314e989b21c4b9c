#include "Vq/Ui/Game/AgentText/AtStack.h"

#include <algorithm>

void CAtStack::Stack(std::span<RectF> rects) {
    m_order.Clear();
    m_placed.Clear();
    for (uint32_t i = 0; i < rects.size(); ++i) m_order.Add({rects[i].y0 + rects[i].Height() / 2, i});
    std::ranges::sort(m_order);

    for (const auto& [middle, index] : m_order) {
        RectF rect = rects[index];
        const float height = rect.Height();
        // The others are sorted from below, so one that has been passed can't be in the way again.
        for (const RectF& other : m_placed) {
            if (other.y0 >= rect.y1) break;
            if (other.y1 <= rect.y0 || other.x0 >= rect.x1 || other.x1 <= rect.x0) continue;
            rect.y0 = other.y1;
            rect.y1 = other.y1 + height;
        }
        const auto above = std::ranges::upper_bound(m_placed, rect.y0, {}, &RectF::y0);
        m_placed.Insert(static_cast<size_t>(above - m_placed.begin()), rect);
        rects[index] = rect;
    }
}
