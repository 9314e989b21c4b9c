// What everybody sees of a character: who it is, its level, health, energy and status. These functions change
// that and tell all viewers; none of them decides anything.
#pragma once

#include "Sandbox/Server/Char/Folk.h"
#include "Vq/Char/CharPool.h"
#include "Vq/Protocol/CharEventMsg.h"

// Kept for each character's actor.
struct BodyState {
    uint32_t level = 1;
    uint32_t morale = 100;  // per cent of its usual health and energy
    uint32_t status = 0;
    CCharPool health, energy;
    uint32_t exhaustedUntilMs = 0;  // of the game's time
    uint64_t auras = 0;             // a bit for each
    Arms arms;
};
inline BodyState& BodyOf(CActor& actor) { return actor.GetState<BodyState>(); }
// The level of a player's heroes, who are his equals and never beginners.
uint32_t BodyGetHeroLevel(const CPlayer& player);

float BodyGetHealth(CActor& actor);
float BodyGetHealthFraction(CActor& actor);
float BodyGetEnergy(CActor& actor);

// Add so many points. `kind` says how the change is shown, and `skill` what caused it.
void BodyChangeHealth(CActor& actor, ECharChange kind, float amount, AgentId source, uint32_t skill = 0);
void BodyChangeEnergy(CActor& actor, ECharChange kind, float amount);
// The character can hold so much less energy, and gets that room back slowly.
void BodyExhaust(CActor& actor, uint32_t points);
// Sets how many points a second they change by.
void BodySetRates(CActor& actor, float health, float energy);
void BodySetFractions(CActor& actor, float health, float energy);
void BodySetStatus(CActor& actor, uint32_t bits, bool isOn);
void BodySetAuras(CActor& actor, uint64_t auras);
void BodySetArms(CActor& actor, const Arms& arms);
void BodySetMorale(CActor& actor, uint32_t morale);

inline void BodyTell(CActor& actor, ECharEvent event, uint32_t value = 0) {
    MsgConnSend(actor.game, CharMsgEvent{event, actor.agent, value});
}
inline void BodyTell(CActor& actor, ECharEvent event, AgentId other, uint32_t value) {
    MsgConnSend(actor.game, CharMsgEventWith{event, actor.agent, other, value});
}

// A player's appearance has changed: everybody builds him anew.
void BodyChangeLook(CActor& actor);

// Tells each viewer the classes, the players, and every character as it is.
class CBodies final : public CWorldRules {
public:
    using CWorldRules::CWorldRules;

    void OnListFiles(const GameDesc& desc, WorldManifest& manifest) override;
    void OnPlayerLoad(CPlayer& player) override;
    void OnActorAdd(CActor& actor) override;
    void OnActorAnnounce(CActor& actor, CPlayer& viewer) override;
    void OnActorShow(CActor& actor, CPlayer& viewer) override;
    void OnActorForget(CActor& actor) override;
    void OnProfileChange(CPlayer& player) override;
};
