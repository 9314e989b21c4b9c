#include "Vq/Main/Expanders.h"

#include "Base/Rtl/ByteCursor.h"
#include "Engine/Gr/Img/TextureCompletion.h"
#include "Engine/Gr/Img/TextureContainer.h"
#include "Engine/Map/Base/MapChunkId.h"
#include "Engine/Map/Map.h"
#include "Engine/Map/Terrain/Make/TrnTexFile.h"
#include "Engine/Model/Expand/MdlDecomp.h"

namespace {

Result<void> CompleteTexture(FileId, ByteArray& bytes) {
    if (!TextureCompletionIsFor(bytes)) return {};
    CTextureCompletion completion(bytes);
    while (completion.Step()) {
    }
    bytes = TRY(completion.TakeFile());
    return {};
}

Result<void> PrepareTerrainTile(FileId, ByteArray& bytes) {
    if (ByteCursor(bytes).Read<uint32_t>() == HTEX_SIGNATURE_TERRAIN) bytes = TRY(TrnTexFileBloat(bytes));
    return {};
}

Result<void> ExpandModel(FileId fileId, ByteArray& bytes) { return MdlDecompFile(fileId, bytes); }

Result<void> ExpandMap(FileId fileId, ByteArray& bytes) {
    if (!MapIsFileType(RiffGetType(bytes))) return {};
    return MapBloat(fileId, bytes);
}

}  // namespace

Result<void> ExpandersRemake(FileId fileId) {
    ByteArray bytes = TRY(FileRead(fileId));
    for (const FileExpander& expand : ExpandersGet()) TRY(expand(fileId, bytes));
    return {};
}

TArray<FileExpander> ExpandersGet() { return {CompleteTexture, PrepareTerrainTile, ExpandModel, ExpandMap}; }
