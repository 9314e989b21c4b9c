#include "Base/Os/Hardware.h"

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Time.h"

namespace {

constexpr size_t WORDS = 1 << 20;  // more than the caches near the processor hold

constexpr double Compute(double x) {
    for (int i = 0; i < 10000; ++i) x = (x * 1.0009765625 + 3.0 / x) / (1.0 + x * 0.001);
    return x;
}

bool CheckMemory() {
    TArray<uint64_t> memory;
    memory.SetCountRaw(WORDS);
    const volatile uint64_t* read = memory.data();  // so that it is really stored and read back
    for (const uint64_t flip : {uint64_t(0), ~uint64_t(0)}) {
        for (size_t i = 0; i < WORDS; ++i) memory.data()[i] = (i * 0x9E3779B97F4A7C15) ^ flip;
        for (size_t i = 0; i < WORDS; ++i)
            if (read[i] != ((i * 0x9E3779B97F4A7C15) ^ flip)) return false;
    }
    return true;
}

}  // namespace

bool OsCheckHardware(uint32_t intervalMs) {
    static uint32_t s_lastMs = TimeGetRealMs() - intervalMs;
    if (TimeGetRealMs() - s_lastMs < intervalMs) return true;
    constexpr double expected = Compute(2.5);  // by the machine that built the program
    volatile double start = 2.5;
    const bool computes = Compute(start) == expected;
    const bool remembers = CheckMemory();
    if (!computes) LogPrintf(LOG_FATAL, "The processor computes wrong results");
    if (!remembers) LogPrintf(LOG_FATAL, "The memory doesn't keep its contents");
    s_lastMs = TimeGetRealMs();
    return computes && remembers;
}
