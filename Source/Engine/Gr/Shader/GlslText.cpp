#include "Engine/Gr/Shader/GlslText.h"

#include <charconv>
#include <cmath>

#include "Base/Rtl/Format.h"

std::string GlslNumber(float value) {
    if (!std::isfinite(value)) return std::isnan(value) ? "0.0" : value < 0 ? "-3.4e38" : "3.4e38";
    char text[32];
    std::string number(text, std::to_chars(text, text + sizeof(text), value).ptr);
    if (number.find_first_of(".e") == number.npos) number += ".0";
    return number;
}

std::string GlslPixelBegin(uint32_t textures, uint32_t cubeMask, uint32_t volumeMask) {
    std::string text =
        "#version 300 es\nprecision highp float;\nin vec4 gr_color0, gr_color1;\nin vec4 gr_texcoord[8];\n"
        "in float gr_fog;\nuniform vec4 gr_haze, gr_factor, gr_bump[7];\nout vec4 gr_result;\n";
    for (uint32_t i = 0; i < SHADER_TEXTURES_MAX; ++i) {
        if (!(textures >> i & 1)) continue;
        const char* kind = volumeMask >> i & 1 ? "3D" : cubeMask >> i & 1 ? "Cube" : "2D";
        text += StrPrintf("uniform highp sampler%s gr_texture%u;\n", kind, i);
    }
    return text;
}

std::string GlslReadCoord(uint32_t i, const ShaderPixelOptions& options) {
    std::string text = StrPrintf("vec4 t%u = gr_texcoord[%u];\n", i, i);
    if (options.readsCorners) text += StrPrintf("t%u -= 0.5 * (dFdx(t%u) + dFdy(t%u));\n", i, i, i);
    return text;
}

std::string GlslPixelEnd(const ShaderPixelOptions& options) {
    std::string text;
    constexpr const char* comparisons[] = {"", "", "<", "==", "<=", ">", "!=", ">="};
    if (options.alphaTest == SHADER_COMPARE_NEVER)
        text += "discard;\n";
    else if (options.alphaTest != SHADER_COMPARE_ALWAYS)
        text += StrPrintf("if (!(floor(clamp(color.a, 0.0, 1.0) * 255.0 + 0.5) %s %u.0)) discard;\n",
                          comparisons[options.alphaTest], options.alphaReference);
    if (options.hasHaze) text += "color.rgb = mix(gr_haze.rgb, color.rgb, clamp(gr_fog, 0.0, 1.0));\n";
    return text + "gr_result = color;\n}\n";
}
