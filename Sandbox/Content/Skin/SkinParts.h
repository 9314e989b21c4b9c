// Whole parts of the interface, for pictures that are one of these with something on it.
//
//     SkinButton(skin, SkinCutBox(skin.Inside(2), 3), SKIN_HOVERED).Emblem(skin.Center(SkinCross(), 5));
#pragma once

#include "Sandbox/Content/Skin/Skin.h"

enum ESkinState : uint8_t { SKIN_NORMAL, SKIN_HOVERED, SKIN_PRESSED, SKIN_DISABLED };
const SkinMetal& SkinGetMetal(ESkinState state);

// Enamel in a rim, with its shadow.
CSkin& SkinButton(CSkin& skin, const Sdf& shape, ESkinState state, const PaintColor& color = SKIN_LAPIS);
// A well in a rim: a field, or the slot of an item or a skill.
CSkin& SkinSlot(CSkin& skin, const Sdf& shape, const SkinMetal& metal = SKIN_BRONZE);
// A round badge that fills the picture, with a sign that reaches from −1 to 1.
CSkin& SkinMedal(CSkin& skin, const Sdf& sign, const PaintColor& color = SKIN_LAPIS);
// A window's slate, rim and ornaments, for a nine-slice of 128 × 128. A plate that reaches beyond the top is
// open there. With an alpha of 0 it has no slate.
CSkin& SkinWindow(CSkin& skin, const RectF& plate, float alpha = 0.95f);
// A bar's fill: `color` left of the edge, and the empty trough right of it.
CSkin& SkinBar(CSkin& skin, const PaintColor& color, float edge);
