// Reads the instructions of shader byte code, which may be damaged or hostile: truncated or unknown code ends
// the reading with an error message.
#pragma once

#include <array>
#include <optional>
#include <span>
#include <string>

#include "Platform/ByteCode/ShaderToken.h"

struct ShaderInstruction {
    const ShaderOpInfo* info;
    uint32_t control;  // bits 16 to 23 of the instruction token
    // Valid until the next instruction. From version 2.0 on, a parameter with relative addressing is followed
    // by a token for the address register; here the parameter itself contains that.
    std::span<const uint32_t> parameters;
};

class CShaderReader {
public:
    explicit CShaderReader(std::span<const uint32_t> tokens) : m_tokens(tokens) {
        if (!tokens.empty()) m_version = tokens[m_next++];
    }

    bool IsPixel() const { return m_version >= SHADER_PIXEL_VERSION; }
    // 0x104 stands for 1.4.
    uint32_t GetModel() const { return m_version & 0xFFFF; }

    // Nothing at the end of the program, or if the code is wrong: then GetError isn't empty.
    std::optional<ShaderInstruction> Next();
    const std::string& GetError() const { return m_error; }

private:
    bool ReadParameters(const ShaderOpInfo& info, std::span<const uint32_t> tokens);

    std::span<const uint32_t> m_tokens;
    size_t m_next = 0;
    uint32_t m_version = 0;
    std::array<uint32_t, 15> m_parameters;
    size_t m_parameterCount = 0;
    std::string m_error;
};
