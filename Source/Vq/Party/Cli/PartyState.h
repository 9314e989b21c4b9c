// The party client's state, for this folder alone.
#pragma once

#include <map>

#include "Base/Rtl/BitArray.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Prop.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Party/Cli/PartyRoster.h"

struct Party {
    uint32_t id = 0;
    CPartyRoster roster;
    uint32_t extraMemberCount = 0;
};

// Reset when the player leaves the game.
struct PartyGame {
    std::map<uint32_t, Party> parties;
    std::optional<Party> building;
    Party* own = nullptr;
    TArray<uint32_t> invitesReceived, invitesSent;
    TArray<uint32_t> callers;  // player ids, the oldest call first

    bool isLeader = false, isHardMode = false, isListComplete = false;
    bool isEntering = false, isRedirectOffered = false;
    // Requests that the server has yet to answer.
    bool isEnterPending = false, isLeavePending = false, isBattlePending = false;
    EPartyBattleState battleState = PARTY_BATTLE_STATE_NONE;
    uint32_t lockCount = 0;

    TArray<std::optional<PartyBattle>> battles;  // indexed by id
    std::optional<PartyMissionChoice> missionChoice;
    std::map<uint32_t, PartySearchEntry> searchEntries;
};

struct PartyState {
    PartyGame game;
    uint32_t tournamentFlags = 0;
    uint32_t ownSearchId = 0;
    CBitArray requestsOut, requestsIn;  // indexed by search entry
};

inline PartyState& PartyGetState() { return PropContextGet()->Get<PartyState>(PROP_SLOT_PARTY); }
inline PartyGame& PartyGetGame() { return PartyGetState().game; }

template <class Message>
void PartySend(const Message& message) {
    MsgConnSend(NetGameClientGetGameConn(), message);
}

// Logs a message that contradicts what the client knows, and is therefore ignored.
template <class... Args>
void PartyRefuse(FormatText<Args...> format, const Args&... args) {
    LogPrintfThrottled(LOG_ERROR, format, args...);
}

void PartyMembersRegister();
void PartyMissionRegister();
void PartySearchRegister();
