#include "Sandbox/Content/Scenery/Scenery.h"

#include "Sandbox/Content/Catalog/Catalog.h"
#include "Sandbox/Content/Foley/Foley.h"
#include "Sandbox/Content/Land/Land.h"
#include "Sandbox/Content/Scenery/Moods.h"
#include "Sandbox/Content/Scenery/SceneryFiles.h"
#include "Sandbox/Content/Scenery/SceneryWriters.h"

namespace {

constexpr uint32_t MOOD_COMPONENTS = ENV_FLAG_CLOUDS | ENV_FLAG_GRADING | ENV_FLAG_FOG | ENV_FLAG_LIGHT |
                                     ENV_FLAG_SKY | ENV_FLAG_WATER | ENV_FLAG_WIND;
constexpr float LAKE_RADIUS_MIN = 900;
constexpr float MIST_FADE = 1000;
constexpr float HEARD_BEYOND = 1100;  // how far they are heard beyond the edge of a wood or a water

float Square(float value) { return value * value; }

// The outline of a band: up one side and down the other, with round ends.
TArray<Coord2f> GetOutline(LandCurve curve, float margin) {
    constexpr int endCorners = 6;
    TArray<Coord2f> outline;
    for (const float side : {1.0f, -1.0f}) {
        for (size_t i = 0; i < curve.Count(); ++i) {
            const Coord2f along = curve[std::min(i + 1, curve.Count() - 1)].at - curve[i ? i - 1 : 0].at;
            const float right =
                (curve.Count() > 1 ? std::atan2(along.y, along.x) : side * MATH_PI / 2) - MATH_PI / 2;
            for (int corner = 0; corner < (i + 1 == curve.Count() ? endCorners : 1); ++corner) {
                const float radians = right + corner * MATH_PI / endCorners;
                outline.Add(curve[i].at +
                            Coord2f{std::cos(radians), std::sin(radians)} * (curve[i].radius + margin));
            }
        }
        std::ranges::reverse(curve);
    }
    return outline;
}

// Sounds are so close together that they are heard along the whole curve.
void AddSounds(SceneryPlan& plan, EAmbience ambience, const LandCurve& curve) {
    const auto add = [&](Coord2f at, float radius) {
        plan.sounds.Add({ambience, at, radius, radius + HEARD_BEYOND});
    };
    for (size_t i = 0; i + 1 < curve.Count(); ++i) {
        const LandKnot &from = curve[i], &to = curve[i + 1];
        const int32_t steps =
            MathCeilToInt(MathLength(to.at - from.at) / (std::min(from.radius, to.radius) + HEARD_BEYOND));
        for (float step = 0; step < steps; ++step)
            add(from.at + (to.at - from.at) * (step / steps), PaintMix(from.radius, to.radius, step / steps));
    }
    add(curve.Top().at, curve.Top().radius);
}

MapDesc DescribeValley() {
    const LandPlan plan = LandPlanValley();
    MapDesc map = {SCENERY_FILE_VALLEY, LandMake(plan).ground};
    SceneryPlan scenery = SceneryPlanOf(plan);
    scenery.sounds.Add({AMBIENCE_TUNE, plan.plots[0].at, 700, 2000});
    SceneryAdd(map, scenery);
    map.cubeMaps = {map.OnGround({0, 0}, 200)};
    return map;
}

}  // namespace

SceneryPlan SceneryPlanOf(const LandPlan& land) {
    SceneryPlan plan;
    for (const LandCurve& wood : land.woods) {
        plan.places.Add({MOOD_MISTY_WOOD, MIST_FADE, GetOutline(wood, MIST_FADE / 2)});
        AddSounds(plan, AMBIENCE_BIRDS, wood);
    }
    LandKnot widest = {};
    for (const LandWater& water : land.waters) {
        for (const LandKnot& knot : water.curve)
            if (knot.radius > widest.radius) widest = knot;
        AddSounds(plan, AMBIENCE_LAPPING, water.curve);
    }
    if (widest.radius >= LAKE_RADIUS_MIN)
        plan.places.Add(
            {.mood = MOOD_GOLDEN_LAKE, .fade = 1400, .at = widest.at, .radius = widest.radius + 1600});
    return plan;
}

EnvData SceneryGetEnvironment(const SceneryPlan& plan) {
    EnvData data = {MoodGetRecord(plan.mood), {}, {{SCENERY_TAG_NOW, ENV_GLOBAL}}};
    for (const SceneryPlace& place : plan.places) {
        const float inner = place.outline.IsEmpty() ? std::max(place.radius - place.fade, 0.0f) : place.fade;
        const size_t id = data.located.Add({MoodGetRecord(place.mood), MOOD_COMPONENTS, true, place.at,
                                            Square(inner), Square(place.radius), place.outline});
        data.tags[SCENERY_TAG_PLACES + id] = id;
    }
    for (uint32_t mood = 0; mood < MOODS; ++mood)
        data.tags[SCENERY_TAG_MOODS + mood] =
            data.located.Add({MoodGetRecord(EMood(mood)), MOOD_COMPONENTS, false});
    return data;
}

MapSoundData SceneryGetSounds(const SceneryPlan& plan) {
    const auto getNames = [](EAmbience ambience) {
        const FileId script = SCENERY_FILE_AMBIENCES + uint32_t(ambience);
        return ambience == AMBIENCE_TUNE ? MapSoundNames{{}, script} : MapSoundNames{script, {}};
    };
    MapSoundData data = {{SCENERY_FILE_AMBIENCES + uint32_t(AMBIENCE_WIND), FOLEY_FILE_COMBAT_MUSIC}, {}};
    for (const auto& [ambience, at, inner, outer] : plan.sounds)
        data.emitters.Add({getNames(ambience), at, Square(inner), Square(outer), Square(outer)});
    return data;
}

void SceneryAdd(MapDesc& map, const SceneryPlan& plan) {
    map.chunks.Add(SceneryWriteEnvironment(SceneryGetEnvironment(plan)));
    map.chunks.Add(SceneryWriteWater());
    map.chunks.Add(SceneryWriteShore(SceneryTraceShores(map.ground)));
    map.chunks.Add(SceneryWriteSounds(SceneryGetSounds(plan)));
    map.sky = [mood = plan.mood](const Coord3f& direction) { return MoodPaintSky(mood, direction); };
}

void SceneryListFiles(CCatalog& catalog) {
    SceneryListSkies(catalog);
    SceneryListWaters(catalog);
    SceneryListSounds(catalog);
    catalog.Add(SCENERY_FILE_VALLEY, "Scenery/Valley",
                [&] { return *MapWrite(DescribeValley(), MapModelsOfCatalog(catalog)); });
}
