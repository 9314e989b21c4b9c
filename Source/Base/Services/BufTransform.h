// Brings stored data of an older version up to date, one version at a time.
#pragma once

#include "Base/Rtl/Array.h"

// Makes the next version's form of the data; false when the data is bad.
using BufTransformStep = bool (*)(std::span<const std::byte> data, ByteArray& next);

// The step at index v leads from version v to v + 1; null where no way leads on. Returns the version reached,
// which is that of the data as it was left.
uint32_t BufTransformChain(ByteArray& data, uint32_t fromVersion, uint32_t toVersion,
                           std::span<const BufTransformStep> steps);
