// The birds of a scene. A copy of their model that is never drawn carries the points at which they fly.
#pragma once

#include "Engine/Model/Model.h"

class CPreFlock {
public:
    // The flags are EModelCreateFlags.
    CPreFlock(FileId file, uint32_t flags);

    // A bird for which the file has no point stays away.
    void Animate(float seconds, TArray<HGrModel>& drawList);

private:
    HModel m_carrier;
    TArray<HModel> m_birds;
    TArray<Coord3f> m_positions, m_directions;  // keep their storage from frame to frame
};

// The direction without its slope, as a unit vector. Straight up or down gives +y.
Coord3f PreLevel(const Coord3f& direction);
