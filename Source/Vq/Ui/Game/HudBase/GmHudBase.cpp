#include "Vq/Ui/Game/HudBase/GmHudBase.h"

#include "Engine/Controls/Value/CtlProgress.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Vq/Char/CharData.h"
#include "Vq/Char/Cli/CharCli.h"

GmCorner GmCornerOf(FrameId frame) {
    const RectF rect = FrameGetScreenRect(frame);
    const Coord2f screen = FrameGetScreenSize();
    return {rect.x0 + rect.x1 >= screen.x, rect.y0 + rect.y1<screen.y, rect.Height()> rect.Width()};
}

void GmCornerPlaceTip(FrameId frame, GmCorner corner) {
    const uint32_t innerX = corner.isRight ? FRAME_TIP_LEFT : FRAME_TIP_RIGHT;
    const uint32_t outerX = corner.isRight ? FRAME_TIP_RIGHT : FRAME_TIP_LEFT;
    const uint32_t innerY = corner.isLow ? FRAME_TIP_TOP : FRAME_TIP_BOTTOM;
    const uint32_t outerY = corner.isLow ? FRAME_TIP_BOTTOM : FRAME_TIP_TOP;
    FrameSetTipPlacement(frame, innerX | innerY, corner.isTall ? outerX | innerY : innerX | outerY);
}

void GmSetOpacityAtOnce(FrameId frame, float opacity) {
    FrameSetOpacity(frame, opacity);
    FrameFadeOpacity(frame, opacity, opacity, 0);
}

void GmTakeMouse(FrameId frame, bool takes) {
    FrameSetMouseFlags(frame, takes ? FRAME_MOUSE_FLAGS_DEFAULT : 0, takes ? 0 : FRAME_MOUSE_FLAGS_ALL);
}

void GmShowExperience(FrameId bar) {
    const uint32_t experience = CharCliGetStat(CHAR_STAT_EXPERIENCE);
    const CharExperienceLevel level = CharDataExperienceGetLevel(experience);
    const bool isWithin = level.atLevel <= experience && experience <= level.atNext;
    CtlProgressSetMax(bar, isWithin ? level.atNext - level.atLevel : 1);
    CtlProgressSetCurr(bar, isWithin ? experience - level.atLevel : 1);
}

Coord2f GmMeasureThinBar(Coord2f available) {
    const auto thickness = [](float length, float room) {
        return std::max(4.0f, std::min(room, 0.08f * length));
    };
    return available.x >= available.y ? Coord2f{available.x, thickness(available.x, available.y)}
                                      : Coord2f{thickness(available.y, available.x), available.y};
}
