// What the game view and its panels say to each other: parameters, messages and notifications. A panel
// includes this, and nothing of the view. Broadcasts stand in Vq/Ui/Msg/UiMsgGame.h.
//
//     msg.On(CHAT_MSG_WHISPER, [&](std::u16string_view name) { StartWhisper(name); });      in the chat
//     FrameNotify(m_frame, START_MENU_NOTIFY_CHOSEN, START_MENU_QUEST);                      in the start menu
#pragma once

#include "Engine/Frame/Art/FrameImageList.h"
#include "Engine/Frame/FrameNotify.h"
#include "Engine/Frame/Input/FrameInputMsg.h"
#include "Vq/Ui/Game/Panels/GmCodes.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"
#include "Vq/Ui/Msg/UiMsgGame.h"
#include "Vq/Ui/Msg/UiMsgItem.h"
#include "Vq/Ui/Msg/UiMsgMission.h"
#include "Vq/Ui/Msg/UiMsgParty.h"
#include "Vq/Ui/Msg/UiMsgTrade.h"
#include "Vq/Ui/Msg/UiMsgVendor.h"

// To whatever shows one agent: status bars, effects, names, skill slots, heroes' commanders.
inline constexpr TFrameMsg<AgentId> GM_MSG_SET_AGENT{84};

// Texts over agents

struct GmSpeech {
    AgentId agent = 0;
    CodedString text = {};
    uint32_t ms = 0;  // 0: as long as it takes to read
    bool isShortened = false;
};
struct GmPartyLabel {
    uint32_t player = 0, partySize = 0;
    uint32_t color = 0;  // ARGB
};
struct GmAgentGlyph {
    AgentId agent = 0;
    HFrameImageList list;
    uint32_t image = 0;
    Coord2f offset = {}, size = {};
};

// Pop-ups

// A hero, an upgrade, a place or a skill.
using GmUnlock = std::variant<UiHeroUnlocked, UiUpgradeUnlocked, UiMissionUnlock, uint32_t>;
// One that has been removed, has changed, or reminds of itself.
using GmPromotion = std::variant<uint32_t, UiPromotion, UiPromotionNotice>;
constexpr uint32_t SPOKEN_LINE_STYLE_PORTRAIT_RIGHT = 0x1000;
// From the queue of notices.
inline constexpr TFrameNotify<> GM_NOTIFY_TEXT_NOTIFY_QUIT{12};

// The chat

inline constexpr TFrameMsg<> CHAT_MSG_CLOSE{84};
inline constexpr TFrameMsg<> CHAT_MSG_FOCUS{85};
inline constexpr TFrameMsg<FrameNothing, bool> CHAT_MSG_IS_CLOSED{86};
inline constexpr TFrameMsg<> CHAT_MSG_OPEN_WINDOW{87};
inline constexpr TFrameMsg<> CHAT_MSG_OPEN_LINE{88};
inline constexpr TFrameMsg<std::u16string_view> CHAT_MSG_WHISPER{89};  // the name may be empty

// The start menu, and its icons on the HUD. Points are the view's.

struct StartMenuPin {
    EStartMenuItem item;
    Coord2f point;
};
inline constexpr TFrameMsg<> START_MENU_MSG_TOGGLE{95};
inline constexpr TFrameNotify<StartMenuPin> START_MENU_NOTIFY_PIN{10};
inline constexpr TFrameNotify<EStartMenuItem> START_MENU_NOTIFY_CHOSEN{11};
inline constexpr TFrameNotify<> START_MENU_ICON_NOTIFY_CLICKED{7};
inline constexpr TFrameNotify<> START_MENU_ICON_NOTIFY_UNPIN{10};
inline constexpr TFrameNotify<Coord2f> START_MENU_ICON_NOTIFY_MOVED{12};

// Other parts of the HUD

inline constexpr TFrameNotify<> LEVEL_PROGRESS_NOTIFY_SPEND{7};
inline constexpr TFrameMsg<bool> MISSION_STATUS_MSG_SET_BATTLE_GUIDE_OPEN{84};
inline constexpr TFrameNotify<UiProximity> PROXIMITY_NOTIFY_ACT{7};

// Skills

struct GmDeckBuilderParams {
    AgentId agent = 0;
    uint32_t parts = 0;  // 0 for all
};
inline constexpr TFrameMsg<AgentId> GM_SKILL_BAR_MSG_SET_AGENT{85};
inline constexpr TFrameMsg<bool> GM_CTL_SKILL_IMAGE_MSG_SHOW_HOVER{95};
inline constexpr TFrameMsg<uint32_t> GM_CTL_SKILL_IMAGE_MSG_SET_SKILL{101};

// Touch. Points are the sender's.

struct GmSwipeScale {
    Coord2f scale;
    float low, lowFactor, high, highFactor;
};
struct GmSwipe {
    uint32_t contact;
    Coord2f point;  // of a step, how far it went
};
inline constexpr TFrameMsg<GmSwipeScale> SWIPE_ZONE_MSG_SET_SCALE_AND_RANGE{85};
inline constexpr TFrameNotify<GmSwipe> SWIPE_ZONE_NOTIFY_TOUCH{7};
inline constexpr TFrameNotify<GmSwipe> SWIPE_ZONE_NOTIFY_TAP{8};
inline constexpr TFrameNotify<GmSwipe> SWIPE_ZONE_NOTIFY_DRAG_BEGIN{9};
inline constexpr TFrameNotify<GmSwipe> SWIPE_ZONE_NOTIFY_DRAG{10};
inline constexpr TFrameNotify<GmSwipe> SWIPE_ZONE_NOTIFY_DRAG_END{11};

constexpr Coord2u ACTION_CLUSTER_GRID = {4, 5};
inline constexpr TFrameNotify<> ACTION_CLUSTER_NOTIFY_ACT{7};
inline constexpr TFrameNotify<uint32_t> ACTION_CLUSTER_NOTIFY_COMMAND{8};  // an EConstKey

// Dragging. A target's answer is the kind that it takes the thing as.

enum EGmDrag : uint32_t {
    MOUSE_OP_DRAG_COMPASS_FLAG = 0,
    MOUSE_OP_DRAG_GOLD = 3,
    MOUSE_OP_DRAG_ITEM = 5,  // an ItemId, as the next
    MOUSE_OP_DRAG_BAG = 6,
    MOUSE_OP_DRAG_WEAPON_SET = 7,
    MOUSE_OP_DRAG_SKILL = 8,  // a GmSkillDrag
    MOUSE_OP_DRAG_MENU_ITEM = 9,
    MOUSE_OP_DRAG_MENU_ICON = 10,
    MOUSE_OP_DRAG_SKILL_TO_GADGET = 15,  // the skill's id
};
// The view's answers for a flag that is to be placed, and for what is thrown away.
constexpr int32_t GM_DROP_FLAG = 1, GM_DROP_DISCARD = 5;
struct GmSkillDrag {
    static constexpr uint32_t NO_HOT_KEY = 8;  // it comes from outside a skill bar

    uint32_t skill;
    AgentId agent;
    uint32_t hotKey;
};

// Compass and maps

constexpr uint32_t COMPASS_AI_COMMAND_NONE = 8;  // 0 is the henchmen, and the others are heroes
inline constexpr TFrameMsg<FrameMsgDrag, int32_t> COMPASS_MSG_DROP_ON_WORLD{84};
inline constexpr TFrameMsg<Coord2f> COMPASS_MSG_MAP_CLICK{85};
inline constexpr TFrameMsg<uint32_t> COMPASS_MSG_AI_COMMAND{88};
inline constexpr TFrameMsg<> COMPASS_MSG_AI_CLEAR{89};
inline constexpr TFrameNotify<Coord2f> MAP_WINDOW_NOTIFY_CLICK{7};
inline constexpr TFrameMsg<bool> WORLD_MAP_MSG_SHOW{84};
inline constexpr TFrameNotify<> WORLD_MAP_NOTIFY_CLOSE{7};

// Items

inline constexpr TFrameMsg<uint32_t> WEAPON_BAR_MSG_SELECT{84};
inline constexpr TFrameMsg<bool> WEAPON_BAR_MSG_STEP{85};  // whether forwards

inline constexpr TFrameMsg<> INV_MSG_ALL_BAGS_OPENED{84};
inline constexpr TFrameMsg<> INV_MSG_ALL_BAGS_CLOSED{85};
inline constexpr TFrameMsg<uint32_t> INV_MSG_SHOW_BAG{86};
inline constexpr TFrameNotify<> INV_NOTIFY_CLOSE_ALL_BAGS{8};
inline constexpr TFrameNotify<FrameNothing, bool> INV_NOTIFY_ARE_ALL_BAGS_OPEN{9};
inline constexpr TFrameNotify<> INV_NOTIFY_TOGGLE_EQUIP_SETS{10};
inline constexpr TFrameNotify<> INV_NOTIFY_TOGGLE_PVP_ITEMS{11};

struct GmSalvage {
    UiItemOffer offer;
    UiSalvageTarget use;
};
struct GmUpgrade {
    UiUpgradeRequest request;
    ItemId preview;
};

// Asks how much of an item or, without one, of the gold.
struct GmSplit {
    ItemId item = 0;
    TextId question = {}, button = {};
};
struct GmSplitResult {
    ItemId item;
    uint32_t quantity;
};
inline constexpr TFrameNotify<GmSplitResult> SPLIT_NOTIFY_CHOSEN{7};

inline constexpr TFrameMsg<UiBookOpen> BOOK_MSG_OPEN{84};
inline constexpr TFrameMsg<VnServiceParam> VENDOR_MSG_ADD_SERVICE{84};

inline constexpr TFrameMsg<> TRADE_MSG_ACCEPT_PROMPT{84};
inline constexpr TFrameMsg<FrameNothing, bool> TRADE_MSG_IS_TRADING{85};  // and no longer only asking
inline constexpr TFrameMsg<FrameNothing, uint32_t> TRADE_MSG_GET_PARTNER{86};
inline constexpr TFrameNotify<> TRADE_NOTIFY_COMPLETED{7};
inline constexpr TFrameNotify<> TRADE_NOTIFY_ACCEPTED_PROMPT{8};

// The party, and battles

struct GmPartyContext {
    uint32_t action = 0, player = 0;
    AgentId agent = 0;
};
struct GmPartySpawn {
    RectF rect;  // of the tab that was pulled out, in its window
    uint32_t team;
};
struct GmMissionPick {
    uint32_t mission, foes;
};
inline constexpr TFrameMsg<> PARTY_MSG_FOCUS{84};
inline constexpr TFrameMsg<GmPartyContext> PARTY_MSG_CONTEXT_ACTION{85};
inline constexpr TFrameMsg<bool> PARTY_MSG_SET_COMPACT{88};
inline constexpr TFrameMsg<GmMissionPick> PARTY_MSG_ENTER_MISSION{89};
inline constexpr TFrameMsg<uint32_t> PARTY_MSG_SET_TEAM{90};
inline constexpr TFrameMsg<bool> PARTY_MSG_SET_SELECTING_MISSION{91};
inline constexpr TFrameMsg<float> PARTY_MSG_SET_WIDTH{92};
inline constexpr TFrameNotify<> PARTY_NOTIFY_CLOSE{7};
inline constexpr TFrameNotify<GmPartySpawn> PARTY_NOTIFY_SPAWN{8};
inline constexpr TFrameNotify<const PartyMissionChoice*> PARTY_NOTIFY_SELECT_MISSION{9};
inline constexpr TFrameNotify<GmPartyContext> PARTY_NOTIFY_CONTEXT_MENU{10};
inline constexpr TFrameNotify<GmPartyContext> PARTY_CONTEXT_NOTIFY_CHOSEN{7};
inline constexpr TFrameNotify<GmMissionPick> SELECT_MISSION_NOTIFY_CHOSEN{7};

inline constexpr TFrameMsg<FrameNothing, AgentId> PET_COMMANDER_MSG_GET_AGENT{84};
inline constexpr TFrameMsg<uint32_t> AUTO_TOURN_MSG_SHOW{84};
inline constexpr TFrameMsg<UiScoreSummary> SCORE_SUMMARY_MSG_SET{84};

// The rest

inline constexpr TFrameMsg<uint32_t> CREDITS_MSG_SET_CHAPTER{84};

// Somebody has come online, or gone.
struct GmPersonNotice {
    bool isGuildMember, isOnline;
    std::u16string_view name, character;
};
