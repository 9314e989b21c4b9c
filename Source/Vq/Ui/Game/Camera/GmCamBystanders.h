// Fades out agents who stand between the camera and those whom it shows.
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

    // To be called in each frame. Agents in `shown` aren't faded.
    void Update(const Coord3f& eye, std::span<const AgentId> shown, float seconds);
    void ShowAll();

    std::span<const Faded> GetFaded() const { return m_faded; }

private:
    TArray<Faded> m_faded;
    TArray<AgentId> m_hiding, m_near;  // members only to reuse their memory
};
