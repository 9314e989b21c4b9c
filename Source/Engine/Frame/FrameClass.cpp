#include "Engine/Frame/FrameClass.h"

#include "Engine/Frame/IFrame.h"
#include "Engine/Frame/Layout/FrameMargins.h"

void CFrameClass::CallHandler(FrameMsg& msg) {
// The message's data and reply go to the handler, as far as it has any.
#define ROUTE(message, handler)                                                                     \
    case message.engineNumber:                                                                      \
        msg.On(message, [this](auto&... args) -> decltype(handler(args...)) { handler(args...); }); \
        break

    switch (msg.GetId()->engineNumber) {
        ROUTE(FRAME_MSG_CLOSE, OnFrameClose);
        ROUTE(FRAME_MSG_SHOW, OnFrameShow);
        ROUTE(FRAME_MSG_ENABLE, OnFrameEnable);
        ROUTE(FRAME_MSG_NOTIFY, OnFrameNotify);
        ROUTE(FRAME_MSG_NOTIFY_SELF, OnFrameNotifySelf);
        ROUTE(FRAME_MSG_TIMER, OnFrameTimer);
        ROUTE(FRAME_MSG_LAYOUT, OnFrameLayout);
        ROUTE(FRAME_MSG_MEASURE, OnFrameMeasure);
        ROUTE(FRAME_MSG_GET_INSETS, OnFrameGetInsets);
        ROUTE(FRAME_MSG_RECT_CHANGED, OnFrameRect);
        ROUTE(FRAME_MSG_HIT_TEST, OnFrameHitTest);
        ROUTE(FRAME_MSG_UPDATE_CONTENT, OnFrameUpdateContent);
        ROUTE(FRAME_MSG_DRAW_ELEMENT, OnFrameDrawElement);
        ROUTE(FRAME_MSG_RENDER_3D, OnFrameRender3d);
        ROUTE(FRAME_MSG_MOUSE_DOWN, OnFrameMouseDown);
        ROUTE(FRAME_MSG_MOUSE_MOVE, OnFrameMouseMove);
        ROUTE(FRAME_MSG_MOUSE_UP, OnFrameMouseUp);
        ROUTE(FRAME_MSG_MOUSE_FOCUS, OnFrameMouseFocus);
        ROUTE(FRAME_MSG_MOUSE_WHEEL, OnFrameScroll);
        ROUTE(FRAME_MSG_MOUSE_HWHEEL, OnFrameScrollHorizontal);
        ROUTE(FRAME_MSG_FOCUS, OnFrameFocus);
        ROUTE(FRAME_MSG_KEY_DOWN, OnFrameKeyDown);
        ROUTE(FRAME_MSG_KEY_UP, OnFrameKeyUp);
        ROUTE(FRAME_MSG_CHAR, OnFrameChar);
        ROUTE(FRAME_MSG_GAMEPAD_ACTION, OnFrameGamepadAction);
        ROUTE(FRAME_MSG_GAMEPAD_QUERY, OnFrameGamepadQuery);
        ROUTE(FRAME_MSG_TEXT_DECODED, OnFrameTextDecoded);
        ROUTE(FRAME_MSG_KEY_REMAP, OnFrameKeyRemap);
        ROUTE(FRAME_MSG_UPDATE, OnFrameUpdate);
        ROUTE(FRAME_MSG_NET, OnFrameNet);
        ROUTE(FRAME_MSG_RENDER, OnFrameRender);
        ROUTE(FRAME_MSG_PREPARE, OnFramePrepare);
        ROUTE(FRAME_MSG_LANGUAGE, OnFrameLanguage);
    }
#undef ROUTE
}

void CFrameClass::OnFrameLayout(const FrameMsgLayout& layout) {
    CFrameMargins margins = CFrameMargins::ForPlacing(layout.size);
    Arrange(margins);
}

void CFrameClass::OnFrameMeasure(Coord2f available, Coord2f& desired) {
    CFrameMargins margins = CFrameMargins::ForMeasuring(available);
    Arrange(margins);
    if (margins.GetOccupied() != Coord2f{}) desired = margins.GetOccupied();
}

void CFrameClass::PassOn() {
    if (m_call && !std::exchange(m_call->isOver, true)) SendToBase(m_call->msg);
}

void CFrameClass::Stop() {
    if (m_call) m_call->isOver = true;
}

void CFrameClass::SendToBase(FrameMsg& msg) {
    if (Frame* frame = IFrameFind(m_frame)) frame->chain.SendBelow(m_classIndex, msg);
}
