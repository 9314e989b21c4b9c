// The party client: the player's party and other parties that the server has described, entering missions and
// battles, and the party search. The state belongs to the current context, on the interactive thread. A
// command only asks: things change when the server answers, and UiMsgParty.h has the broadcasts.
//
//     for (const PartyPlayer& player : PartyCliGetPlayers(PARTY_OWN)) AddRow(player.id);
//     if (PartyCliIsLeader()) PartyCliInvitePlayer(target);
//
// For an unknown party, functions return an empty value, 0 or null. Records are valid until the next message.
#pragma once

#include "Base/Rtl/Array.h"
#include "Vq/Protocol/PartyMsg.h"
#include "Vq/Ui/Msg/UiMsgParty.h"

// Call it once at start-up, before contexts are made.
void PartyCliRegister();
// Call it when the player leaves the game. Sends no broadcast.
void PartyCliReset();

// Members

constexpr uint32_t PARTY_OWN = 0;

struct PartyPlayer {
    uint32_t id;
    AgentId calledTarget;  // 0 for none
    uint32_t flags;        // EPartyPlayerFlags
};
struct PartyHenchman {
    AgentId agent;
    CodedString name;
    ECharProfession profession;
    uint32_t level;
};
struct PartyHero {
    AgentId agent;
    uint32_t owner;  // a player id
    uint32_t hero, level;
};
// In a roster's order: each player with his heroes, then henchmen, then minions.
struct PartyMember {
    uint32_t position;
    bool isPlayer;
    uint32_t id;  // the player's id, or else the agent's
};

uint32_t PartyCliGetPartyId();
std::span<const PartyPlayer> PartyCliGetPlayers(uint32_t party);
std::span<const PartyHero> PartyCliGetHeroes(uint32_t party);
std::span<const PartyHenchman> PartyCliGetHenchmen(uint32_t party);
std::span<const AgentId> PartyCliGetMinions(uint32_t party);
uint32_t PartyCliGetExtraMemberCount(uint32_t party);
const PartyPlayer* PartyCliFindPlayer(uint32_t party, uint32_t player);
const PartyHero* PartyCliFindHero(uint32_t party, AgentId agent);
const PartyHenchman* PartyCliFindHenchman(uint32_t party, AgentId agent);

const PartyMember* PartyCliGetMember(uint32_t party, uint32_t position);
const PartyMember* PartyCliFindMemberByPlayer(uint32_t party, uint32_t player);
// Finds heroes, henchmen and minions, but no players.
const PartyMember* PartyCliFindMemberByAgent(uint32_t party, AgentId agent);

// Also true if the party or the player is unknown: then there is nobody to wait for.
bool PartyCliIsPlayerReady(uint32_t party, uint32_t player);
// The own party's players who have called a target, the last one first.
const PartyPlayer* PartyCliGetCaller(uint32_t age);

// Ids of the other parties, oldest invitation first.
std::span<const uint32_t> PartyCliGetInvitesReceived();
std::span<const uint32_t> PartyCliGetInvitesSent();
bool PartyCliIsPlayerInvited(uint32_t player);

// For the character client, which handles the messages about these.
void PartyCliPlayerSetTarget(uint32_t player, AgentId target);
void PartyCliMinionAdd(uint32_t party, AgentId agent);
void PartyCliMinionRemove(uint32_t party, AgentId agent);

// The own party's state

bool PartyCliIsLeader();
bool PartyCliIsHardMode();
bool PartyCliIsListComplete();
bool PartyCliIsEnteringMission();
// Whether the party waits for a battle, or is on its way there.
bool PartyCliIsBattleStateSet();
bool PartyCliIsInTournament();
bool PartyCliIsMembershipLocked();

// Commands. All need a party. Those up to PartyCliKickPlayer do nothing unless the player leads it.

void PartyCliInviteAgent(AgentId henchman);
void PartyCliInvitePlayer(uint32_t player);
void PartyCliInviteByName(std::u16string_view name);
// Do nothing if the invitation no longer exists.
void PartyCliInviteAccept(uint32_t party);
void PartyCliInviteDecline(uint32_t party);
void PartyCliInviteCancel(uint32_t party);
void PartyCliKickHenchman(AgentId agent);
void PartyCliKickPlayer(uint32_t player);

void PartyCliLeave();
void PartyCliSetReady(bool isReady);
void PartyCliSetHardMode(bool isOn);

// Whether the server has yet to answer one of the following requests. Until then, others are refused.
bool PartyCliIsAnswerPending();
// If the request isn't possible now, these send UI_MSG_PARTY_NOTICE and write a line in the chat.
void PartyCliEnterMission();
void PartyCliCancelEnterMission();
void PartyCliBattleLeave();
// If the request isn't possible now, these send UI_MSG_PARTY_REFUSAL.
void PartyCliBattleChoose(uint32_t battle, std::u16string_view opponent);
void PartyCliBattleChooseByTournament(uint32_t tournament);
void PartyCliBattleJoin(bool mayAsk);
void PartyCliBattleJoinMission(uint32_t mission, uint32_t foes, bool mayAsk);
// Accepts the server's offer to return to the outpost, if there is one.
void PartyCliRedirect();
// UI_MSG_PARTY_MISSION_CHOICE follows, possibly at once.
void PartyCliAskMissionChoice();

// Travelling needs no party.
void PartyCliTravelByKey(const TMsgBlob<16>& key, bool mayAsk);
void PartyCliTravelToMission(uint32_t mission, int32_t territory, uint32_t district, int32_t language,
                             bool mayAsk);
void PartyCliTravelDefault(bool mayAsk);

// Battles

// Goes through the battles that fit the player's state in their tournament. `cursor` starts at 0; null is the
// end.
const PartyBattle* PartyCliBattleNext(uint32_t& cursor);
const PartyBattle* PartyCliBattleGet(uint32_t battle);

CodedView PartyCliGetReasonText(EPartyReason reason);
CodedView PartyCliGetNoticeText(EPartyNotice notice);

// The party search. Pointers to an entry are valid until it is removed.

uint32_t PartyCliSearchGetOwnId();  // 0 for none
const PartySearchEntry* PartyCliSearchGet(uint32_t id);
const PartySearchEntry* PartyCliSearchEnum(uint32_t& cursor);
// Whether the player's own entry has asked to join the entry (outgoing), or the entry to join the own one.
bool PartyCliSearchTestOutgoing(uint32_t id);
bool PartyCliSearchTestIncoming(uint32_t id);

void PartyCliSearchPublish(EPartySearchCategory category, std::u16string_view description,
                           uint32_t requestTo);
void PartyCliSearchUnpublish();
void PartyCliSearchSetCategory(EPartySearchCategory category);
void PartyCliSearchRequestSend(uint32_t id);
void PartyCliSearchRequestDrop(uint32_t id);
