// The list of files that a layer of a map needs. It stands in a chunk beside the layer's data, which names
// the files by their place in it. Any thread.
//
//     const MapDependencies files = TRY(MapPathRead(bytes));
//     Result<void> LampsLoad(std::span<const std::byte> data, std::span<const FilePath> files);
#pragma once

#include "Base/File/FilePath.h"
#include "Base/Rtl/Array.h"
#include "Base/Rtl/Result.h"

using MapDependencies = TArray<FilePath>;

// Logs what is wrong. A map comes from outside, so it may name only files of the archive.
Result<MapDependencies> MapPathRead(std::span<const std::byte> bytes);
ByteArray MapPathWrite(std::span<const FilePath> files);
