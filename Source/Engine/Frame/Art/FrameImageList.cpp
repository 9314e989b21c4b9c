#include "Engine/Frame/Art/FrameImageList.h"

#include <algorithm>
#include <array>
#include <bit>

namespace {

constexpr size_t LAYERS = 2;
constexpr uint32_t PAGE_FLAGS = GR_TEXTURE_FULL_DETAIL | GR_TEXTURE_NO_MIPS | GR_TEXTURE_ENABLE_MODIFICATION;

Coord2u GetTextureSize(Coord2u imageSize) {
    constexpr uint32_t smallestSide = 4;
    return {std::max(std::bit_ceil(imageSize.x), smallestSide),
            std::max(std::bit_ceil(imageSize.y), smallestSide)};
}

Coord2f ToTexCoords(Coord2u texels, float bias, Coord2u textureSize) {
    return {(static_cast<float>(texels.x) + bias) / static_cast<float>(textureSize.x),
            (static_cast<float>(texels.y) + bias) / static_cast<float>(textureSize.y)};
}

}  // namespace

class CFrameImageList final : public CHandleObject {
public:
    struct Page {
        std::array<HGrTexture, LAYERS> textures;  // each made by the first copy into it
        HGrMaterial material;                     // made when first asked for
    };
    struct Place {
        Page& page;  // until the next Locate
        Coord2u position;
    };

    TArray<FrameImageLayer> layers;
    const Coord2u imageSize, pageSize;
    TArray<Page> pages;
    uint32_t nextIndex = 0;
    TArray<uint32_t> freeIndices;
    uint32_t materialFlags = 0;
    uint32_t sortOrder = GR_SORT_DEFAULT;

    CFrameImageList(const FrameImageLayer& layer, Coord2u imageSize, Coord2u pageSize)
        : layers{layer}, imageSize(imageSize), pageSize(pageSize) {
        ASSERT(imageSize.x && imageSize.y);
        ASSERT(pageSize.x >= imageSize.x && pageSize.y >= imageSize.y);
    }

    bool IsInUse(uint32_t index) const {
        return index < nextIndex && !std::ranges::count(freeIndices, index);
    }

    Place Locate(uint32_t index) {
        ASSERT(IsInUse(index));
        const uint32_t perRow = pageSize.x / imageSize.x, perPage = perRow * (pageSize.y / imageSize.y);
        const uint32_t page = index / perPage, cell = index % perPage;
        if (page >= pages.Count()) pages.SetCount(page + 1);
        return {pages[page], {cell % perRow * imageSize.x, cell / perRow * imageSize.y}};
    }

    const HGrTexture& EnsureTexture(Page& page, size_t layer) const {
        if (!page.textures[layer]) {
            page.textures[layer] = GrTextureCreateEmpty(layers[layer].format, pageSize, 0, PAGE_FLAGS);
            page.material.Close();
        }
        return page.textures[layer];
    }

    HGrMaterial CreateMaterial(Page& page) const {
        // An image that nobody has filled yet is drawn as nothing.
        if (!page.textures[1]) EnsureTexture(page, 0);
        TArray<GrLayer> used;
        for (size_t i = 0; i < layers.Count(); ++i)
            if (page.textures[i])
                used.Add({page.textures[i], layers[i].op, layers[i].texFlags | GR_TEXFLAG_CLAMP});
        return GrMaterialCreate(used, materialFlags | GR_MATERIAL_INTERFACE, sortOrder);
    }
};

static CFrameImageList& Get(const HFrameImageList& list) {
    ASSERT(list);
    return *HandleGetObject(list);
}

HFrameImageList FrameImageListCreate(const FrameImageLayer& layer, Coord2u imageSize) {
    return HandleCreate<CFrameImageList>(layer, imageSize, GetTextureSize(imageSize));
}

HFrameImageList FrameImageListCreateFromArt(const FrameImageLayer& layer, Coord2u imageSize, Coord2u artSize,
                                            const FilePath& art, uint32_t imageCount) {
    ASSERT(!art.IsEmpty());
    HFrameImageList list = HandleCreate<CFrameImageList>(layer, imageSize, artSize);
    Get(list).pages.Emplace().textures[0] = GrTextureCreateFromFile(art, PAGE_FLAGS);
    Get(list).nextIndex = imageCount;
    return list;
}

void FrameImageListAddLayer(const HFrameImageList& list, const FrameImageLayer& layer) {
    ASSERT(Get(list).layers.Count() < LAYERS);
    Get(list).layers.Add(layer);
}

void FrameImageListSetMaterialFlags(const HFrameImageList& list, uint32_t materialFlags, uint32_t sortOrder) {
    Get(list).materialFlags = materialFlags;
    Get(list).sortOrder = sortOrder;
}

uint32_t FrameImageListAllocIndex(const HFrameImageList& handle) {
    CFrameImageList& list = Get(handle);
    return list.freeIndices.IsEmpty() ? list.nextIndex++ : list.freeIndices.Pop();
}

void FrameImageListFreeIndex(const HFrameImageList& list, uint32_t index) {
    ASSERT(Get(list).IsInUse(index));
    Get(list).freeIndices.Add(index);
}

Coord2f FrameImageListGetImageDims(const HFrameImageList& list) {
    const Coord2u size = Get(list).imageSize;
    return {static_cast<float>(size.x), static_cast<float>(size.y)};
}

FrameImage FrameImageListGetImage(const HFrameImageList& handle, uint32_t index) {
    CFrameImageList& list = Get(handle);
    const auto [page, position] = list.Locate(index);
    if (!page.material) page.material = list.CreateMaterial(page);
    return {page.material, ToTexCoords(position, 0.5f, list.pageSize),
            ToTexCoords(list.imageSize, -1, list.pageSize)};
}

FrameImageTexture FrameImageListCreateTexture(const HFrameImageList& handle, uint32_t index) {
    CFrameImageList& list = Get(handle);
    const auto [page, position] = list.Locate(index);
    const Coord2u size = GetTextureSize(list.imageSize);
    const HGrTexture texture = GrTextureCreateEmpty(GR_FORMAT_ARGB8888, size, 0, PAGE_FLAGS);
    // Not every format can be blended from, but each can be copied.
    const HGrTexture scratch = GrTextureCreateEmpty(GR_FORMAT_ARGB8888, size, 0, PAGE_FLAGS);
    uint32_t bltFlags = 0;
    for (const HGrTexture& layer : page.textures) {
        if (!layer) continue;
        GrTextureBlt(scratch, {}, layer, TRect<uint32_t>::At(position, list.imageSize));
        GrTextureCopy(texture, {}, scratch, std::exchange(bltFlags, GR_BLT_BLEND));
    }
    return {texture, ToTexCoords({}, 0.5f, size), ToTexCoords(list.imageSize, -1, size)};
}

void FrameImageListBlt(const HFrameImageList& handle, uint32_t index, Coord2u offset,
                       const HGrTexture& source, const TRect<uint32_t>& sourceRect, uint32_t sourceLevel,
                       uint32_t flags) {
    CFrameImageList& list = Get(handle);
    const auto [page, position] = list.Locate(index);
    GrTextureBlt(list.EnsureTexture(page, flags & FRAME_IMAGE_SECOND_LAYER ? 1 : 0), position + offset,
                 source, sourceRect, sourceLevel, flags & FRAME_IMAGE_BLEND ? uint32_t{GR_BLT_BLEND} : 0);
}

void FrameImageListSetImage(const HFrameImageList& list, uint32_t index, const HGrTexture& source,
                            Coord2u sourcePosition, uint32_t sourceLevel, uint32_t flags) {
    FrameImageListBlt(list, index, {}, source, TRect<uint32_t>::At(sourcePosition, Get(list).imageSize),
                      sourceLevel, flags);
}

void FrameImageListCopyImage(const HFrameImageList& list, uint32_t index, const HFrameImageList& sourceList,
                             uint32_t sourceIndex, uint32_t flags) {
    CFrameImageList& source = Get(sourceList);
    ASSERT(Get(list).imageSize == source.imageSize);
    const auto [page, position] = source.Locate(sourceIndex);
    // A handle of its own, since the pages may move when both lists are one.
    const HGrTexture texture = source.EnsureTexture(page, 0);
    FrameImageListSetImage(list, index, texture, position, 0, flags);
}
