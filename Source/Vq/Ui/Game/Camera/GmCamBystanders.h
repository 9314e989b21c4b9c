// Lets the player see through those who happen to stand between the camera and whom it shows.
#pragma once

#include <span>

#include "Base/Rtl/Array.h"
#include "Engine/Agent/World/AgentTypes.h"

class CCamBystanders {
public:
    struct Faded {
        AgentId agent;
        float opacity = 1;
    };

    // Each frame. None of the shown fades.
    void Update(const Coord3f& eye, std::span<const AgentId> shown, float seconds);
    void ShowAll();

    std::span<const Faded> GetFaded() const { return m_faded; }

private:
    TArray<Faded> m_faded;
    TArray<AgentId> m_hiding, m_near;  // only kept for their memory
};
