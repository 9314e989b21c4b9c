// Signs for clothes and weapons. They extend from −1 to 1, with y pointing down.
#pragma once

#include "Sandbox/Content/Paint/Sdf.h"

Sdf SkinHelm();
Sdf SkinChest(bool isWoman);
Sdf SkinGloves();
Sdf SkinLegs(bool isWoman);
Sdf SkinBoots(bool isWoman);
Sdf SkinSword();
Sdf SkinShield();
