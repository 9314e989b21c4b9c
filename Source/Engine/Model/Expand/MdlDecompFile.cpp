#include "Base/File/PendingFile.h"
#include "Base/Rtl/Log.h"
#include "Engine/Model/Expand/IMdlDecomp.h"

namespace {

constexpr size_t NESTING_MAX = 16;  // of files that list files
enum EFailure { FAILURE_BAD_CHUNK = 1, FAILURE_FOR_NOW };

ByteArray ReadOrNothing(const FilePath& path) {
    auto bytes = FileRead(path);
    return bytes ? std::move(*bytes) : ByteArray();
}

// Each stream is replaced as a whole, so two threads that expand one file can't mix their bytes.
Result<void> WriteStream(FileId fileId, EModelStream stream, std::span<const std::byte> bytes) {
    const auto written = FileWrite({fileId, stream}, bytes);
    if (written) return {};
    LogPrintf(LOG_ERROR, "Model Decomp can't write stream %u of '%#08x': %s", stream, fileId,
              written.Error());
    return FailCode(FAILURE_FOR_NOW, "%s", written.Error());
}

// Whether there are any. The first is written last, since that is the one that tells of both.
Result<bool> IMdlDecompUiImages(FileId fileId, std::span<const std::byte> compact) {
    const CRiffReader file = TRY(CRiffReader::Open(compact));
    const std::span image = file.Find(MODEL_CHUNK_IMAGE), second = file.Find(MODEL_CHUNK_SECOND_IMAGE);
    if (image.empty()) return false;
    if (!second.empty()) TRY(WriteStream(fileId, MODEL_STREAM_SECOND_IMAGE, second));
    TRY(WriteStream(fileId, MODEL_STREAM_IMAGE, image));
    return true;
}

// Not so when an older client has expanded it.
bool HasSkeleton(std::span<const std::byte> expanded) {
    const auto file = CRiffReader::Open(expanded);
    return file && ModelReadSkeleton(*file);
}

// Expands a file, and on its way the animation files that need it.
class CExpansion {
public:
    Result<void> Expand(FileId fileId, std::span<const std::byte> compact) {
        m_begun.Add(fileId);
        ++m_depth;
        const auto expansion =
            MdlDecomp(fileId, compact, [&](const FilePath& path) { return Open(path.GetFileId()); });
        --m_depth;
        if (!expansion) return {};

        TRY(WriteStream(fileId, MODEL_STREAM_INFO, expansion->info));
        if (RiffGetType(compact) == RIFF_TYPE_MODEL_WITH_IMAGES) TRY(IMdlDecompUiImages(fileId, compact));
        if (expansion->awaitsAnimationFile)
            return FailCode(FAILURE_FOR_NOW, "an animation file is on its way");
        TRY(WriteStream(fileId, MODEL_STREAM_EXPANDED, expansion->model));
        if (expansion->hasFailedChunk) return FailCode(FAILURE_BAD_CHUNK, "a chunk is bad");
        return {};
    }

private:
    // A file that has begun and has no expansion yet lists itself by way of others, or waits for one.
    MdlAnimationFile Open(FileId fileId) {
        const FilePath expanded(fileId, MODEL_STREAM_EXPANDED);
        MdlAnimationFile file = {ReadOrNothing(fileId), ReadOrNothing(expanded)};
        const auto isIn = [&](const TArray<FileId>& ids) {
            return std::ranges::find(ids, fileId) != ids.end();
        };
        if (!isIn(m_begun) && m_depth < NESTING_MAX && !HasSkeleton(file.expanded)) {
            if (Expand(fileId, file.compact).ErrorCode() == FAILURE_FOR_NOW) m_waiting.Add(fileId);
            file.expanded = ReadOrNothing(expanded);
        }
        file.isComing = isIn(m_waiting) || (file.compact.IsEmpty() && FileMayStillCome(fileId));
        return file;
    }

    TArray<FileId> m_begun, m_waiting;
    size_t m_depth = 0;
};

}  // namespace

Result<void> MdlDecompFile(FileId fileId, std::span<const std::byte> compact) {
    return CExpansion().Expand(fileId, compact);
}

Result<void> MdlDecompFile(FileId fileId) { return MdlDecompFile(fileId, TRY(FileRead(fileId))); }

bool IMdlDecompUnpackUiImpostor(FileId fileId) {
    const HFile file = FileOpen(fileId);
    if (!file) return false;
    const std::span compact = FileLockData(file);
    if (compact.empty()) LogPrintf(LOG_ERROR, "IMdlDecompUnpackUiImpostor: unable to lock file %x", fileId);
    const auto written = IMdlDecompUiImages(fileId, compact);
    return written && *written;
}
