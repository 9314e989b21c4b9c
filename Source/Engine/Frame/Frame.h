// Frames: every window, control, text and picture of the interface is one. They form a tree under a root, and
// each gets its behaviour from a chain of classes (FrameClass.h).
//
//     const FrameId dialog = FrameCreate({}, FRAME_STYLE_POPUP, CHILD_RENAME, RenameDlgProc(record));
//     FrameShow(FrameGetChild(dialog, REASON), false);
//     FrameClose(dialog);
//
// The engine owns the frames, and callers hold ids (FrameId.h tells how long those last). Any handler may
// create and destroy any frame. All on the interactive thread.
#pragma once

#include <string>
#include <string_view>

#include "Engine/Frame/FrameRecipe.h"
#include "Engine/Frame/FrameValue.h"

// Styles are fixed when a frame is made. Those from FRAME_STYLE_EX up belong to its classes.
constexpr uint32_t FRAME_STYLE_HIDDEN = 0x1;
constexpr uint32_t FRAME_STYLE_DISABLED = 0x2;
constexpr uint32_t FRAME_STYLE_LEAVES_KEYS = 0x4;  // a modal one that takes the pointer alone
constexpr uint32_t FRAME_STYLE_EPHEMERAL = 0x8;    // Escape or a press outside closes it
constexpr uint32_t FRAME_STYLE_MODAL = 0x10;       // dims what lies behind, and keeps the input from it
constexpr uint32_t FRAME_STYLE_POPUP = 0x20;       // a window: above the tree, and kept on the screen
constexpr uint32_t FRAME_STYLE_RENDER_3D = 0x40;
constexpr uint32_t FRAME_STYLE_FILL_PARENT = 0x80;
// When it comes, goes or wants another size,
constexpr uint32_t FRAME_STYLE_PARENT_LAYOUT = 0x100;  // its parent is laid out again,
constexpr uint32_t FRAME_STYLE_PARENT_SIZE = 0x200;    // or measured again
constexpr uint32_t FRAME_STYLE_OVERLAY = 0x400;        // above all popups, by its layer
constexpr uint32_t FRAME_STYLE_EX = 0x1000;

// For a child whose size its parent's depends on.
constexpr uint32_t FRAME_STYLE_MEASURED = FRAME_STYLE_PARENT_LAYOUT | FRAME_STYLE_PARENT_SIZE;

// Children of the root that the engine makes.
constexpr uint32_t FRAME_CODE_TIP = ~0u, FRAME_CODE_DRAG = ~1u, FRAME_CODE_GAMEPAD_CURSOR = ~2u;

// Life

// The child code tells the frame from its siblings; forms find it by the name. A parent that is being
// destroyed gets no more children: the id is inert.
FrameId FrameCreate(FrameId parent, uint32_t styles, uint32_t childCode, const FrameRecipe& recipe,
                    std::u16string_view name = {});
// With its descendants. These two take any id. The root itself stays until the engine stops.
void FrameDestroy(FrameId frame);
void FrameDestroyChildren(FrameId frame);
// Destroys it unless it or its parent refuses. Whether it is gone.
bool FrameClose(FrameId frame);
bool FrameIsValid(FrameId frame);
bool FrameIsDestroying(FrameId frame);

uint32_t FrameTestStyles(FrameId frame, uint32_t mask);
uint32_t FrameGetChildCode(FrameId frame);
std::u16string_view FrameGetName(FrameId frame);
// For logs and tests: "Game/7/RenameDlg/3". Each step is a name, the class of a popup, or a child code.
std::string FrameGetPath(FrameId frame);

void FrameSetUserData(FrameId frame, FrameValue value);
const FrameValue& FrameGetUserValue(FrameId frame);
// Zeros where it has none of that type.
template <class T>
T FrameGetUserData(FrameId frame) {
    const T* value = FrameGetUserValue(frame).Get<T>();
    return value ? *value : T{};
}

// The tree. Children have two orders: that of the child list, which begins as the order of creation and which
// Tab follows, and that of drawing, which goes by their layers.

FrameId FrameGetRoot();
FrameId FrameGetParent(FrameId frame);
// The oldest, where several have the code or, whatever the case of its letters, the name.
FrameId FrameGetChild(FrameId parent, uint32_t childCode);
FrameId FrameFindChild(FrameId parent, std::u16string_view name);

enum EFrameRelation : uint8_t {
    FRAME_REL_BOTTOM,  // the child that is drawn first
    FRAME_REL_FIRST_CHILD,
    FRAME_REL_ABOVE,  // the child that is drawn after another
    FRAME_REL_LAST_CHILD,
    FRAME_REL_BELOW,
    FRAME_REL_NEXT_SIBLING,
    FRAME_REL_PREV_SIBLING,
    FRAME_REL_TOP,
};
FrameId FrameGetRelative(FrameId parent, EFrameRelation relation, FrameId otherChild = {});
// A frame contains itself too.
bool FrameContains(FrameId ancestor, FrameId frame);

// Siblings of a higher layer are drawn over those of a lower one and all their descendants. Within a layer
// the generations take turns: all the siblings, then all their children.
void FrameSetLayer(FrameId frame, int32_t layer);
// In the child list. After no sibling is the first place, before none the last.
enum EFrameOrder : uint8_t { FRAME_ORDER_AFTER, FRAME_ORDER_BEFORE };
void FrameSetOrder(FrameId frame, EFrameOrder order, FrameId sibling = {});
// Brings the popup that holds the frame to the front.
void FrameActivate(FrameId frame);

// State

void FrameShow(FrameId frame, bool show);
bool FrameIsShown(FrameId frame);
// Neither it nor an ancestor is hidden, clipped away or wholly transparent.
bool FrameIsVisible(FrameId frame);
void FrameEnable(FrameId frame, bool enable);
bool FrameIsEnabled(FrameId frame);
// Whether the frame and its ancestors, up to its popup or overlay, are enabled.
bool FrameIsTreeEnabled(FrameId frame);

// Hides all frames but those that were told to stay. Each hiding needs a showing of its own.
void FrameShowUi(bool show);
bool FrameIsUiShown();
void FrameSetHideWithUi(FrameId frame, bool hide);

// Messages

// To the frame's top class, and from there down. The reply starts as zeros, and is returned.
void FrameSendMsg(FrameId frame, FrameMsg& msg);
template <class Data, class Reply>
auto FrameSendMsg(FrameId frame, const TFrameMsg<Data, Reply>& message,
                  const std::type_identity_t<Data>& data = {}) {
    return FrameMsgAsk(message, data, [&](FrameMsg& msg) { FrameSendMsg(frame, msg); });
}
// With a reply that the caller has prepared.
template <class Data, class Reply>
void FrameSendMsg(FrameId frame, const TFrameMsg<Data, Reply>& message,
                  const std::type_identity_t<Data>& data, std::type_identity_t<Reply>& reply) {
    FrameMsg msg(message, data, reply);
    FrameSendMsg(frame, msg);
}

// Subscribes to a broadcast, once however often it is asked, until the frame goes.
void FrameRegisterMsg(FrameId frame, FrameMsgId message);
void FrameUnregisterMsg(FrameId frame, FrameMsgId message);
template <std::derived_from<FrameMsgBase>... Messages>
void FrameRegisterMsg(FrameId frame, const Messages&... messages) {
    (FrameRegisterMsg(frame, &messages), ...);
}
template <std::derived_from<FrameMsgBase>... Messages>
void FrameUnregisterMsg(FrameId frame, const Messages&... messages) {
    (FrameUnregisterMsg(frame, &messages), ...);
}

// Classes of a living frame

// Puts one class on top, without its Base, and returns its place. An empty recipe only keeps the place.
uint32_t FrameAddClass(FrameId frame, const FrameRecipe& recipe);
// Destroys the class at that place and creates another there.
void FrameSetClass(FrameId frame, uint32_t index, const FrameRecipe& recipe);
// Drops the top class without its OnFrameDestroy.
void FrameRemoveClass(FrameId frame, uint32_t index);
void FrameSetClassFlags(FrameId frame, const FrameProc& proc, uint32_t set, uint32_t clear);
bool FrameHasClass(FrameId frame, const FrameProc& proc);

// Timers send FRAME_MSG_TIMER once. They count the time of rendered steps, and end with their frame.

// Another one with the same code stays, and fires too.
void FrameSetTimer(FrameId frame, uint32_t code, float seconds);
// Takes the place of all with the code.
void FrameRestartTimer(FrameId frame, uint32_t code, float seconds);
void FrameKillTimer(FrameId frame, uint32_t code);
bool FrameHasTimers(FrameId frame);
