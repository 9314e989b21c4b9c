#include "Sandbox/Content/Assets/AssetList.h"

#include "Base/Rtl/Str.h"
#include "Base/Services/Profile.h"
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

// Without compression: block artefacts would show in art that is drawn pixel for pixel.
ByteArray AssetMakePicture(const PictureAsset& picture, uint32_t density, void (*paint)(CCanvas& canvas)) {
    CCanvas canvas(picture.dims * density, picture.cells, density);
    paint(canvas);
    return TextureFileMake(canvas.Finish(), GR_FORMAT_ARGB8888);
}

ByteArray AssetMakePhoto(const PictureAsset& picture, std::string_view photo) {
    return TextureFileMake(*PhotoRead(PhotosFind(photo), picture.dims), GR_FORMAT_DXT1);
}

// A form file is its own source (Engine/Frame/Form/FrameFormTable.h), less the comments.
ByteArray AssetMakeForm(std::string_view source) {
    CProfile profile;
    profile.AddText(StrFromUtf8(source));
    const std::string file = profile.Write();
    return ByteArray(std::as_bytes(std::span(file)));
}
