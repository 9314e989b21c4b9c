#include "Engine/Model/Data/ModelReading.h"

#include "Base/Os/Worker.h"
#include "Engine/Model/Format/ModelRecords.h"

std::shared_ptr<CModelReading> CModelReading::Start(const FilePath& name) {
    HFile file = FileOpen(name.IsArchive() ? FilePath(name.GetFileId(), MODEL_STREAM_EXPANDED) : name);
    if (!file) return nullptr;
    auto reading = std::make_shared<CModelReading>();
    reading->m_name = name;
    reading->m_file = std::move(file);
    WorkerPost([reading] {
        // Nobody else holds it any more: nobody wants the data.
        if (reading.use_count() > 1) reading->Read();
    });
    return reading;
}

// What fails here is read again, and reported, by who needs it.
void CModelReading::Read() {
    const Result<CRiffReader> chunks = CRiffReader::Open(FileLockData(m_file));
    if (chunks && ModelIsFileType(chunks->GetType())) {
        if (auto skeleton = ModelReadSkeleton(*chunks)) m_content.skeleton = std::move(*skeleton);
        if (auto geometry = ModelReadGeometry(*chunks)) m_content.geometry = std::move(*geometry);
    }
    m_file = nullptr;
    m_isReady = true;
    m_isReady.notify_all();
}
