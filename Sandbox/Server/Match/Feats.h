// The boards of feats: the best victories of the last day, of the last three months, and of all time. They
// are kept in the database.
#pragma once

#include "Sandbox/Server/World/World.h"
#include "Vq/Protocol/MissionBoardMsg.h"

enum : uint16_t { FEAT_BOARD_RUIN = 1, FEAT_BOARD_ARENA };

Result<void> FeatsCreateTable(CDatabase& database);
// Records the score for all who play in the game.
void FeatsRecord(CGame& game, uint16_t board, uint32_t score);

class CFeats final : public CWorldRules {
public:
    explicit CFeats(CGameServer& server) : CWorldRules(server) { Listen(&CFeats::OnAsk); }

private:
    void OnAsk(CPlayer& player, const MissionMsgFeatRequest& request);
};
