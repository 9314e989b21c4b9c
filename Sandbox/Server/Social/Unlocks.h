// The rules of accounts: what they hold, what they have unlocked for matches, and a promotion that runs out.
//
//     UnlockGrant(player, UNLOCK_SKILL, skill);
#pragma once

#include "Sandbox/Server/World/World.h"

enum EUnlock : uint8_t { UNLOCK_SKILL, UNLOCK_UPGRADE, UNLOCK_HERO };

Result<void> UnlocksCreateTable(CDatabase& database);
// A bit for each that his account has.
Result<CBitArray> UnlockGetAll(const CPlayer& player, EUnlock kind);
// For ever, and for all his characters. He is told, unless he had it.
Result<void> UnlockGrant(CPlayer& player, EUnlock kind, uint32_t id);
// Tells him as if it were new to him.
void UnlockAnnounce(CPlayer& player, EUnlock kind, uint32_t id);
// It lasts as long as he stays in his game.
void UnlockStartPromotion(CPlayer& player, uint32_t promotion, uint32_t seconds);

class CUnlocks final : public CWorldRules {
public:
    using CWorldRules::CWorldRules;

    void OnPlayerLoad(CPlayer& player) override;
};
