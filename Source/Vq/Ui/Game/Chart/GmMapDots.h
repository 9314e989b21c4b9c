// People on the maps: a dot for each, coloured by his relation to the player, and a ring round one of them.
// The dead are dim, and lie below the living.
//
//     for (GmMapDot& dot : m_dots.Find()) dot.point = Place(dot.point);
//     m_dots.Draw(7, AvGetControlledAgent());
//     GrDeviceRenderModels(m_dots.GetModels());
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Vq/Ui/Game/Chart/GmMapQuads.h"

struct GmMapDot {
    AgentId agent;
    uint32_t color;   // ARGB
    bool hasCorners;  // for townsfolk and companions
    Coord2f point;    // in the world, until the caller replaces it by the model's point
};
class CGmMapDots {
public:
    CGmMapDots();

    // Everybody who may be shown, in the order of drawing. The caller converts each point to the model's, or
    // removes the dot.
    TArray<GmMapDot>& Find();
    // Draws the dots that Find returned, with the ring round `ringed` if he is among them.
    void Draw(float halfSize, AgentId ringed);
    // The model of the dots, and that of the ring.
    std::span<const HGrModel> GetModels() const { return m_models; }

private:
    CGmMapQuads m_dots;
    TArray<GmMapDot> m_found;
    TArray<AgentId> m_agents;  // of one group, used by Find
    TArray<GmMapQuad> m_quads;
    std::array<HGrModel, 2> m_models;
};
