#include <map>

#include "Engine/Map/Props/Data/PrFormat.h"
#include "Engine/Map/Vis/MapVisData.h"
#include "Engine/Model/Format/ModelInfo.h"
#include "Sandbox/Content/Map/MapSteps.h"

namespace {

// The client computes a matrix from three angles (PrPoseExpand), and uses its rows as forward and up, with x
// and z negated (ModelPlacementMatrix). This is the inverse of both.
std::array<uint8_t, 3> GetAngles(const MapPropDesc& prop) {
    const Coord3f z = -MathNormalize(prop.up);
    const Coord3f x =
        MathNormalize(MathCross({-std::sin(prop.turnRadians), std::cos(prop.turnRadians), 0}, z));
    const Coord3f y = MathCross(z, x);
    const Coord3f forward = {-x.y, y.y, -z.y}, up = {-x.z, y.z, -z.z};

    const float a = std::asin(-up.y), b = std::atan2(-up.x, -up.z);
    const float c = std::atan2(forward.x * std::cos(b) - forward.z * std::sin(b), forward.y / std::cos(a));
    const auto encode = [](float radians) {
        return uint8_t(MathRoundToInt(radians / PrStrippedPose::ANGLE_STEP));
    };
    return {encode(a), encode(b), encode(c)};
}

PrStrippedPose GetPose(const MapPropDesc& prop) {
    const int32_t scale =
        MathRoundToInt((prop.scale - PrStrippedPose::SCALE_MIN) / PrStrippedPose::SCALE_STEP);
    ASSERT(prop.scale > 0 && prop.scale <= 2);
    return {prop.position, GetAngles(prop), uint8_t(std::clamp(scale, 0, 255))};
}

TArray<PrOutlineOffset> GetOutline(const MapPropDesc& prop) {
    TArray<PrOutlineOffset> offsets;
    for (const Coord2f point : prop.outline)
        offsets.Add({int16_t(MathRoundToInt(point.x - prop.position.x)),
                     int16_t(MathRoundToInt(point.y - prop.position.y))});
    if (!offsets.IsEmpty()) offsets.Add(offsets[0]);
    return offsets;
}

uint16_t FindOrAdd(TArray<FilePath>& files, const FilePath& file) {
    const auto found = std::ranges::find(files, file);
    return uint16_t(found != files.end() ? found - files.begin() : files.Add(file));
}

Result<ModelCylinder> GetCylinder(const PrModelSource& models, FileId model) {
    const ByteArray info = TRY(models(model));
    for (const ModelCylinderRecord& record : ModelReadInfo(info).cylinders)
        if (record.index == 0) return record.cylinder;
    return ModelCylinder();
}

}  // namespace

MapChunkDesc MapWriteProps(std::span<const MapPropDesc> props) {
    ASSERT(props.size() <= UINT16_MAX);
    TArray<FilePath> files;
    TArray<PrIdRecord> ids;
    TArray<PrTextureRecord> textures;
    ByteWriter writer;
    MsWriteSignature<uint8_t>(writer, PR_CHUNK_MAGIC, PR_CHUNK_VERSION);
    MsChunkWrite(MAP_STAGE_STRIP, writer, PR_TAG_PROPS);
    writer.Write(uint16_t(props.size()));
    for (uint16_t index = 0; index < props.size(); ++index) {
        const MapPropDesc& prop = props[index];
        writer.Write(FindOrAdd(files, prop.model));
        writer.Write(GetPose(prop));
        writer.Write(prop.flags);
        MsWriteList<uint8_t>(writer, GetOutline(prop));
        if (prop.id) ids.Add({prop.id, index});
        if (prop.texture) textures.Add({index, FindOrAdd(files, prop.texture)});
    }
    MsChunkWrite(MAP_STAGE_STRIP, writer, PR_TAG_IDS, [&] { MsWriteList<uint16_t>(writer, ids); });
    if (!textures.IsEmpty()) PrWriteTextures(MAP_STAGE_STRIP, writer, textures);
    MsChunkWrite(MAP_STAGE_STRIP, writer, MS_TAG_END);
    return {MAP_CHUNK_PROPS, writer.Take(), files};
}

Result<ByteArray> MapWriteVisData(const MapDesc& map, const PrModelSource& models) {
    constexpr int32_t BLOCKS = MAP_VIS_BLOCKS_PER_CHUNK;
    const TrnGround& ground = map.ground;
    TArray<MapVisTops> chunks;
    chunks.SetCount(ground.chunkDims.x * ground.chunkDims.y);
    for (MapVisTops& tops : chunks) tops.fill(INFINITY);

    std::map<FileId, ModelCylinder> cylinders;
    for (const MapPropDesc& prop : map.props) {
        if (!cylinders.contains(prop.model)) cylinders[prop.model] = TRY(GetCylinder(models, prop.model));
        const ModelCylinder& cylinder = cylinders[prop.model];
        const float lean = MathLength(MathCross(MathNormalize(prop.up), {0, 0, 1}));
        const float reach = prop.scale * (cylinder.radius + lean * cylinder.upper);
        const float top = prop.position.z - prop.scale * (cylinder.upper + lean * cylinder.radius);
        const auto getBlock = [&](float east, float north) {
            return MapGetCellClamped(ground.mapRect, {prop.position.x + east, prop.position.y + north},
                                     MapVisGetCellSize(0));
        };
        const Coord2i first = getBlock(-reach, reach), last = getBlock(reach, -reach);
        MapForEachCell({first.x, first.y, last.x + 1, last.y + 1}, [&](Coord2i block) {
            if (top >= ground.heights[block * MAP_VIS_TILES_PER_BIT_XY] - map.coverHeight) return;
            MapVisTops& tops = chunks[ground.GetChunkIndex({block.x / BLOCKS, block.y / BLOCKS})];
            float& known = tops[block.y % BLOCKS * BLOCKS + block.x % BLOCKS];
            known = std::min(known, top);
        });
    }
    return MapVisDataWrite(map.coverHeight, chunks);
}
