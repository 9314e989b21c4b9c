#include <gtest/gtest.h>

#include "Engine/Event/EventContext.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Pregame/Slots/UiSlotOrder.h"

namespace {

// A character for each letter.
TArray<NetCharacterInfo> MakeCharacters(std::u16string_view letters) {
    TArray<NetCharacterInfo> characters;
    for (const char16_t letter : letters) characters.Add({.id = {}, .name = std::u16string(1, letter)});
    return characters;
}

std::u16string Spell(const TArray<UiSlot>& slots) {
    std::u16string letters;
    for (const UiSlot& slot : slots) letters += slot ? slot->name.View() : u"-";
    return letters;
}

}  // namespace

TEST(SlotOrder, PlacesCardsAndMendsWhatDoesNotFit) {
    const struct {
        std::u16string_view names, stored, cards, storedAfter;
    } cases[] = {
        {u"BA", u"\x0103", u"B-A-", u"\x0103"},          {u"CAB", u"", u"ABC-", u""},
        {u"ABC", u"\x0103", u"BCA-", u"\x0103"},          // one is new
        {u"ABC", u"\x0909\x01", u"CAB-", u"\x0302\x01"},  // beyond the end
        {u"AB", u"\x0404", u"B--A", u"\x0104"},           // taken
        {u"EDCBA", u"\x05", u"BCDEA", u"\x05"},           // more than there are slots
    };
    for (const auto& [names, stored, cards, storedAfter] : cases) {
        PrefSetString(PREF_STRING_SLOT_ORDER, stored);
        EXPECT_EQ(Spell(UiSlotsArrange(MakeCharacters(names), 4, UI_SORT_BY_SLOT)), cards);
        EXPECT_EQ(PrefGetString(PREF_STRING_SLOT_ORDER), storedAfter);
    }
}

TEST(SlotOrder, PvpComesFirstAndTheUnusableLast) {
    TArray<NetCharacterInfo> characters = MakeCharacters(u"EDCBA");
    for (const auto& [index, isPvp] : {std::pair{0u, true}, {1, false}, {2, true}, {3, false}})
        characters[index].summary =
            std::span<const std::byte>(MissionCliEncodeCharacterSummary({.isPvp = isPvp}));
    EXPECT_EQ(Spell(UiSlotsArrange(characters, 6, UI_SORT_PVP_FIRST)), u"CEBDA-");
}

TEST(SlotOrder, ANewCharacterTakesHisSlotWhetherOrNotHeIsListedYet) {
    EventContext context({.interactive = true});
    const EventScope scope(context);
    for (const std::u16string_view listed : {u"B", u"AB"})
        for (const auto& [stored, slot, cards] :
             {std::tuple{u"", 1u, u"BA"}, {u"\x02", 1, u"AB"}, {u"", 9, u"BA"}}) {
            CNetRecording net;
            net.PostCharacters(MakeCharacters(listed));
            context.Step();
            PrefSetString(PREF_STRING_SLOT_ORDER, stored);
            UiSlotOrderInsert(u"A", slot);
            EXPECT_EQ(Spell(UiSlotsArrange(MakeCharacters(u"AB"), 2, UI_SORT_BY_SLOT)), cards);
        }
}
