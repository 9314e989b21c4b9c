#include "Base/File/Archive.h"

#include <algorithm>

#include "Base/File/ArchiveStore.h"
#include "Base/File/FileLoad.h"
#include "Base/Rtl/Recall.h"

namespace {

struct OpenArchives {
    std::mutex mutex;
    HArchive defaultArchive;
    TArray<HArchive> mounted;  // the newest first
};
// Never destroyed: an archive that nobody closed at shutdown must not be closed after all else has gone.
OpenArchives& Archives() {
    static OpenArchives* const s_archives = new OpenArchives;
    return *s_archives;
}

Result<HArchive> OrDefault(const HArchive& archive) {
    if (archive) return archive;
    if (const HArchive standard = ArchiveGetDefault()) return standard;
    return Fail("no data archive is open");
}

// Calls the archive, or fails as the call would when there is none.
template <class Function>
auto With(const HArchive& archive, Function&& function) -> decltype(function(*HandleGetObject(archive))) {
    const auto used = TRY(OrDefault(archive));
    return function(*HandleGetObject(used));
}

HArchive FindInOpen(const FilePath& path) {
    std::lock_guard lock(Archives().mutex);
    const auto has = [&](const HArchive& archive) {
        return archive && HandleGetObject(archive)->Find(path).has_value();
    };
    if (has(Archives().defaultArchive)) return Archives().defaultArchive;
    for (const HArchive& archive : Archives().mounted)
        if (has(archive)) return archive;
    return nullptr;
}

}  // namespace

Result<HArchive> ArchiveCreate(const std::string& path) {
    // It gets its name once it is whole, or a killed program could leave one that nobody can open.
    const std::string fresh = path + ".new";
    if (const auto deleted = DiskFileDelete(fresh); !deleted && deleted.ErrorCode() != DISK_FILE_MISSING)
        return deleted.GetFailure();
    const HArchive archive = HandleCreate<CArchive>(path, TRY(DiskFileOpen(fresh, DISK_FILE_CREATE)), true);
    Result<void> created = HandleGetObject(archive)->Create();
    if (created) created = DiskFileMove(fresh, path);
    if (!created) {
        TRY(DiskFileDelete(fresh));
        return created.GetFailure();
    }
    return archive;
}

Result<HArchive> ArchiveOpen(const std::string& path, EArchiveAccess access) {
    const bool isWritable = access == ARCHIVE_WRITE;
    auto disk = TRY(DiskFileOpen(path, isWritable ? DISK_FILE_WRITE : DISK_FILE_READ));
    const HArchive archive = HandleCreate<CArchive>(path, std::move(disk), isWritable);
    TRY(HandleGetObject(archive)->Load());
    return archive;
}

void ArchiveSetDefault(HArchive archive) {
    std::lock_guard lock(Archives().mutex);
    std::swap(Archives().defaultArchive, archive);
}

HArchive ArchiveGetDefault() {
    std::lock_guard lock(Archives().mutex);
    return Archives().defaultArchive;
}

void ArchiveMount(HArchive archive) {
    std::lock_guard lock(Archives().mutex);
    Archives().mounted.Insert(0, std::move(archive));
}

void ArchiveUnmount(const HArchive& archive) {
    std::lock_guard lock(Archives().mutex);
    TArray<HArchive>& mounted = Archives().mounted;
    const auto found = std::find(mounted.begin(), mounted.end(), archive);
    if (found != mounted.end()) mounted.RemoveAt(static_cast<size_t>(found - mounted.begin()));
}

HArchive ArchiveFind(const FilePath& path, EArchiveFind purpose) {
    HArchive archive = FindInOpen(path);
    if (!archive && FileSupplyAtOnce(path.GetFileId())) archive = FindInOpen(path);
    // The file may also have come since the first look.
    if (!archive && purpose == ARCHIVE_FIND_TO_OPEN)
        archive = FileIsBeingReplaced(path.GetFileId()) ? ArchiveGetDefault() : FindInOpen(path);
    // In the playback of a recorded session the file may have come by download since, or never to this
    // machine.
    if (!Recall(bool(archive))) return nullptr;
    if (!archive)
        RecallFail(StrPrintf("File %s is missing, which the recorded session had", path.GetDisplayName()));
    return archive;
}

Result<void> ArchiveCommit(const HArchive& archive) {
    return With(archive, [](CArchive& object) { return object.Commit(); });
}

Result<void> FileSetAutoCommit(const HArchive& archive, bool on) {
    return With(archive, [&](CArchive& object) { return object.SetAutoCommit(on); });
}

HFile FileOpen(const HArchive& archive, const FilePath& path) {
    const auto used = OrDefault(archive);
    if (!used) return nullptr;
    auto entry = HandleGetObject(*used)->Find(path);
    const bool isReplaceable = *used == ArchiveGetDefault();
    if (!entry && !(isReplaceable && FileIsBeingReplaced(path.GetFileId()))) {
        // It may have come since the first look.
        entry = HandleGetObject(*used)->Find(path);
        if (!entry) return nullptr;
    }
    return FileStartLoad(path, entry ? entry->time : 0, isReplaceable,
                         [archive = *used, path] { return HandleGetObject(archive)->Read(path); });
}

Result<ByteArray> FileRead(const HArchive& archive, const FilePath& path) {
    return With(archive, [&](CArchive& object) { return object.Read(path); });
}

Result<void> FileWrite(const HArchive& archive, const FilePath& path, std::span<const std::byte> bytes,
                       std::optional<uint64_t> time) {
    return With(archive, [&](CArchive& object) { return object.Write(path, bytes, time); });
}

std::optional<uint64_t> FileGetTime(const HArchive& archive, const FilePath& path) {
    const auto used = OrDefault(archive);
    const auto entry = used ? HandleGetObject(*used)->Find(path) : std::nullopt;
    return entry ? std::optional(entry->time) : std::nullopt;
}

bool FileExists(const HArchive& archive, const FilePath& path) {
    const auto used = OrDefault(archive);
    return used && HandleGetObject(*used)->Find(path);
}

Result<void> FileDelete(const HArchive& archive, const FilePath& path) {
    return With(archive, [&](CArchive& object) { return object.Delete(path); });
}

Result<void> FileDeleteFrom(const HArchive& archive, const FilePath& path) {
    return With(archive, [&](CArchive& object) { return object.Delete(path, CArchive::DELETE_FROM_STREAM); });
}

bool FileDropDamaged(const HArchive& archive, const FilePath& path) {
    const auto used = OrDefault(archive);
    return used && HandleGetObject(*used)->DropDamaged(path);
}

std::optional<FileLinkRange> FileGetLinkRange(const HArchive& archive, FileId fileId) {
    const auto used = OrDefault(archive);
    const auto range = used ? HandleGetObject(*used)->GetLinkRange(fileId) : std::nullopt;
    if (!range) return {};
    return FileLinkRange{range->first, range->second};
}

TArray<FilePath> ArchiveVerify(const HArchive& archive) {
    const auto used = OrDefault(archive);
    return used ? HandleGetObject(*used)->Verify() : TArray<FilePath>();
}

bool ArchiveHasLostFiles(const HArchive& archive) {
    const auto used = OrDefault(archive);
    return used && HandleGetObject(*used)->HasLostFiles();
}

Result<TArray<FilePath>> ArchiveRepair(const HArchive& archive) {
    const TArray<FilePath> damaged = ArchiveVerify(archive);
    for (const FilePath& path : damaged) FileDropDamaged(archive, path);
    TRY(With(archive, [](CArchive& object) { return object.Commit(CArchive::COMMIT_ALL); }));
    return damaged;
}
