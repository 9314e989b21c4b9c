#include "Sandbox/Content/Wares/Words.h"

#include <algorithm>

#include "Base/Rtl/Str.h"
#include "Sandbox/Content/Wares/Wares.h"

namespace {

std::u16string DescribeCostume(const WareCostume& costume, const WareLanguage& language) {
    constexpr uint32_t FIRST_RETIRED = 84, LAST_RETIRED = 86;
    std::u16string body;
    if (costume.wearer.empty()) {
        body = StrPrintf(u"%s<brx>", language.ofSet);
        for (const uint32_t part : costume.parts)
            if (part) body += StrPrintf(u"<li>%s</li>", WareFindCostume(part)->name.*language.wording);
        body += u"<brx>";
    }
    const bool isRetired = costume.index >= FIRST_RETIRED && costume.index <= LAST_RETIRED;
    return body + language.ofCostume + (isRetired ? language.ofRetiredCostume : language.needsChapter);
}

}  // namespace

WareWords WareGetWords(uint32_t index, const WareLanguage& language) {
    if (const WareCostume* const costume = WareFindCostume(index))
        return {std::u16string(costume->name.*language.wording),
                std::u16string(costume->summary.*language.wording), DescribeCostume(*costume, language)};
    const auto entry = std::ranges::find(language.entries, index, &WareEntry::index);
    ASSERT(entry != language.entries.end());
    return {entry->name, entry->summary, entry->body};
}
