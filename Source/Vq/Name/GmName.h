// The rules for the names of characters and guilds, and for guild tags. The client shows them while the
// player types, and servers enforce them. Stateless: any thread may call.
//
//     const NameCheck check = GmNameCheckKind0(typed, NAME_MODE_LATIN);
//     if (check.failedRuleFlags) MarkWhereTheyDiffer(typed, check.marked);
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

// The script that a name is written in. Latin letters may stand in all of them.
enum ENameMode : uint8_t {
    NAME_MODE_CHINESE_SIMPLIFIED,
    NAME_MODE_CHINESE_TRADITIONAL,
    NAME_MODE_LATIN,
    NAME_MODE_JAPANESE,
    NAME_MODE_KOREAN,
    NAME_MODES,
};

// Rules that apply to a name, or that it breaks.
enum ENameRuleFlags : uint32_t {
    NAME_RULE_FLAG_MAXIMUM_CHARS = 0x1,
    NAME_RULE_FLAG_MINIMUM_CHARS = 0x2,
    NAME_RULE_FLAG_OWN_SCRIPT = 0x4,  // at least one character of the mode's own script
    NAME_RULE_FLAG_TWO_WORDS = 0x8,
    NAME_RULE_FLAG_NO_FOREIGN_CHARS = 0x10,  // nor allowed ones in the wrong place
    NAME_RULE_FLAG_NO_DIGITS = 0x20,
    NAME_RULE_FLAG_NO_SPACES = 0x40,
};

// In names, but not in tags, a Chinese or Japanese character counts twice.
struct NameLimits {
    uint32_t cchMin = 0, cchMax = 0;
};

struct NameCheck {
    std::u16string marked;            // the name, with '#' for each character that offends or is too many
    uint32_t failedRuleFlags = 0;     // ENameRuleFlags; 0 for a good name
    uint32_t vacantEnglishCount = 0;  // Latin letters that would still fit
};

// The modes that a territory offers, the preferred one first. An unknown territory counts as the first.
std::span<const ENameMode> GmNameGetModes(uint32_t territory);
std::span<const ENameMode> GmNameGetModesType2(uint32_t territory);  // for guild tags

// Limits are 0 for a mode that doesn't exist, and so are the rules.
NameLimits GmNameGetLengthLimits(ENameMode mode);       // of a character's name
NameLimits GmNameGetLengthLimitsAlt(ENameMode mode);    // of a guild's name
NameLimits GmNameGetLengthLimitsType2(ENameMode mode);  // of a guild's tag
uint32_t GmNameGetRuleMask(ENameMode mode);             // of both kinds of name
uint32_t GmNameGetRuleMaskType2(ENameMode mode);        // of a guild's tag

// The mode must exist.
NameCheck GmNameCheckKind0(std::u16string_view name, ENameMode mode);  // a character's name
NameCheck GmNameCheckKind1(std::u16string_view name, ENameMode mode);  // a guild's name
NameCheck GmNameCheckKind2(std::u16string_view name, ENameMode mode);  // a guild's tag

// Leaves single spaces between the words, and gives each a capital and then small letters, as far as they are
// A to Z. Returns 0, or NAME_ERROR_TOO_SHORT, which is one of the network's result codes.
constexpr uint32_t NAME_ERROR_TOO_SHORT = 27;
uint32_t GmNameNormalize(std::u16string& name);
