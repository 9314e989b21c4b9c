// A fuzz target is a file of this folder, in the place of the code that it feeds. It defines the two
// functions below, and ./fuzz builds and runs it: ./fuzz Engine/Gr/Img/Dds 300
//
//     #include "Fuzz/Fuzz.h"
//     void FuzzInput(std::span<const std::byte> input) { ImgRead(input); }
//     std::vector<ByteArray> FuzzSeeds() { return {SandboxMakeImage()}; }
//
// Assertions and sanitizers tell when something is wrong. What is found becomes a small case of a test.
#pragma once

#include <span>
#include <vector>

#include "Base/Rtl/Array.h"

// Must come back for every input, and keep no state that the next call could feel.
void FuzzInput(std::span<const std::byte> input);
// Good inputs to start from: a format with a signature is hardly found by chance.
std::vector<ByteArray> FuzzSeeds();
