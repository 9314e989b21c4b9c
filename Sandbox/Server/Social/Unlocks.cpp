#include "Sandbox/Server/Social/Unlocks.h"

#include "Sandbox/Server/Char/Factions.h"
#include "Sandbox/Server/Fight/Companions.h"
#include "Vq/Const/ConstItemPvp.h"
#include "Vq/Const/ConstSkillPlan.h"
#include "Vq/Protocol/AccountMsg.h"
#include "Vq/Protocol/CharMerchantCodes.h"

namespace {

// What every account begins with: so many of each profession's skills, and of the upgrades, and all heroes
// but one.
constexpr uint32_t FIRST_SKILLS = 8, FIRST_UPGRADES = 6;
constexpr uint32_t PROMOTION_STEP_SECONDS = 10;

struct Promotion {
    std::optional<CNetTimer> timer;
};

CBitArray GetFirstUnlocks(EUnlock kind) {
    CBitArray bits;
    if (kind == UNLOCK_SKILL)
        for (uint32_t profession = 1; profession < CHAR_PROFESSIONS; ++profession)
            for (uint32_t i = 0; i < FIRST_SKILLS; ++i)
                bits.Set(ConstSkillGetPools(profession).fixed.first + i);
    if (kind == UNLOCK_UPGRADE)
        for (uint32_t unlock = 0, count = 0; unlock < ITEM_PVP_UNLOCK_COUNT && count < FIRST_UPGRADES;
             ++unlock)
            if (!ConstItemPvpGetUnlock(unlock).isHidden) bits.Set(unlock), ++count;
    if (kind == UNLOCK_HERO)
        for (uint32_t hero = COMPANION_FIRST_HERO; hero <= FOLK_HEROES; ++hero)
            if (hero != COMPANION_LOCKED_HERO) bits.Set(hero);
    return bits;
}

AccountMsgCodes GetCodes(uint32_t unlock) {
    AccountMsgCodes codes;
    for (const ItemCode code : ItemCodes(ConstItemPvpGetUnlock(unlock).codes)) codes.words.Add(code.word);
    return codes;
}

Result<void> TellFeatures(CPlayer& player) {
    CAccounts& accounts = player.game.world.server.GetAccounts();
    const Account account = TRY(accounts.Get(player.character.account));
    const NetAccountItems held = TRY(accounts.GetItems(account.id));
    const auto clamp = [](uint32_t count) {
        return static_cast<uint16_t>(std::min<uint32_t>(count, UINT16_MAX));
    };
    for (const auto& [kind, count] : held.items) {
        const uint32_t used = kind == NET_ACCOUNT_ITEM_PAID_RENAME ? account.paidRenamesUsed : 0;
        if (kind < ACCOUNT_FEATURES) MsgConnSend(player, AccountMsgFeature{kind, clamp(count), clamp(used)});
    }
    return {};
}

Result<void> TellAll(CPlayer& player) {
    TRY(TellFeatures(player));
    MsgConnSend(player, AccountMsgSkills{TRY(UnlockGetAll(player, UNLOCK_SKILL)).GetWords()});
    const CBitArray heroes = TRY(UnlockGetAll(player, UNLOCK_HERO));
    MsgConnSend(player, AccountMsgHeroes{heroes.GetWords()});
    if (heroes.Test(COMPANION_LOCKED_HERO)) CompanionUnlockHero(player, COMPANION_LOCKED_HERO);
    const CBitArray upgrades = TRY(UnlockGetAll(player, UNLOCK_UPGRADE));
    for (uint32_t unlock = 0; unlock < ITEM_PVP_UNLOCK_COUNT; ++unlock)
        if (upgrades.Test(unlock)) MsgConnSend(player, AccountMsgUpgradeStage{unlock, GetCodes(unlock)});
    MsgConnSend(player, AccountMsgUpgradesCommit{});
    return {};
}

// The client gives its notices only when it is reminded.
void CountDown(CPlayer& player, uint32_t promotion, uint32_t seconds) {
    const uint32_t step = std::min(seconds, PROMOTION_STEP_SECONDS);
    player.GetState<Promotion>().timer->Start(step * 1000, [&player, promotion, left = seconds - step] {
        if (!left) return MsgConnSend(player, AccountMsgPromotionRemove{promotion});
        MsgConnSend(player, AccountMsgPromotionShorten{promotion, left});
        CountDown(player, promotion, left);
    });
}

}  // namespace

Result<void> UnlocksCreateTable(CDatabase& database) {
    return database.Run(
        "CREATE TABLE IF NOT EXISTS Unlocks (account BLOB REFERENCES Accounts, kind, id, PRIMARY KEY "
        "(account, kind, id))");
}

Result<CBitArray> UnlockGetAll(const CPlayer& player, EUnlock kind) {
    CBitArray bits = GetFirstUnlocks(kind);
    for (const DbRow& row : TRY(player.GetDatabase().Query(
             "SELECT id FROM Unlocks WHERE account = ? AND kind = ?", {player.character.account, kind}))) {
        uint32_t id = 0;
        row.Read(id);
        bits.Set(id);
    }
    return bits;
}

Result<void> UnlockGrant(CPlayer& player, EUnlock kind, uint32_t id, bool isQuiet) {
    const uint32_t ends[] = {SKILLS, ITEM_PVP_UNLOCK_COUNT, HEROES};
    if (id >= ends[kind]) return Fail("There is no unlock %u of kind %u", id, kind);
    if (TRY(UnlockGetAll(player, kind)).Test(id)) return {};
    TRY(player.GetDatabase().Run("INSERT INTO Unlocks VALUES (?, ?, ?)",
                                 {player.character.account, kind, id}));
    UnlockAnnounce(player, kind, id, isQuiet);
    return {};
}

std::optional<uint32_t> UnlockBuy(CPlayer& player, EUnlock kind, uint32_t id, uint32_t points,
                                  std::initializer_list<EAccountGrant> grants) {
    CAccounts& accounts = player.game.world.server.GetAccounts();
    const NetGuid& account = player.character.account;
    const Result<CBitArray> unlocked = UnlockGetAll(player, kind);
    const Result<NetAccountItems> held = accounts.GetItems(account);
    if (!unlocked || !held || unlocked->Test(id)) return CHAR_TRANSACT_ERROR_REFUSED;

    const auto grant =
        std::ranges::find_if(grants, [&](EAccountGrant each) { return held->GetCount(each) != 0; });
    const bool isGranted = grant != grants.end();
    if (!isGranted && FactionsGetPoints(player, FACTION_YARD) < points) return CHAR_TRANSACT_ERROR_FACTION;
    const Result<void> done = player.GetDatabase().Together([&]() -> Result<void> {
        if (isGranted) TRY(accounts.UseItem(account, *grant));
        return UnlockGrant(player, kind, id);
    });
    if (!done) {
        LogPrintf(LOG_ERROR, "Unlock %u of kind %u stays locked: %s", id, kind, done.Error());
        return CHAR_TRANSACT_ERROR_REFUSED;
    }
    if (!isGranted)
        FactionsSpend(player, FACTION_YARD, points);
    else if (const Result<void> told = TellFeatures(player); !told)
        LogPrintf(LOG_ERROR, "Can't read what an account was granted: %s", told.Error());
    return {};
}

void UnlockAnnounce(CPlayer& player, EUnlock kind, uint32_t id, bool isQuiet) {
    if (kind == UNLOCK_SKILL) MsgConnSend(player, AccountMsgSkillUnlock{id, isQuiet});
    if (kind == UNLOCK_UPGRADE) MsgConnSend(player, AccountMsgUpgradeUnlock{id, isQuiet, GetCodes(id)});
    if (kind == UNLOCK_HERO) {
        const FolkData& hero = FolkGetData(FolkOfHero(std::min(id, FOLK_HEROES)));
        MsgConnSend(player, AccountMsgHeroUnlock{id, uint8_t(hero.profession), {hero.model}, isQuiet});
        CompanionUnlockHero(player, id);
    }
}

void UnlockStartPromotion(CPlayer& player, uint32_t promotion, uint32_t seconds) {
    MsgConnSend(player, AccountMsgPromotionAdd{promotion, seconds, seconds});
    player.GetState<Promotion>().timer.emplace(player.game.world.server.GetLoop());
    CountDown(player, promotion, seconds);
}

void CUnlocks::OnPlayerLoad(CPlayer& player) {
    if (const Result<void> told = TellAll(player); !told)
        LogPrintf(LOG_ERROR, "Can't read the account of %s: %s", player.GetName(), told.Error());
}
