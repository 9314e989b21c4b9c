#include "Engine/Gr/Shader/ShaderReader.h"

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
        // Later versions say themselves how long an instruction is.
        const size_t count = GetModel() >= 0x200 ? token >> 24 & 0xF : info->parameters;
        if (count > m_tokens.size() - m_next) break;
        if (count < info->parameters) {
            m_error = StrPrintf("%s lacks parameters", info->name);
            return {};
        }
        const auto parameters = m_tokens.subspan(m_next, count);
        m_next += count;
        return ShaderInstruction{info, token >> 16 & 0xFF, parameters};
    }
    m_error = "the program has no end";
    return {};
}
