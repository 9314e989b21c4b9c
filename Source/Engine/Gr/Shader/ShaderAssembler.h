// Turns a shader's assembly text into byte code, one instruction a line:
//
//     ps_2_0
//     constant waterFresnel c0       // and how many registers, if more than one
//     def c1, 0.5, 0, 0, 1
//     dcl t0.xy
//     dcl_2d s0
//     texld r0, t0, s0
//     mad_sat r0.rgb, r0, c0.x, -c1
//     mov oC0, r0
#pragma once

#include <string>

#include "Base/Rtl/Result.h"
#include "Engine/Gr/Shader/ShaderCode.h"

struct ShaderConstantName {
    std::string name;
    uint16_t firstRegister;
    uint16_t registerCount = 1;

    bool operator==(const ShaderConstantName&) const = default;
};
struct ShaderAssembly {
    TArray<uint32_t> tokens;
    TArray<ShaderConstantName> constants;
};
Result<ShaderAssembly> ShaderAssemble(std::string_view text);
