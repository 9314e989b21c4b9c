#include <map>

#include "Sandbox/Server/Items/Belongings.h"

namespace {

// Follows what the client has, message by message.
class CTeller {
public:
    CTeller(IMsgConn& to, std::u16string_view owner, Belongings known, const Belongings& now)
        : m_to(to), m_owner(owner), m_known(std::move(known)), m_now(now) {}

    TArray<ItemId> Tell() {
        const bool setsDiffer = m_known.sets != m_now.sets;
        if (m_known.bags.IsEmpty()) Send(ItemMsgInventoryCreate{INVENTORY_OWN, false});
        if (m_known.activeSet != m_now.activeSet) Send(ItemMsgActiveSet{INVENTORY_OWN, m_now.activeSet});
        TellWares();
        for (const Bag& bag : m_now.bags) TellBag(bag);
        for (const Bag& bag : m_now.bags)
            for (uint32_t slot = 0; slot < bag.slots.Count(); ++slot) TellSlot(bag, slot, false);
        for (const Bag& bag : m_now.bags)
            for (uint32_t slot = 0; slot < bag.slots.Count(); ++slot) TellSlot(bag, slot, true);
        // On the way the client may have changed any of them by itself.
        if (setsDiffer || m_hasSwapped)
            for (uint32_t set = 0; set < ITEM_PLAYER_EQUIP_SETS; ++set)
                Send(ItemMsgWeaponSet{INVENTORY_OWN, set, m_now.sets[set][0], m_now.sets[set][1]});
        const bool isHandedOver = m_known.bundleHolder != m_now.bundleHolder;
        if (isHandedOver) Send(ItemMsgSetBundle{m_known.bundleHolder, 0});
        if (isHandedOver || m_known.bundle.id != m_now.bundle.id)
            Send(ItemMsgSetBundle{m_now.bundleHolder, m_now.bundle.id});
        TellGold<ItemMsgGoldAdd, ItemMsgGoldSubtract>(m_known.gold, m_now.gold);
        TellGold<ItemMsgStorageGoldAdd, ItemMsgStorageGoldSubtract>(m_known.storedGold, m_now.storedGold);
        return m_gone;
    }

private:
    void Send(const auto& message) { MsgConnSend(m_to, message); }

    static std::map<ItemId, Ware> ListWares(const Belongings& belongings) {
        std::map<ItemId, Ware> wares = {{belongings.bundle.id, belongings.bundle.ware}};
        for (const Bag& bag : belongings.bags) {
            wares[bag.item.id] = bag.item.ware;
            for (const Held& held : bag.slots) wares[held.id] = held.ware;
        }
        wares.erase(0);
        return wares;
    }

    void TellWares() {
        const auto before = ListWares(m_known), after = ListWares(m_now);
        for (const auto& [id, ware] : before) {
            if (after.contains(id)) continue;
            m_gone.Add(id);
            if (const Bag* bag = m_known.FindBagOfItem(id)) Send(ItemMsgBagRemove{bag->inventory, bag->id});
            if (const Pocket place = m_known.Find(id)) {
                Send(ItemMsgRemoved{place.bag->inventory, id});
                *place = {};
            }
        }
        for (const auto& [id, ware] : after) {
            const auto old = before.find(id);
            if (old == before.end() || !old->second.IsLike(ware))
                WareDescribe(m_to, id, ware, m_owner);
            else if (old->second != ware)
                Send(ItemMsgSetQuantity{id, ware.quantity});
        }
    }

    void TellBag(const Bag& bag) {
        const auto slotCount = static_cast<uint8_t>(bag.slots.Count());
        if (Bag* known = m_known.FindBag(bag.id)) {
            if (known->bagSlot == bag.bagSlot) return;
            Send(ItemMsgBagsSwapped{bag.inventory, known->bagSlot, bag.bagSlot});
            if (Bag* other = m_known.FindBagAt(bag.bagSlot)) other->bagSlot = known->bagSlot;
            known->bagSlot = bag.bagSlot;
            return;
        }
        if (bag.inventory != INVENTORY_OWN) Send(ItemMsgInventoryCreate{bag.inventory, true});
        if (const Pocket place = m_known.Find(bag.item.id)) {
            Send(ItemMsgBagEquipped{bag.inventory, bag.bagSlot, bag.id, slotCount, bag.item.id});
            *place = {};
        } else {
            Send(
                ItemMsgBagAdd{bag.inventory, bag.type, uint8_t(bag.bagSlot), bag.id, slotCount, bag.item.id});
        }
        m_known.bags.Add(bag);
        std::ranges::fill(m_known.bags.Top().slots, Held{});
    }

    // First those that lie in slots, so that the others find theirs free.
    void TellSlot(const Bag& bag, uint32_t slot, bool placesOthers) {
        const Held& wanted = bag.slots[slot];
        Held& there = m_known.FindBag(bag.id)->slots[slot];
        if (!wanted || there.id == wanted.id) return;
        const ItemMsgPlacing to = {bag.inventory, wanted.id, bag.id, static_cast<uint8_t>(slot)};
        if (const Pocket from = m_known.Find(wanted.id)) {
            m_hasSwapped |= bool(there);
            if (there)
                Send(ItemMsgSwapped{bag.inventory, wanted.id, there.id});
            else
                Send(ItemMsgMoved{to});
            std::swap(there, *from);
        } else if (placesOthers) {
            if (m_known.FindBagOfItem(wanted.id))
                Send(ItemMsgBagUnequipped{to});
            else
                Send(ItemMsgPlaced{to});
        }
    }

    template <class Add, class Subtract>
    void TellGold(uint32_t before, uint32_t after) {
        if (after > before) Send(Add{{INVENTORY_OWN, static_cast<int32_t>(after - before)}});
        if (after < before) Send(Subtract{{INVENTORY_OWN, static_cast<int32_t>(before - after)}});
    }

    IMsgConn& m_to;
    std::u16string_view m_owner;
    Belongings m_known;
    const Belongings& m_now;
    TArray<ItemId> m_gone;
    bool m_hasSwapped = false;
};

}  // namespace

TArray<ItemId> BelongingsTell(IMsgConn& to, std::u16string_view owner, Belongings known,
                              const Belongings& now) {
    return CTeller(to, owner, std::move(known), now).Tell();
}
