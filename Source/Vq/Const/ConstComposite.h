// The components of a dressed character, and their places in the textures that they share. The makers of
// these pictures use the same rectangles.
#pragma once

#include <span>

#include "Base/Rtl/Coord.h"
#include "Engine/Gr/Img/Image.h"
#include "Vq/Const/ConstAppearance.h"

enum ECompositeComponent : uint32_t {
    COMPOSITE_FACE,
    COMPOSITE_HEADGEAR,
    COMPOSITE_HAIR,
    COMPOSITE_CHEST,
    COMPOSITE_HANDS,
    COMPOSITE_LEGS,
    COMPOSITE_FEET,
    COMPOSITE_CAPE,
    COMPOSITE_COMPONENTS,  // also stands for none
};
constexpr uint32_t COMPOSITE_TYPES = 20;

// The texture slots that a character uses, of a model's six.
enum ECompositeBlit : uint32_t {
    COMPOSITE_BLIT_SKIN,
    COMPOSITE_BLIT_DRESS,
    COMPOSITE_BLIT_CAPE,
    COMPOSITE_BLITS = 6
};

// Item colours that a new character's outfit may have; 0 beyond the last.
uint32_t ConstCompositeGetTypeComponent(uint32_t index);
ECompositeComponent ConstCompositeGetComponent(uint32_t type);
// In pixels at full resolution. A component's picture covers the bounding box of its rectangles.
std::span<const TRect<uint32_t>> ConstCompositeGetBlitComponents(uint32_t profession, ECharSex sex,
                                                                 uint32_t blitId, uint32_t component);
TRect<uint32_t> ConstCompositeGetBounds(std::span<const TRect<uint32_t>> rects);  // needs at least one
Coord2u ConstCompositeGetBlitDims(uint32_t blitId);
EGrFormat ConstCompositeGetBlitFormat(uint32_t blitId);
