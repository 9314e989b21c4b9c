#include "Sandbox/Server/Match/Hunts.h"

#include "Sandbox/Server/Char/Progress.h"
#include "Sandbox/Server/Social/Party.h"
#include "Sandbox/Server/World/KeptBits.h"
#include "Vq/Const/ConstSkill.h"
#include "Vq/Const/ConstWorldMap.h"
#include "Vq/Protocol/CharBuffMsg.h"
#include "Vq/Protocol/CharMapMsg.h"

namespace {

constexpr uint32_t EXPERIENCE = 1500, SKILL_POINTS = 3;

struct Cleared {
    static constexpr char KEEPSAKE[] = "Cleared";

    TKeptBits<MISSIONS> missions;
};

// The foes who were there when the first player came. Who takes a dead one's place doesn't count.
struct Hunt {
    TArray<AgentId> left;
    uint32_t slain = 0;
};

bool IsHard(const CPlayer& player) {
    return player.GetActor() && !player.game.desc.isOutpost && PartyOf(player).isHardMode;
}

Hunt* FindHunt(CGame& game) {
    if (!(ConstMissionGetClientData(game.desc.mission).flags & MISSION_FLAG_SHOWS_CLEARED)) return nullptr;
    if (Hunt* hunt = game.FindState<Hunt>()) return hunt;
    Hunt& hunt = game.GetState<Hunt>();
    for (const CActor* actor : game.GetActors())
        if (actor->teamToken == TEAM_MONSTERS && !actor->isDead) hunt.left.Add(actor->agent);
    return &hunt;
}

void Reward(CPlayer& player) {
    const uint32_t mission = player.game.desc.mission;
    Cleared cleared = player.Load<Cleared>();
    cleared.missions.Add(mission);
    player.Save(cleared);
    MsgConnSend(player, CharMsgMissionCleared{mission, EXPERIENCE, SKILL_POINTS});
    ProgressGainSkillPoints(player, SKILL_POINTS);
    ProgressGainExperience(player, EXPERIENCE);
}

}  // namespace

void CHunts::OnPlayerLoad(CPlayer& player) {
    CharMsgMissionsCleared message;
    for (const uint32_t word : player.Load<Cleared>().missions.words) message.words.Add(word);
    MsgConnSend(player, message);
}

void CHunts::OnPlayerEnter(CPlayer& player) {
    if (!IsHard(player)) return;
    // The mission's state shows among his effects, though no skill has brought it. Skills' effects are
    // numbered from 1.
    constexpr uint32_t BUFF_ID = 1 << 30;
    const AgentId agent = player.GetActor()->agent;
    MsgConnSend(player, CharMsgBuffTargetAdd{agent, agent, SKILL_MISSION_STATUS, 0, BUFF_ID});
    if (const Hunt* hunt = FindHunt(player.game))
        MsgConnSend(player, CharMsgFoeCount{uint32_t(hunt->left.Count()), hunt->slain});
}

void CHunts::OnActorDeath(CActor& victim, CActor*) {
    Hunt* hunt = victim.game.FindState<Hunt>();
    if (!hunt || !std::ranges::count(hunt->left, victim.agent)) return;
    hunt->left.RemoveIf([&](AgentId agent) { return agent == victim.agent; });
    ++hunt->slain;
    for (CPlayer* player : victim.game.GetPlayers()) {
        if (!IsHard(*player)) continue;
        MsgConnSend(*player, CharMsgFoeCount{uint32_t(hunt->left.Count()), hunt->slain});
        if (hunt->left.IsEmpty()) Reward(*player);
    }
}
