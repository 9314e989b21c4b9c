#include "Sandbox/Server/Items/Owner.h"
#include "Vq/Protocol/CharCommandMsg.h"

namespace {

bool IsCarriedOnly(const Ware& ware) { return ware.Is(SUNDRY_SATCHEL); }

bool Stacks(const Ware& onto, const Ware& ware) {
    return onto.IsLike(ware) && onto.quantity < WARE_STACK_MAX &&
           WareGetData(ware).flags & ITEM_FLAG_STACKABLE;
}

// The slot that he names; or, where he leaves that open, a stack that has room or else the first free one.
Pocket FindTarget(Belongings& mine, uint32_t bagId, uint32_t slot, const Held& held) {
    for (const bool wantsStack : {true, false})
        for (Bag& bag : mine.bags) {
            if (bagId ? bag.id != bagId : bag.type != ITEM_BAG_TYPE_BASIC || !bag.Takes(held.ware)) continue;
            if (bag.type == ITEM_BAG_TYPE_EXTRA && held.ware.kind == WARE_MATERIAL)
                return {&bag, held.ware.row};
            if (bagId && slot < bag.slots.Count()) return {&bag, slot};
            for (uint32_t i = 0; i < bag.slots.Count(); ++i) {
                const Held& there = bag.slots[i];
                if (wantsStack ? there.id != held.id && Stacks(there.ware, held.ware) : !there)
                    return {&bag, i};
            }
        }
    return {};
}

// Joins stacks, splits one, or else changes places.
Refusal Move(CPlayer& player, const Pocket& from, const Pocket& to, uint32_t quantity) {
    if (!to) return TEXT_REFUSED_NO_ROOM;
    if (&*from == &*to) return OWNER_DONE;
    if (!quantity || quantity > from->ware.quantity) return TEXT_REFUSED;
    if (from.bag->IsStored() && !player.game.desc.isOutpost) return TEXT_REFUSED_NOT_IN_TOWN;
    if (const Refusal refusal = PackingCheckPlace(player, to, from->ware); refusal != OWNER_DONE)
        return refusal;

    const bool isWhole = quantity == from->ware.quantity;
    if (Stacks(to->ware, from->ware) || (!*to && !isWhole)) {
        const uint32_t had = *to ? to->ware.quantity : 0, moved = std::min(quantity, WARE_STACK_MAX - had);
        to->ware = from->ware.Times(had + moved);
        HeldTake(*from, moved);
        return OWNER_DONE;
    }
    if (!isWhole || PackingCheckPlace(player, from, to->ware) != OWNER_DONE) return TEXT_REFUSED_NO_ROOM;
    std::swap(*from, *to);
    return OWNER_DONE;
}

Refusal MoveToBag(CPlayer& player, Belongings& mine, const Pocket& from, uint32_t bagId, uint32_t slot,
                  std::optional<uint32_t> quantity = {}) {
    if (!from || !*from) return TEXT_REFUSED;
    return Move(player, from, FindTarget(mine, bagId, slot, *from), quantity.value_or(from->ware.quantity));
}

class CPacking final : public CWorldRules {
public:
    explicit CPacking(CGameServer& server) : CWorldRules(server) {
        using Self = CPacking;
        Listen(&Self::OnMove, &Self::OnMoveQuantity, &Self::OnDestroy, &Self::OnAcceptAll, &Self::OnSetGold,
               &Self::OnEquipBag, &Self::OnUnequipBag, &Self::OnSwapBags, &Self::OnEquip, &Self::OnHeroEquip,
               &Self::OnUnequip, &Self::OnHeroUnequip, &Self::OnSwitchSet);
    }

private:
    void OnMove(CPlayer& player, const ItemMsgMove& move) {
        OwnerChange(player, [&](Belongings& mine) {
            return MoveToBag(player, mine, mine.Find(move.item), move.bag, move.slot);
        });
    }

    void OnMoveQuantity(CPlayer& player, const ItemMsgMoveQuantity& move) {
        OwnerChange(player, [&](Belongings& mine) {
            return MoveToBag(player, mine, mine.Find(move.item), move.bag, move.slot, move.quantity);
        });
    }

    void OnDestroy(CPlayer& player, const ItemMsgDestroy& destroy) {
        OwnerChange(player, [&](Belongings& mine) -> Refusal {
            if (const Bag* bag = mine.FindBagOfItem(destroy.item)) {
                if (IsCarriedOnly(bag->item.ware)) return TEXT_REFUSED_BOUND;
                if (!bag->IsEmpty()) return TEXT_REFUSED_BAG_IN_USE;
                mine.RemoveBag(*bag);
                return OWNER_DONE;
            }
            const Pocket place = mine.Find(destroy.item);
            if (place) *place = {};
            return OwnerRefuseUnless(bool(place));
        });
    }

    void OnAcceptAll(CPlayer& player, const ItemMsgAcceptAll&) {
        bool isAll = true;
        OwnerChange(player, [&](Belongings& mine) {
            Bag* aux = mine.FindBagAt(ITEM_BAG_SLOT_AUX);
            for (Pocket from = {aux, 0}; from.slot < aux->slots.Count(); ++from.slot)
                while (isAll && *from) isAll = MoveToBag(player, mine, from, 0, ITEM_SLOT_ANY) == OWNER_DONE;
            return OWNER_DONE;
        });
        if (!isAll) OwnerRefuse(player, TEXT_REFUSED_NO_ROOM);
    }

    void OnSetGold(CPlayer& player, const ItemMsgSetGold& wanted) {
        OwnerChange(player, [&](Belongings& mine) -> Refusal {
            if (!player.game.desc.isOutpost) return TEXT_REFUSED_NOT_IN_TOWN;
            if (wanted.gold > std::max(mine.gold, GOLD_CARRIED_MAX) ||
                wanted.storageGold > std::max(mine.storedGold, GOLD_STORAGE_MAX))
                return TEXT_REFUSED_TOO_RICH;
            if (uint64_t{wanted.gold} + wanted.storageGold != uint64_t{mine.gold} + mine.storedGold)
                return TEXT_REFUSED;
            mine.gold = wanted.gold;
            mine.storedGold = wanted.storageGold;
            return OWNER_DONE;
        });
    }

    void OnEquipBag(CPlayer& player, const ItemMsgEquipBag& equip) {
        OwnerChange(player, [&](Belongings& mine) -> Refusal {
            const Pocket place = OwnerReach(player, mine, equip.item);
            if (!place || WareGetData(place->ware).type != ITEM_TYPE_BAG) return TEXT_REFUSED;
            uint32_t bagSlot = equip.bagSlotPlusOne ? equip.bagSlotPlusOne - 1u : ITEM_BAG_SLOT_BASIC_FIRST;
            while (!equip.bagSlotPlusOne && mine.FindBagAt(bagSlot)) ++bagSlot;
            if (bagSlot > ITEM_BAG_SLOT_BASIC_LAST || mine.FindBagAt(bagSlot)) return TEXT_REFUSED_NO_ROOM;
            const Held bagItem = std::exchange(*place, {});
            mine.AddBag(ITEM_BAG_TYPE_BASIC, bagSlot, bagItem.ware.amount).item = bagItem;
            return OWNER_DONE;
        });
    }

    void OnUnequipBag(CPlayer& player, const ItemMsgUnequipBag& unequip) {
        OwnerChange(player, [&](Belongings& mine) -> Refusal {
            const Bag* bag = mine.FindBagOfItem(unequip.item);
            if (!bag) return TEXT_REFUSED;
            if (IsCarriedOnly(bag->item.ware)) return TEXT_REFUSED_BOUND;
            if (!bag->IsEmpty()) return TEXT_REFUSED_BAG_IN_USE;
            const Held bagItem = bag->item;
            mine.RemoveBag(*bag);
            const Pocket to = FindTarget(mine, unequip.bag, unequip.slotPlusOne - 1u, bagItem);
            if (!to || *to) return TEXT_REFUSED_NO_ROOM;
            *to = bagItem;
            return PackingCheckPlace(player, to, bagItem.ware);
        });
    }

    void OnSwapBags(CPlayer& player, const ItemMsgSwapBags& swap) {
        OwnerChange(player, [&](Belongings& mine) -> Refusal {
            Bag *first = mine.FindBagAt(swap.first), *second = mine.FindBagAt(swap.second);
            if (!first || std::max(swap.first, swap.second) > ITEM_BAG_SLOT_BASIC_LAST) return TEXT_REFUSED;
            first->bagSlot = swap.second;
            if (second) second->bagSlot = swap.first;
            for (const Bag* bag : {first, second})
                for (uint32_t slot = 0; bag && slot < bag->slots.Count(); ++slot)
                    if (const Held& held = bag->slots[slot]; held && !bag->Takes(held.ware))
                        return TEXT_REFUSED_NO_EQUIPMENT;
            return OWNER_DONE;
        });
    }

    static void Equip(CPlayer& player, InventoryId inventory, ItemId item) {
        OwnerChange(player, [&](Belongings& mine) -> Refusal {
            const Pocket from = OwnerReach(player, mine, item);
            Bag* worn = mine.FindBagAt(ITEM_BAG_SLOTS, inventory);
            if (!from || !worn || WareGetEquipSlot(from->ware) == ITEM_EQUIP_NONE) return TEXT_REFUSED;
            return Move(player, from, {worn, WareGetEquipSlot(from->ware)}, 1);
        });
    }
    void OnEquip(CPlayer& player, const CharMsgItemEquip& equip) { Equip(player, INVENTORY_OWN, equip.item); }
    void OnHeroEquip(CPlayer& player, const CharMsgHeroItemEquip& equip) {
        Equip(player, OwnerFindHero(player, equip.agent), equip.item);
    }

    static void Unequip(CPlayer& player, InventoryId inventory, const CharMsgUnequipping& move) {
        OwnerChange(player, [&](Belongings& mine) {
            return MoveToBag(player, mine, {mine.FindBagAt(ITEM_BAG_SLOTS, inventory), move.slot}, move.bag,
                             move.place);
        });
    }
    void OnUnequip(CPlayer& player, const CharMsgItemUnequip& unequip) {
        Unequip(player, INVENTORY_OWN, unequip.move);
    }
    void OnHeroUnequip(CPlayer& player, const CharMsgHeroItemUnequip& unequip) {
        Unequip(player, OwnerFindHero(player, unequip.agent), unequip.move);
    }

    void OnSwitchSet(CPlayer& player, const CharMsgWeaponSetSwitch& wanted) {
        if (wanted.set >= ITEM_PLAYER_EQUIP_SETS) return;
        const bool isDone = OwnerChange(player, [&](Belongings& mine) -> Refusal {
            mine.activeSet = wanted.set;
            for (const uint32_t hand : {ITEM_EQUIP_PRIMARY_HAND, ITEM_EQUIP_SECONDARY_HAND}) {
                Held& held = mine.GetWorn().slots[hand];
                const Pocket place = mine.Find(mine.sets[wanted.set][hand]);
                if (!place && !held) continue;
                Held* other = place ? &*place : mine.FindFree(held.ware);
                if (!other) return TEXT_REFUSED_NO_ROOM;
                std::swap(held, *other);
            }
            return OWNER_DONE;
        });
        if (!isDone) MsgConnSend(player, ItemMsgRefused{ITEM_REFUSED_WEAPON_SET, wanted.set});
    }
};

}  // namespace

Refusal PackingCheckPlace(CPlayer& player, const Pocket& place, const Ware& ware) {
    if (!ware) return OWNER_DONE;
    if (place.bag->IsStored() && !player.game.desc.isOutpost) return TEXT_REFUSED_NOT_IN_TOWN;
    // Other characters of the account get at what is stored.
    if (place.bag->IsStored() && ware.marks & WARE_CUSTOMIZED) return TEXT_REFUSED_BOUND;
    switch (place.bag->type) {
        case ITEM_BAG_TYPE_AUX: return TEXT_REFUSED;
        case ITEM_BAG_TYPE_EXTRA:
            return OwnerRefuseUnless(ware.kind == WARE_MATERIAL && ware.row == place.slot);
        case ITEM_BAG_TYPE_EQUIP: break;
        default: return OwnerRefuseUnless(place.bag->Takes(ware), TEXT_REFUSED_NO_EQUIPMENT);
    }
    if (WareGetEquipSlot(ware) != place.slot) return TEXT_REFUSED;
    // Heroes are dressed for good, but for matches.
    if (place.bag->inventory != INVENTORY_OWN)
        return OwnerRefuseUnless(place.slot <= ITEM_EQUIP_SECONDARY_HAND || ware.kind == WARE_PVP);
    const uint32_t profession = WareGetFacts(ware).profession;
    return OwnerRefuseUnless(
        profession == CHAR_PROFESSION_ANY || profession == player.profile.GetProfession(),
        TEXT_REFUSED_OTHER_CRAFT);
}

void PackingAddRules(CGameServer& server) { server.AddRules<CPacking>(); }
