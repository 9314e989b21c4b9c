// How the world looks at a place: eight plain components. A map has a global environment, and located ones
// that override some of its components within a circle or a polygon. Colours are ARGB 8888. Any thread.
#pragma once

#include <map>

#include "Base/Rtl/Math.h"
#include "Engine/Map/Water/MapWater.h"

// A level sheet of clouds that drifts with the wind.
struct EnvClouds {
    float opacity = 1;
    float fadeBand = 0;     // it thins out over ground that rises this near to it: 0.5 is all its altitude
    float altitude = 1600;  // counted upward
    float scale = 4;        // how often its texture repeats across the sky
    float drift = 0.5f;
    FilePath texture = {};

    bool operator==(const EnvClouds&) const = default;
};

struct EnvGrading {
    float bloom = 0;
    float saturation = 1;
    float tintAmount = 0;
    uint32_t tintColor = 0xFFFFFFFF;

    bool operator==(const EnvGrading&) const = default;
};

struct EnvFog {
    uint32_t color = 0xFF608080;
    float nearDistance = 5000, farDistance = 15000;
    // Fog that lies low: it begins at the first height and is complete at the second.
    float topHeight = -1000, bottomHeight = -1000;

    bool operator==(const EnvFog&) const = default;
};

struct EnvLight {
    uint32_t ambientColor = 0xFFC8C8FF;
    float ambientIntensity = 0.7f;
    uint32_t sunColor = 0xFFFFFF80;
    float sunIntensity = 0.8f;
    float sunElevation = MATH_PI / 4;  // radians, in the west; only the global one counts

    // In which its light goes.
    Coord3f GetSunDirection() const { return {std::cos(sunElevation), 0, std::sin(sunElevation)}; }
    bool operator==(const EnvLight&) const = default;
};

// The sky's textures run once around the viewer, from the zenith down to the horizon.
struct EnvSky {
    float domeScale = 1;  // how far away the wisps are
    // The sky has the fog's colour from the horizon up to the offset, and clears over the distance. The
    // zenith is 1.
    float hazeOffset = 0, hazeDistance = 0;
    FilePath ramp = {}, panorama = {}, wisps = {};  // each over the one before
    float panoramaScroll = 0, wispsScroll = 0;
    float sunSize = 0;
    FilePath sunTexture = {};

    bool operator==(const EnvSky&) const = default;
};

// What the water mirrors besides the sky, unless the player wants otherwise.
enum EEnvWaterFlags : uint32_t {
    ENV_WATER_REFLECTS_AGENTS = 0x1,
    ENV_WATER_REFLECTS_PROPS = 0x2,
    ENV_WATER_REFLECTS_TERRAIN = 0x4,
    ENV_WATER_REFLECTS_ALL = 0x7,
};
constexpr uint32_t ENV_WATER_KINDS = 4;

struct EnvWater : MapWaterLook {
    uint32_t kind = 1;  // chooses the splash
    uint32_t flags = ENV_WATER_REFLECTS_ALL;
    float height = 0;  // counted upward
    FilePath patternTexture = {}, perturbTexture = {};

    bool operator==(const EnvWater&) const = default;
};

struct EnvWind {
    float direction = 0, elevation = 0;  // radians
    float gust = 0;                      // from steady to whirling, at 1
    float speed = 0;

    bool operator==(const EnvWind&) const = default;
};

// As it begins, it is that of a map without an environment.
struct EnvRecord {
    EnvClouds clouds = {};
    EnvGrading grading = {};
    EnvFog fog = {};
    EnvLight light = {};
    FilePath name = {};
    EnvSky sky = {};
    EnvWater water = {};
    EnvWind wind = {};

    bool operator==(const EnvRecord&) const = default;
};

enum EEnvFlags : uint32_t {
    ENV_FLAG_CLOUDS = 0x1,
    ENV_FLAG_GRADING = 0x2,
    ENV_FLAG_FOG = 0x4,
    ENV_FLAG_LIGHT = 0x8,
    ENV_FLAG_NAME = 0x20,
    ENV_FLAG_SKY = 0x40,
    ENV_FLAG_WATER = 0x80,
    ENV_FLAG_WIND = 0x100,
};

struct EnvLocated {
    EnvRecord record = {};
    uint32_t flags = 0;    // which components it overrides
    bool isActive = true;  // else it is only something to fade to
    // The outer circle holds all of it. Of a polygon the inner radius is how far from its edge it is
    // complete.
    Coord2f center = {};
    float innerRadiusSq = 0, outerRadiusSq = 0;
    TArray<Coord2f> polygon = {};
};

// An environment's id is its place among the located ones, or this.
constexpr int32_t ENV_GLOBAL = -1;

struct EnvData {
    EnvRecord global = {};
    TArray<EnvLocated> located = {};
    std::map<uint32_t, int32_t> tags = {};  // the ids, by what missions call them

    EnvRecord& Get(int32_t id) { return id == ENV_GLOBAL ? global : located[id].record; }
    const EnvRecord& Get(int32_t id) const { return id == ENV_GLOBAL ? global : located[id].record; }

    // Also those whose components aren't overridden: a fade may bring them to light.
    template <class Visitor>
    void VisitRecords(Visitor&& visit) const {
        visit(global);
        for (const EnvLocated& place : located) visit(place.record);
    }
};

// Reads a map's Environment chunk (EnvFormat.h); `files` is its dependency list.
Result<EnvData> EnvImport(std::span<const std::byte> data, std::span<const FilePath> files);
