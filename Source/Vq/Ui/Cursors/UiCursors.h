// Gives the frame engine the game's cursors. On the interactive thread, after FrameInit.
#pragma once

void UiCursorsDefine();
// Call it after FrameEnableGamepad. Sizes are in UI units.
void UiCursorsDefineGamepad(float diameter = 40, float overlaySize = 14);
