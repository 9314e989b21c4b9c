// The rules of accounts: what they hold, what they have unlocked for matches, and a promotion that runs out.
//
//     UnlockGrant(player, UNLOCK_SKILL, skill);
#pragma once

#include "Sandbox/Server/World/World.h"
#include "Vq/Const/ConstAccount.h"

enum EUnlock : uint8_t { UNLOCK_SKILL, UNLOCK_UPGRADE, UNLOCK_HERO };

Result<void> UnlocksCreateTable(CDatabase& database);
// Returns a bit for each that his account has.
Result<CBitArray> UnlockGetAll(const CPlayer& player, EUnlock kind);
// Unlocks it for ever and for all his characters. He is told, unless he had it; quietly, only his client is.
Result<void> UnlockGrant(CPlayer& player, EUnlock kind, uint32_t id, bool isQuiet = false);
// Does the same in exchange for the first of the grants that his account has, or else for so many of the
// Yard's points. Returns an ECharTransactError or none.
std::optional<uint32_t> UnlockBuy(CPlayer& player, EUnlock kind, uint32_t id, uint32_t points,
                                  std::initializer_list<EAccountGrant> grants);
// Tells him as if it were new to him.
void UnlockAnnounce(CPlayer& player, EUnlock kind, uint32_t id, bool isQuiet = false);
// The promotion lasts as long as he stays in his game.
void UnlockStartPromotion(CPlayer& player, uint32_t promotion, uint32_t seconds);

class CUnlocks final : public CWorldRules {
public:
    using CWorldRules::CWorldRules;

    void OnPlayerLoad(CPlayer& player) override;
};
