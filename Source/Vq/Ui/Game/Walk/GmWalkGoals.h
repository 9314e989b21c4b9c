// The goals that walking gives to the character client. A straight walk is one goal far ahead, renewed when
// it comes near. A slight bend is first made only on this side, and the server is told if it lasts.
#pragma once

#include <optional>

#include "Engine/Agent/World/AgentTypes.h"

// The movement that the keys ask for.
struct WalkStride {
    int forward = 0, right = 0;
    float turn = 0;  // to the left, from −1 to 1

    bool IsMoving() const { return forward || right; }
    bool IsIdle() const { return !IsMoving() && turn == 0; }
};

class CWalkGoals {
public:
    static constexpr float REACH = 768;

    // The direction may have any length; with length 0 nothing happens.
    void Head(Coord2f position, Coord2f direction, const WalkStride& stride = {.forward = 1},
              float distance = REACH);
    // Does nothing if the point is the last goal already, unless Forget was called.
    void GoTo(const AgentPoint& point);
    void Forget() { m_goal.reset(); }
    void Stop();
    // Returns whether the rate has changed.
    bool SetTurn(float rate);

    // To be called in each frame of walking by keys.
    void Stride(Coord2f position, Coord2f heading, const WalkStride& stride, const WalkStride& before);

private:
    struct Goal {
        Coord2f point;
        std::optional<uint32_t> plane;  // none if the goal is only a direction

        bool operator==(const Goal&) const = default;
    };
    // Returns whether the server needs a new goal. A smaller bend is made only on this side.
    bool Correct(Coord2f position, Coord2f direction, const WalkStride& stride) const;

    std::optional<Goal> m_goal;
    float m_turn = 0;
    uint32_t m_sentMs = 0;
};
