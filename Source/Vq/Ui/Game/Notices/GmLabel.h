// A large title over a smaller one, for some seconds in the middle of its parent. A new label dismisses the
// older ones. On the interactive thread.
//
//     GmLabelCreate(m_frame, LABEL, {TextEncodeId(TEXT_VICTORY)});
#pragma once

#include <memory>

#include "Engine/Frame/Frame.h"
#include "Vq/Ui/Msg/UiMsgMission.h"

void GmLabelCreate(FrameId parent, uint32_t childCode, const UiLabel& label);

// Shows the labels of UI_MSG_LABEL_SHOW, and one for the place that the player has come to.
class IGmView;
std::shared_ptr<void> GmLabelJoin(IGmView& view);
