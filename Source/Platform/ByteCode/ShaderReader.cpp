#include "Platform/ByteCode/ShaderReader.h"

#include "Base/Rtl/Format.h"

std::optional<ShaderInstruction> CShaderReader::Next() {
    while (m_next < m_tokens.size()) {
        const uint32_t token = m_tokens[m_next++];
        const uint32_t op = token & 0xFFFF;
        if (op == SHADER_OP_END) return {};
        if (op == SHADER_OP_COMMENT) {
            m_next += token >> 16 & 0x7FFF;
            continue;
        }
        const ShaderOpInfo* info = ShaderFindOp(m_version, op);
        if (!info) {
            m_error = StrPrintf("there is no instruction %u in version 0x%x", op, m_version);
            return {};
        }
        // From version 2.0 on, an instruction token contains its length.
        const size_t count = GetModel() >= 0x200 ? token >> 24 & 0xF : info->parameters;
        if (count > m_tokens.size() - m_next) break;
        if (!ReadParameters(*info, m_tokens.subspan(m_next, count))) return {};
        m_next += count;
        return ShaderInstruction{info, token >> 16 & 0xFF, std::span(m_parameters).first(m_parameterCount)};
    }
    m_error = "the program has no end";
    return {};
}

bool CShaderReader::ReadParameters(const ShaderOpInfo& info, std::span<const uint32_t> tokens) {
    // The tokens after a definition or a declaration aren't registers.
    const bool hasAddresses = GetModel() >= 0x200 && info.op != SHADER_OP_DCL && !ShaderIsDefinition(info.op);
    m_parameterCount = 0;
    for (size_t i = 0; i < tokens.size(); ++i) {
        uint32_t parameter = tokens[i];
        if (hasAddresses && parameter & SHADER_RELATIVE) {
            const uint32_t address = ++i < tokens.size() ? tokens[i] : 0;
            if (ShaderReadParameter(address).type != SHADER_REGISTER_TEXTURE) {
                m_error = StrPrintf("%s reads a register without a known address", info.name);
                return false;
            }
            parameter |= (address >> 16 & 3) << SHADER_ADDRESS_SHIFT;
        }
        m_parameters[m_parameterCount++] = parameter;
    }
    if (m_parameterCount >= info.parameters) return true;
    m_error = StrPrintf("%s lacks parameters", info.name);
    return false;
}
