// Scrolls a list by the finger that pulls at one of its rows, as a member of the row's class. On the
// interactive thread.
//
//     void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
//         if (!m_pull.Begin(mouse)) Press();
//     }
//     void OnFrameMouseMove(const FrameMsgMouse& mouse) override { m_pull.Follow(mouse); }
//     void OnFrameMouseUp(const FrameMsgMouse& mouse) override {
//         if (m_pull.End(mouse)) Press();
//     }
//     CGmTouchPull m_pull{m_frame};
#pragma once

#include "Engine/Frame/Input/FrameInputMsg.h"

class CGmTouchPull {
public:
    explicit CGmTouchPull(FrameId row) : m_row(row) {}

    // Whether it is a finger, which means the row only if it doesn't pull.
    bool Begin(const FrameMsgMouse& mouse);
    void Follow(const FrameMsgMouse& mouse);
    // Whether a finger has tapped the row.
    bool End(const FrameMsgMouse& mouse);

private:
    struct Start {
        FrameId view;  // that scrolls
        float y;       // on the screen, where the row moves
        int32_t position;
    };
    float GetY(const FrameMsgMouse& mouse) const;

    const FrameId m_row;
    std::optional<Start> m_start;
    bool m_isPulling = false;
};
