#include "Engine/Gr/Shader/ShaderVectors.h"

#include <bit>

#include "Engine/Gr/Geom/GrFvf.h"

namespace {

constexpr uint32_t VERSION = 0xFFFE0101;
constexpr uint32_t BONES_REGISTER = 53;
constexpr uint32_t BONES_SCALE = 768;  // a group arrives as a fraction of 255, and has three registers

}  // namespace

CShaderVectors::CShaderVectors(uint32_t fvf, uint32_t boneCount)
    : m_fvf(fvf),
      m_boneCount(boneCount),
      m_isSkinned((fvf & (GR_FVF_POSITION | GR_FVF_GROUP)) == (GR_FVF_POSITION | GR_FVF_GROUP)),
      m_writer(VERSION) {}

void CShaderVectors::Begin() {
    Declare();
    if (m_isSkinned) {
        constexpr Reg address{SHADER_REGISTER_TEXTURE, 0};
        const Temp t(*this);
        Emit(SHADER_OP_MUL, t->X(), GROUP.z(), Literal(BONES_SCALE));
        Emit(SHADER_OP_MOV, address.X(), t->x());
    }
    UnpackFrame();
}

std::optional<ShaderCode> CShaderVectors::Finish() {
    const bool fits = m_writer.Finish(m_nextConstant, m_isSkinned ? BONES_REGISTER : SHADER_CONSTANTS_END);
    if (!fits || m_isFull) return {};
    return ShaderCode{m_writer.TakeTokens(), std::move(m_constants)};
}

ShaderReg CShaderVectors::TakeTemp() {
    const auto index = static_cast<uint32_t>(std::countr_one(m_temps));
    ASSERT(index < 32);
    m_temps |= 1u << index;
    return {SHADER_REGISTER_TEMP, index};
}

ShaderReg CShaderVectors::Constant(uint32_t id, uint32_t count) {
    for (const ShaderConstantUse& use : m_constants)
        if (use.id == id) return {SHADER_REGISTER_CONSTANT, use.firstRegister};
    uint32_t first = BONES_REGISTER;
    if (id != SHADER_CONSTANT_BONES) {
        first = m_nextConstant;
        m_nextConstant += count;
        if (m_nextConstant > BONES_REGISTER) {
            m_isFull = true;
            first = m_nextConstant = 0;  // nobody will see the result
        }
    }
    m_constants.Add({id, static_cast<uint16_t>(first), static_cast<uint16_t>(count)});
    return {SHADER_REGISTER_CONSTANT, first};
}

// What moves the vertex from its object into the world.
ShaderReg CShaderVectors::World() {
    if (!m_isSkinned) return Constant(SHADER_CONSTANT_WORLD, 3);
    Reg bones = Constant(SHADER_CONSTANT_BONES, 3 * m_boneCount);
    bones.isRelative = true;
    return bones;
}

void CShaderVectors::Declare() {
    m_writer.Declare(SHADER_USAGE_POSITION, 0, POSITION);
    if (m_isSkinned) m_writer.Declare(SHADER_USAGE_BLEND_INDICES, 0, GROUP);
    if (m_fvf & (GR_FVF_NORMAL | GR_FVF_TANGENT_FRAME)) m_writer.Declare(SHADER_USAGE_NORMAL, 0, NORMAL);
    if (m_fvf & (GR_FVF_TANGENT | GR_FVF_TANGENT_FRAME)) m_writer.Declare(SHADER_USAGE_TANGENT, 0, TANGENT);
    if (m_fvf & (GR_FVF_BITANGENT | GR_FVF_TANGENT_FRAME))
        m_writer.Declare(SHADER_USAGE_BINORMAL, 0, BINORMAL);
    if (m_fvf & GR_FVF_DIFFUSE) m_writer.Declare(SHADER_USAGE_COLOR, 0, DIFFUSE);
    for (uint32_t i = 0; i < GR_FVF_TEXCOORD_COUNT(m_fvf); ++i)
        m_writer.Declare(SHADER_USAGE_TEXCOORD, i, Reg{SHADER_REGISTER_INPUT, TEXCOORD_INPUT + i});
}

void CShaderVectors::UnpackFrame() {
    if (!(m_fvf & GR_FVF_TANGENT_FRAME)) return;
    m_tangent = TakeTemp();
    m_binormal = TakeTemp();
    m_normal = TakeTemp();
    for (const auto& [unpacked, packed] :
         {std::pair(m_tangent, TANGENT), std::pair(m_binormal, BINORMAL), std::pair(m_normal, NORMAL)})
        Emit(SHADER_OP_MAD, unpacked.XYZ(), packed, Literal(2), Literal(-1));
}

void CShaderVectors::Normalize(const Reg& r) {
    Emit(SHADER_OP_DP3, r.W(), r, r);
    Emit(SHADER_OP_RSQ, r.W(), r.w());
    Emit(SHADER_OP_MUL, r.XYZ(), r, r.w());
}

void CShaderVectors::ToTangent(const Reg& dest, const Source& v) {
    Emit(SHADER_OP_DP3, dest.X(), m_tangent, v);
    Emit(SHADER_OP_DP3, dest.Y(), m_binormal, v);
    Emit(SHADER_OP_DP3, dest.Z(), m_normal, v);
    Normalize(dest);
}

void CShaderVectors::ToObject(const Reg& dest, const Source& v) {
    const Reg world = World();
    Emit(SHADER_OP_MUL, dest, v.Replicate(0), world);
    Emit(SHADER_OP_MAD, dest, v.Replicate(1), world + 1, dest);
    Emit(SHADER_OP_MAD, dest, v.Replicate(2), world + 2, dest);
}

ShaderReg CShaderVectors::PositionWorld() {
    return Once(m_positionWorld, [&](const Reg& p) {
        Emit(SHADER_OP_M4X3, p.XYZ(), POSITION, World());
        Emit(SHADER_OP_MOV, p.W(), Literal(1));
    });
}

ShaderReg CShaderVectors::PositionView() {
    return Once(m_positionView, [&](const Reg& p) {
        if (m_isSkinned)
            Emit(SHADER_OP_M4X3, p.XYZ(), PositionWorld(), Constant(SHADER_CONSTANT_VIEW, 3));
        else
            Emit(SHADER_OP_M4X3, p.XYZ(), POSITION, Constant(SHADER_CONSTANT_WORLD_VIEW, 3));
        Emit(SHADER_OP_MOV, p.W(), Literal(1));
    });
}

ShaderReg CShaderVectors::NormalWorld() {
    return Once(m_normalWorld, [&](const Reg& n) {
        Emit(SHADER_OP_M3X3, n.XYZ(), m_normal, World());
        Normalize(n);
    });
}

ShaderReg CShaderVectors::NormalView() {
    return Once(m_normalView, [&](const Reg& n) {
        if (m_isSkinned)
            Emit(SHADER_OP_M3X3, n.XYZ(), NormalWorld(), Constant(SHADER_CONSTANT_VIEW, 3));
        else
            Emit(SHADER_OP_M3X3, n.XYZ(), m_normal, Constant(SHADER_CONSTANT_WORLD_VIEW, 3));
        Normalize(n);
    });
}

ShaderReg CShaderVectors::NormalTangent() {
    return Once(m_normalTangent, [&](const Reg& n) {
        Emit(SHADER_OP_MOV, n.XY(), Literal(0));
        Emit(SHADER_OP_MOV, n.ZW(), Literal(1));
    });
}

ShaderReg CShaderVectors::EyeWorld() {
    return Once(m_eyeWorld, [&](const Reg& e) {
        Emit(SHADER_OP_ADD, e.XYZ(), Constant(SHADER_CONSTANT_CAMERA_POSITION), -PositionWorld());
        Normalize(e);
    });
}

ShaderReg CShaderVectors::EyeView() {
    return Once(m_eyeView, [&](const Reg& e) {
        const Reg position = PositionView();
        Emit(SHADER_OP_DP3, e.W(), position, position);
        Emit(SHADER_OP_RSQ, e.W(), e.w());
        Emit(SHADER_OP_MUL, e.XYZ(), -position, e.w());
    });
}

ShaderReg CShaderVectors::EyeTangent() {
    return Once(m_eyeTangent, [&](const Reg& e) {
        const Reg eye = EyeWorld();
        const Temp t(*this);
        ToObject(*t, eye);
        ToTangent(e, -*t);
    });
}

ShaderReg CShaderVectors::HalfAngleWorld() {
    return Once(m_halfAngleWorld, [&](const Reg& h) {
        Emit(SHADER_OP_ADD, h.XYZ(), EyeWorld(), -Constant(SHADER_CONSTANT_LIGHT_DIR_DIR));
        Normalize(h);
    });
}

ShaderReg CShaderVectors::HalfAngleView() {
    return Once(m_halfAngleView, [&](const Reg& h) {
        const Reg half = HalfAngleWorld(), view = Constant(SHADER_CONSTANT_VIEW, 3);
        Emit(SHADER_OP_DP3, h.X(), half, view);
        Emit(SHADER_OP_DP3, h.Y(), half, view + 1);
        Emit(SHADER_OP_DP3, h.Z(), half, view + 2);
    });
}

ShaderReg CShaderVectors::HalfAngleTangent() {
    return Once(m_halfAngleTangent, [&](const Reg& h) {
        const Reg half = HalfAngleWorld();
        const Temp t(*this);
        ToObject(*t, half);
        ToTangent(h, *t);
    });
}

ShaderReg CShaderVectors::LightWorld() {
    return Once(m_lightWorld, [&](const Reg& l) {
        Emit(SHADER_OP_MOV, l, Constant(SHADER_CONSTANT_LIGHT_DIR_DIR));
        Emit(SHADER_OP_MOV, l, -l);
    });
}

ShaderReg CShaderVectors::LightObject() {
    return Once(m_lightObject, [&](const Reg& l) {
        const Temp t(*this);
        Emit(SHADER_OP_MOV, *t, Constant(SHADER_CONSTANT_LIGHT_DIR_DIR));
        ToObject(l, -*t);
    });
}

ShaderReg CShaderVectors::LightTangent() {
    return Once(m_lightTangent, [&](const Reg& l) {
        const Temp t(*this);
        Emit(SHADER_OP_MOV, l, Constant(SHADER_CONSTANT_LIGHT_DIR_DIR));
        ToObject(*t, -l);
        ToTangent(l, *t);
    });
}

ShaderReg CShaderVectors::DepthView(const Reg& spare) {
    if (m_positionView) return *m_positionView;
    if (m_positionWorld)
        Emit(SHADER_OP_DP4, spare.Z(), *m_positionWorld, Constant(SHADER_CONSTANT_VIEW, 3) + 2);
    else
        Emit(SHADER_OP_DP4, spare.Z(), POSITION, Constant(SHADER_CONSTANT_WORLD_VIEW, 3) + 2);
    return spare;
}

ShaderReg CShaderVectors::GetNormal(uint32_t space) {
    switch (space) {
        case SHADER_TEXGEN_TANGENT: return NormalTangent();
        case SHADER_TEXGEN_VIEW: return NormalView();
        case SHADER_TEXGEN_WORLD: return NormalWorld();
        default: return m_normal;
    }
}

std::optional<ShaderSource> CShaderVectors::FindVector(uint32_t vector, uint32_t space) {
    if (vector == SHADER_TEXGEN_NORMAL) return GetNormal(space);
    switch (vector | space) {
        case SHADER_TEXGEN_EYE | SHADER_TEXGEN_TANGENT: return EyeTangent();
        case SHADER_TEXGEN_EYE | SHADER_TEXGEN_VIEW: return EyeView();
        case SHADER_TEXGEN_EYE | SHADER_TEXGEN_WORLD: return EyeWorld();
        case SHADER_TEXGEN_HALF_ANGLE | SHADER_TEXGEN_TANGENT: return HalfAngleTangent();
        case SHADER_TEXGEN_HALF_ANGLE | SHADER_TEXGEN_VIEW: return HalfAngleView();
        case SHADER_TEXGEN_HALF_ANGLE | SHADER_TEXGEN_WORLD: return HalfAngleWorld();
        case SHADER_TEXGEN_LIGHT | SHADER_TEXGEN_OBJECT: return LightObject();
        case SHADER_TEXGEN_LIGHT | SHADER_TEXGEN_TANGENT: return LightTangent();
        case SHADER_TEXGEN_LIGHT | SHADER_TEXGEN_WORLD: return LightWorld();
        case SHADER_TEXGEN_POSITION | SHADER_TEXGEN_OBJECT:
        case SHADER_TEXGEN_POSITION | SHADER_TEXGEN_TANGENT: return POSITION;
        case SHADER_TEXGEN_POSITION | SHADER_TEXGEN_VIEW: return PositionView();
        case SHADER_TEXGEN_POSITION | SHADER_TEXGEN_WORLD: return PositionWorld();
        default: return {};
    }
}
