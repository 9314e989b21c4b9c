// Broadcasts of the character and gadget clients about words: chat lines, dialogs, hints and rewards. Records
// and texts are borrowed.
#pragma once

#include "Base/File/FilePath.h"
#include "Vq/Protocol/CommType.h"
#include "Vq/Ui/Msg/UiMsgChar.h"

// Chat. Texts that name players by number already contain the players' names.
struct UiChatText {
    ECommType commType;
    CodedView text;
};
struct UiChatNamedText {
    ECommType commType;
    CodedView text, name;
    AgentId agent;
    bool isShownAlready;  // needs no speech bubble
};
struct UiChatSuffixedText {
    ECommType commType;
    CodedView text;
    std::u16string_view name, guildTag;
};
struct UiChatPlayerText {
    ECommType commType;
    CodedView text;
    uint32_t player;
};
inline constexpr TFrameMsg<UiChatText> UI_MSG_CHAT_TEXT;
inline constexpr TFrameMsg<UiChatNamedText> UI_MSG_CHAT_NAMED_TEXT;
inline constexpr TFrameMsg<UiChatSuffixedText> UI_MSG_CHAT_SUFFIXED_TEXT;
inline constexpr TFrameMsg<UiChatPlayerText> UI_MSG_CHAT_PLAYER_TEXT;

// What characters and gadgets say
struct UiSpokenLine {
    AgentId agent;
    CodedView name, text;
    bool isUrgent;
};
enum EUiSpeaker : uint32_t { UI_SPEAKER_GADGET, UI_SPEAKER_CHAR };
struct UiNpcInteract {
    EUiSpeaker kind;
    AgentId agent;
    CodedView text;  // empty to close the window
};
struct UiNpcOption {
    uint32_t type;
    CodedView text;
    uint32_t reply, extra;
};
struct UiGadgetEvent {
    uint32_t value;
    CodedView text;
};
inline constexpr TFrameMsg<UiSpokenLine> UI_MSG_CHAR_DIALOGUE;
inline constexpr TFrameMsg<TUiOfAgent<CodedView>> UI_MSG_AGENT_MONOLOG;
inline constexpr TFrameMsg<UiNpcOption> UI_MSG_NPC_OPTION;
inline constexpr TFrameMsg<UiGadgetEvent> UI_MSG_GADGET_EVENT;
inline constexpr TFrameMsg<UiNpcInteract> UI_MSG_NPC_INTERACT_OPEN;

// Windows that the server opens
struct UiOpenStorage {
    AgentId agent;
    bool hasMaterials, offersUpgrades;
};
struct UiOpenReport {
    bool isForLeeching;
    std::u16string_view name;
};
inline constexpr TFrameMsg<UiOpenStorage> UI_MSG_OPEN_ACCOUNT_INVENTORY;
inline constexpr TFrameMsg<AgentId> UI_MSG_OPEN_AUTO_TOURNAMENTS;
inline constexpr TFrameMsg<UiAgentValue> UI_MSG_OPEN_FEAT_BOARD;
inline constexpr TFrameMsg<> UI_MSG_OPEN_HAIR_STYLE;
inline constexpr TFrameMsg<> UI_MSG_OPEN_MERCENARY_ROSTER;
inline constexpr TFrameMsg<> UI_MSG_OPEN_STORE_OFFER;
inline constexpr TFrameMsg<UiOpenReport> UI_MSG_OPEN_REPORT;

// Notices
struct UiMsgHint {
    uint32_t id;
    // For mouse, touch and gamepad. The first text is required.
    std::array<CodedView, 3> texts;
    std::array<FileId, 3> pictures = {};
    uint32_t ms = 0;       // 0 for as long as reading takes
    uint32_t element = 0;  // the part of the interface to point at; 0 for none
};
struct CharBlurb {
    CodedString text;
    uint32_t flags;
};
struct UiScoreSummary {
    std::array<uint32_t, 2> colorIds;
    std::array<CodedView, 2> texts;
    uint32_t value;
};
inline constexpr TFrameMsg<CodedView> UI_MSG_CHAR_ANNOUNCEMENT;
inline constexpr TFrameMsg<UiMsgHint> UI_MSG_HINT;
inline constexpr TFrameMsg<uint32_t> UI_MSG_HINT_REMOVE;
inline constexpr TFrameMsg<const CharBlurb*> UI_MSG_BLURB_ADDED;
inline constexpr TFrameMsg<> UI_MSG_BLURB_CLEARED;
inline constexpr TFrameMsg<UiScoreSummary> UI_MSG_SCORE_SUMMARY;

// The reward screen
struct UiReward {
    uint32_t medal;  // CHAR_MISSION_MEDAL_NONE for a simple reward, which is the only one
    uint32_t experience, gold, skillPoints;
};
struct UiCompletion {
    std::span<const UiReward> rewards;
    CodedView notes = {};
    uint32_t medal = CHAR_MISSION_MEDAL_NONE;   // only for UI_MSG_MISSION_MEDAL
    uint32_t goalsBefore = 0, goalsGained = 0;  // of UI_MSG_MISSION_COMPLETE: 1 the first, 2 the second
};
inline constexpr TFrameMsg<UiCompletion> UI_MSG_QUEST_REWARD;
inline constexpr TFrameMsg<UiCompletion> UI_MSG_QUEST_REWARD_LOGGED;
inline constexpr TFrameMsg<UiCompletion> UI_MSG_MISSION_MEDAL;
inline constexpr TFrameMsg<UiCompletion> UI_MSG_MISSION_COMPLETE;
inline constexpr TFrameMsg<UiCompletion> UI_MSG_MISSION_CLEARED;
