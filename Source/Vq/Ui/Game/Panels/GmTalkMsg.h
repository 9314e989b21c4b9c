// The window of a conversation.
//
//     view.OpenDialog(DLG_NPC_INTERACT, talk);
#pragma once

#include "Vq/Ui/Game/Panels/GmDialog.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"

inline constexpr GmDialog<UiNpcInteract> DLG_NPC_INTERACT({
    .name = u"NPCInteract",
    .windowFlags = UI_CTL_DLG_CLOSE,
    .place = {-240, 56, 330, 0, FRAME_FORM_H_CENTER | FRAME_FORM_TOP},
    .options = DLG_OPTION_TALK,
});
