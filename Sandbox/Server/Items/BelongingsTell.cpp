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
        if (m_known.sacks.IsEmpty()) Send(ItemMsgInventoryCreate{INVENTORY_OWN, false});
        if (m_known.activeSet != m_now.activeSet) Send(ItemMsgActiveSet{INVENTORY_OWN, m_now.activeSet});
        TellWares();
        for (const Sack& sack : m_now.sacks) TellSack(sack);
        for (const Sack& sack : m_now.sacks)
            for (uint32_t slot = 0; slot < sack.slots.Count(); ++slot) TellSlot(sack, slot, false);
        for (const Sack& sack : m_now.sacks)
            for (uint32_t slot = 0; slot < sack.slots.Count(); ++slot) TellSlot(sack, slot, true);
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
        for (const Sack& sack : belongings.sacks) {
            wares[sack.item.id] = sack.item.ware;
            for (const Held& held : sack.slots) wares[held.id] = held.ware;
        }
        wares.erase(0);
        return wares;
    }

    void TellWares() {
        const auto before = ListWares(m_known), after = ListWares(m_now);
        for (const auto& [id, ware] : before) {
            if (after.contains(id)) continue;
            m_gone.Add(id);
            if (const Sack* sack = m_known.FindSackOfItem(id))
                Send(ItemMsgBagRemove{sack->inventory, sack->id});
            if (const Pocket place = m_known.Find(id)) {
                Send(ItemMsgRemoved{place.sack->inventory, id});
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

    void TellSack(const Sack& sack) {
        const auto slotCount = static_cast<uint8_t>(sack.slots.Count());
        if (Sack* known = m_known.FindSack(sack.id)) {
            if (known->bagSlot == sack.bagSlot) return;
            Send(ItemMsgBagsSwapped{sack.inventory, known->bagSlot, sack.bagSlot});
            if (Sack* other = m_known.FindSackAt(sack.bagSlot)) other->bagSlot = known->bagSlot;
            known->bagSlot = sack.bagSlot;
            return;
        }
        if (sack.inventory != INVENTORY_OWN) Send(ItemMsgInventoryCreate{sack.inventory, true});
        if (const Pocket place = m_known.Find(sack.item.id)) {
            Send(ItemMsgBagEquipped{sack.inventory, sack.bagSlot, sack.id, slotCount, sack.item.id});
            *place = {};
        } else {
            Send(ItemMsgBagAdd{sack.inventory, sack.type, uint8_t(sack.bagSlot), sack.id, slotCount,
                               sack.item.id});
        }
        m_known.sacks.Add(sack);
        std::ranges::fill(m_known.sacks.Top().slots, Held{});
    }

    // First those that lie in slots, so that the others find theirs free.
    void TellSlot(const Sack& sack, uint32_t slot, bool placesOthers) {
        const Held& wanted = sack.slots[slot];
        Held& there = m_known.FindSack(sack.id)->slots[slot];
        if (!wanted || there.id == wanted.id) return;
        const ItemMsgPlacing to = {sack.inventory, wanted.id, sack.id, static_cast<uint8_t>(slot)};
        if (const Pocket from = m_known.Find(wanted.id)) {
            m_hasSwapped |= bool(there);
            if (there)
                Send(ItemMsgSwapped{sack.inventory, wanted.id, there.id});
            else
                Send(ItemMsgMoved{to});
            std::swap(there, *from);
        } else if (placesOthers) {
            if (m_known.FindSackOfItem(wanted.id))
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
