// Signs that several of the HUD's pictures show. They reach from −1 to 1.
#pragma once

#include "Sandbox/Content/Skin/SkinParts.h"

// Someone's head and shoulders.
Sdf HudArtPerson();
