// The lines of all tables of assets (Base/File/Asset.h), as the build hands them to the catalogue.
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

// What their makers come down to.
ByteArray AssetMakePicture(const PictureAsset& picture, uint32_t density, void (*paint)(CCanvas& canvas));
ByteArray AssetMakePhoto(const PictureAsset& picture, std::string_view photo);
ByteArray AssetMakeForm(std::string_view source);
