#include "Base/File/PendingFile.h"

#include <atomic>
#include <mutex>
#include <shared_mutex>
#include <unordered_set>

#include "Base/File/FileLoad.h"
#include "Base/Rtl/Recall.h"

namespace {

std::shared_mutex s_supplierMutex;
IFileSupplier* s_supplier;
std::function<void(const FilePath&)> s_damageHandler;
std::atomic<FileRemaker> s_remake;

// The damaged files that are to come anew, until somebody sees them again.
std::mutex s_replacedMutex;
std::unordered_set<FileId> s_replaced;

}  // namespace

EFileArrival CPendingFile::Poll() {
    if (!m_file) m_file = FileOpen(m_path);
    if (m_file) return FileIsReady(m_file) ? FILE_READY : FILE_READING;
    if (!m_path.IsArchive()) return FILE_MISSING;
    return FileRequest(m_path.GetFileId());
}

EFileArrival CPendingFile::Wait() {
    const EFileArrival arrival = Poll();
    if (arrival != FILE_READING) return arrival;
    return Recall(FileWaitForDisk(m_file)) ? FILE_READY : FILE_FETCHING;
}

void FileSetSupplier(IFileSupplier* supplier) {
    const std::unique_lock lock(s_supplierMutex);
    s_supplier = supplier;
    const std::lock_guard replacedLock(s_replacedMutex);
    s_replaced.clear();
}

EFileArrival FileRequest(FileId fileId) {
    const std::shared_lock lock(s_supplierMutex);
    if (!Recall(s_supplier != nullptr)) return FILE_ABSENT;
    return Recall(s_supplier && s_supplier->Request(fileId)) ? FILE_FETCHING : FILE_MISSING;
}

bool FileIsOnItsWay(FileId fileId) { return !FileExists(fileId) && FileRequest(fileId) == FILE_FETCHING; }

bool FileMayStillCome(FileId fileId) {
    const std::shared_lock lock(s_supplierMutex);
    return s_supplier && (s_supplier->Request(fileId) || s_supplier->IsListed(fileId));
}

void FileSetDamageHandler(std::function<void(const FilePath&)> handler) {
    const std::unique_lock lock(s_supplierMutex);
    s_damageHandler = std::move(handler);
}

bool FileReplace(FileId fileId) {
    const std::shared_lock lock(s_supplierMutex);
    // Nobody may look while the old one has gone and this doesn't say yet that another comes.
    const std::lock_guard replacedLock(s_replacedMutex);
    if (!s_supplier || !s_supplier->Replace(fileId)) return false;
    s_replaced.insert(fileId);
    return true;
}

bool FileIsBeingReplaced(FileId fileId) {
    {
        const std::lock_guard lock(s_replacedMutex);
        if (!s_replaced.contains(fileId)) return false;
        if (FileExists(HArchive(), fileId)) return s_replaced.erase(fileId), false;
    }
    return FileIsStillComing(fileId);
}

void FileSetRemaker(FileRemaker remake) { s_remake = remake; }

bool FileRemakeStreams(const FilePath& damaged) {
    const FileRemaker remake = s_remake;
    if (!remake) return false;
    FileDropDamaged({}, damaged);
    return remake(damaged.GetFileId()) && FileExists(HArchive(), damaged);
}

bool FileIsStillComing(FileId fileId) {
    const std::shared_lock lock(s_supplierMutex);
    return s_supplier && s_supplier->Request(fileId);
}

void FileReportDamage(const FilePath& path) {
    const std::shared_lock lock(s_supplierMutex);
    if (s_damageHandler) s_damageHandler(path);
}

bool FileSupplyAtOnce(FileId fileId) {
    const std::shared_lock lock(s_supplierMutex);
    return s_supplier && s_supplier->SupplyAtOnce(fileId);
}
