#include "Vq/Main/Expanders.h"

#include "Engine/Gr/Img/TextureCompletion.h"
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

Result<void> ExpandModel(FileId fileId, ByteArray& bytes) { return MdlDecompFile(fileId, bytes); }

}  // namespace

TArray<FileExpander> ExpandersGet() { return {CompleteTexture, ExpandModel}; }
