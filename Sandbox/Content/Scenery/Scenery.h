// What surrounds a landscape: its moods with their skies, its water, the waves on its shores, and what is
// heard there. Any thread.
//
//     SceneryPlan scenery = SceneryPlanOf(landPlan);
//     scenery.sounds.Add({AMBIENCE_TUNE, square, 900, 2600});
//     SceneryAdd(map, scenery);
#pragma once

#include "Sandbox/Content/Land/LandPlan.h"
#include "Sandbox/Content/Map/MapDesc.h"

enum EMood { MOOD_AFTERNOON, MOOD_MISTY_WOOD, MOOD_GOLDEN_LAKE, MOOD_DUSK, MOODS };

// Every map has these tags. MapFadeEnvironment(SCENERY_TAG_NOW, SCENERY_TAG_DUSK) brings the evening; its
// places keep their own light until they are faded too.
enum ESceneryTag : uint16_t {
    SCENERY_TAG_NOW = 1,
    SCENERY_TAG_MOODS,  // plus an EMood: to fade to
    SCENERY_TAG_DAY = SCENERY_TAG_MOODS + uint16_t(MOOD_AFTERNOON),
    SCENERY_TAG_DUSK = SCENERY_TAG_MOODS + uint16_t(MOOD_DUSK),
    SCENERY_TAG_PLACES = 16,  // plus a place's number in the plan
};

// Where another mood holds than the map's: within an outline, or else in a circle. It fades in over so far
// from the edge.
struct SceneryPlace {
    EMood mood;
    float fade;
    TArray<Coord2f> outline = {};  // at most 255 corners
    Coord2f at = {};
    float radius = 0;
};

enum EAmbience { AMBIENCE_WIND, AMBIENCE_BIRDS, AMBIENCE_LAPPING, AMBIENCE_TUNE, AMBIENCES };

// At its full volume within the first radius, and gone at the second.
struct ScenerySound {
    EAmbience ambience;
    Coord2f at;
    float innerRadius, outerRadius;
};

struct SceneryPlan {
    EMood mood = MOOD_AFTERNOON;
    TArray<SceneryPlace> places = {};
    TArray<ScenerySound> sounds = {};  // the wind is everywhere
};

// Mist and birds in its woods, lapping along its waters, and a golden light on the widest of them.
SceneryPlan SceneryPlanOf(const LandPlan& land);

// Adds the chunks of environment, water, shore and sounds, and gives the map its sky for the cube maps. The
// map has its ground already: water lies wherever that is below height 0.
void SceneryAdd(MapDesc& map, const SceneryPlan& plan);
