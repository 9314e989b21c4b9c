#include "Vq/Ui/Pregame/Slots/UiSlotOrder.h"

#include <map>

#include "Vq/Composite/Data/CpsData.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Common/UiChSummary.h"

// The preference has a byte for each character, sorted by name: the place of the character's card, plus 1.
// Each UTF-16 unit of the string holds two bytes, the lower one first.

namespace {

constexpr uint32_t SLOTS_MAX = 255;

using Places = std::map<std::u16string, uint32_t, std::less<>>;

TArray<uint32_t> ReadStored() {
    TArray<uint32_t> stored;
    for (const char16_t unit : PrefGetString(PREF_STRING_SLOT_ORDER))
        for (const uint32_t byte : {unit & 0xFFu, uint32_t{unit} >> 8}) {
            if (!byte) return stored;
            stored.Add(byte - 1);
        }
    return stored;
}

void Store(const Places& places) {
    std::u16string units;
    for (bool isLower = true; const auto& [name, place] : places) {
        if (place >= SLOTS_MAX) break;
        if (isLower) units += u'\0';
        units.back() |= static_cast<char16_t>((place + 1) << (isLower ? 0 : 8));
        isLower = !isLower;
    }
    PrefSetString(PREF_STRING_SLOT_ORDER, units);
}

// Gives each name its stored place, or else the first free one. False when a stored place doesn't fit.
bool Resolve(Places& places, size_t slotCount) {
    constexpr uint32_t none = ~0u;
    const TArray<uint32_t> stored = ReadStored();
    std::vector<bool> isTaken(std::max(slotCount, places.size()));
    bool fits = true;
    for (size_t index = 0; auto& [name, place] : places) {
        place = none;
        if (index == stored.size()) continue;
        if (const uint32_t wanted = stored[index++]; wanted < isTaken.size() && !isTaken[wanted])
            isTaken[place = wanted] = true;
        else
            fits = false;
    }
    for (uint32_t free = 0; auto& [name, place] : places) {
        if (place != none) continue;
        while (isTaken[free]) ++free;
        place = free++;
    }
    return fits;
}

Places GetNames(std::span<const NetCharacterInfo> characters) {
    Places places;
    for (const NetCharacterInfo& character : characters)
        places.emplace(std::u16string_view(character.name), 0);
    return places;
}

// The places before `gone` was removed and `come` was added. Either name may be empty.
Places GetPlacesBefore(std::u16string_view gone, std::u16string_view come) {
    Places places = GetNames(UiSlotsGetCharacters());
    places.erase(std::u16string(come));
    if (!gone.empty()) places.emplace(gone, 0);
    Resolve(places, UiSlotsGetCount());
    return places;
}

TArray<UiSlot> ArrangeBySlot(std::span<const NetCharacterInfo> characters, size_t slotCount) {
    Places places = GetNames(characters);
    if (!Resolve(places, slotCount)) Store(places);
    TArray<UiSlot> slots;
    slots.SetCount(std::max(slotCount, places.size()));
    for (const NetCharacterInfo& character : characters)
        slots[places.find(std::u16string_view(character.name))->second] = character;
    return slots;
}

}  // namespace

TArray<NetCharacterInfo> UiSlotsGetCharacters() {
    TArray<NetCharacterInfo> characters;
    for (size_t index = 0; const auto character = NetGameClientGetCharacter(index); ++index)
        if (!character->isDeleted && !character->name.IsEmpty()) characters.Add(*character);
    return characters;
}

std::optional<CharacterSummary> UiSlotsReadSummary(const NetCharacterInfo& character) {
    auto summary = UiChSummaryRead(character.summary);
    if (!summary) return {};
    for (const SummaryItem& item : std::exchange(summary->items, {}))
        if (CpsIsItemComposite(item.compositeId)) summary->items.Add(item);
    return summary;
}

uint32_t UiSlotsGetCount() {
    constexpr uint32_t included = 2;
    return included +
           std::min(NetGameClientGetAccountItemCount(NET_ACCOUNT_ITEM_CHARACTER_SLOT), SLOTS_MAX - included);
}

TArray<UiSlot> UiSlotsArrange(TArray<NetCharacterInfo> characters, uint32_t slotCount, EUiSort sort) {
    if (sort == UI_SORT_BY_SLOT) return ArrangeBySlot(characters, slotCount);
    std::ranges::sort(characters, {}, [&](const NetCharacterInfo& character) {
        enum { PVP, OTHER, UNUSABLE } group = OTHER;
        if (sort == UI_SORT_PVP_FIRST) {
            const auto summary = UiSlotsReadSummary(character);
            group = !summary ? UNUSABLE : summary->isPvp ? PVP : OTHER;
        }
        return std::pair(group, std::u16string_view(character.name));
    });
    TArray<UiSlot> slots;
    slots.SetCount(std::max<size_t>(slotCount, characters.size()));
    std::ranges::copy(characters, slots.begin());
    return slots;
}

void UiSlotOrderInsert(std::u16string_view name, uint32_t slot) {
    Places places = GetPlacesBefore({}, name);
    const auto isTaken = [&] { return std::ranges::count(places, slot, &Places::value_type::second) != 0; };
    if (slot >= UiSlotsGetCount() || isTaken())
        for (slot = 0; isTaken();) ++slot;
    places.emplace(name, slot);
    Store(places);
}

void UiSlotOrderRemove(std::u16string_view name) {
    Places places = GetPlacesBefore(name, {});
    places.erase(std::u16string(name));
    Store(places);
}

void UiSlotOrderRename(std::u16string_view oldName, std::u16string_view newName) {
    Places places = GetPlacesBefore(oldName, newName);
    auto entry = places.extract(std::u16string(oldName));
    if (!entry) return;
    entry.key() = newName;
    places.insert(std::move(entry));
    Store(places);
}
