#include <ranges>

#include "Sandbox/Content/Tables/SkillIcons.h"
#include "Sandbox/Content/Tables/TableFiles.h"
#include "Sandbox/Content/Tables/Words.h"

void WordRun(CCatalog& catalog, ConstTextRun run, const Wording& wordings) {
    const auto add = [&](std::u16string_view inOneLanguage, ETextLanguage language) {
        uint32_t count = 0;
        for (const auto wording : std::views::split(inOneLanguage, u'|'))
            catalog.AddText(run[count++], {wording.begin(), wording.end()}, language);
        ASSERT(count == run.count);
    };
    add(wordings.english, TEXT_LANGUAGE_ENGLISH);
    add(wordings.german, TEXT_LANGUAGE_GERMAN);
}

void TablesListFiles(CCatalog& catalog) {
    WordCharacters(catalog);
    WordCountries(catalog);
    WordCredits(catalog);
    WordItems(catalog);
    WordKeys(catalog);
    WordSkills(catalog);
    WordWorld(catalog);
    SkillIconsList(catalog);
    AgreementList(catalog);
}
