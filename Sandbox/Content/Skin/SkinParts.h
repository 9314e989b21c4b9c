// Complete parts of the interface, for pictures that add something to them.
//
//     SkinButton(skin, SkinCutBox(skin.Inside(2), 3), SKIN_HOVERED).Emblem(skin.Center(SkinCross(), 5));
#pragma once

#include "Sandbox/Content/Skin/Skin.h"

enum ESkinState : uint8_t { SKIN_NORMAL, SKIN_HOVERED, SKIN_PRESSED, SKIN_DISABLED };
const SkinMetal& SkinGetMetal(ESkinState state);

// Enamel with a rim and a shadow.
CSkin& SkinButton(CSkin& skin, const Sdf& shape, ESkinState state, const PaintColor& color = SKIN_LAPIS);
// A well with a rim: a field, or the slot of an item or a skill.
CSkin& SkinSlot(CSkin& skin, const Sdf& shape, const SkinMetal& metal = SKIN_BRONZE);
// A round badge that fills the picture, with a sign that extends from −1 to 1.
CSkin& SkinMedal(CSkin& skin, const Sdf& sign, const PaintColor& color = SKIN_LAPIS);
// A window's slate, rim and ornaments, for a nine-slice of 128 × 128. A plate that extends beyond the top is
// open there. An alpha of 0 leaves out the slate.
CSkin& SkinWindow(CSkin& skin, const RectF& plate, float alpha = 0.95f);
// A bar's fill: `color` left of the edge, and the empty trough right of it.
CSkin& SkinBar(CSkin& skin, const PaintColor& color, float edge);
