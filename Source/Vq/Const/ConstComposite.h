// How a dressed character is put together: its components, and where each is painted into the textures that
// they share. The content's makers lay their pictures out by the same rectangles.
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
    COMPOSITE_COMPONENTS,  // also: none
};
constexpr uint32_t COMPOSITE_TYPES = 20;

// Of a model's six texture slots, those that a character uses.
enum ECompositeBlit : uint32_t {
    COMPOSITE_BLIT_SKIN,
    COMPOSITE_BLIT_DRESS,
    COMPOSITE_BLIT_CAPE,
    COMPOSITE_BLITS = 6
};

// The item colours that a new character's outfit may have; 0 beyond the last.
uint32_t ConstCompositeGetTypeComponent(uint32_t index);
ECompositeComponent ConstCompositeGetComponent(uint32_t type);
// In pixels at full resolution. A component's picture covers their bounding box.
std::span<const TRect<uint32_t>> ConstCompositeGetBlitComponents(uint32_t profession, ECharSex sex,
                                                                 uint32_t blitId, uint32_t component);
TRect<uint32_t> ConstCompositeGetBounds(std::span<const TRect<uint32_t>> rects);  // of at least one
Coord2u ConstCompositeGetBlitDims(uint32_t blitId);
EGrFormat ConstCompositeGetBlitFormat(uint32_t blitId);
