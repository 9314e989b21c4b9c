// Gives the frame engine the game's cursors. After FrameInit, on the interactive thread.
#pragma once

void UiCursorsDefine();
// After FrameEnableGamepad. Sizes are UI units.
void UiCursorsDefineGamepad(float diameter = 40, float overlaySize = 14);
