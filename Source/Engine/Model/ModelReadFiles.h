// For those who make many models at once, such as a map.
//
//     const std::shared_ptr<void> held = ModelReadFiles(files);
//     for (const FileId file : files) models.Add(ModelCreateAt(file, position));
#pragma once

#include <memory>
#include <span>

#include "Base/File/FilePath.h"

// Reads them on all cores, and waits. While the result lives, ModelCreate needn't read these files.
std::shared_ptr<void> ModelReadFiles(std::span<const FileId> files);
