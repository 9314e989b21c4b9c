// The stylist's window, in which the player gives his character another face, hair, skin, size or sex. It
// asks before it sends the change. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmDialog.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"

extern const TFrameProc<> GmHairStyleProc;
inline constexpr GmDialog<> DLG_HAIR_STYLE(
    {
        .name = u"HairStyle",
        .title = TEXT_DLG_HAIR_STYLE,
        .windowFlags = GM_DIALOG_FIXED,
        .pref = PREF_WINDOW_HAIR_STYLE,
    },
    &UI_MSG_OPEN_HAIR_STYLE);
