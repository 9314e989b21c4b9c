#include <map>

#include "Engine/Map/Props/Data/PrCollision.h"

namespace {

struct ModelShape {
    TArray<ModelOutlinePoint> outlines;
    float radius = 0;
};

ModelShape ReadShape(std::span<const std::byte> stream) {
    const ModelInfo info = ModelReadInfo(stream);
    ModelShape shape = {PrCollisionThin(info.outlines)};
    for (const ModelCylinderRecord& record : info.cylinders) {
        shape.radius = record.cylinder.radius;
        if (record.index == 0) break;
    }
    return shape;
}

class CPropsBloater {
public:
    CPropsBloater(std::span<const FilePath> files, const PrModelSource& models)
        : m_files(files), m_models(models) {}

    Result<PrBuildData> BloatAll(ByteCursor& cursor, MsProgress& progress, ByteWriter& writer) {
        TRY(MsChunkRead(MAP_STAGE_STRIP, cursor, PR_TAG_PROPS));
        const size_t content = MsChunkWrite(MAP_STAGE_BLOAT, writer, PR_TAG_PROPS);
        const uint16_t count = TRY(MsRead<uint16_t>(cursor));
        writer.Write(count);
        for (uint16_t index = 0; index < count; ++index)
            TRY(progress.RunSteps({{1.0f / count, [&] { return Bloat(index, cursor, writer); }}}));
        MsChunkEnd(MAP_STAGE_BLOAT, writer, content);
        return m_collision.Finish();
    }

private:
    Result<const ModelShape*> GetShape(uint16_t file) {
        if (file >= m_files.size()) return Fail("a prop names no model");
        if (!m_shapes.contains(file)) {
            const ByteArray stream = TRY(m_models(m_files[file]));
            m_shapes[file] = ReadShape(stream);
        }
        return &m_shapes[file];
    }

    Result<void> Bloat(uint16_t index, ByteCursor& cursor, ByteWriter& writer) {
        const uint16_t file = TRY(MsRead<uint16_t>(cursor));
        PrPose pose = PrPoseExpand(TRY(MsRead<PrStrippedPose>(cursor)));
        const uint8_t flags = TRY(MsRead<uint8_t>(cursor));
        const TArray<PrOutlineOffset> offsets = TRY(MsReadList<uint8_t, PrOutlineOffset>(cursor));
        const ModelShape& shape = *TRY(GetShape(file));

        pose.radius = pose.scale * shape.radius;
        TArray<Coord2f> outline;
        for (const auto [dx, dy] : offsets) outline.Add({pose.position.x + dx, pose.position.y + dy});
        writer.Write(file);
        writer.Write(pose);
        writer.Write(flags);
        MsWriteList<uint8_t>(writer, outline);

        m_collision.AddOutline(outline);
        if (flags & PR_FLAG_NO_OUTLINE) return {};
        return m_collision.AddModel(index, pose, shape.outlines);
    }

    const std::span<const FilePath> m_files;
    const PrModelSource& m_models;
    std::map<uint16_t, ModelShape> m_shapes;
    CPrCollision m_collision;
};

template <class Count, class Range>
void WriteList(ByteWriter& writer, EPrTag tag, const Range& items) {
    MsChunkWrite(MAP_STAGE_BLOAT, writer, tag, [&] { MsWriteList<Count>(writer, items); });
}

}  // namespace

Result<void> PrBloat(std::span<const std::byte> stripped, std::span<const FilePath> files,
                     const PrModelSource& models, MsProgress& progress, ByteWriter& bloated) {
    ByteCursor cursor(stripped);
    TRY(PrReadSignature(cursor));
    MsWriteSignature<uint8_t>(bloated, PR_CHUNK_MAGIC, PR_CHUNK_VERSION);

    const PrBuildData build = TRY(CPropsBloater(files, models).BloatAll(cursor, progress, bloated));
    WriteList<uint32_t>(bloated, PR_TAG_COLLISION_POINTS, build.collisionPoints);
    WriteList<uint32_t>(bloated, PR_TAG_PLANE_PROPS, build.planeProps);
    WriteList<uint32_t>(bloated, PR_TAG_PORTAL_POINTS, build.portalPoints);

    TRY(MsChunkRead(MAP_STAGE_STRIP, cursor, PR_TAG_IDS));
    WriteList<uint16_t>(bloated, PR_TAG_IDS, TRY(MsReadList<uint16_t, PrIdRecord>(cursor)));
    if (const auto textures = TRY(PrReadTextures(MAP_STAGE_STRIP, cursor)))
        PrWriteTextures(MAP_STAGE_BLOAT, bloated, *textures);
    TRY(MsChunkRead(MAP_STAGE_STRIP, cursor, MS_TAG_END));
    MsChunkWrite(MAP_STAGE_BLOAT, bloated, MS_TAG_END);
    return {};
}
