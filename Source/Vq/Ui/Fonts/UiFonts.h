// Gives the frame engine the game's fonts and text styles. Once after FrameInit, on the interactive thread.
#pragma once

void UiFontsDefine();
