#include <algorithm>

#include "Engine/Gr/Shader/GlslText.h"
#include "Engine/Gr/Shader/GlslTranslator.h"

namespace {

class CPixelTranslator final : private CGlslTranslator {
public:
    CPixelTranslator(const ShaderCode& code, const ShaderPixelOptions& options)
        : CGlslTranslator(code), m_options(options) {
        m_constants = "gr_pixel";
    }

    Result<std::string> Run() {
        if (!m_reader.IsPixel()) return ::Fail("it is a vertex program");
        TRY(TranslateBody());
        const bool isOld = m_reader.GetModel() < 0x200;
        std::string texts;
        for (uint32_t i = 0; i < GLSL_COORDS_MAX; ++i)
            if (m_coords >> i & 1) texts += GlslReadCoord(i, m_options);
        const std::string text = DeclareConstants(m_constants) +
                                 "void main() {\nvec4 result = vec4(0.0), depth;\nbool isKilled = false;\n" +
                                 texts + m_definitions + DeclareTemps() + m_body +
                                 (m_hasKill ? "if (isKilled) discard;\n" : "") +
                                 (m_hasDepth ? "gl_FragDepth = depth.x;\n" : "") +
                                 (isOld ? "vec4 color = clamp(r0, 0.0, 1.0);\n" : "vec4 color = result;\n") +
                                 GlslPixelEnd(m_options);
        return GlslPixelProgram(text, m_textures, m_cubes, m_volumes);
    }

private:
    uint32_t Model() const { return m_reader.GetModel(); }

    std::string GetRegister(const ShaderParameter& p) override {
        switch (p.type) {
            case SHADER_REGISTER_TEMP: return StrPrintf("r%u", p.index);
            case SHADER_REGISTER_INPUT:
                if (p.index < std::size(m_inputs) && !m_inputs[p.index].empty()) return m_inputs[p.index];
                if (p.index < 2) return StrPrintf("gr_color%u", p.index);
                break;
            case SHADER_REGISTER_TEXTURE:
                if (p.index >= GLSL_COORDS_MAX) break;
                m_coords |= 1u << p.index;
                return StrPrintf("t%u", p.index);
            case SHADER_REGISTER_PIXEL: return "result";
            case SHADER_REGISTER_DEPTH: m_hasDepth = true; return "depth";
            case SHADER_REGISTER_MISC: return p.index ? "vec4(gl_FrontFacing ? 1.0 : -1.0)" : "gl_FragCoord";
            default: break;
        }
        Fail(StrPrintf("there is no register %u of kind %u", p.index, p.type));
        return "r0";
    }

    void Declare(uint32_t declaration, const ShaderParameter& p) override {
        const uint32_t usage = declaration & 0x1F, index = declaration >> 16 & 0xF;
        if (p.type == SHADER_REGISTER_SAMPLER) {
            const uint32_t kind = declaration >> 27 & 0xF;
            if (p.index >= SHADER_TEXTURES_MAX || !kind || kind > SHADER_SAMPLER_VOLUME)
                return Fail(StrPrintf("there is no sampler %u of kind %u", p.index, kind));
            if (kind == SHADER_SAMPLER_CUBE) m_cubes |= 1u << p.index;
            if (kind == SHADER_SAMPLER_VOLUME) m_volumes |= 1u << p.index;
        } else if (p.type == SHADER_REGISTER_INPUT && Model() >= 0x300 && p.index < std::size(m_inputs)) {
            if (usage == SHADER_USAGE_COLOR && index < 2) {
                m_inputs[p.index] = StrPrintf("gr_color%u", index);
            } else if (const auto coord = GlslFindCoord(usage, index)) {
                m_coords |= 1u << *coord;
                m_inputs[p.index] = StrPrintf("t%u", *coord);
            } else {
                Fail(StrPrintf("there is no input %u of usage %u", index, usage));
            }
        }
    }

    // Reads texture `unit` there, in the components that it takes.
    std::string Sample(uint32_t unit, const std::string& place, bool isProjected, std::string bias = {}) {
        if (unit >= SHADER_TEXTURES_MAX) {
            Fail(StrPrintf("there is no texture %u", unit));
            return "vec4(0.0)";
        }
        m_textures |= 1u << unit;
        if (Model() <= 0x104) m_cubes |= m_options.cubeMask & 1u << unit;
        const bool isWide = (m_cubes | m_volumes) >> unit & 1;
        if (m_options.textureBias[unit] != 0)
            bias = GlslNumber(m_options.textureBias[unit]) + (bias.empty() ? "" : " + " + bias);
        const std::string divisor = isProjected ? StrPrintf(" / %s.w", place) : std::string();
        return StrPrintf("texture(gr_texture%u, %s.%s%s%s)", unit, place, isWide ? "xyz" : "xy", divisor,
                         bias.empty() ? bias : ", " + bias);
    }

    bool TranslateOwn(const ShaderInstruction& instruction) override {
        const auto parameters = instruction.parameters;
        if (parameters.empty()) return false;
        const ShaderParameter dest = ShaderReadParameter(parameters[0]);
        const auto source = [&](size_t i) { return GetSource(parameters[i + 1]); };
        switch (instruction.info->op) {
            case SHADER_OP_TEX:
                if (Model() >= 0x200) {
                    const std::string place = source(0);
                    const uint32_t unit = ShaderReadParameter(parameters[2]).index;
                    Write(parameters[0], Sample(unit, place, instruction.control == 1,
                                                instruction.control == 2 ? place + ".w" : std::string()));
                } else if (Model() == 0x104) {
                    Write(parameters[0], Sample(dest.index, source(0), false));
                } else {
                    const bool isProjected = dest.index < 32 && m_options.projectedMask >> dest.index & 1;
                    Write(parameters[0], Sample(dest.index, GetRegister(dest), isProjected));
                }
                return true;
            case SHADER_OP_TEXBEM: {
                const std::string shift = source(0);
                const uint32_t unit = std::min(dest.index, SHADER_TEXTURES_MAX - 1);
                m_body +=
                    StrPrintf("%s.xy += vec2(dot(%s.xy, gr_bump[%u].xz), dot(%s.xy, gr_bump[%u].yw));\n",
                              GetRegister(dest), shift, unit, shift, unit);
                Write(parameters[0], Sample(dest.index, GetRegister(dest), false));
                return true;
            }
            case SHADER_OP_TEXLDL: {
                const uint32_t unit = ShaderReadParameter(parameters[2]).index;
                if (unit >= SHADER_TEXTURES_MAX) {
                    Fail(StrPrintf("there is no texture %u", unit));
                    return true;
                }
                m_textures |= 1u << unit;
                const std::string place = source(0);
                Write(parameters[0], StrPrintf("textureLod(gr_texture%u, %s.%s, %s.w)", unit, place,
                                               (m_cubes | m_volumes) >> unit & 1 ? "xyz" : "xy", place));
                return true;
            }
            case SHADER_OP_TEXCOORD:
                Write(parameters[0],
                      Model() == 0x104 ? source(0)
                                       : StrPrintf("vec4(clamp(%s.xyz, 0.0, 1.0), 1.0)", GetRegister(dest)));
                return true;
            case SHADER_OP_TEXKILL:
                // Neighbours may still need this pixel's coordinates, so it lives on to the end.
                m_hasKill = true;
                m_body +=
                    StrPrintf("if (any(lessThan(%s.xyz, vec3(0.0)))) isKilled = true;\n", GetRegister(dest));
                return true;
            case SHADER_OP_CND:
                Write(parameters[0], StrPrintf("mix(%s, %s, greaterThan(%s%s, vec4(0.5)))", source(2),
                                               source(1), source(0), Model() < 0x104 ? ".wwww" : ""));
                return true;
            case SHADER_OP_CMP:
                Write(parameters[0],
                      StrPrintf("mix(%s, %s, lessThan(%s, vec4(0.0)))", source(1), source(2), source(0)));
                return true;
            case SHADER_OP_DP2ADD:
                Write(parameters[0],
                      StrPrintf("vec4(dot(%s.xy, %s.xy) + %s.x)", source(0), source(1), source(2)));
                return true;
            case SHADER_OP_DSX: Write(parameters[0], StrPrintf("dFdx(%s)", source(0))); return true;
            // Pictures have their first row on top.
            case SHADER_OP_DSY: Write(parameters[0], StrPrintf("dFdy(%s)", source(0))); return true;
            default: return false;
        }
    }

    const ShaderPixelOptions& m_options;
    std::string m_inputs[16];  // by register, from version 3.0 on
    uint32_t m_coords = 0, m_textures = 0, m_cubes = 0, m_volumes = 0;
    bool m_hasDepth = false, m_hasKill = false;
};

}  // namespace

Result<std::string> GlslTranslatePixel(const ShaderCode& code, const ShaderPixelOptions& options) {
    return CPixelTranslator(code, options).Run();
}
