// The client's table of panels, but what the view creates by it does nothing but note what it is sent.
//
//     CPlayStage stage({.panels = RecordingPanelsCreate()});
//     stage.Command(CONST_KEY_CHAT_OPEN);
//     EXPECT_EQ(RecordingPanelsTake(), "Chat:OPEN_LINE Chat:FOCUS");
#pragma once

#include "Vq/Ui/Game/Panels/GmPanels.h"

GmPanels RecordingPanelsCreate();
// All since the last time.
std::string RecordingPanelsTake();
