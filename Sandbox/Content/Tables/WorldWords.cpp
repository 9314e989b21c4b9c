#include "Base/Rtl/Str.h"
#include "Sandbox/Content/Tables/Words.h"
#include "Vq/Const/ConstMission.h"

namespace {

constexpr const char16_t* CHAPTER_NAMES[CHAPTERS] = {u"The Proving",   u"The Failing Mortar",
                                                     u"The Salt Seam", u"The Far Border",
                                                     u"The Underlay",  u"Loose Tiles"};

constexpr struct {
    uint32_t mission;
    const char16_t *name, *description;
} PLACES[] = {
    {MISSION_NOWHERE, u"Unlaid Ground", u"No tile has been set here yet."},
    {MISSION_TOWN, u"Kilnford",
     u"A walled town at a river crossing, where the land's tiles are still fired as they were at the start."},
    {MISSION_COUNTRY, u"The Tessel Downs",
     u"Meadows, woods and a lake east of Kilnford. Lately things have been coming up through the joints."},
    {MISSION_ARENA, u"The Proving Yard", u"Where apprentices show what they have learned, on each other."},
    {MISSION_RUIN, u"The Broken Rotunda",
     u"The floor of the old rotunda showed the whole land. Someone has been prising it up."},
    {MISSION_SEALED, u"The Sealed Yard",
     u"Here nobody brings skills of their own: all are dealt the same deck."},
    {MISSION_HALL, u"The Guild's Yard", u"A walled yard that a guild keeps for itself and its friends."},
};

}  // namespace

void WordWorld(CCatalog& catalog) {
    for (uint32_t chapter = 0; chapter < CHAPTERS; ++chapter) {
        const char16_t* name = CHAPTER_NAMES[chapter];
        catalog.AddText(ConstChapterGetNameText(chapter), name);
        catalog.AddText(ConstChapterGetText2(chapter),
                        name + std::u16string_view(name).starts_with(u"The ") * 4);
        catalog.AddText(ConstChapterGetText3(chapter), StrPrintf(u"Tessarine: %s", name));
    }
    for (const auto& [mission, name, description] : PLACES) {
        catalog.AddText(ConstMissionGetClientData(mission).name, name);
        catalog.AddText(ConstMissionGetClientData(mission).description, description);
    }

    WordRun(catalog, CONST_TEXTS_AGENT_COLOR, u"Blue|Red|Yellow|Teal|Purple|Green|Grey");
    WordRun(
        catalog, CONST_TEXTS_ITEM_COLOR,
        u"Undyed|Flax|Woad|Moss|Damson|Madder|Weld|Walnut|Marigold|Slate|Lampblack|Verdigris|Chalk|Campion");

    WordRun(catalog, CONST_TEXTS_OBSERVE_CATEGORY,
            u"All Matches|Guild Matches|Yard Bouts|Your Guild|Your Friends|Daily Tourneys|Monthly Tourneys|"
            u"Sealed Hands|Finals|Fairs");
    for (uint32_t i = 0; i < CONST_TEXTS_MATCH_EVENT.count; ++i)
        catalog.AddText(CONST_TEXTS_MATCH_EVENT[i], StrPrintf(u"Fair Bout %u", i + 1));
    WordRun(catalog, CONST_TEXTS_MATCH_SPECIAL, u"Friendly Bout|Exhibition|Grudge Match");
    for (uint32_t i = 0; i < CONST_TEXTS_TICKET.count; ++i)
        catalog.AddText(CONST_TEXTS_TICKET[i], StrPrintf(u"Tourney Tile No. %u", i + 1));
}
