// The order of the characters' cards. The preference SlotOrder stores the places that the player has chosen.
// On the interactive thread.
//
//     for (const UiSlot& slot : UiSlotsArrange(UiSlotsGetCharacters(), UiSlotsGetCount(), UI_SORT_BY_SLOT)) ...
//     UiSlotOrderInsert(name, slot);              // once the new character exists
#pragma once

#include <optional>
#include <string>

#include "Base/Rtl/Array.h"
#include "Net/Auth/NetTypes.h"
#include "Vq/Mission/MsnSummary.h"

// Values of the preference CharSortOrder.
enum EUiSort : int32_t { UI_SORT_BY_SLOT, UI_SORT_BY_NAME, UI_SORT_PVP_FIRST, UI_SORTS };

using UiSlot = std::optional<NetCharacterInfo>;  // nothing for a free slot

// The account's characters except deleted ones.
TArray<NetCharacterInfo> UiSlotsGetCharacters();
// Nothing when the summary can't be used. Leaves out armour that doesn't exist.
std::optional<CharacterSummary> UiSlotsReadSummary(const NetCharacterInfo& character);
// How many characters the account may have.
uint32_t UiSlotsGetCount();
// All characters, with free slots up to `slotCount`. Corrects a stored order that doesn't fit them.
TArray<UiSlot> UiSlotsArrange(TArray<NetCharacterInfo> characters, uint32_t slotCount, EUiSort sort);

// For changes that the server has confirmed, whether or not the account's list shows them yet. Other cards
// keep their places. If the slot is taken, the first free one is used.
void UiSlotOrderInsert(std::u16string_view name, uint32_t slot);
void UiSlotOrderRemove(std::u16string_view name);
void UiSlotOrderRename(std::u16string_view oldName, std::u16string_view newName);
