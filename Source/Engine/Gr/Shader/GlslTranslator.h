// What the translations of vertex and pixel programs share: constants, operands, arithmetic and flow.
#pragma once

#include <array>
#include <bitset>
#include <optional>
#include <string>

#include "Base/Rtl/Format.h"
#include "Engine/Gr/Shader/Glsl.h"
#include "Platform/ByteCode/ShaderReader.h"

constexpr uint32_t GLSL_COORDS_MAX = 8;
// The coordinate set that carries what programs of version 3.0 call by other names.
std::optional<uint32_t> GlslFindCoord(uint32_t usage, uint32_t index);

// Instructions become statements, one for one, and compilers make something good of them. Every operand is a
// whole vec4, of which the written register's mask takes its part.
class CGlslTranslator {
public:
    explicit CGlslTranslator(const ShaderCode& code) : m_reader(code.tokens), m_named(code.constants) {}

protected:
    Result<void> TranslateBody();
    virtual std::string GetRegister(const ShaderParameter& p) = 0;
    virtual void Declare(uint32_t usage, const ShaderParameter& p) = 0;
    // What only one kind of program has. False for everything else.
    virtual bool TranslateOwn(const ShaderInstruction& instruction) = 0;
    ~CGlslTranslator() = default;

    std::string GetConstant(const ShaderParameter& p);
    std::string GetSource(uint32_t token, uint32_t offset = 0);
    void Write(uint32_t destToken, const std::string& value);
    std::string DeclareConstants(const char* array) const {
        return m_constantCount ? StrPrintf("uniform vec4 %s[%u];\n", array, m_constantCount) : std::string();
    }
    std::string DeclareTemps() const {
        std::string text;
        for (uint32_t i = 0; i < 32; ++i)
            if (m_temps >> i & 1) text += StrPrintf("vec4 r%u = vec4(0.0);\n", i);
        return text;
    }
    void Fail(const std::string& error) {
        if (m_error.empty()) m_error = error;
    }

    CShaderReader m_reader;
    std::string m_definitions, m_body;
    const char* m_constants = "";  // the array that registers stand in
    std::span<const ShaderConstantUse> m_instanceConstants;

private:
    std::string GetExpression(const ShaderInstruction& instruction);
    std::string MakeRows(std::span<const uint32_t> sources, uint32_t rows, const char* components);
    bool TranslateFlow(const ShaderInstruction& instruction);
    bool TranslateDefinition(const ShaderInstruction& instruction);

    const std::span<const ShaderConstantUse> m_named;  // constants that others bring
    uint32_t m_temps = 0;
    uint32_t m_constantCount = 0;
    std::bitset<256> m_defined;               // constants that the program brings
    std::array<uint32_t, 16> m_loopCounts{};  // by integer register
    uint32_t m_bools = 0;                     // by register
    TArray<uint32_t> m_blocks;                // those that are open, with how often each runs
    std::string m_error;
};
