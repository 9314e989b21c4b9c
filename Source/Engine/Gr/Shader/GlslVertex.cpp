#include "Engine/Gr/Geom/GrFvf.h"
#include "Engine/Gr/Shader/GlslText.h"
#include "Engine/Gr/Shader/GlslTranslator.h"

namespace {

class CVertexTranslator final : private CGlslTranslator {
public:
    CVertexTranslator(const ShaderCode& code, uint32_t fvf, uint32_t outputs,
                      std::span<const ShaderConstantUse> instanceConstants)
        : CGlslTranslator(code), m_fvf(fvf), m_handedOn(outputs) {
        m_constants = "gr_vertex";
        m_instanceConstants = instanceConstants;
    }

    Result<std::string> Run() {
        if (m_reader.IsPixel()) return ::Fail("it is a pixel program");
        TRY(TranslateBody());
        const std::string instances =
            m_instanceConstants.empty()
                ? std::string()
                : StrPrintf("uniform vec4 gr_instance[%u];\n", SHADER_INSTANCE_REGISTERS);
        return GlslBegin(m_handedOn, "out") + m_inputs + instances + DeclareConstants(m_constants) +
               "invariant gl_Position;\n"
               "void main() {\nvec4 position, fog = vec4(1.0), a0 = vec4(0.0), pointSize;\n"
               "vec4 color[2] = vec4[2](vec4(1.0), vec4(0.0));\nvec4 texcoord[8];\n"
               "for (int i = 0; i < 8; ++i) texcoord[i] = vec4(0.0, 0.0, 0.0, 1.0);\n" +
               m_definitions + DeclareTemps() + m_body +
               "gl_Position = vec4(position.x, -position.y, 2.0 * position.z - position.w, position.w);\n" +
               HandOn() + (m_hasPointSize ? "gl_PointSize = pointSize.x;\n}\n" : "}\n");
    }

private:
    std::string HandOn() const {
        std::string text;
        for (uint32_t i = 0; i < std::size(GLSL_VARYINGS); ++i) {
            if (!(m_handedOn >> i & 1)) continue;
            const uint32_t color = i - GLSL_COORDS_MAX;
            const std::string value = i < GLSL_COORDS_MAX ? StrPrintf("texcoord[%u]", i)
                                      : color >= 2        ? "fog.x"
                                      : m_reader.GetModel() < 0x300
                                          ? StrPrintf("clamp(color[%u], 0.0, 1.0)", color)
                                          : StrPrintf("color[%u]", color);
            text += StrPrintf("%s = %s;\n", GLSL_VARYINGS[i].name, value);
        }
        return text;
    }

    std::string GetRegister(const ShaderParameter& p) override {
        switch (p.type) {
            case SHADER_REGISTER_TEMP: return StrPrintf("r%u", p.index);
            case SHADER_REGISTER_INPUT:
                // What vertices without an array for this input give.
                if (p.index >= 32 || !(m_declared >> p.index & 1)) return "vec4(0.0, 0.0, 0.0, 1.0)";
                return StrPrintf("v%u", p.index);
            case SHADER_REGISTER_TEXTURE: return "a0";
            case SHADER_REGISTER_RASTER:
                if (p.index < 2) return p.index ? "fog" : "position";
                if (p.index > 2) break;
                m_hasPointSize = true;
                return "pointSize";
            case SHADER_REGISTER_COLOR:
                if (p.index < 2) return StrPrintf("color[%u]", p.index);
                break;
            case SHADER_REGISTER_OUTPUT:
                if (m_reader.GetModel() < 0x300 && p.index < GLSL_COORDS_MAX)
                    return StrPrintf("texcoord[%u]", p.index);
                if (p.index < std::size(m_outputs) && !m_outputs[p.index].empty()) return m_outputs[p.index];
                break;
            default: break;
        }
        Fail(StrPrintf("there is no register %u of kind %u", p.index, p.type));
        return "r0";
    }

    void Declare(uint32_t declaration, const ShaderParameter& p) override {
        const uint32_t usage = declaration & 0x1F, index = declaration >> 16 & 0xF;
        if (p.type == SHADER_REGISTER_OUTPUT && p.index < std::size(m_outputs)) {
            std::string& output = m_outputs[p.index];
            if (usage == SHADER_USAGE_POSITION)
                output = "position";
            else if (usage == SHADER_USAGE_FOG)
                output = "fog";
            else if (usage == SHADER_USAGE_COLOR && index < 2)
                output = StrPrintf("color[%u]", index);
            else if (const auto coord = GlslFindCoord(usage, index))
                output = StrPrintf("texcoord[%u]", *coord);
            else
                Fail(StrPrintf("there is no output %u of usage %u", index, usage));
            return;
        }
        // Vertices have one of each, and eight coordinate sets.
        if (index >= (usage == SHADER_USAGE_TEXCOORD ? GLSL_COORDS_MAX : 1)) return;
        uint32_t location = 0;
        switch (usage) {
            case SHADER_USAGE_POSITION: location = 0; break;
            case SHADER_USAGE_BLEND_INDICES: location = 1; break;
            case SHADER_USAGE_NORMAL: location = 2; break;
            case SHADER_USAGE_TANGENT: location = 3; break;
            case SHADER_USAGE_BINORMAL: location = 4; break;
            case SHADER_USAGE_COLOR: location = 5; break;
            case SHADER_USAGE_TEXCOORD: location = 7 + index; break;
            default: return Fail(StrPrintf("vertices have no input of usage %u", usage));
        }
        // Bytes come as they stand in memory, with the first component third.
        const bool isFrame = location >= 2 && location <= 4 && m_fvf & GR_FVF_TANGENT_FRAME;
        const bool isBytes = location == 1 || location == 5 || isFrame;
        m_inputs += StrPrintf("layout(location = %u) in vec4 in%u;\n", location, location);
        m_definitions += StrPrintf("vec4 v%u = in%u%s;\n", p.index, location, isBytes ? ".zyxw" : "");
        if (p.index < 32) m_declared |= 1u << p.index;
    }

    bool TranslateOwn(const ShaderInstruction& instruction) override {
        // An address written by mov is rounded down.
        const ShaderParameter dest = ShaderReadParameter(instruction.parameters[0]);
        if (instruction.info->op != SHADER_OP_MOV || dest.type != SHADER_REGISTER_TEXTURE) return false;
        m_body += StrPrintf("a0 = floor(%s);\n", GetSource(instruction.parameters[1]));
        return true;
    }

    const uint32_t m_fvf, m_handedOn;
    uint32_t m_declared = 0;  // input registers
    bool m_hasPointSize = false;
    std::string m_inputs;
    std::string m_outputs[16];  // by register, from version 3.0 on
};

}  // namespace

Result<std::string> GlslTranslateVertex(const ShaderCode& code, uint32_t fvf, uint32_t outputs,
                                        std::span<const ShaderConstantUse> instanceConstants) {
    return CVertexTranslator(code, fvf, outputs, instanceConstants).Run();
}
