// People on the maps: a dot for each, in the colour that he has to the player, and a ring round one of them.
// The dead are dim and lie below the living.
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
    bool hasCorners;  // townsfolk and companions
    Coord2f point;    // in the world, until the caller puts in where the model has it
};
class CGmMapDots {
public:
    CGmMapDots();

    // Everybody who may be shown, in the order of drawing. The caller puts him where the model has him, or
    // takes him out.
    TArray<GmMapDot>& Find();
    // With the ring round that agent, if he is among them.
    void Draw(float halfSize, AgentId ringed);
    // The dots, and the ring.
    std::span<const HGrModel> GetModels() const { return m_models; }

private:
    CGmMapQuads m_dots;
    TArray<GmMapDot> m_found;
    TArray<AgentId> m_agents;  // of one group, while they are being found
    TArray<GmMapQuad> m_quads;
    std::array<HGrModel, 2> m_models;
};
