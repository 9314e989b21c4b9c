#include "Vq/Const/ConstComposite.h"

#include "Base/Rtl/Assert.h"

namespace {

constexpr uint8_t STARTER_COLORS[] = {9, 2, 3, 4, 5, 6, 7, 8};
constexpr uint8_t s_components[COMPOSITE_TYPES] = {8, 8, 8, 3, 6, 4, 5, 7, 7, 7,
                                                   0, 0, 2, 2, 6, 3, 4, 2, 5, 1};

// All professions and both sexes share one layout.
const struct {
    Coord2u dims;
    EGrFormat format = GR_FORMATS;
    std::initializer_list<TRect<uint32_t>> rects[COMPOSITE_COMPONENTS] = {};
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
    return GetBlit(blitId).rects[component];
}

Coord2u ConstCompositeGetBlitDims(uint32_t blitId) { return GetBlit(blitId).dims; }
EGrFormat ConstCompositeGetBlitFormat(uint32_t blitId) { return GetBlit(blitId).format; }
