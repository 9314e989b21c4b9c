#include "Engine/Gr/Shader/ShaderVertex.h"

#include <algorithm>
#include <bit>

#include "Base/Rtl/Log.h"
#include "Engine/Gr/Geom/GrFvf.h"
#include "Engine/Gr/Shader/ShaderWriter.h"

namespace {

constexpr uint32_t VERSION = 0xFFFE0101;
constexpr uint32_t BONES_REGISTER = 53;
constexpr uint32_t BONES_SCALE = 768;  // a group arrives as a fraction of 255, and has three registers
constexpr uint32_t VECTOR_SPACES = 4;

using Source = ShaderSource;
using Reg = ShaderReg;

class Generator {
public:
    Generator(const ShaderVertexKey& key, uint32_t boneCount)
        : m_key(key),
          m_boneCount(boneCount),
          m_isSkinned((key.fvf & (GR_FVF_POSITION | GR_FVF_GROUP)) == (GR_FVF_POSITION | GR_FVF_GROUP)),
          m_writer(VERSION) {}

    std::optional<ShaderCode> Run() {
        Declare();
        if (m_isSkinned) {
            const Temp t(*this);
            Emit(SHADER_OP_MUL, t->X(), GROUP.z(), Literal(BONES_SCALE));
            Emit(SHADER_OP_MOV, ADDRESS.X(), t->x());
        }
        UnpackFrame();
        WritePosition();
        WriteColors();
        for (uint32_t i = 0; i < m_key.texGenCount; ++i) WriteTexCoord(i);
        WriteFog();
        const bool fits =
            m_writer.Finish(m_nextConstant, m_isSkinned ? BONES_REGISTER : SHADER_CONSTANTS_END);
        if (!fits || m_isFull) return {};
        return ShaderCode{m_writer.TakeTokens(), std::move(m_constants)};
    }

private:
    // What the vertex brings.
    static constexpr Reg POSITION{SHADER_REGISTER_INPUT, 0}, GROUP{SHADER_REGISTER_INPUT, 1},
        NORMAL{SHADER_REGISTER_INPUT, 2}, TANGENT{SHADER_REGISTER_INPUT, 3},
        BINORMAL{SHADER_REGISTER_INPUT, 4}, DIFFUSE{SHADER_REGISTER_INPUT, 5};
    static constexpr uint32_t TEXCOORD_INPUT = 7;
    static constexpr Reg ADDRESS{SHADER_REGISTER_TEXTURE, 0};
    static constexpr Reg OUT_POSITION{SHADER_REGISTER_RASTER, 0}, OUT_FOG{SHADER_REGISTER_RASTER, 1};

    // A temporary register until the end of the scope.
    class Temp {
    public:
        explicit Temp(Generator& generator) : m_generator(generator), m_reg(generator.TakeTemp()) {}
        ~Temp() { m_generator.m_temps &= ~(1u << m_reg.index); }
        Temp(const Temp&) = delete;
        Temp& operator=(const Temp&) = delete;
        const Reg& operator*() const { return m_reg; }
        const Reg* operator->() const { return &m_reg; }

    private:
        Generator& m_generator;
        Reg m_reg;
    };
    // A value that is computed when something first needs it, and then kept.
    using Value = std::optional<Reg>;

    Reg TakeTemp() {
        const auto index = static_cast<uint32_t>(std::countr_one(m_temps));
        ASSERT(index < 32);
        m_temps |= 1u << index;
        return {SHADER_REGISTER_TEMP, index};
    }
    void Emit(EShaderOp op, const ShaderDest& dest, std::initializer_list<Source> sources) {
        m_writer.Emit(op, dest, sources);
    }
    template <class... Sources>
    void Emit(EShaderOp op, const ShaderDest& dest, const Sources&... sources) {
        m_writer.Emit(op, dest, {sources...});
    }
    Source Literal(float value) { return m_writer.Literal(value); }

    Reg Constant(uint32_t id, uint32_t count = 1) {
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
    Reg World() {
        if (!m_isSkinned) return Constant(SHADER_CONSTANT_WORLD, 3);
        Reg bones = Constant(SHADER_CONSTANT_BONES, 3 * m_boneCount);
        bones.isRelative = true;
        return bones;
    }

    void Declare() {
        const uint32_t fvf = m_key.fvf;
        m_writer.Declare(SHADER_USAGE_POSITION, 0, POSITION);
        if (m_isSkinned) m_writer.Declare(SHADER_USAGE_BLEND_INDICES, 0, GROUP);
        if (fvf & (GR_FVF_NORMAL | GR_FVF_TANGENT_FRAME)) m_writer.Declare(SHADER_USAGE_NORMAL, 0, NORMAL);
        if (fvf & (GR_FVF_TANGENT | GR_FVF_TANGENT_FRAME)) m_writer.Declare(SHADER_USAGE_TANGENT, 0, TANGENT);
        if (fvf & (GR_FVF_BITANGENT | GR_FVF_TANGENT_FRAME))
            m_writer.Declare(SHADER_USAGE_BINORMAL, 0, BINORMAL);
        if (fvf & GR_FVF_DIFFUSE) m_writer.Declare(SHADER_USAGE_COLOR, 0, DIFFUSE);
        for (uint32_t i = 0; i < GR_FVF_TEXCOORD_COUNT(fvf); ++i)
            m_writer.Declare(SHADER_USAGE_TEXCOORD, i, Reg{SHADER_REGISTER_INPUT, TEXCOORD_INPUT + i});
    }

    void UnpackFrame() {
        if (!(m_key.fvf & GR_FVF_TANGENT_FRAME)) return;
        m_tangent = TakeTemp();
        m_binormal = TakeTemp();
        m_normal = TakeTemp();
        for (const auto& [unpacked, packed] :
             {std::pair(m_tangent, TANGENT), std::pair(m_binormal, BINORMAL), std::pair(m_normal, NORMAL)})
            Emit(SHADER_OP_MAD, unpacked.XYZ(), packed, Literal(2), Literal(-1));
    }

    void WritePosition() {
        const std::span texGen(m_key.texGen.data(), m_key.texGenCount);
        const bool isKept = std::ranges::find(texGen, SHADER_TEXGEN_DEPTH) != texGen.end();
        const Reg target = isKept ? TakeTemp() : OUT_POSITION;
        if (m_isSkinned)
            Emit(SHADER_OP_M4X4, target, PositionWorld(), Constant(SHADER_CONSTANT_VIEW_PROJ, 4));
        else
            Emit(SHADER_OP_M4X4, target, POSITION, Constant(SHADER_CONSTANT_WORLD_VIEW_PROJ, 4));
        if (!isKept) return;
        Emit(SHADER_OP_MOV, OUT_POSITION, target);
        m_clipPosition = target;
    }

    void Normalize(const Reg& r) {
        Emit(SHADER_OP_DP3, r.W(), r, r);
        Emit(SHADER_OP_RSQ, r.W(), r.w());
        Emit(SHADER_OP_MUL, r.XYZ(), r, r.w());
    }
    void ToTangent(const Reg& dest, const Source& v) {
        Emit(SHADER_OP_DP3, dest.X(), m_tangent, v);
        Emit(SHADER_OP_DP3, dest.Y(), m_binormal, v);
        Emit(SHADER_OP_DP3, dest.Z(), m_normal, v);
        Normalize(dest);
    }
    void ToObject(const Reg& dest, const Source& v) {
        const Reg world = World();
        Emit(SHADER_OP_MUL, dest, v.Replicate(0), world);
        Emit(SHADER_OP_MAD, dest, v.Replicate(1), world + 1, dest);
        Emit(SHADER_OP_MAD, dest, v.Replicate(2), world + 2, dest);
    }
    template <class Compute>
    Reg Once(Value& value, Compute compute) {
        if (!value) {
            value = TakeTemp();
            compute(*value);
        }
        return *value;
    }

    Reg PositionWorld() {
        return Once(m_positionWorld, [&](const Reg& p) {
            Emit(SHADER_OP_M4X3, p.XYZ(), POSITION, World());
            Emit(SHADER_OP_MOV, p.W(), Literal(1));
        });
    }
    Reg PositionView() {
        return Once(m_positionView, [&](const Reg& p) {
            if (m_isSkinned)
                Emit(SHADER_OP_M4X3, p.XYZ(), PositionWorld(), Constant(SHADER_CONSTANT_VIEW, 3));
            else
                Emit(SHADER_OP_M4X3, p.XYZ(), POSITION, Constant(SHADER_CONSTANT_WORLD_VIEW, 3));
            Emit(SHADER_OP_MOV, p.W(), Literal(1));
        });
    }
    Reg NormalWorld() {
        return Once(m_normalWorld, [&](const Reg& n) {
            Emit(SHADER_OP_M3X3, n.XYZ(), m_normal, World());
            Normalize(n);
        });
    }
    Reg NormalView() {
        return Once(m_normalView, [&](const Reg& n) {
            if (m_isSkinned)
                Emit(SHADER_OP_M3X3, n.XYZ(), NormalWorld(), Constant(SHADER_CONSTANT_VIEW, 3));
            else
                Emit(SHADER_OP_M3X3, n.XYZ(), m_normal, Constant(SHADER_CONSTANT_WORLD_VIEW, 3));
            Normalize(n);
        });
    }
    Reg NormalTangent() {
        return Once(m_normalTangent, [&](const Reg& n) {
            Emit(SHADER_OP_MOV, n.XY(), Literal(0));
            Emit(SHADER_OP_MOV, n.ZW(), Literal(1));
        });
    }
    // From the vertex towards the eye, except in tangent space.
    Reg EyeWorld() {
        return Once(m_eyeWorld, [&](const Reg& e) {
            Emit(SHADER_OP_ADD, e.XYZ(), Constant(SHADER_CONSTANT_CAMERA_POSITION), -PositionWorld());
            Normalize(e);
        });
    }
    Reg EyeView() {
        return Once(m_eyeView, [&](const Reg& e) {
            const Reg position = PositionView();
            Emit(SHADER_OP_DP3, e.W(), position, position);
            Emit(SHADER_OP_RSQ, e.W(), e.w());
            Emit(SHADER_OP_MUL, e.XYZ(), -position, e.w());
        });
    }
    Reg EyeTangent() {
        return Once(m_eyeTangent, [&](const Reg& e) {
            const Reg eye = EyeWorld();
            const Temp t(*this);
            ToObject(*t, eye);
            ToTangent(e, -*t);
        });
    }
    Reg HalfAngleWorld() {
        return Once(m_halfAngleWorld, [&](const Reg& h) {
            Emit(SHADER_OP_ADD, h.XYZ(), EyeWorld(), -Constant(SHADER_CONSTANT_LIGHT_DIR_DIR));
            Normalize(h);
        });
    }
    Reg HalfAngleView() {
        return Once(m_halfAngleView, [&](const Reg& h) {
            const Reg half = HalfAngleWorld(), view = Constant(SHADER_CONSTANT_VIEW, 3);
            Emit(SHADER_OP_DP3, h.X(), half, view);
            Emit(SHADER_OP_DP3, h.Y(), half, view + 1);
            Emit(SHADER_OP_DP3, h.Z(), half, view + 2);
        });
    }
    Reg HalfAngleTangent() {
        return Once(m_halfAngleTangent, [&](const Reg& h) {
            const Reg half = HalfAngleWorld();
            const Temp t(*this);
            ToObject(*t, half);
            ToTangent(h, *t);
        });
    }
    // Towards the first directional light.
    Reg LightWorld() {
        return Once(m_lightWorld, [&](const Reg& l) {
            Emit(SHADER_OP_MOV, l, Constant(SHADER_CONSTANT_LIGHT_DIR_DIR));
            Emit(SHADER_OP_MOV, l, -l);
        });
    }
    Reg LightObject() {
        return Once(m_lightObject, [&](const Reg& l) {
            const Temp t(*this);
            Emit(SHADER_OP_MOV, *t, Constant(SHADER_CONSTANT_LIGHT_DIR_DIR));
            ToObject(l, -*t);
        });
    }
    Reg LightTangent() {
        return Once(m_lightTangent, [&](const Reg& l) {
            const Temp t(*this);
            Emit(SHADER_OP_MOV, l, Constant(SHADER_CONSTANT_LIGHT_DIR_DIR));
            ToObject(*t, -l);
            ToTangent(l, *t);
        });
    }

    void WriteColors();
    void Light(const Reg& first, const Reg& others);
    void AddDirectional(uint32_t i, const Reg& dest);
    void AddOmni(const Reg& dest);
    void WriteDualColor(const Reg& first, const Reg& others);
    void WriteColor(const Reg& out, const Reg& color);
    void WriteFog();
    void WriteTexCoord(uint32_t index);
    std::optional<Source> GetVector(uint32_t vector, uint32_t space);
    Reg GetNormal(uint32_t space);

    Reg NextColor() { return {SHADER_REGISTER_COLOR, m_nextColor++}; }
    Reg NextTexCoord() { return {SHADER_REGISTER_OUTPUT, m_nextTexCoord++}; }

    const ShaderVertexKey& m_key;
    const uint32_t m_boneCount;
    const bool m_isSkinned;
    CShaderWriter m_writer;
    TArray<ShaderConstantUse> m_constants;
    uint32_t m_nextConstant = 0;
    bool m_isFull = false;
    uint32_t m_temps = 0;
    uint32_t m_nextColor = 0, m_nextTexCoord = 0;

    // In the object's space
    Reg m_tangent = TANGENT, m_binormal = BINORMAL, m_normal = NORMAL;
    Value m_clipPosition, m_positionWorld, m_positionView, m_normalWorld, m_normalView, m_normalTangent,
        m_eyeWorld, m_eyeView, m_eyeTangent, m_halfAngleWorld, m_halfAngleView, m_halfAngleTangent,
        m_lightWorld, m_lightObject, m_lightTangent, m_viewDotNormal;
};

void Generator::WriteColors() {
    const bool hasDiffuse = m_key.flags & SHADER_VERTEX_DIFFUSE;
    const bool isDual = m_key.flags & SHADER_VERTEX_DUAL_LIGHTING;
    if (!hasDiffuse && !isDual) return;
    constexpr Reg out0{SHADER_REGISTER_COLOR, 0}, out1{SHADER_REGISTER_COLOR, 1};
    const bool hasColor = m_key.fvf & GR_FVF_DIFFUSE;
    if (hasColor || !(m_key.fvf & (GR_FVF_NORMAL | GR_FVF_TANGENT_FRAME))) {
        const Source color = hasColor ? Source(DIFFUSE) : Literal(1);
        if (hasDiffuse) Emit(SHADER_OP_MOV, out0, color);
        if (isDual) Emit(SHADER_OP_MOV, out1, color);
        return;
    }
    if (m_key.flags & SHADER_VERTEX_VIEW_WEIGHTED)
        Once(m_viewDotNormal, [&](const Reg& d) { Emit(SHADER_OP_DP3, d.X(), EyeWorld(), NormalWorld()); });

    // With dual lighting the first light has a colour of its own, and all others share the second one.
    const Temp first(*this);
    if (!isDual) {
        Emit(SHADER_OP_MOV, *first, Constant(SHADER_CONSTANT_LIGHT_AMBIENT));
        Light(*first, *first);
        WriteColor(out0, *first);
        return;
    }
    const Temp others(*this);
    if (hasDiffuse) Emit(SHADER_OP_MOV, *first, Literal(0));
    Emit(SHADER_OP_MOV, *others, Constant(SHADER_CONSTANT_LIGHT_AMBIENT));
    Light(*first, *others);
    if (hasDiffuse) WriteDualColor(*first, *others);
    WriteColor(out1, *others);
}

void Generator::Light(const Reg& first, const Reg& others) {
    const uint32_t start = m_key.flags & SHADER_VERTEX_DIFFUSE ? 0 : 1;
    for (uint32_t i = start; i < m_key.directionalLights; ++i) AddDirectional(i, i ? others : first);
    if (m_key.omniLights) AddOmni(others);
}

void Generator::AddDirectional(uint32_t i, const Reg& dest) {
    const Reg normal = NormalWorld();
    const Reg direction = Constant(SHADER_CONSTANT_LIGHT_DIR_DIR + i);
    const Reg color = Constant(SHADER_CONSTANT_LIGHT_DIR_DIFFUSE + i);
    const Temp t(*this);
    Emit(SHADER_OP_DP3, t->X(), normal, -direction);
    if (m_key.flags & SHADER_VERTEX_WRAP_LIGHTING) {
        Emit(SHADER_OP_MAD, t->X(), t->x(), Literal(0.5f), Literal(0.5f));
        Emit(SHADER_OP_MUL, t->X(), t->x(), t->x());
    }
    if (m_viewDotNormal)
        Emit(SHADER_OP_MUL, t->X(), t->x(), m_viewDotNormal->x());
    else
        Emit(SHADER_OP_MAX, t->X(), t->x(), Literal(0));
    Emit(SHADER_OP_MAD, dest, t->x(), color, dest);
}

void Generator::AddOmni(const Reg& dest) {
    const Reg normal = NormalWorld(), vertex = PositionWorld();
    const Temp inside(*this), n(*this), l(*this);
    for (uint32_t i = 0; i < m_key.omniLights; ++i) {
        const Reg position = Constant(SHADER_CONSTANT_LIGHT_PT_POS + i);
        const Reg color = Constant(SHADER_CONSTANT_LIGHT_PT_DIFFUSE + i);
        Emit(SHADER_OP_ADD, *l, position, -vertex);
        Emit(SHADER_OP_DP3, l->W(), *l, *l);
        Emit(SHADER_OP_RSQ, l->W(), l->w());
        Emit(SHADER_OP_MUL, l->XYZ(), *l, l->w());
        Emit(SHADER_OP_DP3, *n, normal, *l);
        if (m_viewDotNormal)
            Emit(SHADER_OP_MUL, *n, *n, m_viewDotNormal->x());
        else
            Emit(SHADER_OP_MAX, *n, *n, Literal(0));
        // Weaker with the distance, and nothing beyond the range
        Emit(SHADER_OP_MUL, *n, *n, l->w());
        Emit(SHADER_OP_RCP, l->W(), l->w());
        Emit(SHADER_OP_MUL, *n, *n, position.w());
        Emit(SHADER_OP_SLT, inside->X(), l->w(), color.w());
        Emit(SHADER_OP_MUL, *n, *n, inside->x());
        Emit(SHADER_OP_MAD, dest, *n, color, dest);
    }
}

void Generator::WriteColor(const Reg& out, const Reg& color) {
    if (m_key.flags & SHADER_VERTEX_HALF_COLOR)
        Emit(SHADER_OP_MUL, out.XYZ(), color, Literal(0.5f));
    else
        Emit(SHADER_OP_MOV, out.XYZ(), color);
    Emit(SHADER_OP_MOV, out.W(), Literal(1));
}

// Light that takes away darkens the first colour too.
void Generator::WriteDualColor(const Reg& first, const Reg& others) {
    constexpr Reg out{SHADER_REGISTER_COLOR, 0};
    const bool isHalf = m_key.flags & SHADER_VERTEX_HALF_COLOR;
    if (m_key.directionalLights + m_key.omniLights == 1) {
        if (isHalf)
            Emit(SHADER_OP_MUL, out, first, Literal(0.5f));
        else
            Emit(SHADER_OP_MOV, out, first);
        return;
    }
    const Temp t(*this);
    Emit(SHADER_OP_MIN, *t, others, Literal(0));
    Emit(SHADER_OP_ADD, isHalf ? *t : out, first, *t);
    if (isHalf) Emit(SHADER_OP_MUL, out, *t, Literal(0.5f));
}

void Generator::WriteFog() {
    if (m_key.haze == SHADER_HAZE_NONE) return;
    const Reg params = Constant(SHADER_CONSTANT_HAZE_PARAMS);
    const bool hasHeight = m_key.haze == SHADER_HAZE_DISTANCE_AND_HEIGHT;
    if (hasHeight) PositionWorld();
    const Temp t(*this), depth(*this);
    Reg z = *depth;
    if (m_positionView)
        z = *m_positionView;
    else if (m_positionWorld)
        Emit(SHADER_OP_DP4, z.Z(), *m_positionWorld, Constant(SHADER_CONSTANT_VIEW, 3) + 2);
    else
        Emit(SHADER_OP_DP4, z.Z(), POSITION, Constant(SHADER_CONSTANT_WORLD_VIEW, 3) + 2);
    if (!hasHeight) return Emit(SHADER_OP_MAD, OUT_FOG, -z.z(), params.z(), params.w());

    const Reg height = Constant(SHADER_CONSTANT_HAZE_HEIGHT);
    Emit(SHADER_OP_MAD, t->X(), -z.z(), params.z(), params.w());
    Emit(SHADER_OP_MAD, t->Y(), -m_positionWorld->z(), height.z(), height.w());
    Emit(SHADER_OP_MOV, t->W(), Literal(1));
    Emit(SHADER_OP_MAD, t->Z(), -z.z(), height.y(), t->w());
    Emit(SHADER_OP_MIN, t->X(), t->x(), t->y());
    Emit(SHADER_OP_MAX, OUT_FOG, t->x(), t->z());
}

Reg Generator::GetNormal(uint32_t space) {
    switch (space) {
        case SHADER_TEXGEN_TANGENT: return NormalTangent();
        case SHADER_TEXGEN_VIEW: return NormalView();
        case SHADER_TEXGEN_WORLD: return NormalWorld();
        default: return m_normal;
    }
}

std::optional<Source> Generator::GetVector(uint32_t vector, uint32_t space) {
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

void Generator::WriteTexCoord(uint32_t index) {
    const uint32_t word = m_key.texGen[index];
    if (word == SHADER_TEXGEN_NONE) return Emit(SHADER_OP_MOV, NextTexCoord().XY(), Literal(0));
    const bool isColor = word & SHADER_TEXGEN_TO_COLOR;
    const uint32_t vector = word & 0xF, space = word & 0xF0;
    const bool hasAll = word & SHADER_TEXGEN_OUT_XYZW;
    bool isWide = word & SHADER_TEXGEN_OUT_XYZ ||
                  (vector == SHADER_TEXGEN_EYE && space == SHADER_TEXGEN_TANGENT) ||
                  vector == SHADER_TEXGEN_HALF_ANGLE || vector == SHADER_TEXGEN_LIGHT;

    const Temp depth(*this), reflected(*this), biased(*this), transformed(*this);
    Source source = Literal(0);
    if (vector < SHADER_TEXGEN_EYE) {
        if (vector >= GR_FVF_TEXCOORD_COUNT(m_key.fvf))
            return Emit(SHADER_OP_MOV, isColor ? ShaderDest(NextColor()) : NextTexCoord().XY(), source);
        source = Reg{SHADER_REGISTER_INPUT, TEXCOORD_INPUT + vector};
    } else if (word == SHADER_TEXGEN_DEPTH) {
        Emit(SHADER_OP_RCP, depth->Y(), m_clipPosition->w());
        Emit(SHADER_OP_MUL, depth->X(), m_clipPosition->z(), depth->y());
        source = *depth;
    } else if (const auto found = GetVector(vector, space)) {
        source = *found;
    } else {
        LogPrintf(LOG_ERROR, "Unhandled vector / space combination %u, %u.", vector, space >> 4);
    }

    if (word & SHADER_TEXGEN_REFLECT) {
        const Reg normal = GetNormal(space);
        Emit(SHADER_OP_DP3, *reflected, -source, normal);
        Emit(SHADER_OP_ADD, *reflected, *reflected, *reflected);
        Emit(SHADER_OP_MAD, reflected->XYZ(), -*reflected, normal, -source);
        source = *reflected;
    }
    if (word & SHADER_TEXGEN_SPHERE_BIAS) {
        Emit(SHADER_OP_MAD, biased->X(), source.Replicate(0), Literal(0.5f), Literal(0.5f));
        Emit(SHADER_OP_MAD, biased->Y(), -source.Replicate(1), Literal(0.5f), Literal(0.5f));
        source = *biased;
        isWide = false;
    }
    const bool is2D = word & SHADER_TEXGEN_MATRIX_2D;
    if (is2D || word & SHADER_TEXGEN_MATRIX_3D) {
        const Reg matrix = Constant(SHADER_CONSTANT_TEX_TRANS + index, 3);
        const Temp point(*this);
        Emit(SHADER_OP_MOV, is2D ? point->XY() : point->XYZ(), source);
        Emit(SHADER_OP_MOV, is2D ? point->ZW() : point->W(), Literal(1));
        Emit(SHADER_OP_DP4, transformed->X(), *point, matrix);
        Emit(SHADER_OP_DP4, transformed->Y(), *point, matrix + 1);
        if (hasAll || (!is2D && isWide)) Emit(SHADER_OP_DP4, transformed->ZW(), *point, matrix + 2);
        source = *transformed;
        isWide = isWide && !is2D;
    }
    if (isColor) {
        if (word & SHADER_TEXGEN_COLOR_SWAP_XW) source = source.Swizzle(3, 1, 2, 0);
        return Emit(SHADER_OP_MAD, NextColor(), source, Literal(0.5f), Literal(0.5f));
    }
    const Reg out = NextTexCoord();
    Emit(SHADER_OP_MOV, hasAll ? ShaderDest(out) : isWide ? out.XYZ() : out.XY(), source);
}

}  // namespace

std::optional<ShaderCode> ShaderGenerateVertex(const ShaderVertexKey& key, uint32_t boneCount) {
    ASSERT(key.texGenCount <= SHADER_TEXTURES_MAX);
    return Generator(key, boneCount).Run();
}
