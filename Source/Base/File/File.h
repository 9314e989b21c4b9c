// Files by archive id or disk path. Opening for reading starts a worker that loads, checks and unpacks the
// whole file; the interactive thread asks FileIsReady and does something else until then.
//
//     const HFile file = FileOpen(path);
//     ...
//     if (FileIsReady(file)) Use(FileLockData(file));       // the bytes live as long as the handle
//
// A missing file gives a null handle, which is ready and empty. A damaged one counts as missing as soon as
// that shows, and is ready once the supplier has brought it anew (see PendingFile.h); where nobody can, it
// gives no bytes, with the reason in the log. Any thread may call.
#pragma once

#include <cstddef>
#include <span>

#include "Base/File/FilePath.h"
#include "Base/Rtl/Array.h"
#include "Base/Rtl/Handle.h"
#include "Base/Rtl/Result.h"

class CFile;
using HFile = THandle<CFile>;

// Null when there is no such file.
HFile FileOpen(const FilePath& path);
bool FileIsReady(const HFile& file);
// Waits until the data is there, for a damaged file's new download some seconds at most. Empty for an empty
// or unreadable file.
std::span<const std::byte> FileLockData(const HFile& file);
std::span<const std::byte> FileLockData(HFile&& file) = delete;  // keep the handle, or use FileRead
// The contents as UTF-16 text: with a byte-order mark as it says, else as UTF-8.
std::u16string FileLockText(const HFile& file);
uint64_t FileGetTimestamp(const HFile& file);  // file time

// Opens, waits and copies: for tools, tests and start-up.
Result<ByteArray> FileRead(const FilePath& path);
// Replaces the contents. An archive file is safe once the archive commits.
Result<void> FileWrite(const FilePath& path, std::span<const std::byte> bytes);
bool FileExists(const FilePath& path);
Result<void> FileDelete(const FilePath& path);
