#include "Engine/Gr/Shader/ShaderVertex.h"

#include <algorithm>

#include "Base/Rtl/Log.h"
#include "Engine/Gr/Geom/GrFvf.h"
#include "Engine/Gr/Shader/ShaderVectors.h"

namespace {

constexpr ShaderReg OUT_POSITION{SHADER_REGISTER_RASTER, 0}, OUT_FOG{SHADER_REGISTER_RASTER, 1};

class Generator final : CShaderVectors {
public:
    Generator(const ShaderVertexKey& key, uint32_t boneCount)
        : CShaderVectors(key.fvf, boneCount), m_key(key) {}

    std::optional<ShaderCode> Run() {
        Begin();
        WritePosition();
        WriteColors();
        for (uint32_t i = 0; i < m_key.texGenCount; ++i) WriteTexCoord(i);
        WriteFog();
        return Finish();
    }

private:
    void WritePosition();
    void WriteColors();
    void Light(const Reg& first, const Reg& others);
    void AddDirectional(uint32_t i, const Reg& dest);
    void AddOmni(const Reg& dest);
    void WriteDualColor(const Reg& first, const Reg& others);
    void WriteColor(const Reg& out, const Reg& color);
    void WriteFog();
    void WriteTexCoord(uint32_t index);

    Reg NextColor() { return {SHADER_REGISTER_COLOR, m_nextColor++}; }
    Reg NextTexCoord() { return {SHADER_REGISTER_OUTPUT, m_nextTexCoord++}; }

    const ShaderVertexKey& m_key;
    uint32_t m_nextColor = 0, m_nextTexCoord = 0;
    Value m_clipPosition, m_viewDotNormal;
};

void Generator::WritePosition() {
    const std::span texGen(m_key.texGen.data(), m_key.texGenCount);
    const bool isKept = std::ranges::find(texGen, SHADER_TEXGEN_DEPTH) != texGen.end();
    const Reg target = isKept ? TakeTemp() : OUT_POSITION;
    if (IsSkinned())
        Emit(SHADER_OP_M4X4, target, PositionWorld(), Constant(SHADER_CONSTANT_VIEW_PROJ, 4));
    else
        Emit(SHADER_OP_M4X4, target, POSITION, Constant(SHADER_CONSTANT_WORLD_VIEW_PROJ, 4));
    if (!isKept) return;
    Emit(SHADER_OP_MOV, OUT_POSITION, target);
    m_clipPosition = target;
}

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
    const Reg z = DepthView(*depth);
    if (!hasHeight) return Emit(SHADER_OP_MAD, OUT_FOG, -z.z(), params.z(), params.w());

    const Reg height = Constant(SHADER_CONSTANT_HAZE_HEIGHT);
    Emit(SHADER_OP_MAD, t->X(), -z.z(), params.z(), params.w());
    Emit(SHADER_OP_MAD, t->Y(), -PositionWorld().z(), height.z(), height.w());
    Emit(SHADER_OP_MOV, t->W(), Literal(1));
    Emit(SHADER_OP_MAD, t->Z(), -z.z(), height.y(), t->w());
    Emit(SHADER_OP_MIN, t->X(), t->x(), t->y());
    Emit(SHADER_OP_MAX, OUT_FOG, t->x(), t->z());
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
    } else if (const auto found = FindVector(vector, space)) {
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
