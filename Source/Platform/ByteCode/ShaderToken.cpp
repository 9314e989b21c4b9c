#include "Platform/ByteCode/ShaderToken.h"

namespace {

// If an instruction has several rows, the first one that fits the version counts.
constexpr ShaderOpInfo OPS[] = {
    {SHADER_OP_NOP, "nop", 0, false, 0x100},
    {SHADER_OP_MOV, "mov", 2, true, 0x100},
    {SHADER_OP_ADD, "add", 3, true, 0x100},
    {SHADER_OP_SUB, "sub", 3, true, 0x100},
    {SHADER_OP_MAD, "mad", 4, true, 0x100},
    {SHADER_OP_MUL, "mul", 3, true, 0x100},
    {SHADER_OP_RCP, "rcp", 2, true, 0x100},
    {SHADER_OP_RSQ, "rsq", 2, true, 0x100},
    {SHADER_OP_DP3, "dp3", 3, true, 0x100},
    {SHADER_OP_DP4, "dp4", 3, true, 0x100},
    {SHADER_OP_MIN, "min", 3, true, 0x100},
    {SHADER_OP_MAX, "max", 3, true, 0x100},
    {SHADER_OP_SLT, "slt", 3, true, 0x100},
    {SHADER_OP_SGE, "sge", 3, true, 0x100},
    {SHADER_OP_EXP, "exp", 2, true, 0x100},
    {SHADER_OP_LOG, "log", 2, true, 0x100},
    {SHADER_OP_LRP, "lrp", 4, true, 0x100},
    {SHADER_OP_FRC, "frc", 2, true, 0x100},
    {SHADER_OP_M4X4, "m4x4", 3, true, 0x100},
    {SHADER_OP_M4X3, "m4x3", 3, true, 0x100},
    {SHADER_OP_M3X4, "m3x4", 3, true, 0x100},
    {SHADER_OP_M3X3, "m3x3", 3, true, 0x100},
    {SHADER_OP_M3X2, "m3x2", 3, true, 0x100},
    {SHADER_OP_DCL, "dcl", 2, false, 0x100},
    {SHADER_OP_POW, "pow", 3, true, 0x200},
    {SHADER_OP_CRS, "crs", 3, true, 0x200},
    {SHADER_OP_SGN, "sgn", 4, true, 0x200},
    {SHADER_OP_ABS, "abs", 2, true, 0x200},
    {SHADER_OP_NRM, "nrm", 2, true, 0x200},
    {SHADER_OP_SINCOS, "sincos", 2, true, 0x300},
    {SHADER_OP_SINCOS, "sincos", 4, true, 0x200},
    {SHADER_OP_REP, "rep", 1, false, 0x200},
    {SHADER_OP_ENDREP, "endrep", 0, false, 0x200},
    {SHADER_OP_IF, "if", 1, false, 0x200},
    {SHADER_OP_IFC, "ifc", 2, false, 0x200},
    {SHADER_OP_ELSE, "else", 0, false, 0x200},
    {SHADER_OP_ENDIF, "endif", 0, false, 0x200},
    {SHADER_OP_MOVA, "mova", 2, true, 0x200},
    {SHADER_OP_DEFB, "defb", 2, false, 0x200},
    {SHADER_OP_DEFI, "defi", 5, false, 0x200},
    {SHADER_OP_TEXCOORD, "texcrd", 2, true, 0x104, true},
    {SHADER_OP_TEXCOORD, "texcoord", 1, true, 0x100, true},
    {SHADER_OP_TEXKILL, "texkill", 1, true, 0x100, true},
    {SHADER_OP_TEX, "texld", 3, true, 0x200, true},
    {SHADER_OP_TEX, "texld", 2, true, 0x104, true},
    {SHADER_OP_TEX, "tex", 1, true, 0x100, true},
    {SHADER_OP_TEXBEM, "texbem", 2, true, 0x100, true},
    {SHADER_OP_EXPP, "expp", 2, true, 0x100},
    {SHADER_OP_LOGP, "logp", 2, true, 0x100},
    {SHADER_OP_CND, "cnd", 4, true, 0x100, true},
    {SHADER_OP_DEF, "def", 5, false, 0x100},
    {SHADER_OP_CMP, "cmp", 4, true, 0x102, true},
    {SHADER_OP_DP2ADD, "dp2add", 4, true, 0x200, true},
    {SHADER_OP_DSX, "dsx", 2, true, 0x200, true},
    {SHADER_OP_DSY, "dsy", 2, true, 0x200, true},
    {SHADER_OP_TEXLDL, "texldl", 3, true, 0x300},
    {SHADER_OP_PHASE, "phase", 0, false, 0x104, true},
};

template <class Matches>
const ShaderOpInfo* Find(uint32_t version, Matches matches) {
    for (const ShaderOpInfo& info : OPS)
        if (matches(info) && (version & 0xFFFF) >= info.minVersion &&
            (!info.isPixel || version >= SHADER_PIXEL_VERSION))
            return &info;
    return nullptr;
}

}  // namespace

const ShaderOpInfo* ShaderFindOp(uint32_t version, uint32_t op) {
    return Find(version, [op](const ShaderOpInfo& info) { return info.op == op; });
}

const ShaderOpInfo* ShaderFindOp(uint32_t version, std::string_view name) {
    return Find(version, [name](const ShaderOpInfo& info) { return info.name == name; });
}
