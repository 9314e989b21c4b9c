#include "Engine/Map/MapFile.h"

#include "Base/File/FileLoad.h"
#include "Base/Rtl/Log.h"
#include "Base/Services/Riff.h"
#include "Engine/Event/Event.h"
#include "Engine/Map/Base/MapDependencies.h"
#include "Engine/Map/MapChunks.h"
#include "Engine/Map/MapRecord.h"
#include "Engine/Model/Data/ModelFile.h"

namespace {

constexpr float DEFAULT_SIDE = 2 * CHUNK_DIMS;
constexpr int MODEL_IS_COMING = 1;  // the code of a failure that passes
constexpr std::string_view DEFAULT_MAP_NAME = "(null)";
constexpr const char* s_stageText[] = {"Raw", "Stripped", "Bloated"};
constexpr const char* s_typeText[] = {"Data", "Dependencies"};

// A map file at one stage.
class CMapReader {
public:
    CMapReader(const FilePath& filename, EMapStage stage) : m_filename(filename), m_stage(stage) {}

    // Calls `present` for each layer that the file has something for, and `absent` for the others.
    template <class Present, class Absent>
    Result<void> Read(std::span<const std::byte> bytes, MsProgress& progress, Present&& present,
                      Absent&& absent) const {
        const Result<CRiffReader> riff = CRiffReader::Open(bytes);
        if (!riff || !MapIsFileType(riff->GetType()))
            return Log(Fail("Map '%s' is not a valid riff type", m_filename.GetDisplayName()));

        const auto readLayer = [&](const MapChunkInfo& info) -> Result<void> {
            const auto data = riff->Find(MapChunkId(info.chunk, m_stage));
            const auto list = riff->Find(MapChunkId(info.chunk, m_stage, MAP_CHUNK_DEPENDENCIES));
            if (data.empty() && list.empty()) {
                if (!info.createDefault) return Refuse("missing", info, MAP_CHUNK_DATA);
                absent(info);
                return {};
            }
            const Result<MapDependencies> files = list.empty() ? MapDependencies() : MapPathRead(list);
            if (!files) return Refuse("corrupt", info, MAP_CHUNK_DEPENDENCIES);
            const Result<void> done = present(info, MapChunkInput{m_filename, data, *files, progress}, list);
            if (done) return {};
            LogPrintf(LOG_DEBUG, "%s: %s", info.name, done.Error());
            return Fail("%s: %s", Refuse("corrupt", info, MAP_CHUNK_DATA).text, done.Error());
        };
        const float share = 1.0f / float(MapGetChunkInfos().size());
        for (const MapChunkInfo& info : MapGetChunkInfos())
            TRY(progress.RunSteps({{share, [&] { return readLayer(info); }}}));
        return {};
    }

private:
    static Failure Log(Failure failure) {
        LogWrite(LOG_ERROR, failure.text);
        return failure;
    }
    Failure Refuse(const char* fault, const MapChunkInfo& info, EMapChunkKind kind) const {
        return Log(Fail("Map '%s' %s chunk '%s %s %s'", m_filename.GetDisplayName(), fault, info.name,
                        s_stageText[m_stage], s_typeText[kind]));
    }

    const FilePath& m_filename;
    const EMapStage m_stage;
};

MapPtr LoadFile(const FilePath& filename, const FilePath& stream, MsProgress& progress) {
    const HFile file = FileOpen(stream);
    return FileLockData(file).empty() ? nullptr : MapDataLoad(filename, FileLockData(file), progress);
}

MapPtr OpenArchiveFile(const FilePath& filename, MsProgress& progress) {
    const FileId fileId = filename.GetFileId();
    if (MapPtr map = LoadFile(filename, {fileId, MAP_STREAM_BLOATED}, progress)) return map;
    LogPrintf(LOG_PERF, "Map file '%s' failed to load.  Attempting to re-bloat.", filename.GetDisplayName());
    const HFile stripped = FileOpen({fileId, MAP_STREAM_STRIPPED});
    if (FileLockData(stripped).empty() || !MapBloat(fileId, FileLockData(stripped))) return nullptr;
    return LoadFile(filename, {fileId, MAP_STREAM_BLOATED}, progress);
}

}  // namespace

Result<ByteArray> MapModelsOfArchive(const FilePath& model) {
    if (!ArchiveFind(model, ARCHIVE_FIND_TO_OPEN)) {
        LogPrintf(LOG_ERROR, "Prop FileExists: %08x", model.GetFileId());
        return Fail("the model %s is missing", model.GetDisplayName());
    }
    const HFile file = ModelLoadCollision(model);
    const std::span<const std::byte> bytes = FileLockData(file);
    if (!FileIsReady(file))
        return FailCode(MODEL_IS_COMING, "the model %s is damaged, and comes anew", model.GetDisplayName());
    return ByteArray(bytes);
}

Result<ByteArray> MapDataBloat(const FilePath& filename, std::span<const std::byte> stripped,
                               MapBloatState& state, MsProgress& progress) {
    CRiffWriter riff(RIFF_TYPE_MAP_BLOATED);
    const auto bloat = [&](const MapChunkInfo& info, const MapChunkInput& input,
                           std::span<const std::byte> list) -> Result<void> {
        ByteWriter bloated;
        if (info.bloat) TRY(info.bloat(input, state, bloated));
        riff.Set(MapChunkId(info.chunk, MAP_STAGE_BLOAT),
                 bloated.Position() ? bloated.Take() : ByteArray(input.data));
        if (!list.empty())
            riff.Set(MapChunkId(info.chunk, MAP_STAGE_BLOAT, MAP_CHUNK_DEPENDENCIES),
                     MapPathWrite(input.files));
        return {};
    };
    TRY(CMapReader(filename, MAP_STAGE_STRIP).Read(stripped, progress, bloat, [](const MapChunkInfo&) {}));
    return riff.Save();
}

// Two conversions of one file may overlap. They give the same bytes, and each writes them whole.
Result<void> MapBloat(FileId fileId, std::span<const std::byte> stripped, MsProgressCallback onProgress) {
    MsProgress progress(std::move(onProgress));
    Result<void> complete;
    MapBloatState state = {[&](const FilePath& model) {
        Result<ByteArray> info = MapModelsOfArchive(model);
        if (info.ErrorCode() == MODEL_IS_COMING) complete = info.GetFailure();
        return info;
    }};
    const ByteArray bloated = TRY(MapDataBloat(fileId, stripped, state, progress));
    // Without a model's shape, its paths would stay wrong for good.
    TRY(complete);
    const Result<void> written = FileWrite({fileId, MAP_STREAM_BLOATED}, bloated);
    if (!written && !EventIsPlayback())
        LogPrintf(LOG_ERROR, "Map '%s' could not be opened for writing", FilePath(fileId).GetDisplayName());
    return written;
}

MapPtr MapDataCreateDefault(MsProgress& progress) {
    MapPtr map = std::make_unique<MapRecord>();
    map->params.rect = {0, 0, DEFAULT_SIDE, DEFAULT_SIDE};
    for (const MapChunkInfo& info : MapGetChunkInfos()) {
        progress.PushTask(1.0f / float(MapGetChunkInfos().size()));
        if (info.createDefault) info.createDefault(*map);
        progress.PopTask();
    }
    return map;
}

MapPtr MapDataLoad(const FilePath& filename, std::span<const std::byte> bloated, MsProgress& progress) {
    MapPtr map = std::make_unique<MapRecord>();
    const auto load = [&](const MapChunkInfo& info, const MapChunkInput& input, auto) {
        return info.load(input, *map);
    };
    const auto create = [&](const MapChunkInfo& info) { info.createDefault(*map); };
    if (!CMapReader(filename, MAP_STAGE_BLOAT).Read(bloated, progress, load, create)) return nullptr;
    return map;
}

MapPtr MapOpen(const FilePath& filename, MsProgress& progress) {
    if (filename.GetDiskPath() == DEFAULT_MAP_NAME) return MapDataCreateDefault(progress);
    MapPtr map =
        filename.IsArchive() ? OpenArchiveFile(filename, progress) : LoadFile(filename, filename, progress);
    if (!map && !EventIsPlayback())
        LogPrintf(LOG_ERROR, "Map '%s' failed to load", filename.GetDisplayName());
    return map;
}
