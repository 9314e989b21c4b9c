#include "Sandbox/Content/Scenery/SceneryWriters.h"

#include "Engine/Map/Base/MsChunk.h"
#include "Engine/Map/Environment/EnvFormat.h"
#include "Sandbox/Content/Scenery/SceneryFiles.h"

namespace {

static_assert(ENV_STORED_NONE == MAP_SOUND_NONE);

// Returns the file's index in the list, and adds the file if necessary.
uint16_t Name(TArray<FilePath>& files, const FilePath& file) {
    if (file.IsEmpty()) return ENV_STORED_NONE;
    const auto found = std::ranges::find(files, file);
    return found == files.end() ? files.Add(file) : found - files.begin();
}

uint8_t Byte(float value, float step = ENV_STEP_FRACTION) {
    return std::clamp(MathRoundToInt(value / step), 0, 255);
}
uint8_t Angle(float radians) { return MathRoundToInt(radians / ENV_STEP_ANGLE); }
uint16_t Scroll(float speed) { return std::clamp(MathRoundToInt((speed + 1) / ENV_STEP_SCROLL), 0, 0xFFFF); }
uint32_t Root(float square) { return MathRoundToUnsigned(std::sqrt(square)); }
EnvStoredColor Color(uint32_t color) { return {uint8_t(color), uint8_t(color >> 8), uint8_t(color >> 16)}; }

// The tables of an environment's components.
class CTables {
public:
    explicit CTables(TArray<FilePath>& files) : m_files(files) {}

    // Adds new entries for the components in `flags`.
    EnvStoredChoice Add(const EnvRecord& record, uint32_t flags) {
        const auto& [clouds, grading, fog, light, name, sky, water, wind] = record;
        EnvStoredChoice choice = {};
        const auto add = [&](EEnvTag tag, EEnvFlags flag, const auto& component) {
            if (!(flags & flag)) return;
            choice.entries[tag] = m_tables[tag].count++;
            m_tables[tag].entries.Write(Encode(component));
        };
        add(ENV_TAG_CLOUDS, ENV_FLAG_CLOUDS, clouds);
        add(ENV_TAG_GRADING, ENV_FLAG_GRADING, grading);
        add(ENV_TAG_FOG, ENV_FLAG_FOG, fog);
        add(ENV_TAG_LIGHT, ENV_FLAG_LIGHT, light);
        add(ENV_TAG_NAME, ENV_FLAG_NAME, name);
        add(ENV_TAG_SKY, ENV_FLAG_SKY, sky);
        add(ENV_TAG_WATER, ENV_FLAG_WATER, water);
        add(ENV_TAG_WIND, ENV_FLAG_WIND, wind);
        return choice;
    }

    void Write(ByteWriter& writer) const {
        for (uint8_t tag = 0; tag < ENV_COMPONENTS; ++tag) {
            MsChunkWrite(MAP_STAGE_STRIP, writer, tag);
            writer.Write(m_tables[tag].count);
            writer.WriteBytes(m_tables[tag].entries.Bytes());
        }
    }

private:
    uint16_t Encode(const FilePath& file) { return Name(m_files, file); }

    EnvStoredClouds Encode(const EnvClouds& c) {
        return {Byte(c.opacity),      Byte(c.fadeBand),
                uint32_t(c.altitude), Byte(c.scale - 1, ENV_STEP_CLOUD_SCALE),
                Byte(c.drift),        Encode(c.texture)};
    }

    EnvStoredGrading Encode(const EnvGrading& g) {
        return {Byte(g.bloom), Byte(g.saturation), Byte(g.tintAmount), Color(g.tintColor)};
    }

    EnvStoredFog Encode(const EnvFog& f) {
        return {Color(f.color), uint32_t(f.nearDistance), uint32_t(f.farDistance), int32_t(f.topHeight),
                int32_t(f.bottomHeight)};
    }

    EnvStoredLight Encode(const EnvLight& l) {
        return {Color(l.ambientColor), Byte(l.ambientIntensity), Color(l.sunColor), Byte(l.sunIntensity)};
    }

    EnvStoredSky Encode(const EnvSky& s) {
        return {Byte(s.domeScale),    Encode(s.ramp),       Encode(s.panorama),       Encode(s.wisps),
                Encode(s.sunTexture), Byte(s.hazeDistance), Scroll(s.panoramaScroll), Scroll(s.wispsScroll),
                Byte(s.sunSize),      Byte(s.hazeOffset)};
    }

    EnvStoredWater Encode(const EnvWater& w) {
        return {uint8_t(w.kind),
                uint8_t(w.flags),
                {},
                w.height,
                w.waveAmplitude,
                w.rippleScale,
                w.distortion,
                w.rippleSpeed,
                w.patternScale,
                w.patternSpeed,
                w.fresnel,
                w.specular,
                w.specularSize,
                w.absorptionColor,
                w.patternColor,
                Encode(w.patternTexture),
                Encode(w.perturbTexture)};
    }

    EnvStoredWind Encode(const EnvWind& w) {
        return {Angle(w.direction), Angle(w.elevation), Byte(w.gust), Byte(w.speed, ENV_STEP_WIND_SPEED)};
    }

    TArray<FilePath>& m_files;
    struct {
        uint16_t count = 0;
        ByteWriter entries;
    } m_tables[ENV_COMPONENTS];
};

void WriteTags(ByteWriter& writer, const EnvData& data) {
    TArray<EnvStoredTag> tags;
    for (const auto& [tag, id] : data.tags) {
        const bool isActive = id == ENV_GLOBAL || data.located[id].isActive;
        tags.Add({uint16_t(tag), id == ENV_GLOBAL ? ENV_STORED_NONE : uint16_t(id),
                  isActive ? uint8_t(0) : ENV_STORED_INACTIVE});
    }
    MsChunkWrite(MAP_STAGE_STRIP, writer, ENV_TAG_TAGS, [&] { MsWriteList<uint16_t>(writer, tags); });
}

void WritePolygons(ByteWriter& writer, const EnvData& data) {
    MsChunkWrite(MAP_STAGE_STRIP, writer, ENV_TAG_POLYGONS);
    writer.Write<uint16_t>(data.located.Count());
    for (uint16_t id = 0; id < data.located.Count(); ++id) {
        const std::span<const Coord2f> polygon = data.located[id].polygon;
        ASSERT(polygon.size() <= UINT8_MAX);
        writer.Write(EnvStoredPolygon{uint8_t(polygon.size()), id});
        writer.WriteBytes(std::as_bytes(polygon));
    }
}

}  // namespace

MapChunkDesc SceneryWriteEnvironment(const EnvData& data) {
    TArray<FilePath> files;
    CTables tables(files);
    const EnvStoredGlobal global = {tables.Add(data.global, ~0u), Angle(data.global.light.sunElevation)};
    TArray<EnvStoredLocated> located;
    for (const EnvLocated& place : data.located)
        located.Add({tables.Add(place.record, place.flags), MathRoundToInt(place.center.x),
                     MathRoundToInt(place.center.y), Root(place.innerRadiusSq), Root(place.outerRadiusSq)});

    ByteWriter writer;
    MsWriteSignature<uint16_t>(writer, ENV_MAGIC, ENV_VERSION);
    writer.Write(ENV_FORM_HAZE_OFFSET);
    tables.Write(writer);
    MsChunkWrite(MAP_STAGE_STRIP, writer, ENV_TAG_GLOBAL, [&] { writer.Write(global); });
    MsChunkWrite(MAP_STAGE_STRIP, writer, ENV_TAG_LOCATED, [&] { MsWriteList<uint16_t>(writer, located); });
    WriteTags(writer, data);
    WritePolygons(writer, data);
    MsChunkWrite(MAP_STAGE_STRIP, writer, MS_TAG_END);
    return {MAP_CHUNK_ENVIRONMENT, writer.Take(), std::move(files)};
}

MapChunkDesc SceneryWriteWater() {
    ByteWriter writer;
    writer.Write(WATER_CHUNK_VERSION);
    writer.Write(WATER_QUALITY_HIGH);
    MapChunkDesc chunk = {MAP_CHUNK_WATER, writer.Take()};
    for (uint32_t i = 0; i < WATER_NOISE_LAYERS; ++i) chunk.files.Add(SCENERY_FILE_WATER_NOISE + i);
    return chunk;
}

MapChunkDesc SceneryWriteShore(std::span<const ShoreChain> chains) {
    ByteWriter writer;
    MsWriteSignature<uint32_t>(writer, SHORE_MAGIC, SHORE_VERSION);
    writer.Write<uint32_t>(chains.size());
    for (const ShoreChain& chain : chains) {
        writer.Write<ShoreChainHeader>(chain);
        MsWriteList<uint32_t>(writer, chain.points);
        writer.Write(chain.texture);
    }
    MsChunkWrite(MAP_STAGE_BLOAT, writer, MS_TAG_END);
    return {MAP_CHUNK_SHORE, writer.Take(), {SCENERY_FILE_FOAM}};
}

MapChunkDesc SceneryWriteSounds(const MapSoundData& data) {
    TArray<FilePath> files;
    const auto encode = [&](const MapSoundNames& names) {
        return MapSoundStoredNames{Name(files, names.ambience), Name(files, names.music)};
    };
    TArray<MapSoundStoredEmitter> emitters;
    for (const auto& [names, at, innerSq, middleSq, outerSq] : data.emitters)
        emitters.Add({encode(names),
                      {MathRoundToInt(at.x), MathRoundToInt(at.y)},
                      Root(innerSq),
                      Root(outerSq),
                      Root(middleSq)});

    ByteWriter writer;
    MsWriteSignature<uint32_t>(writer, MAP_SOUND_MAGIC, MAP_SOUND_VERSION);
    MsChunkWrite(MAP_STAGE_BLOAT, writer, MAP_SOUND_TAG_EVERYWHERE,
                 [&] { writer.Write(encode(data.everywhere)); });
    MsChunkWrite(MAP_STAGE_BLOAT, writer, MAP_SOUND_TAG_EMITTERS,
                 [&] { MsWriteList<uint16_t>(writer, emitters); });
    MsChunkWrite(MAP_STAGE_BLOAT, writer, MS_TAG_END);
    return {MAP_CHUNK_SOUND, writer.Take(), std::move(files)};
}
