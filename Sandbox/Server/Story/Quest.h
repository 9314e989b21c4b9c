// The sandbox's quests, from their offer to the reward: one row of a table each.
//
//     QuestAddGiver(game, FOLK_ELDER, spot, NPC_BANG_TALK, SpeakerElder);
//     QuestAddReplies(talk);                                         in his greeting: what he has for the player
//     QuestAdvance(player, QUEST_TOUR);                              what it asks for has happened
#pragma once

#include "Sandbox/Server/Char/Talk.h"
#include "Vq/Protocol/CharQuestMsg.h"

enum EQuest : uint32_t { QUEST_WOLVES = 1, QUEST_TOUR, QUEST_LESSON, QUEST_PAGES, QUEST_END };

constexpr uint32_t QUEST_WOLF_COUNT = 3, QUEST_PAGE_COUNT = 2;
constexpr uint32_t QUEST_EXPERIENCE = 1800, QUEST_GOLD = 150;
constexpr Coord2f QUEST_WOLF_DEN = {-4000, -2900};

// The bang is for when he has no quest for a player.
CActor& QuestAddGiver(CGame& game, EFolk folk, const PlaceSpot& spot, ENpcBang bang, CTalk::Page greet);
void QuestAddReplies(CTalk& talk);
// Whether he has taken it, and not done it yet.
bool QuestIsTaken(CPlayer& player, EQuest quest);
// Does nothing unless the quest is taken.
void QuestAdvance(CPlayer& player, EQuest quest);
void SpeakerCaptain(CTalk& talk);

class CQuests final : public CWorldRules {
public:
    explicit CQuests(CGameServer& server);

    void OnPlayerLoad(CPlayer& player) override;
    void OnActorDeath(CActor& victim, CActor* killer) override;

private:
    void OnAbandon(CPlayer& player, const CharMsgQuestAbandon& msg);
    void OnAskDescription(CPlayer& player, const CharMsgQuestAskDescription& msg);
    void OnChoose(CPlayer& player, const CharMsgQuestChoose& msg);
};
