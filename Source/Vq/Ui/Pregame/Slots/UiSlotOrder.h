// The order of the characters' cards. The preference SlotOrder keeps the places that the player has given
// them. On the interactive thread.
//
//     for (const UiSlot& slot : UiSlotsArrange(UiSlotsGetCharacters(), UiSlotsGetCount(), UI_SORT_BY_SLOT)) ...
//     UiSlotOrderInsert(name, slot);              // once the new character exists
#pragma once

#include <optional>
#include <string>

#include "Base/Rtl/Array.h"
#include "Net/Auth/NetTypes.h"
#include "Vq/Mission/MsnSummary.h"

// The values of the preference CharSortOrder.
enum EUiSort : int32_t { UI_SORT_BY_SLOT, UI_SORT_BY_NAME, UI_SORT_PVP_FIRST, UI_SORTS };

using UiSlot = std::optional<NetCharacterInfo>;  // none for a free one

// The account's characters, without the deleted ones.
TArray<NetCharacterInfo> UiSlotsGetCharacters();
// Nothing for a summary that can't be used, also because it names armour that doesn't exist.
std::optional<CharacterSummary> UiSlotsReadSummary(const NetCharacterInfo& character);
// How many it may have.
uint32_t UiSlotsGetCount();
// All the characters, and free slots up to the count. A preference that doesn't fit them is mended.
TArray<UiSlot> UiSlotsArrange(TArray<NetCharacterInfo> characters, uint32_t slotCount, EUiSort sort);

// After each of these has happened on the server, whether or not the account's list shows it yet. No other
// card moves. A slot that is taken gives the first free one.
void UiSlotOrderInsert(std::u16string_view name, uint32_t slot);
void UiSlotOrderRemove(std::u16string_view name);
void UiSlotOrderRename(std::u16string_view oldName, std::u16string_view newName);
