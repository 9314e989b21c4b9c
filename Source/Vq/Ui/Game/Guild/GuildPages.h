// The pages of the guild's window, and what they share. On the interactive thread.
#pragma once

#include <bitset>

#include "Engine/Frame/FrameClass.h"
#include "Engine/Frame/Layout/FrameMargins.h"
#include "Vq/Protocol/GuildMsg.h"

extern const TFrameProc<> GuildRosterProc, GuildStatusProc, GuildAllianceProc;
extern const TFrameProc<> GuildHistoryProc;
extern const TFrameProc<uint32_t> GuildMemberProc;  // a row, from the member's id

// The received invitations of one kind, and the box that sends one, with its price.
extern const TFrameProc<EGuildInviteKind> GuildInvitationListProc, GuildInviteEditProc;
// What is said above that box.
extern const TFrameProc<CodedString> GuildInviteHintProc;

struct GuildMember;

struct GuildContext {
    uint32_t page = 0;
    std::bitset<GUILD_RANKS> closedRanks;
    std::bitset<GUILD_ALLIANCE_RANKS> closedAllianceRanks;
};
GuildContext& GuildContextGet();

bool GuildIsOfficer();
bool GuildTravelAllowed();  // from here to any guild's hall
bool GuildOfferLeave();     // the player is in a hall, and has another place to go back to
bool GuildHasHall(uint32_t guild);
// 0 for a member who is online, and if the server hasn't told.
uint32_t GuildGetMinutesAway(const GuildMember& member);

// Places the guild's tabard on the right, if there is one, and room for it beside a list.
void GuildPlaceTabard(CFrameMargins& margins, FrameId frame, const GuildTabard* tabard);
