#include "Vq/Ui/Game/Panels/GmMissionStatusRect.h"

#include "Engine/Controls/Ctl.h"
#include "Vq/Ui/Game/Panels/GmCodes.h"

RectF GmMissionStatusGetRect(FrameId view) {
    constexpr int DEPTH = 3;
    const FrameId container = FrameGetChild(view, CONTROL_MISSION_STATUS);
    if (!container) return {};
    TArray<FrameId> frames = {container};
    for (int depth = 0; depth < DEPTH; ++depth)
        for (const FrameId frame : std::exchange(frames, {})) frames.Append(CtlGetChildren(frame));
    RectF shown = MATH_RECT_NONE;
    for (const FrameId frame : frames) {
        const RectF rect = FrameGetScreenRect(frame);
        if (!FrameIsVisible(frame) || MathRectIsEmpty(rect)) continue;
        shown = MathRectUnion(shown, rect);
    }
    return shown;
}
