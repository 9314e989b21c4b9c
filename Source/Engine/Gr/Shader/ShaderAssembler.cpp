#include "Engine/Gr/Shader/ShaderAssembler.h"

#include <algorithm>
#include <bit>
#include <charconv>

#include "Base/Rtl/Str.h"
#include "Platform/ByteCode/ShaderToken.h"

namespace {

constexpr uint32_t PROJECTED = 0x10000, BIASED = 0x20000;  // ways of texld

// Names of registers in texts; the longer ones first.
constexpr struct {
    std::string_view name;
    EShaderRegister type;
    uint32_t index = 0;  // without a number behind it
} s_registers[] = {
    {"oDepth", SHADER_REGISTER_DEPTH},   {"oPos", SHADER_REGISTER_RASTER},
    {"oFog", SHADER_REGISTER_RASTER, 1}, {"oPts", SHADER_REGISTER_RASTER, 2},
    {"vPos", SHADER_REGISTER_MISC},      {"vFace", SHADER_REGISTER_MISC, 1},
    {"oC", SHADER_REGISTER_PIXEL},       {"oD", SHADER_REGISTER_COLOR},
    {"oT", SHADER_REGISTER_OUTPUT},      {"r", SHADER_REGISTER_TEMP},
    {"v", SHADER_REGISTER_INPUT},        {"c", SHADER_REGISTER_CONSTANT},
    {"t", SHADER_REGISTER_TEXTURE},      {"a", SHADER_REGISTER_TEXTURE},
    {"s", SHADER_REGISTER_SAMPLER},      {"i", SHADER_REGISTER_INTEGER},
    {"b", SHADER_REGISTER_BOOL},         {"o", SHADER_REGISTER_OUTPUT},
};
constexpr struct {
    std::string_view name;
    EShaderUsage usage;
} s_usages[] = {
    {"position", SHADER_USAGE_POSITION}, {"blendindices", SHADER_USAGE_BLEND_INDICES},
    {"normal", SHADER_USAGE_NORMAL},     {"texcoord", SHADER_USAGE_TEXCOORD},
    {"tangent", SHADER_USAGE_TANGENT},   {"binormal", SHADER_USAGE_BINORMAL},
    {"color", SHADER_USAGE_COLOR},       {"fog", SHADER_USAGE_FOG},
};
constexpr struct {
    std::string_view name;
    EShaderSampler kind;
} s_samplers[] = {
    {"2d", SHADER_SAMPLER_2D}, {"cube", SHADER_SAMPLER_CUBE}, {"volume", SHADER_SAMPLER_VOLUME}};
constexpr struct {
    std::string_view suffix;
    uint32_t bits;
} s_results[] = {
    {"_sat", SHADER_SATURATE}, {"_x2", 0x1000000}, {"_x4", 0x2000000}, {"_x8", 0x3000000},
    {"_d2", 0xF000000},        {"_d4", 0xE000000}, {"_d8", 0xD000000}, {"_pp", 0x200000},
};
// What follows a source's name; with a minus in front all but quotients become the next one.
constexpr uint32_t NEGATE = 1, COMPLEMENT = 6, QUOTIENT_Z = 9, QUOTIENT_W = 10;
constexpr struct {
    std::string_view suffix;
    uint32_t modifier;
} s_sources[] = {{"_bias", 2},        {"_bx2", 4},         {"_x2", 7},
                 {"_dz", QUOTIENT_Z}, {"_dw", QUOTIENT_W}, {"_abs", 11}};
constexpr std::string_view s_comparisons[] = {"_gt", "_eq", "_ge", "_lt", "_ne", "_le"};

std::string_view TakeUntil(std::string_view& text, char separator) {
    const size_t end = std::min(text.find(separator), text.size());
    const std::string_view part = StrTrim(text.substr(0, end));
    text.remove_prefix(std::min(end + 1, text.size()));
    return part;
}
template <class Number>
bool Parse(std::string_view text, Number& value) {
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size();
}

int GetComponent(char c) {
    constexpr std::string_view xyzw = "xyzw", rgba = "rgba";
    const size_t i = std::min(xyzw.find(c), rgba.find(c));
    return i == std::string_view::npos ? -1 : static_cast<int>(i);
}

class Assembler {
public:
    Result<ShaderAssembly> Run(std::string_view text) {
        for (uint32_t line = 1; !text.empty(); ++line) {
            const size_t end = std::min(text.find('\n'), text.size());
            std::string_view rest = text.substr(0, end);
            text.remove_prefix(std::min(end + 1, text.size()));
            rest = StrTrim(rest.substr(0, rest.find("//")));
            if (!rest.empty() && !AssembleLine(rest)) return Fail("Line %u can't be read: %s", line, rest);
        }
        if (m_result.tokens.IsEmpty()) return Fail("The program is empty");
        m_result.tokens.Add(SHADER_OP_END);
        return std::move(m_result);
    }

private:
    uint32_t Version() const { return m_result.tokens[0]; }
    // Instructions say how long they are, and addresses have tokens of their own.
    bool IsNew() const { return (Version() & 0xFFFF) >= 0x200; }
    void Add(uint32_t token) { m_result.tokens.Add(token); }

    bool AssembleLine(std::string_view line) {
        std::string_view name = TakeUntil(line, ' ');
        if (m_result.tokens.IsEmpty()) return AssembleVersion(name);
        if (name == "constant") return AssembleName(line);
        if (name.starts_with("dcl")) return AssembleDeclaration(name.substr(3), line);

        uint32_t control = 0, result = 0;
        const auto take = [&name](std::string_view suffix) {
            if (!name.ends_with(suffix)) return false;
            name.remove_suffix(suffix.size());
            return true;
        };
        for (bool isFound = true; isFound;) {
            isFound = false;
            for (const auto& [suffix, bits] : s_results)
                if (take(suffix)) result |= bits, isFound = true;
        }
        if (name == "texldp") name.remove_suffix(1), control = PROJECTED;
        if (name == "texldb") name.remove_suffix(1), control = BIASED;
        if (name.starts_with("if_")) {
            for (uint32_t i = 0; i < std::size(s_comparisons); ++i)
                if (take(s_comparisons[i])) control = (i + 1) << 16;
            name = "ifc";
        }
        const ShaderOpInfo* info = ShaderFindOp(Version(), name);
        if (!info) return false;
        const size_t at = m_result.tokens.Count();
        Add(info->op | control);
        for (uint32_t i = 0; i < info->parameters; ++i) {
            const std::string_view parameter = TakeUntil(line, ',');
            const bool isNumber = i && info->op >= SHADER_OP_DEFB && info->op <= SHADER_OP_DEFI;
            if (isNumber                                                ? !AssembleInteger(parameter)
                : i && info->op == SHADER_OP_DEF                        ? !AssembleFloat(parameter)
                : i || !(info->hasDest || ShaderIsDefinition(info->op)) ? !AssembleSource(parameter)
                                                                        : !AssembleDest(parameter, result))
                return false;
        }
        if (IsNew()) m_result.tokens[at] |= static_cast<uint32_t>(m_result.tokens.Count() - at - 1) << 24;
        return line.empty();
    }

    bool AssembleVersion(std::string_view name) {
        uint32_t major = 0, minor = 0;
        if (name.size() != 6 || !Parse(name.substr(3, 1), major) || !Parse(name.substr(5, 1), minor))
            return false;
        if (!name.starts_with("vs_") && !name.starts_with("ps_")) return false;
        Add((name[0] == 'p' ? 0xFFFF0000 : 0xFFFE0000) | major << 8 | minor);
        return true;
    }

    bool AssembleName(std::string_view line) {
        ShaderConstantName constant{std::string(TakeUntil(line, ' ')), 0, 1};
        const std::string_view first = TakeUntil(line, ' ');
        if (!first.starts_with('c') || !Parse(first.substr(1), constant.firstRegister)) return false;
        if (!line.empty() && !Parse(StrTrim(line), constant.registerCount)) return false;
        m_result.constants.Add(std::move(constant));
        return true;
    }

    bool AssembleDeclaration(std::string_view suffix, std::string_view line) {
        uint32_t usage = 0;
        if (!suffix.empty()) {
            suffix.remove_prefix(1);
            uint32_t index = 0;
            const auto sampler = std::ranges::find(s_samplers, suffix, [](const auto& s) { return s.name; });
            if (sampler != std::end(s_samplers)) {
                usage = uint32_t{sampler->kind} << 27;
            } else {
                const size_t digits = std::min(suffix.find_first_of("0123456789"), suffix.size());
                if (digits < suffix.size() && !Parse(suffix.substr(digits), index)) return false;
                const auto found = std::ranges::find(s_usages, suffix.substr(0, digits),
                                                     [](const auto& u) { return u.name; });
                if (found == std::end(s_usages)) return false;
                usage = found->usage | index << 16;
            }
        }
        Add(SHADER_OP_DCL | (IsNew() ? 2u << 24 : 0));
        Add(SHADER_PARAMETER | usage);
        return AssembleDest(StrTrim(line), 0);
    }

    bool AssembleFloat(std::string_view text) {
        float value;
        if (!Parse(text, value)) return false;
        Add(std::bit_cast<uint32_t>(value));
        return true;
    }
    bool AssembleInteger(std::string_view text) {
        int32_t value;
        if (!Parse(text, value)) return false;
        Add(static_cast<uint32_t>(value));
        return true;
    }

    // Takes the register from the text, and leaves what follows.
    bool ParseRegister(std::string_view& text, uint32_t& token) const {
        for (const auto& [name, type, number] : s_registers) {
            if (!text.starts_with(name)) continue;
            text.remove_prefix(name.size());
            uint32_t index = number, address = 0;
            if (text.starts_with("[a0.") && text.size() > 4) {
                const int component = GetComponent(text[4]);
                if (component < 0) return false;
                address = SHADER_RELATIVE | static_cast<uint32_t>(component) << SHADER_ADDRESS_SHIFT;
                text.remove_prefix(5);
                const size_t end = text.find(']');
                if (end == text.npos) return false;
                std::string_view offset = StrTrim(text.substr(0, end));
                if (offset.starts_with('+')) offset = StrTrim(offset.substr(1));
                if (!offset.empty() && !Parse(offset, index)) return false;
                text.remove_prefix(end + 1);
            } else {
                const size_t digits = std::min(text.find_first_not_of("0123456789"), text.size());
                if (digits && !Parse(text.substr(0, digits), index)) return false;
                text.remove_prefix(digits);
            }
            token = ShaderMakeParameter(type, index) | address;
            return index <= 0x7FF;
        }
        return false;
    }

    bool AssembleDest(std::string_view text, uint32_t result) {
        uint32_t token, mask = 0;
        if (!ParseRegister(text, token)) return false;
        if (text.empty())
            mask = SHADER_MASK_ALL;
        else if (text[0] != '.')
            return false;
        for (const char c : text.substr(text.empty() ? 0 : 1)) {
            const int component = GetComponent(c);
            if (component < 0) return false;
            mask |= 1u << component;
        }
        Add(token | mask << 16 | result);
        return true;
    }

    bool AssembleSource(std::string_view text) {
        uint32_t modifier = 0;
        const bool isComplement = text.starts_with("1-");
        const bool isNegated = text.starts_with('-');
        const bool isNot = text.starts_with('!');
        text.remove_prefix(isComplement ? 2 : isNegated || isNot ? 1 : 0);
        uint32_t token;
        if (!ParseRegister(text, token)) return false;
        for (const auto& [suffix, value] : s_sources)
            if (text.starts_with(suffix)) {
                modifier = value;
                text.remove_prefix(suffix.size());
                break;
            }
        const bool isQuotient = modifier == QUOTIENT_Z || modifier == QUOTIENT_W;
        if ((isNegated && isQuotient) || ((isComplement || isNot) && modifier)) return false;
        if (isNegated) modifier = modifier ? modifier + 1 : NEGATE;
        if (isComplement) modifier = COMPLEMENT;
        if (isNot) modifier = SHADER_MODIFIER_NOT;

        uint32_t swizzle = SHADER_SWIZZLE_NONE;
        if (!text.empty()) {
            if (text[0] != '.' || text.size() < 2 || text.size() > 5) return false;
            // The last letter stands for those that are left out.
            swizzle = 0;
            for (size_t i = 0; i < 4; ++i) {
                const int component = GetComponent(text[std::min(i + 1, text.size() - 1)]);
                if (component < 0) return false;
                swizzle |= static_cast<uint32_t>(component) << (2 * i);
            }
        }
        const uint32_t component = token >> SHADER_ADDRESS_SHIFT & 3;
        token &= ~(3u << SHADER_ADDRESS_SHIFT);
        Add(token | swizzle << 16 | modifier << 24);
        if (token & SHADER_RELATIVE && IsNew())
            Add(ShaderMakeParameter(SHADER_REGISTER_TEXTURE, 0) | component * 0x55u << 16);
        return true;
    }

    ShaderAssembly m_result;
};

}  // namespace

Result<ShaderAssembly> ShaderAssemble(std::string_view text) { return Assembler().Run(text); }
