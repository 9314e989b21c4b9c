// The lists of ids in manifests: a 16-bit count, the first id, and then each one's difference from the one
// before in one, three or five bytes. Sorted ids come out shortest.
#pragma once

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Result.h"

ByteArray MsManifestEncode(std::span<const uint32_t> ids);
// Empty bytes give an empty list.
Result<TArray<uint32_t>> MsManifestDecode(std::span<const std::byte> bytes);
