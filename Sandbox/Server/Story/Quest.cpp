#include "Sandbox/Server/Story/Quest.h"

#include "Sandbox/Server/Char/Build.h"
#include "Sandbox/Server/Char/Progress.h"
#include "Sandbox/Server/Items/Items.h"
#include "Sandbox/Server/Story/Assets.h"
#include "Vq/Const/ConstSkillPlan.h"
#include "Vq/Protocol/MissionPlayMsg.h"

namespace {

struct Goal {
    EPlace place;
    Coord2f at;
};
constexpr Goal GoalAt(EPlace place, std::string_view spot) { return {place, PLACES[place].GetSpot(spot).at}; }

// Takes as many pages as the quest asks for, whatever books they are from, and those that are only lent
// first.
bool TakePages(CPlayer& player) {
    TArray<Ware> found;
    for (const uint8_t marks : {WARE_LENT, EWareMarks{}})
        for (Ware ware : WareListPages()) {
            ware.marks = marks;
            for (uint32_t count = ItemsCount(player, ware); count && found.Count() < QUEST_PAGE_COUNT;
                 --count)
                found.Add(ware);
        }
    return found.Count() == QUEST_PAGE_COUNT &&
           std::ranges::all_of(found, [&](const Ware& ware) { return ItemsTake(player, ware); });
}

struct Plan {
    EFolk giver;
    Goal home;  // where he is
    std::optional<Goal> goal;
    uint32_t flags, count, experience, gold;
    TextId group, name, description;
    TextId step, back;                    // the first is told how many it has been, and of how many
    TextId ask, offers, accept;           // the second is told how many, and of the pay
    TextId done, thanks;                  // as he gives the reward
    bool (*collect)(CPlayer&) = nullptr;  // takes what the player has to bring for it
    EFolk helper = FOLK_NONE;             // whom to see for the first step
    uint32_t skillPoints = 0;             // that he gets beforehand
    EQuest next = QUEST_END;              // to which `lead` sends him on, unless he has taken it
    TextId lead = TEXT_ID_EMPTY;
};

constexpr Goal TRAINERS_POST = GoalAt(PLACE_TOWN, "trainer"), ELDERS_SEAT = GoalAt(PLACE_TOWN, "elder");

constexpr Plan PLANS[] = {
    {FOLK_CAPTAIN, GoalAt(PLACE_TOWN, "captain"), Goal{PLACE_COUNTRY, QUEST_WOLF_DEN}, 0, QUEST_WOLF_COUNT,
     QUEST_EXPERIENCE, QUEST_GOLD, TEXT_QUEST_GROUP, TEXT_QUEST_NAME, TEXT_QUEST_DESCRIPTION,
     TEXT_QUEST_HUNT.id, TEXT_QUEST_RETURN, TEXT_CAPTAIN_ASK, TEXT_CAPTAIN_OFFERS.id, TEXT_CAPTAIN_ACCEPT,
     TEXT_CAPTAIN_REWARD, TEXT_CAPTAIN_DONE},
    {FOLK_TRAINER,
     TRAINERS_POST,
     ELDERS_SEAT,
     CHAR_CHALLENGE_FLAG_GUIDE,
     1,
     200,
     20,
     TEXT_QUEST_GROUP_TOWN,
     TEXT_TOUR_QUEST,
     TEXT_TOUR_DESCRIPTION,
     TEXT_TOUR_STEP,
     TEXT_TOUR_RETURN,
     TEXT_QUEST_ASK,
     TEXT_TOUR_OFFERS,
     TEXT_QUEST_ACCEPT,
     TEXT_QUEST_DONE,
     TEXT_TOUR_THANKS,
     nullptr,
     FOLK_ELDER,
     0,
     QUEST_LESSON,
     TEXT_TOUR_LEAD},
    {FOLK_ELDER,
     ELDERS_SEAT,
     std::nullopt,
     CHAR_CHALLENGE_FLAG_OF_STORY | CHAR_CHALLENGE_FLAG_KEPT,
     1,
     300,
     0,
     TEXT_QUEST_GROUP_TOWN,
     TEXT_LESSON_QUEST,
     TEXT_LESSON_DESCRIPTION,
     TEXT_LESSON_STEP,
     TEXT_LESSON_RETURN,
     TEXT_QUEST_ASK,
     TEXT_LESSON_OFFERS,
     TEXT_QUEST_ACCEPT,
     TEXT_QUEST_DONE,
     TEXT_LESSON_THANKS,
     nullptr,
     FOLK_TRAINER,
     1,
     QUEST_WOLVES,
     TEXT_LESSON_LEAD},
    {FOLK_FARMER, GoalAt(PLACE_COUNTRY, "hamlet"), GoalAt(PLACE_COUNTRY, "hamlet"), 0, QUEST_PAGE_COUNT, 400,
     60, TEXT_QUEST_GROUP, TEXT_PAGES_QUEST, TEXT_PAGES_DESCRIPTION, TEXT_PAGES_STEP, TEXT_ID_EMPTY,
     TEXT_QUEST_ASK, TEXT_PAGES_OFFERS.id, TEXT_QUEST_ACCEPT, TEXT_PAGES_HAND, TEXT_PAGES_THANKS, TakePages},
};
static_assert(std::size(PLANS) == QUEST_END - 1);
const Plan& GetPlan(EQuest quest) { return PLANS[quest - 1]; }

struct Errand {
    enum EStage : uint32_t { OFFERED, TAKEN, RETURNING, FINISHED };

    EStage stage = OFFERED;
    uint32_t count = 0;

    bool IsInLog() const { return stage == TAKEN || stage == RETURNING; }
};
struct Errands {
    static constexpr char KEEPSAKE[] = "Errands";

    std::array<Errand, std::size(PLANS)> all = {};
    uint32_t active = 0;  // 0 for none; stays while he follows the goals of a mission instead

    // `quest` may be whatever a client names.
    bool IsInLog(uint32_t quest) const { return quest && quest < QUEST_END && all[quest - 1].IsInLog(); }
};

const Errand& GetErrand(CPlayer& player, EQuest quest) { return player.GetState<Errands>().all[quest - 1]; }

// A character who is made for matches does no errands.
bool IsOffered(CPlayer& player, EQuest quest) {
    return GetErrand(player, quest).stage == Errand::OFFERED && !player.profile.isPvp;
}

void Change(CPlayer& player, EQuest quest, const Errand& errand) {
    Errands& errands = player.GetState<Errands>();
    errands.all[quest - 1] = errand;
    if (errands.active == quest && !errand.IsInLog()) errands.active = 0;
    player.Save(errands);
    TalkRefreshBangs(player);
}

void SetActive(CPlayer& player, uint32_t quest) {
    player.GetState<Errands>().active = quest;
    player.Save(player.GetState<Errands>());
}

template <class Function>
void VisitQuestsOf(EFolk giver, Function function) {
    for (uint32_t id = 1; id < QUEST_END; ++id)
        if (GetPlan(EQuest{id}).giver == giver) function(EQuest{id});
}

CharMsgQuestTitles GetTitles(const Plan& plan) {
    return {Words(plan.group), Words(plan.name), Words(FolkGetData(plan.giver).name),
            plan.home.place == PLACE_TOWN ? MISSION_TOWN : MISSION_COUNTRY};
}

// What he has to do now.
CodedWords GetStep(CPlayer& player, EQuest quest) {
    const Plan& plan = GetPlan(quest);
    const Errand& errand = GetErrand(player, quest);
    return errand.stage == Errand::RETURNING ? Words(plan.back) : Words(plan.step, errand.count, plan.count);
}
CodedWords GetObjectives(CPlayer& player, EQuest quest) {
    const CodedWords step = Words(TEXT_QUEST_STEP, GetStep(player, quest));
    const Plan& plan = GetPlan(quest);
    return GetErrand(player, quest).stage == Errand::TAKEN
               ? step
               : Words(TEXT_QUEST_STEP_DONE, Words(plan.step, plan.count, plan.count)) + step;
}

// From another map the marker points to the way there.
CharMsgQuestMarker GetMarker(CPlayer& player, EQuest quest) {
    const Plan& plan = GetPlan(quest);
    const std::optional<Goal> goal =
        GetErrand(player, quest).stage == Errand::TAKEN ? plan.goal : std::optional(plan.home);
    if (!goal) return {GAME_MSG_NOWHERE, MISSIONS};
    const Coord2f at = player.game.desc.place == goal->place ? goal->at : player.game.GetPlace().spots[0].at;
    return {{at.x, at.y, 0}, goal->place == PLACE_TOWN ? MISSION_TOWN : MISSION_COUNTRY};
}

void Describe(CPlayer& player, EQuest quest) {
    MsgConnSend(player,
                CharMsgQuestDescribe{quest, Words(GetPlan(quest).description), GetObjectives(player, quest)});
}

void TellActive(CPlayer& player) {
    const EQuest active{player.GetState<Errands>().active};
    if (!active) return;
    MsgConnSend(player, CharMsgQuestActive{active, GetMarker(player, active)});
    Describe(player, active);
}

// Out of the log. Another takes the place of the active one.
template <class Message>
void Remove(CPlayer& player, EQuest quest, Errand::EStage stage, const Message& news) {
    const bool wasActive = player.GetState<Errands>().active == quest;
    Change(player, quest, {stage});
    MsgConnSend(player, news);
    if (!wasActive) return;
    const Errands& errands = player.GetState<Errands>();
    for (uint32_t id = 1; id < QUEST_END; ++id)
        if (errands.IsInLog(id)) {
            SetActive(player, id);
            return TellActive(player);
        }
}

void Accept(CPlayer& player, EQuest quest) {
    const Plan& plan = GetPlan(quest);
    ProgressGainSkillPoints(player, plan.skillPoints);
    Change(player, quest, {Errand::TAKEN});
    SetActive(player, quest);
    MsgConnSend(player, CharMsgQuestTake{quest, GetMarker(player, quest), plan.flags, GetTitles(plan)});
    Describe(player, quest);
}

void Reward(CTalk& talk, EQuest quest) {
    const Plan& plan = GetPlan(quest);
    CPlayer& player = talk.player;
    if (plan.collect && !plan.collect(player)) {
        talk.Say(Words(TEXT_PAGES_TOO_FEW));
        return talk.Offer(TALK_ICON_LEAVE, Words(TEXT_SAY_FAREWELL));
    }
    // A player who can't carry the gold may come again.
    if (plan.gold && !ItemsGive(player, {}, plan.gold)) return;
    Remove(player, quest, Errand::FINISHED, CharMsgQuestFinish{quest});
    MsgConnSend(player, CharMsgQuestReward{plan.experience, 0, plan.gold});
    ProgressGainExperience(player, plan.experience);
    const bool leadsOn = plan.next != QUEST_END && IsOffered(player, plan.next);
    talk.Say(Words(plan.thanks) + (leadsOn ? Words(plan.lead) : CodedWords()));
    talk.Offer(TALK_ICON_LEAVE, Words(TEXT_SAY_FAREWELL));
}

// Whether he has any skill but those that his professions begin with.
bool HasLearned(CPlayer& player) {
    for (uint32_t skill = 0; skill < SKILLS; ++skill) {
        if (!BuildOwnsSkill(player, skill) || skill == SKILL_REVIVE) continue;
        const uint32_t profession = ConstSkillGetData(skill).profession;
        if (!profession || skill - ConstSkillGetPools(profession).fixed.first >= SKILL_PLAIN_ORIGINALS)
            return true;
    }
    return false;
}
// He may have learned from a trainer before he was asked to, or from a book.
void CountEarlierLesson(CPlayer& player) {
    if (QuestIsTaken(player, QUEST_LESSON) && HasLearned(player)) QuestAdvance(player, QUEST_LESSON);
}

void Offer(CTalk& talk, EQuest quest) {
    const Plan& plan = GetPlan(quest);
    const CodedWords pay = plan.gold ? Words(TEXT_QUEST_PAY, plan.experience, plan.gold)
                                     : Words(TEXT_QUEST_PAY_PLAIN, plan.experience);
    talk.Say(Words(TEXT_QUEST_OFFER, Words(plan.name), Words(plan.offers, plan.count, plan.gold), pay));
    talk.Offer(TALK_ICON_ACCEPT, Words(plan.accept), [quest](CTalk& next) {
        Accept(next.player, quest);
        CountEarlierLesson(next.player);
    });
    talk.Offer(TALK_ICON_LEAVE, Words(TEXT_CAPTAIN_DECLINE));
}

}  // namespace

// The next wolf may roam far from where the last one fell.
static void PointToNextWolf(CPlayer& player, const CActor& fallen) {
    if (GetErrand(player, QUEST_WOLVES).stage != Errand::TAKEN) return;
    const CActor* next = nullptr;
    for (const CActor* actor : player.game.GetActors())
        if (actor != &fallen && !actor->isDead && FolkGetKind(*actor) == FOLK_WOLF &&
            (!next || fallen.GetDistance(*actor) < fallen.GetDistance(*next)))
            next = actor;
    if (!next) return;
    const AgentPoint at = next->GetPoint();
    MsgConnSend(player, CharMsgQuestMoveMarker{QUEST_WOLVES, {{at.x, at.y, 0}, MISSION_COUNTRY}});
}

CActor& QuestAddGiver(CGame& game, EFolk folk, const PlaceSpot& spot, ENpcBang bang, CTalk::Page greet) {
    return FolkAdd(game, folk, spot, CHAR_TEAM_TOWNSFOLK, [&](CActor& actor) {
        actor.GetState<Speaker>() = {std::move(greet), [folk, bang](CPlayer& player) {
                                         ENpcBang shown = bang;
                                         VisitQuestsOf(folk, [&](EQuest quest) {
                                             if (IsOffered(player, quest)) shown = NPC_BANG_QUEST;
                                             if (GetErrand(player, quest).stage == Errand::RETURNING)
                                                 shown = NPC_BANG_REWARD;
                                         });
                                         for (uint32_t id = 1; id < QUEST_END; ++id)
                                             if (GetPlan(EQuest{id}).helper == folk &&
                                                 GetErrand(player, EQuest{id}).stage == Errand::TAKEN)
                                                 shown = NPC_BANG_NEXT_STEP;
                                         return shown;
                                     }};
    });
}

void QuestAddReplies(CTalk& talk) {
    CountEarlierLesson(talk.player);
    VisitQuestsOf(FolkGetKind(talk.speaker), [&](EQuest quest) {
        const Plan& plan = GetPlan(quest);
        const Errand::EStage stage = GetErrand(talk.player, quest).stage;
        if (IsOffered(talk.player, quest))
            talk.Offer(TALK_ICON_QUEST, Words(plan.ask), [quest](CTalk& next) { Offer(next, quest); });
        if (stage == Errand::RETURNING || (stage == Errand::TAKEN && plan.collect))
            talk.Offer(TALK_ICON_REWARD, Words(plan.done), [quest](CTalk& next) { Reward(next, quest); });
    });
}

bool QuestIsTaken(CPlayer& player, EQuest quest) { return GetErrand(player, quest).stage == Errand::TAKEN; }

void QuestAdvance(CPlayer& player, EQuest quest) {
    const Errand errand = GetErrand(player, quest);
    if (errand.stage != Errand::TAKEN) return;
    const bool isDone = errand.count + 1 == GetPlan(quest).count;
    Change(player, quest, {isDone ? Errand::RETURNING : Errand::TAKEN, errand.count + 1});
    MsgConnSend(player, CharMsgQuestObjectives{quest, GetObjectives(player, quest)});
    const CodedWords step = GetStep(player, quest);
    PlayerNotify(player, step);
    if (!isDone) return;
    MsgConnSend(player, CharMsgQuestReturn{quest, GetMarker(player, quest)});
    MsgConnSend(player, MissionMsgTextPiece{step});
    MsgConnSend(player, MissionMsgTextAsNotice{});
}

void SpeakerCaptain(CTalk& talk) {
    // The first is for whoever does no errands.
    constexpr TextId LATER[] = {TEXT_CAPTAIN_DONE, TEXT_CAPTAIN_WAITS, TEXT_CAPTAIN_THANKS,
                                TEXT_CAPTAIN_DONE};
    const Errand::EStage stage = GetErrand(talk.player, QUEST_WOLVES).stage;
    talk.Say(IsOffered(talk.player, QUEST_WOLVES) ? Words(TEXT_CAPTAIN_GREETS, talk.player.GetName())
                                                  : Words(LATER[stage]));
    QuestAddReplies(talk);
    talk.Offer(TALK_ICON_LEAVE, Words(TEXT_SAY_FAREWELL));
}

CQuests::CQuests(CGameServer& server) : CWorldRules(server) {
    Listen(&CQuests::OnAbandon, &CQuests::OnAskDescription, &CQuests::OnChoose);
}

void CQuests::OnPlayerLoad(CPlayer& player) {
    const Errands& errands = player.GetState<Errands>() = player.Load<Errands>();
    uint32_t finishedBits = 0;
    for (uint32_t id = 1; id < QUEST_END; ++id)
        finishedBits |= uint32_t(errands.all[id - 1].stage == Errand::FINISHED) << id;
    CharMsgQuestsFinished finished;
    finished.words.Add(finishedBits);
    MsgConnSend(player, finished);

    for (uint32_t id = 1; id < QUEST_END; ++id) {
        if (!errands.IsInLog(id)) continue;
        const Plan& plan = GetPlan(EQuest{id});
        const bool isReturning = errands.all[id - 1].stage == Errand::RETURNING;
        MsgConnSend(player,
                    CharMsgQuestAdd{id, plan.flags | (isReturning ? uint32_t{CHAR_CHALLENGE_FLAG_RETURN} : 0),
                                    GetTitles(plan)});
    }
    TellActive(player);
}

void CQuests::OnActorDeath(CActor& victim, CActor*) {
    if (FolkGetKind(victim) != FOLK_WOLF) return;
    for (CPlayer* player : victim.game.GetPlayers())
        if (player->GetActor()) {
            QuestAdvance(*player, QUEST_WOLVES);
            PointToNextWolf(*player, victim);
        }
}

void CQuests::OnAbandon(CPlayer& player, const CharMsgQuestAbandon& msg) {
    if (!player.GetState<Errands>().IsInLog(msg.quest) || !player.game.desc.isOutpost) return;
    const EQuest quest{*msg.quest};
    if (GetPlan(quest).flags & CHAR_CHALLENGE_FLAG_KEPT) return;
    Remove(player, quest, Errand::OFFERED, CharMsgQuestRemove{quest});
}

void CQuests::OnAskDescription(CPlayer& player, const CharMsgQuestAskDescription& msg) {
    if (player.GetState<Errands>().IsInLog(msg.quest)) Describe(player, EQuest{*msg.quest});
}

void CQuests::OnChoose(CPlayer& player, const CharMsgQuestChoose& msg) {
    if (!player.GetState<Errands>().IsInLog(msg.quest)) return;
    SetActive(player, msg.quest);
    if (msg.needsMarker)
        MsgConnSend(player, CharMsgQuestActive{msg.quest, GetMarker(player, EQuest{*msg.quest})});
}
