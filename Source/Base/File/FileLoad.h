// Between the file handles and what loads their contents.
#pragma once

#include <functional>

#include "Base/File/Archive.h"

// The load function runs once, on a worker or on the thread that waits for the data.
HFile FileStartLoad(const FilePath& path, uint64_t timestamp, std::function<Result<ByteArray>()> load);

// The newest mounted archive that has the file, or null.
HArchive ArchiveFindMounted(const FilePath& path);
