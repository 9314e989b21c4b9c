// The colours of effects that don't belong to a profession.
#pragma once

#include "Sandbox/Content/Spells/Effect.h"

constexpr EffectTint TINT_GOLD = {PaintRgb(0xFFE07A), PaintRgb(0xE88A14), EFFECT_SPRITE_TWINKLE, -0.2f};
constexpr EffectTint TINT_SPARKS = {PaintRgb(0xFFE8A8), PaintRgb(0xF07818), EFFECT_SPRITE_TWINKLE, 1};
constexpr EffectTint TINT_LIFE = {PaintRgb(0xA8FFB8), PaintRgb(0x18B060), EFFECT_SPRITE_TWINKLE, -0.4f};
constexpr EffectTint TINT_BLOOD = {PaintRgb(0xE83030), PaintRgb(0x780C14), EFFECT_SPRITE_DROP, 1};
constexpr EffectTint TINT_GLOOM = {PaintRgb(0xB070E8), PaintRgb(0x381060), EFFECT_SPRITE_KNOT, 0.3f};
constexpr EffectTint TINT_SKY = {PaintRgb(0xB8E4FF), PaintRgb(0x2C78E0), EFFECT_SPRITE_TWINKLE};
constexpr EffectTint TINT_FIRE = {PaintRgb(0xFFB038), PaintRgb(0xD82C0C), EFFECT_SPRITE_FLAME, -0.8f,
                                  FOLEY_FIRE};
constexpr EffectTint TINT_WATER = {PaintRgb(0xD8ECF4), PaintRgb(0x88B0C4), EFFECT_SPRITE_DROP, 1.3f};
constexpr EffectTint TINT_EARTH = {PaintRgb(0xA89070), PaintRgb(0x5C4834), EFFECT_SPRITE_TILE, 1.4f};
