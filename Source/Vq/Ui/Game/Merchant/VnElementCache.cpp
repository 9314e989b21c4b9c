#include "Vq/Ui/Game/Merchant/VnElementCache.h"

void CVnElementCache::Read() {
    for (TArray<Stack>& stacks : m_stacks) stacks.Clear();
    for (uint32_t bag = 0; ItemCliIsBasicBagSlot(bag); ++bag)
        for (const ItemId item : ItemCliBagGetItems(bag)) {
            if (!item || ItemCliGetData(item).type != ITEM_TYPE_MATERIAL) continue;
            const uint32_t element = ItemCliGetElement(item);
            if (element < ITEM_ELEMENTS) m_stacks[element].Add({item, ItemCliGetQuantity(item)});
        }
    for (TArray<Stack>& stacks : m_stacks) std::ranges::stable_sort(stacks, {}, &Stack::quantity);
}

uint64_t CVnElementCache::GetTotal(uint32_t element) const {
    uint64_t total = 0;
    if (element < ITEM_ELEMENTS)
        for (const Stack& stack : m_stacks[element]) total += stack.quantity;
    return total;
}

TArray<ItemId> CVnElementCache::Take(uint32_t element, uint64_t needed) const {
    TArray<ItemId> taken;
    if (element >= ITEM_ELEMENTS) return taken;
    uint64_t sum = 0;
    for (const Stack& stack : m_stacks[element]) {
        if (sum >= needed) break;
        taken.Add(stack.item);
        sum += stack.quantity;
    }
    return taken;
}
