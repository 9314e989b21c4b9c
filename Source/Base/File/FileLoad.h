// Between the file handles and what loads their contents.
#pragma once

#include <functional>

#include "Base/File/Archive.h"

// The load function runs once, on a worker or on the thread that waits for the data.
HFile FileStartLoad(const FilePath& path, uint64_t timestamp, std::function<Result<ByteArray>()> load);

// The default archive or else the newest mounted one that has the file, or null.
HArchive ArchiveFind(const FilePath& path);
// Whether the supplier has written the file just now.
bool FileSupplyAtOnce(FileId fileId);
