// Character creation: six steps from the chapter to the name. It asks the server to create the character, and
// then to play it. UiScreens.h has the parameter and the notifications. On the interactive thread.
#pragma once

#include "Vq/Ui/Screen/UiScreens.h"

extern const TFrameProc<UiCharCreateParams> CharCreateProc;
