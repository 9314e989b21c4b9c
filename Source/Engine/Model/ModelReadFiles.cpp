#include "Engine/Model/ModelReadFiles.h"

#include "Engine/Model/Data/ModelReading.h"

std::shared_ptr<void> ModelReadFiles(std::span<const FileId> files) {
    TArray<std::shared_ptr<CModelReading>> readings;
    for (const FileId file : files)
        if (!ModelFileIsCached(file))
            if (auto reading = CModelReading::Start(file)) readings.Add(std::move(reading));
    auto held = std::make_shared<TArray<ModelFileData>>();
    for (const auto& reading : readings) {
        reading->Wait();
        held->Add(ModelFileLoad(reading->GetName(), reading->Take()));
    }
    return held;
}
