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

uint32_t GlslGetInputs(std::string_view pixelText) {
    uint32_t inputs = 0;
    for (uint32_t i = 0; i < std::size(GLSL_VARYINGS); ++i)
        if (pixelText.find(GLSL_VARYINGS[i].name) != pixelText.npos) inputs |= 1u << i;
    return inputs;
}

std::string GlslBegin(uint32_t varyings, const char* direction) {
    std::string text =
        "#version 300 es\n#extension GL_EXT_separate_shader_objects : require\nprecision highp float;\n";
    for (uint32_t i = 0; i < std::size(GLSL_VARYINGS); ++i)
        if (varyings >> i & 1)
            text += StrPrintf("layout(location = %u) %s %s %s;\n", i, direction, GLSL_VARYINGS[i].type,
                              GLSL_VARYINGS[i].name);
    return text;
}

std::string GlslPixelProgram(const std::string& body, uint32_t textures, uint32_t cubeMask,
                             uint32_t volumeMask) {
    std::string text = GlslBegin(GlslGetInputs(body), "in") +
                       "uniform vec4 gr_haze, gr_factor, gr_bump[7];\nout vec4 gr_result;\n";
    for (uint32_t i = 0; i < SHADER_TEXTURES_MAX; ++i) {
        if (!(textures >> i & 1)) continue;
        const char* kind = volumeMask >> i & 1 ? "3D" : cubeMask >> i & 1 ? "Cube" : "2D";
        text += StrPrintf("uniform highp sampler%s gr_texture%u;\n", kind, i);
    }
    return text + body;
}

std::string GlslReadCoord(uint32_t i, const ShaderPixelOptions& options) {
    std::string text = StrPrintf("vec4 t%u = gr_texcoord%u;\n", i, i);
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
