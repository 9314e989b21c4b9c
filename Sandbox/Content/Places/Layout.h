// Lays out a place, so that land, props, shadows and ground cover all follow one plan. First add the plan and
// the props that need level ground, then call MakeLand, and then add props that need free space.
//
//     CLayout town(PLACES[PLACE_TOWN], plan);
//     town.BuildRow({0, 200}, {900, 200}, {PROP_HOUSE, PROP_HOUSE + 3});
//     town.MakeLand();
//     town.PlantWoods(TREES, 300);
//     return town.Finish();
#pragma once

#include <map>

#include "Base/Rtl/Random.h"
#include "Sandbox/Content/Land/Land.h"
#include "Sandbox/Content/Places/Places.h"
#include "Sandbox/Content/Props/Props.h"
#include "Sandbox/Content/Scenery/Scenery.h"

inline Coord2f LayoutGetWay(float radians) { return {std::cos(radians), std::sin(radians)}; }
inline float LayoutGetRadians(Coord2f way) { return std::atan2(way.y, way.x); }

class CLayout {
public:
    CLayout(const PlaceInfo& place, LandPlan plan);

    // Puts the prop on the ground, unless its altitude is changed. The result is valid until the next prop is
    // added.
    MapPropDesc& Put(FileId model, Coord2f at, float facingRadians, float scale = 1);
    void PutLantern(Coord2f at);
    void PutBanner(Coord2f at, float facingRadians, FileId cloth);
    // The Build functions level the ground, so call them before MakeLand.
    MapPropDesc& Build(FileId model, Coord2f at, float facingRadians, std::optional<ELandTile> tile = {});
    // A row with the fronts on the line, facing to its left.
    void BuildRow(Coord2f from, Coord2f to, std::initializer_list<FileId> models);
    // Beds of tilled earth, with `count` crops along x and y.
    void BuildBeds(Coord2f at, Coord2i count);
    // From west to east, with both ends at `height`.
    void BuildBridge(Coord2f at, float height);

    // A line of wall or fence pieces, scaled to fit, and facing to its left.
    void PutLine(FileId model, float pieceLength, Coord2f from, Coord2f to);
    void PutFence(std::initializer_list<Coord2f> corners);

    void MakeLand();
    const Land& GetLand() const { return m_land; }

    // Whether the disc is clear of roads, water, cliffs, spots and other props.
    bool HasRoom(Coord2f at, float radius) const;
    // Adds one of the models with a random rotation and size, if there is room.
    void Plant(std::span<const FileId> models, Coord2f at, float room);
    void PlantClump(std::span<const FileId> models, Coord2f at, float radius, uint32_t tries, float room);
    // Broadleaved trees in the plan's woods, firs above `firHeight`, and birches and bushes along the edges.
    void PlantWoods(float spacing, float firHeight);
    // Takes away the woods' trees that stand in the disc.
    void Fell(Coord2f at, float radius);
    // Calls `put` along both sides of a road, at the distance `verge` from its edge.
    void LineRoad(size_t road, float spacing, float verge,
                  const std::function<void(Coord2f at, float alongRadians)>& put);

    // Keeps trees of the ground cover out of the disc.
    void KeepClear(Coord2f at, float radius) { m_taken.Add({at, radius}); }
    MapDesc Finish(const SceneryPlan& scenery);

    LandPlan plan;

private:
    const PropOutline& GetOutline(FileId model);
    float Vary(float by) { return by * (2 * m_random.GetFloat() - 1); }
    TArray<TerrainCaster> GetCasters();

    const PlaceInfo& m_place;
    Land m_land;
    TArray<MapPropDesc> m_props;
    TArray<LandKnot> m_taken;
    std::map<FileId, PropOutline> m_outlines;
    CRandom m_random{1};
};

constexpr FileId LAYOUT_OAKS[] = {PROP_OAK, PROP_OAK + 1, PROP_OAK + 2};
constexpr FileId LAYOUT_BIRCHES[] = {PROP_BIRCH, PROP_BIRCH, PROP_BIRCH + 1};
constexpr FileId LAYOUT_FIRS[] = {PROP_FIR, PROP_FIR + 1};
constexpr FileId LAYOUT_BUSHES[] = {PROP_BUSH, PROP_BUSH, PROP_BUSH + 1};
constexpr FileId LAYOUT_ROCKS[] = {PROP_ROCK, PROP_ROCK, PROP_ROCK + 1, PROP_ROCK + 2, PROP_ROCK + 3};

MapDesc TownDescribe();
MapDesc CountryDescribe();
MapDesc ArenaDescribe();
MapDesc CampDescribe();
MapDesc HarbourDescribe();
