// A drag out of a control, as a member of the control's class: its beginning, the picture at the pointer, a
// cursor for the target's answer, and its end. On the interactive thread.
//
//     void OnFrameMouseDown(const FrameMsgMouse& mouse) override { m_drag.Press(mouse); }
//     void OnFrameMouseMove(const FrameMsgMouse& mouse) override {
//         if (m_drag.IsPulled(mouse)) m_drag.Begin({MOUSE_OP_DRAG_ITEM, m_item, IconProc(m_item), {39, 48}});
//     }
//     void OnMessage(FrameMsg& msg) override {
//         m_drag.OnMessage(msg, [&](const FrameMsgDrag& end) {
//             if (end.result == GM_DROP_DISCARD) Discard();
//         });
//     }
//     CGmDrag m_drag{m_frame};
//
// Something that is dragged as soon as it is pressed, or without a press, needs Begin and OnMessage alone.
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Engine/Frame/Input/FrameInputMsg.h"
#include "Vq/Ui/Game/Panels/GmDragMsg.h"

struct GmDragged {
    EGmDrag kind;
    FrameValue data = {};
    FrameRecipe picture = {};  // none for a tool
    Coord2f size = {};
    std::optional<Coord2f> hotSpot = {};  // from the picture's lower left corner; otherwise the middle
    uint32_t flags = 0;                   // FRAME_DRAG_UNTIL_PRESS
    // Sets the source's cursor for the target's answer, in place of a pointing hand or a sign of refusal.
    std::function<void(int32_t answer)> showAnswer = {};
};

class CGmDrag {
public:
    explicit CGmDrag(FrameId source, float slack = 3) : m_source(source), m_slack(slack) {}

    void Press(const FrameMsgMouse& mouse);
    // Whether the pointer has gone so far since the press that the drag should begin now.
    bool IsPulled(const FrameMsgMouse& mouse) const;
    // Returns the picture's frame, which goes with the drag.
    FrameId Begin(GmDragged thing);
    // Shows an open hand if the source has something to take, while the pointer is over it and drags nothing.
    void ShowTakeable(bool canBeTaken) const;
    // For when the dragged thing vanishes. The drag ends as if no target had taken it.
    void Cancel() const;

    // Whether a drag has begun since the last press, which then was no click.
    bool HasBegun() const { return m_hasBegun; }
    bool IsRunning() const { return m_isRunning; }
    FrameId GetSource() const { return m_source; }

    // Takes all messages of the source. When `onEnd` is called, the source's cursor is cleared already.
    void OnMessage(const FrameMsg& msg, const std::function<void(const FrameMsgDrag&)>& onEnd = {});

private:
    void ShowAnswer(int32_t answer) const;

    const FrameId m_source;
    const float m_slack;
    std::optional<Coord2f> m_pressPoint;
    std::optional<int32_t> m_answer;
    std::function<void(int32_t)> m_showAnswer;
    bool m_hasBegun = false, m_isRunning = false;
};
