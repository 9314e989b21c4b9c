#include "Engine/Map/Layers/MapCollision.h"

namespace {

constexpr uint32_t COLLISION_MAGIC = 0xFA9A8550;
constexpr uint8_t COLLISION_VERSION = 0;
constexpr uint16_t FIRST_PORTAL_ID = 0x8000;  // above those of the props

struct Counts {
    uint16_t shapes, points;
};

}  // namespace

Result<TArray<CollShape>> CollRead(std::span<const std::byte> chunk) {
    ByteCursor cursor(chunk);
    TRY(MsReadSignature<uint8_t>(cursor, COLLISION_MAGIC, COLLISION_VERSION));
    const Counts counts = TRY(MsRead<Counts>(cursor));
    TArray<CollShape> shapes;
    size_t points = 0;
    while (shapes.Count() < counts.shapes) {
        shapes.Add(TRY(MsReadList<uint8_t, CollPoint>(cursor)));
        points += shapes.Top().Count();
        if (points > counts.points) return Fail("more points than were announced");
    }
    return shapes;
}

ByteArray CollWrite(std::span<const CollShape> shapes) {
    size_t points = 0;
    for (const CollShape& shape : shapes) points += shape.Count();
    ASSERT(shapes.size() <= UINT16_MAX && points <= UINT16_MAX);
    ByteWriter writer;
    MsWriteSignature<uint8_t>(writer, COLLISION_MAGIC, COLLISION_VERSION);
    writer.Write(Counts{uint16_t(shapes.size()), uint16_t(points)});
    for (const CollShape& shape : shapes) MsWriteList<uint8_t>(writer, shape);
    return writer.Take();
}

void CollAddPathingPoints(std::span<const CollShape> shapes, TArray<PathPoint>& points,
                          TArray<Coord2f>& linkLines) {
    uint16_t portalId = FIRST_PORTAL_ID;
    std::optional<Coord2f> portalStart;
    for (const CollShape& shape : shapes) {
        for (const CollPoint& source : shape) {
            PathPoint& point = points.Emplace(PathPoint{float(source.x), float(source.y)});
            if (portalStart) linkLines.Append(std::array{*std::exchange(portalStart, {}), point.Xy()});
            if (source.flags & COLL_PORTAL_LEFT) point.flags |= PATH_POINT_PORTAL | PATH_POINT_PORTAL_LEFT;
            if (source.flags & COLL_PORTAL_RIGHT) point.flags |= PATH_POINT_PORTAL | PATH_POINT_PORTAL_RIGHT;
            if (!point.flags) continue;
            point.portalId = portalId++;
            portalStart = point.Xy();
        }
        if (!shape.IsEmpty()) points.Top().flags |= PATH_POINT_CHAIN_END;
    }
}
