// What the mission client knows of other people's games: feats, games to observe, and tournaments. On the
// interactive thread; records last until the next message.
//
//     MissionCliRequestFeat(board, category);                   // UI_MSG_MISSION_FEAT follows
//     for (uint32_t rank = 0; const MissionFeat* feat = MissionCliGetFeat(board, category, rank); ++rank) ...
#pragma once

#include "Base/Rtl/Array.h"
#include "Vq/Protocol/MissionBoardMsg.h"
#include "Vq/Ui/Msg/UiMsgMission.h"

struct MissionFeat {
    uint32_t rank;
    uint32_t board = 0, category = 0;
    bool hasDetail = false;
    uint32_t score = 0;
    CodedString name = {};
    TArray<std::u16string> members = {};
};
// A list that is less than a minute old is announced again at once.
void MissionCliRequestFeat(uint16_t board, uint8_t category);
const MissionFeat* MissionCliGetFeat(uint32_t board, uint32_t category, uint32_t rank);

struct ObservedTeam {
    uint32_t colorId;
    bool isFeatured;
    std::optional<GuildTabard> tabard;
    CodedString name;
};
struct ObservedGame {
    uint32_t key;
    uint32_t mission;
    uint32_t elapsedMinutes;  // when the list came
    uint32_t category, matchType;
    uint32_t flags;
    TArray<ObservedTeam> teams = {};  // at most two
};
// UI_MSG_MISSION_OBSERVE_LIST follows: at once, within 15 seconds of the last time.
void MissionCliObserveRefresh();
std::span<const ObservedGame> MissionCliObserveGetGames();
const ObservedGame* MissionCliObserveFindGame(uint32_t key);
// One of the list. The way into that game follows, or else a new list and UI_MSG_OBSERVE_RESULT.
void MissionCliObserveGame(uint32_t key);

struct TournamentParty {
    uint32_t id;
    std::u16string name, tag;
    int32_t opponent;  // an index among the parties, which may lie beyond them; −1 for none
    TournamentResults results, knockoutResults;
    uint32_t rank;
    bool isActive;
    uint32_t place;
    uint32_t status;
    uint32_t number = 0;  // its own index, from 1
};
constexpr uint32_t TOURNAMENT_INSTANCES_MAX = 64;  // of which parties are kept, whatever a server claims
struct TournamentInstance {
    uint32_t id;
    uint32_t askedAtMs = 0;
    uint8_t version = 0;
    TArray<TournamentParty> parties = {};
};
struct Tournament {
    uint32_t id;
    MissionMsgTournament info = {};
    uint32_t periodEnd = 0;  // in seconds since 2001, by this machine's clock
    TArray<TournamentInstance> instances = {};
};
std::span<const Tournament> MissionCliTournGetAll();  // by id
const Tournament* MissionCliTournGet(uint32_t tournament);
// The instance that the player takes part in, or 0.
uint32_t MissionCliTournGetFirstNotice(uint32_t tournament);
std::span<const TournamentParty> MissionCliTournGetParties(uint32_t tournament, uint32_t instance);
// UI_MSG_MISSION_TOURN_INSTANCE follows. Within two seconds of the last time nothing is sent, and the result
// is the milliseconds since then.
uint32_t MissionCliTournRequestParty(uint32_t tournament, uint16_t instance);
// Tells the interface what the player's party waits for. The party client calls it when its state changes.
void MissionCliTournUpdateNext();
