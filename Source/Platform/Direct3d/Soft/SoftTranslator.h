// Walks over shader byte code, which may come from outside, and tells a builder what it computes. Loops are
// unrolled and both sides of a branch are computed. This is what vertex and pixel shaders have in common.
#pragma once

#include "Base/Rtl/Result.h"
#include "Platform/ByteCode/ShaderReader.h"
#include "Platform/Direct3d/Soft/SoftBuilder.h"

class CSoftTranslator {
protected:
    // `constants` is how many registers of them the device has.
    CSoftTranslator(CSoftBuilder& builder, std::span<const uint32_t> tokens, uint32_t constants)
        : m_builder(builder), m_reader(tokens), m_constants(constants) {}
    ~CSoftTranslator() = default;

    Result<void> Translate();

    virtual Result<void> Declare(uint32_t declaration, const ShaderParameter& parameter) = 0;
    // Of any kind but temporaries and constants. Null when there is none such.
    virtual SoftVector* FindRegister(const ShaderParameter& parameter) = 0;
    // False for an instruction that both kinds of shader do alike.
    virtual Result<bool> TranslateOwn(const ShaderInstruction& instruction) = 0;

    uint32_t GetModel() const { return m_reader.GetModel(); }
    Result<SoftVector*> GetRegister(const ShaderParameter& parameter);
    Result<SoftVector> Read(uint32_t token, uint32_t registerOffset = 0);
    Result<void> Write(uint32_t token, const SoftVector& value);
    // 1 where the branches that are open were taken, else 0.
    SoftValue GetActive() const { return m_active; }
    const TArray<SoftProgram::Definition>& GetDefinitions() const { return m_definitions; }

    CSoftBuilder& m_builder;

private:
    struct Block {
        EShaderOp op;
        SoftValue outside, condition;  // of a branch
        CShaderReader start;           // of a loop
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

// What vertices hand to pixels, as ids of a pixel program's inputs: four for each colour and coordinate set.
enum ESoftVarying : uint32_t {
    SOFT_VARYING_COLORS = 0,
    SOFT_VARYING_COORDS = 2 * 4,
    SOFT_VARYING_FOG = SOFT_VARYING_COORDS + 8 * 4,
    SOFT_VARYINGS,
    // These come from the rasterizer.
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
// The first id of what a shader of version 3.0 declares so.
std::optional<uint32_t> SoftFindVarying(SoftUsage usage);
