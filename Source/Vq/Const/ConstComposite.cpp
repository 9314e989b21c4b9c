#include "Vq/Const/ConstComposite.h"

#include <algorithm>

#include "Base/Rtl/Math.h"

namespace {

constexpr uint8_t STARTER_COLORS[] = {9, 2, 3, 4, 5, 6, 7, 8};
constexpr uint8_t s_components[COMPOSITE_TYPES] = {8, 8, 8, 3, 6, 4, 5, 7, 7, 7,
                                                   0, 0, 2, 2, 6, 3, 4, 2, 5, 1};

constexpr size_t RECTS_MAX = 2;

// All professions and both sexes share this layout. Unused rectangles are empty.
constexpr struct {
    Coord2u dims;
    EGrFormat format = GR_FORMATS;
    TRect<uint32_t> rects[COMPOSITE_COMPONENTS][RECTS_MAX] = {};
} s_blits[COMPOSITE_BLITS] = {
    {{512, 256},
     GR_FORMAT_DXT1,
     {{{0, 0, 256, 128}},
      {{0, 0, 256, 128}},
      {{0, 0, 256, 128}},
      {{256, 128, 512, 256}, {384, 0, 512, 128}},
      {{256, 0, 384, 128}},
      {{128, 128, 256, 256}},
      {{0, 128, 128, 256}}}},
    {{512, 512},
     GR_FORMAT_DXT5,
     {{{256, 256, 384, 384}},
      {{384, 256, 512, 384}},
      {{0, 256, 256, 512}},
      {{0, 0, 256, 256}},
      {{256, 384, 384, 512}},
      {{256, 0, 512, 256}},
      {{384, 384, 512, 512}}}},
    {{256, 128}, GR_FORMAT_DXT5, {{}, {}, {}, {}, {}, {}, {}, {{0, 0, 256, 128}}}},
};

const auto& GetBlit(uint32_t blitId) {
    ASSERT(blitId < COMPOSITE_BLITS);
    return s_blits[blitId];
}

}  // namespace

uint32_t ConstCompositeGetTypeComponent(uint32_t index) {
    return index < std::size(STARTER_COLORS) ? STARTER_COLORS[index] : 0;
}

ECompositeComponent ConstCompositeGetComponent(uint32_t type) {
    ASSERT(type < COMPOSITE_TYPES);
    return static_cast<ECompositeComponent>(s_components[type]);
}

std::span<const TRect<uint32_t>> ConstCompositeGetBlitComponents(uint32_t profession, ECharSex sex,
                                                                 uint32_t blitId, uint32_t component) {
    ASSERT(profession < CHAR_PROFESSIONS && sex < CHAR_APPEARANCE_SEXES && component < COMPOSITE_COMPONENTS);
    const auto& rects = GetBlit(blitId).rects[component];
    return {rects, std::ranges::find(rects, 0u, &TRect<uint32_t>::x1)};
}

TRect<uint32_t> ConstCompositeGetBounds(std::span<const TRect<uint32_t>> rects) {
    ASSERT(!rects.empty());
    TRect<uint32_t> box = rects[0];
    for (const TRect<uint32_t>& rect : rects) box = MathRectUnion(box, rect);
    return box;
}

Coord2u ConstCompositeGetBlitDims(uint32_t blitId) { return GetBlit(blitId).dims; }
EGrFormat ConstCompositeGetBlitFormat(uint32_t blitId) { return GetBlit(blitId).format; }
