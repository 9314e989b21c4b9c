// The rules of the item types: where each is worn, what it is called and which upgrades it takes. Constant,
// so any thread may ask.
#pragma once

#include "Engine/Text/CodedString.h"
#include "Vq/Const/ConstItemCode.h"
#include "Vq/Item/ItemData.h"

// These two take any number.
EItemEquipSlot ItemTypeGetEquipSlot(uint32_t type);
uint32_t ItemTypeGetSlotBit(uint32_t type);  // 0 for what isn't worn
// In the plural. TEXT_ID_NONE for those that players never see.
TextId ItemTypeGetText(uint32_t type);

// Whether an upgrade that is meant for `target`, a type or a group of them, fits an item of the type.
bool ItemTypeAcceptsUpgrade(uint32_t target, uint32_t type);
// Whether the item has the place that the component's flags ask for. `isStrict` also asks what only a real
// item can answer.
bool ItemTypeAcceptsComponent(uint32_t componentFlags, uint32_t type, uint32_t itemFlags, bool isStrict);
// Both together, for a real component and item. Their professions are the caller's to compare.
bool ItemComponentFits(const ItemData& component, ItemCodes componentCodes, const ItemData& item);

// In platinum, which is a thousand, and gold. On the interactive thread.
CodedView ItemFormatGold(uint64_t amount, bool isLong);
