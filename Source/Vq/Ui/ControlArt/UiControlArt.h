// Gives the engine's controls the game's pictures: the message box's icons, and the bullet of lists in
// markup.
#pragma once

// Call it after FrameInit. The pictures last until the frame engine stops.
void UiControlArtDefine();
