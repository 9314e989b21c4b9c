#include "Engine/Model/Data/ModelFile.h"

#include "Base/Rtl/Log.h"
#include "Engine/Model/Expand/MdlDecomp.h"
#include "Engine/Model/Format/ModelRecords.h"

namespace {

constexpr uint32_t ERROR_NOT_FOUND = 2;

void Expand(FileId id) {
    if (FileExists({id, MODEL_STREAM_COMPACT})) (void)MdlDecompFile(id);
}

HFile OpenStream(const FilePath& name, EModelStream stream) {
    if (!name.IsArchive()) return name.IsEmpty() ? nullptr : FileOpen(name);
    const FilePath path(name.GetFileId(), stream);
    if (HFile file = FileOpen(path)) return file;
    Expand(name.GetFileId());
    return FileOpen(path);
}

}  // namespace

HFile ModelFileOpen(const FilePath& name) { return OpenStream(name, MODEL_STREAM_EXPANDED); }

HFile ModelFileRefresh(const FilePath& name) {
    if (name.IsArchive()) Expand(name.GetFileId());
    return ModelFileOpen(name);
}

HFile ModelLoadCollision(const FilePath& name) {
    HFile file = OpenStream(name, MODEL_STREAM_INFO);
    if (!file)
        LogPrintf(LOG_ERROR, "Model: collision data for model file '%s' could not be opened (%u)",
                  name.GetDisplayName(), ERROR_NOT_FOUND);
    return file;
}
