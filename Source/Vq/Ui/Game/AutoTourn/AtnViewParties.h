// The page with the parties of one tournament. It follows changes, and asks the server for the parties every
// few seconds. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameClass.h"

struct AtnPartiesCreate {
    uint32_t tournament;  // when the tournament has ended, the page asks to be closed
    bool hasBack;
};
extern const TFrameProc<AtnPartiesCreate> AtnViewPartiesProc;
inline constexpr TFrameNotify<> ATN_PARTIES_NOTIFY_BACK;
inline constexpr TFrameNotify<> ATN_PARTIES_NOTIFY_CLOSE;
