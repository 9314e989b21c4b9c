// The player's marks on the ground: rings under targets, the cursor where he has clicked to walk, and the
// flags for his heroes.
#pragma once

#include "Vq/AgentView/Av.h"
#include "Vq/AgentView/Core/AvAgent.h"
#include "Vq/AgentView/Fx/AvGhost.h"

class CAvMarks {
public:
    CAvMarks();

    HMapOverlay CreateMarker(AvMarkerStyle style, float radius) const;
    // Both replace the former mark. Without a point they remove it.
    void SetCursor(std::optional<AgentPoint> point);
    // One that comes while the views are hidden has no mark until it is set again.
    void SetFlag(uint32_t flag, std::optional<AgentPoint> point, bool isShown);

private:
    HGrTexture m_ring, m_dashedRing;
    HMapOverlay m_examples[2];  // never shown; they keep the rings' materials loaded
    GhostId m_cursor;
    struct Flag {
        GhostId ghost;
        std::optional<AgentPoint> point;
    };
    Flag m_flags[AV_FLAGS];
};
