// Parties: their members, invitations, entering missions and battles, and the party search.
#pragma once

#include "Vq/Protocol/GameFields.h"

// Reasons for refusing a request. Further reasons have a text, but no name here.
enum EPartyReason : uint8_t {
    PARTY_REASON_PENDING = 2,
    PARTY_REASON_NO_SUCH_PLAYER = 3,
    PARTY_REASON_ALREADY_MEMBER = 4,
    PARTY_REASON_ALREADY_INVITED = 5,
    PARTY_REASON_FULL = 10,
    PARTY_REASON_LOCKED = 11,
    PARTY_REASON_OTHER_LOCKED = 12,
    PARTY_REASON_NOT_HERE = 13,
    PARTY_REASON_NO_MISSION = 15,
    PARTY_REASON_IGNORED = 16,
    PARTY_REASON_NO_SUCH_BATTLE = 33,
    PARTY_REASON_TOO_SMALL = 35,
    PARTY_REASON_TOO_LARGE = 36,
    PARTY_REASON_MEMBER_TRADING = 37,
    PARTY_REASON_STATE = 43,
    PARTY_REASON_LEVEL_LOW = 47,
    PARTY_REASON_LEVEL_HIGH = 48,
    PARTY_REASON_NO_SUCH_GUILD = 50,
    PARTY_REASON_OWN_GUILD = 51,
    PARTY_REASON_GUILD_NOT_READY = 53,
    PARTY_REASON_CHALLENGE_DECLINED = 54,
    PARTY_REASON_NOT_LEADER = 56,
    PARTY_REASON_OPPONENT_LEFT = 58,
    PARTY_REASON_OTHER_DISTRICT = 64,
    PARTY_REASON_TOO_MANY_HELPERS = 69,
    PARTY_REASON_NEEDS_CHAPTER = 71,
    PARTY_REASON_OK = 81,
};
enum EPartyNotice : uint8_t {
    PARTY_NOTICE_LEAVES_PARTY,
    PARTY_NOTICE_WAITING,
    PARTY_NOTICE_OPPONENT_FOUND,
    PARTY_NOTICE_NO_OPPONENT,
    PARTY_NOTICE_DECLINED,
    PARTY_NOTICE_WITHDRAWN,
    PARTY_NOTICE_CHALLENGED,
    PARTY_NOTICE_REGISTERED,
    PARTY_NOTICES,
};
using PartyMsgReason = TMsgBelow<uint8_t, PARTY_REASON_OK, EPartyReason>;
using PartyMsgNotice = TMsgBelow<uint8_t, PARTY_NOTICES, EPartyNotice>;
using PartyMsgText = TGameMsgCoded<122>;

// Ids that are sent as 16 bits.
using PartyMsgId = TMsgBelow<uint16_t, 0x10000, uint32_t>;

// Describes a new or known party: the members that are added between these two messages replace the old ones.
MSG_TO_CLIENT(GAME, 0x1d2, PartyMsgBuildBegin) { PartyMsgId party; };
MSG_TO_CLIENT(GAME, 0x1d3, PartyMsgBuildEnd) { PartyMsgId party; };
// The player's own party.
MSG_TO_CLIENT(GAME, 0x1b2, PartyMsgAssign) {
    PartyMsgId party;
    bool isLeader;
};
MSG_TO_CLIENT(GAME, 0x1ca, PartyMsgLeader) { bool isLeader; };
MSG_TO_CLIENT(GAME, 0x1d5, PartyMsgListComplete){};
MSG_TO_CLIENT(GAME, 0x1be, PartyMsgHardMode) { bool isOn; };
// Members who take up places, but aren't in any list.
MSG_TO_CLIENT(GAME, 0x1db, PartyMsgExtraMembers) {
    PartyMsgId party;
    uint8_t count;
};

enum EPartyPlayerFlags : uint8_t {
    PARTY_PLAYER_PRESENT = 0x1,
    PARTY_PLAYER_READY = 0x2,
    PARTY_PLAYER_AWAY = 0x4,
};
MSG_TO_CLIENT(GAME, 0x1cb, PartyMsgPlayerAdd) {
    PartyMsgId party, player;
    uint8_t flags;
};
MSG_TO_CLIENT(GAME, 0x1cc, PartyMsgPlayerBack) { PartyMsgId party, player; };
MSG_TO_CLIENT(GAME, 0x1cd, PartyMsgPlayerAway) { PartyMsgId party, player; };
MSG_TO_CLIENT(GAME, 0x1ce, PartyMsgPlayerPresent) { PartyMsgId party, player; };
MSG_TO_CLIENT(GAME, 0x1cf, PartyMsgPlayerAbsent) { PartyMsgId party, player; };
MSG_TO_CLIENT(GAME, 0x1d0, PartyMsgPlayerRemove) { PartyMsgId party, player; };
MSG_TO_CLIENT(GAME, 0x1d1, PartyMsgPlayerReady) {
    PartyMsgId party, player;
    bool isReady;
};

MSG_TO_CLIENT(GAME, 0x1bf, PartyMsgHenchmanAdd) {
    PartyMsgId party, agent;
    TGameMsgCoded<20> name;
    GameMsgProfession profession;
    uint8_t level;
};
MSG_TO_CLIENT(GAME, 0x1c0, PartyMsgHenchmanRemove) { PartyMsgId party, agent; };
MSG_TO_CLIENT(GAME, 0x1c1, PartyMsgHenchmenClear) { PartyMsgId party; };
MSG_TO_CLIENT(GAME, 0x1c2, PartyMsgHeroAdd) {
    PartyMsgId party, owner, agent;
    TMsgBelow<uint8_t, HEROES, uint32_t> hero;
    uint8_t level;
};
MSG_TO_CLIENT(GAME, 0x1c3, PartyMsgHeroRemove) { PartyMsgId party, owner, agent; };

// The following messages have the other party's id.
MSG_TO_CLIENT(GAME, 0x1c4, PartyMsgInviteSent) { PartyMsgId party; };
MSG_TO_CLIENT(GAME, 0x1c5, PartyMsgInviteReceived) { PartyMsgId party; };
MSG_TO_CLIENT(GAME, 0x1c6, PartyMsgSentInviteCanceled) { PartyMsgId party; };
MSG_TO_CLIENT(GAME, 0x1c7, PartyMsgReceivedInviteCanceled) { PartyMsgId party; };
MSG_TO_CLIENT(GAME, 0x1c8, PartyMsgReceivedInviteDeclined) { PartyMsgId party; };
MSG_TO_CLIENT(GAME, 0x1c9, PartyMsgSentInviteDeclined) { PartyMsgId party; };

MSG_TO_SERVER(GAME, 0x9b, PartyMsgSetHardMode) { bool isOn; };
MSG_TO_SERVER(GAME, 0x9c, PartyMsgAcceptInvite) { PartyMsgId party; };
MSG_TO_SERVER(GAME, 0x9d, PartyMsgCancelInvite) { PartyMsgId party; };
MSG_TO_SERVER(GAME, 0x9e, PartyMsgDeclineInvite) { PartyMsgId party; };
MSG_TO_SERVER(GAME, 0x9f, PartyMsgInviteAgent) { PartyMsgId agent; };
MSG_TO_SERVER(GAME, 0xa0, PartyMsgInvitePlayer) { PartyMsgId player; };
MSG_TO_SERVER(GAME, 0xa1, PartyMsgInviteByName) { TMsgText<20> name; };
MSG_TO_SERVER(GAME, 0xa2, PartyMsgLeave){};
MSG_TO_SERVER(GAME, 0xa8, PartyMsgKickHenchman) { PartyMsgId agent; };
MSG_TO_SERVER(GAME, 0xa9, PartyMsgKickPlayer) { PartyMsgId player; };
MSG_TO_SERVER(GAME, 0xaf, PartyMsgSetReady) { bool isReady; };

// Entering a mission from a hall: the leader chooses from a list of battles. Meanwhile no one can join or
// leave the party.

MSG_TO_SERVER(GAME, 0x98, PartyMsgEnter){};
MSG_TO_SERVER(GAME, 0x99, PartyMsgCancelEnter){};
MSG_TO_CLIENT(GAME, 0x1b8, PartyMsgEnterRefused) { PartyMsgReason reason; };
MSG_TO_CLIENT(GAME, 0x1b9, PartyMsgEnteringBegin){};
MSG_TO_CLIENT(GAME, 0x1ba, PartyMsgEnteringEnd){};
// An empty text removes the countdown.
MSG_TO_CLIENT(GAME, 0x1bb, PartyMsgCountdown) {
    uint16_t seconds;
    bool mayCancel;
    PartyMsgText text;
};
MSG_TO_CLIENT(GAME, 0x1bc, PartyMsgRefused) { PartyMsgReason reason; };
MSG_TO_CLIENT(GAME, 0x1d4, PartyMsgAlert) { PartyMsgText text; };
MSG_TO_CLIENT(GAME, 0x1e6, PartyMsgQuestion) { PartyMsgNotice notice; };
// The leader can take the party back to its outpost.
MSG_TO_CLIENT(GAME, 0x1d8, PartyMsgRedirectOffer){};
MSG_TO_SERVER(GAME, 0xa7, PartyMsgRedirect){};

// The missions and opponents from which the leader chooses.
constexpr bool PartyMsgIsTextId(TextId text) { return text <= TEXT_ID_NONE; }
struct PartyFoeOption {
    uint32_t value;
    TMsgChecked<TextId, PartyMsgIsTextId> name, description;
};
struct PartyMissionChoice {
    TMsgList<GameMsgMission, 16> missions;
    TMsgRecords<PartyFoeOption, 16> foes;
};
MSG_TO_SERVER(GAME, 0x9a, PartyMsgAskMissionChoice){};
MSG_TO_CLIENT(GAME, 0x1d7, PartyMsgMissionChoice) { PartyMissionChoice choice; };

// Battles

constexpr uint32_t PARTY_BATTLE_SLOTS = 20;
enum EPartyBattleType : uint8_t {
    PARTY_BATTLE_PRACTICE,
    PARTY_BATTLE_SPARRING,
    PARTY_BATTLE_CHALLENGED,  // by the guild or party in `name`
    PARTY_BATTLE_CHALLENGE,   // the player names the opponent
    PARTY_BATTLE_FIELD,
    PARTY_BATTLE_RATED,
    PARTY_BATTLE_TOURNAMENT_REGISTER,
    PARTY_BATTLE_TOURNAMENT_WITHDRAW,
    PARTY_BATTLE_TOURNAMENT_PLAY,
    PARTY_BATTLE_TOURNAMENT_SOON = 10,
    PARTY_BATTLE_TYPES,
};
struct PartyBattle {
    TMsgBelow<uint8_t, PARTY_BATTLE_SLOTS, uint32_t> id;
    TMsgBelow<uint8_t, PARTY_BATTLE_TYPES, EPartyBattleType> type;
    TMsgText<32> name;
    uint32_t rating;
    uint8_t partySize;
    uint32_t tournament;  // 0 for none
};
MSG_TO_CLIENT(GAME, 0x1b3, PartyMsgBattleAdd) { PartyBattle battle; };
MSG_TO_CLIENT(GAME, 0x1b4, PartyMsgBattlesClear){};
// One entry of a list, which ends with PartyMsgBattlesListed.
MSG_TO_CLIENT(GAME, 0x1b5, PartyMsgBattleList) { PartyBattle battle; };
MSG_TO_CLIENT(GAME, 0x1b6, PartyMsgBattlesListed){};
MSG_TO_CLIENT(GAME, 0x1b7, PartyMsgBattleRemove) { TMsgBelow<uint8_t, PARTY_BATTLE_SLOTS, uint32_t> id; };

enum EPartyBattleState : uint8_t {
    PARTY_BATTLE_STATE_NONE,
    PARTY_BATTLE_STATE_WAITING,
    PARTY_BATTLE_STATE_TOURNAMENT = 3,
};
MSG_TO_CLIENT(GAME, 0x1d9, PartyMsgBattleState) {
    EPartyBattleState state;
    bool mayCancel;
    PartyMsgText text;
};
constexpr uint32_t PARTY_TOURNAMENT_FLAG_PLAYING = 0x1;
MSG_TO_CLIENT(GAME, 0x1bd, PartyMsgTournamentFlags) { uint32_t flags; };
MSG_TO_CLIENT(GAME, 0x1d6, PartyMsgBattleLeaveRefused) { PartyMsgReason reason; };
MSG_TO_CLIENT(GAME, 0x1e3, PartyMsgBattleRefused) { PartyMsgReason reason; };
MSG_TO_CLIENT(GAME, 0x1e4, PartyMsgBattleAnswer) { PartyMsgText text; };
MSG_TO_CLIENT(GAME, 0x1e5, PartyMsgBattleNotice) { PartyMsgNotice notice; };

MSG_TO_SERVER(GAME, 0xa3, PartyMsgBattleLeave){};
MSG_TO_SERVER(GAME, 0xa4, PartyMsgBattleChoose) {
    uint8_t id;
    TMsgText<64> opponent;
};
// With `mayAsk`, the server may answer with a notice. To confirm, the leader sends the request again without
// it.
MSG_TO_SERVER(GAME, 0xa5, PartyMsgBattleJoin) { bool mayAsk; };
MSG_TO_SERVER(GAME, 0xa6, PartyMsgBattleJoinMission) {
    GameMsgMission mission;
    uint32_t foes;
    bool mayAsk;
};

// Travelling, together with the leader's party. With `mayAsk`, the server may answer with a question. To
// confirm, the player sends the request again without it.

MSG_TO_SERVER(GAME, 0xb0, PartyMsgTravelByKey) {
    TMsgBlob<16> key;
    bool mayAsk;
};
MSG_TO_SERVER(GAME, 0xb1, PartyMsgTravelToMission) {
    GameMsgMission mission;
    int8_t territory;
    uint16_t district;  // 0 for any
    int8_t language;
    bool mayAsk;
};
MSG_TO_SERVER(GAME, 0xb2, PartyMsgTravelDefault) { bool mayAsk; };

// The party search

enum EPartySearchCategory : uint8_t {
    PARTY_SEARCH_HUNTING,
    PARTY_SEARCH_MISSION,
    PARTY_SEARCH_QUEST,
    PARTY_SEARCH_TRADE,
    PARTY_SEARCH_GUILD,
    PARTY_SEARCH_CATEGORIES,
};
using PartyMsgCategory = TMsgBelow<uint8_t, PARTY_SEARCH_CATEGORIES, EPartySearchCategory>;
constexpr uint8_t PARTY_SEARCH_FLAG_HARD_MODE = 0x1;

struct PartySearchEntry {
    PartyMsgId id;
    uint16_t district;
    uint8_t language;
    uint8_t memberCount, heroCount;
    PartyMsgCategory category;
    uint8_t flags;
    TMsgText<32> description;
    TMsgText<20> leaderName;
    GameMsgProfession primary, secondary;
    uint8_t level;
    uint32_t order;  // the sort order of lists
};
MSG_TO_CLIENT(GAME, 0x1dc, PartyMsgSearchRequestAdd) { PartyMsgId from, to; };
MSG_TO_CLIENT(GAME, 0x1dd, PartyMsgSearchRequestRemove) { PartyMsgId from, to; };
MSG_TO_CLIENT(GAME, 0x1de, PartyMsgSearchEntry) { PartySearchEntry entry; };
MSG_TO_CLIENT(GAME, 0x1df, PartyMsgSearchOwn) { PartyMsgId id; };
MSG_TO_CLIENT(GAME, 0x1e0, PartyMsgSearchRemove) { PartyMsgId id; };
MSG_TO_CLIENT(GAME, 0x1e1, PartyMsgSearchSize) {
    PartyMsgId id;
    uint8_t memberCount, heroCount;
};
MSG_TO_CLIENT(GAME, 0x1e2, PartyMsgSearchCategory) {
    PartyMsgId id;
    PartyMsgCategory category;
    uint8_t flags;
};

MSG_TO_SERVER(GAME, 0xaa, PartyMsgSearchPublish) {
    PartyMsgCategory category;
    TMsgText<32> description;
    PartyMsgId requestTo;  // 0 for nobody
};
MSG_TO_SERVER(GAME, 0xab, PartyMsgSearchUnpublish){};
// Sends a request to the entry, or accepts the request from it.
MSG_TO_SERVER(GAME, 0xac, PartyMsgSearchRequest) { PartyMsgId id; };
MSG_TO_SERVER(GAME, 0xad, PartyMsgSearchDropRequest) { PartyMsgId id; };
MSG_TO_SERVER(GAME, 0xae, PartyMsgSearchSetCategory) { PartyMsgCategory category; };
