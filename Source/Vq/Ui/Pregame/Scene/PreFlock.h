// The birds of a scene. They fly at the link points of another copy of their model, which is never drawn.
#pragma once

#include "Engine/Model/Model.h"

class CPreFlock {
public:
    // The flags are EModelCreateFlags.
    CPreFlock(FileId file, uint32_t carrierFlags, uint32_t birdFlags);

    // Birds for which the file has no point aren't drawn.
    void Animate(float seconds, TArray<HGrModel>& drawList);

private:
    HModel m_carrier;
    TArray<HModel> m_birds;
    TArray<Coord3f> m_positions, m_directions;  // keep their storage from frame to frame
};

// The horizontal direction as a unit vector; +y if the direction is vertical.
Coord3f PreLevel(const Coord3f& direction);
