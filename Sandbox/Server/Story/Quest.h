// The sandbox's quest, from the captain's offer to her reward.
#pragma once

#include "Sandbox/Server/Char/Talk.h"
#include "Vq/Protocol/CharQuestMsg.h"

constexpr uint32_t QUEST_WOLVES = 1, QUEST_WOLF_COUNT = 3;
constexpr uint32_t QUEST_EXPERIENCE = 1800, QUEST_GOLD = 150;
constexpr Coord2f QUEST_WOLF_DEN = {-4000, -2900};

CActor& QuestAddGiver(CGame& game, const PlaceSpot& spot);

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
