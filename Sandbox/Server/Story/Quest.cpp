#include "Sandbox/Server/Story/Quest.h"

#include "Sandbox/Server/Char/Progress.h"
#include "Sandbox/Server/Story/Assets.h"
#include "Vq/Protocol/MissionPlayMsg.h"

namespace {

struct Errand {
    static constexpr char KEEPSAKE[] = "Errand";
    enum EStage : uint32_t { OFFERED, TAKEN, RETURNING, FINISHED };

    EStage stage = OFFERED;
    uint32_t wolves = 0;

    bool IsInLog(uint32_t quest = QUEST_WOLVES) const {
        return quest == QUEST_WOLVES && (stage == TAKEN || stage == RETURNING);
    }
};

constexpr Coord2f CAPTAINS_POST = PLACES[PLACE_TOWN].GetSpot("captain").at;

void Change(CPlayer& player, const Errand& errand) {
    player.Save(player.GetState<Errand>() = errand);
    TalkRefreshBangs(player);
}

CharMsgQuestTitles GetTitles() {
    return {Words(TEXT_QUEST_GROUP), Words(TEXT_QUEST_NAME), Words(FolkGetData(FOLK_CAPTAIN).name),
            MISSION_TOWN};
}

CodedWords GetObjectives(const Errand& errand) {
    return errand.stage == Errand::TAKEN ? Words(TEXT_QUEST_HUNT, errand.wolves, QUEST_WOLF_COUNT)
                                         : Words(TEXT_QUEST_RETURN);
}

// From another map it points to the way there.
CharMsgQuestMarker GetMarker(CPlayer& player) {
    const bool isHunting = player.GetState<Errand>().stage == Errand::TAKEN;
    const PlaceInfo& place = player.game.GetPlace();
    Coord2f at = isHunting ? QUEST_WOLF_DEN : CAPTAINS_POST;
    if (player.game.desc.place != (isHunting ? PLACE_COUNTRY : PLACE_TOWN)) at = place.spots[0].at;
    return {{at.x, at.y, 0}, isHunting ? MISSION_COUNTRY : MISSION_TOWN};
}

void Describe(CPlayer& player) {
    MsgConnSend(player, CharMsgQuestDescribe{QUEST_WOLVES, Words(TEXT_QUEST_DESCRIPTION),
                                             GetObjectives(player.GetState<Errand>())});
}

void Accept(CTalk& talk) {
    Change(talk.player, {Errand::TAKEN});
    MsgConnSend(talk.player, CharMsgQuestTake{QUEST_WOLVES, GetMarker(talk.player), 0, GetTitles()});
    Describe(talk.player);
}

void Reward(CTalk& talk) {
    Change(talk.player, {Errand::FINISHED});
    MsgConnSend(talk.player, CharMsgQuestFinish{QUEST_WOLVES});
    MsgConnSend(talk.player, CharMsgQuestReward{QUEST_EXPERIENCE, 0, QUEST_GOLD});
    talk.player.game.world.Tell(&CWorldRules::OnEarnGold, talk.player, QUEST_GOLD);
    ProgressGainExperience(talk.player, QUEST_EXPERIENCE);
}

void Offer(CTalk& talk) {
    talk.Say(Words(TEXT_CAPTAIN_OFFERS, QUEST_WOLF_COUNT, QUEST_GOLD));
    talk.Offer(TALK_ICON_ACCEPT, Words(TEXT_CAPTAIN_ACCEPT), Accept);
    talk.Offer(TALK_ICON_LEAVE, Words(TEXT_CAPTAIN_DECLINE));
}

void Greet(CTalk& talk) {
    switch (talk.player.GetState<Errand>().stage) {
        case Errand::OFFERED:
            talk.Say(Words(TEXT_CAPTAIN_GREETS, talk.player.GetName()));
            talk.Offer(TALK_ICON_QUEST, Words(TEXT_CAPTAIN_ASK), Offer);
            break;
        case Errand::TAKEN: talk.Say(Words(TEXT_CAPTAIN_WAITS)); break;
        case Errand::RETURNING:
            talk.Say(Words(TEXT_CAPTAIN_THANKS));
            talk.Offer(TALK_ICON_REWARD, Words(TEXT_CAPTAIN_REWARD), Reward);
            break;
        case Errand::FINISHED: talk.Say(Words(TEXT_CAPTAIN_DONE)); break;
    }
    talk.Offer(TALK_ICON_LEAVE, Words(TEXT_SAY_FAREWELL));
}

ENpcBang GetBang(CPlayer& player) {
    constexpr ENpcBang BY_STAGE[] = {NPC_BANG_QUEST, NPC_BANG_TALK, NPC_BANG_REWARD, NPC_BANG_TALK};
    return BY_STAGE[player.GetState<Errand>().stage];
}

}  // namespace

CActor& QuestAddGiver(CGame& game, const PlaceSpot& spot) {
    return FolkAdd(game, FOLK_CAPTAIN, spot, TEAM_TOWNSFOLK, [](CActor& actor) {
        actor.GetState<Speaker>() = {Greet, GetBang};
    });
}

CQuests::CQuests(CGameServer& server) : CWorldRules(server) {
    Listen(&CQuests::OnAbandon, &CQuests::OnAskDescription, &CQuests::OnChoose);
}

void CQuests::OnPlayerLoad(CPlayer& player) {
    const Errand& errand = player.GetState<Errand>() = player.Load<Errand>();
    CharMsgQuestsFinished finished;
    finished.words.Add(uint32_t(errand.stage == Errand::FINISHED) << QUEST_WOLVES);
    MsgConnSend(player, finished);
    if (!errand.IsInLog()) return;
    const uint32_t flags = errand.stage == Errand::RETURNING ? uint32_t(CHAR_CHALLENGE_FLAG_RETURN) : 0;
    MsgConnSend(player, CharMsgQuestAdd{QUEST_WOLVES, flags, GetTitles()});
    MsgConnSend(player, CharMsgQuestActive{QUEST_WOLVES, GetMarker(player)});
    Describe(player);
}

void CQuests::OnActorDeath(CActor& victim, CActor*) {
    if (FolkGetKind(victim) != FOLK_WOLF) return;
    for (CPlayer* player : victim.game.GetPlayers()) {
        const Errand errand = player->GetState<Errand>();
        if (!player->GetActor() || errand.stage != Errand::TAKEN) continue;
        const bool isDone = errand.wolves + 1 == QUEST_WOLF_COUNT;
        Change(*player, {isDone ? Errand::RETURNING : Errand::TAKEN, errand.wolves + 1});
        const CodedWords objectives = GetObjectives(player->GetState<Errand>());
        MsgConnSend(*player, CharMsgQuestObjectives{QUEST_WOLVES, objectives});
        PlayerNotify(*player, objectives);
        if (!isDone) continue;
        MsgConnSend(*player, CharMsgQuestReturn{QUEST_WOLVES, GetMarker(*player)});
        MsgConnSend(*player, MissionMsgTextPiece{objectives});
        MsgConnSend(*player, MissionMsgTextAsNotice{});
    }
}

void CQuests::OnAbandon(CPlayer& player, const CharMsgQuestAbandon& msg) {
    if (!player.GetState<Errand>().IsInLog(msg.quest)) return;
    Change(player, {});
    MsgConnSend(player, CharMsgQuestRemove{QUEST_WOLVES});
}

void CQuests::OnAskDescription(CPlayer& player, const CharMsgQuestAskDescription& msg) {
    if (player.GetState<Errand>().IsInLog(msg.quest)) Describe(player);
}

void CQuests::OnChoose(CPlayer& player, const CharMsgQuestChoose& msg) {
    if (msg.needsMarker && player.GetState<Errand>().IsInLog(msg.quest))
        MsgConnSend(player, CharMsgQuestActive{QUEST_WOLVES, GetMarker(player)});
}
