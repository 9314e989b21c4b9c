// Those who go with a player: henchmen, heroes and a pet. They follow him or hold a flag, fight along, and
// leave with him.
#pragma once

#include "Sandbox/Server/Char/Build.h"
#include "Vq/Protocol/CharHeroMsg.h"

// Every character has the same heroes, from this one on, and the mercenaries of his account. One hero has to
// be unlocked first.
constexpr uint32_t COMPANION_FIRST_HERO = 1, COMPANION_LOCKED_HERO = 8;
// Unlocks the hero for the game that the player is in. The account keeps what is unlocked (Unlocks.h).
void CompanionUnlockHero(CPlayer& player, uint32_t hero);
// Whether he can come along now.
bool CompanionHasHero(const CPlayer& player, uint32_t hero);

// These add a companion beside the player, who has entered. A henchman who waits for company in this game
// comes himself.
CActor& CompanionAdd(CPlayer& leader, EFolk henchman);
CActor& CompanionAddHero(CPlayer& leader, uint32_t hero);
CActor& CompanionAddPet(CPlayer& leader);
// Adds one who is no member of the party, but listed with it: a minion, a spirit.
CActor& CompanionAddAlly(CPlayer& leader, EFolk folk);
bool CompanionIsAlly(const CActor& actor);
TArray<CActor*> CompanionsOf(const CPlayer& leader);
CPlayer* CompanionGetLeader(const CActor& actor);  // null for whoever goes with nobody
bool CompanionIsTaken(const CActor& actor);

class CCompanions final : public CWorldRules {
public:
    explicit CCompanions(CGameServer& server);

    void OnPlayerLoad(CPlayer& player) override;
    void OnPlayerLeave(CPlayer& player) override;
    void OnActorAnnounce(CActor& actor, CPlayer& viewer) override;
    void OnActorRemove(CActor& actor) override;
    void OnActorShow(CActor& actor, CPlayer& viewer) override;
    void OnActorDeath(CActor& victim, CActor* killer) override;
    void OnGameTick(CGame& game) override;

private:
    void OnChooseMode(CPlayer& player, const CharMsgHeroChooseAiMode& msg);
    void OnLockTarget(CPlayer& player, const CharMsgHeroLockTarget& msg);
    void OnToggleSkill(CPlayer& player, const CharMsgHeroToggleSkill& msg);
    void OnUseSkill(CPlayer& player, const CharMsgHeroSkillUse& msg);
    void OnReleaseSkill(CPlayer& player, const CharMsgHeroSkillRelease& msg);
    void OnPlaceFlag(CPlayer& player, const CharMsgHeroPlaceFlag& msg);
    void OnPlacePartyFlag(CPlayer& player, const CharMsgPartyPlaceFlag& msg);
};
