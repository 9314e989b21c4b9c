// A fuzz target is a file of this folder, in the place of the code that it feeds. It defines the two
// functions below, and ./fuzz builds and runs it: ./fuzz Engine/Gr/Img/ImageFile 300
//
//     #include "Fuzz/Fuzz.h"
//     void FuzzInput(std::span<const std::byte> input) { ImgRead(input); }
//     std::vector<ByteArray> FuzzSeeds() { return {SandboxMakeImage()}; }
//
// Assertions and sanitizers tell when something is wrong. What is found becomes a small case of a test.
#pragma once

#include <cstring>
#include <span>
#include <string>
#include <vector>

#include "Base/Rtl/Array.h"

// Must come back for every input, and keep no state that the next call could feel.
void FuzzInput(std::span<const std::byte> input);
// Good inputs to start from: a format with a signature is hardly found by chance.
std::vector<ByteArray> FuzzSeeds();

// For code that takes UTF-16 text.
inline std::u16string FuzzGetText(std::span<const std::byte> input) {
    std::u16string text(input.size() / 2, u'\0');
    std::memcpy(text.data(), input.data(), text.size() * 2);
    return text;
}
inline ByteArray FuzzSeedText(std::u16string_view text) { return ByteArray(std::as_bytes(std::span(text))); }
