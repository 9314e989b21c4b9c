// Which ways the walking keys point, with auto-run and double taps. Of two opposite keys the later counts.
#pragma once

#include <cstdint>
#include <optional>
#include <span>

class CWalkKeys {
public:
    static std::span<const uint32_t> GetCommands();

    enum class Press { IGNORED, TAKEN, TURN_AROUND };
    Press KeyDown(uint32_t key);
    // Returns whether it is one of these.
    bool KeyUp(uint32_t key);
    void StopAutoRun() { m_isAutoRunning = false; }
    void EnableDoubleTap(bool isOn);
    bool TakesDoubleTaps() const { return m_takesDoubleTaps; }

    // Each is −1, 0 or 1.
    int GetForward(bool isMouseRunning) const;
    int GetRight() const { return m_right; }
    int GetTurnLeft() const { return m_turnLeft; }

private:
    struct Axis;
    static const Axis* FindAxis(uint32_t key);
    bool IsSecondTap(std::optional<uint32_t>& firstTapMs) const;

    int m_forward = 0, m_right = 0, m_turnLeft = 0;
    bool m_isAutoRunning = false;
    bool m_takesDoubleTaps = false;
    std::optional<uint32_t> m_forwardTapMs, m_backwardTapMs;
};
