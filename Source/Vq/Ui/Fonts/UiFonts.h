// Gives the frame engine the game's fonts and text styles. Call it once after FrameInit, on the interactive
// thread.
#pragma once

void UiFontsDefine();
