#include "Base/File/PendingFile.h"

#include <shared_mutex>

#include "Base/File/FileLoad.h"
#include "Base/Rtl/Recall.h"

namespace {

std::shared_mutex s_supplierMutex;
IFileSupplier* s_supplier;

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
    FileLockData(m_file);
    return FILE_READY;
}

void FileSetSupplier(IFileSupplier* supplier) {
    const std::unique_lock lock(s_supplierMutex);
    s_supplier = supplier;
}

EFileArrival FileRequest(FileId fileId) {
    const std::shared_lock lock(s_supplierMutex);
    if (!Recall(s_supplier != nullptr)) return FILE_ABSENT;
    return Recall(s_supplier && s_supplier->Request(fileId)) ? FILE_FETCHING : FILE_MISSING;
}

bool FileIsOnItsWay(FileId fileId) { return !FileExists(fileId) && FileRequest(fileId) == FILE_FETCHING; }

bool FileSupplyAtOnce(FileId fileId) {
    const std::shared_lock lock(s_supplierMutex);
    return s_supplier && s_supplier->SupplyAtOnce(fileId);
}
