// All the sandbox's content together. The file server hands it to a client; tests, gallery and benchmarks get
// it through the ordinary file functions (they link Sandbox.Content):
//
//     const CContentArchive content;
//     const HGrTexture bullet = GrTextureCreateFromFile(PICTURE_BULLET);
#pragma once

#include <set>

#include "Base/File/Archive.h"
#include "Base/File/PendingFile.h"
#include "Sandbox/Content/Catalog/Catalog.h"

// Listed by the build, from the content_area() lines of CMakeLists.txt.
std::span<const CatalogArea> ContentGetAreas();
// Keeps its files in Build/Content, for all kinds of build. Any thread may call.
const CCatalog& ContentGetCatalog();

// While it lives, the default archive is a passing one, and the first look at a file of the catalogue puts
// the file there, as if it had been downloaded. What a test writes or deletes there stays so.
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
