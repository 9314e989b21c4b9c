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
    // After each frame's step. A key counts for one frame at least, also when it has gone up again before.
    void EndFrame();
    void EnableDoubleTap(bool isOn);
    bool TakesDoubleTaps() const { return m_takesDoubleTaps; }

    // Each is −1, 0 or 1.
    int GetForward(bool isMouseRunning) const;
    int GetRight() const { return m_right.way; }
    int GetTurnLeft() const { return m_turnLeft.way; }
    // It was pressed since the last frame.
    bool IsTurnNew() const { return m_turnLeft.isNew; }

private:
    struct Axis;
    struct Push {
        int way = 0;
        bool isNew = false, isReleased = false;
    };
    static const Axis* FindAxis(uint32_t key);
    bool IsSecondTap(std::optional<uint32_t>& firstTapMs) const;

    Push m_forward, m_right, m_turnLeft;
    bool m_isAutoRunning = false;
    bool m_takesDoubleTaps = false;
    std::optional<uint32_t> m_forwardTapMs, m_backwardTapMs;
};
