#include "Vq/Ui/Game/Walk/GmWalkKeys.h"

#include "Base/Rtl/Time.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Vq/Const/ConstKey.h"

namespace {

bool IsHeld(uint32_t command) { return std::ranges::any_of(FrameEnumKeyRemap(command), FrameIsKeyDown); }

}  // namespace

struct CWalkKeys::Axis {
    uint32_t plusKey, minusKey;
    Push CWalkKeys::*push;
};

std::span<const uint32_t> CWalkKeys::GetCommands() {
    static constexpr uint32_t COMMANDS[] = {
        CMD_KEY_MOVE_FORWARD, CMD_KEY_MOVE_BACKWARD, CMD_KEY_STRAFE_LEFT, CMD_KEY_STRAFE_RIGHT,
        CMD_KEY_TURN_LEFT,    CMD_KEY_TURN_RIGHT,    CMD_KEY_TURN_AROUND, CMD_KEY_AUTO_RUN,
    };
    return COMMANDS;
}

const CWalkKeys::Axis* CWalkKeys::FindAxis(uint32_t key) {
    static constexpr Axis AXES[] = {
        {CMD_KEY_MOVE_FORWARD, CMD_KEY_MOVE_BACKWARD, &CWalkKeys::m_forward},
        {CMD_KEY_STRAFE_RIGHT, CMD_KEY_STRAFE_LEFT, &CWalkKeys::m_right},
        {CMD_KEY_TURN_LEFT, CMD_KEY_TURN_RIGHT, &CWalkKeys::m_turnLeft},
    };
    for (const Axis& axis : AXES)
        if (key == axis.plusKey || key == axis.minusKey) return &axis;
    return nullptr;
}

bool CWalkKeys::IsSecondTap(std::optional<uint32_t>& firstTapMs) const {
    constexpr uint32_t DOUBLE_TAP_MS = 200;
    if (!m_takesDoubleTaps) return false;
    const bool isSecond = firstTapMs && TimeGetMs() - *firstTapMs < DOUBLE_TAP_MS;
    firstTapMs = isSecond ? std::nullopt : std::optional(TimeGetMs());
    return isSecond;
}

CWalkKeys::Press CWalkKeys::KeyDown(uint32_t key) {
    if (key == CMD_KEY_TURN_AROUND || (key == CMD_KEY_MOVE_BACKWARD && IsSecondTap(m_backwardTapMs))) {
        m_backwardTapMs.reset();
        return Press::TURN_AROUND;
    }
    if (key == CMD_KEY_AUTO_RUN || (key == CMD_KEY_MOVE_FORWARD && IsSecondTap(m_forwardTapMs))) {
        m_isAutoRunning = key != CMD_KEY_AUTO_RUN || !m_isAutoRunning;
        m_forward = {};
        return Press::TAKEN;
    }
    const Axis* axis = FindAxis(key);
    if (!axis) return Press::IGNORED;
    this->*axis->push = {key == axis->plusKey ? 1 : -1, true};
    if (axis->push == &CWalkKeys::m_forward) m_isAutoRunning = false;
    return Press::TAKEN;
}

bool CWalkKeys::KeyUp(uint32_t key) {
    const Axis* axis = FindAxis(key);
    if (!axis) return key == CMD_KEY_TURN_AROUND || key == CMD_KEY_AUTO_RUN;
    const int released = key == axis->plusKey ? 1 : -1;
    Push& push = this->*axis->push;
    if (IsHeld(released > 0 ? axis->minusKey : axis->plusKey))
        push = {-released};
    else if (push.way == released && push.isNew)
        push.isReleased = true;
    else if (push.way == released)
        push = {};
    return true;
}

void CWalkKeys::EndFrame() {
    for (Push* push : {&m_forward, &m_right, &m_turnLeft}) {
        if (push->isReleased) *push = {};
        push->isNew = false;
    }
}

void CWalkKeys::EnableDoubleTap(bool isOn) {
    m_takesDoubleTaps = isOn;
    if (!isOn) m_forwardTapMs = m_backwardTapMs = std::nullopt;
}

int CWalkKeys::GetForward(bool isMouseRunning) const {
    return (m_forward.way > 0 || m_isAutoRunning || isMouseRunning) - (m_forward.way < 0);
}
