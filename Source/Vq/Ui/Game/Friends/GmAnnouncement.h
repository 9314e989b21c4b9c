// The dialog with an announcement from a server to all players. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Engine/Text/CodedString.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmDialog.h"

extern const TFrameProc<CodedString> GmAnnouncementProc;
inline constexpr GmDialog<CodedString> DLG_ANNOUNCEMENT({
    .name = u"Announcement",
    .title = TEXT_DLG_ANNOUNCEMENT,
    .place = {.width = 440, .height = 320},
});

class IGmView;

// Opens the dialog when one arrives.
void GmAnnouncementJoin(IGmView& view);
