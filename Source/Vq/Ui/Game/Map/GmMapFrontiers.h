// The frontiers between the factions, on the one world where they hold places: a ribbon for each faction,
// visible only where the other faction is near. On the interactive thread.
#pragma once

#include "Engine/Gr/Scene/GrModel.h"
#include "Vq/Ui/Game/Map/GmMapFrontierTrace.h"

class CGmMapFrontiers {
public:
    explicit CGmMapFrontiers(uint32_t world);

    // Traces the frontiers anew if places have changed hands.
    void Update();
    std::span<const HGrModel> GetModels() const { return m_models; }

private:
    const uint32_t m_world;
    TArray<GmMapHolding> m_holdings;
    TArray<HGrModel> m_models;
};

struct GmMapRibbonVertex {
    Coord3f position;
    uint32_t color;
    Coord2f uv;
};
struct GmMapRibbon {
    TArray<GmMapRibbonVertex> vertices;
    TArray<uint16_t> indices;
};
GmMapRibbon GmMapBuildRibbon(std::span<const GmMapFrontierLine> lines, bool ofSecond);
