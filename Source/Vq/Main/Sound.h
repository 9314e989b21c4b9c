// Starts the sound module as the player wants it, and lets it work in every frame.
#pragma once

#include "Vq/Main/Modules.h"

Result<ModuleState> SoundStart();
