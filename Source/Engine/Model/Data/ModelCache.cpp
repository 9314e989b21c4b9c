#include "Engine/Model/Data/ModelCache.h"

#include "Base/Rtl/Log.h"
#include "Base/Rtl/Time.h"
#include "Engine/Model/Data/ModelFile.h"

namespace {

constexpr int32_t KEEP_UNUSED_MS = 1000;
// Animation files list animation files.
constexpr uint32_t LINEAGE_DEPTH_MAX = 32;

template <class T>
class TCache {
public:
    std::shared_ptr<T> Find(const FilePath& name) {
        const auto found = m_entries.find(name.ToLower());
        return found == m_entries.end() ? nullptr : Share(found->second);
    }
    std::shared_ptr<T> Add(const FilePath& name, std::unique_ptr<T> object) {
        return Share(m_entries[name.ToLower()] = {std::move(object)});
    }
    bool Has(const FilePath& name) const { return m_entries.contains(name.ToLower()); }

    void Purge(const FilePath& name) {
        const auto found = m_entries.find(name.ToLower());
        if (found != m_entries.end() && found->second.users.expired()) m_entries.erase(found);
    }
    // Returns whether anything went.
    bool Purge(bool all) {
        const uint32_t now = TimeGetMs();
        return std::erase_if(m_entries, [&](const auto& item) {
            const Entry& entry = item.second;
            return entry.users.expired() &&
                   (all || static_cast<int32_t>(now - entry.releasedMs) > KEEP_UNUSED_MS);
        });
    }

private:
    struct Entry {
        std::unique_ptr<T> object;
        std::weak_ptr<T> users = {};
        uint32_t releasedMs = 0;
    };

    static std::shared_ptr<T> Share(Entry& entry) {
        std::shared_ptr<T> shared = entry.users.lock();
        if (!shared)
            entry.users = shared = {entry.object.get(), [&entry](T*) { entry.releasedMs = TimeGetMs(); }};
        return shared;
    }

    std::map<FilePath, Entry> m_entries;
};

// Never destroyed: what they hold at the process's end would outlive the graphics modules' own statics.
TCache<CModelGeometry>& s_geometries = *new TCache<CModelGeometry>;
TCache<ModelSkeleton>& s_skeletons = *new TCache<ModelSkeleton>;
uint32_t s_lineageDepth = 0;

void LogFailure(const FilePath& name, int code) {
    LogPrintf(LOG_ERROR, "Model: load failed on '%s' (%u)", name.GetDisplayName(), code);
}

// The expanded form of a file, opened when something is needed that hasn't been read already.
class CSource {
public:
    explicit CSource(const FilePath& name, ModelFileContent content = {})
        : m_name(name), m_content(std::move(content)) {}

    const FilePath& GetName() const { return m_name; }
    // Null when the file is missing, or isn't a model's.
    const CRiffReader* GetChunks() {
        if (!m_isOpened) Use(ModelFileOpen(m_name));
        return m_chunks ? &*m_chunks : nullptr;
    }
    // A missing file has neither bones nor anything to draw.
    Result<ModelSkeletonData> ReadSkeleton() { return Read(m_content.skeleton, ModelReadSkeleton); }
    Result<ModelGeometryData> ReadGeometry() { return Read(m_content.geometry, ModelReadGeometry); }
    void Refresh() {
        m_content = {};
        Use(ModelFileRefresh(m_name));
    }

private:
    template <class T>
    Result<T> Read(std::optional<T>& content, Result<T> (*read)(const CRiffReader&)) {
        if (content) return *std::exchange(content, {});
        return GetChunks() ? read(*m_chunks) : T();
    }

    void Use(HFile file) {
        m_isOpened = true;
        m_chunks.reset();
        m_file = std::move(file);
        if (!m_file) return;
        Result<CRiffReader> chunks = CRiffReader::Open(FileLockData(m_file));
        if (chunks && ModelIsFileType(chunks->GetType()))
            m_chunks = std::move(*chunks);
        else
            LogPrintf(LOG_ERROR, "Model: invalid model file '%s'", m_name.GetDisplayName());
    }

    const FilePath& m_name;
    ModelFileContent m_content;
    bool m_isOpened = false;
    HFile m_file;
    std::optional<CRiffReader> m_chunks;
};

// A skeleton is not valid until all of this has worked, so a file that lists itself fails.
Result<void> ReadSkeleton(CSource& source, ModelSkeleton& skeleton) {
    ModelSkeletonData data = TRY(source.ReadSkeleton());
    TArray<std::shared_ptr<ModelSkeleton>> lineage;
    for (const std::u16string& listed : data.animationFiles) {
        if (s_lineageDepth == LINEAGE_DEPTH_MAX)
            return FailCode(MODEL_ERROR_ANIMATION_FILE, "nested too deeply");
        ++s_lineageDepth;
        lineage.Add(ModelFileLoadSkeleton(FileResolveName(skeleton.name, listed)));
        --s_lineageDepth;
        const ModelSkeletonData& other = lineage.Top()->data;
        if (!other.IsValid() || other.bones.Count() != data.bones.Count()) {
            // The file may be there at the next try.
            const FilePath failed = lineage.Pop()->name;
            s_skeletons.Purge(failed);
            return FailCode(MODEL_ERROR_ANIMATION_FILE, "an animation file doesn't fit");
        }
    }

    skeleton.data = std::move(data);
    skeleton.rig = ModelRigFromSkeleton(skeleton.data);
    skeleton.lineage = std::move(lineage);
    skeleton.files = {&skeleton.data};
    for (const auto& file : skeleton.lineage) skeleton.files.Add(&file->data);
    return {};
}

std::shared_ptr<ModelSkeleton> LoadSkeleton(CSource& source) {
    const FilePath& name = source.GetName();
    if (auto known = s_skeletons.Find(name)) return known;
    const auto skeleton = s_skeletons.Add(name, std::make_unique<ModelSkeleton>());
    skeleton->name = name;
    const auto read = [&] {
        const Result<void> result = ReadSkeleton(source, *skeleton);
        if (!result) LogFailure(name, result.ErrorCode());
        return static_cast<bool>(result);
    };
    // An older client may have expanded it. Within a list of files that would be tried again at each level.
    if (!read() && name.IsArchive() && s_lineageDepth <= 1) {
        LogPrintf(LOG_PERF, "Model: rebloating '%s'", name.GetDisplayName());
        source.Refresh();
        read();
    }
    return skeleton;
}

std::shared_ptr<CModelGeometry> LoadGeometry(CSource& source) {
    const FilePath& name = source.GetName();
    if (auto known = s_geometries.Find(name)) return known;
    ModelGeometryData data;
    if (Result<ModelGeometryData> read = source.ReadGeometry())
        data = std::move(*read);
    else
        LogFailure(name, read.ErrorCode());
    if (!name.IsArchive()) data.flags |= MODEL_GEOMETRY_FLAG_FROM_DISK;
    return s_geometries.Add(name, std::make_unique<CModelGeometry>(name, std::move(data)));
}

}  // namespace

ModelFileData ModelFileLoad(const FilePath& name, ModelFileContent content) {
    CSource source(name, std::move(content));
    // The skeleton first, since that may have the file expanded anew.
    std::shared_ptr<ModelSkeleton> skeleton = LoadSkeleton(source);
    return {LoadGeometry(source), std::move(skeleton)};
}

std::shared_ptr<CModelGeometry> ModelFileLoadGeometry(const FilePath& name) {
    CSource source(name);
    return LoadGeometry(source);
}

std::shared_ptr<ModelSkeleton> ModelFileLoadSkeleton(const FilePath& name) {
    CSource source(name);
    return LoadSkeleton(source);
}

void ModelFileLoadCameras(ModelSkeleton& skeleton) {
    CSource source(skeleton.name);
    if (!source.GetChunks()) return;
    if (auto cameras = ModelReadCameras(*source.GetChunks())) skeleton.cameras = std::move(*cameras);
}

bool ModelFileIsCached(const FilePath& name) { return s_geometries.Has(name); }
bool ModelFileHasCachedSkeleton(const FilePath& name) { return s_skeletons.Has(name); }

void ModelPurgeUnusedData() {
    s_geometries.Purge(false);
    s_skeletons.Purge(false);
}

void ModelPurgeAllUnusedData() {
    // Geometries hold skeletons, and skeletons their animation files.
    s_geometries.Purge(true);
    while (s_skeletons.Purge(true)) {
    }
}

void ModelPurgeGeometry(const FilePath& name) { s_geometries.Purge(name); }
