// The window of the mercenaries: heroes who look like the player's characters. He copies his present
// character to a free place, or dismisses a mercenary. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmDialog.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"

extern const TFrameProc<> GmMercenaryRosterProc;
inline constexpr GmDialog<> DLG_MERCENARY_ROSTER(
    {
        .name = u"MercenaryRoster",
        .title = TEXT_DLG_MERCENARIES,
        .windowFlags = GM_DIALOG_FIXED,
    },
    &UI_MSG_OPEN_MERCENARY_ROSTER);
