// What the modules do to their files right after the download, so that loading them needn't.
#pragma once

#include "Net/FileCli/FileStore.h"

TArray<FileExpander> ExpandersGet();
// Makes a file's other streams again (see FileSetRemaker).
Result<void> ExpandersRemake(FileId fileId);
