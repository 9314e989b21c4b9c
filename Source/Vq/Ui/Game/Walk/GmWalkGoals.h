// The goals that walking gives the character client. A straight walk is one goal far ahead, renewed when it
// comes near; a slight bend is first made on this side alone, and told only when it lasts.
#pragma once

#include <optional>

#include "Engine/Agent/World/AgentTypes.h"

// How the keys would have the character move.
struct WalkStride {
    int forward = 0, right = 0;
    float turn = 0;  // to the left, from −1 to 1

    bool IsMoving() const { return forward || right; }
    bool IsIdle() const { return !IsMoving() && turn == 0; }
};

class CWalkGoals {
public:
    static constexpr float REACH = 768;

    // A direction of any length; one of none does nothing.
    void Head(Coord2f position, Coord2f direction, const WalkStride& stride = {.forward = 1},
              float distance = REACH);
    // Nothing new where it is the last goal, unless that has been forgotten.
    void GoTo(const AgentPoint& point);
    void Forget() { m_goal.reset(); }
    void Stop();
    // Returns whether the rate is new.
    bool SetTurn(float rate);

    // In each frame of walking by keys.
    void Stride(Coord2f position, Coord2f heading, const WalkStride& stride, const WalkStride& before);

private:
    struct Goal {
        Coord2f point;
        std::optional<uint32_t> plane;  // none for a direction

        bool operator==(const Goal&) const = default;
    };
    // Returns whether the server has to hear of it.
    bool Correct(Coord2f position, Coord2f direction, const WalkStride& stride) const;

    std::optional<Goal> m_goal;
    float m_turn = 0;
    uint32_t m_sentMs = 0;
};
