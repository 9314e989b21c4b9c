// What the party's windows share: who can join or leave, how large a party is, and how lists of members
// number their rows. Keeps no state. On the interactive thread.
//
//     if (const GmPartyMember member = PtMemberOfAgent(AvGetTarget()); PtCanAdd(member)) PtInvite(member);
//
// For each parameter `party`, PARTY_OWN is the player's own party.
#pragma once

#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Ui/Game/Panels/GmPartyMsg.h"

// The place

bool PtCanFormParty();
bool PtIsPartyMissionType();   // a party sets out from here
bool PtIsEnterableOutpost();   // the leader chooses battles from a list here
uint32_t PtGetMaxPartySize();  // of the mission
bool PtIsAccountEuropean();    // and sees the adverts of several regions

// Members

// The agent as a member of a party. Nobody if he can't be one.
GmPartyMember PtMemberOfAgent(AgentId agent);
CodedString PtGetMemberName(const GmPartyMember& member);
bool PtIsInParty(uint32_t party, const GmPartyMember& member);

// Whether the player may invite one more: he leads, the party isn't about to leave, and it has room.
bool PtMayInvite();
// Whether this one could be invited: he isn't in the party, and has no invitation yet.
bool PtCanAdd(const GmPartyMember& member);
void PtInvite(const GmPartyMember& member);

// Members can be removed, and so can invitations that were sent.
bool PtSelectionCanRemove(const GmPartyMember& selection);
void PtSelectionRemove(const GmPartyMember& selection);

// A member's number in lists that have a number for each row. It also tells the kinds of members apart.
constexpr uint32_t PtGetRow(const GmPartyMember& member) { return member.kind << 24 | member.id; }
constexpr GmPartyMember PtGetRowMember(uint32_t row) {
    return {static_cast<EGmPartyMember>(row >> 24), row & 0xFF'FFFF};
}

// The broadcasts after which a party has other members, or another size.
constexpr FrameMsgId PT_MEMBER_LIST_MSGS[] = {&UI_MSG_PARTY_HENCHMAN_ADDED,   &UI_MSG_PARTY_HENCHMAN_REMOVED,
                                              &UI_MSG_PARTY_HENCHMEN_CLEARED, &UI_MSG_PARTY_HERO_ADDED,
                                              &UI_MSG_PARTY_HERO_REMOVED,     &UI_MSG_PARTY_PLAYER_ADDED,
                                              &UI_MSG_PARTY_PLAYER_REMOVED,   &UI_MSG_PARTY_EXTRA_MEMBERS};
bool PtIsMemberListMsg(FrameMsgId message);
void PtRegisterMemberListMsgs(FrameId frame);

// The most height at which a list of members, in its first place, ends above the weapons. A longer list
// scrolls.
float PtGetWindowHeightMax();

// Parties

CodedString PtTeamGetDisplayName(uint32_t party);  // with the team's rating, if it has one
CodedView PtPartyGetLeaderName(uint32_t party);
uint32_t PtPartyGetSize(uint32_t party);
uint32_t PtPartyGetSizeNoHenchmen(uint32_t party);

// The categories of the party search by their order in its lists.

EPartySearchCategory PtSearchCategoryFromIndex(uint32_t index);  // PARTY_SEARCH_CATEGORIES past the last
std::optional<uint32_t> PtSearchCategoryToIndex(EPartySearchCategory category);
TextId PtSearchCategoryGetText(EPartySearchCategory category);  // or TEXT_ID_NONE
// The advert's text, as far as the player's filter lets it through.
std::u16string PtSearchGetDescription(const PartySearchEntry& advert);
