// The doll: one character in a frame, with a camera and lights of its own. It builds a player from an
// appearance and equipment, or shows a given composite. The screen must call CpsUpdatePending. On the
// interactive thread.
//
//     const FrameId doll = Create(PREVIEW, GmDollProc(), DOLL_STYLE_BACKGROUND);
//     FrameSendMsg(doll, DOLL_MSG_SET_INTERACTION, {.zoomPreset = DOLL_PRESET_BUST});
//     FrameSendMsg(doll, DOLL_MSG_SET_APPEARANCE, appearance);
//     FrameSendMsg(doll, DOLL_MSG_SET_EQUIP_SLOT, {itemId, ITEM_EQUIP_CHEST});
//     FrameSendMsg(doll, DOLL_MSG_SET_FRAMING, {DOLL_PRESET_BODY, true});
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Composite/CpsApi.h"

extern const TFrameProc<> GmDollProc;

constexpr uint32_t DOLL_STYLE_BACKGROUND = 0x1000;        // drifting clouds in a colour
constexpr uint32_t DOLL_STYLE_TEXTURE_RES = 0x2000;       // textures of half the size
constexpr uint32_t DOLL_STYLE_NORMALIZE_HEIGHT = 0x4000;  // everybody is equally tall
constexpr uint32_t DOLL_STYLE_ALT_COMPOSITE = 0x1'0000;   // the skeleton of the screens before the game
constexpr uint32_t DOLL_STYLE_NO_EQUIP_SLOTS = 0x2'0000;  // DOLL_MSG_SET_EQUIP_SLOT is ignored

enum EDollPreset : uint32_t {
    DOLL_PRESET_SHOULDERS,
    DOLL_PRESET_BACK,  // for a cape: the camera moves behind the character
    DOLL_PRESET_UPPER_BODY,
    DOLL_PRESET_BUST,  // fitted to the model, and follows its head
    DOLL_PRESET_FACE,
    DOLL_PRESET_HAIR,  // from above
    DOLL_PRESET_BODY,
    DOLL_PRESET_RIGHT_ARM,
    DOLL_PRESET_LEFT_ARM,
    DOLL_PRESET_CHEST,
    DOLL_PRESET_LEGS,
    DOLL_PRESET_HEAD,
    DOLL_PRESET_FEET,
    DOLL_PRESET_HAND,
    DOLL_PRESET_NONE,
};

enum EDollFlags : uint32_t {
    DOLL_FLAG_NO_TEAM_COLORS = 0x1,
    DOLL_FLAG_HIDE_HELM = 0x2,
    DOLL_FLAG_HIDE_COSTUME = 0x4,
    DOLL_FLAG_HIDE_COSTUME_HAT = 0x8,
};

struct DollBackgroundColor {
    uint32_t color;  // ARGB; its alpha isn't shown
    bool snaps = false;
};
// Background colours for dolls of which the player chooses one.
constexpr uint32_t DOLL_GROUND_AT_REST = 0xFF100060, DOLL_GROUND_CHOSEN = 0xFFF0D050;
struct DollEquipSlot {
    uint32_t itemId;
    uint32_t slot;
    uint16_t dye = 0;  // replaces the item's own
};
struct DollInteraction {
    bool isRotatable = true;
    bool hasCursor = false;
    EDollPreset zoomPreset = DOLL_PRESET_NONE;  // the wheel zooms between this and the whole body
};
struct DollFlagChange {
    uint32_t clear, set;  // EDollFlags
};
struct DollFraming {
    EDollPreset preset;
    bool snaps = false;
};
struct DollCompositeItem {
    uint32_t compositeId;
    uint32_t material;
    uint16_t dye;
};
constexpr uint32_t DOLL_HIDE_ALL = ~0u;

inline constexpr TFrameMsg<float> DOLL_MSG_PAUSE_ANIMATION;  // seconds
inline constexpr TFrameMsg<uint32_t> DOLL_MSG_SET_APPEARANCE;
inline constexpr TFrameMsg<DollBackgroundColor> DOLL_MSG_SET_BACKGROUND_COLOR;
inline constexpr TFrameMsg<uint32_t> DOLL_MSG_SET_HIDDEN_PARTS;  // a bit for each ECompositeComponent
// Null brings back the doll's own player. A given composite shows only the weapons of the equipment.
inline constexpr TFrameMsg<HComposite> DOLL_MSG_SET_COMPOSITE;
inline constexpr TFrameMsg<HComposite> DOLL_MSG_SET_COMPOSITE_CLOSEUP;  // from then on all framings are close
inline constexpr TFrameMsg<DollEquipSlot> DOLL_MSG_SET_EQUIP_SLOT;
inline constexpr TFrameMsg<DollInteraction> DOLL_MSG_SET_INTERACTION;
inline constexpr TFrameMsg<float> DOLL_MSG_SET_OPACITY;  // the frame's doesn't reach the model
inline constexpr TFrameMsg<std::optional<GuildTabard>> DOLL_MSG_SET_TABARD;
inline constexpr TFrameMsg<uint32_t> DOLL_MSG_SET_TEAM_COLOR;  // 0 for none
inline constexpr TFrameMsg<DollFlagChange> DOLL_MSG_SET_FLAGS;
inline constexpr TFrameMsg<DollFraming> DOLL_MSG_SET_FRAMING;  // applied once there is a model
inline constexpr TFrameMsg<DollCompositeItem> DOLL_MSG_SET_COMPOSITE_ITEM;
// Fades the character in again, with the background, after a change of clothes.
inline constexpr TFrameMsg<> DOLL_MSG_FADE_IN;

inline constexpr TFrameNotify<FrameMsgMouse> DOLL_NOTIFY_MOUSE_DOWN;
inline constexpr TFrameNotify<bool> DOLL_NOTIFY_MOUSE_FOCUS;
