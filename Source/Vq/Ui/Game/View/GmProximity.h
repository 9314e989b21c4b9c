// Keeps a list of things near the player that he could talk to, pick up or use, so that a gamepad needn't
// aim. Broadcasts UI_MSG_PROXIMITY_JOIN and UI_MSG_PROXIMITY_LEAVE.
#pragma once

#include "Vq/Ui/Msg/UiMsgGame.h"

constexpr bool GmProximityIsInteractionKind(EWorldAction action) {
    return action == WORLD_ACTION_TALK || action == WORLD_ACTION_PICK_UP || action == WORLD_ACTION_USE;
}

class CGmProximity {
public:
    void Update(float seconds);
    // Removes everything from the list, the newest first.
    void Clear();

private:
    void Scan(const Coord3f& player);
    template <class Test>
    void RemoveIf(Test&& test);

    TArray<UiProximity> m_list;
    TArray<AgentId> m_found;  // a member only to reuse its memory
    float m_secondsSinceScan = 0;
};
