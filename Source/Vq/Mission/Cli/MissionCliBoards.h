// What the mission client knows of other players' games: feats, games to observe, and tournaments. For the
// interactive thread. Records are valid until the next message.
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
// If the list is less than a minute old, nothing is requested, and UI_MSG_MISSION_FEAT comes at once.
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
    uint32_t elapsedMinutes;  // at the time of the list
    uint32_t category, matchType;
    uint32_t flags;
    TArray<ObservedTeam> teams = {};  // at most two
};
// UI_MSG_MISSION_OBSERVE_LIST follows: at once if the last request is less than 15 seconds old.
void MissionCliObserveRefresh();
std::span<const ObservedGame> MissionCliObserveGetGames();
const ObservedGame* MissionCliObserveFindGame(uint32_t key);
// Asks to observe a game of the list. The server sends the client there, or else a new list, and
// UI_MSG_OBSERVE_RESULT follows.
void MissionCliObserveGame(uint32_t key);

struct TournamentParty {
    uint32_t id;
    std::u16string name, tag;
    int32_t opponent;  // index of a party, which may be out of range; −1 for none
    TournamentResults results, knockoutResults;
    uint32_t rank;
    bool isActive;
    uint32_t place;
    uint32_t status;
    uint32_t number = 0;  // the party's index + 1
};
constexpr uint32_t TOURNAMENT_INSTANCES_MAX = 64;  // more are ignored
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
// The instance in which the player takes part, or 0.
uint32_t MissionCliTournGetFirstNotice(uint32_t tournament);
std::span<const TournamentParty> MissionCliTournGetParties(uint32_t tournament, uint32_t instance);
// UI_MSG_MISSION_TOURN_INSTANCE follows. If the last request is less than two seconds old, nothing is sent,
// and the milliseconds since then are returned.
uint32_t MissionCliTournRequestParty(uint32_t tournament, uint16_t instance);
// Tells the interface which tournament the player's party waits for. The party client calls it when its state
// changes.
void MissionCliTournUpdateNext();
