// Translates shader byte code, which may be damaged or hostile, into a builder's expressions. Loops are
// unrolled, and both sides of a branch are computed. This is the common part for vertex and pixel shaders.
#pragma once

#include "Base/Rtl/Result.h"
#include "Platform/ByteCode/ShaderReader.h"
#include "Platform/Direct3d/Soft/SoftBuilder.h"

class CSoftTranslator {
protected:
    // `constants` is the device's number of constant registers.
    CSoftTranslator(CSoftBuilder& builder, std::span<const uint32_t> tokens, uint32_t constants)
        : m_builder(builder), m_reader(tokens), m_constants(constants) {}
    ~CSoftTranslator() = default;

    Result<void> Translate();

    virtual Result<void> Declare(uint32_t declaration, const ShaderParameter& parameter) = 0;
    // Finds registers other than temporaries and constants. Null if there is none.
    virtual SoftVector* FindRegister(const ShaderParameter& parameter) = 0;
    // Translates instructions that only this kind of shader has. Returns false for all others.
    virtual Result<bool> TranslateOwn(const ShaderInstruction& instruction) = 0;

    uint32_t GetModel() const { return m_reader.GetModel(); }
    Result<SoftVector*> GetRegister(const ShaderParameter& parameter);
    Result<SoftVector> Read(uint32_t token, uint32_t registerOffset = 0);
    Result<void> Write(uint32_t token, const SoftVector& value);
    // 1 if all open branches were taken, else 0.
    SoftValue GetActive() const { return m_active; }
    const TArray<SoftProgram::Definition>& GetDefinitions() const { return m_definitions; }

    CSoftBuilder& m_builder;

private:
    struct Block {
        EShaderOp op;
        SoftValue outside, condition;  // for a branch
        CShaderReader start;           // for a loop
        uint32_t rounds;
    };

    Result<void> Define(const ShaderInstruction& instruction);
    Result<bool> TranslateFlow(const ShaderInstruction& instruction);
    Result<SoftValue> ReadCondition(const ShaderInstruction& instruction);
    void Open(EShaderOp op, SoftValue condition, uint32_t rounds);
    Result<SoftVector> ReadConstant(const ShaderParameter& parameter);
    Result<SoftVector> MultiplyMatrix(const ShaderInstruction& instruction, uint32_t columns, uint32_t rows);
    Result<SoftVector> Calculate(const ShaderInstruction& instruction);

    CShaderReader m_reader;
    uint32_t m_constants;
    std::array<SoftVector, 32> m_temporaries;
    TArray<SoftProgram::Definition> m_definitions;
    std::array<uint32_t, 16> m_integers = {}, m_truths = {};
    TArray<Block> m_blocks;
    SoftValue m_active;
};

// Values that vertex programs pass to pixel programs, as ids of the latter's inputs: four for each colour and
// coordinate set.
enum ESoftVarying : uint32_t {
    SOFT_VARYING_COLORS = 0,
    SOFT_VARYING_COORDS = 2 * 4,
    SOFT_VARYING_FOG = SOFT_VARYING_COORDS + 8 * 4,
    SOFT_VARYINGS,
    // Inputs from the rasterizer:
    SOFT_INPUT_X = SOFT_VARYINGS,
    SOFT_INPUT_Y,
    SOFT_INPUT_FACE,
};

struct SoftUsage {
    uint32_t usage;  // EShaderUsage
    uint32_t index;
};
constexpr SoftUsage SoftReadUsage(uint32_t declaration) {
    return {declaration & 0x1F, declaration >> 16 & 0xF};
}
// The first id for an input or output that a shader of version 3.0 declares with this usage.
std::optional<uint32_t> SoftFindVarying(SoftUsage usage);
