// Grammar. Texts are written once for each language, but stand together with names and numbers whose gender
// and count differ. Tags in square brackets tell what depends on them:
//
//     You find [an] %str1%.            with "[m]apple"  You find an apple.
//     %num1% arrow[s]                  with 3           3 arrows
//     Le joueur prend [le] %str1%.     with "[f]arme"   Le joueur prend l'arme.
//
// The table in TextFixupRules.cpp holds them all. An unknown tag goes to the log and shows as it is.
#pragma once

#include <string>
#include <string_view>

#include "Base/Rtl/Array.h"
#include "Engine/Text/Text.h"

struct FixupRule;

class CTextFixup {
public:
    // In `source`, SEGMENT_BORDER parts what was joined: a word may start behind it.
    static constexpr char16_t SEGMENT_BORDER = 1;

    // An escaped '<' is text in either form: see TEXT_LESS_THAN.
    void Run(std::u16string_view source, ETextLanguage language, ETextGender gender, std::u16string& out,
             ETextForm form = TEXT_FORM_PLAIN);

private:
    struct Span {
        enum EType : uint8_t { TAG, MARKUP, WORD, TEXT };
        EType type;
        std::u16string_view text;
        const FixupRule* rule = nullptr;
    };
    struct Ahead;

    void Split(std::u16string_view source);
    void FindRules(std::u16string_view source);
    void Copy(std::u16string_view text);
    void Apply(size_t index);
    void ApplyArticle(size_t index);
    void ApplySeparator(size_t index);
    void ReplaceWord(std::u16string_view tag);
    bool IsPluralBefore(size_t index) const;
    bool IsTopicFeminine() const;
    char16_t GetLastCharBefore(size_t index) const;
    Ahead LookAhead(size_t index, ETextLanguage language) const;

    TArray<Span> m_spans;
    ETextLanguage m_language;
    ETextGender m_gender;
    ETextForm m_form;
    std::u16string* m_out;
};
