// All of the sandbox's content. The file server sends it to clients. Tests, the gallery and benchmarks link
// Sandbox.Content, and then read it with the ordinary file functions:
//
//     const CContentArchive content;
//     const HGrTexture bullet = GrTextureCreateFromFile(PICTURE_BULLET);
#pragma once

#include <set>

#include "Base/File/Archive.h"
#include "Base/File/PendingFile.h"
#include "Sandbox/Content/Catalog/Catalog.h"

// The list comes from the build: the content_area() lines of CMakeLists.txt.
std::span<const CatalogArea> ContentGetAreas();
// Files that have been made are kept in Build/Content, for all build types. Any thread may call.
const CCatalog& ContentGetCatalog();

// While this exists, the default archive is a temporary one. A file of the catalogue is put there when it is
// first accessed, as if it had been downloaded. Tests can write and delete files there.
class CContentArchive final : private IFileSupplier {
public:
    CContentArchive();
    ~CContentArchive();
    CContentArchive(const CContentArchive&) = delete;
    CContentArchive& operator=(const CContentArchive&) = delete;

private:
    bool Request(FileId fileId) override;
    bool SupplyAtOnce(FileId fileId) override;

    HArchive m_archive;
    HArchive m_before;
    std::mutex m_mutex;
    std::set<FileId> m_supplied;
};
