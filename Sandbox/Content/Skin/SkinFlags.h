// The colours of the party's flag and of three heroes', wherever they are drawn.
#pragma once

#include "Sandbox/Content/Skin/SkinParts.h"

constexpr PaintColor SKIN_FLAGS[] = {SKIN_AMBER, SKIN_GARNET, PaintRgb(0x3766C0), SKIN_JADE};
