// What a server wants all players to read. On the interactive thread.
//
//     panels.dialogs[DLG_ANNOUNCEMENT] = &GmAnnouncementProc;
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Engine/Text/CodedString.h"

extern const TFrameProc<CodedString> GmAnnouncementProc;
