// The JPEG files of this folder, which the build puts into the program. Paint/Photo.h reads them.
//
//     const CImage gate = *PhotoRead(PhotosFind("Gate"));
#pragma once

#include <cstdint>
#include <span>
#include <string_view>

// It must be there.
std::span<const std::byte> PhotosFind(std::string_view name);
// Changes with any of them: for the recipe of a file that is made from one.
uint32_t PhotosGetDigest();

struct PhotosFile {
    std::string_view name, bytes;
};
std::span<const PhotosFile> PhotosGetAll();
