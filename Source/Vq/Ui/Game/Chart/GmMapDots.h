// People on the maps: a dot for each, in the colour that he has to the player, and a ring round one of them.
// The dead are dim and lie below the living.
//
//     GmMapFindDots(m_found);
//     for (GmMapDot& dot : m_found) dot.point = Place(dot.point);
//     m_dots.Draw(m_found, 7, AvGetControlledAgent());
//     GrDeviceRenderModels(m_dots.GetModels());
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Vq/Ui/Game/Chart/GmMapQuads.h"

struct GmMapDot {
    AgentId agent;
    uint32_t color;   // ARGB
    bool hasCorners;  // townsfolk and companions
    Coord2f point;    // in the world, until the caller puts in where the model has it
};
// All that may be shown, in the order of drawing.
void GmMapFindDots(TArray<GmMapDot>& dots);

class CGmMapDots {
public:
    CGmMapDots();

    // With the ring round that agent, if he is among them.
    void Draw(std::span<const GmMapDot> dots, float halfSize, AgentId ringed);
    // The dots, and the ring.
    std::span<const HGrModel> GetModels() const { return m_models; }

private:
    CGmMapQuads m_dots;
    TArray<GmMapQuad> m_quads;
    std::array<HGrModel, 2> m_models;
};
