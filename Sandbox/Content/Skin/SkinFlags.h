// The colours of the flags of the party and of three heroes.
#pragma once

#include "Sandbox/Content/Skin/SkinParts.h"

constexpr PaintColor SKIN_FLAGS[] = {SKIN_AMBER, SKIN_GARNET, PaintRgb(0x3766C0), SKIN_JADE};
