#include "Engine/Model/ModelPreload.h"

#include "Base/File/File.h"
#include "Engine/Model/Data/ModelCache.h"
#include "Engine/Model/Model.h"

namespace {

constexpr size_t PRELOADS_KEPT = 32;

struct Preload {
    FileId id;
    HFile file;    // while it is being read
    HModel model;  // from then on: it holds the file's data, and has asked for its textures

    bool Finish() {
        if (model || !FileIsReady(file)) return static_cast<bool>(model);
        // Nobody is to hear it where it waits.
        model = ModelCreate(id, {0, 0, 0}, MODEL_CREATE_NO_SOUNDS | MODEL_CREATE_NO_IMPOSTOR);
        file = nullptr;
        return true;
    }
};

TArray<Preload> s_preloads;  // the one that was last asked for is the last

}  // namespace

bool ModelPreload(const FilePath& fileName) {
    const FileId id = fileName.GetFileId();
    if (!id) return true;
    if (const auto known = std::ranges::find(s_preloads, id, &Preload::id); known != s_preloads.end()) {
        std::rotate(known, known + 1, s_preloads.end());
    } else {
        if (ModelFileIsCached(fileName)) return true;
        HFile file = FileOpen({id, MODEL_STREAM_EXPANDED});
        if (!file) return true;
        s_preloads.Add({id, std::move(file), nullptr});
    }
    return s_preloads.Top().Finish();
}

void ModelPreloadUpdate() {
    for (Preload& preload : s_preloads) preload.Finish();
    for (size_t i = 0; i < s_preloads.Count() && s_preloads.Count() > PRELOADS_KEPT;) {
        if (s_preloads[i].model)
            s_preloads.RemoveAt(i);
        else
            ++i;
    }
}

void ModelPreloadClear() { s_preloads.Clear(); }
