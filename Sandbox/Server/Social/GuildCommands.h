// What the guild window asks for. Each changes the book, or fails with an EGuildResult as its code.
#pragma once

#include "Sandbox/Server/Social/GuildView.h"
#include "Sandbox/Server/Social/Reach.h"
#include "Sandbox/Server/Store/Accounts.h"

// Who asks.
struct GuildAsker {
    CGuildBook& book;
    CAccounts& accounts;
    const Character& character;
    GuildPresences presences = {};  // the guild's history names members as the list does
    CReach* reach = nullptr;        // for a player: those who prepare a guild may ask everybody
    // Gets the guilds that the command changes, as they were.
    std::map<uint32_t, GuildRecord>* before = nullptr;
};

// Founds the guild with the character as its leader, who must have none.
Result<void> GuildFound(const GuildAsker& asker, GuildRecord guild);

// Removes guests whose eight hours are over.
Result<void> GuildSeeOffGuests(CGuildBook& book);

Result<void> GuildCarryOut(const GuildAsker& asker, const GuildMsgInvite& message);
Result<void> GuildCarryOut(const GuildAsker& asker, const GuildMsgCancelInvite& message);
Result<void> GuildCarryOut(const GuildAsker& asker, const GuildMsgAccept& message);
Result<void> GuildCarryOut(const GuildAsker& asker, const GuildMsgDecline& message);
Result<void> GuildCarryOut(const GuildAsker& asker, const GuildMsgPromote& message);
Result<void> GuildCarryOut(const GuildAsker& asker, const GuildMsgDemote& message);
Result<void> GuildCarryOut(const GuildAsker& asker, const GuildMsgMakeLeader& message);
Result<void> GuildCarryOut(const GuildAsker& asker, const GuildMsgKick& message);
Result<void> GuildCarryOut(const GuildAsker& asker, const GuildMsgRemoveGuest& message);
Result<void> GuildCarryOut(const GuildAsker& asker, const GuildMsgLeave&);
Result<void> GuildCarryOut(const GuildAsker& asker, const GuildMsgSetMotd& message);
Result<void> GuildCarryOut(const GuildAsker& asker, const GuildMsgRemoveAlly& message);
Result<void> GuildCarryOut(const GuildAsker& asker, const GuildMsgLeaveAlliance&);
