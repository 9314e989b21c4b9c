#include "Sandbox/Server/Char/Build.h"
#include "Sandbox/Server/Items/Owner.h"
#include "Sandbox/Server/World/Words.h"
#include "Vq/Const/Books/Assets.h"

namespace {

constexpr float LOAF_HEALTH = 60, LOSS_CHANCE = 0.5f;
constexpr uint16_t BLEACHED = 1;

// What the player has begun, and has yet to confirm.
struct Bench {
    ItemId kit = 0, salvaged = 0;
    ItemId upgraded = 0, upgrade = 0, preview = 0;
};

EItemTool GetTool(const Ware& ware) {
    return static_cast<EItemTool>(ItemCodeFindArg(WareGetFacts(ware).codes, ITEM_MOD_TOOL, ITEM_TOOLS));
}

void UseKit(Held& kit) {
    if (!--kit.ware.amount) kit = {};
}

ItemMsgOffer MakeOffer(CPlayer& player, const Pocket& place, ItemId shownAs) {
    ItemMsgOffer offer = {static_cast<uint16_t>(place.sack->inventory), shownAs, {}};
    const bool isKnown = !(place->ware.marks & WARE_UNIDENTIFIED);
    for (const uint32_t row : place->ware.upgrades)
        offer.components.Add(row && isKnown ? ItemsShowWare(player, WareOfRow(WARE_UPGRADE, row)) : 0);
    return offer;
}

// In the order of their books: the first text, and how many each page has.
constexpr struct {
    TextId first, missing;
    uint32_t textsOfPage;
} BOOK_TEXTS[ITEM_BOOKS_WRITTEN] = {{TEXT_ALMANAC_FIRST, TEXT_ALMANAC_MISSING, 2},
                                    {TEXT_TALE_FIRST, TEXT_BOOK_PAGE_LOST, 2},
                                    {TEXT_CIPHER_FIRST, TEXT_ID_NONE, 3},
                                    {TEXT_CABINET_FIRST, TEXT_ID_NONE, 1},
                                    {TEXT_LETTER_FIRST, TEXT_ID_NONE, 2}};

void OpenBook(CPlayer& player, ItemId item, uint32_t book) {
    const auto& [first, missing, count] = BOOK_TEXTS[book];
    for (uint32_t page = 0; page < ConstItemGetBook(book).pages.size(); ++page) {
        const TextId title = first + count * page;
        MsgConnSend(player, ItemMsgBookPage{book, page, Words(title),
                                            missing == TEXT_ID_NONE ? CodedWords() : Words(missing),
                                            count > 1 ? Words(title + 1) : CodedWords(),
                                            count > 2 ? Words(title + 2) : CodedWords()});
    }
    MsgConnSend(player, ItemMsgBookOpen{item, SOUND_BOOK_OPEN});
}

class CCrafts final : public CWorldRules {
public:
    explicit CCrafts(CGameServer& server) : CWorldRules(server) {
        using Self = CCrafts;
        Listen(&Self::OnUse, &Self::OnOpen, &Self::OnApplyKit, &Self::OnUseTome, &Self::OnDye,
               &Self::OnBookAction, &Self::OnAddPage, &Self::OnTakePage, &Self::OnSalvage,
               &Self::OnSalvageCancel, &Self::OnSalvageContinue, &Self::OnSalvageMaterials,
               &Self::OnSalvageComponent, &Self::OnUpgradeTarget, &Self::OnUpgradeApply,
               &Self::OnUpgradeCancel, &Self::OnUpgradeConfirm, &Self::OnAskEquipSpec, &Self::OnPvpCreate);
    }

private:
    static Pocket Reach(CPlayer& player, ItemId item) { return OwnerReach(player, OwnerGet(player), item); }

    static bool Consume(CPlayer& player, ItemId item) {
        return OwnerChange(player, [&](Belongings& mine) {
            HeldTake(*mine.Find(item), 1);
            return OWNER_DONE;
        });
    }

    void OnUse(CPlayer& player, const ItemMsgUse& use) { OnOpen(player, {use.item}); }

    void OnOpen(CPlayer& player, const ItemMsgOpen& open) {
        const Pocket place = Reach(player, open.item);
        const Ware ware = place ? place->ware : Ware();
        if (WareGetBook(ware) != ITEM_BOOKS)
            OpenBook(player, open.item, WareGetBook(ware));
        else if (ware.Is(SUNDRY_TOME))
            MsgConnSend(player, ItemMsgTomeOpen{open.item, static_cast<ECharProfession>(ware.amount), false});
        else if (!ware.Is(SUNDRY_LOAF) || player.GetActor()->isDead)
            OwnerRefuse(player, TEXT_REFUSED);
        else if (Consume(player, open.item))
            BodyChangeHealth(*player.GetActor(), CHAR_CHANGE_HEALTH, LOAF_HEALTH, player.GetActor()->agent);
    }

    void OnUseTome(CPlayer& player, const ItemMsgUseTome& use) {
        const Pocket place = Reach(player, use.tome);
        const SkillData& skill = ConstSkillGetData(use.skill < SKILLS ? use.skill : SKILL_EMPTY);
        if (!place || !place->ware.Is(SUNDRY_TOME) || skill.profession != place->ware.amount ||
            !skill.isPlayable || skill.flags & SKILLFLAG_ELITE || BuildOwnsSkill(player, skill.id))
            return OwnerRefuse(player, TEXT_REFUSED);
        if (Consume(player, use.tome)) BuildLearnSkill(player, skill.id);
    }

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

    // Books

    // The button on its pages shuts it.
    void OnBookAction(CPlayer& player, const ItemMsgBookAction&) {
        MsgConnSend(player, ItemMsgBookClose{SOUND_BOOK_CLOSE});
    }

    void OnAddPage(CPlayer& player, const ItemMsgBookAddPage& add) {
        OwnerChange(player, [&](Belongings& mine) -> Refusal {
            const Pocket place = OwnerReach(player, mine, add.book),
                         page = OwnerReach(player, mine, add.pageItem);
            const uint32_t book = place ? WareGetBook(place->ware) : ITEM_BOOKS;
            if (book == ITEM_BOOKS || !page || add.page >= ConstItemGetBook(book).pages.size() ||
                page->ware != WareOfPage(book, add.page) || place->ware.amount & 1 << add.page)
                return TEXT_REFUSED;
            place->ware.amount |= 1 << add.page;
            *page = {};
            return OWNER_DONE;
        });
    }

    void OnTakePage(CPlayer& player, const ItemMsgBookTakePage& take) {
        OwnerChange(player, [&](Belongings& mine) -> Refusal {
            const Pocket place = OwnerReach(player, mine, take.book),
                         to = {mine.FindSack(take.bag), take.slot};
            const uint32_t book = place ? WareGetBook(place->ware) : ITEM_BOOKS;
            if (book == ITEM_BOOKS || !(place->ware.amount & 1 << take.page) ||
                !(ConstItemGetBook(book).pages[take.page].flags & ITEM_PAGE_REMOVABLE))
                return TEXT_REFUSED;
            place->ware.amount &= ~(1u << take.page);
            const Ware page = WareOfPage(book, take.page);
            if (!to.IsIn(ITEM_BAG_TYPE_BASIC) || to.slot >= to.sack->slots.Count() || *to ||
                !to.sack->Takes(page))
                return OwnerRefuseUnless(mine.Add(page), TEXT_REFUSED_NO_ROOM);
            to->ware = page;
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
        const Pocket target = Reach(player, salvage.target);
        if (!MaySalvage(Reach(player, salvage.kit), target)) {
            OwnerRefuse(player, TEXT_REFUSED);
            return MsgConnSend(player, ItemMsgSalvageClose{});
        }
        Bench& bench = player.GetState<Bench>();
        bench.kit = salvage.kit;
        bench.salvaged = salvage.target;
        MsgConnSend(player, ItemMsgSalvageOffer{MakeOffer(player, target, salvage.target)});
    }

    // `takeApart` changes the target, and returns what comes of it.
    static void Salvage(CPlayer& player,
                        const std::function<TArray<Ware>(const Ware& kit, Held& target)>& takeApart) {
        const Bench& bench = player.GetState<Bench>();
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

    // The window stays open while there is more of a stack.
    void OnSalvageContinue(CPlayer& player, const ItemMsgSalvageContinue&) {
        Bench& bench = player.GetState<Bench>();
        const Pocket target = Reach(player, bench.salvaged);
        if (Reach(player, bench.kit) && target && WareGetData(target->ware).flags & ITEM_FLAG_STACKABLE)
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
        const Pocket target = Reach(player, bench.upgraded), upgrade = Reach(player, bench.upgrade);
        return target && upgrade ? WareUpgrade(target->ware, upgrade->ware) : std::nullopt;
    }

    void OnUpgradeTarget(CPlayer& player, const ItemMsgUpgradeTarget& choice) {
        const Pocket target = Reach(player, choice.target);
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

    // Equipment for matches

    void OnAskEquipSpec(CPlayer& player, const ItemMsgAskEquipSpec& ask) {
        const Sack* worn = OwnerGet(player).FindSackAt(ITEM_BAG_SLOTS, ask.inventory);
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
            Sack* worn = mine.FindSackAt(ITEM_BAG_SLOTS, order.inventory);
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

// The first that he carries; without any he gets one first. False when his bags are full.
bool OpenOwn(CPlayer& player, const Ware& given, const std::function<bool(const Ware&)>& isIt,
             const std::function<void(ItemId)>& open) {
    const auto openFirst = [&] {
        for (const Sack& sack : OwnerGet(player).sacks)
            for (const Held& held : sack.slots)
                if (sack.type == ITEM_BAG_TYPE_BASIC && held && isIt(held.ware)) {
                    open(held.id);
                    return true;
                }
        return false;
    };
    return openFirst() || (OwnerGet(player).FindFree(given) && ItemsGive(player, {given}) && openFirst());
}

}  // namespace

void CraftsAddRules(CGameServer& server) { server.AddRules<CCrafts>(); }

bool ItemsOpenTome(CPlayer& player, ECharProfession profession) {
    Ware tome = WareOfSundry(SUNDRY_TOME);
    tome.amount = profession;
    return OpenOwn(
        player, tome, [&](const Ware& ware) { return ware == tome; },
        [&](ItemId item) {
            MsgConnSend(player, ItemMsgTomeOpen{item, profession, false});
        });
}

bool ItemsOpenBook(CPlayer& player, ESundry book) {
    return OpenOwn(
        player, WareOfSundry(book), [=](const Ware& ware) { return ware.Is(book); },
        [&](ItemId item) { OpenBook(player, item, WareGetBook(WareOfSundry(book))); });
}
