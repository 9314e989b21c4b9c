#include "Engine/Gr/Shader/GlslTranslator.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "Engine/Gr/Shader/GlslText.h"

static constexpr uint32_t LOOPS_MAX = 0x10000;  // how often code inside loops may run

std::optional<uint32_t> GlslFindCoord(uint32_t usage, uint32_t index) {
    switch (usage) {
        case SHADER_USAGE_TEXCOORD: return index < GLSL_COORDS_MAX ? std::optional(index) : std::nullopt;
        case SHADER_USAGE_NORMAL: return 7;
        case SHADER_USAGE_TANGENT: return 6;
        case SHADER_USAGE_BINORMAL: return 5;
        default: return {};
    }
}

static std::string GetSwizzle(uint32_t swizzle) {
    std::string text;
    for (int i = 0; i < 4; ++i) text += "xyzw"[swizzle >> (2 * i) & 3];
    return text;
}
static std::string GetMask(uint32_t mask) {
    std::string text;
    for (int i = 0; i < 4; ++i)
        if (mask >> i & 1) text += "xyzw"[i];
    return text;
}

Result<void> CGlslTranslator::TranslateBody() {
    while (const auto instruction = m_reader.Next()) {
        if (instruction->info->op == SHADER_OP_DCL)
            Declare(instruction->parameters[0], ShaderReadParameter(instruction->parameters[1]));
        else if (!TranslateDefinition(*instruction) && !TranslateFlow(*instruction) &&
                 !TranslateOwn(*instruction))
            Write(instruction->parameters[0], GetExpression(*instruction));
        if (!m_error.empty()) return Failure{m_error};
    }
    if (!m_reader.GetError().empty()) return Failure{m_reader.GetError()};
    if (!m_blocks.IsEmpty()) return ::Fail("a block has no end");
    return {};
}

std::string CGlslTranslator::GetConstant(const ShaderParameter& p) {
    const auto isDefined = [this](uint32_t index) { return index < m_defined.size() && m_defined[index]; };
    if (isDefined(p.index)) {
        std::string text = StrPrintf("c%u", p.index);
        if (!p.isRelative) return text;
        // The numbers from there on are a table.
        uint32_t count = 1;
        for (; isDefined(p.index + count); ++count) text += StrPrintf(", c%u", p.index + count);
        return StrPrintf("vec4[%u](%s)[clamp(int(a0.%c), 0, %u)]", count, text, "xyzw"[p.addressComponent],
                         count - 1);
    }
    const auto isIn = [&](const ShaderConstantUse& use) {
        return p.index - use.firstRegister < use.registerCount;
    };
    if (std::ranges::none_of(m_named, isIn))
        Fail(StrPrintf("the constant register %u has neither a name nor a value", p.index));
    uint32_t instanceSize = 0;
    std::optional<uint32_t> place;
    for (const ShaderConstantUse& use : m_instanceConstants) {
        if (isIn(use)) place = instanceSize + p.index - use.firstRegister;
        instanceSize += use.registerCount;
    }
    const std::string address =
        p.isRelative ? StrPrintf("int(a0.%c) + ", "xyzw"[p.addressComponent]) : std::string();
    if (place) return StrPrintf("gr_instance[gl_InstanceID * %u + %s%u]", instanceSize, address, *place);
    m_constantCount = std::max(m_constantCount, p.isRelative ? SHADER_CONSTANTS_END : p.index + 1);
    return StrPrintf("%s[%s%u]", m_constants, address, p.index);
}

std::string CGlslTranslator::GetSource(uint32_t token, uint32_t offset) {
    ShaderParameter p = ShaderReadParameter(token);
    p.index += offset;
    if (p.type == SHADER_REGISTER_TEMP && p.index < 32) m_temps |= 1u << p.index;
    std::string text = p.type == SHADER_REGISTER_CONSTANT ? GetConstant(p) : GetRegister(p);
    if (p.swizzle != SHADER_SWIZZLE_NONE) text += "." + GetSwizzle(p.swizzle);
    constexpr const char* modifiers[] = {
        "%s",         "-%s",        "(%s - 0.5)",  "-(%s - 0.5)", "(2.0 * %s - 1.0)", "-(2.0 * %s - 1.0)",
        "(1.0 - %s)", "(2.0 * %s)", "(-2.0 * %s)", "(%s / %s.z)", "(%s / %s.w)",      "abs(%s)",
        "-abs(%s)",   "%s"};
    if (p.modifier >= std::size(modifiers)) {
        Fail(StrPrintf("there is no source modifier %u", p.modifier));
        return text;
    }
    std::string result = modifiers[p.modifier];
    for (size_t at; (at = result.find("%s")) != result.npos;) result.replace(at, 2, text);
    return result;
}

void CGlslTranslator::Write(uint32_t destToken, const std::string& value) {
    const ShaderParameter p = ShaderReadParameter(destToken);
    if (p.type == SHADER_REGISTER_TEMP && p.index < 32) m_temps |= 1u << p.index;
    std::string text = value;
    if (p.shift) text = StrPrintf("(%s) * %s", text, GlslNumber(std::exp2f(static_cast<float>(p.shift))));
    if (p.isSaturated) text = StrPrintf("clamp(%s, 0.0, 1.0)", text);
    const std::string mask = GetMask(p.mask);
    if (mask.empty()) return;
    m_body += StrPrintf("%s.%s = (%s).%s;\n", GetRegister(p), mask, text, mask);
}

// The products of a vector with as many registers as the matrix has rows.
std::string CGlslTranslator::MakeRows(std::span<const uint32_t> sources, uint32_t rows,
                                      const char* components) {
    const std::string vector = GetSource(sources[0]);
    std::string text = "vec4(";
    for (uint32_t i = 0; i < 4; ++i) {
        if (i) text += ", ";
        text += i < rows
                    ? StrPrintf("dot(%s.%s, %s.%s)", vector, components, GetSource(sources[1], i), components)
                    : "0.0";
    }
    return text + ")";
}

std::string CGlslTranslator::GetExpression(const ShaderInstruction& instruction) {
    const auto sources = instruction.parameters.subspan(1);
    std::string s[4];
    for (size_t i = 0; i < std::min<size_t>(sources.size(), 4); ++i) s[i] = GetSource(sources[i]);
    switch (instruction.info->op) {
        case SHADER_OP_MOV: return s[0];
        case SHADER_OP_MOVA: return StrPrintf("floor(%s + 0.5)", s[0]);
        case SHADER_OP_ADD: return StrPrintf("%s + %s", s[0], s[1]);
        case SHADER_OP_SUB: return StrPrintf("%s - %s", s[0], s[1]);
        case SHADER_OP_MAD: return StrPrintf("%s * %s + %s", s[0], s[1], s[2]);
        case SHADER_OP_MUL: return StrPrintf("%s * %s", s[0], s[1]);
        // Nothing here is infinite, since 0 times that wouldn't be a number.
        case SHADER_OP_RCP: return StrPrintf("vec4(%s.x == 0.0 ? 3.4e38 : 1.0 / %s.x)", s[0], s[0]);
        case SHADER_OP_RSQ: return StrPrintf("vec4(inversesqrt(max(abs(%s.x), 1e-37)))", s[0]);
        case SHADER_OP_DP3: return StrPrintf("vec4(dot(%s.xyz, %s.xyz))", s[0], s[1]);
        case SHADER_OP_DP4: return StrPrintf("vec4(dot(%s, %s))", s[0], s[1]);
        case SHADER_OP_MIN: return StrPrintf("min(%s, %s)", s[0], s[1]);
        case SHADER_OP_MAX: return StrPrintf("max(%s, %s)", s[0], s[1]);
        case SHADER_OP_SLT: return StrPrintf("vec4(lessThan(%s, %s))", s[0], s[1]);
        case SHADER_OP_SGE: return StrPrintf("vec4(greaterThanEqual(%s, %s))", s[0], s[1]);
        case SHADER_OP_EXP:
        case SHADER_OP_EXPP: return StrPrintf("vec4(exp2(%s.x))", s[0]);
        case SHADER_OP_LOG:
        case SHADER_OP_LOGP: return StrPrintf("vec4(log2(max(abs(%s.x), 1e-37)))", s[0]);
        case SHADER_OP_LRP: return StrPrintf("mix(%s, %s, %s)", s[2], s[1], s[0]);
        case SHADER_OP_FRC: return StrPrintf("fract(%s)", s[0]);
        case SHADER_OP_M4X4: return MakeRows(sources, 4, "xyzw");
        case SHADER_OP_M4X3: return MakeRows(sources, 3, "xyzw");
        case SHADER_OP_M3X4: return MakeRows(sources, 4, "xyz");
        case SHADER_OP_M3X3: return MakeRows(sources, 3, "xyz");
        case SHADER_OP_M3X2: return MakeRows(sources, 2, "xyz");
        case SHADER_OP_POW: return StrPrintf("vec4(pow(abs(%s.x), %s.x))", s[0], s[1]);
        case SHADER_OP_CRS: return StrPrintf("vec4(cross(%s.xyz, %s.xyz), 0.0)", s[0], s[1]);
        case SHADER_OP_SGN: return StrPrintf("sign(%s)", s[0]);
        case SHADER_OP_ABS: return StrPrintf("abs(%s)", s[0]);
        case SHADER_OP_NRM:
            return StrPrintf("%s * inversesqrt(max(dot(%s.xyz, %s.xyz), 1e-37))", s[0], s[0], s[0]);
        case SHADER_OP_SINCOS: return StrPrintf("vec4(cos(%s.x), sin(%s.x), 0.0, 0.0)", s[0], s[0]);
        default: break;
    }
    Fail(StrPrintf("%s can't be translated", instruction.info->name));
    return "vec4(0.0)";
}

bool CGlslTranslator::TranslateDefinition(const ShaderInstruction& instruction) {
    const EShaderOp op = instruction.info->op;
    if (op == SHADER_OP_NOP || op == SHADER_OP_PHASE) return true;
    if (!ShaderIsDefinition(op)) return false;
    const uint32_t index = ShaderReadParameter(instruction.parameters[0]).index;
    const auto values = instruction.parameters.subspan(1);
    if (op == SHADER_OP_DEF) {
        if (index >= m_defined.size()) {
            Fail(StrPrintf("there is no constant register %u", index));
            return true;
        }
        const auto value = [&](size_t i) { return GlslNumber(std::bit_cast<float>(values[i])); };
        m_defined.set(index);
        m_definitions += StrPrintf("const vec4 c%u = vec4(%s, %s, %s, %s);\n", index, value(0), value(1),
                                   value(2), value(3));
    } else if (index >= m_loopCounts.size()) {
        Fail(StrPrintf("there is no register %u for %s", index, instruction.info->name));
    } else if (op == SHADER_OP_DEFI) {
        m_loopCounts[index] = values[0];
    } else if (values[0]) {
        m_bools |= 1u << index;
    }
    return true;
}

bool CGlslTranslator::TranslateFlow(const ShaderInstruction& instruction) {
    constexpr const char* comparisons[] = {"", ">", "==", ">=", "<", "!=", "<="};
    const auto open = [this](uint32_t count) {
        m_blocks.Add(m_blocks.IsEmpty() ? count : m_blocks.Top() * count);
        if (m_blocks.Top() > LOOPS_MAX) Fail("a loop runs too long");
    };
    switch (instruction.info->op) {
        // Integers and truths that the program doesn't define are 0.
        case SHADER_OP_REP: {
            const uint32_t index = ShaderReadParameter(instruction.parameters[0]).index;
            const uint32_t count = index < m_loopCounts.size() ? std::min(m_loopCounts[index], 255u) : 0;
            m_body += StrPrintf("for (int n = 0; n < %u; ++n) {\n", count);
            open(count);
            return true;
        }
        case SHADER_OP_IF: {
            const ShaderParameter p = ShaderReadParameter(instruction.parameters[0]);
            const bool isSet = p.index < 32 && m_bools >> p.index & 1;
            m_body += isSet != (p.modifier == SHADER_MODIFIER_NOT) ? "if (true) {\n" : "if (false) {\n";
            open(1);
            return true;
        }
        case SHADER_OP_IFC:
            if (!instruction.control || instruction.control >= std::size(comparisons)) {
                Fail(StrPrintf("there is no comparison %u", instruction.control));
                return true;
            }
            m_body += StrPrintf("if (%s.x %s %s.x) {\n", GetSource(instruction.parameters[0]),
                                comparisons[instruction.control], GetSource(instruction.parameters[1]));
            open(1);
            return true;
        case SHADER_OP_ELSE: m_body += "} else {\n"; return true;
        case SHADER_OP_ENDREP:
        case SHADER_OP_ENDIF:
            if (m_blocks.IsEmpty())
                Fail("a block ends that hasn't begun");
            else
                m_blocks.Pop();
            m_body += "}\n";
            return true;
        default: return false;
    }
}
