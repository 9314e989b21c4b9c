// Joins a target to the fuzzer, a library that brings its own main(). It counts how often an input reaches
// each place. Our compiler reports places by a call instead, so this counts for it, in the section that it
// looks at.
#include "Fuzz/Fuzz.h"

#include <filesystem>
#include <fstream>

__attribute__((section("__libfuzzer_extra_counters"))) static uint8_t s_counters[1 << 16];

// Takes the place of the library's own function, which only says that it isn't supported.
extern "C" __attribute__((no_sanitize_coverage, no_sanitize("address", "undefined"))) void
__sanitizer_cov_trace_pc() {
    const auto place = reinterpret_cast<uintptr_t>(__builtin_return_address(0));
    ++s_counters[(place ^ place >> 16) % sizeof(s_counters)];
}
// Comparisons of floats are of no use to it.
extern "C" void __sanitizer_cov_trace_cmpf(float, float) {}
extern "C" void __sanitizer_cov_trace_cmpd(double, double) {}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    FuzzInput(std::as_bytes(std::span(data, size)));
    return 0;
}

// Writes the seeds into the folder that the fuzzer starts from, its first argument.
extern "C" int LLVMFuzzerInitialize(int* argc, char*** argv) {
    if (*argc < 2 || !std::filesystem::is_directory((*argv)[1])) return 0;
    size_t number = 0;
    for (const ByteArray& seed : FuzzSeeds()) {
        std::ofstream file(std::filesystem::path((*argv)[1]) / ("seed" + std::to_string(number++)));
        file.write(reinterpret_cast<const char*>(seed.data()), static_cast<std::streamsize>(seed.Count()));
    }
    return 0;
}
