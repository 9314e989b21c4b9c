// The credits. They name whoever and whatever the Tessarine has, and are joined from the words of the other
// tables: below each trade its crafts, with skills and who showed them, and some odd jobs.
#include "Sandbox/Content/Tables/Words.h"
#include "Vq/Const/ConstAttrib.h"
#include "Vq/Const/ConstChar.h"
#include "Vq/Const/ConstCredits.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Const/ConstSkill.h"

namespace {

// Deals texts by turns. The first comes again only after the last.
class CWordDeck {
public:
    void Add(TextId text) { m_texts.Add(text); }
    void Add(const ConstTextRun& run) {
        for (uint32_t i = 0; i < run.count; ++i) Add(run[i]);
    }
    bool IsEmpty() const { return m_texts.IsEmpty(); }
    TextId Deal() { return m_texts[m_next++ % m_texts.Count()]; }

private:
    TArray<TextId> m_texts;
    size_t m_next = 0;
};

std::u16string Join(const CCatalog& catalog, std::span<const TextId> texts, ETextLanguage language) {
    std::u16string joined;
    for (const TextId text : texts) {
        if (!joined.empty()) joined += u';';
        joined += catalog.FindText(text, language).value_or(u"");
    }
    return joined;
}

}  // namespace

void WordCredits(CCatalog& catalog) {
    CWordDeck cast, jobs;
    for (uint32_t hero = HERO_UNUSED + 1; hero < HEROES; ++hero)
        if (hero - ConstCharGetMercenaryHero(0) >= HERO_MERCENARIES)
            cast.Add(ConstHeroGetClientData(hero).epithet);
    cast.Add(CONST_TEXTS_CONDITION);
    jobs.Add(CONST_TEXTS_TITLE);
    std::array<CWordDeck, CHAR_ATTRIBS> skills;
    for (uint32_t skill = 1; skill < CONST_TEXTS_SKILL.count; ++skill)
        if (const ECharAttrib attribute = ConstSkillGetData(skill).attribute; attribute < CHAR_ATTRIBS)
            skills[attribute].Add(CONST_TEXTS_SKILL[skill]);

    const auto add = [&](TextId text, std::initializer_list<TextId> parts) {
        if (text == TEXT_ID_NONE) return;
        for (const ETextLanguage language : {TEXT_LANGUAGE_ENGLISH, TEXT_LANGUAGE_GERMAN})
            catalog.AddText(text, Join(catalog, parts, language), language);
    };
    for (uint32_t chapter = 0; chapter < CHAPTERS; ++chapter) {
        CWordDeck headings;
        for (uint32_t trade = 1; trade < CHAR_PROFESSIONS; ++trade)
            headings.Add(ConstCharGetProfessionName(trade));
        headings.Add(CONST_TEXTS_FACTION);
        uint32_t trade = 0;
        std::span<const ECharAttrib> crafts;
        for (const CreditsData& credits : ConstCreditsGet(chapter)) {
            if (credits.heading != TEXT_ID_NONE) {
                add(credits.heading, {headings.Deal()});
                crafts = ++trade < CHAR_PROFESSIONS ? ConstAttribGetOfProfession(trade)
                                                    : std::span<const ECharAttrib>();
            }
            const bool isCraft =
                !crafts.empty() && credits.columnNames != TEXT_ID_NONE && !skills[crafts.front()].IsEmpty();
            add(credits.names, {cast.Deal(), cast.Deal(), cast.Deal()});
            if (!isCraft) {
                add(credits.category, {jobs.Deal()});
                add(credits.columnNames, {cast.Deal(), cast.Deal(), cast.Deal(), cast.Deal()});
                continue;
            }
            add(credits.category, {ConstAttribGetName(crafts.front())});
            CWordDeck& shown = skills[crafts.front()];
            add(credits.columnNames,
                {shown.Deal(), cast.Deal(), shown.Deal(), cast.Deal(), shown.Deal(), cast.Deal()});
            crafts = crafts.subspan(1);
        }
    }
}
