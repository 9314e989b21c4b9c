#include "Engine/Gr/Shader/Glsl.h"

#include <algorithm>
#include <array>
#include <bit>
#include <bitset>
#include <cmath>
#include <optional>

#include "Base/Rtl/Format.h"
#include "Engine/Gr/Geom/GrFvf.h"
#include "Engine/Gr/Shader/GlslText.h"
#include "Engine/Gr/Shader/ShaderReader.h"

namespace {

constexpr uint32_t COORDS_MAX = 8;
constexpr uint32_t LOOPS_MAX = 0x10000;  // how often code inside loops may run

// The coordinate set that carries what programs of version 3.0 call by other names.
std::optional<uint32_t> FindCoord(uint32_t usage, uint32_t index) {
    switch (usage) {
        case SHADER_USAGE_TEXCOORD: return index < COORDS_MAX ? std::optional(index) : std::nullopt;
        case SHADER_USAGE_NORMAL: return 7;
        case SHADER_USAGE_TANGENT: return 6;
        case SHADER_USAGE_BINORMAL: return 5;
        default: return {};
    }
}

std::string GetSwizzle(uint32_t swizzle) {
    std::string text;
    for (int i = 0; i < 4; ++i) text += "xyzw"[swizzle >> (2 * i) & 3];
    return text;
}
std::string GetMask(uint32_t mask) {
    std::string text;
    for (int i = 0; i < 4; ++i)
        if (mask >> i & 1) text += "xyzw"[i];
    return text;
}

// Instructions become statements, one for one, and compilers make something good of them. Every operand is a
// whole vec4, of which the written register's mask takes its part.
class Translator {
public:
    explicit Translator(std::span<const uint32_t> tokens) : m_reader(tokens) {}

protected:
    Result<void> TranslateBody();
    virtual std::string GetRegister(const ShaderParameter& p) = 0;
    virtual void Declare(uint32_t usage, const ShaderParameter& p) = 0;
    // What only one kind of program has. False for everything else.
    virtual bool TranslateOwn(const ShaderInstruction& instruction) = 0;
    ~Translator() = default;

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

    uint32_t m_temps = 0;
    uint32_t m_constantCount = 0;
    std::bitset<256> m_defined;               // constants that the program brings
    std::array<uint32_t, 16> m_loopCounts{};  // by integer register
    uint32_t m_bools = 0;                     // by register
    TArray<uint32_t> m_blocks;                // those that are open, with how often each runs
    std::string m_error;
};

Result<void> Translator::TranslateBody() {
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

std::string Translator::GetConstant(const ShaderParameter& p) {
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
    if (p.index >= SHADER_CONSTANTS_END) Fail(StrPrintf("there is no constant register %u", p.index));
    uint32_t instanceSize = 0;
    std::optional<uint32_t> place;
    for (const ShaderConstantUse& use : m_instanceConstants) {
        if (p.index - use.firstRegister < use.registerCount)
            place = instanceSize + p.index - use.firstRegister;
        instanceSize += use.registerCount;
    }
    const std::string address =
        p.isRelative ? StrPrintf("int(a0.%c) + ", "xyzw"[p.addressComponent]) : std::string();
    if (place) return StrPrintf("gr_instance[gl_InstanceID * %u + %s%u]", instanceSize, address, *place);
    m_constantCount = p.isRelative ? SHADER_CONSTANTS_END : std::max(m_constantCount, p.index + 1);
    return StrPrintf("%s[%s%u]", m_constants, address, p.index);
}

std::string Translator::GetSource(uint32_t token, uint32_t offset) {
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

void Translator::Write(uint32_t destToken, const std::string& value) {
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
std::string Translator::MakeRows(std::span<const uint32_t> sources, uint32_t rows, const char* components) {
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

std::string Translator::GetExpression(const ShaderInstruction& instruction) {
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

bool Translator::TranslateDefinition(const ShaderInstruction& instruction) {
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

bool Translator::TranslateFlow(const ShaderInstruction& instruction) {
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

// Vertex programs

class VertexTranslator final : private Translator {
public:
    VertexTranslator(std::span<const uint32_t> tokens, uint32_t fvf,
                     std::span<const ShaderConstantUse> instanceConstants)
        : Translator(tokens), m_fvf(fvf) {
        m_constants = "gr_vertex";
        m_instanceConstants = instanceConstants;
    }

    Result<std::string> Run() {
        if (m_reader.IsPixel()) return ::Fail("it is a pixel program");
        if (const Result<void> result = TranslateBody(); !result) return result.GetFailure();
        const std::string instances =
            m_instanceConstants.empty()
                ? std::string()
                : StrPrintf("uniform vec4 gr_instance[%u];\n", GLSL_INSTANCE_REGISTERS);
        return "#version 300 es\n" + m_inputs + instances + DeclareConstants(m_constants) +
               "invariant gl_Position;\nout vec4 gr_color0, gr_color1;\n"
               "out vec4 gr_texcoord[8];\nout float gr_fog;\n"
               "void main() {\nvec4 position, fog = vec4(1.0), a0 = vec4(0.0), pointSize;\n"
               "vec4 color[2] = vec4[2](vec4(1.0), vec4(0.0));\nvec4 texcoord[8];\n"
               "for (int i = 0; i < 8; ++i) texcoord[i] = vec4(0.0, 0.0, 0.0, 1.0);\n" +
               m_definitions + DeclareTemps() + m_body +
               "gl_Position = vec4(position.x, -position.y, 2.0 * position.z - position.w, position.w);\n" +
               (m_reader.GetModel() < 0x300
                    ? "gr_color0 = clamp(color[0], 0.0, 1.0);\ngr_color1 = clamp(color[1], 0.0, 1.0);\n"
                    : "gr_color0 = color[0];\ngr_color1 = color[1];\n") +
               "gr_texcoord = texcoord;\ngr_fog = fog.x;\n" +
               (m_hasPointSize ? "gl_PointSize = pointSize.x;\n}\n" : "}\n");
    }

private:
    std::string GetRegister(const ShaderParameter& p) override {
        switch (p.type) {
            case SHADER_REGISTER_TEMP: return StrPrintf("r%u", p.index);
            case SHADER_REGISTER_INPUT:
                // The same that vertices give without the array for it.
                if (p.index >= 32 || !(m_declared >> p.index & 1)) return "vec4(0.0, 0.0, 0.0, 1.0)";
                return StrPrintf("v%u", p.index);
            case SHADER_REGISTER_TEXTURE: return "a0";
            case SHADER_REGISTER_RASTER:
                if (p.index < 2) return p.index ? "fog" : "position";
                if (p.index > 2) break;
                m_hasPointSize = true;
                return "pointSize";
            case SHADER_REGISTER_COLOR:
                if (p.index < 2) return StrPrintf("color[%u]", p.index);
                break;
            case SHADER_REGISTER_OUTPUT:
                if (m_reader.GetModel() < 0x300 && p.index < COORDS_MAX)
                    return StrPrintf("texcoord[%u]", p.index);
                if (p.index < std::size(m_outputs) && !m_outputs[p.index].empty()) return m_outputs[p.index];
                break;
            default: break;
        }
        Fail(StrPrintf("there is no register %u of kind %u", p.index, p.type));
        return "r0";
    }

    void Declare(uint32_t declaration, const ShaderParameter& p) override {
        const uint32_t usage = declaration & 0x1F, index = declaration >> 16 & 0xF;
        if (p.type == SHADER_REGISTER_OUTPUT && p.index < std::size(m_outputs)) {
            std::string& output = m_outputs[p.index];
            if (usage == SHADER_USAGE_POSITION)
                output = "position";
            else if (usage == SHADER_USAGE_FOG)
                output = "fog";
            else if (usage == SHADER_USAGE_COLOR && index < 2)
                output = StrPrintf("color[%u]", index);
            else if (const auto coord = FindCoord(usage, index))
                output = StrPrintf("texcoord[%u]", *coord);
            else
                Fail(StrPrintf("there is no output %u of usage %u", index, usage));
            return;
        }
        // Vertices have one of each, and eight coordinate sets.
        if (index >= (usage == SHADER_USAGE_TEXCOORD ? COORDS_MAX : 1)) return;
        uint32_t location = 0;
        switch (usage) {
            case SHADER_USAGE_POSITION: location = 0; break;
            case SHADER_USAGE_BLEND_INDICES: location = 1; break;
            case SHADER_USAGE_NORMAL: location = 2; break;
            case SHADER_USAGE_TANGENT: location = 3; break;
            case SHADER_USAGE_BINORMAL: location = 4; break;
            case SHADER_USAGE_COLOR: location = 5; break;
            case SHADER_USAGE_TEXCOORD: location = 7 + index; break;
            default: return Fail(StrPrintf("vertices have no input of usage %u", usage));
        }
        // Bytes come as they stand in memory, with the first component third.
        const bool isFrame = location >= 2 && location <= 4 && m_fvf & GR_FVF_TANGENT_FRAME;
        const bool isBytes = location == 1 || location == 5 || isFrame;
        m_inputs += StrPrintf("layout(location = %u) in vec4 in%u;\n", location, location);
        m_definitions += StrPrintf("vec4 v%u = in%u%s;\n", p.index, location, isBytes ? ".zyxw" : "");
        if (p.index < 32) m_declared |= 1u << p.index;
    }

    bool TranslateOwn(const ShaderInstruction& instruction) override {
        // An address written by mov is rounded down.
        const ShaderParameter dest = ShaderReadParameter(instruction.parameters[0]);
        if (instruction.info->op != SHADER_OP_MOV || dest.type != SHADER_REGISTER_TEXTURE) return false;
        m_body += StrPrintf("a0 = floor(%s);\n", GetSource(instruction.parameters[1]));
        return true;
    }

    const uint32_t m_fvf;
    uint32_t m_declared = 0;  // input registers
    bool m_hasPointSize = false;
    std::string m_inputs;
    std::string m_outputs[16];  // by register, from version 3.0 on
};

// Pixel programs

class PixelTranslator final : private Translator {
public:
    PixelTranslator(std::span<const uint32_t> tokens, const GlslPixelOptions& options)
        : Translator(tokens), m_options(options) {
        m_constants = "gr_pixel";
    }

    Result<std::string> Run() {
        if (!m_reader.IsPixel()) return ::Fail("it is a vertex program");
        if (const Result<void> result = TranslateBody(); !result) return result.GetFailure();
        const bool isOld = m_reader.GetModel() < 0x200;
        std::string texts;
        for (uint32_t i = 0; i < COORDS_MAX; ++i)
            if (m_coords >> i & 1) texts += GlslReadCoord(i, m_options);
        return GlslPixelBegin(m_textures, m_cubes, m_volumes) + DeclareConstants(m_constants) +
               "void main() {\nvec4 result = vec4(0.0), depth;\nbool isKilled = false;\n" + texts +
               m_definitions + DeclareTemps() + m_body + (m_hasKill ? "if (isKilled) discard;\n" : "") +
               (m_hasDepth ? "gl_FragDepth = depth.x;\n" : "") +
               (isOld ? "vec4 color = clamp(r0, 0.0, 1.0);\n" : "vec4 color = result;\n") +
               GlslPixelEnd(m_options);
    }

private:
    uint32_t Model() const { return m_reader.GetModel(); }

    std::string GetRegister(const ShaderParameter& p) override {
        switch (p.type) {
            case SHADER_REGISTER_TEMP: return StrPrintf("r%u", p.index);
            case SHADER_REGISTER_INPUT:
                if (p.index < std::size(m_inputs) && !m_inputs[p.index].empty()) return m_inputs[p.index];
                if (p.index < 2) return StrPrintf("gr_color%u", p.index);
                break;
            case SHADER_REGISTER_TEXTURE:
                if (p.index >= COORDS_MAX) break;
                m_coords |= 1u << p.index;
                return StrPrintf("t%u", p.index);
            case SHADER_REGISTER_PIXEL: return "result";
            case SHADER_REGISTER_DEPTH: m_hasDepth = true; return "depth";
            case SHADER_REGISTER_MISC: return p.index ? "vec4(gl_FrontFacing ? 1.0 : -1.0)" : "gl_FragCoord";
            default: break;
        }
        Fail(StrPrintf("there is no register %u of kind %u", p.index, p.type));
        return "r0";
    }

    void Declare(uint32_t declaration, const ShaderParameter& p) override {
        const uint32_t usage = declaration & 0x1F, index = declaration >> 16 & 0xF;
        if (p.type == SHADER_REGISTER_SAMPLER) {
            const uint32_t kind = declaration >> 27 & 0xF;
            if (p.index >= SHADER_TEXTURES_MAX || !kind || kind > SHADER_SAMPLER_VOLUME)
                return Fail(StrPrintf("there is no sampler %u of kind %u", p.index, kind));
            if (kind == SHADER_SAMPLER_CUBE) m_cubes |= 1u << p.index;
            if (kind == SHADER_SAMPLER_VOLUME) m_volumes |= 1u << p.index;
        } else if (p.type == SHADER_REGISTER_INPUT && Model() >= 0x300 && p.index < std::size(m_inputs)) {
            if (usage == SHADER_USAGE_COLOR && index < 2) {
                m_inputs[p.index] = StrPrintf("gr_color%u", index);
            } else if (const auto coord = FindCoord(usage, index)) {
                m_coords |= 1u << *coord;
                m_inputs[p.index] = StrPrintf("t%u", *coord);
            } else {
                Fail(StrPrintf("there is no input %u of usage %u", index, usage));
            }
        }
    }

    // Reads texture `unit` there, in the components that it takes.
    std::string Sample(uint32_t unit, const std::string& place, bool isProjected, std::string bias = {}) {
        if (unit >= SHADER_TEXTURES_MAX) {
            Fail(StrPrintf("there is no texture %u", unit));
            return "vec4(0.0)";
        }
        m_textures |= 1u << unit;
        if (Model() <= 0x104) m_cubes |= m_options.cubeMask & 1u << unit;
        const bool isWide = (m_cubes | m_volumes) >> unit & 1;
        if (m_options.textureBias[unit] != 0)
            bias = GlslNumber(m_options.textureBias[unit]) + (bias.empty() ? "" : " + " + bias);
        const std::string divisor = isProjected ? StrPrintf(" / %s.w", place) : std::string();
        return StrPrintf("texture(gr_texture%u, %s.%s%s%s)", unit, place, isWide ? "xyz" : "xy", divisor,
                         bias.empty() ? bias : ", " + bias);
    }

    bool TranslateOwn(const ShaderInstruction& instruction) override {
        const auto parameters = instruction.parameters;
        if (parameters.empty()) return false;
        const ShaderParameter dest = ShaderReadParameter(parameters[0]);
        const auto source = [&](size_t i) { return GetSource(parameters[i + 1]); };
        switch (instruction.info->op) {
            case SHADER_OP_TEX:
                if (Model() >= 0x200) {
                    const std::string place = source(0);
                    const uint32_t unit = ShaderReadParameter(parameters[2]).index;
                    Write(parameters[0], Sample(unit, place, instruction.control == 1,
                                                instruction.control == 2 ? place + ".w" : std::string()));
                } else if (Model() == 0x104) {
                    Write(parameters[0], Sample(dest.index, source(0), false));
                } else {
                    const bool isProjected = dest.index < 32 && m_options.projectedMask >> dest.index & 1;
                    Write(parameters[0], Sample(dest.index, GetRegister(dest), isProjected));
                }
                return true;
            case SHADER_OP_TEXBEM: {
                const std::string shift = source(0);
                const uint32_t unit = std::min(dest.index, SHADER_TEXTURES_MAX - 1);
                m_body +=
                    StrPrintf("%s.xy += vec2(dot(%s.xy, gr_bump[%u].xz), dot(%s.xy, gr_bump[%u].yw));\n",
                              GetRegister(dest), shift, unit, shift, unit);
                Write(parameters[0], Sample(dest.index, GetRegister(dest), false));
                return true;
            }
            case SHADER_OP_TEXLDL: {
                const uint32_t unit = ShaderReadParameter(parameters[2]).index;
                if (unit >= SHADER_TEXTURES_MAX) {
                    Fail(StrPrintf("there is no texture %u", unit));
                    return true;
                }
                m_textures |= 1u << unit;
                const std::string place = source(0);
                Write(parameters[0], StrPrintf("textureLod(gr_texture%u, %s.%s, %s.w)", unit, place,
                                               (m_cubes | m_volumes) >> unit & 1 ? "xyz" : "xy", place));
                return true;
            }
            case SHADER_OP_TEXCOORD:
                Write(parameters[0],
                      Model() == 0x104 ? source(0)
                                       : StrPrintf("vec4(clamp(%s.xyz, 0.0, 1.0), 1.0)", GetRegister(dest)));
                return true;
            case SHADER_OP_TEXKILL:
                // Neighbours may still need this pixel's coordinates, so it lives on to the end.
                m_hasKill = true;
                m_body +=
                    StrPrintf("if (any(lessThan(%s.xyz, vec3(0.0)))) isKilled = true;\n", GetRegister(dest));
                return true;
            case SHADER_OP_CND:
                Write(parameters[0], StrPrintf("mix(%s, %s, greaterThan(%s%s, vec4(0.5)))", source(2),
                                               source(1), source(0), Model() < 0x104 ? ".wwww" : ""));
                return true;
            case SHADER_OP_CMP:
                Write(parameters[0],
                      StrPrintf("mix(%s, %s, lessThan(%s, vec4(0.0)))", source(1), source(2), source(0)));
                return true;
            case SHADER_OP_DP2ADD:
                Write(parameters[0],
                      StrPrintf("vec4(dot(%s.xy, %s.xy) + %s.x)", source(0), source(1), source(2)));
                return true;
            case SHADER_OP_DSX: Write(parameters[0], StrPrintf("dFdx(%s)", source(0))); return true;
            // Pictures have their first row on top.
            case SHADER_OP_DSY: Write(parameters[0], StrPrintf("dFdy(%s)", source(0))); return true;
            default: return false;
        }
    }

    const GlslPixelOptions& m_options;
    std::string m_inputs[16];  // by register, from version 3.0 on
    uint32_t m_coords = 0, m_textures = 0, m_cubes = 0, m_volumes = 0;
    bool m_hasDepth = false, m_hasKill = false;
};

}  // namespace

Result<std::string> GlslTranslateVertex(std::span<const uint32_t> tokens, uint32_t fvf,
                                        std::span<const ShaderConstantUse> instanceConstants) {
    return VertexTranslator(tokens, fvf, instanceConstants).Run();
}

Result<std::string> GlslTranslatePixel(std::span<const uint32_t> tokens, const GlslPixelOptions& options) {
    return PixelTranslator(tokens, options).Run();
}
