// Frames that note the input that they get, as "name:what".
#pragma once

#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Tests/Engine/Frame/Probe.h"
#include "Tests/UiTest/UiTest.h"

class InputFixture : public testing::Test {
protected:
    using Handler = std::function<void(FrameId frame, FrameMsg& msg)>;

    FrameRecipe Noting(const std::string& name, const Handler& also = nullptr) {
        return ProbeProc({.onMessage = [=, this](FrameId frame, FrameMsg& msg) {
            if (const std::string what = Describe(msg); !what.empty())
                m_trace += (m_trace.empty() ? "" : " ") + name + ":" + what;
            if (also) also(frame, msg);
        }});
    }
    UiTarget Open(const std::string& name, const RectF& rect, uint32_t styles = 0,
                  const Handler& also = nullptr) {
        return ui.Open(Noting(name, also), rect, styles);
    }
    UiTarget Add(FrameId parent, const std::string& name, const RectF& rect, uint32_t styles = 0,
                 const Handler& also = nullptr) {
        const FrameId frame = FrameFixture::Make(parent, rect, Noting(name, also), styles);
        ui.Step();
        return {ui, frame};
    }
    std::string Trace() { return std::exchange(m_trace, {}); }

private:
    static std::string Describe(const FrameMsg& msg) {
        std::string what;
        msg.On(FRAME_MSG_MOUSE_DOWN, [&](const FrameMsgMouse& it) {
            what = StrPrintf("%s%u", it.flags & FRAME_MOUSE_DOUBLE_CLICK ? "double" : "down", it.button);
        });
        msg.On(FRAME_MSG_MOUSE_UP, [&](const FrameMsgMouse& it) {
            what = StrPrintf("%s%u", it.isOver ? "click" : "up", it.button);
        });
        msg.On(FRAME_MSG_MOUSE_WHEEL,
               [&](const FrameMsgWheel& it) { what = StrPrintf("wheel%.0f", it.amount); });
        msg.On(FRAME_MSG_DRAG_HOVER, [&](bool isOver) { what = isOver ? "hover" : "unhover"; });
        msg.On(FRAME_MSG_DROP, [&](const FrameMsgDrag& it) { what = "drop-" + *it.data.Get<std::string>(); });
        msg.On(FRAME_MSG_DRAG_END, [&](const FrameMsgDrag& it) { what = StrPrintf("end%d", it.result); });
        msg.On(FRAME_MSG_KEY_DOWN,
               [&](const FrameMsgKey& it) { what = StrPrintf("%s%u", it.repeat ? "again" : "+", it.key); });
        msg.On(FRAME_MSG_KEY_UP, [&](const FrameMsgKeyUp& it) {
            what = StrPrintf("%s%u", it.isReleased ? "-" : "taken", it.key);
        });
        msg.On(FRAME_MSG_CHAR,
               [&](const FrameMsgChar& it) { what = StrPrintf("'%s'", std::u16string(1, it.character)); });
        msg.On(FRAME_MSG_GAMEPAD_ACTION,
               [&](const FrameMsgGamepadAction& it) { what = StrPrintf("action%u", it.action); });
        msg.On(FRAME_MSG_GAMEPAD_AXIS, [&](const FrameMsgGamepadAxis& it) {
            what = StrPrintf("axis%u=%.0f", it.action, it.value.x);
        });
        return what;
    }

    std::string m_trace;

protected:
    UiTest ui;
};
