// Figures of players' characters that the server sets up like statues. They aren't agents.
#pragma once

#include "Vq/AgentView/Link/AvEvents.h"
#include "Vq/Composite/CpsApi.h"

class CAvMannequins {
public:
    // Slots are below AV_MANNEQUINS. A new place affects only figures that are set afterwards.
    void On(const Av::MannequinPlace& place);
    void On(const Av::MannequinSet& figure);
    void On(const Av::MannequinClear& clear);

    void Render(const Coord3f& eye, TArray<HGrModel>& models) const;

private:
    struct Slot {
        Coord3f position{};
        Coord2f facing = {1, 0};
        HCompositePlayer composite;
        HModel model;
        Coord3f modelPosition{};
    };

    Slot m_slots[AV_MANNEQUINS];
};
