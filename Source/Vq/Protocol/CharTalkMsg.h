// Texts from the game: chat lines, speech, dialogs, hints and rewards.
//
// A dialog: the player's CharMsgTalk; one or more CharMsgDialogText; CharMsgDialogOpen; a CharMsgDialogOption
// for each answer; the player's CharMsgDialogReply; and then the next page in the same way. A
// CharMsgDialogOpen without a text before it closes the window.
#pragma once

#include "Vq/Const/ConstFeat.h"
#include "Vq/Protocol/CharClassMsg.h"
#include "Vq/Protocol/CommType.h"

// Long texts are sent in pieces. They may be cut anywhere, and are checked when complete.
constexpr size_t CHAR_TEXT_PIECE_UNITS = 122;
using CharMsgTextPiece = TMsgUnits<CHAR_TEXT_PIECE_UNITS>;
using CharMsgCommType = TMsgBelow<uint8_t, COMM_TYPES, ECommType>;

// The coded text of a chat line. One of the next four messages then shows it.
MSG_TO_CLIENT(GAME, 0x5d, CharMsgChatText) { CharMsgTextPiece piece; };
// A notice about the player; 0 stands for the reader.
MSG_TO_CLIENT(GAME, 0x5e, CharMsgChatNotice) {
    uint16_t player;
    CharMsgCommType type;
};
MSG_TO_CLIENT(GAME, 0x5f, CharMsgChatOfAgent) {
    AgentId agent;
    CharMsgCommType type;
    TGameMsgCoded<8> name;
};
// A line from a player who isn't here.
MSG_TO_CLIENT(GAME, 0x60, CharMsgChatOfName) {
    CharMsgCommType type;
    TMsgText<32> name;
    TMsgText<6> guildTag;
};
MSG_TO_CLIENT(GAME, 0x61, CharMsgChatOfPlayer) {
    uint16_t player;
    CharMsgCommType type;
};

// The line that the player typed, beginning with the mark of its channel. The client keeps the last lines,
// counted from the beginning of the game. If a line isn't for the game server, the server sends its slot, and
// the client sends the text to the authentication server.
constexpr uint32_t COMM_RELAY_SLOTS = 16;
MSG_TO_SERVER(GAME, 0x64, CommMsgText) {
    AgentId target;
    TMsgText<138> text;
};
MSG_TO_CLIENT(GAME, 0x106, CommMsgRelay) { uint32_t slot; };

// A speech bubble.
MSG_TO_CLIENT(GAME, 0xa5, CharMsgMonolog) {
    AgentId agent;
    TGameMsgCoded<122> text;
};
// A pop-up with the speaker's portrait.
MSG_TO_CLIENT(GAME, 0x9e, CharMsgSpokenLine) {
    AgentId agent;
    TGameMsgCoded<32> name;
    bool isUrgent;
    TGameMsgCoded<122> text;
};

constexpr uint32_t CHAR_DIALOG_OPTION_TYPES = 29;  // each has its icon, except for the next three
constexpr uint8_t CHAR_DIALOG_OPTION_BUTTON = 12, CHAR_DIALOG_OPTION_SKILL = 27, CHAR_DIALOG_OPTION_LINK = 28;
constexpr bool CharDialogOptionIsValid(uint32_t type, uint32_t extra) {
    return type < CHAR_DIALOG_OPTION_TYPES && (type != CHAR_DIALOG_OPTION_SKILL || extra < SKILLS);
}
MSG_TO_CLIENT(GAME, 0x80, CharMsgDialogText) { CharMsgTextPiece piece; };
MSG_TO_CLIENT(GAME, 0x81, CharMsgDialogOpen) { AgentId speaker; };
MSG_TO_CLIENT(GAME, 0x7e, CharMsgDialogOption) {
    uint8_t type;
    TGameMsgCoded<128> text;
    uint32_t reply;
    uint32_t extra;  // the skill, or the link

    bool IsValid() const { return CharDialogOptionIsValid(type, extra); }
};
MSG_TO_SERVER(GAME, 0x3b, CharMsgDialogReply) { uint32_t reply; };

// Windows that a character opens.
enum ECharWindow : uint8_t {
    CHAR_WINDOW_STORAGE,
    CHAR_WINDOW_TOURNAMENTS,
    CHAR_WINDOW_FEAT_BOARD,
    CHAR_WINDOW_STYLIST,
    CHAR_WINDOW_MERCENARIES,
    CHAR_WINDOW_STORE_OFFER,
};
MSG_TO_CLIENT(GAME, 0x83, CharMsgOpenWindow) {
    static constexpr uint32_t STORAGE_MATERIALS = 0x1, STORAGE_UPGRADES = 0x2;

    AgentId agent;
    ECharWindow window;
    uint32_t value;  // the storage's flags, or the feat board

    bool IsValid() const { return window != CHAR_WINDOW_FEAT_BOARD || value < FEAT_BOARDS; }
};
MSG_TO_CLIENT(GAME, 0xfd, CharMsgOpenReport) {
    TMsgText<32> name;
    bool isForLeeching;
};
constexpr uint32_t CHAR_VOTES = 6, CHAR_VOTE_LEECH = 3;
MSG_TO_SERVER(GAME, 0xc0, CharMsgVote) {
    TMsgText<32> name;
    TMsgBelow<uint8_t, CHAR_VOTES, uint32_t> reason;
};

MSG_TO_CLIENT(GAME, 0x33, CharMsgAnnouncement) { TGameMsgCoded<64> text; };
// Shown in large letters across the view.
MSG_TO_CLIENT(GAME, 0x3d, CharMsgLabel) {
    TGameMsgCoded<8> text;
    TGameMsgCoded<128> subText;
    bool isEmphasized;
    uint32_t color;  // ARGB
};

constexpr uint32_t HINT_ID_BIT_CLIENT = 0x1000'0000;
// The texts and pictures are for mouse, touch and gamepad.
MSG_TO_CLIENT(GAME, 0x7a, CharMsgHint) {
    uint32_t id;
    std::array<TGameMsgCoded<8>, 3> texts;
    TMsgBelow<uint32_t, 1'000'000> seconds;
    std::array<FileId, 3> pictures;
    uint32_t element;  // the element of the interface that the hint points at

    bool IsValid() const { return !(id & HINT_ID_BIT_CLIENT); }
};
MSG_TO_CLIENT(GAME, 0x7b, CharMsgHintRemove) { uint32_t id; };
// The player has tried something that a trial account does not allow.
MSG_TO_CLIENT(GAME, 0xb8, CharMsgBarredByAccount){};

// Lines that stay in a separate list.
MSG_TO_CLIENT(GAME, 0xb9, CharMsgBlurbAdd) {
    static constexpr uint32_t IS_HEADING = 0x1, BEGINS_LIST = 0x2;

    TGameMsgCoded<128> text;
    uint32_t flags;
};
MSG_TO_CLIENT(GAME, 0xba, CharMsgBlurbsClear){};
// The mission restarts in this map: blurbs and objectives are removed, and the game view is rebuilt.
MSG_TO_CLIENT(GAME, 0xab, CharMsgRestart){};

// Shows the reward screen. Gold, experience and skill points themselves come by other messages.
MSG_TO_CLIENT(GAME, 0x4e, CharMsgQuestReward) { uint32_t experience, skillPoints, gold; };
// Like CharMsgQuestReward, and also writes the reward to the chat.
MSG_TO_CLIENT(GAME, 0x6c, CharMsgQuestRewardLogged) { uint32_t experience, skillPoints, gold; };
MSG_TO_CLIENT(GAME, 0x96, CharMsgMissionComplete) {
    static constexpr uint32_t GOALS = 0x3;  // the first and the second

    uint32_t goalsGained, goalsBefore;
    uint32_t experience, skillPoints, gold;

    bool IsValid() const { return goalsGained & GOALS; }
};
// One CharMsgMedalReward for each rewarded medal, and then CharMsgMissionMedal with the best one.
MSG_TO_CLIENT(GAME, 0x98, CharMsgMedalReward) {
    TMsgBelow<uint8_t, CHAR_MISSION_MEDALS, uint32_t> medal;
    uint32_t experience, gold, skillPoints;

    bool IsValid() const { return medal != CHAR_MISSION_MEDAL_NONE; }
};
MSG_TO_CLIENT(GAME, 0x97, CharMsgMissionMedal) {
    TMsgBelow<uint8_t, CHAR_MISSION_MEDALS, uint32_t> medal;
    TGameMsgCoded<128> notes;

    bool IsValid() const { return medal != CHAR_MISSION_MEDAL_NONE; }
};
// The leading teams of a match.
MSG_TO_CLIENT(GAME, 0xc0, CharMsgScoreSummary) {
    std::array<uint32_t, 2> colorIds;
    uint32_t value;
    std::array<TGameMsgCoded<128>, 2> texts;
};
