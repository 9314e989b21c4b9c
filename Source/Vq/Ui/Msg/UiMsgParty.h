// Broadcasts of the party client. Each comes after the change. Records are borrowed. Party 0 is the player's
// own.
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/Msg/FrameMsg.h"
#include "Engine/Text/CodedString.h"

enum EPartyReason : uint8_t;
enum EPartyNotice : uint8_t;
struct PartyHenchman;
struct PartyHero;
struct PartyMissionChoice;
struct PartyPlayer;
struct PartySearchEntry;

template <class T>
struct TUiOfParty {
    uint32_t party;
    T value;
};

// The party itself. UI_MSG_PARTY_ASSIGNED has the party's id, and whether the player leads it.
inline constexpr TFrameMsg<TUiOfParty<bool>> UI_MSG_PARTY_ASSIGNED;
inline constexpr TFrameMsg<bool> UI_MSG_PARTY_MODE;
inline constexpr TFrameMsg<> UI_MSG_PARTY_LEADER;
inline constexpr TFrameMsg<bool> UI_MSG_PARTY_MEMBERSHIP_LOCK;
inline constexpr TFrameMsg<> UI_MSG_PARTY_LIST_COMPLETE;

// Members. A removed member is named by player id or agent.
struct UiPartyCalledTarget {
    uint32_t caller;  // the newest caller; 0 if that hasn't changed
    AgentId target;
    uint32_t formerCaller;  // whose call has ended; 0 for nobody's

    bool operator==(const UiPartyCalledTarget&) const = default;
};
struct UiPartyHeroRemoved {
    uint32_t party;
    AgentId agent;
    uint32_t owner, hero;
};
using UiPartyPlayerMsg = TFrameMsg<TUiOfParty<const PartyPlayer*>>;
inline constexpr TFrameMsg<UiPartyCalledTarget> UI_MSG_PARTY_CALLED_TARGET;
inline constexpr TFrameMsg<TUiOfParty<const PartyHenchman*>> UI_MSG_PARTY_HENCHMAN_ADDED;
inline constexpr TFrameMsg<TUiOfParty<AgentId>> UI_MSG_PARTY_HENCHMAN_REMOVED;
inline constexpr TFrameMsg<uint32_t> UI_MSG_PARTY_HENCHMEN_CLEARED;
inline constexpr TFrameMsg<TUiOfParty<const PartyHero*>> UI_MSG_PARTY_HERO_ADDED;
inline constexpr TFrameMsg<UiPartyHeroRemoved> UI_MSG_PARTY_HERO_REMOVED;
inline constexpr UiPartyPlayerMsg UI_MSG_PARTY_PLAYER_ADDED;
inline constexpr UiPartyPlayerMsg UI_MSG_PARTY_PLAYER_PRESENT;
inline constexpr UiPartyPlayerMsg UI_MSG_PARTY_PLAYER_BACK;
inline constexpr UiPartyPlayerMsg UI_MSG_PARTY_PLAYER_ABSENT;
inline constexpr UiPartyPlayerMsg UI_MSG_PARTY_PLAYER_AWAY;
inline constexpr TFrameMsg<TUiOfParty<uint32_t>> UI_MSG_PARTY_PLAYER_REMOVED;
inline constexpr UiPartyPlayerMsg UI_MSG_PARTY_PLAYER_READY;
inline constexpr TFrameMsg<TUiOfParty<uint32_t>> UI_MSG_PARTY_EXTRA_MEMBERS;
inline constexpr TFrameMsg<TUiOfParty<AgentId>> UI_MSG_PARTY_MINION_ADDED;
inline constexpr TFrameMsg<TUiOfParty<AgentId>> UI_MSG_PARTY_MINION_REMOVED;

// Invitations, named by the other party.
enum EPartyInviteEnd {
    PARTY_INVITE_RECEIVED_CANCELED,
    PARTY_INVITE_SENT_CANCELED,
    PARTY_INVITE_RECEIVED_DECLINED,
    PARTY_INVITE_SENT_DECLINED,
};
inline constexpr TFrameMsg<uint32_t> UI_MSG_PARTY_INVITE_IN_ADDED;
inline constexpr TFrameMsg<uint32_t> UI_MSG_PARTY_INVITE_OUT_ADDED;
inline constexpr TFrameMsg<TUiOfParty<EPartyInviteEnd>> UI_MSG_PARTY_INVITE_REMOVED;

// Missions and battles
struct UiPartyReason {
    EPartyReason reason;
    CodedView text;
};
struct UiPartyNotice {
    EPartyNotice notice;
    CodedView text;
};
struct UiPartyBattleAnswer {
    EPartyReason reason;  // PARTY_REASON_OK for a notice
    EPartyNotice notice;  // PARTY_NOTICES for a refusal
    CodedView text;
};
struct UiPartyCountdown {
    CodedView text;  // empty when the countdown is over
    bool mayCancel;
    uint32_t seconds;  // 0 without a known end
};
// Also broadcast when the player's part in a tournament has changed.
inline constexpr TFrameMsg<> UI_MSG_PARTY_BATTLES_CHANGED;
inline constexpr TFrameMsg<UiPartyReason> UI_MSG_PARTY_ENTER_REFUSED;
inline constexpr TFrameMsg<bool> UI_MSG_PARTY_ENTERING;
inline constexpr TFrameMsg<UiPartyReason> UI_MSG_PARTY_NOTICE;
inline constexpr TFrameMsg<UiPartyReason> UI_MSG_PARTY_BATTLE_LEAVE_REFUSED;
inline constexpr TFrameMsg<UiPartyCountdown> UI_MSG_PARTY_COUNTDOWN;
inline constexpr TFrameMsg<const PartyMissionChoice*> UI_MSG_PARTY_MISSION_CHOICE;
inline constexpr TFrameMsg<> UI_MSG_PARTY_REDIRECT_OFFERED;
inline constexpr TFrameMsg<bool> UI_MSG_PARTY_ENTER_STATE;
inline constexpr TFrameMsg<UiPartyBattleAnswer> UI_MSG_PARTY_REFUSAL;
inline constexpr TFrameMsg<UiPartyNotice> UI_MSG_PARTY_QUESTION;

// The party search. A number stands for an entry's id.
enum EPartySearchChange : uint32_t {
    PARTY_SEARCH_CHANGED_ALL = 0,
    PARTY_SEARCH_CHANGED_SIZE = 0x1,
    PARTY_SEARCH_CHANGED_FLAGS = 0x2,
    PARTY_SEARCH_CHANGED_CATEGORY = 0x4,
};
struct UiPartySearchChange {
    const PartySearchEntry* entry;
    uint32_t changes;
};
inline constexpr TFrameMsg<const PartySearchEntry*> UI_MSG_PARTY_SEARCH_ENTRY_ADDED;
inline constexpr TFrameMsg<uint32_t> UI_MSG_PARTY_SEARCH_OWN_ENTRY;
inline constexpr TFrameMsg<uint32_t> UI_MSG_PARTY_SEARCH_ENTRY_REMOVED;
inline constexpr TFrameMsg<UiPartySearchChange> UI_MSG_PARTY_SEARCH_ENTRY_CHANGED;
inline constexpr TFrameMsg<uint32_t> UI_MSG_PARTY_SEARCH_REQUEST_IN;
inline constexpr TFrameMsg<uint32_t> UI_MSG_PARTY_SEARCH_REQUEST_CLEARED;
inline constexpr TFrameMsg<uint32_t> UI_MSG_PARTY_SEARCH_REQUEST_OUT;
