// Signs that several windows show, beside those of Skin.h. They reach from −1 to 1, too.
#pragma once

#include "Sandbox/Content/Paint/Sdf.h"

Sdf SkinPerson();  // head and shoulders
Sdf SkinSpeech();
Sdf SkinCrossedSwords();
Sdf SkinHourglass();
Sdf SkinBell();
Sdf SkinCrown();
Sdf SkinHeart();
Sdf SkinCircling();  // what comes again

// What an inventory is made of.
Sdf SkinBackpack();
Sdf SkinBag();
Sdf SkinPouch();
