#include "Vq/Name/GmName.h"

#include "Base/Os/Charset.h"
#include "Base/Rtl/Assert.h"
#include "Base/Rtl/Str.h"

namespace {

constexpr uint32_t RULES_OF_ALL =
    NAME_RULE_FLAG_MAXIMUM_CHARS | NAME_RULE_FLAG_MINIMUM_CHARS | NAME_RULE_FLAG_NO_FOREIGN_CHARS;
constexpr uint32_t RULES_OF_TAGS = RULES_OF_ALL | NAME_RULE_FLAG_NO_DIGITS | NAME_RULE_FLAG_NO_SPACES;
constexpr uint32_t RULES_OF_IDEOGRAPHS = RULES_OF_TAGS | NAME_RULE_FLAG_OWN_SCRIPT;
constexpr NameLimits TAG_LIMITS = {2, 4};

constexpr struct {
    uint32_t rules;
    uint32_t cchMin, characterMax, guildMax;
    uint32_t ownWidth;  // of a character of the mode's own script
} MODES[NAME_MODES] = {
    {RULES_OF_IDEOGRAPHS, 4, 16, 16, 2},
    {RULES_OF_IDEOGRAPHS, 3, 16, 16, 2},
    {RULES_OF_ALL | NAME_RULE_FLAG_TWO_WORDS | NAME_RULE_FLAG_NO_DIGITS, 3, 19, 31, 1},
    {RULES_OF_IDEOGRAPHS, 4, 16, 16, 2},
    {RULES_OF_ALL | NAME_RULE_FLAG_OWN_SCRIPT, 3, 19, 31, 1},
};

// Indexed by territory: its own mode, then the Latin one.
constexpr ENameMode OFFERS[][2] = {
    {NAME_MODE_LATIN, NAME_MODE_LATIN},
    {NAME_MODE_KOREAN, NAME_MODE_LATIN},
    {NAME_MODE_LATIN, NAME_MODE_LATIN},
    {NAME_MODE_CHINESE_TRADITIONAL, NAME_MODE_LATIN},
    {NAME_MODE_JAPANESE, NAME_MODE_LATIN},
    {NAME_MODE_CHINESE_SIMPLIFIED, NAME_MODE_LATIN},
    {NAME_MODE_CHINESE_SIMPLIFIED, NAME_MODE_LATIN},
};

enum EKind {
    KIND_NONE,  // before the first character
    KIND_FOREIGN,
    KIND_CAPITAL,
    KIND_SMALL,
    KIND_DIGIT,
    KIND_SPACE,
    KIND_OWN,
    KIND_MIDDLE_DOT,  // Japanese, like the next
    KIND_LONG_SOUND,
};

bool IsBetween(char16_t c, char16_t first, char16_t last) { return c >= first && c <= last; }

EKind GetJapaneseKind(char16_t c) {
    if (c == u'・') return KIND_MIDDLE_DOT;
    if (c == u'ー') return KIND_LONG_SOUND;
    const bool isKana = IsBetween(c, u'ぁ', u'ゔ') || IsBetween(c, u'ァ', u'ヺ');
    return isKana || OsCharsetHasIdeograph(CHARSET_JIS_0208, c) ? KIND_OWN : KIND_FOREIGN;
}

EKind GetKind(char16_t c, ENameMode mode) {
    if (IsBetween(c, u'A', u'Z')) return KIND_CAPITAL;
    if (IsBetween(c, u'a', u'z')) return KIND_SMALL;
    if (IsBetween(c, u'0', u'9')) return KIND_DIGIT;
    if (c == u' ') return KIND_SPACE;
    const auto ownIf = [](bool isOwn) { return isOwn ? KIND_OWN : KIND_FOREIGN; };
    switch (mode) {
        case NAME_MODE_CHINESE_SIMPLIFIED: return ownIf(OsCharsetHasIdeograph(CHARSET_GB2312, c));
        case NAME_MODE_CHINESE_TRADITIONAL: return ownIf(OsCharsetHasIdeograph(CHARSET_BIG5, c));
        case NAME_MODE_JAPANESE: return GetJapaneseKind(c);
        case NAME_MODE_KOREAN: return ownIf(IsBetween(c, u'가', u'힣'));
        default: return KIND_FOREIGN;
    }
}

struct Rules {
    uint32_t flags;
    NameLimits limits;
    bool isTag = false;  // capitals may stand anywhere, and every character counts as one
};

// The rule that forbids characters of this kind anywhere in a name, or 0.
uint32_t FindRefusal(EKind kind, const Rules& rules) {
    switch (kind) {
        case KIND_FOREIGN: return NAME_RULE_FLAG_NO_FOREIGN_CHARS;
        case KIND_DIGIT: return rules.flags & NAME_RULE_FLAG_NO_DIGITS;
        case KIND_SPACE: return rules.flags & NAME_RULE_FLAG_NO_SPACES;
        default: return 0;
    }
}

bool MayStand(EKind kind, EKind before, bool isLast, const Rules& rules) {
    const bool startsWord = before == KIND_NONE || before == KIND_SPACE;
    const bool followsLetter = before == KIND_CAPITAL || before == KIND_SMALL || before == KIND_OWN;
    switch (kind) {
        case KIND_CAPITAL: return startsWord || rules.isTag;
        case KIND_SMALL: return followsLetter || before == KIND_LONG_SOUND;
        case KIND_SPACE: return !startsWord && !isLast;
        case KIND_MIDDLE_DOT: return (followsLetter || before == KIND_LONG_SOUND) && !isLast;
        case KIND_LONG_SOUND: return before == KIND_OWN;
        default: return true;
    }
}

NameCheck Check(std::u16string_view name, ENameMode mode, const Rules& rules) {
    ASSERT(mode < NAME_MODES);
    NameCheck check = {.marked = std::u16string(name)};
    size_t used = 0, wordCount = 0;
    bool hasOwn = false;
    EKind before = KIND_NONE;  // skips forbidden characters
    for (size_t i = 0; i < name.size(); ++i) {
        const EKind kind = GetKind(name[i], mode);
        hasOwn = hasOwn || kind == KIND_OWN;
        wordCount += kind != KIND_SPACE && (!i || name[i - 1] == u' ');
        used += kind >= KIND_OWN && !rules.isTag ? MODES[mode].ownWidth : 1;
        uint32_t broken = FindRefusal(kind, rules);
        if (!broken) {
            if (!MayStand(kind, before, i + 1 == name.size(), rules))
                broken = NAME_RULE_FLAG_NO_FOREIGN_CHARS;
            before = kind;
        }
        if (used > rules.limits.cchMax) broken |= NAME_RULE_FLAG_MAXIMUM_CHARS;
        if (broken) check.marked[i] = u'#';
        check.failedRuleFlags |= broken;
    }
    if (used < rules.limits.cchMin) check.failedRuleFlags |= NAME_RULE_FLAG_MINIMUM_CHARS;
    if (!hasOwn) check.failedRuleFlags |= rules.flags & NAME_RULE_FLAG_OWN_SCRIPT;
    if (wordCount < 2) check.failedRuleFlags |= rules.flags & NAME_RULE_FLAG_TWO_WORDS;
    if (used < rules.limits.cchMax)
        check.vacantEnglishCount = rules.limits.cchMax - static_cast<uint32_t>(used);
    return check;
}

}  // namespace

std::span<const ENameMode> GmNameGetModes(uint32_t territory) {
    const auto& offer = OFFERS[territory < std::size(OFFERS) ? territory : 0];
    return {offer, offer[0] == NAME_MODE_LATIN ? 1u : 2u};
}

std::span<const ENameMode> GmNameGetModesType2(uint32_t territory) {
    return GmNameGetModes(territory).first(1);
}

NameLimits GmNameGetLengthLimits(ENameMode mode) {
    return mode < NAME_MODES ? NameLimits{MODES[mode].cchMin, MODES[mode].characterMax} : NameLimits{};
}

NameLimits GmNameGetLengthLimitsAlt(ENameMode mode) {
    return mode < NAME_MODES ? NameLimits{MODES[mode].cchMin, MODES[mode].guildMax} : NameLimits{};
}

NameLimits GmNameGetLengthLimitsType2(ENameMode mode) {
    return mode < NAME_MODES ? TAG_LIMITS : NameLimits{};
}

uint32_t GmNameGetRuleMask(ENameMode mode) { return mode < NAME_MODES ? MODES[mode].rules : 0; }

uint32_t GmNameGetRuleMaskType2(ENameMode) { return RULES_OF_TAGS; }

NameCheck GmNameCheckKind0(std::u16string_view name, ENameMode mode) {
    return Check(name, mode, {GmNameGetRuleMask(mode), GmNameGetLengthLimits(mode)});
}

NameCheck GmNameCheckKind1(std::u16string_view name, ENameMode mode) {
    return Check(name, mode, {GmNameGetRuleMask(mode), GmNameGetLengthLimitsAlt(mode)});
}

NameCheck GmNameCheckKind2(std::u16string_view name, ENameMode mode) {
    return Check(name, mode, {.flags = RULES_OF_TAGS, .limits = TAG_LIMITS, .isTag = true});
}

uint32_t GmNameNormalize(std::u16string& name) {
    std::u16string normal;
    bool startsWord = true;
    for (const char16_t c : name) {
        const bool isBlank = c == u' ' || IsBetween(c, u'\t', u'\r');
        if (!isBlank && startsWord && !normal.empty()) normal += u' ';
        if (!isBlank)
            normal += startsWord ? StrCharToUpper(c) : IsBetween(c, u'A', u'Z') ? StrCharToLower(c) : c;
        startsWord = isBlank;
    }
    name = std::move(normal);
    return name.size() < 2 ? NAME_ERROR_TOO_SHORT : 0;
}
