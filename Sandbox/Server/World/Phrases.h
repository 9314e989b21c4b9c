// What simulated players say and write. They do it in English, and every player gets it in his own language.
#pragma once

#include <map>
#include <string_view>

class CPhrases {
public:
    // The texts stay the caller's, and must outlive this.
    void Add(std::u16string_view english, std::u16string_view german) { m_german[english] = german; }
    // The text itself unless it is one of theirs.
    std::u16string_view Translate(std::u16string_view text, uint32_t language) const;

private:
    std::map<std::u16string_view, std::u16string_view> m_german;
};
