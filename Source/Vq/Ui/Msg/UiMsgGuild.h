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
inline constexpr TFrameMsg<const Guild*> UI_MSG_GUILD_INFO_UPDATE{UI_MSG_FIRST + 0xD0};  // all data
inline constexpr TFrameMsg<const Guild*> UI_MSG_GUILD_INFO_ADD{UI_MSG_FIRST + 0xD1};     // name and tabard
inline constexpr TFrameMsg<const Guild*> UI_MSG_GUILD_PROGRESS{UI_MSG_FIRST + 0xD7};     // status
inline constexpr TFrameMsg<> UI_MSG_FRONTIERS_CHANGED{UI_MSG_FIRST + 0xCD};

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
inline constexpr TFrameMsg<const Guild*> UI_MSG_GUILD_JOINED{UI_MSG_FIRST + 0xCB};
inline constexpr TFrameMsg<> UI_MSG_GUILD_CLEARED{UI_MSG_FIRST + 0xCC};
inline constexpr TFrameMsg<> UI_MSG_GUILD_READY{UI_MSG_FIRST + 0xCE};
inline constexpr TFrameMsg<EGuildRank> UI_MSG_GUILD_RANK{UI_MSG_FIRST + 0xCF};
inline constexpr TFrameMsg<uint32_t> UI_MSG_GUILD_TOURNAMENT_POINTS{UI_MSG_FIRST + 0xD2};
inline constexpr TFrameMsg<const GuildEvent*> UI_MSG_GUILD_HISTORY_ADD{UI_MSG_FIRST + 0xD3};
inline constexpr TFrameMsg<GuildFaction> UI_MSG_GUILD_FACTION{UI_MSG_FIRST + 0xD4};
inline constexpr TFrameMsg<uint32_t> UI_MSG_GUILD_HALL{UI_MSG_FIRST + 0xDB};
inline constexpr TFrameMsg<UiGuildMotd> UI_MSG_GUILD_MOTD{UI_MSG_FIRST + 0xDC};
inline constexpr TFrameMsg<uint32_t> UI_MSG_GUILD_LADDER_PLACE{UI_MSG_FIRST + 0xDD};
inline constexpr TFrameMsg<uint32_t> UI_MSG_GUILD_RATING{UI_MSG_FIRST + 0xDE};
inline constexpr TFrameMsg<UiGuildResult> UI_MSG_GUILD_TRANSACTION_RESULT{UI_MSG_FIRST + 0xDF};
inline constexpr TFrameMsg<> UI_MSG_GUILD_CHANGED{UI_MSG_FIRST + 0xE0};

// Allies, invitations and members. A removed one is named by its id, an ally by its guild's.
struct UiGuildMemberUpdate {
    const GuildMember* member;
    uint32_t oldReceivedMs, oldStatus;
};
inline constexpr TFrameMsg<const GuildAllianceEntry*> UI_MSG_GUILD_ALLIANCE_ADD{UI_MSG_FIRST + 0xC8};
inline constexpr TFrameMsg<uint32_t> UI_MSG_GUILD_ALLIANCE_REMOVE{UI_MSG_FIRST + 0xC9};
inline constexpr TFrameMsg<> UI_MSG_GUILD_ALLIANCE_CLEAR{UI_MSG_FIRST + 0xCA};
inline constexpr TFrameMsg<const GuildInvite*> UI_MSG_GUILD_INVITE_ADD{UI_MSG_FIRST + 0xD5};
inline constexpr TFrameMsg<uint32_t> UI_MSG_GUILD_INVITE_REMOVE{UI_MSG_FIRST + 0xD6};
inline constexpr TFrameMsg<const GuildMember*> UI_MSG_GUILD_MEMBER_ADD{UI_MSG_FIRST + 0xD8};
inline constexpr TFrameMsg<uint32_t> UI_MSG_GUILD_MEMBER_REMOVE{UI_MSG_FIRST + 0xD9};
inline constexpr TFrameMsg<UiGuildMemberUpdate> UI_MSG_GUILD_MEMBER_UPDATE{UI_MSG_FIRST + 0xDA};
