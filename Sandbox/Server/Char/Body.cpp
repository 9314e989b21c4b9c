#include "Sandbox/Server/Char/Body.h"

#include "Sandbox/Server/World/Words.h"
#include "Vq/Char/CharData.h"
#include "Vq/Protocol/CharAccountMsg.h"
#include "Vq/Protocol/CharHeroMsg.h"
#include "Vq/Protocol/CharSceneMsg.h"

namespace {

float GetFraction(const CCharPool& pool, uint32_t timeMs) { return pool.Peek(timeMs) / pool.GetMax(); }

uint32_t GetHealthMax(CActor& actor) {
    const BodyState& body = BodyOf(actor);
    const FolkData& folk = FolkGetData(FolkGetKind(actor));
    const uint32_t usual = actor.player || FolkIsHero(FolkGetKind(actor)) ? 80 + 20 * body.level
                           : folk.level                                   ? folk.health
                                                                          : 35 + 9 * body.level;
    return usual * body.morale / 100 + body.arms.health;
}

uint32_t GetEnergyMax(CActor& actor) {
    const BodyState& body = BodyOf(actor);
    return (30 + body.level / 2) * body.morale / 100 + body.arms.energy;
}

void TellMaxima(CActor& actor, IMsgConn& to) {
    MsgConnSend(to, CharMsgEvent{CHAR_EVENT_HEALTH_MAX, actor.agent, GetHealthMax(actor)});
    MsgConnSend(to, CharMsgEvent{CHAR_EVENT_ENERGY_MAX, actor.agent, GetEnergyMax(actor)});
}

void TellFractions(CActor& actor, IMsgConn& to) {
    const BodyState& body = BodyOf(actor);
    const uint32_t now = actor.game.GetTime();
    MsgConnSend(to, CharMsgChange{CHAR_CHANGE_HEALTH_FRACTION, actor.agent, GetFraction(body.health, now)});
    MsgConnSend(to, CharMsgChange{CHAR_CHANGE_ENERGY_FRACTION, actor.agent, GetFraction(body.energy, now)});
}

void TellRate(CActor& actor, IMsgConn& to, ECharChange kind, const CCharPool& pool) {
    MsgConnSend(to, CharMsgChange{kind, actor.agent, pool.GetRate() / pool.GetMax()});
}

void TellArms(CActor& actor, IMsgConn& to) {
    MsgConnSend(to, CharMsgAttackSpeed{actor.agent, BodyOf(actor).arms.seconds, 1.0f});
}

void TellProfessions(CActor& actor, IMsgConn& to) {
    const PlayerProfile& profile = actor.player->profile;
    MsgConnSend(to, CharMsgShownProfessions{actor.agent, ECharProfession(profile.GetProfession()),
                                            ECharProfession(profile.secondaryProfession)});
}

void TellPlayer(const CPlayer& player, const CActor& actor, IMsgConn& to) {
    const PlayerProfile& profile = player.profile;
    MsgConnSend(to, CharMsgPlayerSet{player.id, actor.agent, profile.appearance,
                                     ECharProfession(profile.secondaryProfession),
                                     profile.isPvp ? uint32_t{CHAR_CLASS_FLAG_PVP} : 0, 0, player.GetName()});
}

void SetMaxima(CActor& actor) {
    BodyState& body = BodyOf(actor);
    body.health.SetMax(actor.game.GetTime(), GetHealthMax(actor), !actor.isDead);
    body.energy.SetMax(actor.game.GetTime(), GetEnergyMax(actor), !actor.isDead);
}

constexpr uint32_t EXHAUSTION_MS_PER_POINT = 3000;

float GetEnergyLimit(CActor& actor) {
    const BodyState& body = BodyOf(actor);
    const uint32_t leftMs = body.exhaustedUntilMs - std::min(body.exhaustedUntilMs, actor.game.GetTime());
    return std::max(body.energy.GetMax() - float(leftMs) / EXHAUSTION_MS_PER_POINT, 0.f);
}

void Change(CCharPool& pool, uint32_t timeMs, float amount) {
    pool.SetValueDelta(timeMs, pool.Peek(timeMs), amount, true);
}

}  // namespace

float BodyGetHealth(CActor& actor) { return BodyOf(actor).health.Peek(actor.game.GetTime()); }
float BodyGetHealthFraction(CActor& actor) { return GetFraction(BodyOf(actor).health, actor.game.GetTime()); }
float BodyGetEnergy(CActor& actor) {
    return std::min(BodyOf(actor).energy.Peek(actor.game.GetTime()), GetEnergyLimit(actor));
}

void BodyChangeHealth(CActor& actor, ECharChange kind, float amount, AgentId source, uint32_t skill) {
    CCharPool& health = BodyOf(actor).health;
    Change(health, actor.game.GetTime(), amount);
    if (skill) BodyTell(actor, CHAR_EVENT_CAUSE, skill);
    MsgConnSend(actor.game, CharMsgChangeBy{kind, actor.agent, source, amount / health.GetMax()});
}

void BodyChangeEnergy(CActor& actor, ECharChange kind, float amount) {
    CCharPool& energy = BodyOf(actor).energy;
    energy.SetValueDelta(actor.game.GetTime(), BodyGetEnergy(actor), amount, true);
    MsgConnSend(actor.game, CharMsgChange{kind, actor.agent, amount / energy.GetMax()});
}

void BodyExhaust(CActor& actor, uint32_t points) {
    BodyState& body = BodyOf(actor);
    const float maximum = body.energy.GetMax();
    const float lost = std::min(maximum - GetEnergyLimit(actor) + float(points), maximum);
    body.exhaustedUntilMs = actor.game.GetTime() + uint32_t(lost * EXHAUSTION_MS_PER_POINT);
    MsgConnSend(actor.game, CharMsgEnergyLimit{actor.agent, 1 - lost / maximum,
                                               1000.f / EXHAUSTION_MS_PER_POINT / maximum});
}

void BodySetRates(CActor& actor, float health, float energy) {
    BodyState& body = BodyOf(actor);
    const uint32_t now = actor.game.GetTime();
    if (body.health.SetRate(now, health)) TellRate(actor, actor.game, CHAR_CHANGE_HEALTH_RATE, body.health);
    if (body.energy.SetRate(now, energy)) TellRate(actor, actor.game, CHAR_CHANGE_ENERGY_RATE, body.energy);
}

void BodySetFractions(CActor& actor, float health, float energy) {
    BodyOf(actor).health.SetFraction(actor.game.GetTime(), health);
    BodyOf(actor).energy.SetFraction(actor.game.GetTime(), energy);
    TellFractions(actor, actor.game);
}

void BodySetStatus(CActor& actor, uint32_t bits, bool isOn) {
    BodyState& body = BodyOf(actor);
    const uint32_t status = isOn ? body.status | bits : body.status & ~bits;
    if (std::exchange(body.status, status) == status) return;
    actor.isDead = status & CHAR_STATUS_DEAD;
    // Empties the pools of the dead, as the clients do by themselves.
    for (CCharPool* pool : {&body.health, &body.energy}) {
        if (!actor.isDead) break;
        pool->SetRate(actor.game.GetTime(), 0);
        pool->SetFraction(actor.game.GetTime(), 0);
    }
    MsgConnSend(actor.game, CharMsgStatus{actor.agent, status});
}

void BodySetAuras(CActor& actor, uint64_t auras) {
    for (uint64_t changed = std::exchange(BodyOf(actor).auras, auras) ^ auras; changed;
         changed &= changed - 1) {
        const auto aura = uint32_t(std::countr_zero(changed));
        BodyTell(actor, auras >> aura & 1 ? CHAR_EVENT_AURA_ON : CHAR_EVENT_AURA_OFF, aura);
    }
}

void BodySetArms(CActor& actor, const Arms& arms) {
    const Arms before = std::exchange(BodyOf(actor).arms, arms);
    if (before.seconds != arms.seconds && actor.IsShown()) TellArms(actor, actor.game);
    if (before.health == arms.health && before.energy == arms.energy) return;
    SetMaxima(actor);
    if (actor.IsShown()) TellMaxima(actor, actor.game);
}

void BodySetMorale(CActor& actor, uint32_t morale) {
    if (std::exchange(BodyOf(actor).morale, morale) == morale) return;
    SetMaxima(actor);
    TellMaxima(actor, actor.game);
    MsgConnSend(actor.game, CharMsgMorale{actor.agent, morale});
}

void CBodies::OnListFiles(const GameDesc&, WorldManifest& manifest) {
    for (uint32_t folk = FOLK_NONE + 1; folk < FOLK_KINDS; ++folk)
        manifest.files.Add(FolkGetData(EFolk(folk)).model);
}

void CBodies::OnPlayerLoad(CPlayer& player) {
    MsgConnSend(player, CharMsgTeamToken{player.teamToken});
    for (uint32_t folk = FOLK_NONE + 1; folk < FOLK_KINDS; ++folk) {
        const FolkData& data = FolkGetData(EFolk(folk));
        MsgConnSend(player, CharMsgClassSet{folk, data.model, 0, CharModelValue(data.scalePercent), 0,
                                            data.classFlags, data.profession, data.level, Words(data.name)});
    }
}

void CBodies::OnActorAdd(CActor& actor) {
    if (!actor.IsCharacter()) return;
    BodyState& body = BodyOf(actor);
    const FolkData& folk = FolkGetData(FolkGetKind(actor));
    body.arms = folk.arms;
    if (actor.player) {
        body.level = actor.player->profile.GetLevel();
    } else if (folk.level && !FolkIsHero(FolkGetKind(actor))) {
        body.level = folk.level;
    } else {
        body.arms.damageMin += body.level / 5;
        body.arms.damageMax += body.level * 3 / 10;
        body.arms.armor += body.level / 2;
    }
    SetMaxima(actor);
}

void CBodies::OnActorAnnounce(CActor& actor, CPlayer& viewer) {
    if (!actor.IsCharacter()) return;
    if (const CPlayer* player = actor.player) {
        const PlayerProfile& profile = player->profile;
        TellPlayer(*player, actor, viewer);
        if (profile.playModes)
            MsgConnSend(viewer, CharMsgPlayerBadges{uint16_t(player->id), profile.playModes, 0});
        if (player == &viewer)
            MsgConnSend(viewer, CharMsgSummaryValue{
                                    CharDataAppearanceGet(CHAR_APPEARANCE_RACE, profile.appearance) + 1});
    }
    MsgConnSend(viewer, CharMsgStatusInit{actor.agent, BodyOf(actor).status});
    MsgConnSend(viewer, CharMsgEvent{CHAR_EVENT_LEVEL, actor.agent, BodyOf(actor).level});
}

void CBodies::OnActorShow(CActor& actor, CPlayer& viewer) {
    if (!actor.IsCharacter()) return;
    const BodyState& body = BodyOf(actor);
    TellMaxima(actor, viewer);
    TellFractions(actor, viewer);
    TellRate(actor, viewer, CHAR_CHANGE_HEALTH_RATE, body.health);
    TellRate(actor, viewer, CHAR_CHANGE_ENERGY_RATE, body.energy);
    TellArms(actor, viewer);
    if (actor.player) TellProfessions(actor, viewer);
    if (actor.player) MsgConnSend(viewer, CharMsgMorale{actor.agent, body.morale});
    if (const FolkData& folk = FolkGetData(FolkGetKind(actor)); folk.isLeader)
        MsgConnSend(viewer, CharMsgEvent{CHAR_EVENT_GLOW, actor.agent, folk.profession});
    for (uint32_t aura = 0; aura < AURAS; ++aura)
        if (body.auras >> aura & 1) MsgConnSend(viewer, CharMsgEvent{CHAR_EVENT_AURA_ON, actor.agent, aura});
}

void CBodies::OnActorForget(CActor& actor) {
    if (!actor.IsCharacter()) return;
    MsgConnSend(actor.game, CharMsgForget{actor.agent});
    if (actor.player)
        MsgConnSend(actor.game, CharMsgPlayerRemove{actor.player->id});
    else
        MsgConnSend(actor.game, CharMsgLeave{actor.agent});
}

uint32_t BodyGetHeroLevel(const CPlayer& player) {
    return std::max(player.profile.GetLevel(), uint32_t(FolkGetData(FOLK_HERO).level));
}

void BodyChangeLook(CActor& actor) {
    TellPlayer(*actor.player, actor, actor.game);
    BodyTell(actor, CHAR_EVENT_REBUILD_MODEL);
}

void CBodies::OnProfileChange(CPlayer& player) {
    CActor* actor = player.GetActor();
    if (!actor) return;
    TellProfessions(*actor, player.game);
    const uint32_t level = player.profile.GetLevel();
    if (std::exchange(BodyOf(*actor).level, level) == level) return;
    BodyTell(*actor, CHAR_EVENT_LEVEL_UP, level);
    SetMaxima(*actor);
    TellMaxima(*actor, player.game);
    if (!actor->isDead) BodySetFractions(*actor, 1, 1);
}
