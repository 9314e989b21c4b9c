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
inline constexpr TFrameMsg<UiChatText> UI_MSG_CHAT_TEXT{UI_MSG_FIRST + 0x7F};
inline constexpr TFrameMsg<UiChatNamedText> UI_MSG_CHAT_NAMED_TEXT{UI_MSG_FIRST + 0x80};
inline constexpr TFrameMsg<UiChatSuffixedText> UI_MSG_CHAT_SUFFIXED_TEXT{UI_MSG_FIRST + 0x81};
inline constexpr TFrameMsg<UiChatPlayerText> UI_MSG_CHAT_PLAYER_TEXT{UI_MSG_FIRST + 0x82};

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
inline constexpr TFrameMsg<UiSpokenLine> UI_MSG_CHAR_DIALOGUE{UI_MSG_FIRST + 0x0C};
inline constexpr TFrameMsg<TUiOfAgent<CodedView>> UI_MSG_AGENT_MONOLOG{UI_MSG_FIRST + 0x17};
inline constexpr TFrameMsg<UiNpcOption> UI_MSG_NPC_OPTION{UI_MSG_FIRST + 0xA3};
inline constexpr TFrameMsg<UiGadgetEvent> UI_MSG_GADGET_EVENT{UI_MSG_FIRST + 0xA4};
inline constexpr TFrameMsg<UiNpcInteract> UI_MSG_NPC_INTERACT_OPEN{UI_MSG_FIRST + 0xA6};

// Windows that the server opens
struct UiOpenStorage {
    AgentId agent;
    bool hasMaterials, offersUpgrades;
};
struct UiOpenReport {
    bool isForLeeching;
    std::u16string_view name;
};
inline constexpr TFrameMsg<UiOpenStorage> UI_MSG_OPEN_ACCOUNT_INVENTORY{UI_MSG_FIRST + 0x40};
inline constexpr TFrameMsg<AgentId> UI_MSG_OPEN_AUTO_TOURNAMENTS{UI_MSG_FIRST + 0x41};
inline constexpr TFrameMsg<UiAgentValue> UI_MSG_OPEN_FEAT_BOARD{UI_MSG_FIRST + 0x42};
inline constexpr TFrameMsg<> UI_MSG_OPEN_HAIR_STYLE{UI_MSG_FIRST + 0x43};
inline constexpr TFrameMsg<> UI_MSG_OPEN_MERCENARY_ROSTER{UI_MSG_FIRST + 0x44};
inline constexpr TFrameMsg<> UI_MSG_OPEN_STORE_OFFER{UI_MSG_FIRST + 0x45};
inline constexpr TFrameMsg<UiOpenReport> UI_MSG_OPEN_REPORT{UI_MSG_FIRST + 0x6E};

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
inline constexpr TFrameMsg<CodedView> UI_MSG_CHAR_ANNOUNCEMENT{UI_MSG_FIRST + 0x28};
inline constexpr TFrameMsg<UiMsgHint> UI_MSG_HINT{UI_MSG_FIRST + 0xE1};
inline constexpr TFrameMsg<uint32_t> UI_MSG_HINT_REMOVE{UI_MSG_FIRST + 0xE2};
inline constexpr TFrameMsg<const CharBlurb*> UI_MSG_BLURB_ADDED{UI_MSG_FIRST + 0x14C};
inline constexpr TFrameMsg<> UI_MSG_BLURB_CLEARED{UI_MSG_FIRST + 0x14D};
inline constexpr TFrameMsg<UiScoreSummary> UI_MSG_SCORE_SUMMARY{UI_MSG_FIRST + 0x15D};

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
inline constexpr TFrameMsg<UiCompletion> UI_MSG_QUEST_REWARD{UI_MSG_FIRST + 0x155};
inline constexpr TFrameMsg<UiCompletion> UI_MSG_QUEST_REWARD_LOGGED{UI_MSG_FIRST + 0x156};
inline constexpr TFrameMsg<UiCompletion> UI_MSG_MISSION_MEDAL{UI_MSG_FIRST + 0x157};
inline constexpr TFrameMsg<UiCompletion> UI_MSG_MISSION_COMPLETE{UI_MSG_FIRST + 0x158};
inline constexpr TFrameMsg<UiCompletion> UI_MSG_MISSION_CLEARED{UI_MSG_FIRST + 0x159};
