#include "Sandbox/Content/Photos/Photos.h"

#include <algorithm>

#include "Base/Rtl/Assert.h"

std::span<const std::byte> PhotosFind(std::string_view name) {
    const std::span<const PhotosFile> files = PhotosGetAll();
    const auto file = std::ranges::find(files, name, &PhotosFile::name);
    ASSERT(file != files.end());
    return std::as_bytes(std::span(file->bytes));
}
