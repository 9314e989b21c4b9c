#include "Base/Rtl/Str.h"
#include "Sandbox/Content/Tables/Words.h"
#include "Vq/Const/ConstMission.h"

namespace {

// Short names have no article.
constexpr struct {
    Wording name, shortName;
} CHAPTER_NAMES[CHAPTERS] = {
    {{u"The Proving", u"Die Bewährung"}, {u"Proving", u"Bewährung"}},
    {{u"The Failing Mortar", u"Der bröckelnde Mörtel"}, {u"Failing Mortar", u"Bröckelnder Mörtel"}},
    {{u"The Salt Seam", u"Die Salznaht"}, {u"Salt Seam", u"Salznaht"}},
    {{u"The Far Border", u"Der ferne Rand"}, {u"Far Border", u"Ferner Rand"}},
    {{u"The Underlay", u"Der Untergrund"}, {u"Underlay", u"Untergrund"}},
    {{u"Loose Tiles", u"Lose Fliesen"}, {u"Loose Tiles", u"Lose Fliesen"}},
};

constexpr Wording HOLDING = {u"Its gates open for those who have earned it, and for nobody else.",
                             u"Die Tore öffnen sich denen, die es verdient haben, und sonst niemandem."};
constexpr struct {
    uint32_t mission;
    Wording name, description;
} PLACES[] = {
    {MISSION_NOWHERE,
     {u"Unlaid Ground", u"Ungelegter Grund"},
     {u"No tile has been set here yet.", u"Hier liegt noch keine Fliese."}},
    {MISSION_TOWN,
     {u"Kilnford"},
     {u"A walled town at a river crossing, where the land's tiles are still fired as they were at the start.",
      u"Eine ummauerte Stadt an einem Flussübergang, in der die Fliesen des Landes noch gebrannt werden wie "
      u"am Anfang."}},
    {MISSION_COUNTRY,
     {u"The Tessel Downs", u"Die Tesselhügel"},
     {u"Meadows, woods and a lake east of Kilnford. Lately things have been coming up through the joints.",
      u"Wiesen, Wälder und ein See östlich von Kilnford. Neuerdings kommt allerlei durch die Fugen "
      u"herauf."}},
    {MISSION_ARENA,
     {u"The Proving Yard", u"Der Übungshof"},
     {u"Apprentices practise here, on each other.", u"Hier üben Lehrlinge, und zwar aneinander."}},
    {MISSION_RUIN,
     {u"The Broken Rotunda", u"Die zerbrochene Rotunde"},
     {u"Somebody prises up the map on its floor.", u"Jemand hebt die Karte aus ihrem Boden."}},
    {MISSION_SEALED,
     {u"The Sealed Yard", u"Der Versiegelte Hof"},
     {u"All are dealt the same deck of skills here.", u"Hier bekommen alle dasselbe Deck."}},
    {MISSION_DUELS,
     {u"The Duellists' Yard", u"Der Hof der Duellanten"},
     {u"Who has a quarrel here settles it by the rules, and drinks with the loser.",
      u"Wer hier Streit hat, trägt ihn nach den Regeln aus und trinkt mit dem Verlierer."}},
    {MISSION_HALL,
     {u"The Guild's Yard", u"Der Gildenhof"},
     {u"A walled yard that a guild keeps for itself and its friends.",
      u"Ein ummauerter Hof, den eine Gilde für sich und ihre Freunde hat."}},
    {MISSION_QUAY,
     {u"Kilnford Quay", u"Kai von Kilnford"},
     {u"Where tiles are shipped. Who finds no berth sleeps on the crates.",
      u"Hier werden Fliesen verschifft. Wer keine Koje findet, schläft auf den Kisten."}},
    {MISSION_HAVEN,
     {u"Grouthaven", u"Fugenhafen"},
     {u"The first harbour on the salt coast. What holds the land's tiles together is dug and dried here.",
      u"Der erste Hafen an der Salzküste. Hier wird gegraben und getrocknet, was die Fliesen des Landes "
      u"zusammenhält."}},
    {MISSION_FAR_QUAY,
     {u"The Salt Quay", u"Der Salzkai"},
     {u"Ships to Kilnford wait here for the tide, and for anybody who has had enough of the salt.",
      u"Schiffe nach Kilnford warten hier auf die Flut und auf alle, die genug vom Salz haben."}},
    {MISSION_PANS, {u"The Grey Pans", u"Die grauen Pfannen"}, HOLDING},
    {MISSION_MILL, {u"Brine Mill", u"Die Solemühle"}, HOLDING},
    {MISSION_STAIR, {u"The Chalk Stair", u"Die Kreidetreppe"}, HOLDING},
    {MISSION_WATCH, {u"Limewatch", u"Kalkwacht"}, HOLDING},
};

}  // namespace

void WordWorld(CCatalog& catalog) {
    for (uint32_t chapter = 0; chapter < CHAPTERS; ++chapter) {
        const auto& [name, shortName] = CHAPTER_NAMES[chapter];
        catalog.AddText(ConstChapterGetNameText(chapter), name);
        catalog.AddText(ConstChapterGetText2(chapter), shortName);
        catalog.AddText(ConstChapterGetText3(chapter), name);
    }
    for (const auto& [mission, name, description] : PLACES) {
        catalog.AddText(ConstMissionGetClientData(mission).name, name);
        catalog.AddText(ConstMissionGetClientData(mission).description, description);
    }

    WordRun(catalog, CONST_TEXTS_AGENT_COLOR,
            {u"Blue|Red|Yellow|Teal|Purple|Green|Grey", u"Blau|Rot|Gelb|Petrol|Violett|Grün|Grau"});
    WordRun(
        catalog, CONST_TEXTS_ITEM_COLOR,
        {u"Undyed|Flax|Woad|Moss|Damson|Madder|Weld|Walnut|Marigold|Slate|Lampblack|Verdigris|Chalk|Campion",
         u"Ungefärbt|Flachs|Waid|Moos|Zwetschge|Krapp|Wau|Walnuss|Ringelblume|Schiefer|Lampenruß|Grünspan|"
         u"Kreide|Lichtnelke"});

    WordRun(catalog, CONST_TEXTS_OBSERVE_CATEGORY,
            {u"All Matches|Guild Matches|Yard Bouts|Your Guild|Your Friends|Daily Tourneys|Monthly Tourneys|"
             u"Sealed Hands|Finals|Fairs",
             u"Alle Wettkämpfe|Gildenkämpfe|Hofkämpfe|Deine Gilde|Deine Freunde|Tägliche Turniere|"
             u"Monatliche Turniere|Versiegelte Decks|Finalkämpfe|Jahrmärkte"});
    for (uint32_t i = 0; i < CONST_TEXTS_MATCH_EVENT.count; ++i)
        catalog.AddText(CONST_TEXTS_MATCH_EVENT[i],
                        {StrPrintf(u"Fair Bout %u", i + 1), StrPrintf(u"Jahrmarktskampf %u", i + 1)});
    for (uint32_t i = 0; i < CONST_TEXTS_TICKET.count; ++i)
        catalog.AddText(CONST_TEXTS_TICKET[i], {u"Tourney Tile", u"Turnierfliese"});
    WordRun(catalog, CONST_TEXTS_MATCH_SPECIAL,
            {u"Friendly Bout|Exhibition|Grudge Match", u"Freundschaftskampf|Schaukampf|Alte Rechnung"});
}
