// Information about other players' games: feats, games to observe, and tournaments.
#pragma once

#include "Vq/Const/ConstObserve.h"
#include "Vq/Protocol/MissionPlayMsg.h"

// Feats: a board has a list for each category, and each list is sent entry by entry.

constexpr size_t FEAT_MEMBERS_MAX = 8;

MSG_TO_SERVER(GAME, 0x8d, MissionMsgFeatRequest) {
    uint16_t board;
    uint8_t category;
};
MSG_TO_CLIENT(GAME, 0x192, MissionMsgFeat) {
    uint16_t board;
    bool hasDetail;
    uint8_t category;
    uint8_t rank;  // from 0
    uint32_t score;
    TGameMsgCoded<64> name;
    TMsgRecords<NetCharacterName, FEAT_MEMBERS_MAX> members;
};
MSG_TO_CLIENT(GAME, 0x193, MissionMsgFeatsEnd) {
    uint16_t board;
    uint8_t category;
};

// Games to observe

// Matches without a category are listed by their type.
enum EObserveCategory : uint8_t { OBSERVE_BY_TYPE, OBSERVE_GUILD_MATCHES, OBSERVE_YARD_BOUTS };
enum EObserveMatchType : uint8_t {
    OBSERVE_TYPE_FIRST_EVENT = 1,
    OBSERVE_TYPE_LAST_EVENT = 24,
    OBSERVE_TYPE_EXHIBITION = 101,
};
struct MissionMsgObservedTeam {
    static constexpr uint8_t HAS_TABARD = 0x1, IS_FEATURED = 0x2;

    uint8_t flags = 0;
    MissionMsgColor colorId = {};
    GuildMsgTabard tabard = {};
    TGameMsgCoded<48> name = {};
};
MSG_TO_SERVER(GAME, 0x8f, MissionMsgObserveRefresh){};
MSG_TO_CLIENT(GAME, 0x19d, MissionMsgObservable) {
    uint32_t key;
    GameMsgMission mission;
    uint16_t elapsedMinutes;
    TMsgBelow<uint8_t, OBSERVE_CATEGORIES, uint32_t> category;
    uint8_t matchType;
    uint8_t flags;
    TMsgRecords<MissionMsgObservedTeam, 2> teams;

    bool IsValid() const { return key; }
};
MSG_TO_CLIENT(GAME, 0x19e, MissionMsgObservablesEnd){};
MSG_TO_SERVER(GAME, 0x8e, MissionMsgObserve) { uint32_t key; };

// Tournaments

enum ETournamentType : uint8_t { TOURNAMENT_OF_DUELS, TOURNAMENT_OF_GUILDS };
enum ETournamentPeriod : uint8_t {
    TOURNAMENT_ANNOUNCED,
    TOURNAMENT_REGISTRATION,
    TOURNAMENT_BEFORE_ROUND,
    TOURNAMENT_IN_ROUND,
    TOURNAMENT_FINISHED,
    TOURNAMENT_CANCELED,
    TOURNAMENT_PERIODS,
};

// Times are seconds since 2001.
struct MissionMsgTournamentTimes {
    uint32_t periodAgeSeconds = 0;
    uint32_t start = 0, end = 0;
    uint32_t periodSeconds = 0;
};
struct MissionMsgTournamentRounds {
    uint8_t matchKind = 0, matchNumber = 0;
    uint8_t round = 0;
    uint8_t matchCount = 0, roundCount = 0;
};
struct MissionMsgTournamentCounts {
    uint16_t instances = 0;
    uint16_t parties = 0, partiesMax = 0;
    uint16_t waiting = 0, withdrawn = 0;
};
struct MissionMsgTournament {
    uint32_t id = 0;
    uint8_t type = 0;  // all other types are announced in both kinds of hall
    TextId name = TEXT_ID_UNKNOWN, description = TEXT_ID_NONE;
    MissionMsgTournamentTimes times = {};
    MissionMsgTournamentRounds rounds = {};
    MissionMsgTournamentCounts counts = {};
    uint32_t flags = 0;
    TMsgBelow<uint8_t, TOURNAMENT_TICKETS, uint32_t> ticketType = {};
    uint8_t ticketCount = 0;
    uint32_t registrationEnd = 0;
    TMsgBelow<uint8_t, TOURNAMENT_PERIODS, ETournamentPeriod> period = {};

    bool IsValid() const { return id && name != TEXT_ID_NONE; }
};
// The tournaments between these two messages replace the old list.
MSG_TO_CLIENT(GAME, 0x16f, MissionMsgTournBatchBegin){};
MSG_TO_CLIENT(GAME, 0x170, MissionMsgTournBatchEnd){};
MSG_TO_CLIENT(GAME, 0x171, MissionMsgTournAdd) { MissionMsgTournament tournament; };
MSG_TO_CLIENT(GAME, 0x174, MissionMsgTournReplace) { MissionMsgTournament tournament; };
MSG_TO_CLIENT(GAME, 0x172, MissionMsgTournRemove) { uint32_t tournament; };
MSG_TO_CLIENT(GAME, 0x173, MissionMsgTournClearInstances) { uint32_t tournament; };

// A party's state in a tournament.
enum ETournamentStatus : uint8_t {
    TOURNAMENT_STATUS_NONE,
    TOURNAMENT_STATUS_BYE,
    TOURNAMENT_STATUS_OUT,
    TOURNAMENT_STATUS_GAVE_UP,
    TOURNAMENT_STATUS_PLAYING,
    TOURNAMENT_STATUS_ABSENT,
    TOURNAMENT_STATUS_PREPARING,
    TOURNAMENT_STATUS_WON,
    TOURNAMENT_STATUS_LOST,
    TOURNAMENT_STATUS_DREW,
    TOURNAMENT_STATUS_READY,
    TOURNAMENT_STATUS_ENTERED = 12,
    TOURNAMENT_STATUS_STRUCK_OUT,
};
struct MissionMsgTournNotice {
    uint32_t tournament = 0;
    uint16_t instance = 0;
    uint8_t status = 0;
    TMsgText<64> opponent = {};
};
MSG_TO_CLIENT(GAME, 0x175, MissionMsgTournNoticeAdd) { MissionMsgTournNotice notice; };
MSG_TO_CLIENT(GAME, 0x177, MissionMsgTournNoticeChange) { MissionMsgTournNotice notice; };
MSG_TO_CLIENT(GAME, 0x176, MissionMsgTournNoticeRemove) {
    uint32_t tournament;
    uint16_t instance;  // 0 for any
};

struct TournamentResults {
    uint8_t wins = 0, losses = 0, draws = 0, byes = 0;
    uint16_t points = 0, thousandths = 0;
};
constexpr uint16_t TOURNAMENT_NO_OPPONENT = 0xffff;
// Sends the version of the parties that the client has, or 0.
MSG_TO_SERVER(GAME, 0x96, MissionMsgTournRequestParties) {
    uint32_t tournament;
    uint16_t instance;
    uint8_t version;
};
MSG_TO_CLIENT(GAME, 0x178, MissionMsgTournParty) {
    uint16_t id;
    TMsgText<64> name;
    TMsgText<6> tag;
    uint16_t opponent;  // index of the opponent among the parties
    TournamentResults results, knockoutResults;
    uint32_t rank, isActive, place;
    uint8_t status;
};
// Assigns the parties sent before to a tournament's instance.
MSG_TO_CLIENT(GAME, 0x179, MissionMsgTournInstance) {
    uint32_t tournament;
    uint16_t instance;
    uint8_t version;
};
