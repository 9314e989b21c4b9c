// The directions of the walking keys, with auto-run and double taps. Of two opposite keys the later one
// counts.
#pragma once

#include <cstdint>
#include <optional>
#include <span>

class CWalkKeys {
public:
    static std::span<const uint32_t> GetCommands();

    enum class Press { IGNORED, TAKEN, TURN_AROUND };
    Press KeyDown(uint32_t key);
    // Returns whether it is one of the walking keys.
    bool KeyUp(uint32_t key);
    void StopAutoRun() { m_isAutoRunning = false; }
    // To be called after each frame. A key counts for at least one frame, even if it has been released
    // already.
    void EndFrame();
    void EnableDoubleTap(bool isOn);
    bool TakesDoubleTaps() const { return m_takesDoubleTaps; }

    // −1, 0 or 1.
    int GetForward(bool isMouseRunning) const;
    int GetRight() const { return m_right.way; }
    int GetTurnLeft() const { return m_turnLeft.way; }
    // Whether a turning key was pressed since the last frame.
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
