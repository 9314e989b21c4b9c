#include "Sandbox/Server/Items/Belongings.h"

namespace {

template <class Fits>
Bag* FindIf(TArray<Bag>& bags, Fits fits) {
    const auto found = std::ranges::find_if(bags, fits);
    return found == bags.end() ? nullptr : &*found;
}

bool IsBasic(const Bag& bag) { return bag.type == ITEM_BAG_TYPE_BASIC; }

}  // namespace

void HeldTake(Held& held, uint32_t quantity) {
    ASSERT(quantity <= held.ware.quantity);
    held.ware = held.ware.Times(held.ware.quantity - quantity);
    if (!held.ware.quantity) held = {};
}

bool Bag::Takes(const Ware& ware) const {
    return type != ITEM_BAG_TYPE_BASIC || bagSlot != ITEM_BAG_SLOT_BASIC_LAST ||
           WareGetEquipSlot(ware) != ITEM_EQUIP_NONE;
}

Held* Bag::FindFree() {
    const auto found = std::ranges::find(slots, false, &Held::operator bool);
    return found == slots.end() ? nullptr : &*found;
}

void Bag::Fill(Ware& ware, bool mayBeginStack) {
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

Bag* Belongings::FindBag(uint32_t id) {
    return FindIf(bags, [&](const Bag& bag) { return bag.id == id; });
}

Bag* Belongings::FindBagAt(uint32_t bagSlot, InventoryId inventory) {
    return FindIf(bags, [&](const Bag& bag) { return bag.bagSlot == bagSlot && bag.inventory == inventory; });
}

Bag* Belongings::FindBagOfItem(ItemId bagItem) {
    return FindIf(bags, [&](const Bag& bag) { return bagItem && bag.item.id == bagItem; });
}

Bag& Belongings::AddBag(EItemBagType type, uint32_t bagSlot, uint32_t slotCount, InventoryId inventory) {
    uint32_t id = 1;
    while (FindBag(id)) ++id;
    bags.Add({id, inventory, type, bagSlot});
    bags.Top().slots.SetCount(slotCount);
    return bags.Top();
}

void Belongings::RemoveBag(const Bag& bag) { bags.RemoveAt(static_cast<size_t>(&bag - bags.data())); }

Pocket Belongings::Find(ItemId item) {
    for (Bag& bag : bags)
        for (uint32_t slot = 0; slot < bag.slots.Count(); ++slot)
            if (item && bag.slots[slot].id == item) return {&bag, slot};
    return {};
}

Held* Belongings::FindFree(const Ware& forWare) {
    Bag* bag =
        FindIf(bags, [&](Bag& each) { return IsBasic(each) && each.Takes(forWare) && each.FindFree(); });
    return bag ? bag->FindFree() : nullptr;
}

bool Belongings::Add(Ware ware) {
    if (ware.kind == WARE_GOLD) return AddGold(ware.amount);
    for (const bool mayBeginStack : {false, true})
        for (Bag& bag : bags)
            if (IsBasic(bag) && ware.quantity && bag.Takes(ware)) bag.Fill(ware, mayBeginStack);
    return !ware.quantity;
}

uint32_t Belongings::Count(const Ware& like) const {
    uint32_t count = 0;
    for (const Bag& bag : bags)
        for (const Held& held : bag.slots)
            if (IsBasic(bag) && held.ware.IsLike(like)) count += held.ware.quantity;
    return count;
}

bool Belongings::Take(const Ware& ware) {
    uint32_t wanted = ware.quantity;
    for (Bag& bag : bags)
        for (Held& held : bag.slots) {
            if (!IsBasic(bag) || !held.ware.IsLike(ware)) continue;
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
    FindBagAt(ITEM_BAG_SLOT_AUX)->Fill(ware, true);
    for (Bag& bag : bags)
        if (bag.type == ITEM_BAG_TYPE_STORAGE && ware.quantity && !(ware.marks & WARE_CUSTOMIZED))
            bag.Fill(ware, true);
    return !ware.quantity;
}

void Belongings::Settle(ItemId& lastId) {
    const auto number = [&](Held& held) {
        if (held && !held.id) held.id = ++lastId;
    };
    std::ranges::stable_sort(bags, {}, [](const Bag& bag) { return std::pair(bag.inventory, bag.bagSlot); });
    number(bundle);
    for (Bag& bag : bags) {
        number(bag.item);
        std::ranges::for_each(bag.slots, number);
    }
    for (WeaponSet& set : sets)
        for (ItemId& item : set)
            if (const Pocket place = Find(item); !place.IsIn(ITEM_BAG_TYPE_BASIC) && place.bag != &GetWorn())
                item = 0;
    sets[activeSet] = {GetWorn().slots[ITEM_EQUIP_PRIMARY_HAND].id,
                       GetWorn().slots[ITEM_EQUIP_SECONDARY_HAND].id};
}
