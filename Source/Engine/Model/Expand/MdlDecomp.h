// Expands compact model files into the form that the model module reads. It uses no graphics and keeps no
// state, so any thread may call it.
//
//     if (!FileExists({id, MODEL_STREAM_EXPANDED})) MdlDecompFile(id);
#pragma once

#include <functional>

#include "Base/File/FilePath.h"
#include "Base/Rtl/Array.h"
#include "Base/Rtl/Result.h"

// Expands an archive file's compact stream into its other streams, and first those of its animation files
// that need it. It fails, with the reasons in the log, when a chunk is bad (the others are kept) or a stream
// can't be written. While an animation file is on its way only the information and the images are kept, since
// the model would lose those sequences for good. What isn't a model is left alone.
Result<void> MdlDecompFile(FileId fileId, std::span<const std::byte> compact);
// Reads the compact stream itself.
Result<void> MdlDecompFile(FileId fileId);

// Only the interface images, as their two streams. False when the file has none, or they can't be written.
bool IMdlDecompUnpackUiImpostor(FileId fileId);

// Bytes in, bytes out.

// Both forms of an animation file; empty where there is none.
struct MdlAnimationFile {
    ByteArray compact, expanded;
    bool isComing = false;  // or waits for a file that it lists itself
};
using MdlOpenAnimationFile = std::function<MdlAnimationFile(const FilePath& path)>;

struct MdlExpansion {
    ByteArray model, info;  // chunk files
    bool hasFailedChunk = false;
    bool awaitsAnimationFile = false;
};
// Fails only for what isn't a model. The name is for the log, and what the file's own names are relative to.
Result<MdlExpansion> MdlDecomp(const FilePath& name, std::span<const std::byte> compact,
                               const MdlOpenAnimationFile& openAnimationFile = {});
