#include "Base/Rtl/Format.h"
#include "Engine/Gr/Shader/GlslText.h"

namespace {

// Both channels of a stage are computed alike, from `rgb` or from `a`.
struct Channel {
    const char* swizzle;
    const char* type;
};
constexpr Channel COLOR = {"rgb", "vec3"}, ALPHA = {"a", "float"};

std::string GetArgument(uint8_t arg, const Channel& channel) {
    constexpr const char* sources[] = {"diffuse", "current", "texel", "gr_factor"};
    const std::string value = StrPrintf("%s.%s", sources[arg & 3], channel.swizzle);
    return arg & SHADER_ARG_COMPLEMENT ? StrPrintf("(%s(1.0) - %s)", channel.type, value) : value;
}

std::string GetExpression(EShaderStageOp op, const uint8_t (&args)[2], const Channel& channel) {
    const std::string a = GetArgument(args[0], channel), b = GetArgument(args[1], channel);
    switch (op) {
        case SHADER_STAGE_SELECT_1: return a;
        case SHADER_STAGE_SELECT_2: return b;
        case SHADER_STAGE_MODULATE: return StrPrintf("%s * %s", a, b);
        case SHADER_STAGE_MODULATE_2X: return StrPrintf("2.0 * %s * %s", a, b);
        case SHADER_STAGE_ADD: return StrPrintf("%s + %s", a, b);
        case SHADER_STAGE_ADD_SMOOTH: return StrPrintf("%s + %s * (%s(1.0) - %s)", a, b, channel.type, a);
        case SHADER_STAGE_BLEND_TEXTURE_ALPHA: return StrPrintf("mix(%s, %s, texel.a)", b, a);
        case SHADER_STAGE_BLEND_TEXTURE_ALPHA_PREMULTIPLIED:
            return StrPrintf("%s + %s * (1.0 - texel.a)", a, b);
        case SHADER_STAGE_BLEND_CURRENT_ALPHA: return StrPrintf("mix(%s, %s, current.a)", b, a);
        case SHADER_STAGE_MODULATE_ALPHA_ADD_COLOR:
            return StrPrintf("%s + %s * %s", a, GetArgument(args[0], ALPHA), b);
        case SHADER_STAGE_DISABLE:
        case SHADER_STAGE_BUMP: break;
    }
    return StrPrintf("current.%s", channel.swizzle);
}

}  // namespace

std::string GlslFromStages(std::span<const ShaderStage> stages, bool hasDiffuse,
                           const ShaderPixelOptions& options) {
    std::string text = StrPrintf("void main() {\nvec4 diffuse = %s;\nvec4 current = diffuse, texel, next;\n",
                                 hasDiffuse ? "gr_color0" : "vec4(1.0)");
    for (uint32_t i = 0; i < stages.size(); ++i) {
        const ShaderStage& stage = stages[i];
        const bool isCube = options.cubeMask >> i & 1;
        text += GlslReadCoord(i, options);
        std::string place = StrPrintf("t%u.%s", i, isCube ? "xyz" : "xy");
        if (options.projectedMask >> i & 1) place += StrPrintf(" / t%u.w", i);
        // The stage before may shift this one's texture.
        if (i && !isCube && stages[i - 1].colorOp == SHADER_STAGE_BUMP)
            place += StrPrintf(" + vec2(dot(texel.xy, gr_bump[%u].xz), dot(texel.xy, gr_bump[%u].yw))", i - 1,
                               i - 1);
        const std::string bias =
            options.textureBias[i] != 0 ? ", " + GlslNumber(options.textureBias[i]) : std::string();
        text += StrPrintf("texel = texture(gr_texture%u, %s%s);\n", i, place, bias);
        if (stage.colorOp == SHADER_STAGE_BUMP) continue;
        text += StrPrintf("next.rgb = %s;\nnext.a = %s;\ncurrent = clamp(next, 0.0, 1.0);\n",
                          GetExpression(stage.colorOp, stage.colorArgs, COLOR),
                          GetExpression(stage.alphaOp, stage.alphaArgs, ALPHA));
    }
    return GlslPixelProgram(text + "vec4 color = current;\n" + GlslPixelEnd(options),
                            (1u << stages.size()) - 1, options.cubeMask);
}
