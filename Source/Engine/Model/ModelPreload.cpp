#include "Engine/Model/ModelPreload.h"

#include "Base/File/PendingFile.h"
#include "Engine/Model/Data/ModelReading.h"
#include "Engine/Model/Model.h"

namespace {

constexpr size_t PRELOADS_KEPT = 32;

class CPreload {
public:
    CPreload(FileId id, std::shared_ptr<CModelReading> reading) : m_id(id), m_readings{std::move(reading)} {}

    FileId GetId() const { return m_id; }
    bool IsFinished() const { return static_cast<bool>(m_model); }
    bool Finish() {
        if (m_model || !HasRead()) return IsFinished();
        // The animation files come last, and must be there when the file that lists them looks for them.
        TArray<ModelFileData> held;
        while (!m_readings.IsEmpty()) {
            const std::shared_ptr<CModelReading> reading = m_readings.Pop();
            held.Add(ModelFileLoad(reading->GetName(), reading->Take()));
        }
        // Nobody is to hear it where it waits.
        m_model = ModelCreate(m_id, {0, 0, 0}, MODEL_CREATE_NO_SOUNDS | MODEL_CREATE_NO_IMPOSTOR);
        return true;
    }

private:
    // A file that has been read names the animation files that are to be read next.
    bool HasRead() {
        for (size_t i = 0; i < m_readings.Count(); ++i) {
            if (!m_readings[i]->IsReady()) return false;
            if (const auto& skeleton = m_readings[i]->Get().skeleton)
                for (const std::u16string& listed : skeleton->animationFiles)
                    Follow(FileResolveName(m_readings[i]->GetName(), listed));
        }
        return true;
    }
    void Follow(const FilePath& name) {
        if (ModelFileHasCachedSkeleton(name) ||
            std::ranges::count(m_readings, name, [](const auto& reading) { return reading->GetName(); }))
            return;
        if (auto reading = CModelReading::Start(name)) m_readings.Add(std::move(reading));
    }

    FileId m_id;
    TArray<std::shared_ptr<CModelReading>> m_readings;  // until the model is made
    HModel m_model;  // holds the file's data, and has asked for its textures
};

TArray<CPreload> s_preloads;  // the one that was last asked for is the last

}  // namespace

bool ModelPreload(const FilePath& fileName) {
    const FileId id = fileName.GetFileId();
    if (!id) return true;
    if (const auto known = std::ranges::find(s_preloads, id, &CPreload::GetId); known != s_preloads.end()) {
        std::rotate(known, known + 1, s_preloads.end());
    } else {
        if (ModelFileIsCached(fileName)) return true;
        auto reading = CModelReading::Start(fileName);
        // What is there, but not expanded, is expanded by ModelCreate.
        if (!reading) return !FileIsOnItsWay(id);
        s_preloads.Add({id, std::move(reading)});
    }
    return s_preloads.Top().Finish();
}

void ModelPreloadUpdate() {
    for (CPreload& preload : s_preloads) preload.Finish();
    for (size_t i = 0; i < s_preloads.Count() && s_preloads.Count() > PRELOADS_KEPT;) {
        if (s_preloads[i].IsFinished())
            s_preloads.RemoveAt(i);
        else
            ++i;
    }
}

void ModelPreloadClear() { s_preloads.Clear(); }
