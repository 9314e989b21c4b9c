// Profiles: settings in the form of INI files, in memory. A key holds one value or several with commas
// between; values that need it are in double quotes. The case of A–Z in names doesn't matter.
//
//     profile.Get(u"Prefs", u"Volume").ToInt(50)             50 when it's missing
//     profile.Get(u"DlgLogin", u"DefSize")[1].ToUnsigned()   the second value
//     profile.Set(u"Prefs", u"Window", 10, 20, 640, 480);
#pragma once

#include <concepts>
#include <string>
#include <string_view>
#include <unordered_map>

#include "Base/File/FilePath.h"
#include "Base/Rtl/Array.h"
#include "Base/Rtl/Result.h"

class CProfileValue {
public:
    CProfileValue() = default;
    // As it stands in the file.
    explicit CProfileValue(std::u16string text) : m_text(std::move(text)) {}

    // Value number n of several; an empty one when there are fewer.
    CProfileValue operator[](size_t n) const;

    // The fallback answers for a value that is missing or empty. All of them count as one text.
    std::u16string ToString(std::u16string_view fallback = {}) const;
    // The fallback also answers for what is no such number, which the log tells. 0x is hexadecimal. Of
    // several values, the first.
    int32_t ToInt(int32_t fallback = 0) const;
    uint32_t ToUnsigned(uint32_t fallback = 0) const;
    float ToFloat(float fallback = 0) const;

    const std::u16string& GetText() const { return m_text; }

private:
    template <class T, class Parse>
    T ToNumber(T fallback, Parse parse) const;

    std::u16string m_text;
};

struct ProfileKey {
    std::u16string name;
    CProfileValue value;
};
struct ProfileSection {
    std::u16string name;  // empty for keys before the first section
    TArray<ProfileKey> keys;
};

class CProfile {
public:
    // Adds to what is there. Of several keys with the same name the last one counts.
    void AddText(std::u16string_view text);
    Result<void> AddFile(const FilePath& path);
    // What AddText reads, as UTF-8.
    std::string Write() const;

    const CProfileValue& Get(std::u16string_view section, std::u16string_view key) const;
    const ProfileSection* FindSection(std::u16string_view name) const;  // null when there is none
    const TArray<ProfileSection>& GetSections() const { return m_sections; }

    // Numbers and texts. A text loses its control characters, since a key has only one line.
    template <class First, class... Others>
    void Set(std::u16string_view section, std::u16string_view key, const First& first,
             const Others&... others) {
        std::u16string text = Write(first);
        ((text += u',' + Write(others)), ...);
        SetText(section, key, std::move(text));
    }

private:
    ProfileSection& AddSection(std::u16string_view name);
    const ProfileKey* FindKey(std::u16string_view section, std::u16string_view key) const;
    void SetText(std::u16string_view section, std::u16string_view key, std::u16string text);

    static std::u16string Write(std::integral auto value) { return StrPrintf(u"%d", value); }
    static std::u16string Write(float value);
    static std::u16string Write(std::u16string_view value);

    TArray<ProfileSection> m_sections;
    std::unordered_map<std::u16string, size_t> m_sectionIndex;  // by the name in capitals
};
