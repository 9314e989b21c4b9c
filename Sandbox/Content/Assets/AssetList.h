// The rows of all asset tables (Base/File/Asset.h), as the build generates them for the catalogue.
#pragma once

#include "Base/File/Asset.h"
#include "Sandbox/Content/Audio/Synth.h"
#include "Sandbox/Content/Catalog/Catalog.h"
#include "Sandbox/Content/Paint/Canvas.h"

struct AssetText {
    TextId textId;
    ETextLanguage language;
    std::u16string_view wording;
};
std::span<const AssetText> AssetGetTexts();

struct AssetFile {
    FileId fileId;
    const char* name;
    uint32_t flags;
    uint32_t recipe;
    ByteArray (*make)();
};
std::span<const AssetFile> AssetGetFiles();

// The makers for the kinds of assets.
ByteArray AssetMakePicture(const PictureAsset& picture, uint32_t density, void (*paint)(CCanvas& canvas));
// `shown` has the proportions in which the client shows the picture, unless they are its texture's.
ByteArray AssetMakePhoto(const PictureAsset& picture, std::string_view photo, Coord2u shown = {});
ByteArray AssetMakeForm(std::string_view source);
