// A vertex program as it is written, with its registers and the vectors that it reckons with. A vector that
// is asked for is computed by the next instructions, and then kept for whoever asks again:
//
//     Emit(SHADER_OP_DP3, t->X(), NormalWorld(), -Constant(SHADER_CONSTANT_LIGHT_DIR_DIR));
#pragma once

#include "Engine/Gr/Shader/ShaderVertex.h"
#include "Engine/Gr/Shader/ShaderWriter.h"

class CShaderVectors {
protected:
    using Source = ShaderSource;
    using Reg = ShaderReg;

    // What the vertex brings.
    static constexpr Reg POSITION{SHADER_REGISTER_INPUT, 0}, GROUP{SHADER_REGISTER_INPUT, 1},
        NORMAL{SHADER_REGISTER_INPUT, 2}, TANGENT{SHADER_REGISTER_INPUT, 3},
        BINORMAL{SHADER_REGISTER_INPUT, 4}, DIFFUSE{SHADER_REGISTER_INPUT, 5};
    static constexpr uint32_t TEXCOORD_INPUT = 7;

    // A temporary register until the end of the scope.
    class Temp {
    public:
        explicit Temp(CShaderVectors& vectors) : m_vectors(vectors), m_reg(vectors.TakeTemp()) {}
        ~Temp() { m_vectors.m_temps &= ~(1u << m_reg.index); }
        Temp(const Temp&) = delete;
        Temp& operator=(const Temp&) = delete;
        const Reg& operator*() const { return m_reg; }
        const Reg* operator->() const { return &m_reg; }

    private:
        CShaderVectors& m_vectors;
        Reg m_reg;
    };
    using Value = std::optional<Reg>;

    CShaderVectors(uint32_t fvf, uint32_t boneCount);
    // Declares the inputs, and finds the vertex's bone and tangent frame.
    void Begin();
    // Nothing when the registers didn't suffice.
    std::optional<ShaderCode> Finish();

    template <class... Sources>
    void Emit(EShaderOp op, const ShaderDest& dest, const Sources&... sources) {
        m_writer.Emit(op, dest, {sources...});
    }
    Source Literal(float value) { return m_writer.Literal(value); }
    Reg Constant(uint32_t id, uint32_t count = 1);
    Reg TakeTemp();
    // Has the value computed when something first needs it.
    template <class Compute>
    Reg Once(Value& value, Compute compute) {
        if (!value) {
            value = TakeTemp();
            compute(*value);
        }
        return *value;
    }

    bool IsSkinned() const { return m_isSkinned; }
    // Nothing for a vector that there isn't in this space. Both are of EShaderTexGen.
    std::optional<Source> FindVector(uint32_t vector, uint32_t space);
    Reg GetNormal(uint32_t space);
    Reg PositionWorld();
    Reg NormalWorld();
    Reg EyeWorld();
    // The position in view space, of which only z counts. Alone it is cheap, and goes into `spare`.
    Reg DepthView(const Reg& spare);

private:
    Reg World();
    void Declare();
    void UnpackFrame();
    void Normalize(const Reg& r);
    void ToTangent(const Reg& dest, const Source& v);
    void ToObject(const Reg& dest, const Source& v);

    // Vectors of the eye lead from the vertex towards it, except in tangent space. The light is the first
    // directional one.
    Reg PositionView();
    Reg NormalView();
    Reg NormalTangent();
    Reg EyeView();
    Reg EyeTangent();
    Reg HalfAngleWorld();
    Reg HalfAngleView();
    Reg HalfAngleTangent();
    Reg LightWorld();
    Reg LightObject();
    Reg LightTangent();

    const uint32_t m_fvf, m_boneCount;
    const bool m_isSkinned;
    CShaderWriter m_writer;
    TArray<ShaderConstantUse> m_constants;
    uint32_t m_nextConstant = 0;
    bool m_isFull = false;
    uint32_t m_temps = 0;

    // In the object's space
    Reg m_tangent = TANGENT, m_binormal = BINORMAL, m_normal = NORMAL;
    Value m_positionWorld, m_positionView, m_normalWorld, m_normalView, m_normalTangent, m_eyeWorld,
        m_eyeView, m_eyeTangent, m_halfAngleWorld, m_halfAngleView, m_halfAngleTangent, m_lightWorld,
        m_lightObject, m_lightTangent;
};
