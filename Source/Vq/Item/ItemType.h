// Rules for item types: equipment slots, names, and suitable upgrades. Constant: any thread may call.
#pragma once

#include "Engine/Text/CodedString.h"
#include "Vq/Const/ConstItemCode.h"
#include "Vq/Item/ItemData.h"

// Both accept any number.
EItemEquipSlot ItemTypeGetEquipSlot(uint32_t type);
uint32_t ItemTypeGetSlotBit(uint32_t type);  // 0 if it can't be worn
// The plural name. TEXT_ID_NONE for types that players never see.
TextId ItemTypeGetText(uint32_t type);

// Whether an upgrade for `target`, which is a type or a group of types, fits an item of this type.
bool ItemTypeAcceptsUpgrade(uint32_t target, uint32_t type);
// Whether the item has the place that the component's flags require. `isStrict` adds checks that only make
// sense for an existing item.
bool ItemTypeAcceptsComponent(uint32_t componentFlags, uint32_t type, uint32_t itemFlags, bool isStrict);
// Both checks for an existing component and item. The caller must compare their professions.
bool ItemComponentFits(const ItemData& component, ItemCodes componentCodes, const ItemData& item);

// Formats an amount in platinum (a thousand gold) and gold. On the interactive thread.
CodedView ItemFormatGold(uint64_t amount, bool isLong);
