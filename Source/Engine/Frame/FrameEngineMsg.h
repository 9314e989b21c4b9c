// The messages that the engine sends about a frame's life, place and look, and about time. Most have a
// handler in CFrameClass; the others come to OnMessage. Broadcasts reach only the frames that asked for them
// with FrameRegisterMsg.
#pragma once

#include "Base/Rtl/Coord.h"
#include "Engine/Event/Event.h"
#include "Engine/Frame/FrameNotify.h"
#include "Engine/Gr/Scene/GrModel.h"

// Life and state

inline constexpr TFrameMsg<bool> FRAME_MSG_ACTIVATE{2};             // whether it is the front popup now
inline constexpr TFrameMsg<FrameNothing, bool> FRAME_MSG_CLOSE{7};  // true refuses
inline constexpr TFrameMsg<> FRAME_MSG_POST_CREATE{10};             // all classes stand, and the parent knows
inline constexpr TFrameMsg<bool> FRAME_MSG_ENABLE{12};
inline constexpr TFrameMsg<FrameNothing, FrameNotifyMsg> FRAME_MSG_NOTIFY{49};
inline constexpr TFrameMsg<FrameNothing, FrameNotifyMsg> FRAME_MSG_NOTIFY_SELF{50};
inline constexpr TFrameMsg<bool> FRAME_MSG_SHOW{54};

// Place and size. Lengths are UI units, and y grows upwards.

// What lies between a frame's edges and its client area.
struct FrameInsets {
    float left, bottom, right, top;

    bool operator==(const FrameInsets&) const = default;
};
inline constexpr TFrameMsg<FrameNothing, FrameInsets> FRAME_MSG_GET_INSETS{21};

// What lies under a point. Classes may name further elements of their own.
constexpr uint32_t FRAME_HIT_NONE = 0, FRAME_HIT_CLIENT = 1;
struct FrameMsgHitTest {
    Coord2f point;  // from the lower left corner of the tested rectangle
    Coord2f size;
};
// Against the frame's rectangle; the reply starts as whether the point lies in it. Points outside come only
// to frames with a class that overrides OnFrameHitTest.
inline constexpr TFrameMsg<FrameMsgHitTest, uint32_t> FRAME_MSG_HIT_TEST{23};
// Then, where that left FRAME_HIT_CLIENT, against the client rectangle.
inline constexpr TFrameMsg<FrameMsgHitTest, uint32_t> FRAME_MSG_HIT_TEST_CLIENT{22};

struct FrameMsgRectChanged {
    Coord2f position;  // in the parent's client area
    Coord2f size;
    Coord2f parentSize;
};
inline constexpr TFrameMsg<FrameMsgRectChanged> FRAME_MSG_RECT_CHANGED{52};

struct FrameMsgLayout {
    Coord2f size;     // of the client area
    RectF frameRect;  // in the frame's coordinates
};
inline constexpr TFrameMsg<FrameMsgLayout> FRAME_MSG_LAYOUT{55};

// From the client size that is available to the one that is wanted; what stays 0 is left to form and anchors.
inline constexpr TFrameMsg<Coord2f, Coord2f> FRAME_MSG_MEASURE{56};

// Look

constexpr uint32_t FRAME_ELEMENT_BACKGROUND = 0;  // each kind of control counts its own from 1
struct FrameMsgDrawElement {
    uint32_t element;
    uint32_t state;
    RectF rect;
    uint32_t layer;
};
// The reply is the model, for a control that moves it later.
inline constexpr TFrameMsg<FrameMsgDrawElement, HGrModel> FRAME_MSG_DRAW_ELEMENT{1};

struct FrameMsgUpdateContent {
    uint32_t layers;  // one bit for each that is empty now and may be filled
    Coord2f size;     // of the client area
    RectF clientRect;
    RectF frameRect;
    uint32_t clickElement;  // of the non-client area: pressed,
    uint32_t trackElement;  // and under the pointer

    bool HasLayer(uint32_t layer) const { return layers >> layer & 1; }
};
inline constexpr TFrameMsg<FrameMsgUpdateContent> FRAME_MSG_UPDATE_CONTENT{8};

inline constexpr TFrameMsg<float> FRAME_MSG_OPACITY{35};  // see FrameSetManualOpacity

struct FrameMsgRender3d {
    float seconds;
    RectF viewport;  // fractions of the screen; it is set already
};
inline constexpr TFrameMsg<FrameMsgRender3d> FRAME_MSG_RENDER_3D{53};

// Time

struct FrameMsgTimer {
    uint32_t code;
    float elapsed;  // seconds since it was set
};
inline constexpr TFrameMsg<FrameMsgTimer> FRAME_MSG_TIMER{59};

// Broadcasts, in the order of a step of the event loop

struct FrameMsgUpdate {
    float seconds;  // smoothed, for movement
    float rawSeconds;
};
inline constexpr TFrameMsg<FrameMsgUpdate> FRAME_MSG_UPDATE{69};

// A message that was posted to the interactive context: net.On(NET_EVENT_FRIEND, [&](const NetFriend&) {…})
struct FrameMsgNet : EventMessage {
    template <class Record, class Function>
    bool On(TEventMessage<Record> message, Function&& function) const {
        if (id != message.id) return false;
        if (const std::optional<Record> record = Read<Record>()) EventCall(function, *record);
        return true;
    }
};
inline constexpr TFrameMsg<FrameMsgNet> FRAME_MSG_NET{79};

struct FrameMsgRender {
    float seconds;
    float rawSeconds;
    EventStep step;
};
inline constexpr TFrameMsg<FrameMsgRender> FRAME_MSG_RENDER{68};  // also while the window is minimised
inline constexpr TFrameMsg<float> FRAME_MSG_PREPARE{81};  // after layout, before drawing; seconds, at most 1
inline constexpr TFrameMsg<> FRAME_MSG_END_FRAME{82};

// Other broadcasts

struct FrameMsgLanguage {
    uint32_t language;
    bool isTemporary;
};
inline constexpr TFrameMsg<FrameMsgLanguage> FRAME_MSG_LANGUAGE{76};
inline constexpr TFrameMsg<> FRAME_MSG_MODAL{80};  // one has come: whoever hides the interface ends that
inline constexpr TFrameMsg<> FRAME_MSG_SCREEN_CHANGED{83};  // the window's size in pixels
