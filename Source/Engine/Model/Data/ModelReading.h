// A model file that a worker reads and checks ahead of its use. All but the reading itself is for one thread.
//
//     const std::shared_ptr<CModelReading> reading = CModelReading::Start(name);
//     ...
//     if (reading->IsReady()) return ModelFileLoad(name, reading->Take());         // ModelCache.h
#pragma once

#include <atomic>
#include <memory>

#include "Base/File/File.h"
#include "Base/Rtl/Recall.h"
#include "Engine/Model/Data/ModelCache.h"

class CModelReading {
public:
    // Null when there is no expanded form of the file.
    static std::shared_ptr<CModelReading> Start(const FilePath& name);

    const FilePath& GetName() const { return m_name; }
    // A playback repeats the answer, and waits where it is told so too early.
    bool IsReady() const {
        const bool isReady = Recall(m_isReady.load());
        if (isReady) m_isReady.wait(false);
        return isReady;
    }
    void Wait() const { m_isReady.wait(false); }
    // What it has read, once it's ready.
    const ModelFileContent& Get() const { return m_content; }
    ModelFileContent Take() { return std::move(m_content); }

private:
    void Read();

    FilePath m_name;
    HFile m_file;
    ModelFileContent m_content;
    std::atomic<bool> m_isReady = false;
};
