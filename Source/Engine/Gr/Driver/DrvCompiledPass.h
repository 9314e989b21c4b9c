// Passes from the compiled chunk of a material file, which holds programs, states and techniques for several
// levels of detail.
#pragma once

#include <functional>

#include "Base/Rtl/Result.h"
#include "Engine/Gr/Driver/DrvPass.h"

struct DrvCompiledWishes {
    uint32_t shaderId = 0;                      // names the material in messages
    uint32_t shaderFlags = 0;                   // EDdiShaderFlags
    std::span<const uint32_t> texTransforms{};  // the model's slot for each one that the file numbers
    uint32_t detail = 3;                        // GR_METRIC_DETAIL; at 0 no compiled pass is drawn
    uint32_t anisotropy = 1;                    // for every smooth texture; 1: as the file says
    // Programs above these can't run.
    uint16_t pixelVersion = 0xFFFF, vertexVersion = 0xFFFF;
    // Gives a material constant its id.
    std::function<uint32_t(std::string_view name, uint32_t registerCount)> registerConstant{};
};

// `chunk` begins with its tag. All of it is checked, also what isn't used. No passes: no technique suits.
Result<TArray<DrvPass>> DrvReadCompiledPasses(std::span<const std::byte> chunk,
                                              const DrvCompiledWishes& wishes);
