// Messages from a cinematic to the game view and to the cinematic's panel.
#pragma once

#include "Base/Rtl/Coord.h"
#include "Engine/Frame/Msg/FrameMsg.h"
#include "Engine/Gr/Ddi/DdiStage.h"
#include "Engine/Text/CodedString.h"

struct UiCameraView {
    Coord3f eye{}, lookAt{};
    float fovRadians = 0;
};
struct UiCameraShake {
    float amplitude, seconds;
};
struct UiCameraShakeSmooth {
    float amplitude, periodSeconds, seconds;
};
inline constexpr TFrameMsg<FrameNothing, UiCameraView> UI_MSG_CAMERA_GET_VIEW;
inline constexpr TFrameMsg<UiCameraShake> UI_MSG_CAMERA_SHAKE;
inline constexpr TFrameMsg<UiCameraShakeSmooth> UI_MSG_CAMERA_SHAKE_SMOOTH;

struct UiCinematicSkipCount {
    uint32_t count, total;
};
struct UiCinematicCaption {
    CodedView text;
    uint32_t ms;
};
struct UiCinematicLabel {
    CodedView text, subText;
    uint32_t ms;
};
struct UiCinematicCover {
    float seconds;
    uint32_t color;
    EGrTexOp operation;
};
inline constexpr TFrameMsg<UiCinematicSkipCount> UI_MSG_CINEMATIC_SKIP_COUNT;
// The value says whether the server has sent a script.
inline constexpr TFrameMsg<bool> UI_MSG_CINEMATIC_START;
inline constexpr TFrameMsg<UiCinematicCaption> UI_MSG_CINEMATIC_CAPTION;
inline constexpr TFrameMsg<UiCinematicLabel> UI_MSG_CINEMATIC_LABEL;
inline constexpr TFrameMsg<> UI_MSG_CINEMATIC_END;
inline constexpr TFrameMsg<> UI_MSG_CINEMATIC_SKIP_DISABLE;
inline constexpr TFrameMsg<float> UI_MSG_CINEMATIC_UNCOVER;  // the fade's seconds
inline constexpr TFrameMsg<UiCinematicCover> UI_MSG_CINEMATIC_COVER;
