#include "Sandbox/Server/Fight/Buffs.h"

#include "Vq/Protocol/CharBuffMsg.h"

namespace {

constexpr uint32_t REST_AFTER_MS = 6000;
constexpr float REST_HEALTH_SHARE = 0.06f, ENERGY_RATE = 1.25f, UPKEEP_RATE = 0.5f;
constexpr uint32_t HINDERED_PERCENT_MAX = 75, LIMPING_PERCENT = 40;

struct Buff {
    uint32_t id;
    const SkillData* skill;
    uint32_t amount;
    AgentId keeper;  // 0 for one that is timed
    uint32_t endMs;
};

struct Buffs {
    TArray<Buff> buffs;
    uint32_t keptUp = 0;  // on anybody
    std::optional<uint32_t> lastFightMs;
    float usualSpeed = 0;
};

struct BuffIds {
    uint32_t last = 0;
};

constexpr std::pair<ESkillDeed, EAura> AURAS_OF_DEEDS[] = {
    {SKILL_DEED_MEND, AURA_MEND},     {SKILL_DEED_SHIELD, AURA_SHIELD},  {SKILL_DEED_BRACE, AURA_SHIELD},
    {SKILL_DEED_HASTE, AURA_HASTE},   {SKILL_DEED_RALLY, AURA_RALLY},    {SKILL_DEED_SAP, AURA_SAP},
    {SKILL_DEED_HINDER, AURA_HINDER}, {SKILL_DEED_WEATHER, AURA_HINDER}, {SKILL_DEED_SUFFER, AURA_BLEEDING},
};

constexpr std::pair<ESkillType, uint32_t> STATUS_OF_TYPES[] = {
    {SKILL_TYPE_BOON, CHAR_STATUS_BLESSED},
    {SKILL_TYPE_BURDEN, CHAR_STATUS_CURSED},
    {SKILL_TYPE_CONDITION, CHAR_STATUS_AILING | CHAR_STATUS_BLEEDING},  // the gash is the only one
};

void ApplyRates(CActor& actor) {
    const auto total = [&](ESkillDeed deed) { return float(BuffGetTotal(actor, deed)); };
    const float loss = total(SKILL_DEED_SAP) + total(SKILL_DEED_SUFFER);
    const float rest = !loss && BuffIsResting(actor) ? REST_HEALTH_SHARE * BodyOf(actor).health.GetMax() : 0;
    BodySetRates(actor, total(SKILL_DEED_MEND) + rest - loss,
                 ENERGY_RATE - UPKEEP_RATE * float(actor.GetState<Buffs>().keptUp));
}

void ApplySpeed(CActor& actor) {
    CMoveWorld& moves = actor.game.GetMoves();
    float& usual = actor.GetState<Buffs>().usualSpeed;
    if (!usual) usual = moves.Get(actor.agent).GetMaxSpeed();
    const uint32_t hindered =
        std::min(BuffGetTotal(actor, SKILL_DEED_HINDER) + BuffGetTotal(actor, SKILL_DEED_WEATHER),
                 HINDERED_PERCENT_MAX);
    const float speed = usual * float(100 + BuffGetTotal(actor, SKILL_DEED_HASTE) - hindered) / 100;
    if (speed != moves.Get(actor.agent).GetMaxSpeed()) moves.Order(AgentMsgMaxSpeed{actor.agent, speed});
    BodySetStatus(actor, CHAR_STATUS_LIMPING, hindered >= LIMPING_PERCENT);
}

void Apply(CActor& actor) {
    uint64_t auras = FolkGetData(FolkGetKind(actor)).isLeader && !actor.isDead ? 1 << AURA_LEADER : 0;
    for (const auto& [deed, aura] : AURAS_OF_DEEDS)
        if (BuffGetTotal(actor, deed)) auras |= 1 << aura;
    BodySetAuras(actor, auras);
    for (const auto& [type, status] : STATUS_OF_TYPES)
        BodySetStatus(actor, status,
                      std::ranges::count(actor.GetState<Buffs>().buffs, type,
                                         [](const Buff& buff) { return buff.skill->type; }));
    BodySetStatus(actor, CHAR_STATUS_WITHERING, BuffGetTotal(actor, SKILL_DEED_SAP));
    ApplySpeed(actor);
    if (!actor.isDead) ApplyRates(actor);
}

void RemoveIf(CActor& actor, const std::function<bool(const Buff&)>& isOver) {
    actor.GetState<Buffs>().buffs.RemoveIf([&](const Buff& buff) {
        if (!isOver(buff)) return false;
        if (CPlayer* owner = BuildGetOwner(actor))
            MsgConnSend(*owner, CharMsgBuffTargetRemove{actor.agent, buff.id});
        CActor* keeper = actor.game.FindActor(buff.keeper);
        if (!keeper) return true;
        --keeper->GetState<Buffs>().keptUp;
        if (CPlayer* owner = BuildGetOwner(*keeper))
            MsgConnSend(*owner, CharMsgBuffSourceRemove{buff.keeper, buff.id});
        return true;
    });
}

// All that the keeper keeps up, unless an id names one.
void RemoveKept(CActor& keeper, uint32_t buffId = 0) {
    if (!keeper.GetState<Buffs>().keptUp) return;
    for (CActor* actor : keeper.game.GetActors())
        if (actor->IsCharacter())
            RemoveIf(*actor, [&](const Buff& buff) {
                return buff.keeper == keeper.agent && (!buffId || buff.id == buffId);
            });
}

}  // namespace

void BuffAdd(CActor& target, CActor& source, const SkillData& skill, uint32_t amount, uint32_t seconds) {
    if (target.isDead) return;
    RemoveIf(target, [&](const Buff& buff) { return buff.skill == &skill; });
    const bool isKeptUp = skill.values[2].low == SKILL_VALUE_UPKEEP;
    const uint32_t id = ++target.game.GetState<BuffIds>().last;
    const uint32_t rank = BuildGetSkillRank(source, skill);
    target.GetState<Buffs>().buffs.Add(
        {id, &skill, amount, isKeptUp ? source.agent : 0, target.game.GetTime() + seconds * 1000});

    CPlayer* owner = BuildGetOwner(target);
    if (!isKeptUp) {
        MsgConnSend(owner, CharMsgBuffTargetAddTimed{target.agent, skill.id, rank, id, float(seconds)});
    } else {
        ++source.GetState<Buffs>().keptUp;
        MsgConnSend(owner, CharMsgBuffTargetAdd{target.agent, source.agent, skill.id, rank, id});
        MsgConnSend(BuildGetOwner(source),
                    CharMsgBuffSourceAdd{target.agent, source.agent, skill.id, rank, id});
    }
    Apply(target);
}

uint32_t BuffGetTotal(CActor& actor, ESkillDeed deed) {
    uint32_t total = 0;
    for (const Buff& buff : actor.GetState<Buffs>().buffs)
        total += buff.skill->deed == deed ? buff.amount : 0;
    return total;
}

bool BuffHas(CActor& actor, uint32_t skill) {
    return std::ranges::count(actor.GetState<Buffs>().buffs, &ConstSkillGetData(skill), &Buff::skill);
}

void BuffDropUpkeep(CActor& source, uint32_t buffId) {
    if (buffId) RemoveKept(source, buffId);
}

void BuffClear(CActor& actor) {
    RemoveKept(actor);
    RemoveIf(actor, [](const Buff&) { return true; });
    Apply(actor);
}

void BuffNoteFighting(CActor& actor) {
    actor.GetState<Buffs>().lastFightMs = actor.game.GetTime();
    if (!actor.isDead) ApplyRates(actor);
}

bool BuffIsResting(CActor& actor) {
    const std::optional<uint32_t> last = actor.GetState<Buffs>().lastFightMs;
    return !last || actor.game.GetTime() - *last >= REST_AFTER_MS;
}

void BuffUpdate(CActor& actor) {
    const uint32_t now = actor.game.GetTime();
    if (BodyGetEnergy(actor) <= 0 && BodyOf(actor).energy.GetRate() < 0) RemoveKept(actor);
    RemoveIf(actor, [&](const Buff& buff) {
        return buff.keeper ? !actor.game.FindActor(buff.keeper) : AgentTimeDiff(now, buff.endMs) >= 0;
    });
    Apply(actor);
}
