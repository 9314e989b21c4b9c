// Names that no player can take for a character, a guild or a tag, since he could pass for somebody else with
// them: for one of the world's own people, or for the operator's staff. Capitals, accents and spaces make no
// difference.
//
//     accounts.reservedNames.Add(u"Steward Averil");
//     accounts.reservedNames.Has(u"Stew Ardaveril the Second");   // true
#pragma once

#include <string>
#include <string_view>

#include "Base/Rtl/Array.h"

class CReservedNames {
public:
    // One that is a single word, such as "Townsman", is reserved only by itself.
    void Add(std::u16string_view name);
    bool Has(std::u16string_view name) const;

private:
    struct Person {
        std::u16string folded;
        bool isWord;
    };
    TArray<Person> m_people;
};
