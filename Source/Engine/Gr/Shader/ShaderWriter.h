// Writes byte code from code that reads like the program:
//
//     writer.Emit(SHADER_OP_MAD, r0.XYZ(), v1, writer.Literal(0.5f), -c4.x());
#pragma once

#include <initializer_list>

#include "Engine/Gr/Shader/ShaderCode.h"
#include "Platform/ByteCode/ShaderToken.h"

struct ShaderDest {
    uint32_t token;
};

// A read register, with the order of its components and perhaps negated.
struct ShaderSource {
    uint32_t token;

    constexpr ShaderSource operator-() const { return {token ^ NEGATE}; }
    constexpr ShaderSource Swizzle(uint32_t x, uint32_t y, uint32_t z, uint32_t w) const {
        return {(token & ~0xFF0000u) | x << 16 | y << 18 | z << 20 | w << 22};
    }
    constexpr ShaderSource Replicate(uint32_t i) const { return Swizzle(i, i, i, i); }

    static constexpr uint32_t NEGATE = 0x1000000;
};

struct ShaderReg {
    EShaderRegister type;
    uint32_t index;
    bool isRelative = false;

    constexpr ShaderReg operator+(uint32_t offset) const { return {type, index + offset, isRelative}; }
    constexpr operator ShaderSource() const { return {Token() | SHADER_SWIZZLE_NONE << 16}; }
    constexpr operator ShaderDest() const { return Mask(SHADER_MASK_ALL); }
    constexpr ShaderSource operator-() const { return -ShaderSource(*this); }
    constexpr ShaderSource x() const { return ShaderSource(*this).Replicate(0); }
    constexpr ShaderSource y() const { return ShaderSource(*this).Replicate(1); }
    constexpr ShaderSource z() const { return ShaderSource(*this).Replicate(2); }
    constexpr ShaderSource w() const { return ShaderSource(*this).Replicate(3); }
    constexpr ShaderDest X() const { return Mask(1); }
    constexpr ShaderDest Y() const { return Mask(2); }
    constexpr ShaderDest Z() const { return Mask(4); }
    constexpr ShaderDest W() const { return Mask(8); }
    constexpr ShaderDest XY() const { return Mask(3); }
    constexpr ShaderDest ZW() const { return Mask(12); }
    constexpr ShaderDest XYZ() const { return Mask(7); }

private:
    constexpr uint32_t Token() const {
        return ShaderMakeParameter(type, index) | (isRelative ? SHADER_RELATIVE : 0);
    }
    constexpr ShaderDest Mask(uint32_t mask) const { return {Token() | mask << 16}; }
};

class CShaderWriter {
public:
    explicit CShaderWriter(uint32_t version) { m_tokens.Add(version); }

    void Declare(EShaderUsage usage, uint32_t usageIndex, const ShaderDest& reg);
    void Emit(EShaderOp op, const ShaderDest& dest, std::initializer_list<ShaderSource> sources);
    // A number as a constant. Four share a register, which is chosen at the end.
    ShaderSource Literal(float value);

    // Ends the program and puts the numbers into registers from `firstFree` on. False when they reach `end`.
    bool Finish(uint32_t firstFree, uint32_t end);
    TArray<uint32_t> TakeTokens() { return std::move(m_tokens); }

private:
    static constexpr uint32_t LITERAL_REGISTER = 512;  // registers from here on stand for literals

    TArray<uint32_t> m_tokens;
    TArray<float> m_literals;
};
