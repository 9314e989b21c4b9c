#include "Vq/Ui/Account/ActAnnouncements.h"

#include "Base/Os/Calendar.h"
#include "Base/Rtl/Find.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Str.h"
#include "Engine/Text/Text.h"
#include "Vq/Const/ConstChar.h"
#include "Vq/Ui/Account/Assets.h"

namespace {

constexpr size_t TEXT_LENGTH_MAX = 4096;  // whatever a server sends

// Indexed by ETextLanguage and ENetTerritory.
constexpr std::u16string_view LANGUAGE_TOKENS[] = {
    u"LangEnglish", u"LangKorean", u"LangFrench", u"LangGerman", u"LangItalian", u"LangSpanish",
    u"LangCHT",     u"LangCHS",    u"LangJPN",    u"LangPolish", u"LangRussian"};
constexpr std::u16string_view TERRITORY_TOKENS[] = {u"LocAmerica", u"LocKorea", u"LocEurope", u"LocCHT",
                                                    u"LocJPN",     u"LocCHS",   u"LocCHN"};

// A point of the year, in UTC.
struct Hour {
    uint32_t month, day, hour;

    uint64_t In(uint32_t year) const { return OsTimeFromDesc({year, month, day, 0, hour, 0, 0}); }
};
struct Feast {
    Hour start, end;  // one that ends before it starts lasts over the new year
    TextId header, text;
};
// In the order of their announcements. The first announcement is shown open.
constexpr Feast FEASTS[] = {
    {{1, 24, 20}, {2, 7, 20}, TEXT_FEAST_FIRST_FIRING, TEXT_FEAST_FIRST_FIRING_BODY},
    {{3, 7, 19}, {3, 21, 19}, TEXT_FEAST_THAW, TEXT_FEAST_THAW_BODY},
    {{4, 1, 7}, {4, 2, 7}, TEXT_FEAST_CROOKED, TEXT_FEAST_CROOKED_BODY},
    {{4, 3, 19}, {4, 17, 19}, TEXT_FEAST_BLOSSOM, TEXT_FEAST_BLOSSOM_BODY},
    {{4, 15, 19}, {5, 6, 19}, TEXT_FEAST_FOUNDERS, TEXT_FEAST_FOUNDERS_BODY},
    {{6, 20, 19}, {7, 4, 19}, TEXT_FEAST_LONG_LIGHT, TEXT_FEAST_LONG_LIGHT_BODY},
    {{7, 17, 19}, {7, 31, 19}, TEXT_FEAST_RIVER, TEXT_FEAST_RIVER_BODY},
    {{8, 18, 19}, {9, 1, 19}, TEXT_FEAST_MARKET, TEXT_FEAST_MARKET_BODY},
    {{9, 6, 19}, {9, 20, 19}, TEXT_FEAST_SHEAVES, TEXT_FEAST_SHEAVES_BODY},
    {{10, 11, 19}, {11, 2, 20}, TEXT_FEAST_EMBERS, TEXT_FEAST_EMBERS_BODY},
    {{10, 1, 7}, {11, 1, 8}, TEXT_FEAST_MENDING, TEXT_FEAST_MENDING_BODY},
    {{11, 14, 20}, {11, 28, 20}, TEXT_FEAST_TABLE, TEXT_FEAST_TABLE_BODY},
    {{12, 12, 20}, {1, 2, 20}, TEXT_FEAST_LANTERNS, TEXT_FEAST_LANTERNS_BODY},
};

struct Week {
    uint32_t id;
    TextId header, text;
};
constexpr Week WEEKS_A[] = {
    {CHAR_WEEK_SMITHS, TEXT_WEEK_SMITHS, TEXT_WEEK_SMITHS_BODY},
    {CHAR_WEEK_DYERS, TEXT_WEEK_DYERS, TEXT_WEEK_DYERS_BODY},
    {CHAR_WEEK_POTTERS, TEXT_WEEK_POTTERS, TEXT_WEEK_POTTERS_BODY},
    {CHAR_WEEK_GLAZIERS, TEXT_WEEK_GLAZIERS, TEXT_WEEK_GLAZIERS_BODY},
    {CHAR_WEEK_MASONS, TEXT_WEEK_MASONS, TEXT_WEEK_MASONS_BODY},
    {CHAR_WEEK_CARTERS, TEXT_WEEK_CARTERS, TEXT_WEEK_CARTERS_BODY},
    {CHAR_WEEK_GARDENERS, TEXT_WEEK_GARDENERS, TEXT_WEEK_GARDENERS_BODY},
    {CHAR_WEEK_SHEPHERDS, TEXT_WEEK_SHEPHERDS, TEXT_WEEK_SHEPHERDS_BODY},
    {CHAR_WEEK_MILLERS, TEXT_WEEK_MILLERS, TEXT_WEEK_MILLERS_BODY},
};
constexpr Week WEEKS_B[] = {
    {CHAR_WEEK_DUELS, TEXT_WEEK_DUELS, TEXT_WEEK_DUELS_BODY},
    {CHAR_WEEK_NEWCOMERS, TEXT_WEEK_NEWCOMERS, TEXT_WEEK_NEWCOMERS_BODY},
    {CHAR_WEEK_GUILDS, TEXT_WEEK_GUILDS, TEXT_WEEK_GUILDS_BODY},
    {CHAR_WEEK_VETERANS, TEXT_WEEK_VETERANS, TEXT_WEEK_VETERANS_BODY},
    {CHAR_WEEK_ARCHERS, TEXT_WEEK_ARCHERS, TEXT_WEEK_ARCHERS_BODY},
    {CHAR_WEEK_HEROES, TEXT_WEEK_HEROES, TEXT_WEEK_HEROES_BODY},
};

struct Matches {
    uint32_t count = 0, holding = 0;
};

// Nothing when a token is unknown.
std::optional<Matches> Match(std::u16string_view tokens, uint32_t territory, uint32_t language) {
    Matches matches;
    while (const std::optional<std::u16string> token = StrTokenize(tokens, u" \t")) {
        const auto match = [&](std::span<const std::u16string_view> names, uint32_t players) {
            const auto found = std::ranges::find_if(names, [&](auto name) { return !StrCmpI(name, *token); });
            if (found == names.end()) return false;
            matches.holding += found - names.begin() == players;
            return true;
        };
        ++matches.count;
        if (match(LANGUAGE_TOKENS, language) || match(TERRITORY_TOKENS, territory)) continue;
        LogPrintf(LOG_ERROR, "Unknown flag token '%s' in MotD file", *token);
        return {};
    }
    return matches;
}

void Add(TArray<ActAnnouncement>& list, CodedView header, CodedView text) {
    list.Add({CodedString(header), CodedString(text)});
}

}  // namespace

void ActAnnouncementsAddFromFile(TArray<ActAnnouncement>& list, const CProfile& file, uint32_t territory,
                                 uint32_t language) {
    for (const ProfileSection& section : file.GetSections()) {
        if (!StrCmpI(section.name, u"ChatFilter")) continue;
        const auto get = [&](std::u16string_view key) {
            return file.Get(section.name, key).ToString().substr(0, TEXT_LENGTH_MAX);
        };
        const std::optional<Matches> exact = Match(get(u"exact"), territory, language),
                                     partial = Match(get(u"partial"), territory, language);
        if (!exact || exact->holding != exact->count || !partial || (partial->count && !partial->holding))
            continue;
        if (const std::u16string header = get(u"header"), text = get(u"text");
            !header.empty() || !text.empty())
            Add(list, TextEncodeId(TEXT_ID_LITERAL, TextMarkup(header)),
                TextEncodeId(TEXT_ID_LITERAL, TextMarkup(text)));
    }
}

void ActAnnouncementsAddFeasts(TArray<ActAnnouncement>& list, uint64_t fileTime) {
    const uint32_t year = OsTimeGetDesc(fileTime).year;
    for (const Feast& feast : FEASTS) {
        const uint64_t start = feast.start.In(year), end = feast.end.In(year);
        if (start < end ? start < fileTime && fileTime < end : start < fileTime || fileTime < end)
            Add(list, TextEncodeId(feast.header), TextEncodeId(feast.text));
    }
}

void ActAnnouncementsAddWeek(TArray<ActAnnouncement>& list, uint32_t rotationA, uint32_t rotationB) {
    for (const Week* week : {FindBy(WEEKS_A, &Week::id, rotationA), FindBy(WEEKS_B, &Week::id, rotationB)})
        if (week) Add(list, TextEncodeId(week->header), TextEncodeId(week->text));
}
