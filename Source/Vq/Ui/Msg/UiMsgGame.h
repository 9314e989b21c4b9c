// Messages between panels and the game view. Texts are borrowed.
//
//     FrameBroadcastMsg(UI_MSG_GAME_SELECT, {UiMsgGameSelect::FLAG_NO_INTERACT, member});
#pragma once

#include <optional>
#include <string>

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/Msg/FrameMsg.h"
#include "Vq/Account/AcctTemplate.h"
#include "Vq/Const/ConstItemDefs.h"
#include "Vq/Ui/Msg/UiMsgAccount.h"
#include "Vq/Ui/Msg/UiMsgAgentView.h"

// Agents

// Makes an agent or player the target and, unless FLAG_NO_INTERACT is set, attacks, talks to or uses it.
struct UiMsgGameSelect {
    static constexpr uint32_t FLAG_DBL_CLICK = 0x1;  // needs FLAG_DUE_TO_CLICK
    static constexpr uint32_t FLAG_DUE_TO_CLICK = 0x2;
    static constexpr uint32_t FLAG_NO_INTERACT = 0x4;

    uint32_t flags;
    uint32_t id;  // the agent's, or the player's
};
inline constexpr TFrameMsg<UiMsgGameSelect> UI_MSG_GAME_SELECT;
inline constexpr TFrameMsg<UiMsgGameSelect> UI_MSG_GAME_SELECT_PLAYER;
// The pointer is over a control that stands for the agent; 0 when it leaves.
inline constexpr TFrameMsg<AgentId> UI_MSG_AGENT_HOVER;
// Asks the agent's player for a trade.
inline constexpr TFrameMsg<AgentId> UI_MSG_PLAYER_ACTION;
// Whether the key that suppresses actions is held.
inline constexpr TFrameMsg<FrameNothing, bool> UI_MSG_HERO_SKILL_QUERY;

// Each removes all of the agent's texts of one kind.
inline constexpr TFrameMsg<AgentId> UI_MSG_AGENT_FLOAT_REMOVE;
inline constexpr TFrameMsg<AgentId> UI_MSG_AGENT_NUMBER_REMOVE;
inline constexpr TFrameMsg<AgentId> UI_MSG_AGENT_MODEL_TEXT_REMOVE;
inline constexpr TFrameMsg<AgentId> UI_MSG_AGENT_MONOLOG_REMOVE;
// Sent to the name tag, not broadcast.
inline constexpr TFrameMsg<UiAgentName> UI_MSG_AGENT_NAME_REFRESH;

// What the player can do with an agent in the world.
enum EWorldAction : uint32_t {
    WORLD_ACTION_ATTACK,
    WORLD_ACTION_GO_TO,
    WORLD_ACTION_TALK,
    WORLD_ACTION_PICK_UP,
    WORLD_ACTION_TRADE,
    WORLD_ACTION_USE,
    WORLD_ACTIONS,  // also stands for none
};

// An agent within the player's reach.
struct UiProximity {
    AgentId agent = 0;
    EWorldAction action = {};

    bool operator==(const UiProximity&) const = default;
};
inline constexpr TFrameMsg<UiProximity> UI_MSG_PROXIMITY_JOIN;
inline constexpr TFrameMsg<UiProximity> UI_MSG_PROXIMITY_LEAVE;
inline constexpr TFrameMsg<UiProximity> UI_MSG_PROXIMITY_SELECT;  // zeros for none

// The view itself

// The reason that makes the view create all its children anew.
constexpr uint32_t UI_GAME_VIEW_REBUILD_LAYOUT = 3;
inline constexpr TFrameMsg<uint32_t> UI_MSG_GAME_VIEW_REBUILD;
// Sent to the view between two frames: draws the world into the back buffer, even while the view is hidden.
inline constexpr TFrameMsg<> UI_GAME_VIEW_MSG_DRAW;

// The parts of the HUD that the player can move and hide.
struct UiHudElement {
    static constexpr uint32_t ALWAYS_SHOWN = 0x1, GAMEPAD_ONLY = 0x2;

    uint32_t childCode;
    uint32_t flags;
    uint32_t windowPref;  // an EPrefWindow
};
struct UiHudCustomize {
    FrameId view;
    std::span<const UiHudElement> elements;
    uint32_t freeChildCode = 0;
};
inline constexpr TFrameMsg<FrameNothing, UiHudCustomize> UI_MSG_CUSTOMIZE_QUERY;

// For game masters and developers.
struct UiAnimReport {
    AgentId agent;
    CodedView name, sequence, animation;
};
inline constexpr TFrameMsg<UiAnimReport> UI_MSG_ANIM_REPORT;
inline constexpr TFrameMsg<UiAgentValue> UI_MSG_SKILL_CANCELED;
inline constexpr TFrameMsg<> UI_MSG_EXAMINE_TARGET;
inline constexpr TFrameMsg<> UI_MSG_EXAMINE_TOGGLE;

// Windows

// Starts a whisper to the character with this name or, if it is empty, to the last partner.
inline constexpr TFrameMsg<std::u16string_view> UI_MSG_CHAT_WHISPER;
inline constexpr TFrameMsg<> UI_MSG_AUTO_TOURN_TOGGLE;
inline constexpr TFrameMsg<> UI_MSG_CREDITS_DIALOG;
// Shows this tournament in the tournaments' window.
inline constexpr TFrameMsg<uint32_t> UI_MSG_TOURNAMENT_WINDOW_SHOW;
inline constexpr TFrameMsg<AgentId> UI_MSG_DECK_BUILDER_OPEN;  // closes an open one
inline constexpr TFrameMsg<> UI_MSG_OPEN_HELP;
inline constexpr TFrameMsg<bool> UI_MSG_PARTY_BATTLE_SHOW;
inline constexpr TFrameMsg<> UI_MSG_PARTY_SEARCH_TOGGLE;

// Hero commanders are named by the hero's id, pet commanders by the pet's agent.
inline constexpr TFrameMsg<uint32_t> UI_MSG_HERO_COMMANDER_CLOSE;
inline constexpr TFrameMsg<uint32_t> UI_MSG_HERO_COMMANDER_OPEN;
inline constexpr TFrameMsg<uint32_t> UI_MSG_HERO_COMMANDER_TOGGLE;
inline constexpr TFrameMsg<AgentId> UI_MSG_COMMANDERS_CLOSE_FOR;
// A pet's commander answers for its agent.
inline constexpr TFrameMsg<AgentId, bool> UI_MSG_COMMANDER_IS_OPEN_FOR;
inline constexpr TFrameMsg<AgentId> UI_MSG_COMMANDER_OPEN_FOR;
inline constexpr TFrameMsg<AgentId> UI_MSG_COMMANDER_TOGGLE_FOR;

// Items

struct UiSalvageTarget {
    ItemId target = 0, kit = 0;
};
struct UiDyeOpen {
    ItemId dye = 0, target = 0;
};
struct UiItemUseOnAgent {
    ItemId item;
    AgentId agent;
};
struct UiItemMove {
    ItemId item;
    uint32_t bagSlot, slot;
    bool asksQuantity;
};
struct UiUpgradeRequest {
    uint32_t outcome;
    ItemId target, upgrade;
};
// Salvages the target, after any earlier one. Without a kit: the last salvage's window has closed.
inline constexpr TFrameMsg<UiSalvageTarget> UI_MSG_ITEM_USE_TARGET;
inline constexpr TFrameMsg<UiDyeOpen> UI_MSG_DYE_OPEN;
inline constexpr TFrameMsg<UiItemUseOnAgent> UI_MSG_ITEM_USE_ON_AGENT;
inline constexpr TFrameMsg<UiItemMove> UI_MSG_ITEM_MOVE;
inline constexpr TFrameMsg<UiUpgradeRequest> UI_MSG_UPGRADE_REQUEST;

// Templates. The message that opens a dialog carries the dialog's parameter.

enum ETemplatesDialog : uint32_t {
    TEMPLATES_DIALOG_CODE_EQUIP,
    TEMPLATES_DIALOG_CODE_SKILL,
    TEMPLATES_DIALOG_LOAD_EQUIP,
    TEMPLATES_DIALOG_LOAD_SKILL,
    TEMPLATES_DIALOG_MANAGE,
    TEMPLATES_DIALOG_SAVE_EQUIP,
    TEMPLATES_DIALOG_SAVE_SKILL,
    TEMPLATES_DIALOGS,
};
struct TemplatesLoadCreateParam {
    EAccountTemplateType type = {};
    AgentId target = 0;
};
struct TemplatesManageCreateParam {
    std::optional<EAccountTemplateType> page = {};
};
struct TemplatesSaveCreateParam {
    EAccountTemplateType type = {};
    AgentId source = 0;  // 0 if `build` is given
    std::optional<AccountTemplateData> build = {};
};
struct TemplatesCodeCreateParam {
    AgentId source = 0;  // 0 if `code` is given
    EAccountTemplateType type = {};
    std::u16string code = {}, name = {};
};
inline constexpr TFrameMsg<ETemplatesDialog> UI_MSG_TEMPLATES_CLOSE_DIALOG;
inline constexpr TFrameMsg<ETemplatesDialog, bool> UI_MSG_TEMPLATES_IS_DIALOG_OPEN;
inline constexpr TFrameMsg<TemplatesLoadCreateParam> UI_MSG_TEMPLATES_OPEN_LOAD;
inline constexpr TFrameMsg<TemplatesManageCreateParam> UI_MSG_TEMPLATES_OPEN_MANAGE;
inline constexpr TFrameMsg<TemplatesSaveCreateParam> UI_MSG_TEMPLATES_OPEN_SAVE;
inline constexpr TFrameMsg<TemplatesCodeCreateParam> UI_MSG_TEMPLATES_OPEN_CODE;
// A window with a menu of templates now shows this character.
inline constexpr TFrameMsg<TemplatesLoadCreateParam> UI_MSG_TEMPLATES_SUBJECT;
