#include "Engine/Map/Layers/MapLights.h"

#include "Engine/Map/Base/MsChunk.h"

namespace {

constexpr uint32_t LIGHTS_MAGIC = 0x4554494C;
constexpr uint8_t LIGHTS_VERSION = 2;
constexpr float INTENSITY_STEP = 0.234375f, INTENSITY_MIN = -30;

struct LightRecord {
    int32_t x, y, z;
    uint32_t nearDistance, farDistance;
    uint32_t color : 24;
    uint32_t intensity : 8;
};
static_assert(sizeof(LightRecord) == 24);

}  // namespace

Result<TArray<MapLight>> MapLightsRead(std::span<const std::byte> chunk) {
    ByteCursor cursor(chunk);
    TRY(MsReadSignature<uint8_t>(cursor, LIGHTS_MAGIC, LIGHTS_VERSION));
    const TArray<LightRecord> records = TRY(MsReadList<uint16_t, LightRecord>(cursor));
    TArray<MapLight> lights;
    for (const LightRecord& record : records)
        lights.Add({{float(record.x), float(record.y), float(record.z)},
                    record.color,
                    float(record.intensity) * INTENSITY_STEP + INTENSITY_MIN,
                    float(record.nearDistance),
                    float(record.farDistance)});
    return lights;
}

ByteArray MapLightsWrite(std::span<const MapLight> lights) {
    TArray<LightRecord> records;
    for (const auto& [at, color, intensity, nearDistance, farDistance] : lights) {
        const int32_t code = std::clamp(MathRoundToInt((intensity - INTENSITY_MIN) / INTENSITY_STEP), 0, 255);
        records.Add({MathRoundToInt(at.x), MathRoundToInt(at.y), MathRoundToInt(at.z),
                     MathRoundToUnsigned(nearDistance), MathRoundToUnsigned(farDistance), color,
                     uint32_t(code)});
    }
    ByteWriter writer;
    MsWriteSignature<uint8_t>(writer, LIGHTS_MAGIC, LIGHTS_VERSION);
    MsWriteList<uint16_t>(writer, records);
    return writer.Take();
}

TArray<HGrLight> MapLightsCreate(std::span<const MapLight> lights) {
    TArray<HGrLight> handles;
    for (const MapLight& light : lights) {
        handles.Add(GrLightCreate(GR_LIGHT_OMNI, light.color, light.intensity));
        GrLightSetPosition(handles.Top(), light.position);
        GrLightSetRange(handles.Top(), light.nearDistance, light.farDistance);
    }
    return handles;
}
