// A joystick for fingers: a region in which a press makes a thumb appear, which is dragged as a stick is
// pushed. It fills what it is given, and lets all input through until it is enabled.
//
//     FrameSendMsg(Create(JOYSTICK, GmCtlVirtualJoystickProc({})), CTL_JOYSTICK_MSG_SET, true);
//     notify.On(JOYSTICK, JOYSTICK_NOTIFY_MOVE, [](const JoystickMove& move) { GmWalkSetStick(move.output); });
#pragma once

#include "Engine/Frame/FrameClass.h"

// What makes small pushes finer.
struct JoystickCurve {
    bool isOn = true;
    float exponent = 3;
};
extern const TFrameProc<JoystickCurve> GmCtlVirtualJoystickProc;

inline constexpr TFrameMsg<bool> CTL_JOYSTICK_MSG_SET{84};  // whether it is enabled

// Both are no longer than 1.
struct JoystickMove {
    Coord2f stick;
    Coord2f output;  // after the curve
};
inline constexpr TFrameNotify<JoystickMove> JOYSTICK_NOTIFY_MOVE{FRAME_NOTIFY_EX};
inline constexpr TFrameNotify<bool> JOYSTICK_NOTIFY_ACTIVE{FRAME_NOTIFY_EX + 1};  // the thumb came, or went
// After a short touch that didn't push it, and so meant what stands there. The point is the region's.
inline constexpr TFrameNotify<Coord2f> JOYSTICK_NOTIFY_TAP{FRAME_NOTIFY_EX + 2};
