// The item client's state in a context.
#pragma once

#include "Base/Rtl/Prop.h"
#include "Vq/Item/Cli/ItemFiles.h"
#include "Vq/Item/Cli/ItemGround.h"
#include "Vq/Item/Cli/ItemInventories.h"
#include "Vq/Item/Cli/ItemMarket.h"

struct ItemCliContext {
    CItemTable items;
    CItemInventories inventories{items};
    CItemGround ground{items};
    CItemFiles files;
    CItemMarket market;
    // Indexed by book and page. Kept when a game ends.
    std::map<std::pair<uint32_t, uint32_t>, ItemBookPageTexts> bookTexts;
};

inline ItemCliContext& ItemContextGet() { return PropContextGet()->Get<ItemCliContext>(PROP_SLOT_ITEM); }
