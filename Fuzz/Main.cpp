// Joins a target to the fuzzer, which brings its own main().
#include "Fuzz/Fuzz.h"

#include <filesystem>
#include <fstream>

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
