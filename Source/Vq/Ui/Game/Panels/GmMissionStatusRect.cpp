#include "Vq/Ui/Game/Panels/GmMissionStatusRect.h"

#include "Engine/Controls/Ctl.h"
#include "Vq/Ui/Game/Panels/GmCodes.h"

RectF GmMissionStatusGetRect(FrameId view) {
    constexpr float FAR_AWAY = 1e6f;
    constexpr int DEPTH = 3;
    const FrameId container = FrameGetChild(view, CONTROL_MISSION_STATUS);
    if (!container) return {};
    TArray<FrameId> frames = {container};
    for (int depth = 0; depth < DEPTH; ++depth)
        for (const FrameId frame : std::exchange(frames, {})) frames.Append(CtlGetChildren(frame));
    RectF shown = {FAR_AWAY, FAR_AWAY, 0, 0};
    for (const FrameId frame : frames) {
        const RectF rect = FrameGetScreenRect(frame);
        if (!FrameIsVisible(frame) || MathRectIsEmpty(rect)) continue;
        shown = {std::min(shown.x0, rect.x0), std::min(shown.y0, rect.y0), std::max(shown.x1, rect.x1),
                 std::max(shown.y1, rect.y1)};
    }
    return shown;
}
