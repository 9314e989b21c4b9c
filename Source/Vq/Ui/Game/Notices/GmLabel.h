// A large title over a smaller one, for some seconds in the middle of its parent. Each new one dismisses
// those before it. On the interactive thread.
//
//     GmLabelCreate(m_frame, LABEL, {TextEncodeId(TEXT_VICTORY)});
#pragma once

#include <memory>

#include "Engine/Frame/Frame.h"
#include "Vq/Ui/Msg/UiMsgMission.h"

void GmLabelCreate(FrameId parent, uint32_t childCode, const UiLabel& label);

// In the game view: for what UI_MSG_LABEL_SHOW says, and for the place that the player has come to.
class IGmView;
std::shared_ptr<void> GmLabelJoin(IGmView& view);
