// Answers a player's orders to fight and to follow, lets time pass for everybody's buffs, and raises players
// whom nobody else does. A cut line makes no death undone.
#pragma once

#include "Sandbox/Server/Char/Build.h"

constexpr uint32_t FIGHT_RISE_AFTER_MS = 10'000;

class CFights final : public CWorldRules {
public:
    explicit CFights(CGameServer& server);

    void OnGameTick(CGame& game) override;
    void OnPlayerEnter(CPlayer& player) override;
    void OnLeave(CGamePlayer& connection, bool mayReturn) override;
    void OnActorRemove(CActor& actor) override;
    void OnActorDeath(CActor& victim, CActor* killer) override;

private:
    void OnAttack(CPlayer& player, const CharMsgAttack& msg);
    template <class Message>
    void OnUseSkill(CPlayer& player, const Message& msg);
    void OnCancel(CPlayer& player, const CharMsgCancelAction& msg);
    void OnDropUpkeep(CPlayer& player, const CharMsgDropUpkeep& msg);
    void OnFollow(CPlayer& player, const CharMsgFollow& msg);
};
