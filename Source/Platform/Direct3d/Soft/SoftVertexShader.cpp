#include "Platform/Direct3d/Soft/SoftShaders.h"
#include "Platform/Direct3d/Soft/SoftTranslator.h"

namespace {

constexpr Coord4f NO_VALUE = {0, 0, 0, 1}, WHITE = {1, 1, 1, 1};

class CVertexTranslator final : CSoftTranslator {
public:
    CVertexTranslator(CSoftBuilder& builder, std::span<const uint32_t> tokens, uint32_t constants)
        : CSoftTranslator(builder, tokens, constants) {
        m_inputs.fill(builder.Literals(NO_VALUE));
        m_varyings.fill(builder.Literals(NO_VALUE));
        m_position = m_pointSize = m_address = GetVarying(SOFT_VARYING_COLORS + 4) = builder.Literals({});
        GetVarying(SOFT_VARYING_COLORS) = GetVarying(SOFT_VARYING_FOG) = builder.Literals(WHITE);
    }

    Result<SoftProgram> Run(uint64_t varyings) {
        TRY(Translate());
        if (GetModel() < 0x300)
            for (const uint32_t color : {SOFT_VARYING_COLORS + 0, SOFT_VARYING_COLORS + 4})
                GetVarying(color) = SoftSaturate(GetVarying(color));

        TArray<SoftValue> outputs(m_position);
        for (uint32_t id = 0; id < SOFT_VARYINGS; ++id)
            if (varyings >> id & 1) outputs.Add(GetVarying(id)[id % 4]);
        SoftProgram program = m_builder.Finish(outputs);
        program.definitions = GetDefinitions();
        return program;
    }

private:
    SoftVector& GetVarying(uint32_t id) { return m_varyings[id / 4]; }

    SoftVector* FindVarying(SoftUsage declared) {
        if (declared.usage == SHADER_USAGE_POSITION) return &m_position;
        if (declared.usage == SHADER_USAGE_FOG) return &GetVarying(SOFT_VARYING_FOG);
        const std::optional<uint32_t> id = SoftFindVarying(declared);
        return id ? &GetVarying(*id) : nullptr;
    }

    Result<void> Declare(uint32_t declaration, const ShaderParameter& parameter) override {
        const SoftUsage declared = SoftReadUsage(declaration);
        if (parameter.type == SHADER_REGISTER_INPUT && parameter.index < m_inputs.size()) {
            m_inputs[parameter.index] = m_builder.Inputs(SoftMakeElementId(declared.usage, declared.index));
            return {};
        }
        if (parameter.type == SHADER_REGISTER_OUTPUT && parameter.index < m_outputs.size() &&
            (m_outputs[parameter.index] = FindVarying(declared)))
            return {};
        return Fail("register %u of kind %u can't have usage %u", parameter.index, parameter.type,
                    declared.usage);
    }

    SoftVector* FindRegister(const ShaderParameter& parameter) override {
        const uint32_t index = parameter.index;
        switch (parameter.type) {
            case SHADER_REGISTER_INPUT: return index < m_inputs.size() ? &m_inputs[index] : nullptr;
            case SHADER_REGISTER_TEXTURE: return &m_address;
            case SHADER_REGISTER_RASTER: {
                SoftVector* const registers[] = {&m_position, &GetVarying(SOFT_VARYING_FOG), &m_pointSize};
                return index < std::size(registers) ? registers[index] : nullptr;
            }
            case SHADER_REGISTER_COLOR: return FindVarying({SHADER_USAGE_COLOR, index});
            case SHADER_REGISTER_OUTPUT:
                if (GetModel() < 0x300) return FindVarying({SHADER_USAGE_TEXCOORD, index});
                return index < m_outputs.size() ? m_outputs[index] : nullptr;
            default: return nullptr;
        }
    }

    // mov rounds down when it writes the address register.
    Result<bool> TranslateOwn(const ShaderInstruction& instruction) override {
        if (instruction.info->op != SHADER_OP_MOV ||
            ShaderReadParameter(instruction.parameters[0]).type != SHADER_REGISTER_TEXTURE)
            return false;
        const SoftVector value = TRY(Read(instruction.parameters[1]));
        TRY(Write(instruction.parameters[0],
                  SoftEach([&](uint32_t i) { return SoftCompute(SOFT_OP_FLOOR, value[i]); })));
        return true;
    }

    std::array<SoftVector, 16> m_inputs;
    std::array<SoftVector, SOFT_VARYING_FOG / 4 + 1> m_varyings;
    SoftVector m_position, m_pointSize, m_address;
    std::array<SoftVector*, 16> m_outputs = {};  // declared by version 3.0
};

}  // namespace

Result<SoftProgram> SoftMakeVertexProgram(std::span<const uint32_t> tokens, uint32_t constants,
                                          uint64_t varyings) {
    CSoftBuilder builder;
    return CVertexTranslator(builder, tokens, constants).Run(varyings);
}
