// The flag that the player is placing: a button or a key takes it up, and he drops it on the compass, on a
// map or in the world. On the interactive thread.
//
//     m_hand.Press(button);
//     if (!m_hand.IsEmpty()) m_hand.Place(ground);
#pragma once

#include "Vq/Ui/Game/Compass/CompassFlags.h"
#include "Vq/Ui/Game/Controls/GmDrag.h"

class CCompassHand {
public:
    // `onChange` is called when another flag is taken up, or none any more.
    CCompassHand(FrameId compass, std::function<void()> onChange)
        : m_compass(compass), m_onChange(std::move(onChange)), m_drag(compass) {}

    uint32_t GetCommand() const { return m_command; }
    bool IsEmpty() const { return m_command == COMPASS_AI_COMMAND_NONE; }

    // Takes up a flag. The one that is held already is put back, as with COMPASS_AI_COMMAND_NONE.
    void Take(uint32_t command);
    void Press(uint32_t button);
    // Pressing a key twice within a moment takes the flag away from its place.
    void PressKey(uint32_t command);
    void Place(const AgentPoint& point);
    // To be called when heroes have joined or left.
    void FollowParty();

    // Takes all messages of the compass.
    void OnMessage(const FrameMsg& msg);
    void OnTimer() { Take(std::exchange(m_pendingKey, COMPASS_AI_COMMAND_NONE)); }
    void BeginDragIfDue();  // in each frame

private:
    const FrameId m_compass;
    const std::function<void()> m_onChange;
    CGmDrag m_drag;
    uint32_t m_command = COMPASS_AI_COMMAND_NONE;
    uint32_t m_pendingKey = COMPASS_AI_COMMAND_NONE;  // a second press of this key would take the flag away
    bool m_beginsDrag = false;
};
