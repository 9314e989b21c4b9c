#include "Vq/Ui/Game/Controls/GmTouchPull.h"

#include "Base/Rtl/Math.h"
#include "Engine/Controls/Scroll/CtlView.h"
#include "Engine/Frame/Layout/FrameRect.h"

bool CGmTouchPull::Begin(const FrameMsgMouse& mouse) {
    if (!(mouse.flags & FRAME_MOUSE_BY_TOUCH) || mouse.button != MOUSE_LEFT) return false;
    FrameId view = m_row;
    while (view && !FrameHasClass(view, CtlViewProc)) view = FrameGetParent(view);
    m_start = {view, GetY(mouse), view ? CtlViewGetScrollDataV(view).position : 0};
    m_isPulling = false;
    return true;
}

void CGmTouchPull::Follow(const FrameMsgMouse& mouse) {
    constexpr float slack = 8;
    if (!m_start) return;
    const float way = GetY(mouse) - m_start->y;
    m_isPulling |= std::abs(way) > slack;
    if (m_isPulling && m_start->view)
        CtlViewSetScrollPosV(m_start->view, m_start->position + MathRoundToInt(way));
}

bool CGmTouchPull::End(const FrameMsgMouse& mouse) {
    return std::exchange(m_start, {}) && !m_isPulling && !(mouse.flags & FRAME_MOUSE_CANCELLED);
}

float CGmTouchPull::GetY(const FrameMsgMouse& mouse) const {
    return FrameGetScreenRect(m_row).y0 + mouse.point.y;
}
