// How files are expanded right after the download, to make loading them faster.
#pragma once

#include "Net/FileCli/FileStore.h"

TArray<FileExpander> ExpandersGet();
// Makes a file's other streams again (see FileSetRemaker).
Result<void> ExpandersRemake(FileId fileId);
