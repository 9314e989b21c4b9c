#include "Sandbox/Server/Items/Belongings.h"

namespace {

template <class Fits>
Sack* FindIf(TArray<Sack>& sacks, Fits fits) {
    const auto found = std::ranges::find_if(sacks, fits);
    return found == sacks.end() ? nullptr : &*found;
}

bool IsBasic(const Sack& sack) { return sack.type == ITEM_BAG_TYPE_BASIC; }

}  // namespace

void HeldTake(Held& held, uint32_t quantity) {
    ASSERT(quantity <= held.ware.quantity);
    held.ware = held.ware.Times(held.ware.quantity - quantity);
    if (!held.ware.quantity) held = {};
}

bool Sack::Takes(const Ware& ware) const {
    return type != ITEM_BAG_TYPE_BASIC || bagSlot != ITEM_BAG_SLOT_BASIC_LAST ||
           WareGetEquipSlot(ware) != ITEM_EQUIP_NONE;
}

Held* Sack::FindFree() {
    const auto found = std::ranges::find(slots, false, &Held::operator bool);
    return found == slots.end() ? nullptr : &*found;
}

void Sack::Fill(Ware& ware, bool mayBeginStack) {
    const uint32_t stackMax = WareGetData(ware).flags & ITEM_FLAG_STACKABLE ? WARE_STACK_MAX : 1;
    const auto pourInto = [&](Held& held) {
        const uint32_t had = held ? held.ware.quantity : 0,
                       more = std::min<uint32_t>(ware.quantity, stackMax - had);
        held.ware = ware.Times(had + more);
        ware = ware.Times(ware.quantity - more);
    };
    for (Held& held : slots)
        if (held.ware.IsLike(ware)) pourInto(held);
    for (Held& held : slots)
        if (mayBeginStack && ware.quantity && !held) pourInto(held);
}

Sack* Belongings::FindSack(uint32_t id) {
    return FindIf(sacks, [&](const Sack& sack) { return sack.id == id; });
}

Sack* Belongings::FindSackAt(uint32_t bagSlot, InventoryId inventory) {
    return FindIf(sacks,
                  [&](const Sack& sack) { return sack.bagSlot == bagSlot && sack.inventory == inventory; });
}

Sack* Belongings::FindSackOfItem(ItemId bagItem) {
    return FindIf(sacks, [&](const Sack& sack) { return bagItem && sack.item.id == bagItem; });
}

Sack& Belongings::AddSack(EItemBagType type, uint32_t bagSlot, uint32_t slotCount, InventoryId inventory) {
    uint32_t id = 1;
    while (FindSack(id)) ++id;
    sacks.Add({id, inventory, type, bagSlot});
    sacks.Top().slots.SetCount(slotCount);
    return sacks.Top();
}

void Belongings::RemoveSack(const Sack& sack) { sacks.RemoveAt(static_cast<size_t>(&sack - sacks.data())); }

Pocket Belongings::Find(ItemId item) {
    for (Sack& sack : sacks)
        for (uint32_t slot = 0; slot < sack.slots.Count(); ++slot)
            if (item && sack.slots[slot].id == item) return {&sack, slot};
    return {};
}

Held* Belongings::FindFree(const Ware& forWare) {
    Sack* sack =
        FindIf(sacks, [&](Sack& each) { return IsBasic(each) && each.Takes(forWare) && each.FindFree(); });
    return sack ? sack->FindFree() : nullptr;
}

bool Belongings::Add(Ware ware) {
    if (ware.kind == WARE_GOLD) return AddGold(ware.amount);
    for (const bool mayBeginStack : {false, true})
        for (Sack& sack : sacks)
            if (IsBasic(sack) && ware.quantity && sack.Takes(ware)) sack.Fill(ware, mayBeginStack);
    return !ware.quantity;
}

uint32_t Belongings::Count(const Ware& like) const {
    uint32_t count = 0;
    for (const Sack& sack : sacks)
        for (const Held& held : sack.slots)
            if (IsBasic(sack) && held.ware.IsLike(like)) count += held.ware.quantity;
    return count;
}

bool Belongings::Take(const Ware& ware) {
    uint32_t wanted = ware.quantity;
    for (Sack& sack : sacks)
        for (Held& held : sack.slots) {
            if (!IsBasic(sack) || !held.ware.IsLike(ware)) continue;
            const uint32_t taken = std::min<uint32_t>(wanted, held.ware.quantity);
            HeldTake(held, taken);
            wanted -= taken;
        }
    return !wanted;
}

bool Belongings::AddGold(int64_t amount) {
    // Whoever has more from earlier days can still spend it.
    if (gold + amount < 0 || (amount > 0 && gold + amount > GOLD_CARRIED_MAX)) return false;
    gold = static_cast<uint32_t>(gold + amount);
    return true;
}

bool Belongings::Receive(Ware ware) {
    if (ware.kind == WARE_GOLD) {
        const auto pourInto = [&](uint32_t& purse, uint32_t most) {
            const uint32_t more = std::min(ware.amount, most - std::min(purse, most));
            purse += more;
            ware.amount -= more;
        };
        pourInto(gold, GOLD_CARRIED_MAX);
        pourInto(storedGold, GOLD_STORAGE_MAX);
        return !ware.amount;
    }
    Belongings tried = *this;
    if (tried.Add(ware)) {
        *this = std::move(tried);
        return true;
    }
    FindSackAt(ITEM_BAG_SLOT_AUX)->Fill(ware, true);
    for (Sack& sack : sacks)
        if (sack.type == ITEM_BAG_TYPE_STORAGE && ware.quantity && !(ware.marks & WARE_CUSTOMIZED))
            sack.Fill(ware, true);
    return !ware.quantity;
}

void Belongings::Settle(ItemId& lastId) {
    const auto number = [&](Held& held) {
        if (held && !held.id) held.id = ++lastId;
    };
    std::ranges::stable_sort(sacks, {},
                             [](const Sack& sack) { return std::pair(sack.inventory, sack.bagSlot); });
    number(bundle);
    for (Sack& sack : sacks) {
        number(sack.item);
        std::ranges::for_each(sack.slots, number);
    }
    for (WeaponSet& set : sets)
        for (ItemId& item : set)
            if (const Pocket place = Find(item); !place.IsIn(ITEM_BAG_TYPE_BASIC) && place.sack != &GetWorn())
                item = 0;
    sets[activeSet] = {GetWorn().slots[ITEM_EQUIP_PRIMARY_HAND].id,
                       GetWorn().slots[ITEM_EQUIP_SECONDARY_HAND].id};
}
