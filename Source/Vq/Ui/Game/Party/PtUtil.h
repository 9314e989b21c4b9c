// What the party's windows share: who can join and who can go, how large a party is, and how lists of members
// know them. It keeps no state. On the interactive thread.
//
//     if (const GmPartyMember member = PtMemberOfAgent(AvGetTarget()); PtCanAdd(member)) PtInvite(member);
//
// Where a party is asked for, PARTY_OWN is the player's own.
#pragma once

#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Ui/Game/Panels/GmPartyMsg.h"

// The place

bool PtCanFormParty();
bool PtIsPartyMissionType();   // a party sets out from here
bool PtIsEnterableOutpost();   // into battles that its leader chooses from a list
uint32_t PtGetMaxPartySize();  // of the mission
bool PtIsAccountEuropean();    // whose adverts come from several regions

// Members

// Whom that agent would be in a party. Nobody, if he can't be in one.
GmPartyMember PtMemberOfAgent(AgentId agent);
CodedString PtGetMemberName(const GmPartyMember& member);
bool PtIsInParty(uint32_t party, const GmPartyMember& member);

// Whether the player may ask one more to join: he leads, nobody is on the way, and there is room.
bool PtMayInvite();
// Whether that one could: he isn't in the party, and hasn't been invited.
bool PtCanAdd(const GmPartyMember& member);
void PtInvite(const GmPartyMember& member);

// Also for invitations that were sent.
bool PtSelectionCanRemove(const GmPartyMember& selection);
void PtSelectionRemove(const GmPartyMember& selection);

// In lists that know their rows by a number, members of all kinds are apart.
constexpr uint32_t PtGetRow(const GmPartyMember& member) { return member.kind << 24 | member.id; }
constexpr GmPartyMember PtGetRowMember(uint32_t row) {
    return {static_cast<EGmPartyMember>(row >> 24), row & 0xFF'FFFF};
}

// The broadcasts after which a party has other members, or another size.
constexpr uint32_t PT_MEMBER_LIST_MSGS[] = {
    UI_MSG_PARTY_HENCHMAN_ADDED.id, UI_MSG_PARTY_HENCHMAN_REMOVED.id, UI_MSG_PARTY_HENCHMEN_CLEARED.id,
    UI_MSG_PARTY_HERO_ADDED.id,     UI_MSG_PARTY_HERO_REMOVED.id,     UI_MSG_PARTY_PLAYER_ADDED.id,
    UI_MSG_PARTY_PLAYER_REMOVED.id, UI_MSG_PARTY_EXTRA_MEMBERS.id};
bool PtIsMemberListMsg(uint32_t messageId);
void PtRegisterMemberListMsgs(FrameId frame);

// Where the windows of members first stand, they end above the weapons. A longer list scrolls.
float PtGetWindowHeightMax();

// Parties

CodedString PtTeamGetDisplayName(uint32_t party);  // with its rating, where it has one
CodedView PtPartyGetLeaderName(uint32_t party);
uint32_t PtPartyGetSize(uint32_t party);
uint32_t PtPartyGetSizeNoHenchmen(uint32_t party);

// The party search shows its categories in an order of their own.

EPartySearchCategory PtSearchCategoryFromIndex(uint32_t index);  // none past the last
std::optional<uint32_t> PtSearchCategoryToIndex(EPartySearchCategory category);
TextId PtSearchCategoryGetText(EPartySearchCategory category);  // or TEXT_ID_NONE
// What the advert says, as far as the player's filter lets it through.
std::u16string PtSearchGetDescription(const PartySearchEntry& advert);
