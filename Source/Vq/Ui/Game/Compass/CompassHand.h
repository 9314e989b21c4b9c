// The flag in the player's hand: a button or a key takes it up, and he drops it on the compass, on a map or
// in the world. On the interactive thread.
//
//     m_hand.Press(button);
//     if (!m_hand.IsEmpty()) m_hand.Place(ground);
#pragma once

#include "Vq/Ui/Game/Compass/CompassFlags.h"
#include "Vq/Ui/Game/Controls/GmDrag.h"

class CCompassHand {
public:
    // Is called when there is another flag in it, or none.
    CCompassHand(FrameId compass, std::function<void()> onChange)
        : m_compass(compass), m_onChange(std::move(onChange)), m_drag(compass) {}

    uint32_t GetCommand() const { return m_command; }
    bool IsEmpty() const { return m_command == COMPASS_AI_COMMAND_NONE; }

    // The one that is in it already goes back, as with COMPASS_AI_COMMAND_NONE.
    void Take(uint32_t command);
    void Press(uint32_t button);
    // Twice within a moment takes the flag away from where it stands.
    void PressKey(uint32_t command);
    void Place(const AgentPoint& point);
    // Heroes have come or gone.
    void FollowParty();

    // What the compass hears.
    void OnMessage(const FrameMsg& msg);
    void OnTimer() { Take(std::exchange(m_pendingKey, COMPASS_AI_COMMAND_NONE)); }
    void BeginDragIfDue();  // in each frame

private:
    const FrameId m_compass;
    const std::function<void()> m_onChange;
    CGmDrag m_drag;
    uint32_t m_command = COMPASS_AI_COMMAND_NONE;
    uint32_t m_pendingKey = COMPASS_AI_COMMAND_NONE;  // that may be pressed once more
    bool m_beginsDrag = false;
};
