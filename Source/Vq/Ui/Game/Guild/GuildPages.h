// The pages of the guild's window, and what they share. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Engine/Frame/Layout/FrameMargins.h"
#include "Vq/Protocol/GuildMsg.h"

extern const TFrameProc<> GuildRosterProc, GuildStatusProc, GuildAllianceProc;
extern const TFrameProc<> GuildHistoryProc;
extern const TFrameProc<uint32_t> GuildMemberProc;  // a row, from the member's id

// The invitations of one kind that have come, and the box to send one with its price.
extern const TFrameProc<EGuildInviteKind> GuildInvitationListProc, GuildInviteEditProc;

struct GuildMember;

struct GuildContext {
    uint32_t page = 0;
    uint32_t closedRanks = 0, closedAllianceRanks = 0;  // a bit for each
};
GuildContext& GuildContextGet();
inline void GuildContextSetOpen(uint32_t& closed, uint32_t rank, bool isOpen) {
    closed = (closed & ~(1u << rank)) | (isOpen ? 0 : 1u << rank);
}

bool GuildIsOfficer();
bool GuildTravelAllowed();  // from here to any hall
bool GuildOfferLeave();     // the player is in a hall, and has another place to go back to
bool GuildHasHall(uint32_t guild);
// 0 for who is here, and where the server hasn't said.
uint32_t GuildGetMinutesAway(const GuildMember& member);

// At the right, if there is one, and room for it beside a list.
void GuildPlaceTabard(CFrameMargins& margins, FrameId frame, const GuildTabard* tabard);
