#include "Vq/Ui/Game/Compass/CompassHand.h"

#include "Engine/Frame/Frame.h"
#include "Engine/Frame/Input/FrameCursor.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Vq/Ui/Game/Compass/Assets.h"
#include "Vq/Ui/Game/Panels/Assets.h"

namespace {

constexpr uint32_t NONE = COMPASS_AI_COMMAND_NONE;
constexpr uint32_t TIMER_KEY = 0;

}  // namespace

void CCompassHand::Take(uint32_t command) {
    if (command == m_command) command = NONE;
    const uint32_t before = std::exchange(m_command, command);
    // Each flag is dragged by a drag of its own.
    m_beginsDrag = command != NONE;
    if (before != NONE) m_drag.Cancel();
    m_onChange();
}

void CCompassHand::Press(uint32_t button) {
    FrameKillTimer(m_compass, TIMER_KEY);
    m_pendingKey = NONE;
    if (button != COMPASS_BUTTON_CLEAR) return Take(CompassFlagIsAvailable(button) ? button : NONE);
    CompassFlagClearAll();
    Take(NONE);
}

void CCompassHand::PressKey(uint32_t command) {
    constexpr float WAIT_SECONDS = 0.2f;
    if (command != NONE && !CompassFlagIsAvailable(command)) return;
    FrameKillTimer(m_compass, TIMER_KEY);
    if (command == NONE) {
        m_pendingKey = NONE;
        return Take(NONE);
    }
    if (m_pendingKey == command) {
        m_pendingKey = NONE;
        // Without a placed flag nothing changes, and the player keeps the flag that he holds.
        if (!CompassFlagGet(command)) return;
        CompassFlagPlace(command, {});
        return Take(NONE);
    }
    m_pendingKey = command;
    FrameSetTimer(m_compass, TIMER_KEY, WAIT_SECONDS);
}

void CCompassHand::Place(const AgentPoint& point) {
    CompassFlagPlace(m_command, point);
    Take(NONE);
}

// A hero who has left takes his flag along, and the next heroes move up.
void CCompassHand::FollowParty() {
    if (m_command != NONE && !CompassFlagIsAvailable(m_command)) Take(NONE);
    if (m_pendingKey == NONE || CompassFlagIsAvailable(m_pendingKey)) return;
    m_pendingKey = NONE;
    FrameKillTimer(m_compass, TIMER_KEY);
}

void CCompassHand::OnMessage(const FrameMsg& msg) {
    m_drag.OnMessage(msg, [&](const FrameMsgDrag& end) {
        // The player may have taken up another flag meanwhile.
        if (!end.result && !m_beginsDrag) Take(NONE);
    });
}

void CCompassHand::BeginDragIfDue() {
    if (!std::exchange(m_beginsDrag, false) || IsEmpty()) return;
    m_drag.Begin({.kind = MOUSE_OP_DRAG_COMPASS_FLAG,
                  .flags = FRAME_DRAG_UNTIL_PRESS,
                  .showAnswer = [frame = m_compass, command = m_command](int32_t answer) {
                      constexpr const PictureAsset* CURSORS[] = {
                          &PICTURE_CURSOR_FLAG_PARTY, &PICTURE_CURSOR_FLAG_HERO_1,
                          &PICTURE_CURSOR_FLAG_HERO_2, &PICTURE_CURSOR_FLAG_HERO_3};
                      FrameSetCursorArt(frame, *CURSORS[command < std::size(CURSORS) ? command : 1], {0, 0});
                      if (!answer) FrameAddCursorOverlay(frame, PICTURE_CURSOR_REFUSED);
                  }});
}
