// What is done to items: with kits and dyes, and by salvaging and upgrading them.

#include "Sandbox/Server/Items/Owner.h"

namespace {

constexpr float LOSS_CHANCE = 0.5f;
constexpr uint16_t BLEACHED = 1;

// What the player has begun, and has yet to confirm.
struct Bench {
    ItemId kit = 0, salvaged = 0;
    bool isOffered = false;  // and nothing has been won from it yet
    ItemId upgraded = 0, upgrade = 0, preview = 0;
};

EItemTool GetTool(const Ware& ware) {
    return static_cast<EItemTool>(ItemCodeFindArg(WareGetFacts(ware).codes, ITEM_MOD_TOOL, ITEM_TOOLS));
}

void UseKit(Held& kit) {
    if (!--kit.ware.amount) kit = {};
}

ItemMsgOffer MakeOffer(CPlayer& player, const Pocket& place, ItemId shownAs) {
    ItemMsgOffer offer = {static_cast<uint16_t>(place.bag->inventory), shownAs, {}};
    const bool isKnown = !(place->ware.marks & WARE_UNIDENTIFIED);
    for (const uint32_t row : place->ware.upgrades)
        offer.components.Add(row && isKnown ? ItemsShowWare(player, WareOfRow(WARE_UPGRADE, row)) : 0);
    return offer;
}

class CCrafts final : public CWorldRules {
public:
    explicit CCrafts(CGameServer& server) : CWorldRules(server) {
        using Self = CCrafts;
        Listen(&Self::OnApplyKit, &Self::OnDye, &Self::OnSalvage, &Self::OnSalvageCancel,
               &Self::OnSalvageContinue, &Self::OnSalvageMaterials, &Self::OnSalvageComponent,
               &Self::OnUpgradeTarget, &Self::OnUpgradeApply, &Self::OnUpgradeCancel,
               &Self::OnUpgradeConfirm);
    }

private:
    void OnApplyKit(CPlayer& player, const ItemMsgApplyKit& apply) {
        OwnerChange(player, [&](Belongings& mine) -> Refusal {
            const Pocket kit = OwnerReach(player, mine, apply.kit),
                         target = OwnerReach(player, mine, apply.target);
            if (!kit || !target) return TEXT_REFUSED;
            const Ware before = target->ware;
            if (GetTool(kit->ware) == ITEM_TOOL_IDENTIFY) target->ware.marks &= ~WARE_UNIDENTIFIED;
            if (GetTool(kit->ware) == ITEM_TOOL_DYE_REMOVER && before.dye) target->ware.dye = BLEACHED;
            if (target->ware == before) return TEXT_REFUSED;
            UseKit(*kit);
            return OWNER_DONE;
        });
    }

    void OnDye(CPlayer& player, const ItemMsgDye& dyeing) {
        OwnerChange(player, [&](Belongings& mine) -> Refusal {
            const Pocket target = OwnerReach(player, mine, dyeing.target);
            if (!target || dyeing.dyes.IsEmpty() || WareGetData(target->ware).flags & ITEM_FLAG_NO_DYE)
                return TEXT_REFUSED;
            target->ware.dye = 0;
            for (const ItemId id : dyeing.dyes | std::views::reverse) {
                const Pocket dye = OwnerReach(player, mine, id);
                if (!dye || dye->ware.kind != WARE_DYE) return TEXT_REFUSED;
                target->ware.dye = static_cast<uint16_t>(target->ware.dye << 4 | dye->ware.row);
                HeldTake(*dye, 1);
            }
            return OWNER_DONE;
        });
    }

    // Salvaging

    static bool MaySalvage(const Pocket& kit, const Pocket& target) {
        if (!kit || !target || WareGetData(target->ware).flags & (ITEM_FLAG_BOUND | ITEM_FLAG_NO_SALVAGE))
            return false;
        const EItemTool tool = GetTool(kit->ware);
        return (tool == ITEM_TOOL_SALVAGE || tool == ITEM_TOOL_SALVAGE_EXPERT) &&
               WareGetFacts(target->ware).formula != ITEM_FORMULAS;
    }

    void OnSalvage(CPlayer& player, const ItemMsgSalvage& salvage) {
        const Pocket target = OwnerReach(player, salvage.target);
        if (!MaySalvage(OwnerReach(player, salvage.kit), target)) {
            OwnerRefuse(player, TEXT_REFUSED);
            return MsgConnSend(player, ItemMsgSalvageClose{});
        }
        Bench& bench = player.GetState<Bench>();
        bench.kit = salvage.kit;
        bench.salvaged = salvage.target;
        bench.isOffered = true;
        MsgConnSend(player, ItemMsgSalvageOffer{MakeOffer(player, target, salvage.target)});
    }

    // `takeApart` changes the target, and returns what comes of it.
    static void Salvage(CPlayer& player,
                        const std::function<TArray<Ware>(const Ware& kit, Held& target)>& takeApart) {
        Bench& bench = player.GetState<Bench>();
        bench.isOffered = false;
        const bool isDone = OwnerChange(player, [&](Belongings& mine) -> Refusal {
            const Pocket kit = OwnerReach(player, mine, bench.kit),
                         target = OwnerReach(player, mine, bench.salvaged);
            const TArray<Ware> yield =
                MaySalvage(kit, target) ? takeApart(kit->ware, *target) : TArray<Ware>();
            if (yield.IsEmpty()) return TEXT_REFUSED;
            UseKit(*kit);
            return OwnerRefuseUnless(
                std::ranges::all_of(yield, [&](const Ware& ware) { return mine.Add(ware); }),
                TEXT_REFUSED_NO_ROOM);
        });
        if (isDone)
            MsgConnSend(player, ItemMsgSalvageDone{});
        else
            MsgConnSend(player, ItemMsgSalvageFailed{1});
    }

    void OnSalvageMaterials(CPlayer& player, const ItemMsgSalvageMaterials&) {
        Salvage(player, [&](const Ware&, Held& target) {
            TArray<Ware> yield;
            CRandom& random = player.game.GetRandom();
            for (const ItemIngredient& part :
                 ConstItemGetFormula(WareGetFacts(target.ware).formula).GetIngredients())
                if (random.GetFloat() <= part.salvageChance)
                    yield.Add(WareOfRow(WARE_MATERIAL, part.element,
                                        uint32_t(random.GetRange(1, int32_t(part.salvageQuantity)))));
            HeldTake(target, 1);
            return yield;
        });
    }

    void OnSalvageComponent(CPlayer& player, const ItemMsgSalvageComponent& choice) {
        Salvage(player, [&](const Ware& kit, Held& target) -> TArray<Ware> {
            const uint32_t row = std::exchange(target.ware.upgrades[choice.place], 0);
            if (!row || GetTool(kit) != ITEM_TOOL_SALVAGE_EXPERT || target.ware.marks & WARE_UNIDENTIFIED)
                return {};
            // As often as the client's window says.
            if (player.game.GetRandom().GetFloat() < LOSS_CHANCE) target = {};
            return {WareOfRow(WARE_UPGRADE, row)};
        });
    }

    // The player takes apart what he doesn't know yet. Or he has seen what came of the last: the window stays
    // open while there is more of a stack.
    void OnSalvageContinue(CPlayer& player, const ItemMsgSalvageContinue&) {
        Bench& bench = player.GetState<Bench>();
        if (bench.isOffered) return OnSalvageMaterials(player, {});
        const Pocket target = OwnerReach(player, bench.salvaged);
        if (OwnerReach(player, bench.kit) && target && WareGetData(target->ware).flags & ITEM_FLAG_STACKABLE)
            return;
        bench.salvaged = 0;
        MsgConnSend(player, ItemMsgSalvageClose{});
    }

    void OnSalvageCancel(CPlayer& player, const ItemMsgSalvageCancel&) {
        player.GetState<Bench>().salvaged = 0;
        MsgConnSend(player, ItemMsgSalvageCancelled{});
    }

    // Upgrading

    static void FailUpgrade(CPlayer& player) {
        OwnerRefuse(player, TEXT_REFUSED);
        MsgConnSend(player, ItemMsgUpgradeFailed{1});
    }

    static std::optional<Ware> GetUpgraded(CPlayer& player) {
        const Bench& bench = player.GetState<Bench>();
        const Pocket target = OwnerReach(player, bench.upgraded), upgrade = OwnerReach(player, bench.upgrade);
        return target && upgrade ? WareUpgrade(target->ware, upgrade->ware) : std::nullopt;
    }

    void OnUpgradeTarget(CPlayer& player, const ItemMsgUpgradeTarget& choice) {
        const Pocket target = OwnerReach(player, choice.target);
        if (!target) return FailUpgrade(player);
        Bench& bench = player.GetState<Bench>();
        bench.upgraded = choice.target;
        bench.upgrade = 0;
        if (!bench.preview) bench.preview = OwnerMakeId(player.game);
        WareDescribe(player, bench.preview, target->ware, player.GetName());
        MsgConnSend(player, ItemMsgUpgradeOffer{MakeOffer(player, target, bench.preview)});
    }

    void OnUpgradeApply(CPlayer& player, const ItemMsgUpgradeApply& apply) {
        Bench& bench = player.GetState<Bench>();
        bench.upgrade = apply.upgrade;
        const auto upgraded = GetUpgraded(player);
        if (!upgraded) return FailUpgrade(player);
        WareDescribe(player, bench.preview, *upgraded, player.GetName());
        MsgConnSend(player, ItemMsgUpgradeReady{apply.choice, bench.preview});
    }

    void OnUpgradeConfirm(CPlayer& player, const ItemMsgUpgradeConfirm&) {
        const Bench& bench = player.GetState<Bench>();
        const auto upgraded = GetUpgraded(player);
        const auto fit = [&](Belongings& mine) {
            mine.Find(bench.upgraded)->ware = *upgraded;
            HeldTake(*mine.Find(bench.upgrade), 1);
            return OWNER_DONE;
        };
        if (upgraded && OwnerChange(player, fit))
            MsgConnSend(player, ItemMsgUpgradeDone{});
        else
            FailUpgrade(player);
        OnUpgradeCancel(player, {});
    }

    void OnUpgradeCancel(CPlayer& player, const ItemMsgUpgradeCancel&) {
        player.GetState<Bench>().upgraded = 0;
        MsgConnSend(player, ItemMsgUpgradeClose{});
    }
};

}  // namespace

void CraftsAddRules(CGameServer& server) { server.AddRules<CCrafts>(); }
