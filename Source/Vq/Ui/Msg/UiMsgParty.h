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
inline constexpr TFrameMsg<TUiOfParty<bool>> UI_MSG_PARTY_ASSIGNED{UI_MSG_FIRST + 0x114};
inline constexpr TFrameMsg<bool> UI_MSG_PARTY_MODE{UI_MSG_FIRST + 0x11A};
inline constexpr TFrameMsg<> UI_MSG_PARTY_LEADER{UI_MSG_FIRST + 0x122};
inline constexpr TFrameMsg<bool> UI_MSG_PARTY_MEMBERSHIP_LOCK{UI_MSG_FIRST + 0x12A};
inline constexpr TFrameMsg<> UI_MSG_PARTY_LIST_COMPLETE{UI_MSG_FIRST + 0x12B};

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
inline constexpr TFrameMsg<UiPartyCalledTarget> UI_MSG_PARTY_CALLED_TARGET{UI_MSG_FIRST + 0x115};
inline constexpr TFrameMsg<TUiOfParty<const PartyHenchman*>> UI_MSG_PARTY_HENCHMAN_ADDED{UI_MSG_FIRST +
                                                                                         0x11B};
inline constexpr TFrameMsg<TUiOfParty<AgentId>> UI_MSG_PARTY_HENCHMAN_REMOVED{UI_MSG_FIRST + 0x11C};
inline constexpr TFrameMsg<uint32_t> UI_MSG_PARTY_HENCHMEN_CLEARED{UI_MSG_FIRST + 0x11D};
inline constexpr TFrameMsg<TUiOfParty<const PartyHero*>> UI_MSG_PARTY_HERO_ADDED{UI_MSG_FIRST + 0x11E};
inline constexpr TFrameMsg<UiPartyHeroRemoved> UI_MSG_PARTY_HERO_REMOVED{UI_MSG_FIRST + 0x11F};
inline constexpr UiPartyPlayerMsg UI_MSG_PARTY_PLAYER_ADDED{UI_MSG_FIRST + 0x123};
inline constexpr UiPartyPlayerMsg UI_MSG_PARTY_PLAYER_PRESENT{UI_MSG_FIRST + 0x124};
inline constexpr UiPartyPlayerMsg UI_MSG_PARTY_PLAYER_BACK{UI_MSG_FIRST + 0x125};
inline constexpr UiPartyPlayerMsg UI_MSG_PARTY_PLAYER_ABSENT{UI_MSG_FIRST + 0x126};
inline constexpr UiPartyPlayerMsg UI_MSG_PARTY_PLAYER_AWAY{UI_MSG_FIRST + 0x127};
inline constexpr TFrameMsg<TUiOfParty<uint32_t>> UI_MSG_PARTY_PLAYER_REMOVED{UI_MSG_FIRST + 0x128};
inline constexpr UiPartyPlayerMsg UI_MSG_PARTY_PLAYER_READY{UI_MSG_FIRST + 0x129};
inline constexpr TFrameMsg<TUiOfParty<uint32_t>> UI_MSG_PARTY_EXTRA_MEMBERS{UI_MSG_FIRST + 0x132};
inline constexpr TFrameMsg<TUiOfParty<AgentId>> UI_MSG_PARTY_MINION_ADDED{UI_MSG_FIRST + 0x13B};
inline constexpr TFrameMsg<TUiOfParty<AgentId>> UI_MSG_PARTY_MINION_REMOVED{UI_MSG_FIRST + 0x13C};

// Invitations, named by the other party.
enum EPartyInviteEnd {
    PARTY_INVITE_RECEIVED_CANCELED,
    PARTY_INVITE_SENT_CANCELED,
    PARTY_INVITE_RECEIVED_DECLINED,
    PARTY_INVITE_SENT_DECLINED,
};
inline constexpr TFrameMsg<uint32_t> UI_MSG_PARTY_INVITE_IN_ADDED{UI_MSG_FIRST + 0x120};
inline constexpr TFrameMsg<uint32_t> UI_MSG_PARTY_INVITE_OUT_ADDED{UI_MSG_FIRST + 0x121};
inline constexpr TFrameMsg<TUiOfParty<EPartyInviteEnd>> UI_MSG_PARTY_INVITE_REMOVED{UI_MSG_FIRST + 0x131};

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
inline constexpr TFrameMsg<> UI_MSG_PARTY_BATTLES_CHANGED{UI_MSG_FIRST + 0x116};
inline constexpr TFrameMsg<UiPartyReason> UI_MSG_PARTY_ENTER_REFUSED{UI_MSG_FIRST + 0x117};
inline constexpr TFrameMsg<bool> UI_MSG_PARTY_ENTERING{UI_MSG_FIRST + 0x118};
inline constexpr TFrameMsg<UiPartyReason> UI_MSG_PARTY_NOTICE{UI_MSG_FIRST + 0x119};
inline constexpr TFrameMsg<UiPartyReason> UI_MSG_PARTY_BATTLE_LEAVE_REFUSED{UI_MSG_FIRST + 0x12C};
inline constexpr TFrameMsg<UiPartyCountdown> UI_MSG_PARTY_COUNTDOWN{UI_MSG_FIRST + 0x12D};
inline constexpr TFrameMsg<const PartyMissionChoice*> UI_MSG_PARTY_MISSION_CHOICE{UI_MSG_FIRST + 0x12E};
inline constexpr TFrameMsg<> UI_MSG_PARTY_REDIRECT_OFFERED{UI_MSG_FIRST + 0x12F};
inline constexpr TFrameMsg<bool> UI_MSG_PARTY_ENTER_STATE{UI_MSG_FIRST + 0x130};
inline constexpr TFrameMsg<UiPartyBattleAnswer> UI_MSG_PARTY_REFUSAL{UI_MSG_FIRST + 0x13A};
inline constexpr TFrameMsg<UiPartyNotice> UI_MSG_PARTY_QUESTION{UI_MSG_FIRST + 0x13E};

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
inline constexpr TFrameMsg<const PartySearchEntry*> UI_MSG_PARTY_SEARCH_ENTRY_ADDED{UI_MSG_FIRST + 0x133};
inline constexpr TFrameMsg<uint32_t> UI_MSG_PARTY_SEARCH_OWN_ENTRY{UI_MSG_FIRST + 0x134};
inline constexpr TFrameMsg<uint32_t> UI_MSG_PARTY_SEARCH_ENTRY_REMOVED{UI_MSG_FIRST + 0x135};
inline constexpr TFrameMsg<UiPartySearchChange> UI_MSG_PARTY_SEARCH_ENTRY_CHANGED{UI_MSG_FIRST + 0x136};
inline constexpr TFrameMsg<uint32_t> UI_MSG_PARTY_SEARCH_REQUEST_IN{UI_MSG_FIRST + 0x137};
inline constexpr TFrameMsg<uint32_t> UI_MSG_PARTY_SEARCH_REQUEST_CLEARED{UI_MSG_FIRST + 0x138};
inline constexpr TFrameMsg<uint32_t> UI_MSG_PARTY_SEARCH_REQUEST_OUT{UI_MSG_FIRST + 0x139};
