#include "Vq/Name/GmChatText.h"

namespace {

enum EScriptFlags : uint32_t {
    SCRIPT_COMMON = 0x1,  // Latin and Greek letters, and signs
    SCRIPT_CYRILLIC = 0x2,
    SCRIPT_WIDE_SIGNS = 0x4,
    SCRIPT_KANA = 0x8,
    SCRIPT_BOPOMOFO = 0x10,
    SCRIPT_HANGUL = 0x20,
    SCRIPT_IDEOGRAPHS = 0x40,
};

// The characters in the fonts, except invisible ones and those that change the writing direction.
constexpr struct {
    char16_t first, last;
    EScriptFlags script;
} RANGES[] = {
    {0x0020, 0x007E, SCRIPT_COMMON},     {0x00A1, 0x00AC, SCRIPT_COMMON},
    {0x00AE, 0x017F, SCRIPT_COMMON},     {0x0391, 0x03CE, SCRIPT_COMMON},
    {0x0400, 0x045F, SCRIPT_CYRILLIC},   {0x2010, 0x2027, SCRIPT_COMMON},
    {0x2030, 0x205E, SCRIPT_COMMON},     {0x2070, 0x20BF, SCRIPT_COMMON},
    {0x2100, 0x266A, SCRIPT_COMMON},     {0x3000, 0x301F, SCRIPT_WIDE_SIGNS},
    {0x3041, 0x30FF, SCRIPT_KANA},       {0x3105, 0x3129, SCRIPT_BOPOMOFO},
    {0x3131, 0x3163, SCRIPT_HANGUL},     {0x3165, 0x318E, SCRIPT_HANGUL},
    {0x4E00, 0x9FA5, SCRIPT_IDEOGRAPHS}, {0xAC00, 0xD7A3, SCRIPT_HANGUL},
    {0xF900, 0xFA6A, SCRIPT_IDEOGRAPHS}, {0xFF01, 0xFF9F, SCRIPT_WIDE_SIGNS},
    {0xFFE0, 0xFFE6, SCRIPT_WIDE_SIGNS},
};

uint32_t GetScript(char16_t c) {
    for (const auto& range : RANGES)
        if (c >= range.first && c <= range.last) return range.script;
    return 0;
}

uint32_t GetOwnScripts(ETextLanguage language) {
    constexpr uint32_t eastAsian = SCRIPT_WIDE_SIGNS | SCRIPT_IDEOGRAPHS;
    switch (language) {
        case TEXT_LANGUAGE_KOREAN: return eastAsian | SCRIPT_HANGUL;
        case TEXT_LANGUAGE_CHINESE_TRADITIONAL:
        case TEXT_LANGUAGE_CHINESE_SIMPLIFIED: return eastAsian | SCRIPT_BOPOMOFO;
        case TEXT_LANGUAGE_JAPANESE: return eastAsian | SCRIPT_KANA;
        case TEXT_LANGUAGE_RUSSIAN: return SCRIPT_CYRILLIC;
        default: return 0;
    }
}

}  // namespace

ChatText GmChatTextFilter(std::u16string_view text, size_t maxChars, ETextLanguage language,
                          bool allowsAnyScript) {
    ASSERT(maxChars);
    const uint32_t allowed = allowsAnyScript ? ~0u : SCRIPT_COMMON | GetOwnScripts(language);
    ChatText result = {.filtered = std::u16string(text.substr(0, maxChars - 1))};
    if (text.size() >= maxChars) result.failureFlags |= CHAT_TEXT_FAILURE_CUT;
    for (char16_t& c : result.filtered) {
        const uint32_t script = GetScript(c);
        if (script & allowed) continue;
        result.failureFlags |= script ? CHAT_TEXT_FAILURE_OTHER_SCRIPT : CHAT_TEXT_FAILURE_NO_SCRIPT;
        c = u'#';
    }
    return result;
}
