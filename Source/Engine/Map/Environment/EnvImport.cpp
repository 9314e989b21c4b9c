#include "Engine/Map/Base/MapParams.h"
#include "Engine/Map/Base/MsChunk.h"
#include "Engine/Map/Environment/EnvFormat.h"
#include "Engine/Map/Environment/EnvRecord.h"

namespace {

constexpr uint32_t COMPONENT_FLAGS[ENV_COMPONENTS] = {ENV_FLAG_CLOUDS, ENV_FLAG_GRADING, ENV_FLAG_FOG,
                                                      ENV_FLAG_LIGHT,  ENV_FLAG_NAME,    ENV_FLAG_SKY,
                                                      ENV_FLAG_WATER,  ENV_FLAG_WIND};
constexpr float WATER_NUMBER_MAX = 1e7f;

float Fraction(uint8_t stored) { return stored * ENV_STEP_FRACTION; }
uint32_t Color(EnvStoredColor stored) {
    return 0xFF000000 | stored.red << 16 | stored.green << 8 | stored.blue;
}
float Square(float value) { return value * value; }

void FitCircle(EnvLocated& place) {
    Coord2f sum = {};
    for (const Coord2f point : place.polygon) sum += point;
    const float count = place.polygon.Count();
    place.center = {sum.x / count, sum.y / count};
    place.outerRadiusSq = 0;
    for (const Coord2f point : place.polygon)
        place.outerRadiusSq = std::max(place.outerRadiusSq, MathLengthSq(point - place.center));
}

class CImporter {
public:
    CImporter(std::span<const std::byte> data, std::span<const FilePath> files)
        : m_cursor(data), m_files(files) {}

    Result<EnvData> Import() {
        TRY(MsReadSignature<uint16_t>(m_cursor, ENV_MAGIC, ENV_VERSION));
        TRY(ReadTables(TRY(MsRead<uint16_t>(m_cursor))));
        TRY(ReadGlobal());
        TRY(ReadLocated());
        TRY(ReadTags());
        if (MsChunkReadOptional(MAP_STAGE_STRIP, m_cursor, ENV_TAG_POLYGONS)) TRY(ReadPolygons());
        TRY(MsChunkRead(MAP_STAGE_STRIP, m_cursor, MS_TAG_END));
        return std::move(m_data);
    }

private:
    struct Table {
        size_t entrySize;
        std::span<const std::byte> bytes;
    };

    Result<void> ReadTables(uint16_t form) {
        const size_t skySize =
            form >= ENV_FORM_HAZE_OFFSET ? sizeof(EnvStoredSky) : offsetof(EnvStoredSky, hazeOffset);
        const size_t sizes[ENV_COMPONENTS] = {sizeof(EnvStoredClouds), sizeof(EnvStoredGrading),
                                              sizeof(EnvStoredFog),    sizeof(EnvStoredLight),
                                              sizeof(EnvStoredName),   skySize,
                                              sizeof(EnvStoredWater),  sizeof(EnvStoredWind)};
        for (uint8_t tag = 0; tag < ENV_COMPONENTS; ++tag) {
            TRY(MsChunkRead(MAP_STAGE_STRIP, m_cursor, tag));
            const uint16_t count = TRY(MsRead<uint16_t>(m_cursor));
            m_tables[tag] = {sizes[tag], TRY(MsReadBytes(m_cursor, count * sizes[tag]))};
        }
        return {};
    }

    Result<void> ReadGlobal() {
        TRY(MsChunkRead(MAP_STAGE_STRIP, m_cursor, ENV_TAG_GLOBAL));
        const auto stored = TRY(MsRead<EnvStoredGlobal>(m_cursor));
        m_data.global.light.sunElevation = stored.sunElevation * ENV_STEP_ANGLE;
        m_data.global = TRY(Decode(stored.choice));
        return {};
    }

    Result<void> ReadLocated() {
        TRY(MsChunkRead(MAP_STAGE_STRIP, m_cursor, ENV_TAG_LOCATED));
        const auto list = TRY(MsReadList<uint16_t, EnvStoredLocated>(m_cursor));
        for (const EnvStoredLocated& stored : list) {
            EnvLocated& place = m_data.located.Emplace();
            place.record = TRY(Decode(stored.choice));
            place.center = Coord2f(stored.x, stored.y);
            place.innerRadiusSq = Square(stored.innerRadius);
            place.outerRadiusSq = Square(stored.outerRadius);
            for (size_t i = 0; i < ENV_COMPONENTS; ++i)
                if (stored.choice.entries[i]) place.flags |= COMPONENT_FLAGS[i];
        }
        return {};
    }

    Result<void> ReadTags() {
        TRY(MsChunkRead(MAP_STAGE_STRIP, m_cursor, ENV_TAG_TAGS));
        const auto list = TRY(MsReadList<uint16_t, EnvStoredTag>(m_cursor));
        for (const EnvStoredTag& stored : list) {
            const int32_t id = stored.environment == ENV_STORED_NONE ? ENV_GLOBAL : stored.environment;
            if (id >= std::ssize(m_data.located)) return Fail("a tag names no environment");
            if (id != ENV_GLOBAL) m_data.located[id].isActive = !(stored.flags & ENV_STORED_INACTIVE);
            m_data.tags[stored.tag] = id;
        }
        return {};
    }

    Result<void> ReadPolygons() {
        for (uint16_t count = TRY(MsRead<uint16_t>(m_cursor)); count; --count) {
            const auto stored = TRY(MsRead<EnvStoredPolygon>(m_cursor));
            const TArray<Coord2f> points = TRY(MsReadArray<Coord2f>(m_cursor, stored.pointCount));
            if (stored.environment >= m_data.located.Count()) return Fail("a polygon names no environment");
            if (!std::ranges::all_of(points, [](Coord2f at) { return MapIsPlace({at.x, at.y, 0}); }))
                return Fail("a polygon's numbers can't be");
            m_data.located[stored.environment].polygon.Append(points);
        }
        for (EnvLocated& place : m_data.located)
            if (!place.polygon.IsEmpty()) FitCircle(place);
        return {};
    }

    Result<EnvRecord> Decode(const EnvStoredChoice& choice) {
        const EnvRecord record = {Decode(Choose<EnvStoredClouds>(choice, ENV_TAG_CLOUDS)),
                                  Decode(Choose<EnvStoredGrading>(choice, ENV_TAG_GRADING)),
                                  Decode(Choose<EnvStoredFog>(choice, ENV_TAG_FOG)),
                                  Decode(Choose<EnvStoredLight>(choice, ENV_TAG_LIGHT)),
                                  File(Choose<EnvStoredName>(choice, ENV_TAG_NAME).name),
                                  Decode(Choose<EnvStoredSky>(choice, ENV_TAG_SKY)),
                                  Decode(Choose<EnvStoredWater>(choice, ENV_TAG_WATER)),
                                  Decode(Choose<EnvStoredWind>(choice, ENV_TAG_WIND))};
        if (m_fault) return Fail("an environment has %s", m_fault);
        return record;
    }

    // From here on, what is wrong is noted and counts as 0.
    template <class Stored>
    Stored Choose(const EnvStoredChoice& choice, EEnvTag tag) {
        const auto& [size, bytes] = m_tables[tag];
        Stored stored{};
        if (const size_t at = choice.entries[tag] * size; at < bytes.size())
            std::memcpy(&stored, &bytes[at], std::min(size, sizeof(stored)));
        else
            m_fault = "a component that isn't there";
        return stored;
    }

    FilePath File(uint16_t index) {
        if (index == ENV_STORED_NONE) return {};
        if (index < m_files.size()) return m_files[index];
        m_fault = "a file that isn't there";
        return {};
    }

    float Number(float value) {
        if (std::abs(value) <= WATER_NUMBER_MAX) return value;
        m_fault = "a number that can't be";
        return 0;
    }

    EnvClouds Decode(const EnvStoredClouds& s) {
        return {Fraction(s.opacity), Fraction(s.fadeBand),
                float(s.altitude),   1 + s.scale * ENV_STEP_CLOUD_SCALE,
                Fraction(s.drift),   File(s.texture)};
    }

    EnvGrading Decode(const EnvStoredGrading& s) {
        return {Fraction(s.bloom), Fraction(s.saturation), Fraction(s.tintAmount), Color(s.tintColor)};
    }

    EnvFog Decode(const EnvStoredFog& s) {
        return {Color(s.color), float(s.nearDistance), float(s.farDistance), float(s.topHeight),
                float(s.bottomHeight)};
    }

    EnvLight Decode(const EnvStoredLight& s) {
        return {Color(s.ambientColor), Fraction(s.ambientIntensity), Color(s.sunColor),
                Fraction(s.sunIntensity), m_data.global.light.sunElevation};
    }

    EnvSky Decode(const EnvStoredSky& s) {
        return {Fraction(s.domeScale),
                Fraction(s.hazeOffset),
                Fraction(s.hazeDistance),
                File(s.ramp),
                File(s.panorama),
                File(s.wisps),
                s.panoramaScroll * ENV_STEP_SCROLL - 1,
                s.wispsScroll * ENV_STEP_SCROLL - 1,
                Fraction(s.sunSize),
                File(s.sunTexture)};
    }

    EnvWater Decode(const EnvStoredWater& s) {
        if (s.kind >= ENV_WATER_KINDS) m_fault = "an unknown kind of water";
        const MapWaterLook look = {Number(s.waveAmplitude), Number(s.rippleScale),  Number(s.distortion),
                                   Number(s.rippleSpeed),   Number(s.patternScale), Number(s.patternSpeed),
                                   Number(s.fresnel),       Number(s.specular),     Number(s.specularSize),
                                   s.absorptionColor,       s.patternColor};
        return {look,
                s.kind,
                s.flags & ENV_WATER_REFLECTS_ALL,
                Number(s.height),
                File(s.patternTexture),
                File(s.perturbTexture)};
    }

    EnvWind Decode(const EnvStoredWind& s) {
        // Past a quarter turn it counts as negative.
        const int32_t elevation = s.elevation > 64 ? s.elevation - 256 : s.elevation;
        return {s.direction * ENV_STEP_ANGLE, elevation * ENV_STEP_ANGLE, Fraction(s.gust),
                s.speed * ENV_STEP_WIND_SPEED};
    }

    ByteCursor m_cursor;
    const std::span<const FilePath> m_files;
    std::array<Table, ENV_COMPONENTS> m_tables{};
    const char* m_fault = nullptr;
    EnvData m_data;
};

}  // namespace

Result<EnvData> EnvImport(std::span<const std::byte> data, std::span<const FilePath> files) {
    return CImporter(data, files).Import();
}
