// A joystick for touch screens: a press in its region shows a thumb, which the finger then drags like a
// stick. The region fills the frame, and lets all input through until it is enabled.
//
//     FrameSendMsg(Create(JOYSTICK, GmCtlVirtualJoystickProc({})), CTL_JOYSTICK_MSG_SET, true);
//     notify.On(JOYSTICK, JOYSTICK_NOTIFY_MOVE, [](const JoystickMove& move) { GmWalkSetStick(move.output); });
#pragma once

#include "Engine/Frame/FrameClass.h"

// The response curve, which makes small pushes finer.
struct JoystickCurve {
    bool isOn = true;
    float exponent = 3;
};
extern const TFrameProc<JoystickCurve> GmCtlVirtualJoystickProc;

inline constexpr TFrameMsg<bool> CTL_JOYSTICK_MSG_SET;  // whether it is enabled

// Both vectors are at most 1 long.
struct JoystickMove {
    Coord2f stick;
    Coord2f output;  // after the curve
};
inline constexpr TFrameNotify<JoystickMove> JOYSTICK_NOTIFY_MOVE;
inline constexpr TFrameNotify<bool> JOYSTICK_NOTIFY_ACTIVE;  // the thumb came or went
