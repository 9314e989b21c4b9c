// The player's statistics and titles, and the scores of a match.
#pragma once

#include "Vq/Protocol/GameFields.h"

enum EFaction : uint32_t {
    FACTION_SETTERS,
    FACTION_PRISERS,
    FACTION_YARD,  // its points are the rewards that unlock things for matches
    FACTION_GUILDHALL,
};
// Each faction's points are followed by the sum of all points ever earned.
enum ECharStat : uint32_t {
    CHAR_STAT_EXPERIENCE,
    CHAR_STAT_FACTION_0,
    CHAR_STAT_FACTION_1 = 3,
    CHAR_STAT_FACTION_3 = 5,
    CHAR_STAT_LEVEL = 9,
    CHAR_STAT_FACTION_2 = 11,
    CHAR_STAT_SKILL_POINTS = 13,
    CHAR_STAT_SKILL_POINTS_EARNED,
    CHAR_STATS,
};
constexpr ECharStat CHAR_FACTION_STATS[CHAR_FACTIONS] = {CHAR_STAT_FACTION_0, CHAR_STAT_FACTION_1,
                                                         CHAR_STAT_FACTION_2, CHAR_STAT_FACTION_3};
constexpr ECharStat CharFactionGetEverEarned(uint32_t faction) {
    return ECharStat(CHAR_FACTION_STATS[faction] + 1);
}

MSG_TO_CLIENT(GAME, 0xe9, CharMsgStats) { std::array<uint32_t, CHAR_STATS> values; };
MSG_TO_CLIENT(GAME, 0xea, CharMsgFactionMax0) { uint32_t points; };
MSG_TO_CLIENT(GAME, 0xeb, CharMsgFactionMax1) { uint32_t points; };
MSG_TO_CLIENT(GAME, 0xec, CharMsgFactionMax2) { uint32_t points; };
MSG_TO_CLIENT(GAME, 0xed, CharMsgFactionMax3) { uint32_t points; };
MSG_TO_CLIENT(GAME, 0xee, CharMsgStatChange) {
    TMsgBelow<uint32_t, CHAR_STATS, ECharStat> stat;
    int32_t delta;
};
// Whether parts of the equipment are shown. The lower bit is for maps with fighting, the upper for outposts.
enum ECharVisibility : uint32_t {
    CHAR_VISIBLE_CAPE = 0x3,
    CHAR_VISIBLE_HELM = 0xC,
    CHAR_VISIBLE_COSTUME = 0x30,
    CHAR_VISIBLE_COSTUME_HAT = 0xC0,
    CHAR_VISIBLE_IN_GAME = 0x55,
    CHAR_VISIBLE_IN_OUTPOST = 0xAA,
};
MSG_TO_CLIENT(GAME, 0xef, CharMsgVisibility) { uint32_t setBits, clearBits; };

constexpr uint32_t CHAR_TITLE_TIERS = 1024;
// Numbers of titles that the servers know by what they count. All have their names in the tables.
enum ECharTitle : uint32_t { CHAR_TITLE_PROVEN, CHAR_TITLE_SURVEYOR = 2, CHAR_TITLE_FRIEND_OF_SETTERS = 5 };
enum ECharTitleFlags : uint32_t {
    CHAR_TITLE_FLAG_TENTHS = 0x1,  // the title's values are tenths
    CHAR_TITLE_FLAG_GOAL = 0x2,    // other values are shown with that of the next tier
};
using CharMsgTitle = TMsgBelow<uint32_t, CHAR_TITLES>;
using CharMsgTier = TMsgBelow<uint32_t, CHAR_TITLE_TIERS>;

struct CharTitleProgress {
    uint32_t flags;
    uint32_t value;  // 0: the player doesn't have the title
    CharMsgTier tier;
    uint32_t threshold, badgeBits;
    CharMsgTier nextTier;
    uint32_t nextThreshold;  // all bits at the last tier
    uint32_t tierCount;
    CharMsgTier displayTier;
};
MSG_TO_CLIENT(GAME, 0xf3, CharMsgTitleTier) {
    CharMsgTier tier;
    uint32_t flags;
    uint32_t value;  // the tier's number within the title, or the tenths that it requires
    TGameMsgCoded<8> name;
};
MSG_TO_CLIENT(GAME, 0xf5, CharMsgTitleValue) {
    CharMsgTitle title;
    uint32_t value;
};
MSG_TO_CLIENT(GAME, 0xf6, CharMsgTitleSet) {
    CharMsgTitle title;
    CharTitleProgress progress;
    TGameMsgCoded<8> progressFormat, tipFormat;
};

// CharMsgScoreValues collects values: three for each slice of time, team by team.
constexpr uint32_t CHAR_SCORES_TEAM = 3;
MSG_TO_CLIENT(GAME, 0xbf, CharMsgScoreValues) { TMsgList<uint32_t, 64> values; };
MSG_TO_CLIENT(GAME, 0xc1, CharMsgScoreHistory) { uint32_t sliceCount, teamMask; };
MSG_TO_CLIENT(GAME, 0xc2, CharMsgScoreSlice) { uint32_t slice, teamMask; };
