#include <ranges>

#include "Sandbox/Content/Tables/SkillIcons.h"
#include "Sandbox/Content/Tables/TableFiles.h"
#include "Sandbox/Content/Tables/Words.h"

void WordRun(CCatalog& catalog, ConstTextRun run, std::u16string_view wordings) {
    uint32_t count = 0;
    for (const auto wording : std::views::split(wordings, u'|'))
        catalog.AddText(run[count++], {wording.begin(), wording.end()});
    ASSERT(count == run.count);
}

void TablesListFiles(CCatalog& catalog) {
    WordCharacters(catalog);
    WordCountries(catalog);
    WordItems(catalog);
    WordKeys(catalog);
    WordSkills(catalog);
    WordWorld(catalog);
    SkillIconsList(catalog);
    WorldMapList(catalog);
    AgreementList(catalog);
}
