// A large title over a smaller one, for some seconds in the middle of its parent. Each new one dismisses
// those before it. On the interactive thread.
//
//     GmLabelCreate(m_frame, LABEL, {TextEncodeId(TEXT_VICTORY)});
#pragma once

#include "Engine/Frame/Frame.h"
#include "Vq/Ui/Msg/UiMsgMission.h"

void GmLabelCreate(FrameId parent, uint32_t childCode, const UiLabel& label);
// For the place that the player has come to, if that is worth one.
void GmLabelShowLocation(FrameId parent);
void GmLabelDismissAll();
