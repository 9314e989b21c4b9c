// The two variable-length codes of compact model files. Each number is a sign and a magnitude: six bits in
// the first byte, and seven in each that follows. A bad one fails the cursor, with a line in the log.
#pragma once

#include "Engine/Model/Format/ModelCursor.h"

constexpr uint8_t VLE_SIGN = 0x40, VLE_MORE = 0x80;
constexpr uint32_t VLE_FIRST_BITS = 6, VLE_FURTHER_BITS = 7;

// A value by its difference from the one before, wrapping round. The sign bit subtracts.
uint16_t ExpandSignedDeltaVLEToWord(CModelCursor& in, uint16_t previous);
// Values that never fall, each by how its step differs from the step before. The sign bit adds.
TArray<uint32_t> ExpandUnsignedDeltaDeltaVLEToDword(CModelCursor& in, size_t count);
