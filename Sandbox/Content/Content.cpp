#include "Sandbox/Content/Content.h"

#include <filesystem>
#include <random>

#include "Base/Os/DiskFile.h"
#include "Base/Os/Exe.h"
#include "Base/Os/Path.h"

namespace {

// The archive's file has no name on the disk, so it disappears however the program ends.
Result<HArchive> CreatePassingArchive() {
    const std::string path = std::filesystem::temp_directory_path() /
                             StrPrintf("tessarine-content-%x.dat", std::random_device()());
    HArchive archive = TRY(ArchiveCreate(path));
    TRY(DiskFileDelete(path));
    return archive;
}

}  // namespace

const CCatalog& ContentGetCatalog() {
    // Never destroyed, since a worker may still be making a file when the program ends.
    static const CCatalog* const s_catalog = [] {
        auto* catalog = new CCatalog(PathFromString("../Content", PathRemoveFileName(ExeGetPath())));
        const Result<void> filled = catalog->Fill(ContentGetAreas());
        if (!filled) EdAssertFailed(filled.Error().c_str(), __FILE__, __LINE__);
        return catalog;
    }();
    return *s_catalog;
}

CContentArchive::CContentArchive() : m_archive(*CreatePassingArchive()), m_before(ArchiveGetDefault()) {
    ArchiveSetDefault(m_archive);
    FileSetSupplier(this);
}

CContentArchive::~CContentArchive() {
    FileSetSupplier(nullptr);
    ArchiveSetDefault(m_before);
}

bool CContentArchive::Request(FileId fileId) {
    // Reading an unknown file logs it.
    return ContentGetCatalog().Find(fileId) || ContentGetCatalog().Read(fileId);
}

bool CContentArchive::SupplyAtOnce(FileId fileId) {
    if (!ContentGetCatalog().Find(fileId)) return false;
    if (const std::lock_guard lock(m_mutex); m_supplied.contains(fileId)) return true;
    const ByteArray bytes = *ContentGetCatalog().Read(fileId);
    const std::lock_guard lock(m_mutex);
    return !m_supplied.insert(fileId).second || FileWrite(m_archive, fileId, bytes);
}
