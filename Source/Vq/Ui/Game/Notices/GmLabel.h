// A large title over a smaller one, for some seconds in the middle of its parent. A new label dismisses the
// older ones. On the interactive thread.
//
//     GmLabelCreate(m_frame, LABEL, {TextEncodeId(TEXT_VICTORY)});
#pragma once

#include <memory>

#include "Engine/Frame/Frame.h"
#include "Vq/Ui/Msg/UiMsgMission.h"

// `barHeight` is covered at the top of the screen.
void GmLabelCreate(FrameId parent, uint32_t childCode, const UiLabel& label, float barHeight = 0);

// Shows the labels of UI_MSG_LABEL_SHOW, and one for the place that the player has come to.
class IGmView;
std::shared_ptr<void> GmLabelJoin(IGmView& view);
