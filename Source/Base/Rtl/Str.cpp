#include "Base/Rtl/Str.h"

#include <algorithm>
#include <array>

namespace {

constexpr char32_t REPLACEMENT = 0xFFFD;

void AppendUtf8(std::string& out, char32_t c) {
    if (c < 0x80) {
        out += static_cast<char>(c);
    } else if (c < 0x800) {
        out += static_cast<char>(0xC0 | c >> 6);
        out += static_cast<char>(0x80 | (c & 0x3F));
    } else if (c < 0x10000) {
        out += static_cast<char>(0xE0 | c >> 12);
        out += static_cast<char>(0x80 | (c >> 6 & 0x3F));
        out += static_cast<char>(0x80 | (c & 0x3F));
    } else {
        out += static_cast<char>(0xF0 | c >> 18);
        out += static_cast<char>(0x80 | (c >> 12 & 0x3F));
        out += static_cast<char>(0x80 | (c >> 6 & 0x3F));
        out += static_cast<char>(0x80 | (c & 0x3F));
    }
}

// The character at `at`, which moves behind it. Overlong and cut forms are errors, as the standard asks.
char32_t NextUtf8(std::string_view text, size_t& at) {
    const auto lead = static_cast<uint8_t>(text[at++]);
    if (lead < 0x80) return lead;
    const int more = lead >= 0xF0 ? 3 : lead >= 0xE0 ? 2 : 1;
    if (lead < 0xC2 || lead > 0xF4) return REPLACEMENT;
    char32_t c = lead & (0x3F >> more);
    for (int i = 0; i < more; ++i) {
        if (at == text.size() || (text[at] & 0xC0) != 0x80) return REPLACEMENT;
        const char32_t next = c << 6 | (text[at] & 0x3F);
        // The second byte already tells overlong forms, surrogates and values above the last character.
        if (i == 0 && more == 2 && (next < 0x20 || (next >= 0x360 && next < 0x380))) return REPLACEMENT;
        if (i == 0 && more == 3 && (next < 0x10 || next > 0x10F)) return REPLACEMENT;
        c = next;
        ++at;
    }
    return c;
}

constexpr std::array<uint32_t, 16> s_hashWords = {
    0x92B9A528, 0x25D4FC88, 0xEDCBEFB8, 0x51063A80, 0x91341C61, 0x0261229D, 0x726F48ED, 0xCE1C088C,
    0x76253EB5, 0x31E3A0DE, 0xA2AAD215, 0xCA7D6D27, 0xA5F98970, 0x0541C365, 0x3C14FF04, 0x5056AF4F,
};

template <class Char, class Fold>
uint32_t Hash(std::basic_string_view<Char> text, Fold fold) {
    uint32_t h = 0xE2C15C9D, a = 0x2170A28A, r = 0x325D1EAE;
    for (const Char unit : text) {
        if (!unit) break;
        h = (h << 3) ^ static_cast<std::make_unsigned_t<Char>>(fold(unit));
        a += s_hashWords[h & 15];
        r ^= a + h;
    }
    return r;
}

template <class Char, class Fold>
int Compare(std::basic_string_view<Char> a, std::basic_string_view<Char> b, Fold fold) {
    const size_t count = std::min(a.size(), b.size());
    for (size_t i = 0; i < count; ++i) {
        const auto left = static_cast<std::make_unsigned_t<Char>>(fold(a[i]));
        const auto right = static_cast<std::make_unsigned_t<Char>>(fold(b[i]));
        if (left != right) return left < right ? -1 : 1;
    }
    return a.size() == b.size() ? 0 : a.size() < b.size() ? -1 : 1;
}

template <class Char>
std::basic_string<Char> Lower(std::basic_string<Char> text) {
    for (Char& c : text)
        if (c >= Char('A') && c <= Char('Z')) c = static_cast<Char>(c + 0x20);
    return text;
}

template <class Char>
std::basic_string_view<Char> Trim(std::basic_string_view<Char> text, std::basic_string_view<Char> blanks) {
    text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
    return text.substr(0, text.find_last_not_of(blanks) + 1);
}

constexpr auto s_keep = [](auto c) { return c; };
constexpr auto s_upper = [](auto c) { return StrCharToUpper(c); };

template <class Char>
std::optional<uint32_t> ToUnsigned(std::basic_string_view<Char>& text, int base) {
    auto digit = [&](size_t at) {
        if (at >= text.size()) return 99;
        const Char c = StrCharToUpper(text[at]);
        if (c >= Char('0') && c <= Char('9')) return static_cast<int>(c - Char('0'));
        return c >= Char('A') && c <= Char('Z') ? static_cast<int>(c - Char('A')) + 10 : 99;
    };
    size_t at = 0;
    const bool hexPrefix =
        text.size() > 2 && text[0] == Char('0') && StrCharToUpper(text[1]) == Char('X') && digit(2) < 16;
    if (base == 0) base = hexPrefix ? 16 : digit(0) == 0 ? 8 : 10;
    if (base == 16 && hexPrefix) at = 2;
    const size_t first = at;
    uint64_t value = 0;
    for (; digit(at) < base; ++at) {
        value = value * static_cast<uint64_t>(base) + static_cast<uint64_t>(digit(at));
        if (value > UINT32_MAX) return {};
    }
    if (at == first) return {};
    text.remove_prefix(at);
    return static_cast<uint32_t>(value);
}

}  // namespace

std::string StrToUtf8(std::u16string_view text) {
    std::string out;
    out.reserve(text.size());
    for (size_t i = 0; i < text.size(); ++i) {
        char32_t c = text[i];
        if (c >= 0xD800 && c < 0xE000) {
            const bool pair = c < 0xDC00 && i + 1 < text.size() && (text[i + 1] & 0xFC00) == 0xDC00;
            c = pair ? 0x10000 + ((c & 0x3FF) << 10 | (text[i + 1] & 0x3FF)) : REPLACEMENT;
            i += pair;
        }
        AppendUtf8(out, c);
    }
    return out;
}

std::u16string StrFromUtf8(std::string_view text) {
    std::u16string out;
    out.reserve(text.size());
    for (size_t at = 0; at < text.size();) {
        const char32_t c = NextUtf8(text, at);
        if (c >= 0x10000) {
            out += static_cast<char16_t>(0xD7C0 + (c >> 10));
            out += static_cast<char16_t>(0xDC00 | (c & 0x3FF));
        } else {
            out += static_cast<char16_t>(c);
        }
    }
    return out;
}

std::u16string StrFromFile(std::span<const std::byte> bytes) {
    const auto at = [&](size_t i) { return i < bytes.size() ? static_cast<uint8_t>(bytes[i]) : 0u; };
    const bool littleEndian = at(0) == 0xFF && at(1) == 0xFE, bigEndian = at(0) == 0xFE && at(1) == 0xFF;
    if (littleEndian || bigEndian) {
        std::u16string text(bytes.size() / 2 - 1, u'\0');
        for (size_t i = 0; i < text.size(); ++i) {
            const uint32_t first = at(2 * i + 2), second = at(2 * i + 3);
            text[i] = static_cast<char16_t>(bigEndian ? first << 8 | second : second << 8 | first);
        }
        return text;
    }
    std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
    return StrFromUtf8(text);
}

bool StrCharIsLetter(char16_t c) {
    struct Range {
        char16_t first, last;
    };
    static constexpr Range ranges[] = {
        {'A', 'Z'},       {'a', 'z'},       {0xC0, 0xD6},     {0xD8, 0xF6},     {0xF8, 0x17F},
        {0x386, 0x386},   {0x388, 0x3CE},   {0x400, 0x481},   {0x48A, 0x52F},   {0x1100, 0x11FF},
        {0x3005, 0x3007}, {0x3041, 0x3096}, {0x30A1, 0x30FA}, {0x30FC, 0x30FE}, {0x3105, 0x312F},
        {0x3131, 0x318E}, {0x3400, 0x4DBF}, {0x4E00, 0x9FFF}, {0xAC00, 0xD7A3}, {0xF900, 0xFAFF},
        {0xFF66, 0xFF9D},
    };
    return std::any_of(std::begin(ranges), std::end(ranges),
                       [c](Range r) { return c >= r.first && c <= r.last; });
}

int StrCmp(std::u16string_view a, std::u16string_view b) { return Compare(a, b, s_keep); }
int StrCmp(std::string_view a, std::string_view b) { return Compare(a, b, s_keep); }
int StrCmpI(std::u16string_view a, std::u16string_view b) { return Compare(a, b, s_upper); }
int StrCmpI(std::string_view a, std::string_view b) { return Compare(a, b, s_upper); }

size_t StrFindI(std::u16string_view text, std::u16string_view part) {
    const auto at =
        std::search(text.begin(), text.end(), part.begin(), part.end(),
                    [](char16_t a, char16_t b) { return StrCharToUpper(a) == StrCharToUpper(b); });
    return at == text.end() && !part.empty() ? text.npos : static_cast<size_t>(at - text.begin());
}

std::string StrLower(std::string text) { return Lower(std::move(text)); }
std::u16string StrLower(std::u16string text) { return Lower(std::move(text)); }

std::u16string_view StrTrim(std::u16string_view text, std::u16string_view blanks) {
    return Trim(text, blanks);
}
std::string_view StrTrim(std::string_view text, std::string_view blanks) { return Trim(text, blanks); }

size_t StrFlatten(std::span<char16_t> text) {
    const auto breaksLine = [](char16_t c) {
        return (c >= u'\t' && c <= u'\r') || c == 0x85 || c == 0x2028 || c == 0x2029;
    };
    const auto isUnseen = [](char16_t c) {
        return c < u' ' || (c >= 0x7F && c < 0xA0) || c == 0x61C || c == 0x200E || c == 0x200F ||
               (c >= 0x202A && c <= 0x202E) || (c >= 0x2066 && c <= 0x2069);
    };
    std::ranges::replace_if(text, breaksLine, u' ');
    return text.size() - std::ranges::remove_if(text, isUnseen).size();
}

uint32_t StrHash(std::u16string_view text) { return Hash(text, s_keep); }
uint32_t StrHash(std::string_view text) { return Hash(text, s_keep); }
uint32_t StrHashI(std::u16string_view text) { return Hash(text, s_upper); }

std::optional<uint32_t> StrToUnsigned(std::u16string_view& text, int base) { return ToUnsigned(text, base); }
std::optional<uint32_t> StrToUnsigned(std::string_view& text, int base) { return ToUnsigned(text, base); }

std::optional<std::u16string> StrTokenize(std::u16string_view& text, std::u16string_view separators) {
    const size_t start = text.find_first_not_of(separators);
    if (start == text.npos) {
        text = {};
        return {};
    }
    text.remove_prefix(start);
    const bool quoted = text[0] == u'"';
    if (quoted) text.remove_prefix(1);
    const size_t end = std::min(quoted ? text.find(u'"') : text.find_first_of(separators), text.size());
    std::u16string token(text.substr(0, end));
    text.remove_prefix(std::min(end + 1, text.size()));
    return token;
}
