// Broadcasts of the agent views. Each comes when the player sees the event. Texts are borrowed. Colours are
// ARGB.
#pragma once

#include "Vq/Ui/Msg/UiMsgChar.h"

// Characters
struct UiCharStatusChange {
    AgentId agent;
    uint32_t status, changed;  // only the bits that panels show
};
struct UiDamageTaken {
    uint32_t amount, skill;
};
inline constexpr TFrameMsg<AgentId> UI_MSG_AGENT_VIEW_CREATED;
inline constexpr TFrameMsg<AgentId> UI_MSG_AGENT_VIEW_DESTROYED;
inline constexpr TFrameMsg<UiCharStatusChange> UI_MSG_CHAR_STATUS_CHANGED;
inline constexpr TFrameMsg<UiAgentValue> UI_MSG_CHAR_COMBO_CHANGED;
inline constexpr TFrameMsg<UiDamageTaken> UI_MSG_DAMAGE_TAKEN;
inline constexpr TFrameMsg<UiAgentValue> UI_MSG_AGENT_LEVEL;
inline constexpr TFrameMsg<UiProfessions> UI_MSG_AGENT_PROFESSIONS;
inline constexpr TFrameMsg<uint32_t> UI_MSG_SCREEN_FLASH;  // ARGB
// The controlled character has picked up an item.
inline constexpr TFrameMsg<uint32_t> UI_MSG_ITEM_PICKED_UP;

// Skills, by id
struct UiSkillWarmup {
    AgentId agent;
    uint32_t skill;
    float seconds;            // until the skill takes effect
    float activationSeconds;  // from the skill's data; often 0 for an attack
};
inline constexpr TFrameMsg<UiAgentValue> UI_MSG_SKILL_WARMUP_DONE;
inline constexpr TFrameMsg<UiAgentValue> UI_MSG_SKILL_WARMUP_BREAK;
inline constexpr TFrameMsg<UiSkillWarmup> UI_MSG_SKILL_WARMUP_START;

// Texts and numbers that rise from an agent and fade
enum EUiFloatKind : uint32_t {
    UI_FLOAT_AMOUNT = 0,
    UI_FLOAT_BONUS = 1,
    UI_FLOAT_OUTCOME = 2,
    UI_FLOAT_GAIN = 3,
};
struct UiAgentText {
    AgentId agent;
    EUiFloatKind kind;
    CodedView text;
    uint32_t color, textStyle;
    bool isQuick = false;
};
enum EUiSkillDisplay : uint32_t { UI_SKILL_DISPLAY_NONE, UI_SKILL_DISPLAY_ICON, UI_SKILL_DISPLAY_NAME };
struct UiAgentNumber {
    AgentId agent;
    EUiFloatKind kind;
    AgentId source;
    int32_t value;  // below 0 for damage
    uint32_t skill = 0;
    CodedView skillName = {};
    uint32_t textStyle = 0;
    EUiSkillDisplay skillDisplay = UI_SKILL_DISPLAY_NONE;
};
inline constexpr TFrameMsg<UiAgentText> UI_MSG_AGENT_FLOAT_ADD;
inline constexpr TFrameMsg<UiAgentNumber> UI_MSG_AGENT_NUMBER_ADD;
inline constexpr TFrameMsg<UiAgentText> UI_MSG_AGENT_MODEL_TEXT_ADD;

// Name tags. A tag of higher rank lies above the others.
enum EUiNameRank : uint32_t { UI_NAME_PLAIN, UI_NAME_TARGETED, UI_NAME_SELECTED };
struct UiAgentName {
    AgentId agent;
    bool hasBackdrop, isClickable;
    CodedView name;
    EUiNameRank rank;
    uint32_t color;  // an alpha of 0 keeps the text's own colour
    uint32_t textStyle;
    uint32_t layoutFlags;
    CodedView description;  // only while the agent is selected
    uint32_t descriptionColor, descriptionStyle;
};
inline constexpr TFrameMsg<UiAgentName> UI_MSG_AGENT_NAME_ADD;
inline constexpr TFrameMsg<AgentId> UI_MSG_AGENT_NAME_REMOVE;
inline constexpr TFrameMsg<UiAgentName> UI_MSG_AGENT_NAME_UPDATE;

// Targets. `target` is the manual target, or else the automatic one.
struct UiTargetChange {
    AgentId target;
    bool hasChanged;
    AgentId autoTarget;
    bool hasAutoChanged;
    AgentId manualTarget;
    bool hasManualChanged;
};
inline constexpr TFrameMsg<UiTargetChange> UI_MSG_TARGET_CHANGED;

// The camera
struct UiWatchedMarker {
    uint32_t marker;
    AgentPoint point;
};
struct UiShakeAtAgent {
    float amplitude, seconds;
    AgentId agent;
};
inline constexpr TFrameMsg<AgentId> UI_MSG_WATCHED_AGENT_CHANGED;
inline constexpr TFrameMsg<UiWatchedMarker> UI_MSG_CAMERA_WATCH_MARKER;
inline constexpr TFrameMsg<UiShakeAtAgent> UI_MSG_CAMERA_SHAKE_AT_AGENT;
// Begins when the controlled character falls, and ends when it rises again.
inline constexpr TFrameMsg<> UI_MSG_CAMERA_ORBIT_BEGIN;
inline constexpr TFrameMsg<> UI_MSG_CAMERA_ORBIT_END;
