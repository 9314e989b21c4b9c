// The party client: the player's party and those that the server has described, the way into missions and
// battles, and the party search. It belongs to the current context, on the interactive thread. Commands only
// ask; things change when the server says so, and UiMsgParty.h tells.
//
//     for (const PartyPlayer& player : PartyCliGetPlayers(PARTY_OWN)) AddRow(player.id);
//     if (PartyCliIsLeader()) PartyCliInvitePlayer(target);
//
// What is asked of a party that isn't known is empty, 0 or null. Records are good until the next message.
#pragma once

#include "Base/Rtl/Array.h"
#include "Vq/Protocol/PartyMsg.h"
#include "Vq/Ui/Msg/UiMsgParty.h"

// Once at start-up, before contexts are made.
void PartyCliRegister();
// When the game is left. The interface isn't told.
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
// In the order in which a roster shows them: each player with his heroes, then henchmen, then minions.
struct PartyMember {
    uint32_t position;
    bool isPlayer;
    uint32_t id;  // of the player, or else of the agent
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
// Heroes, henchmen and minions; not players.
const PartyMember* PartyCliFindMemberByAgent(uint32_t party, AgentId agent);

// True where the party or the player isn't known: nobody waits for him.
bool PartyCliIsPlayerReady(uint32_t party, uint32_t player);
// Of the own party's players who have called a target; 0 is the last to have done so.
const PartyPlayer* PartyCliGetCaller(uint32_t age);

// The other parties, oldest invitation first.
std::span<const uint32_t> PartyCliGetInvitesReceived();
std::span<const uint32_t> PartyCliGetInvitesSent();
bool PartyCliIsPlayerInvited(uint32_t player);

// For the character client, whose messages bring these.
void PartyCliPlayerSetTarget(uint32_t player, AgentId target);
void PartyCliMinionAdd(uint32_t party, AgentId agent);
void PartyCliMinionRemove(uint32_t party, AgentId agent);

// The own party's state

bool PartyCliIsLeader();
bool PartyCliIsHardMode();
bool PartyCliIsListComplete();
bool PartyCliIsEnteringMission();
// It waits for a battle, or is on its way there.
bool PartyCliIsBattleStateSet();
bool PartyCliIsInTournament();
bool PartyCliIsMembershipLocked();

// Commands. All need a party, and these do nothing unless the player leads it.

void PartyCliInviteAgent(AgentId henchman);
void PartyCliInvitePlayer(uint32_t player);
void PartyCliInviteByName(std::u16string_view name);
// Nor for an invitation that has gone meanwhile.
void PartyCliInviteAccept(uint32_t party);
void PartyCliInviteDecline(uint32_t party);
void PartyCliInviteCancel(uint32_t party);
void PartyCliKickHenchman(AgentId agent);
void PartyCliKickPlayer(uint32_t player);

void PartyCliLeave();
void PartyCliSetReady(bool isReady);
void PartyCliSetHardMode(bool isOn);

// Whether the server has yet to answer one of these. Until then it is asked for no other.
bool PartyCliIsAnswerPending();
// What may not be asked now is refused at once, with UI_MSG_PARTY_NOTICE and a line in the chat.
void PartyCliEnterMission();
void PartyCliCancelEnterMission();
void PartyCliBattleLeave();
// And these with UI_MSG_PARTY_REFUSAL.
void PartyCliBattleChoose(uint32_t battle, std::u16string_view opponent);
void PartyCliBattleChooseByTournament(uint32_t tournament);
void PartyCliBattleJoin(bool mayAsk);
void PartyCliBattleJoinMission(uint32_t mission, uint32_t foes, bool mayAsk);
// Takes the server's offer to go back to the outpost, if there is one.
void PartyCliRedirect();
// Ends in UI_MSG_PARTY_MISSION_CHOICE, which may be at once.
void PartyCliAskMissionChoice();

// These need no party.
void PartyCliTravelByKey(const TMsgBlob<16>& key, bool mayAsk);
void PartyCliTravelToMission(uint32_t mission, int32_t territory, uint32_t district, int32_t language,
                             bool mayAsk);
void PartyCliTravelDefault(bool mayAsk);

// Battles

// Those that fit the player's part in their tournament. The cursor starts at 0; null ends.
const PartyBattle* PartyCliBattleNext(uint32_t& cursor);
const PartyBattle* PartyCliBattleGet(uint32_t battle);

CodedView PartyCliGetReasonText(EPartyReason reason);
CodedView PartyCliGetNoticeText(EPartyNotice notice);

// The party search. An entry keeps its address until it is removed.

uint32_t PartyCliSearchGetOwnId();  // 0 for none
const PartySearchEntry* PartyCliSearchGet(uint32_t id);
const PartySearchEntry* PartyCliSearchEnum(uint32_t& cursor);
// Whether the own entry has asked to join that one, or that one the own.
bool PartyCliSearchTestOutgoing(uint32_t id);
bool PartyCliSearchTestIncoming(uint32_t id);

void PartyCliSearchPublish(EPartySearchCategory category, std::u16string_view description,
                           uint32_t requestTo);
void PartyCliSearchUnpublish();
void PartyCliSearchSetCategory(EPartySearchCategory category);
void PartyCliSearchRequestSend(uint32_t id);
void PartyCliSearchRequestDrop(uint32_t id);
