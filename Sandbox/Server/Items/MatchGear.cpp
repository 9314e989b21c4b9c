// Equipment for matches, which players make for nothing.

#include "Sandbox/Server/Items/Owner.h"

namespace {

class CMatchGear final : public CWorldRules {
public:
    explicit CMatchGear(CGameServer& server) : CWorldRules(server) {
        Listen(&CMatchGear::OnAskEquipSpec, &CMatchGear::OnPvpCreate);
    }

private:
    void OnAskEquipSpec(CPlayer& player, const ItemMsgAskEquipSpec& ask) {
        const Bag* worn = OwnerGet(player).FindBagAt(ITEM_BAG_SLOTS, ask.inventory);
        ItemMsgEquipSpec spec = {ask.inventory, {}};
        for (uint32_t slot = 0; worn && slot < ITEM_EQUIP_COSTUME; ++slot) {
            const Ware& ware = worn->slots[slot].ware;
            if (!ware) continue;
            ItemMsgSpecEntry entry = {slot, ware.kind == WARE_PVP ? ware.row : 0u, 0, {}, ware.dye & 0xFu};
            for (const uint16_t row : ware.upgrades)
                if (row && !(ware.marks & WARE_UNIDENTIFIED)) entry.unlocks[entry.unlockCount.value++] = row;
            spec.entries.Add(entry);
        }
        MsgConnSend(player, spec);
    }

    // Without a row, what is worn there is made again.
    static std::optional<Ware> MakePvpWare(const ItemMsgPvpCreate& order, const Ware& worn) {
        const bool isAgain = !order.pvpItem && worn.kind == WARE_PVP;
        std::optional ware = WareOfRow(WARE_PVP, isAgain ? worn.row : uint32_t{order.pvpItem});
        if (!WareIsValid(*ware) || order.color >= ITEM_COLORS) return std::nullopt;
        if (WareGetData(*ware).flags & ITEM_FLAG_ARMOR) ware->dye = order.color;  // our arms take none
        for (const uint32_t row : order.unlocks)
            if (ware) ware = WareUpgrade(*ware, WareOfRow(WARE_UPGRADE, row));
        return ware;
    }

    void OnPvpCreate(CPlayer& player, const ItemMsgPvpCreate& order) {
        OwnerChange(player, [&](Belongings& mine) -> Refusal {
            if (!player.game.desc.isOutpost) return TEXT_REFUSED_NOT_IN_TOWN;
            Bag* worn = mine.FindBagAt(ITEM_BAG_SLOTS, order.inventory);
            if (!worn) return TEXT_REFUSED;
            const bool isKept = order.equipSlot == ITEM_EQUIP_NONE;
            const auto ware = MakePvpWare(order, isKept ? Ware() : worn->slots[order.equipSlot].ware);
            if (!ware) return TEXT_REFUSED;
            if (isKept) return OwnerRefuseUnless(mine.Add(*ware), TEXT_REFUSED_NO_ROOM);
            if (const Refusal refusal = PackingCheckPlace(player, {worn, order.equipSlot}, *ware);
                refusal != OWNER_DONE)
                return refusal;
            // Only another that was made for matches is thrown away for it.
            const Held old = std::exchange(worn->slots[order.equipSlot], {0, *ware});
            if (!old || old.ware.kind == WARE_PVP) return OWNER_DONE;
            Held* free = mine.FindFree(old.ware);
            if (free) *free = old;
            return OwnerRefuseUnless(free, TEXT_REFUSED_NO_ROOM);
        });
        OnAskEquipSpec(player, {order.inventory});
    }
};

}  // namespace

void MatchGearAddRules(CGameServer& server) { server.AddRules<CMatchGear>(); }
