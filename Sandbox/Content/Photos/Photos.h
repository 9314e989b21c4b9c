// The JPEG files of this folder, which the build embeds in the program. Paint/Photo.h reads them.
//
//     const CImage gate = *PhotoRead(PhotosFind("Gate"));
#pragma once

#include <cstdint>
#include <span>
#include <string_view>

// The photo must exist.
std::span<const std::byte> PhotosFind(std::string_view name);
// Changes whenever a photo changes: for the recipes of files that are made from photos.
uint32_t PhotosGetDigest();

struct PhotosFile {
    std::string_view name, bytes;
};
std::span<const PhotosFile> PhotosGetAll();
