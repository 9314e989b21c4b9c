// The crafting materials in the player's bags, by their element, as they were at the last Read. Each crafting
// page has a cache.
//
//     m_elements.Read();
//     if (m_elements.GetTotal(element) >= needed) given.Append(m_elements.Take(element, needed));
#pragma once

#include <array>

#include "Vq/Item/Cli/ItemCli.h"

class CVnElementCache {
public:
    void Read();

    uint64_t GetTotal(uint32_t element) const;
    // Whole stacks, the smallest first, until they are enough or run out.
    TArray<ItemId> Take(uint32_t element, uint64_t needed) const;

private:
    struct Stack {
        ItemId item;
        uint32_t quantity;
    };
    std::array<TArray<Stack>, ITEM_ELEMENTS> m_stacks;  // by quantity, equal ones as they lie in the bags
};
