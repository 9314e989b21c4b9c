#include "Base/File/File.h"
#include "Base/Os/Path.h"
#include "Base/Rtl/Log.h"
#include "Engine/Model/Expand/IMdlDecomp.h"

ModelNames IMdlDecompListAnimFiles(std::span<const std::byte> compactFile) {
    const auto file = CRiffReader::Open(compactFile);
    if (!file) return {};
    CModelCursor in(file->Find(MODEL_CHUNK_COMPACT_ANIMATION_FILES));
    return in.Read<uint32_t>() == MODEL_CHUNK_VERSION ? ModelReadNames(in.ReadRest()) : ModelNames();
}

namespace {

// Depth first, each file once.
class CGatherer {
public:
    CGatherer(const FilePath& model, const ModelSkeletonHeader& header, const MdlOpenAnimationFile& open)
        : m_model(model), m_header(header), m_open(open), m_seen{model.ToLower()} {}

    void AddListed(const FilePath& lister, std::span<const std::byte> compactFile) {
        for (const std::u16string& name : IMdlDecompListAnimFiles(compactFile)) {
            const FilePath path = FileResolveName(lister, name);
            if (const auto added = Add(path); !added) {
                LogWrite(LOG_ERROR, added.Error());
                LogPrintf(LOG_ERROR, "failed to combine skeleton %s",
                          (path.IsEmpty() ? FilePath(name) : path).GetDisplayName());
            }
        }
    }
    MdlAnimationFiles Take() { return std::move(m_files); }

private:
    static Result<CRiffReader> Open(const FilePath& path, uint32_t stream, std::span<const std::byte> bytes) {
        if (bytes.empty()) {
            if (!path.IsArchive())
                LogPrintf(LOG_ERROR, "MdlBloat: unable to find anim file %s", path.GetDiskPath());
            else if (FileExists(FilePath(path.GetFileId(), stream)))
                LogPrintf(LOG_ERROR, "MdlBloat: unable to lock file %x", path.GetFileId());
            else
                LogPrintf(LOG_ERROR, "MdlBloat: unable to find anim file 0x%x", path.GetFileId());
            return Fail("missing");
        }
        auto file = CRiffReader::Open(bytes);
        if (!file) LogWrite(LOG_ERROR, "failed to create riff");
        return file;
    }
    Result<ModelSkeletonData> Read(const FilePath& path, const MdlAnimationFile& bytes) {
        if (bytes.expanded.IsEmpty()) m_files.isOneComing |= bytes.isComing;
        return ModelReadSkeleton(TRY(Open(path, MODEL_STREAM_EXPANDED, bytes.expanded)));
    }

    Result<void> Add(const FilePath& path) {
        if (path.IsEmpty()) return Fail("MdlBloat: an archive file names a file on disk");
        if (path.ToLower() == m_seen[0]) return Fail("MdlBloat: the model lists itself");
        if (std::ranges::find(m_seen, path.ToLower()) != m_seen.end()) return {};
        if (m_seen.Count() > UINT8_MAX) return Fail("MdlBloat: too many animation files");
        m_seen.Add(path.ToLower());

        const MdlAnimationFile bytes = m_open ? m_open(path) : MdlAnimationFile();
        auto skeleton = Read(path, bytes);
        if (!skeleton || !skeleton->IsValid() || skeleton->hasRest) return Fail("MdlBloat: Parse error");
        if (skeleton->signature.bones != m_header.signature.bones)
            return Fail("MdlBloat: Model signatures differ");
        if (skeleton->bones.Count() != m_header.boneCount) return Fail("MdlBloat: Animation counts differ");
        if (skeleton->signature != m_header.signature) return Fail("MdlBloat: Vis signatures differ");

        const std::string_view folder = PathRemoveFileName(m_model.GetDiskPath());
        m_files.names.Add(
            (path.IsArchive() ? path : FilePath::FromDisk(PathMakeRelative(folder, path.GetDiskPath())))
                .GetCoded());
        m_files.skeletons.Add(std::move(*skeleton));
        if (Open(path, MODEL_STREAM_COMPACT, bytes.compact)) AddListed(path, bytes.compact);
        return {};
    }

    const FilePath& m_model;
    const ModelSkeletonHeader& m_header;
    const MdlOpenAnimationFile& m_open;
    TArray<FilePath> m_seen;
    MdlAnimationFiles m_files;
};

struct Candidate {
    ModelSequenceRecord record;
    TArray<std::pair<int32_t, uint8_t>> points = {};  // time and key
};

void AddOwn(CModelCursor& in, const MdlSequences& own, TArray<Candidate>& candidates) {
    for (const ModelSequenceRecord& record : own.records) {
        const size_t first = record.sequence.firstActionPoint, end = record.sequence.endActionPoint;
        if (!in.Require(first <= end && end <= own.pointTimes.Count())) return;
        candidates.Add({record});
        for (size_t i = first; i < end; ++i)
            candidates.Top().points.Add({own.pointTimes[i], own.pointKeys[i]});
    }
}

// Only those whose keys the file has itself.
void AddFile(const ModelSkeletonData& file, uint8_t fileIndex, TArray<Candidate>& candidates) {
    for (const ModelSequence& s : file.sequences) {
        if (s.fileIndex) continue;
        candidates.Add({{fileIndex, {s.id, s.start, s.end, 0, 0, s.loopStart, s.value}}});
        for (const auto& [key, seconds] : s.actionPoints)
            candidates.Top().points.Add(
                {MathRoundToInt(seconds * MODEL_TICKS_PER_SECOND), static_cast<uint8_t>(key)});
    }
}

}  // namespace

MdlAnimationFiles IMdlDecompAnimFiles(const FilePath& model, std::span<const std::byte> compactFile,
                                      const ModelSkeletonHeader& header, const MdlOpenAnimationFile& open) {
    CGatherer gatherer(model, header, open);
    gatherer.AddListed(model, compactFile);
    return gatherer.Take();
}

MdlSequences IMdlDecompCombineSequences(CModelCursor& in, const MdlSequences& own,
                                        std::span<const ModelSkeletonData> files) {
    TArray<Candidate> candidates;
    AddOwn(in, own, candidates);
    for (size_t i = 0; i < files.size(); ++i) AddFile(files[i], static_cast<uint8_t>(i + 1), candidates);
    std::ranges::stable_sort(candidates, {},
                             [](const Candidate& c) { return uint32_t{c.record.sequence.id}; });

    MdlSequences combined;
    for (auto& [record, points] : candidates) {
        const ModelSequenceRecord* const last =
            combined.records.IsEmpty() ? nullptr : &combined.records.Top();
        if (last && last->sequence.id == record.sequence.id && last->fileIndex != record.fileIndex) continue;
        if (combined.records.Count() == UINT16_MAX ||
            combined.pointTimes.Count() + points.Count() > UINT16_MAX) {
            LogWrite(LOG_ERROR, "skeleton exceeds maximum sequences after combination");
            break;
        }
        record.sequence.firstActionPoint = static_cast<uint8_t>(combined.pointTimes.Count());
        for (const auto& [time, key] : points) {
            combined.pointTimes.Add(time);
            combined.pointKeys.Add(key);
        }
        record.sequence.endActionPoint = static_cast<uint8_t>(combined.pointTimes.Count());
        combined.records.Add(record);
    }
    return combined;
}
