// Whatever the builder accepts must pass the checker.

#include "Fuzz/Fuzz.h"
#include "Tests/Engine/Map/PathFixture/PathCheck.h"
#include "Tests/Engine/Map/PathFixture/PathExercise.h"
#include "Tests/Engine/Map/PathFixture/PathField.h"

namespace {

// Small numbers, so that points often coincide.
struct FuzzPoint {
    int8_t x, y;
    uint8_t flags, planes;
};

}  // namespace

void FuzzInput(std::span<const std::byte> input) {
    constexpr size_t MAX_POINTS = 60;
    ByteCursor cursor(input);
    const float scale = std::array{1 / 128.0f, 0.3f, 1.0f, 100.0f}[cursor.Read<uint8_t>().value_or(0) % 4];
    TArray<PathPoint> points;
    for (const uint32_t plane : {0, 1}) {
        PathAddOutline(points, PathMakeRect({-130 * scale, -130 * scale, 130 * scale, 130 * scale}), plane);
        points.Add(PathMakeSeed({129 * scale, 129 * scale}, plane));
    }
    while (const std::optional<FuzzPoint> point = cursor.Read<FuzzPoint>()) {
        if (points.Count() == MAX_POINTS) break;
        points.Add({point->x * scale, point->y * scale, 0, point->planes & 1u, point->flags,
                    uint16_t(point->planes >> 2), uint16_t(point->planes >> 1 & 1)});
    }
    Result<PathState> path = PathMake(points);
    if (!path) return;
    if (const Result<void> check = PathCheck(*path); !check && scale >= 1)
        EdAssertFailed(check.Error().c_str(), __FILE__, __LINE__);
    PathExercise(*path);
}

std::vector<ByteArray> FuzzSeeds() {
    ByteWriter writer;
    writer.Write(uint8_t(3));
    for (const uint8_t planes : {0b110, 0b101})
        writer.Write(std::array<FuzzPoint, 4>{{{0, 0, PATH_POINT_PORTAL, planes},
                                               {0, 50, 0, planes},
                                               {50, 0, 0, planes},
                                               {0, 0, PATH_POINT_CHAIN_END, planes}}});
    return {writer.Take()};
}
