// Downloads the store's pictures when they are needed. A file is waited for only once, and no file stays
// open. On the interactive thread.
//
//     if (StoreFileRequest(picture)) m_material = StoreMaterialFromFile(picture);
//     msg.On(STORE_MSG_FILE_READY, [&](FileId file) { ... });                         otherwise
#pragma once

#include "Base/File/FilePath.h"
#include "Engine/Gr/Material/GrMaterial.h"

// Whether the wait for the file is over, even if it can't be had. Always false for file 0.
bool StoreFileRequest(FileId file);
// Requests all pictures of the category's items for this region.
void StoreFileRequestCategory(uint32_t category);
// Broadcasts STORE_MSG_FILE_READY for files that have come. Call it in each frame.
void StoreFilePoll();
void StoreFileCacheEmpty();

HGrMaterial StoreMaterialFromFile(FileId file);

// The store's region, which follows from the account's territory and the text language.
uint32_t StoreGetRegion();
