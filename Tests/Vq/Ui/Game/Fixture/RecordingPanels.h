// A table of panels in which every row is filled with a frame that does nothing but note what it is sent. The
// features that join the view are the client's own.
//
//     CPlayStage stage({.panels = RecordingPanelsCreate()});
//     stage.Command(CONST_KEY_CHAT_OPEN);
//     EXPECT_EQ(RecordingPanelsTake(), "13:88 13:85");          // child code and message, or the call of a hook
#pragma once

#include "Vq/Ui/Game/Panels/GmPanels.h"

GmPanels RecordingPanelsCreate();
// All since the last time.
std::string RecordingPanelsTake();
