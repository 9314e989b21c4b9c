#include "Engine/Model/Hmet/Hmet.h"
#include "Fuzz/Fuzz.h"
#include "Sandbox/Content/Model/HmetWrite.h"

void FuzzInput(std::span<const std::byte> input) { (void)HmetRead(input); }

std::vector<ByteArray> FuzzSeeds() {
    const HmetReplacement replacement = {2, {{HMET_TEXTURE_FILE, 0}}, {{"glow", {1, 2, 3, 4}}}, {0}};
    HmetFile file = {true,
                     {{5, HMET_EFFECT_COLOR, {{{HMET_TEXTURE_COLOR, 0}, GR_TEXOP_ADD, 0, 0}}, {replacement}}},
                     {1},
                     {3},
                     {0}};
    const ByteArray byIds = HmetWrite(file);
    file.usesFileIds = false;
    return {byIds, HmetWrite(file)};
}
