#include "Engine/Map/Terrain/Make/TrnLod.h"

namespace {

constexpr float DETAIL_DISTANCE = 5000;
constexpr float FAR_GROWTH = 1e-13f;      // of the distance's fourth power: far away, boxes grow faster
constexpr int32_t ERROR_STEP_MAX = 6;     // boxes merge when that adds no more
constexpr int32_t ERROR_MAX = 40;         // a box with more is split, however far it is
constexpr float BAND_SLACK = 0.3071289f;  // a chunk that is exactly one away is in the next band

uint8_t GetError(const TrnGround& ground, Coord2i first, int32_t size) {
    const auto corner = [&](int32_t x, int32_t y) { return ground.heights[first + Coord2i{x, y} * size]; };
    // One of the two planes, as its rise over a tile, and the squares of the heights' offsets from it.
    struct Half {
        float origin, east, south, sum = 0;
        float GetDistancesSq() const {
            return sum / (1 + (east * east + south * south) / (XY_DIST * XY_DIST));
        }
    };
    const float nw = corner(0, 0), ne = corner(1, 0), sw = corner(0, 1), se = corner(1, 1);
    Half halves[2] = {{nw, (ne - nw) / size, (sw - nw) / size},
                      {ne + sw - se, (se - sw) / size, (se - ne) / size}};
    for (int32_t y = 0; y <= size; ++y) {
        const auto row = ground.heights.GetRow(first.y + y).subspan(first.x);
        for (int32_t x = 0; x <= size; ++x) {
            Half& half = halves[x + y > size];
            const float offset = row[x] - (half.origin + half.east * x + half.south * y);
            half.sum += offset * offset;
        }
    }
    const float error =
        4 * std::sqrt(halves[0].GetDistancesSq() + halves[1].GetDistancesSq()) / ((size + 1) * (size + 1));
    return static_cast<uint8_t>(std::min(error + 0.5f, 255.0f));
}

void FillErrors(const TrnGround& ground, Coord2i first, const TrnBox& box, TrnErrorField& errors) {
    errors[box.index] = GetError(ground, first + box.origin, box.size);
    for (int32_t child = 0; child < 4 && box.size > 2; ++child)
        FillErrors(ground, first, box.GetChild(child), errors);
}

struct Selection {
    const TrnErrorField& errors;
    float cornerDetails[2][2]{};  // north and south, each west and east
    TrnSampleSet splitBoxes{};

    // The size of box that the distance asks for at a sample.
    int32_t GetWantedSize(Coord2i sample) const {
        const float u = static_cast<float>(sample.x) / CHUNK_SIZE,
                    v = static_cast<float>(sample.y) / CHUNK_SIZE;
        const auto along = [&](const float(&row)[2]) { return row[0] + (row[1] - row[0]) * u; };
        const float north = along(cornerDetails[0]), south = along(cornerDetails[1]);
        const float detail = std::clamp<float>((north + (south - north) * v) * (2.0f / 3), 0, CHUNK_SIZE);
        return std::bit_floor(2 * static_cast<uint32_t>(detail) + 1);
    }

    bool IsAsGoodAsItsChildren(const TrnBox& box) const {
        for (int32_t child = 0; child < 4; ++child) {
            const int32_t step = errors[box.index] - (box.size > 2 ? errors[box.GetChild(child).index] : 0);
            if (step < 0 || step > ERROR_STEP_MAX) return false;
        }
        return true;
    }

    // The north-west corner speaks for the box: from the wanted size up, merging must cost little.
    bool MustSplit(const TrnBox& box) const {
        const int32_t wantedSize = GetWantedSize(box.origin);
        for (TrnBox corner = box; corner.size > wantedSize; corner = corner.GetChild(0))
            if (!IsAsGoodAsItsChildren(corner)) return true;
        return errors[box.index] > ERROR_MAX;
    }

    void Select(const TrnBox& box) {
        if (box.size == 1 || !MustSplit(box)) return;
        splitBoxes.Add(box.GetMiddle());
        for (int32_t child = 0; child < 4; ++child) Select(box.GetChild(child));
    }
};

}  // namespace

TrnErrorField TrnGeoErrorField(const TrnGround& ground, Coord2i chunk) {
    TrnErrorField errors;
    FillErrors(ground, chunk * CHUNK_SIZE, {}, errors);
    return errors;
}

TrnSampleSet TrnSelectBoxes(const TrnGround& ground, Coord2i chunk, const TrnErrorField& errors,
                            const Coord3f& camera, float distanceScale) {
    Selection selection = {errors};
    MapForEachCell({0, 0, 2, 2}, [&](Coord2i corner) {
        const float distance =
            MathLength(ground.GetPosition((chunk + corner) * CHUNK_SIZE) - camera) * distanceScale;
        const float squared = distance * distance;
        selection.cornerDetails[corner.y][corner.x] =
            (distance + FAR_GROWTH * squared * squared) / DETAIL_DISTANCE;
    });
    selection.Select({});
    return selection.splitBoxes;
}

uint32_t TrnGetBand(const TrnGround& ground, Coord2i chunk, const Coord3f& camera, float distanceScale,
                    uint32_t texQuality) {
    const RectF rect = MapGetCellRect(ground.mapRect, chunk, CHUNK_DIMS);
    const float distance =
        std::max({rect.x0 - camera.x, camera.x - rect.x1, rect.y0 - camera.y, camera.y - rect.y1}) *
        distanceScale;
    const float near = (texQuality < TRN_QUALITY_HIGH_DETAIL ? CHUNK_DIMS / 2 : CHUNK_DIMS) - BAND_SLACK;
    return std::clamp<int32_t>(MathCeilToInt((distance - near) / CHUNK_DIMS), 0, TRN_BANDS - 1);
}
