#include "Vq/Ui/Game/Controls/GmDrag.h"

#include "Base/Rtl/Math.h"
#include "Engine/Frame/Input/FrameCursor.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Vq/Ui/Game/Panels/Assets.h"

void CGmDrag::Press(const FrameMsgMouse& mouse) {
    m_hasBegun = false;
    m_pressPoint = mouse.button == MOUSE_LEFT ? std::optional(mouse.point) : std::nullopt;
}

bool CGmDrag::IsPulled(const FrameMsgMouse& mouse) const {
    return !m_hasBegun && m_pressPoint && mouse.buttons & 1 << MOUSE_LEFT &&
           MathLength(mouse.point - *m_pressPoint) >= m_slack;
}

FrameId CGmDrag::Begin(GmDragged thing) {
    // Ends another drag first: it may be this source's own, and resets the members.
    FrameCancelDrag();
    m_hasBegun = m_isRunning = true;
    m_answer.reset();
    m_showAnswer = std::move(thing.showAnswer);
    FrameBeginDrag(m_source, MOUSE_LEFT, thing.flags, thing.kind, std::move(thing.data));
    if (!thing.picture) return {};
    return FrameCreateDragFrame(0, thing.picture, thing.size, thing.hotSpot.value_or(thing.size * 0.5f));
}

void CGmDrag::ShowTakeable(bool canBeTaken) const {
    constexpr Coord2u palm = {7, 14};
    if (m_isRunning || !FrameHasMouseFocus(m_source)) return;
    canBeTaken ? FrameSetCursorArt(m_source, PICTURE_CURSOR_TAKE, palm) : FrameClearCursor(m_source);
}

void CGmDrag::Cancel() const {
    if (m_isRunning) FrameCancelDrag();
}

void CGmDrag::OnMessage(const FrameMsg& msg, const std::function<void(const FrameMsgDrag&)>& onEnd) {
    msg.On(FRAME_MSG_DRAG_MOVE, [&](const FrameMsgDrag& drag) {
        if (std::exchange(m_answer, drag.result) != drag.result) ShowAnswer(drag.result);
    });
    msg.On(FRAME_MSG_DRAG_END, [&](const FrameMsgDrag& drag) {
        m_isRunning = false;
        FrameClearCursor(m_source);
        if (onEnd) onEnd(drag);
    });
}

void CGmDrag::ShowAnswer(int32_t answer) const {
    if (m_showAnswer) return m_showAnswer(answer);
    if (answer) return FrameSetCursorArt(m_source, PICTURE_CURSOR_INTERACT, {0, 0});
    FrameClearCursor(m_source);
    FrameAddCursorOverlay(m_source, PICTURE_CURSOR_REFUSED);
}
