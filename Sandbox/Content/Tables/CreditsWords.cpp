// The credits: the people who made each chapter, by department. All names are invented.
#include <numeric>
#include <ranges>

#include "Sandbox/Content/Tables/Words.h"
#include "Vq/Const/ConstCredits.h"
#include "Vq/Const/ConstMission.h"

namespace {

// The name of each department, and then its tasks. Not every chapter needs all of them.
constexpr Wording DEPARTMENTS[] = {
    {u"Production|Executive Producers|Producers|Schedules|Budget|Studio Manager|Assistant|Front Desk",
     u"Produktion|Leitende Produktion|Produktion|Zeitplanung|Finanzen|Studioleitung|Assistenz|Empfang"},
    {u"Game Design|Design Leads|Professions and Skills|Quests|Matches|Economy|First Steps|Balance",
     u"Spieldesign|Leitung|Klassen und Fertigkeiten|Quests|Wettkämpfe|Wirtschaft|Erste Schritte|Balance"},
    {u"Programming|Lead Programmers|Graphics|Interface|Servers|Sound Engine|Security|Tools",
     u"Programmierung|Leitung|Grafik|Oberfläche|Server|Klang|Sicherheit|Werkzeuge"},
    {u"Art|Art Direction|Characters|Costumes|Icons and Interface|Concept Art|Effects|Maps on Paper",
     u"Grafik|Künstlerische Leitung|Figuren|Kostüme|Symbole und Oberfläche|Entwürfe|Effekte|Landkarten"},
    {u"World Building|Lead Builders|Towns|Countryside|Furnishings|Light|Weather|Ruins",
     u"Weltenbau|Leitung|Städte|Landschaften|Ausstattung|Licht|Wetter|Ruinen"},
    {u"Music and Sound|Composers|Orchestra|Sound Effects|Recording|Conductor|Mixing|Choir",
     u"Musik und Klang|Komposition|Orchester|Geräusche|Aufnahme|Dirigat|Mischung|Chor"},
    {u"Testing|Test Leads|Play Testing|Connections|Graphics Cards|Controllers|Accessibility|Night Shift",
     u"Qualitätsprüfung|Leitung|Spieltests|Verbindungen|Grafikkarten|Gamepads|Barrierefreiheit|Nachtschicht"},
    {u"Animation|Animation Leads|People|Animals|Cut-Scenes|Cloth|Hair|Motion Recording",
     u"Animation|Leitung|Menschen|Tiere|Zwischensequenzen|Stoffe|Haare|Bewegungsaufnahmen"},
    {u"Writing|Lead Writers|Dialogue|Books and Letters|Names and Places|Script Editor|Proofreading|Guide",
     u"Texte|Leitung|Dialoge|Bücher und Briefe|Namen und Orte|Lektorat|Korrektorat|Leitfaden"},
    {u"Translation|Coordination|German|English|Terminology|Fonts|Final Reading|Further Languages",
     u"Übersetzung|Koordination|Deutsch|Englisch|Terminologie|Schriften|Schlussredaktion|Weitere Sprachen"},
    {u"Operations|Operations Leads|Servers|Downloads|Accounts|Databases|On Call|Network",
     u"Betrieb|Leitung|Server|Downloads|Konten|Datenbanken|Bereitschaft|Netzwerk"},
    {u"Players|Community Leads|Support|Game Masters|Tournaments|Newsletter|Website|Guild Relations",
     u"Spielerbetreuung|Leitung|Kundendienst|Spielleitung|Turniere|Rundbrief|Webseite|Gilden"},
    {u"Special Thanks|Families|First Players|Advisers|Workshops|Landlady|Kitchen|Neighbours",
     u"Besonderer Dank|Familien|Erste Spieler|Beratung|Werkstätten|Vermieterin|Küche|Nachbarschaft"},
};

constexpr std::u16string_view FIRST_NAMES[] = {
    u"Ansa",   u"Belwyn", u"Brannick", u"Calla",  u"Dessa",  u"Doriel", u"Edrik",  u"Elspa", u"Fenna",
    u"Florin", u"Garrod", u"Gisla",    u"Hanno",  u"Hespa",  u"Idony",  u"Ivo",    u"Jorin", u"Junia",
    u"Kerrin", u"Lisbet", u"Lorcas",   u"Mirrin", u"Nelda",  u"Niklo",  u"Odda",   u"Orrin", u"Perrin",
    u"Petrin", u"Rhosla", u"Rurik",    u"Sabeth", u"Sorrel", u"Tamsa",  u"Tilman", u"Ulla",  u"Vessa",
    u"Wendel", u"Wylla",  u"Yorick",   u"Yselle", u"Zenna"};
constexpr std::u16string_view LAST_NAMES[] = {
    u"Ashlar",    u"Brickett",  u"Chalkley",   u"Cobblet",   u"Delfting", u"Emberlin",   u"Fettler",
    u"Flintam",   u"Garnetby",  u"Glazeby",    u"Groutley",  u"Hodcarr",  u"Hearthwell", u"Inglenook",
    u"Joistman",  u"Kilnhurst", u"Lampwell",   u"Lathley",   u"Lintelby", u"Marlpit",    u"Mortarby",
    u"Needlecot", u"Ochrewell", u"Panesworth", u"Potterill", u"Quoinby",  u"Raftery",    u"Ridgetile",
    u"Saltmere",  u"Shardley",  u"Slatehurst", u"Spindleby", u"Tarrowby", u"Tesselby",   u"Thatchell",
    u"Trowelly",  u"Umberley",  u"Vellumby",   u"Wainscote", u"Weftham",  u"Whetsten",   u"Withyman",
    u"Yarnolt"};

// Each number gives a different person.
std::u16string GetPerson(size_t number) {
    constexpr size_t firsts = std::size(FIRST_NAMES), lasts = std::size(LAST_NAMES);
    static_assert(std::gcd(firsts, lasts) == 1 && std::gcd(firsts, 13) == 1 && std::gcd(lasts, 17) == 1);
    return StrPrintf(u"%s %s", FIRST_NAMES[13 * number % firsts], LAST_NAMES[17 * number % lasts]);
}

std::u16string GetPart(std::u16string_view parts, size_t index) {
    for (const auto part : std::views::split(parts, u'|'))
        if (index-- == 0) return {part.begin(), part.end()};
    ASSERT(false);
    return {};
}

}  // namespace

void WordCredits(CCatalog& catalog) {
    constexpr size_t TASK_PEOPLE = 9, DEPARTMENT_PEOPLE = 8 * TASK_PEOPLE, NEWCOMERS = 2;
    for (uint32_t chapter = 0; chapter < CHAPTERS; ++chapter) {
        size_t departments = 0, task = 0;
        for (const CreditsData& credits : ConstCreditsGet(chapter)) {
            if (credits.heading != TEXT_ID_NONE) task = 0, ++departments;
            const size_t department = departments - 1;
            const auto addWords = [&](TextId text, size_t part) {
                const auto& [english, german] = DEPARTMENTS[department];
                catalog.AddText(text, GetPart(english, part), TEXT_LANGUAGE_ENGLISH);
                catalog.AddText(text, GetPart(german, part), TEXT_LANGUAGE_GERMAN);
            };
            // From one chapter to the next, some people leave and others replace them.
            size_t person = DEPARTMENT_PEOPLE * department + TASK_PEOPLE * task + NEWCOMERS * chapter;
            const auto addPeople = [&](TextId text, size_t count) {
                if (text == TEXT_ID_NONE) return;
                std::u16string names = GetPerson(person++);
                while (--count) names += u';' + GetPerson(person++);
                catalog.AddText(text, {names, names});
            };
            if (credits.heading != TEXT_ID_NONE) addWords(credits.heading, 0);
            addWords(credits.category, ++task);
            addPeople(credits.names, 1);
            addPeople(credits.columnNames, credits.heading != TEXT_ID_NONE ? 2
                                           : credits.names != TEXT_ID_NONE ? 6
                                                                           : 4);
        }
    }
}
