// The compiled chunk of a material file.
#include "Engine/Gr/Driver/DrvCompiledPass.h"
#include "Engine/Gr/Shader/MaterialWriter.h"
#include "Fuzz/Fuzz.h"

void FuzzInput(std::span<const std::byte> input) {
    const uint32_t slots[] = {0, 1};
    (void)DrvReadCompiledPasses(
        input,
        {.texTransforms = slots, .registerConstant = [](std::string_view, uint32_t count) { return count; }});
}

std::vector<ByteArray> FuzzSeeds() {
    return {MaterialWriteShaders(
        {{{0, {0x402, 3, 16}}},
         {{{0xFFFF0101, 0xFFFF}, {{"grTime", 0}}}, {{0xFFFE0101, 0xFFFF}, {{"x", 0, 4}}}},
         {{"high",
           {{.states = {1, 0, 0}, .textures = {0}, .vertexProgram = 1, .coords = {0}, .transforms = {1}}}},
          {"low", {{.states = {0, 0}}}}}})};
}
