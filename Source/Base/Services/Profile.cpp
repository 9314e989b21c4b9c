#include "Base/Services/Profile.h"

#include <charconv>
#include <cmath>
#include <optional>

#include "Base/File/File.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Str.h"

namespace {

constexpr std::u16string_view BLANKS = u" \t\uFEFF";  // the last is what editors mark UTF-8 with

std::u16string_view Trim(std::u16string_view text) { return StrTrim(text, BLANKS); }

// Takes the text up to the next separator that is in no quotes, and moves the rest behind it.
std::u16string_view TakeValue(std::u16string_view& rest) {
    size_t end = 0;
    for (bool quoted = false; end < rest.size() && (quoted || rest[end] != u','); ++end)
        if (rest[end] == u'"') quoted = !quoted;
    const std::u16string_view value = Trim(rest.substr(0, end));
    rest.remove_prefix(std::min(end + 1, rest.size()));
    return value;
}

std::u16string ToUpper(std::u16string_view name) {
    std::u16string upper(name);
    for (char16_t& c : upper) c = StrCharToUpper(c);
    return upper;
}

std::optional<int64_t> ParseInteger(std::u16string_view text) {
    const bool negative = text.starts_with(u'-');
    if (negative || text.starts_with(u'+')) text.remove_prefix(1);
    const bool hexadecimal = text.starts_with(u"0x") || text.starts_with(u"0X");
    const auto value = StrToUnsigned(text, hexadecimal ? 16 : 10);
    if (!value || !text.empty()) return {};
    return negative ? -int64_t(*value) : int64_t(*value);
}

}  // namespace

CProfileValue CProfileValue::operator[](size_t n) const {
    std::u16string_view rest = m_text;
    for (; n; --n) TakeValue(rest);
    return CProfileValue(std::u16string(TakeValue(rest)));
}

std::u16string CProfileValue::ToString(std::u16string_view fallback) const {
    if (m_text.empty()) return std::u16string(fallback);
    if (m_text[0] != u'"') return m_text;
    // Quotes around the whole text go, and two inside stand for one.
    std::u16string text;
    for (size_t i = 1; i < m_text.size(); ++i) {
        if (m_text[i] == u'"' && ++i < m_text.size() && m_text[i] != u'"') return m_text;
        if (i < m_text.size()) text += m_text[i];
    }
    return text;
}

template <class T, class Parse>
T CProfileValue::ToNumber(T fallback, Parse parse) const {
    const std::u16string text = (*this)[0].ToString();
    if (text.empty()) return fallback;
    if (const std::optional<T> value = parse(text)) return *value;
    LogPrintf(LOG_ERROR, "Profile: \"%s\" is no number that fits here", text);
    return fallback;
}

int32_t CProfileValue::ToInt(int32_t fallback) const {
    return ToNumber(fallback, [](std::u16string_view text) -> std::optional<int32_t> {
        const auto value = ParseInteger(text);
        if (!value || *value < INT32_MIN || *value > INT32_MAX) return {};
        return static_cast<int32_t>(*value);
    });
}

uint32_t CProfileValue::ToUnsigned(uint32_t fallback) const {
    return ToNumber(fallback, [](std::u16string_view text) -> std::optional<uint32_t> {
        const auto value = ParseInteger(text);
        if (!value || *value < 0) return {};
        return static_cast<uint32_t>(*value);
    });
}

float CProfileValue::ToFloat(float fallback) const {
    return ToNumber(fallback, [](std::u16string_view text) -> std::optional<float> {
        const std::string digits = StrToUtf8(text.substr(text.starts_with(u'+')));
        const char* end = digits.data() + digits.size();
        float value;
        const auto [stop, error] = std::from_chars(digits.data(), end, value);
        if (error != std::errc() || stop != end || !std::isfinite(value)) return {};
        return value;
    });
}

void CProfile::AddText(std::u16string_view text) {
    std::u16string section;
    while (!text.empty()) {
        const size_t end = std::min(text.find_first_of(u"\r\n"), text.size());
        const std::u16string_view line = Trim(text.substr(0, end));
        text.remove_prefix(std::min(end + 1, text.size()));
        if (line.empty() || line[0] == u';') continue;
        if (line[0] == u'[') {
            section = Trim(line.substr(1, line.find(u']') - 1));
            AddSection(section);
            continue;
        }
        const size_t equals = std::min(line.find(u'='), line.size());
        const std::u16string_view value = Trim(line.substr(std::min(equals + 1, line.size())));
        AddSection(section).keys.Add(
            {std::u16string(Trim(line.substr(0, equals))), CProfileValue(std::u16string(value))});
    }
}

Result<void> CProfile::AddFile(const FilePath& path) {
    const auto bytes = TRY(FileRead(path));
    AddText(StrFromFile(bytes));
    return {};
}

std::string CProfile::Write() const {
    std::string text;
    for (const ProfileSection& section : m_sections) {
        // Only the first section can do without its name.
        if (!section.name.empty() || !text.empty())
            StrAppendf(text, "%s[%s]\n", text.empty() ? "" : "\n", section.name);
        for (const ProfileKey& key : section.keys) StrAppendf(text, "%s=%s\n", key.name, key.value.GetText());
    }
    return text;
}

const ProfileKey* CProfile::FindKey(std::u16string_view section, std::u16string_view key) const {
    if (const ProfileSection* found = FindSection(section))
        for (size_t i = found->keys.Count(); i-- > 0;)
            if (StrCmpI(found->keys[i].name, key) == 0) return &found->keys[i];
    return nullptr;
}

const CProfileValue& CProfile::Get(std::u16string_view section, std::u16string_view key) const {
    static const CProfileValue s_missing;
    const ProfileKey* found = FindKey(section, key);
    return found ? found->value : s_missing;
}

const ProfileSection* CProfile::FindSection(std::u16string_view name) const {
    const auto found = m_sectionIndex.find(ToUpper(name));
    return found == m_sectionIndex.end() ? nullptr : &m_sections[found->second];
}

ProfileSection& CProfile::AddSection(std::u16string_view name) {
    const auto [found, isNew] = m_sectionIndex.try_emplace(ToUpper(name), m_sections.Count());
    if (isNew) m_sections.Add({std::u16string(name), {}});
    return m_sections[found->second];
}

void CProfile::SetText(std::u16string_view section, std::u16string_view key, std::u16string text) {
    if (const ProfileKey* found = FindKey(section, key))
        const_cast<ProfileKey*>(found)->value = CProfileValue(std::move(text));
    else
        AddSection(section).keys.Add({std::u16string(key), CProfileValue(std::move(text))});
}

std::u16string CProfile::Write(float value) {
    char digits[32];
    return StrFromUtf8({digits, std::to_chars(digits, digits + sizeof(digits), value).ptr});
}

std::u16string CProfile::Write(std::u16string_view value) {
    std::u16string text;
    for (const char16_t c : value) {
        text += c < u' ' ? u' ' : c;
        if (c == u'"') text += c;
    }
    const bool plain = Trim(text) == text && text.find_first_of(u",\"") == text.npos;
    return plain ? text : u'"' + text + u'"';
}
