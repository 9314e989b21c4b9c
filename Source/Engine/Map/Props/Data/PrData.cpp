#include "Engine/Map/Props/Data/PrData.h"

namespace {

constexpr EMapStage STAGE = MAP_STAGE_BLOAT;
constexpr float SCALE_MIN = 0.001f, SCALE_MAX = 1000;

bool IsSound(const PrPose& pose) {
    const auto isUnit = [](const Coord3f& v) { return std::abs(MathLengthSq(v) - 1) < 0.01f; };
    return MapIsPlace(pose.position) && isUnit(pose.up) && isUnit(pose.forward) &&
           std::abs(MathDot(pose.up, pose.forward)) < 0.01f && pose.scale >= SCALE_MIN &&
           pose.scale <= SCALE_MAX && std::isfinite(pose.radius);
}

Result<TArray<PrPropInfo>> ReadProps(ByteCursor& cursor, std::span<const FilePath> files) {
    TRY(MsChunkRead(STAGE, cursor, PR_TAG_PROPS));
    TArray<PrPropInfo> props;
    for (const uint16_t count = TRY(MsRead<uint16_t>(cursor)); props.Count() < count;) {
        const uint16_t file = TRY(MsRead<uint16_t>(cursor));
        const PrPose pose = TRY(MsRead<PrPose>(cursor));
        const uint8_t flags = TRY(MsRead<uint8_t>(cursor));
        // The prop's outline is among the collision points already.
        TRY(MsReadList<uint8_t, Coord2f>(cursor));
        if (file >= files.size()) return Fail("prop %u names no model", props.Count());
        if (!IsSound(pose)) return Fail("prop %u can't stand like that", props.Count());
        props.Add({files[file], pose, flags});
    }
    return props;
}

template <class Count, class T>
Result<TArray<T>> ReadList(ByteCursor& cursor, EPrTag tag) {
    TRY(MsChunkRead(STAGE, cursor, tag));
    return MsReadList<Count, T>(cursor);
}

}  // namespace

Result<PrData> PrDataImport(std::span<const std::byte> bloated, std::span<const FilePath> files) {
    ByteCursor cursor(bloated);
    TRY(PrReadSignature(cursor));
    PrData data;
    data.props = TRY(ReadProps(cursor, files));
    data.build.collisionPoints = TRY(ReadList<uint32_t, PathPoint>(cursor, PR_TAG_COLLISION_POINTS));
    data.build.planeProps = TRY(ReadList<uint32_t, uint16_t>(cursor, PR_TAG_PLANE_PROPS));
    data.build.portalPoints = TRY(ReadList<uint32_t, Coord2f>(cursor, PR_TAG_PORTAL_POINTS));

    data.ids = TRY(ReadList<uint16_t, PrIdRecord>(cursor, PR_TAG_IDS));
    for (const auto [id, index] : data.ids) {
        if (index >= data.props.Count()) return Fail("id %u names no prop", id);
        PrPropInfo& prop = data.props[index];
        prop.id = id;
        if (!(prop.flags & PR_FLAG_ALLOW_IMPOSTOR)) prop.flags |= PR_FLAG_NO_IMPOSTOR;
    }
    if (const auto textures = TRY(PrReadTextures(STAGE, cursor))) {
        for (const auto [index, file] : *textures) {
            if (index >= data.props.Count()) return Fail("a texture names no prop");
            data.props[index].texture = file < files.size() ? files[file] : FilePath();
        }
    }
    TRY(MsChunkRead(STAGE, cursor, MS_TAG_END));
    return data;
}
