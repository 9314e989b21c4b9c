#include "Engine/Model/Expand/DeltaCodec.h"

#include "Base/Rtl/Log.h"
#include "Base/Rtl/Math.h"

namespace {

struct Number {
    uint32_t magnitude = 0;
    bool hasSign = false;
    int badByte = -1;  // the one that is missing, or the one after a last byte that has too many bits
};

Number ReadNumber(CModelCursor& in, uint32_t bitCount) {
    Number number;
    uint32_t shift = 0;
    for (int index = 0;; ++index) {
        const uint32_t byte = in.Read<uint8_t>();
        if (!in.IsSound()) return {.badByte = index};
        const uint32_t width = index ? VLE_FURTHER_BITS : VLE_FIRST_BITS;
        if (shift + width > bitCount && !in.Require(byte >> (bitCount - shift) == 0))
            return {.badByte = index + 1};
        if (!index) number.hasSign = byte & VLE_SIGN;
        number.magnitude |= (byte & MathBitMaskCreate(width)) << shift;
        if (!(byte & VLE_MORE)) return number;
        shift += width;
    }
}

}  // namespace

uint16_t ExpandSignedDeltaVLEToWord(CModelCursor& in, uint16_t previous) {
    if (!in.IsSound()) return 0;
    const Number number = ReadNumber(in, 16);
    if (!in.IsSound())
        LogPrintf(LOG_ERROR, "ExpandSignedDeltaVLEToWord() parse error lvl(%d)", number.badByte);
    return static_cast<uint16_t>(number.hasSign ? previous - number.magnitude : previous + number.magnitude);
}

TArray<uint32_t> ExpandUnsignedDeltaDeltaVLEToDword(CModelCursor& in, size_t count) {
    constexpr int LEVEL_FALLING = 5;
    const auto logError = [](int level) {
        LogPrintf(LOG_ERROR, "ExpandUnsignedDeltaDeltaVLEToDword() parse error lvl(%d)", level);
    };
    TArray<uint32_t> values;
    uint32_t last = 0, beforeLast = 0;
    in.Repeat(count, [&](CModelCursor&) {
        const Number number = ReadNumber(in, 32);
        if (number.badByte > 0) logError(number.badByte - 1);
        if (!in.IsSound()) return;
        const uint32_t predicted = last + (last - beforeLast);
        const uint32_t value = number.hasSign ? predicted + number.magnitude : predicted - number.magnitude;
        if (!in.Require(value >= last)) {
            LogPrintf(LOG_ERROR, "ExpandUnsignedDeltaDeltaVLEToDword() decomp error %u %u %u %u", value, last,
                      beforeLast, number.magnitude);
            logError(LEVEL_FALLING);
            return;
        }
        values.Add(value);
        beforeLast = std::exchange(last, value);
    });
    return values;
}
