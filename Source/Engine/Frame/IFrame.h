// The record behind a frame's id, and what the engine's modules share. Nothing outside the engine includes
// it.
//
// A destroyed frame's record stays, dead and out of the tree, until the next tick. So a Frame& outlives any
// message: after one, ask `isDead`. What is kept for longer is kept as a FrameId.
#pragma once

#include <map>

#include "Base/Rtl/List.h"
#include "Engine/Frame/Draw/IFrameContent.h"
#include "Engine/Frame/FrameChain.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/IFrameInputRecord.h"
#include "Engine/Frame/Layout/IFrameLayout.h"

constexpr uint32_t FRAME_STATE_SCROLLED = 0x1;
constexpr uint32_t FRAME_STATE_CLIPPED = 0x2;  // wholly outside the area in which it could be seen
constexpr uint32_t FRAME_STATE_CREATED = 0x4;
constexpr uint32_t FRAME_STATE_DESTROYING = 0x8;
constexpr uint32_t FRAME_STATE_DISABLED = 0x10;
constexpr uint32_t FRAME_STATE_FOCUS = 0x20;
constexpr uint32_t FRAME_STATE_MOUSE_FOCUS = 0x40;
constexpr uint32_t FRAME_STATE_DRAG_TARGET = 0x80;
constexpr uint32_t FRAME_STATE_HIDDEN = 0x200;
constexpr uint32_t FRAME_STATE_MANUAL_OPACITY = 0x400;
constexpr uint32_t FRAME_STATE_PLACED = 0x800;  // it has its rectangles
constexpr uint32_t FRAME_STATE_NO_RENDER_3D = 0x1000;
constexpr uint32_t FRAME_STATE_LAYOUT_DIRTY = 0x2000;
constexpr uint32_t FRAME_STATE_HIDE_WITH_UI = 0x4000;
constexpr uint32_t FRAME_STATE_MOVING = 0x8000;
constexpr uint32_t FRAME_STATE_SIZING = 0x10000;
constexpr uint32_t FRAME_STATE_TRANSPARENT = 0x20000;
// With one of these neither the frame nor its descendants are drawn.
constexpr uint32_t FRAME_STATE_HIDING_MASK =
    FRAME_STATE_CLIPPED | FRAME_STATE_HIDDEN | FRAME_STATE_TRANSPARENT;

struct FrameTimer {
    uint64_t number;  // counts all that were ever set
    uint32_t code;
    float period;
    float elapsed;
};

struct Frame {
    explicit Frame(FrameId frameId) : id(frameId), chain(frameId) {}

    bool HasStyle(uint32_t mask) const { return styles & mask; }
    bool HasState(uint32_t mask) const { return state & mask; }
    // Popups and overlays are drawn, clipped, faded and enabled apart from their ancestors.
    bool IsFloating() const { return HasStyle(FRAME_STYLE_POPUP | FRAME_STYLE_OVERLAY); }

    const FrameId id;
    uint32_t styles = 0;
    uint32_t state = FRAME_STATE_HIDE_WITH_UI;
    bool isDead = false;
    bool hadFocus = false;  // a popup, or what lies in it, when it began to go
    CFrameChain chain;

    // The tree
    Frame* parent = nullptr;  // a dead frame keeps the one that it had
    uint32_t childCode = 0;
    int32_t layer = 0;
    TLink<Frame> childLink, depthLink, floatingLink;
    TList<Frame, &Frame::childLink> children;
    TList<Frame, &Frame::depthLink> childrenByDepth;
    std::multimap<uint32_t, Frame*> childrenByCode;  // equal ones in the order of creation
    std::multimap<uint32_t, Frame*>::iterator codeEntry;
    uint64_t number = 0;  // counts all that were ever created
    std::u16string name;

    FrameRects rects;
    TLink<Frame> layoutLink;
    TArray<FrameLayoutAnchor> anchors;

    FrameContent content;
    TLink<Frame> contentLink, fadeLink;

    TArray<FrameTimer> timers;  // the oldest first
    TLink<Frame> timerLink;
    TArray<std::pair<FrameMsgId, FrameSubscription>> subscriptions;
    FrameValue userData;

    FrameInputRecord input;
    uint32_t mouseFlags = FRAME_MOUSE_FLAGS_DEFAULT;
    uint32_t touchFlags = 0;
    int32_t textStyle = 0;
};

// Ids

// Null unless the frame lives.
Frame* IFrameFind(FrameId frame);
// For the ids that callers pass: null for an inert one, and fatal for none or one that has expired.
Frame* IFrameGet(FrameId frame);
// As IFrameGet, but no frame means the root.
Frame* IFrameGetOrRoot(FrameId frame);
Frame& IFrameGetRoot();
// None for null.
inline FrameId IFrameGetId(const Frame* frame) { return frame ? frame->id : FrameId(); }
// What stands for a relative of a destroyed frame.
FrameId IFrameGetInertId();

// The way to walk frames when their handlers run: it visits those of the list, as that was at the start, that
// still live when their turn comes. It allocates nothing once the engine is warm.
//
//     for (Frame& child : CFrameWalk(frame.children)) IFrameSend(child, FRAME_MSG_SHOW, true);
class CFrameWalk {
public:
    CFrameWalk();
    // From any range of ids or records.
    template <class Frames>
    explicit CFrameWalk(const Frames& frames) : CFrameWalk() {
        for (const auto& frame : frames) Add(frame);
    }
    ~CFrameWalk();
    CFrameWalk(const CFrameWalk&) = delete;
    CFrameWalk& operator=(const CFrameWalk&) = delete;

    void Add(FrameId frame) { m_ids.Add(frame); }
    void Add(const Frame& frame) { m_ids.Add(frame.id); }
    void Reverse() { std::ranges::reverse(m_ids); }

    struct Iterator {
        std::span<const FrameId> rest;
        Frame* frame = nullptr;

        Frame& operator*() const { return *frame; }
        Iterator& operator++() {
            for (frame = nullptr; !frame && !rest.empty(); rest = rest.subspan(1))
                frame = IFrameFind(rest[0]);
            return *this;
        }
        bool operator==(std::default_sentinel_t) const { return !frame; }
    };
    Iterator begin() const { return ++Iterator{m_ids}; }
    std::default_sentinel_t end() const { return {}; }

private:
    TArray<FrameId> m_ids;
};

// Life

// The record may be dead already. Under a parent that is being destroyed nothing is made.
Frame* IFrameCreate(Frame& parent, uint32_t styles, uint32_t childCode, const FrameRecipe& recipe,
                    std::u16string_view name = {});
void IFrameDestroy(Frame& frame);
// Whether it is gone.
bool IFrameCloseRecord(Frame& frame);
void IFrameCreateRoot();
// Destroys every frame, and then what their classes shared.
void IFrameDestroyRoot();
// Frees the dead frames' records, which ends the time in which their ids are inert.
void IFrameFlushDead();

// Messages. A dead frame gets none.

template <class Data, class Reply>
auto IFrameSend(Frame& frame, const TFrameMsg<Data, Reply>& message,
                const std::type_identity_t<Data>& data = {}) {
    return FrameMsgAsk(message, data, [&](FrameMsg& msg) { frame.chain.Send(msg); });
}
template <class Data, class Reply>
void IFrameSend(Frame& frame, const TFrameMsg<Data, Reply>& message, const std::type_identity_t<Data>& data,
                std::type_identity_t<Reply>& reply) {
    FrameMsg msg(message, data, reply);
    frame.chain.Send(msg);
}

void IFrameNotify(Frame& frame, const FrameMsg& content);
template <class Data, class Reply>
auto IFrameNotify(Frame& frame, const TFrameNotify<Data, Reply>& notification,
                  const std::type_identity_t<Data>& data = {}) {
    return FrameMsgAsk(notification.msg, data, [&](FrameMsg& content) { IFrameNotify(frame, content); });
}
template <class Data, class Reply>
void IFrameNotify(Frame& frame, const TFrameNotify<Data, Reply>& notification,
                  const std::type_identity_t<Data>& data, std::type_identity_t<Reply>& reply) {
    IFrameNotify(frame, FrameMsg(notification.msg, data, reply));
}

// The tree

void IFrameTreeEnter(Frame& frame, Frame& parent);
void IFrameTreeLeave(Frame& frame);
Frame* IFrameFindChild(const Frame& parent, uint32_t childCode);
Frame* IFrameFindChild(const Frame& parent, std::u16string_view name);
bool IFrameContains(const Frame& ancestor, const Frame* frame);
// The popup or overlay that it lies in or is, or else the root.
const Frame& IFrameGetWindow(const Frame& frame);

using FrameFloatingList = TList<Frame, &Frame::floatingLink>;
const FrameFloatingList& IFrameGetPopups();  // the front one last
const FrameFloatingList& IFrameGetOverlays();
void IFrameFloatingEnter(Frame& frame);
void IFrameFloatingLeave(Frame& frame);
void IFrameActivate(Frame& frame);

// State

// Tells the modules what has changed, and their handlers may do anything.
void IFrameStateChange(Frame& frame, uint32_t set, uint32_t clear);
inline void IFrameStateSet(Frame& frame, uint32_t mask, bool on) {
    IFrameStateChange(frame, on ? mask : 0, on ? 0 : mask);
}
// Whether the change took the frame from having a hiding bit to having none, or back.
constexpr bool IFrameStateHidingChanged(uint32_t state, uint32_t changed) {
    return !(state & FRAME_STATE_HIDING_MASK) != !((state ^ changed) & FRAME_STATE_HIDING_MASK);
}
bool IFrameIsVisible(const Frame& frame);
bool IFrameIsTreeEnabled(const Frame& frame);
void IFrameStateReset();

// Timers

void IFrameTimersAdvance(float seconds);
