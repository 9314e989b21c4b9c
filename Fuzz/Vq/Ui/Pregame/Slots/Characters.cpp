// A stored order, and a list of characters with their summaries: each keeps a card in every order.
#include <set>

#include "Base/Rtl/ByteCursor.h"
#include "Fuzz/Fuzz.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Pregame/Slots/UiSlotOrder.h"

constexpr size_t ORDER_BYTES = 8, RECORD_BYTES = 43;

std::vector<ByteArray> FuzzSeeds() {
    ByteWriter seed;
    seed.Write(uint64_t{0x020103});
    for (const char letter : {'A', 'B'}) {
        seed.Write(letter);
        for (const std::byte byte : MissionCliEncodeCharacterSummary({.items = {{1, 2, 3}}}))
            seed.Write(byte);
    }
    return {ByteArray(seed.Bytes())};
}

void FuzzInput(std::span<const std::byte> input) {
    if (input.size() < ORDER_BYTES) return;
    char16_t order[ORDER_BYTES / 2 + 1] = {};
    std::memcpy(order, input.data(), ORDER_BYTES);
    TArray<NetCharacterInfo> characters;
    std::set<char16_t> names;
    for (input = input.subspan(ORDER_BYTES); !input.empty();) {
        const auto record = input.first(std::min(input.size(), RECORD_BYTES));
        input = input.subspan(record.size());
        const auto letter = static_cast<char16_t>(u'A' + static_cast<char16_t>(record[0]));
        names.insert(letter);
        characters.Add({.name = std::u16string(1, letter), .summary = record.subspan(1)});
    }
    for (const EUiSort sort : {UI_SORT_BY_SLOT, UI_SORT_BY_NAME, UI_SORT_PVP_FIRST}) {
        PrefSetString(PREF_STRING_SLOT_ORDER, order);
        std::set<char16_t> shown;
        for (const UiSlot& slot : UiSlotsArrange(characters, 4, sort))
            if (slot) shown.insert(slot->name.View()[0]);
        ASSERT(shown == names);
    }
}
