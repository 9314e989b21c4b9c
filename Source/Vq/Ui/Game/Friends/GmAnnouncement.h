// The dialog with an announcement from a server to all players. On the interactive thread.
//
//     panels.dialogs[DLG_ANNOUNCEMENT] = &GmAnnouncementProc;
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Engine/Text/CodedString.h"

extern const TFrameProc<CodedString> GmAnnouncementProc;
