// Walks over the instructions of byte code, which may come from outside: whatever is cut off or unknown ends
// the walk with a message.
#pragma once

#include <array>
#include <optional>
#include <span>
#include <string>

#include "Platform/ByteCode/ShaderToken.h"

struct ShaderInstruction {
    const ShaderOpInfo* info;
    uint32_t control;  // bits 16 to 23 of its token
    // Valid until the next instruction. From version 2.0 on, code says behind a parameter which address it
    // counts from; here the parameter itself holds that.
    std::span<const uint32_t> parameters;
};

class CShaderReader {
public:
    explicit CShaderReader(std::span<const uint32_t> tokens) : m_tokens(tokens) {
        if (!tokens.empty()) m_version = tokens[m_next++];
    }

    uint32_t GetVersion() const { return m_version; }
    bool IsPixel() const { return m_version >= SHADER_PIXEL_VERSION; }
    // 0x104 is 1.4.
    uint32_t GetModel() const { return m_version & 0xFFFF; }

    // Nothing at the program's end, and when the code is wrong; then there is an error.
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
