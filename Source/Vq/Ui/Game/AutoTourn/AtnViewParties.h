// The page with the parties of one tournament. It follows them by itself, and asks for them again every few
// seconds. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameClass.h"

struct AtnPartiesCreate {
    uint32_t tournament;  // once it is gone, the page asks to be closed
    bool hasBack;
};
extern const TFrameProc<AtnPartiesCreate> AtnViewPartiesProc;
inline constexpr TFrameNotify<> ATN_PARTIES_NOTIFY_BACK{7};
inline constexpr TFrameNotify<> ATN_PARTIES_NOTIFY_CLOSE{8};
