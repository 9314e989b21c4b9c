// What is shown during a mission: the clock, progress bars, teams, scores and notices.
#pragma once

#include "Net/Auth/NetTypes.h"
#include "Vq/Protocol/GameFields.h"
#include "Vq/Protocol/GuildMsgTabard.h"

using MissionMsgCaption = TGameMsgCoded<122>;

// The clock

MSG_TO_CLIENT(GAME, 0x180, MissionMsgClockStart) {
    static constexpr uint8_t AS_TIP = 0x1, HIDES_TIME = 0x2;

    MissionMsgCaption caption;
    uint8_t flags;
    uint32_t elapsedMs;
    uint32_t durationMs;  // 0 counts up
};
MSG_TO_CLIENT(GAME, 0x17f, MissionMsgClockTime) { uint32_t elapsedMs; };
MSG_TO_CLIENT(GAME, 0x181, MissionMsgClockStop) { uint32_t elapsedMs; };
MSG_TO_CLIENT(GAME, 0x182, MissionMsgClockCaption) {
    MissionMsgCaption caption;
    bool isTip;
};
MSG_TO_CLIENT(GAME, 0x17e, MissionMsgClockRemove){};

// Progress bars

constexpr uint32_t MISSION_PROGRESS_BARS = 32;
using MissionMsgBarId = TMsgBelow<uint8_t, MISSION_PROGRESS_BARS, uint32_t>;

struct MissionMsgBarState {
    int8_t marker = 0;
    float ratePerSecond = 0, value = 0;  // 1 is the whole bar
    uint32_t fillColor = 0, borderColor = 0;
};
MSG_TO_CLIENT(GAME, 0x1a0, MissionMsgBarAdd) {
    MissionMsgBarId bar;
    MissionMsgCaption caption, tooltip;
    MissionMsgBarState state;
};
MSG_TO_CLIENT(GAME, 0x1a1, MissionMsgBarRemove) { MissionMsgBarId bar; };
MSG_TO_CLIENT(GAME, 0x1a2, MissionMsgBarChange) {
    MissionMsgBarId bar;
    MissionMsgBarState state;
};
MSG_TO_CLIENT(GAME, 0x1a3, MissionMsgBarTexts) {
    MissionMsgBarId bar;
    MissionMsgCaption caption, tooltip;
};

// Teams. Each is a party. Teams on one side have the same key.

enum ETeamFlags : uint8_t {
    TEAM_PARTY_FLAG_ACCOUNT = 0x1,
    TEAM_PARTY_FLAG_GUILD = 0x2,
    TEAM_PARTY_FLAG_TABARD = 0x4,
};
// ConstColor.h tells how they look.
enum ETeamColor : uint8_t {
    TEAM_COLOR_NONE,
    TEAM_COLOR_BLUE,
    TEAM_COLOR_RED,
    TEAM_COLOR_YELLOW,
    TEAM_COLORS = 8,
};
using MissionMsgColor = TMsgBelow<uint8_t, TEAM_COLORS, uint32_t>;
constexpr uint32_t TEAM_KIND_NONE = 7;

MSG_TO_CLIENT(GAME, 0x1ad, MissionMsgTeamAdd) {
    uint16_t party;
    uint32_t key;
    uint8_t flags;
    MissionMsgColor colorId;
    TMsgBelow<uint8_t, TEAM_KIND_NONE + 1, uint32_t> kind;  // the team's origin
    NetCharacterName name;
};
MSG_TO_CLIENT(GAME, 0x1ac, MissionMsgTeamAccount) {
    uint16_t party;
    uint32_t rating, rank;
    NetCharacterName name;
};
MSG_TO_CLIENT(GAME, 0x1ae, MissionMsgTeamGuild) {
    uint16_t party;
    GuildMsgTabard tabard;
    uint32_t rating, rank;
    TMsgText<32> name;
    TMsgText<6> tag;
};

enum ETeamNotice : uint8_t {
    TEAM_NOTICE_PARTY_DEFEATED,
    TEAM_NOTICE_TIME_UP,
    TEAM_NOTICE_SHRINE_TAKEN,
    TEAM_NOTICE_TOWER_TAKEN,
    TEAM_NOTICE_TEAM_DEFEATED,
    TEAM_NOTICE_MORALE_BOOST,
    TEAM_NOTICE_RESIGNED,
    TEAM_NOTICE_DRAW,
    TEAM_NOTICE_OVERTIME,
    TEAM_NOTICE_BANNER_RAISED,
    TEAM_NOTICE_LAST_MINUTE,
    TEAM_NOTICE_LEADER_FALLEN,
    TEAM_NOTICE_RELIC_DROPPED,
    TEAM_NOTICE_SILENT,
    TEAM_NOTICE_MISSION_COMPLETE,
    TEAM_NOTICE_BATTLE_BEGINS,
    TEAM_NOTICE_VICTORY,
    TEAM_NOTICE_FLAWLESS_VICTORY,
    TEAM_NOTICES,
};
MSG_TO_CLIENT(GAME, 0x190, MissionMsgTeamNotice) {
    ETeamNotice notice;  // unknown notices show nothing
    uint32_t key;        // 0 for no team
};
// Shown in the notices of a victory.
MSG_TO_CLIENT(GAME, 0x187, MissionMsgWinsInARow) { uint32_t count; };

// Score boxes

enum EScoreFlags : uint8_t { SCORE_FLAG_LARGE = 0x1, SCORE_FLAG_TIMER = 0x2, SCORE_FLAG_TIP = 0x4 };
constexpr uint8_t SCORE_ICON_NONE = 18;

MSG_TO_CLIENT(GAME, 0x1a6, MissionMsgScoreSet) {
    uint8_t box;
    uint8_t flags;
    uint32_t limitMs;  // of a timer; 0 counts up
    MissionMsgCaption label;
    uint32_t labelColor;
    MissionMsgCaption value;
    uint32_t valueColor;
    uint8_t icon;
    MissionMsgColor iconColorId;
};
MSG_TO_CLIENT(GAME, 0x1a7, MissionMsgScoreRemove) { uint8_t box; };
MSG_TO_CLIENT(GAME, 0x1a8, MissionMsgScoreResume) {
    uint8_t box;
    uint32_t elapsedMs;  // the client counts on from here
};
MSG_TO_CLIENT(GAME, 0x1a9, MissionMsgScoreStop) {
    uint8_t box;
    uint32_t elapsedMs;
};

// Texts. A long one is a coded string in pieces, and then one of the two messages that show it.

MSG_TO_CLIENT(GAME, 0x1af, MissionMsgTextPiece) { TMsgUnits<122> words; };
MSG_TO_CLIENT(GAME, 0x17a, MissionMsgTextAsLabel) { bool isSuccess; };
MSG_TO_CLIENT(GAME, 0x17b, MissionMsgTextAsNotice){};
MSG_TO_CLIENT(GAME, 0x19c, MissionMsgMessageBox) { MissionMsgCaption text; };

// Sights and sounds

MSG_TO_CLIENT(GAME, 0x18f, MissionMsgFadeEnvironment) {
    uint16_t fromTag, toTag;
    uint32_t ms;  // has no effect: the map changes at once
};
MSG_TO_CLIENT(GAME, 0x1aa, MissionMsgFireworks) {
    static constexpr uint8_t BLUE = 0, GREEN = 1, STOP = 2;

    uint8_t mode;
};
MSG_TO_CLIENT(GAME, 0x19b, MissionMsgMusic) { uint16_t context; };
MSG_TO_CLIENT(GAME, 0x18c, MissionMsgCredits) { TMsgBelow<uint8_t, CHAPTERS, uint32_t> chapter; };
MSG_TO_CLIENT(GAME, 0x194, MissionMsgSignal) {
    static constexpr uint8_t RAISED = 2;

    uint8_t state;
};

// The server's state and configuration

MSG_TO_CLIENT(GAME, 0x19a, MissionMsgServerStats) {
    float cpuShare;
    uint32_t tickRate;
};
using MissionMsgConfigName = TMsgText<128>;
MSG_TO_CLIENT(GAME, 0x185, MissionMsgConfigValue) {
    MissionMsgConfigName name;
    uint32_t value;
};
MSG_TO_CLIENT(GAME, 0x183, MissionMsgConfigInteger) {
    MissionMsgConfigName name;
    uint32_t value;
};
MSG_TO_CLIENT(GAME, 0x184, MissionMsgConfigText) {
    MissionMsgConfigName name;
    TMsgText<256> text;
};
// Servers may send the next two messages. They have no effect in this client.
MSG_TO_CLIENT(GAME, 0x186, MissionMsgWakeListeners){};
MSG_TO_CLIENT(GAME, 0x18d, MissionMsgReserved) { uint16_t value; };
