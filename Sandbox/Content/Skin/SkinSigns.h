// Signs that several windows share, in addition to those of Skin.h. They also extend from −1 to 1.
#pragma once

#include "Sandbox/Content/Paint/Sdf.h"

Sdf SkinPerson();  // head and shoulders
Sdf SkinSpeech();
Sdf SkinCrossedSwords();
Sdf SkinHourglass();
Sdf SkinBell();
Sdf SkinCrown();
Sdf SkinHeart();
Sdf SkinCircling();  // for repetition

// Signs for the inventory.
Sdf SkinBackpack();
Sdf SkinBag();
Sdf SkinPouch();
