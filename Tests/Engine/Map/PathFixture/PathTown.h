// A small town made in code, with one of each thing that navigation knows: a river with a ford, a bridge and
// a jetty, a hill too steep to climb, houses, a terrace, trees, and a wall with a gate.
#pragma once

#include "Engine/Map/Sight/Sight.h"
#include "Engine/Map/Sight/SightBloat.h"
#include "Sandbox/Content/Path/PathShape.h"
#include "Tests/Engine/Map/PathFixture/PathField.h"

// Terrain and props, handed to the builders as a map's layers would. A prop's index is also its id.
struct PathScene {
    struct Prop {
        CPathShape shape;
        StBuildPlacement placement;
    };

    // Level, and of that many chunks a side.
    explicit PathScene(int32_t chunks);

    void SetHeights(const std::function<float(Coord2f)>& getAltitude);
    float GetAltitude(Coord2f point) const;  // of the nearest sample
    // Turned clockwise. Returns its index.
    uint32_t Place(CPathShape shape, const Coord3f& position, float radians = 0);

    PathBloatInputs GetInputs() const;
    Result<ByteArray> BloatPaths() const;
    Result<PathState> BuildPaths() const;
    ByteArray BloatSight() const;

    MapParams params;
    TArray<float> heights;
    TArray<Coord2f> startPoints;
    TArray<Prop> props;
    TArray<PathObstacle> obstacles;

    TArray<PathPoint> points;
    TArray<Coord2f> linkLines;
    TArray<uint16_t> planeProps = {0};
    uint16_t portalCount = 0;
};

enum EPathTownProp { TOWN_BRIDGE, TOWN_GATE, TOWN_TERRACE, TOWN_JETTY };
enum EPathTownPlane {
    PATH_TOWN_PLANE_BRIDGE = 1,
    PATH_TOWN_PLANE_GATE,
    PATH_TOWN_PLANE_STAIRS,
    PATH_TOWN_PLANE_TERRACE,
    PATH_TOWN_PLANE_JETTY
};

constexpr AgentPoint TOWN_SQUARE = {0, -300};
constexpr AgentPoint TOWN_BEFORE_GATE = {100, -1300};
constexpr AgentPoint TOWN_FAR_BANK = {-100, 1400};
constexpr AgentPoint TOWN_UNDER_BRIDGE = {0, 640};
constexpr AgentPoint TOWN_ON_BRIDGE = {0, 640, PATH_TOWN_PLANE_BRIDGE};
constexpr AgentPoint TOWN_ON_TERRACE = {1080, -380, PATH_TOWN_PLANE_TERRACE};
constexpr AgentPoint TOWN_ON_JETTY = {800, 850, PATH_TOWN_PLANE_JETTY};

PathScene PathMakeTown();
