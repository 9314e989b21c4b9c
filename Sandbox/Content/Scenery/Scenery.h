// The surroundings of a landscape: its moods with their skies, its water, the waves on its shores, and
// ambient sounds. Any thread may call.
//
//     SceneryPlan scenery = SceneryPlanOf(landPlan);
//     scenery.sounds.Add({AMBIENCE_TUNE, square, 900, 2600});
//     SceneryAdd(map, scenery);
#pragma once

#include "Sandbox/Content/Land/LandPlan.h"
#include "Sandbox/Content/Map/MapDesc.h"

enum EMood { MOOD_AFTERNOON, MOOD_MISTY_WOOD, MOOD_GOLDEN_LAKE, MOOD_DUSK, MOODS };

// Tags that every map has. MapFadeEnvironment(SCENERY_TAG_NOW, SCENERY_TAG_DUSK) starts the evening. The
// map's places keep their own mood until they are faded too.
enum ESceneryTag : uint16_t {
    SCENERY_TAG_NOW = 1,
    SCENERY_TAG_MOODS,  // plus an EMood: the target of a fade
    SCENERY_TAG_DAY = SCENERY_TAG_MOODS + uint16_t(MOOD_AFTERNOON),
    SCENERY_TAG_DUSK = SCENERY_TAG_MOODS + uint16_t(MOOD_DUSK),
    SCENERY_TAG_PLACES = 16,  // plus the index of a place in the plan
};

// An area with a different mood: inside an outline, or else a circle. `fade` is the distance from the edge at
// which it has faded in.
struct SceneryPlace {
    EMood mood;
    float fade;
    TArray<Coord2f> outline = {};  // at most 255 corners
    Coord2f at = {};
    float radius = 0;
};

// In a street and below a vault, the wind blows too, but everything echoes.
enum EAmbience {
    AMBIENCE_WIND,
    AMBIENCE_BIRDS,
    AMBIENCE_LAPPING,
    AMBIENCE_TUNE,
    AMBIENCE_STREET,
    AMBIENCE_VAULT,
    AMBIENCES,
};

// Full volume inside the inner radius, and silent beyond the outer one.
struct ScenerySound {
    EAmbience ambience;
    Coord2f at;
    float innerRadius, outerRadius;
};

struct SceneryPlan {
    EMood mood = MOOD_AFTERNOON;
    TArray<SceneryPlace> places = {};
    TArray<ScenerySound> sounds = {};  // the wind can be heard everywhere
};

// Mist and birds in the woods, lapping along the waters, and a golden light on the widest water.
SceneryPlan SceneryPlanOf(const LandPlan& land);

// Adds the chunks for environment, water, shore and sounds, and sets the map's sky for its cube maps. The map
// must already have its ground: water is wherever that is below height 0.
void SceneryAdd(MapDesc& map, const SceneryPlan& plan);
