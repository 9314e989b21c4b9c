// The store's pictures are downloaded when it needs them. It waits for each only once, and keeps no file open
// after that. On the interactive thread.
//
//     if (StoreFileRequest(picture)) m_material = StoreMaterialFromFile(picture);
//     msg.On(STORE_MSG_FILE_READY, [&](FileId file) { ... });                         otherwise
#pragma once

#include "Base/File/FilePath.h"
#include "Engine/Gr/Material/GrMaterial.h"

// Whether the wait is over, as it is too for a file that will never come. Never for file 0.
bool StoreFileRequest(FileId file);
// All pictures of its items that this region has.
void StoreFileRequestCategory(uint32_t category);
// Each frame: broadcasts STORE_MSG_FILE_READY for those that have come.
void StoreFilePoll();
void StoreFileCacheEmpty();

HGrMaterial StoreMaterialFromFile(FileId file);

// The store variant of the account's territory and the text language.
uint32_t StoreGetRegion();
