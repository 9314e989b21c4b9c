#include "Sandbox/Server/Story/Quartermaster.h"

#include "Sandbox/Server/Items/Items.h"
#include "Sandbox/Server/Social/Unlocks.h"
#include "Vq/Const/ConstSkillPlan.h"
#include "Vq/Protocol/CharMerchantCodes.h"
#include "Vq/Protocol/CharMerchantMsg.h"

namespace {

// What the player was last shown.
struct Upgrades {
    std::map<ItemId, uint32_t> offered;
};

// Heroes

void ListHeroes(CPlayer& player) {
    const Result<CBitArray> unlocked = UnlockGetAll(player, UNLOCK_HERO);
    if (!unlocked) return LogPrintf(LOG_ERROR, "Can't read who is unlocked: %s", unlocked.Error());
    CharMsgUnlockHeroes list = {CHAR_TRANSACTION_UNLOCK_HERO, {}};
    for (const bool isUnlocked : {false, true})
        for (uint32_t hero = 1; hero <= FOLK_HEROES; ++hero) {
            const FolkData& data = FolkGetData(FolkOfHero(hero));
            if (unlocked->Test(hero) == isUnlocked)
                list.heroes.Add({hero, data.profession, {data.model}, isUnlocked});
        }
    MsgConnSend(player, list);
}

std::optional<uint32_t> UnlockHero(CPlayer& player, uint32_t hero) {
    if (!hero || hero > FOLK_HEROES) return CHAR_TRANSACT_ERROR_REFUSED;
    return UnlockBuy(player, UNLOCK_HERO, hero, ConstHeroGetClientData(hero).rewardPoints, {});
}

// Upgrades

bool IsFor(const ItemPvpUnlock& upgrade, uint32_t type) {
    // A button of the window's serves all that is held beside a weapon, and one whatever fits several kinds.
    if (type == ITEM_TYPE_FOCUS && upgrade.targetType == ITEM_TYPE_SHIELD) return true;
    if (type == ITEM_TYPE_ANY_HELD)
        return upgrade.targetType >= ITEM_TYPE_ANY_WEAPON && upgrade.targetType <= ITEM_TYPE_ANY_CASTER;
    return upgrade.targetType == type;
}

ItemId ShowUpgrade(CPlayer& player, uint32_t row, bool isUnlocked) {
    Ware ware = WareOfRow(WARE_UPGRADE, row);
    if (!isUnlocked) ware.marks = WARE_LOCKED;
    const ItemId item = ItemsShowWare(player, ware);
    player.GetState<Upgrades>().offered[item] = row;
    return item;
}

void ListUpgrades(CPlayer& player, uint32_t type) {
    const Result<CBitArray> unlocked = UnlockGetAll(player, UNLOCK_UPGRADE);
    if (!unlocked) return LogPrintf(LOG_ERROR, "Can't read what is unlocked: %s", unlocked.Error());
    CharMsgListItems list;
    for (uint32_t row = 0; row < ITEM_PVP_UNLOCK_COUNT; ++row) {
        const ItemPvpUnlock& upgrade = ConstItemPvpGetUnlock(row);
        if (!upgrade.fileId || upgrade.isHidden || !IsFor(upgrade, type)) continue;
        if (list.values.IsFull()) MsgConnSend(player, std::exchange(list, {}));
        list.values.Add(ShowUpgrade(player, row, unlocked->Test(row)));
    }
    MsgConnSend(player, list);
    MsgConnSend(player, CharMsgUnlockItems{CHAR_TRANSACTION_UNLOCK_ITEM});
}

std::optional<uint32_t> UnlockUpgrade(CPlayer& player, const CharMsgTransact& deal) {
    const auto& offered = player.GetState<Upgrades>().offered;
    const auto& items = deal.received.goods.items;
    const auto found = items.Count() == 1 ? offered.find(items[0]) : offered.end();
    if (deal.service != CHAR_TRANSACTION_UNLOCK_ITEM || found == offered.end())
        return CHAR_TRANSACT_ERROR_REFUSED;
    const uint32_t row = found->second;
    const ItemPvpUnlock& upgrade = ConstItemPvpGetUnlock(row);
    const bool isForArmor = upgrade.targetType == ITEM_TYPE_ANY_ARMOR;
    const auto error = UnlockBuy(
        player, UNLOCK_UPGRADE, row, upgrade.cost,
        {isForArmor ? ACCOUNT_GRANT_ARMOR_UPGRADE : ACCOUNT_GRANT_WEAPON_UPGRADE, ACCOUNT_GRANT_ANY_UPGRADE});
    if (!error) MsgConnSend(player, CharMsgItemUnlocked{items[0], ShowUpgrade(player, row, true)});
    return error;
}

// Skills

void ListSkills(CPlayer& player, uint32_t profession) {
    if (!profession || profession >= CHAR_PROFESSIONS) return;
    const Result<CBitArray> unlocked = UnlockGetAll(player, UNLOCK_SKILL);
    if (!unlocked) return LogPrintf(LOG_ERROR, "Can't read what is unlocked: %s", unlocked.Error());
    const SkillPools pools = ConstSkillGetPools(profession);
    for (const bool isLocked : {false, true}) {
        CharMsgListUnlocks list = {uint8_t(isLocked ? CharMsgListUnlocks::LOCKED : 0), {}};
        for (uint32_t skill = pools.fixed.first; skill < pools.elite.GetEnd(); ++skill) {
            if (unlocked->Test(skill) == isLocked) continue;
            if (list.values.IsFull()) MsgConnSend(player, std::exchange(list, {list.kind, {}}));
            list.values.Add(skill);
        }
        MsgConnSend(player, list);
    }
    MsgConnSend(player, CharMsgUnlockSkills{CHAR_TRANSACTION_UNLOCK_SKILL});
}

std::optional<uint32_t> UnlockSkill(CPlayer& player, uint32_t skill) {
    if (skill >= SKILLS || !ConstSkillGetRecipe(skill)) return CHAR_TRANSACT_ERROR_REFUSED;
    if (ConstSkillGetData(skill).flags & SKILLFLAG_ELITE)
        return UnlockBuy(player, UNLOCK_SKILL, skill, CHAR_UNLOCK_ELITE_SKILL_PRICE,
                         {ACCOUNT_GRANT_ELITE_SKILL});
    return UnlockBuy(player, UNLOCK_SKILL, skill, CHAR_UNLOCK_SKILL_PRICE, {ACCOUNT_GRANT_SKILL});
}

}  // namespace

// Each page begins with what the player is likely to look for.
void QuartermasterOpen(CTalk& talk) {
    CPlayer& player = talk.player;
    const auto add = [&](ECharTransaction service) { MsgConnSend(player, CharMsgServicePlain{service, 0}); };
    MsgConnSend(player, CharMsgMerchant{talk.speaker.agent});
    add(CHAR_TRANSACTION_UNLOCK_HERO);
    ListHeroes(player);
    add(CHAR_TRANSACTION_UNLOCK_ITEM);
    ListUpgrades(player, ITEM_TYPE_ANY_ARMOR);
    add(CHAR_TRANSACTION_UNLOCK_SKILL);
    ListSkills(player, player.profile.GetProfession());
    ItemsSetMerchant(player, talk.speaker.agent, UnlockUpgrade);
}

void QuartermasterAnswer(CPlayer& player, uint32_t code) {
    const uint32_t value = code & ~CHAR_UNLOCK_KINDS;
    switch (code & CHAR_UNLOCK_KINDS) {
        case CHAR_UNLOCK_HERO:
            return TalkAnswer(player, CHAR_TRANSACTION_UNLOCK_HERO, UnlockHero(player, value));
        case CHAR_UNLOCK_UPGRADES: return ListUpgrades(player, value);
        case CHAR_UNLOCK_SKILL:
            if (value >> CHAR_UNLOCK_PROFESSION_SHIFT)
                return ListSkills(player, value >> CHAR_UNLOCK_PROFESSION_SHIFT);
            return TalkAnswer(player, CHAR_TRANSACTION_UNLOCK_SKILL, UnlockSkill(player, value));
    }
}
