#include "Vq/Composite/CpsUi.h"

#include "Base/File/File.h"
#include "Base/Rtl/Log.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Model/Expand/MdlDecomp.h"
#include "Engine/Model/Format/ModelRecords.h"
#include "Vq/Composite/Assets.h"
#include "Vq/Composite/CpsBase.h"
#include "Vq/Composite/CpsTex.h"
#include "Vq/Item/Cli/ItemCli.h"

namespace {

constexpr uint32_t ICON_FLAGS = GR_TEXTURE_FULL_DETAIL | GR_TEXTURE_NO_MIPS | GR_TEXTURE_ENABLE_MODIFICATION;
constexpr Coord2u ICON_DIMS = {64, 64};
constexpr uint32_t WHITE = 0xFFFFFFFF;

ModelTexture LoadUiImages(FileId model) {
    const FilePath image(model, MODEL_STREAM_IMAGE), mask(model, MODEL_STREAM_SECOND_IMAGE);
    if (FileExists(image) || (FileExists(model) && IMdlDecompUnpackUiImpostor(model) && FileExists(image)))
        return {GrTextureCreateFromFile(image, ICON_FLAGS),
                FileExists(mask) ? GrTextureCreateFromFile(mask, GR_TEXTURE_BLIT_SOURCE) : nullptr};
    LogPrintf(LOG_ERROR, "LoadUiTexture(): Model (fileId = 0x%x) missing ui texture.", model);
    return {GrTextureCreateFromFile(PICTURE_ITEM_UNKNOWN, ICON_FLAGS),
            GrTextureCreateFromFile(PICTURE_ITEM_UNKNOWN_MASK, ICON_FLAGS)};
}

HGrTexture LoadUiTexture(const ItemData& item) {
    const FileId model = item.flags & ITEM_FLAG_COMPOSITE ? CpsGetItemGeometry(item.fileId) : item.fileId;
    if (!model) {
        LogPrintf(LOG_ERROR, "LoadUiTexture(): Composite %u does not have geometry.", item.fileId);
        return GrBuildColorTexture(WHITE);
    }
    const auto [texture, mask] = LoadUiImages(model);
    const std::optional<GrColorAdjust> dye = CpsGetDye(item);
    if (!mask || !dye) return texture;

    const HGrTexture icon = GrTextureCreateEmpty(GR_FORMAT_DXT3, ICON_DIMS, 0, ICON_FLAGS);
    GrTextureCopy(icon, {0, 0}, texture);
    CpsTexDye(icon, mask, *dye);
    return icon;
}

}  // namespace

HGrTexture CpsLoadItemUiTexture(uint32_t itemId) { return LoadUiTexture(ItemCliGetData(itemId)); }
HGrTexture CpsLoadFileUiTexture(FileId fileId) { return CpsLoadFlaggedUiTexture(fileId, 0); }
HGrTexture CpsLoadFlaggedUiTexture(uint32_t fileId, uint32_t itemFlags) {
    return CpsLoadDyedUiTexture(fileId, itemFlags, ITEM_COLOR_IDENTITY, 0);
}

HGrTexture CpsLoadDyedUiTexture(uint32_t fileId, uint32_t itemFlags, uint16_t dye, uint32_t material) {
    return LoadUiTexture({.fileId = fileId,
                          .material = static_cast<uint8_t>(std::min(material, ITEM_MATERIALS)),
                          .dye = dye,
                          .flags = itemFlags | ITEM_FLAG_DYED});
}
