// A file on its way: from the disk, or first from the downloader. Whoever wants a file without waiting keeps
// one of these and looks now and then. One thread at a time.
//
//     m_file = CPendingFile(path);
//     ...
//     switch (m_file.Poll()) {
//         case FILE_READY: m_handle = m_file.Take(); break;
//         case FILE_MISSING: ShowPlaceholder(); break;
//         default: break;                                   // next frame
//     }
#pragma once

#include <functional>

#include "Base/File/File.h"

enum EFileArrival : uint8_t {
    FILE_READY,     // also a damaged one, which has no bytes
    FILE_READING,   // it exists, and a worker reads it
    FILE_FETCHING,  // the supplier gets it
    FILE_ABSENT,    // an archive file that nobody gets, but that somebody may still write
    FILE_MISSING,   // not on the disk, or the supplier knows that there is none
};

class CPendingFile {
public:
    CPendingFile() = default;
    explicit CPendingFile(FilePath path) : m_path(std::move(path)) {}

    // Opens the file as soon as it exists, and asks the supplier for it until then.
    EFileArrival Poll();
    // The same, but waits for the disk. Never for a download.
    EFileArrival Wait();
    bool IsOpen() const { return bool(m_file); }
    // Hands the handle over, or null while there is none. The next Poll opens the file anew.
    HFile Take() { return std::exchange(m_file, nullptr); }

private:
    FilePath m_path;
    HFile m_file;
};

// Who gets the files that no archive has: the downloader, or in tests the sandbox's catalogue. Any thread
// calls.
class IFileSupplier {
public:
    // Somebody waits for the file, and asks again with each look: begin to get it, without waiting. False
    // when it will never come.
    virtual bool Request(FileId fileId) = 0;
    // Whether the file exists where the supplier gets it from, also when Request has given it up.
    virtual bool IsListed(FileId) { return false; }
    // Every look into the archives that finds nothing comes here. A supplier that has the file at hand writes
    // it into the default archive, and returns true.
    virtual bool SupplyAtOnce(FileId) { return false; }
    // The default archive's file has proved damaged, or is still missing because of that. Drops it and begins
    // to get it anew, without waiting. False when it can't be had: then what is there stays.
    virtual bool Replace(FileId) { return false; }

protected:
    ~IFileSupplier() = default;
};
// The supplier stays the caller's. Taking it away, with null, waits for the calls that run.
void FileSetSupplier(IFileSupplier* supplier);
// Makes a file's other streams from its first. They are made again when one proves damaged.
using FileRemaker = Result<void> (*)(FileId fileId);
void FileSetRemaker(FileRemaker remake);
// Is called, on any thread, with each file of the default archive that is damaged and can't be had anew.
void FileSetDamageHandler(std::function<void(const FilePath& path)> handler);
// Asks for a file that no archive has, before anybody waits for it. FILE_FETCHING, FILE_ABSENT or
// FILE_MISSING.
EFileArrival FileRequest(FileId fileId);
// Whether the supplier gets the file, which no archive has yet. Asks for it.
bool FileIsOnItsWay(FileId fileId);
// For a file that wasn't there just now: whether it may be at another try, also after the supplier has given
// it up for this session.
bool FileMayStillCome(FileId fileId);
