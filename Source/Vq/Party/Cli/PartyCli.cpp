#include "Vq/Party/Cli/PartyCli.h"

#include "Vq/Party/Cli/PartyState.h"

void PartyCliRegister() {
    PropRegister<PartyState>(PROP_SLOT_PARTY);
    PartyMembersRegister();
    PartyMissionRegister();
    PartySearchRegister();
}

void PartyCliReset() { PartyGetGame() = {}; }

uint32_t PartyCliGetPartyId() {
    const Party* own = PartyGetGame().own;
    return own ? own->id : 0;
}

bool PartyCliIsLeader() { return PartyGetGame().isLeader; }
bool PartyCliIsHardMode() { return PartyGetGame().isHardMode; }
bool PartyCliIsListComplete() { return PartyGetGame().isListComplete; }
bool PartyCliIsEnteringMission() { return PartyGetGame().isEntering; }
bool PartyCliIsBattleStateSet() { return PartyGetGame().battleState != PARTY_BATTLE_STATE_NONE; }
bool PartyCliIsMembershipLocked() { return PartyGetGame().lockCount > 0; }

bool PartyCliIsInTournament() {
    return PartyGetGame().battleState == PARTY_BATTLE_STATE_TOURNAMENT ||
           (PartyGetState().tournamentFlags & PARTY_TOURNAMENT_FLAG_PLAYING);
}

// Does nothing until the server has sent the player's party: buttons may be pressed before that.
template <class Message>
static void SendAsMember(const Message& message) {
    if (PartyGetGame().own) PartySend(message);
}

template <class Message>
static void SendAsLeader(const Message& message) {
    if (PartyCliIsLeader()) SendAsMember(message);
}

void PartyCliInviteAgent(AgentId henchman) { SendAsLeader(PartyMsgInviteAgent{henchman}); }
void PartyCliInvitePlayer(uint32_t player) { SendAsLeader(PartyMsgInvitePlayer{player}); }
void PartyCliInviteByName(std::u16string_view name) { SendAsLeader(PartyMsgInviteByName{name}); }
void PartyCliKickHenchman(AgentId agent) { SendAsLeader(PartyMsgKickHenchman{agent}); }
void PartyCliKickPlayer(uint32_t player) { SendAsLeader(PartyMsgKickPlayer{player}); }

void PartyCliInviteAccept(uint32_t party) {
    if (std::ranges::count(PartyCliGetInvitesReceived(), party)) SendAsLeader(PartyMsgAcceptInvite{party});
}

void PartyCliInviteDecline(uint32_t party) {
    if (std::ranges::count(PartyCliGetInvitesReceived(), party)) SendAsLeader(PartyMsgDeclineInvite{party});
}

void PartyCliInviteCancel(uint32_t party) {
    if (std::ranges::count(PartyCliGetInvitesSent(), party)) SendAsLeader(PartyMsgCancelInvite{party});
}

void PartyCliLeave() {
    if (!PartyGetGame().own) return;
    const PartyLists& lists = PartyGetGame().own->roster.Get();
    if (lists.Count() - lists.minions.Count() > 1) PartySend(PartyMsgLeave{});
}

void PartyCliSetReady(bool isReady) { SendAsMember(PartyMsgSetReady{isReady}); }

void PartyCliSetHardMode(bool isOn) {
    PartyGetGame().isHardMode = isOn;
    SendAsMember(PartyMsgSetHardMode{isOn});
}

void PartyCliTravelByKey(const TMsgBlob<16>& key, bool mayAsk) {
    PartySend(PartyMsgTravelByKey{key, mayAsk});
}

void PartyCliTravelToMission(uint32_t mission, int32_t territory, uint32_t district, int32_t language,
                             bool mayAsk) {
    PartySend(PartyMsgTravelToMission{mission, static_cast<int8_t>(territory),
                                      static_cast<uint16_t>(district), static_cast<int8_t>(language),
                                      mayAsk});
}

void PartyCliTravelDefault(bool mayAsk) { PartySend(PartyMsgTravelDefault{mayAsk}); }
