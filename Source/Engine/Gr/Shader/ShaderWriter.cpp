#include "Engine/Gr/Shader/ShaderWriter.h"

#include <algorithm>
#include <bit>

void CShaderWriter::Declare(EShaderUsage usage, uint32_t usageIndex, const ShaderDest& reg) {
    m_tokens.Append(
        std::array{uint32_t{SHADER_OP_DCL}, SHADER_PARAMETER | usage | usageIndex << 16, reg.token});
}

void CShaderWriter::Emit(EShaderOp op, const ShaderDest& dest, std::initializer_list<ShaderSource> sources) {
    m_tokens.Add(op);
    m_tokens.Add(dest.token);
    for (const ShaderSource& source : sources) m_tokens.Add(source.token);
}

ShaderSource CShaderWriter::Literal(float value) {
    size_t index = static_cast<size_t>(std::ranges::find(m_literals, value) - m_literals.begin());
    if (index == m_literals.Count()) m_literals.Add(value);
    return ShaderReg{SHADER_REGISTER_CONSTANT, LITERAL_REGISTER + static_cast<uint32_t>(index)};
}

bool CShaderWriter::Finish(uint32_t firstFree, uint32_t end) {
    m_tokens.Add(SHADER_OP_END);
    while (m_literals.Count() % 4) m_literals.Add(0);
    const auto registers = static_cast<uint32_t>(m_literals.Count() / 4);
    if (firstFree + registers > end) return false;

    for (uint32_t& token : m_tokens) {
        const ShaderParameter parameter = ShaderReadParameter(token);
        if (!(token & SHADER_PARAMETER) || &token == m_tokens.data() ||
            parameter.type != SHADER_REGISTER_CONSTANT || parameter.index < LITERAL_REGISTER)
            continue;
        const uint32_t literal = parameter.index - LITERAL_REGISTER;
        const ShaderSource source =
            ShaderSource(ShaderReg{SHADER_REGISTER_CONSTANT, firstFree + literal / 4}).Replicate(literal % 4);
        token = source.token | (token & ShaderSource::NEGATE);
    }
    TArray<uint32_t> definitions;
    for (uint32_t i = 0; i < registers; ++i) {
        definitions.Add(SHADER_OP_DEF);
        definitions.Add(ShaderDest(ShaderReg{SHADER_REGISTER_CONSTANT, firstFree + i}).token);
        for (uint32_t k = 0; k < 4; ++k) definitions.Add(std::bit_cast<uint32_t>(m_literals[i * 4 + k]));
    }
    TArray<uint32_t> tokens{m_tokens[0]};
    tokens.Append(definitions);
    tokens.Append(std::span(m_tokens).subspan(1));
    m_tokens = std::move(tokens);
    return true;
}
