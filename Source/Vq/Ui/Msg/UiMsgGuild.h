// Broadcasts of the guild client. Each comes after the change. Records are borrowed.
#pragma once

#include <string_view>

#include "Engine/Frame/Msg/FrameMsg.h"

enum EGuildRank : uint8_t;
enum EGuildResult : uint8_t;
struct Guild;
struct GuildAllianceEntry;
struct GuildEvent;
struct GuildInvite;
struct GuildMember;

// Any guild of this game
inline constexpr TFrameMsg<const Guild*> UI_MSG_GUILD_INFO_UPDATE;  // all data
inline constexpr TFrameMsg<const Guild*> UI_MSG_GUILD_INFO_ADD;     // name and tabard
inline constexpr TFrameMsg<const Guild*> UI_MSG_GUILD_PROGRESS;     // status
inline constexpr TFrameMsg<> UI_MSG_FRONTIERS_CHANGED;

// The player's guild
struct GuildFaction {
    uint32_t faction, points;

    bool operator==(const GuildFaction&) const = default;
};
struct UiGuildMotd {
    std::u16string_view text, author;
};
struct UiGuildResult {
    uint32_t transaction;
    EGuildResult result;
};
inline constexpr TFrameMsg<const Guild*> UI_MSG_GUILD_JOINED;
inline constexpr TFrameMsg<> UI_MSG_GUILD_CLEARED;
inline constexpr TFrameMsg<> UI_MSG_GUILD_READY;
inline constexpr TFrameMsg<EGuildRank> UI_MSG_GUILD_RANK;
inline constexpr TFrameMsg<uint32_t> UI_MSG_GUILD_TOURNAMENT_POINTS;
inline constexpr TFrameMsg<const GuildEvent*> UI_MSG_GUILD_HISTORY_ADD;
inline constexpr TFrameMsg<GuildFaction> UI_MSG_GUILD_FACTION;
inline constexpr TFrameMsg<uint32_t> UI_MSG_GUILD_HALL;
inline constexpr TFrameMsg<UiGuildMotd> UI_MSG_GUILD_MOTD;
inline constexpr TFrameMsg<uint32_t> UI_MSG_GUILD_LADDER_PLACE;
inline constexpr TFrameMsg<uint32_t> UI_MSG_GUILD_RATING;
inline constexpr TFrameMsg<UiGuildResult> UI_MSG_GUILD_TRANSACTION_RESULT;
inline constexpr TFrameMsg<> UI_MSG_GUILD_CHANGED;

// Allies, invitations and members. A removed one is named by its id, an ally by its guild's.
struct UiGuildMemberUpdate {
    const GuildMember* member;
    uint32_t oldReceivedMs, oldStatus;
};
inline constexpr TFrameMsg<const GuildAllianceEntry*> UI_MSG_GUILD_ALLIANCE_ADD;
inline constexpr TFrameMsg<uint32_t> UI_MSG_GUILD_ALLIANCE_REMOVE;
inline constexpr TFrameMsg<> UI_MSG_GUILD_ALLIANCE_CLEAR;
inline constexpr TFrameMsg<const GuildInvite*> UI_MSG_GUILD_INVITE_ADD;
inline constexpr TFrameMsg<uint32_t> UI_MSG_GUILD_INVITE_REMOVE;
inline constexpr TFrameMsg<const GuildMember*> UI_MSG_GUILD_MEMBER_ADD;
inline constexpr TFrameMsg<uint32_t> UI_MSG_GUILD_MEMBER_REMOVE;
inline constexpr TFrameMsg<UiGuildMemberUpdate> UI_MSG_GUILD_MEMBER_UPDATE;
