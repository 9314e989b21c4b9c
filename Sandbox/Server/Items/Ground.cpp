#include <deque>

#include "Base/Rtl/Angle.h"
#include "Sandbox/Server/Char/Build.h"
#include "Sandbox/Server/Char/Progress.h"
#include "Sandbox/Server/Items/Assets.h"
#include "Sandbox/Server/Items/Owner.h"
#include "Sandbox/Server/World/Words.h"
#include "Vq/Protocol/CharCommandMsg.h"
#include "Vq/Protocol/CharEventMsg.h"

namespace {

constexpr uint32_t ASSIGNED_MS = 120'000, CHEST_ROLLS = 4;
constexpr size_t LYING_MAX = 200;
constexpr float SCATTER = 70, AT_THE_FEET = 35, AT_HAND = 300;

struct Lying {
    Ware ware;
    AgentId owner = 0, source = 0;
    uint32_t assignedUntilMs = 0;
    NetGuid character = {};  // the owner's, who may be cut off and return as another agent
};

struct Ground {
    // A client still needs an item while a hand reaches for it, so an id rests long before it is used again.
    static constexpr size_t RESTING_IDS = 32;

    std::deque<AgentId> lying;  // the oldest first
    std::deque<ItemId> freeIds;
    uint32_t lastServed = 0;  // the player to whom the last loot fell
};

ItemId TakeId(CGame& game) {
    std::deque<ItemId>& ids = game.GetState<Ground>().freeIds;
    if (ids.size() <= Ground::RESTING_IDS) return OwnerMakeId(game);
    const ItemId id = ids.front();
    ids.pop_front();
    return id;
}

int32_t GetAssignedMs(CActor& item) {
    const Lying& lying = item.GetState<Lying>();
    return lying.owner ? AgentTimeDiff(lying.assignedUntilMs, item.game.GetMoves().GetTime()) : 0;
}

uint32_t Roll(CRandom& random, uint32_t count) { return uint32_t(random.GetRange(0, int32_t(count) - 1)); }

// An upgrade that fits the ware in that place, or 0.
uint16_t RollUpgrade(CRandom& random, const Ware& ware, uint32_t place) {
    const ItemData data = WareGetData(ware);
    TArray<uint16_t> fitting;
    for (uint16_t row = 1; row < ITEM_PVP_UNLOCK_COUNT; ++row) {
        const ItemPvpUnlock& unlock = ConstItemPvpGetUnlock(row);
        if (unlock.flags & ITEM_UPGRADE_FLAGS[place] &&
            ItemComponentFits({.type = ITEM_TYPE_COMPONENT, .flags = unlock.flags}, unlock.codes, data))
            fitting.Add(row);
    }
    return fitting.IsEmpty() ? uint16_t{0} : fitting[Roll(random, uint32_t(fitting.Count()))];
}

// The attribute that such an item requires: one of the finder's if he is a caster, and else any caster's.
ECharAttrib RollCraft(CRandom& random, EItemType type, uint32_t profession) {
    TArray<ECharAttrib> all, own;
    for (uint32_t row = 1; row < ITEM_PVP_ITEM_COUNT; ++row) {
        const ItemPvpItem& item = ConstItemPvpGetItem(row);
        if (item.type != type) continue;
        const auto attribute =
            static_cast<ECharAttrib>(ItemCodeFind(item.codes, ITEM_MOD_REQUIREMENT)->GetA());
        all.Add(attribute);
        if (ConstAttribGetProfession(attribute) == profession) own.Add(attribute);
    }
    const TArray<ECharAttrib>& choices = own.IsEmpty() ? all : own;
    return choices[Roll(random, uint32_t(choices.Count()))];
}

Ware RollArms(CRandom& random, const PlayerProfile& finder) {
    const uint32_t luck = Roll(random, 100);
    const EWareRarity rarity = luck < 6 ? WARE_RARE : luck < 24 ? WARE_UNCOMMON : WARE_COMMON;
    const uint32_t percent = std::min(46 + 2 * finder.GetLevel() + Roll(random, 12) + 8 * rarity, 100u);
    Ware ware = WareOfArms(ConstItemGetArms()[Roll(random, ITEM_ARMS)].type, percent);
    ware.rarity = rarity;
    if (ware.attribute == ATTRIB_OF_CASTER)
        ware.attribute = RollCraft(random, WareGetData(ware).type, finder.GetProfession());
    for (uint32_t count = rarity + (luck < 50); count; --count) {
        const uint32_t place = Roll(random, ITEM_UPGRADE_SLOTS);
        ware.upgrades[place] = RollUpgrade(random, ware, place);
        if (ware.upgrades[place]) ware.marks = WARE_UNIDENTIFIED;
    }
    return ware;
}

Ware RollWare(CRandom& random, const PlayerProfile& finder) {
    uint32_t luck = Roll(random, 100);
    const auto wins = [&](uint32_t percent) { return std::exchange(luck, luck - percent) < percent; };
    if (wins(28)) return RollArms(random, finder);
    if (wins(22)) return WareOfSundry(SUNDRY_TUSK);
    if (wins(24)) {
        const auto form = static_cast<EItemElementForm>(Roll(random, ITEM_FORMS));
        return WareOfRow(WARE_MATERIAL, ConstItemGetElementOf(form, Roll(random, ITEM_STUFFS_COMMON)),
                         1 + Roll(random, 4));
    }
    if (wins(6)) return WareOfRow(WARE_MATERIAL, Roll(random, ITEM_ELEMENTS));
    if (wins(7)) return WareOfRow(WARE_DYE, 2 + Roll(random, ITEM_COLORS - 2));
    if (wins(4)) return WareOfSundry(SUNDRY_LOAF);
    if (wins(2)) return WareOfSundry(SUNDRY_KEY);
    if (!wins(1)) {
        const TArray<Ware> pages = WareListPages();
        return pages[Roll(random, static_cast<uint32_t>(pages.Count()))];
    }
    Ware tome = WareOfSundry(SUNDRY_TOME);
    tome.amount = 1 + Roll(random, CHAR_PROFESSIONS - 1);
    return tome;
}

// Shows everybody that the picker has the item now.
void Vanish(CActor& picker, CActor& item) {
    PlayerNotify(*picker.player, Words(TEXT_PICKED_UP, WareGetWords(item.GetState<Lying>().ware)));
    MsgConnSend(picker.game, ItemMsgPickedUp{item.defData, picker.agent});
    MsgConnSend(picker.game, CharMsgEvent{CHAR_EVENT_PICK_UP, picker.agent, 0});
    picker.game.RemoveActor(item);
}

void PickUp(CActor& picker, CActor& item) {
    CPlayer& player = *picker.player;
    const Lying lying = item.GetState<Lying>();
    const bool isTaken = OwnerChange(player, [&](Belongings& mine) -> Refusal {
        if (GetAssignedMs(item) > 0 && lying.owner != picker.agent) return TEXT_REFUSED_ASSIGNED;
        if (WareGetData(lying.ware).type != ITEM_TYPE_BUNDLE)
            return OwnerRefuseUnless(mine.Add(lying.ware), lying.ware.kind == WARE_GOLD
                                                               ? TEXT_REFUSED_TOO_RICH
                                                               : TEXT_REFUSED_NO_ROOM);
        return OwnerRefuseUnless(!std::exchange(mine.bundle, {0, lying.ware}), TEXT_REFUSED_HANDS_FULL);
    });
    if (isTaken) Vanish(picker, item);
}

class CGround final : public CWorldRules {
public:
    explicit CGround(CGameServer& server) : CWorldRules(server) {
        Listen(&CGround::OnPickUp, &CGround::OnDropItem, &CGround::OnDropGold, &CGround::OnDropBundle,
               &CGround::OnHeroDropBundle);
    }

    void OnGameOpen(CGame& game) override {
        for (const auto& [place, spot, sundry] : {std::tuple{PLACE_TOWN, "kilns", SUNDRY_CRATE},
                                                  {PLACE_TOWN, "garden", SUNDRY_JUG},
                                                  {PLACE_COUNTRY, "hamlet", SUNDRY_CRATE}})
            if (game.desc.place == place)
                ItemsDrop(game, game.FindPointNear(GameGetPoint(game.GetPlace().GetSpot(spot)), 2 * SCATTER),
                          WareOfSundry(sundry));
    }

    void OnActorAnnounce(CActor& actor, CPlayer& viewer) override {
        const Lying* lying = actor.FindState<Lying>();
        if (!lying) return;
        WareDescribe(viewer, actor.defData, lying->ware);
        if (const int32_t ms = GetAssignedMs(actor); ms > 0)
            MsgConnSend(viewer, ItemMsgAssign{actor.defData, lying->owner, float(ms) / 1000});
        if (lying->source && !actor.IsShown())
            MsgConnSend(viewer, ItemMsgDropFrom{actor.agent, lying->source});
    }

    void OnActorRemove(CActor& actor) override {
        Ground* ground = actor.game.FindState<Ground>();
        if (!ground) return;
        if (std::erase(ground->lying, actor.agent)) ground->freeIds.push_back(actor.defData);
        // The next who gets the agent's id has no claim.
        for (const AgentId agent : ground->lying)
            if (Lying& lying = actor.game.FindActor(agent)->GetState<Lying>(); lying.owner == actor.agent) {
                lying.owner = 0;
                MsgConnSend(actor.game, ItemMsgAssign{actor.game.FindActor(agent)->defData, 0, 0.0f});
            }
    }

    void OnPlayerEnter(CPlayer& player) override {
        if (!player.GetActor()) return;
        for (CActor* actor : player.game.GetActors())
            if (Lying* lying = actor->FindState<Lying>();
                lying && lying->character == player.character.info.id) {
                lying->owner = player.GetActor()->agent;
                if (const int32_t ms = GetAssignedMs(*actor); ms > 0)
                    MsgConnSend(player.game, ItemMsgAssign{actor->defData, lying->owner, float(ms) / 1000});
            }
    }

    void OnPlayerLeave(CPlayer& player) override {
        if (player.GetActor()) PutDownBundle(player, *player.GetActor());
    }

    void OnActorDeath(CActor& victim, CActor* killer) override {
        if (CPlayer* owner = BuildGetOwner(victim);
            owner && GetHolder(*owner, victim) == OwnerGet(*owner).bundleHolder)
            PutDownBundle(*owner, victim);
        if (victim.teamToken == TEAM_MONSTERS) ItemsDropLoot(victim, killer);
    }

    void OnChestOpen(CActor& chest, CPlayer& opener) override {
        ItemsDropLoot(chest, opener.GetActor(), CHEST_ROLLS);
    }

private:
    void OnPickUp(CPlayer& player, const CharMsgPickUp& pickUp) {
        const CActor* item = player.game.FindActor(pickUp.action.target);
        if (item && item->FindState<Lying>())
            player.GetActor()->Approach(*item, ACTOR_ARMS_REACH / 2, PickUp);
    }

    // `take` takes the ware out of the player's belongings. It falls at the feet of whoever had it.
    static void Drop(CPlayer& player, const CActor& holder,
                     const std::function<Refusal(Belongings&, Ware& dropped)>& take) {
        Ware dropped;
        if (OwnerChange(player, [&](Belongings& mine) { return take(mine, dropped); }))
            ItemsDrop(player.game, player.game.FindPointNear(holder.GetPoint(), AT_THE_FEET), dropped);
    }
    static InventoryId GetHolder(CPlayer& player, const CActor& actor) {
        return &actor == player.GetActor() ? INVENTORY_OWN : OwnerFindHero(player, actor.agent);
    }
    static void PutDownBundle(CPlayer& player, const CActor& holder) {
        if (!OwnerGet(player).bundle) return;
        Drop(player, holder, [](Belongings& mine, Ware& dropped) {
            dropped = std::exchange(mine.bundle, {}).ware;
            mine.bundleHolder = INVENTORY_OWN;
            return OWNER_DONE;
        });
    }

    void OnDropItem(CPlayer& player, const CharMsgDropItem& drop) {
        Drop(player, *player.GetActor(), [&](Belongings& mine, Ware& dropped) -> Refusal {
            const Pocket place = OwnerReach(player, mine, drop.item);
            if (!place || drop.quantity > place->ware.quantity) return TEXT_REFUSED;
            dropped = drop.quantity ? place->ware.Times(drop.quantity) : place->ware;
            HeldTake(*place, dropped.quantity);
            return OwnerRefuseUnless(WareMayChangeHands(dropped), TEXT_REFUSED_BOUND);
        });
    }

    void OnDropGold(CPlayer& player, const CharMsgDropGold& drop) {
        Drop(player, *player.GetActor(), [&](Belongings& mine, Ware& dropped) {
            dropped = WareOfGold(drop.gold);
            return OwnerRefuseUnless(drop.gold && mine.AddGold(-int64_t{drop.gold}), TEXT_REFUSED_NO_GOLD);
        });
    }

    // Where there is fighting, a hero beside him takes the bundle over.
    void OnDropBundle(CPlayer& player, const CharMsgDropBundle&) {
        const CActor& own = *player.GetActor();
        if (OwnerGet(player).bundleHolder != INVENTORY_OWN) return;
        for (CActor* actor : player.game.GetActors())
            if (const InventoryId hero = OwnerFindHero(player, actor->agent);
                hero && !player.game.desc.isOutpost && !actor->isDead && own.GetDistance(*actor) < AT_HAND)
                return (void)OwnerChange(player, [&](Belongings& mine) {
                    if (mine.bundle) mine.bundleHolder = hero;
                    return OWNER_DONE;
                });
        PutDownBundle(player, own);
    }

    void OnHeroDropBundle(CPlayer& player, const CharMsgHeroDropBundle& drop) {
        const InventoryId hero = OwnerFindHero(player, drop.agent);
        if (hero && hero == OwnerGet(player).bundleHolder)
            PutDownBundle(player, *player.game.FindActor(drop.agent));
    }
};

}  // namespace

void GroundAddRules(CGameServer& server) { server.AddRules<CGround>(); }

CActor& ItemsDrop(CGame& game, const AgentPoint& point, const Ware& ware, const CActor* owner,
                  const CActor* source) {
    Ground& ground = game.GetState<Ground>();
    if (ground.lying.size() == LYING_MAX) game.RemoveActor(*game.FindActor(ground.lying.front()));

    AgentMsgCreate description = MoveDescribePerson(point, TakeId(game));
    description.def = VQ_AGENTDEF_ITEM;
    description.flags = AGENT_FLAG_INVISIBLE;
    const float radians = game.GetRandom().GetFloat() * 2 * MATH_PI;
    description.direction = MathFromHeading(radians);
    CActor& actor = game.AddActor(description, [&](CActor& made) {
        made.GetState<Lying>() = {ware, owner ? owner->agent : 0, source ? source->agent : 0,
                                  game.GetMoves().GetTime() + ASSIGNED_MS,
                                  owner && owner->player ? owner->player->character.info.id : NetGuid()};
    });
    ground.lying.push_back(actor.agent);
    return actor;
}

void ItemsDropLoot(CActor& source, const CActor* finder, uint32_t rolls) {
    CGame& game = source.game;
    CRandom& random = game.GetRandom();
    TArray<CPlayer*> players = game.GetPlayers();
    players.RemoveIf([&](CPlayer* player) {
        const CActor* actor = player->GetActor();
        return !actor || actor->GetDistance(source) > PROGRESS_SHARING_DISTANCE ||
               (finder && player->teamToken != finder->teamToken) || !player->GetState<ItemsShare>().isTaken;
    });
    if (players.IsEmpty()) return;
    for (; rolls; --rolls) {
        uint32_t& lastServed = game.GetState<Ground>().lastServed;
        const auto next = std::ranges::upper_bound(players, lastServed, {}, &CPlayer::id);
        CPlayer& player = next == players.end() ? *players[0] : **next;
        lastServed = player.id;
        const uint32_t level = player.profile.GetLevel(), luck = Roll(random, 100);
        const auto drop = [&](const Ware& ware) {
            ItemsDrop(game, game.FindPointNear(source.GetPoint(), SCATTER), ware, player.GetActor(), &source);
        };
        // Always gold or a ware, and sometimes both.
        if (luck < 60) drop(WareOfGold(3 + level + Roll(random, 8 + 3 * level)));
        if (luck >= 35) drop(RollWare(random, player.profile));
    }
}

void ItemsPickUpOwn(CPlayer& player) {
    const AgentId self = player.GetActor()->agent;
    TArray<CActor*> own = player.game.GetActors();
    own.RemoveIf([&](CActor* actor) {
        const Lying* lying = actor->FindState<Lying>();
        return !lying || lying->owner != self;
    });
    // The bags' last places are for the best of it.
    std::ranges::stable_sort(own, std::greater(), [](CActor* item) {
        const Ware& ware = item->GetState<Lying>().ware;
        return std::pair(ware.rarity, WareGetData(ware).value * ware.quantity);
    });
    for (CActor* item : own) {
        const Ware ware = item->GetState<Lying>().ware;
        if (OwnerChange(player, [&](Belongings& mine) {
                return OwnerRefuseUnless(mine.Receive(ware), TEXT_REFUSED_NO_ROOM);
            }))
            Vanish(*player.GetActor(), *item);
    }
}
