#include "Sandbox/Content/Assets/AssetList.h"

#include <bit>

#include "Base/Rtl/Str.h"
#include "Base/Services/Profile.h"
#include "Engine/Gr/Img/ImgScale.h"
#include "Sandbox/Content/Paint/Photo.h"
#include "Sandbox/Content/Paint/TextureFile.h"
#include "Sandbox/Content/Photos/Photos.h"

void AssetsListFiles(CCatalog& catalog) {
    for (const AssetText& text : AssetGetTexts())
        catalog.AddText(text.textId, std::u16string(text.wording), text.language);
    for (const AssetFile& file : AssetGetFiles())
        catalog.Add(file.fileId,
                    file.name == std::string_view("-") ? StrPrintf("%#x", file.fileId) : file.name, file.make,
                    file.flags, file.recipe ^ PhotosGetDigest());
}

// Rounds up to a power of two, as textures require.
static uint32_t GetTextureSide(uint32_t side) {
    const uint32_t below = std::bit_floor(side);
    return std::max(side < below * 3 / 2 ? below : 2 * below, 4u);
}

// Uncompressed, since block artefacts would be visible in interface pictures.
ByteArray AssetMakePicture(const PictureAsset& picture, uint32_t density, void (*paint)(CCanvas& canvas)) {
    const Coord2u used = {picture.cells.x * picture.cellDims.x, picture.cells.y * picture.cellDims.y};
    CCanvas images(used * density, picture.cells, density), sheet(picture.dims * density);
    paint(images);
    for (uint32_t y = 0; y < images.GetDims().y; ++y)
        for (uint32_t x = 0; x < images.GetDims().x; ++x) sheet.At(x, y) = images.At(x, y);

    CImage pixels = sheet.Finish();
    const Coord2u dims = {GetTextureSide(pixels.GetDims().x), GetTextureSide(pixels.GetDims().y)};
    if (dims != pixels.GetDims()) {
        CImage stretched(GR_FORMAT_ARGB8888, dims, 1);
        ImgScale(stretched, pixels, 0.5f);
        pixels = std::move(stretched);
    }
    return TextureFileMake(pixels, GR_FORMAT_ARGB8888);
}

ByteArray AssetMakePhoto(const PictureAsset& picture, std::string_view photo, Coord2u shown) {
    const CImage image = *PhotoRead(PhotosFind(photo), shown.x ? shown : picture.dims);
    if (!shown.x) return TextureFileMake(image, GR_FORMAT_DXT1);
    CImage texture(GR_FORMAT_ARGB8888, picture.dims, 1);
    ImgScale(texture, image, 0.5f);
    return TextureFileMake(texture, GR_FORMAT_DXT1);
}

// Form files are text (Engine/Frame/Form/FrameFormTable.h). Only the comments are removed.
ByteArray AssetMakeForm(std::string_view source) {
    CProfile profile;
    profile.AddText(StrFromUtf8(source));
    const std::string file = profile.Write();
    return ByteArray(std::as_bytes(std::span(file)));
}
