#include "Engine/Map/Shore/ShoreChain.h"

#include "Base/Rtl/Math.h"
#include "Engine/Map/Base/MapParams.h"
#include "Engine/Map/Base/MsChunk.h"

namespace {

constexpr float UNITS_PER_TEXEL = XY_DIST / 112;
constexpr uint32_t WHITE = 0xFFFFFF;

Result<ShoreChain> ReadChain(ByteCursor& cursor, size_t fileCount) {
    const auto header = TRY(MsRead<ShoreChainHeader>(cursor));
    TArray<Coord2f> points = TRY(MsReadList<uint32_t, Coord2f>(cursor));
    const uint32_t texture = TRY(MsRead<uint32_t>(cursor));
    if (!(header.opacity >= 0 && header.opacity <= 1)) return Fail("a shore's opacity is out of range");
    if (points.Count() < 2) return Fail("a shore has too few points");
    if (texture >= fileCount) return Fail("there is no shore texture %u", texture);
    const auto isPlace = [&](Coord2f at) { return MapIsPlace({at.x, at.y, header.z}); };
    if (!std::isfinite(header.frequency) || !std::ranges::all_of(points, isPlace))
        return Fail("a shore's numbers can't be");
    return ShoreChain{header, std::move(points), texture};
}

// To the left of the segments around the point.
Coord2f GetOutward(const ShoreChain& chain, int64_t point) {
    constexpr int64_t smallLoop = 8;
    const int64_t count = std::ssize(chain.points), reach = chain.IsLoop() && count < smallLoop ? 1 : 2;
    const auto get = [&](int64_t i) {
        return chain.points[chain.IsLoop() ? (i + count) % count : std::clamp<int64_t>(i, 0, count - 1)];
    };
    const Coord2f along = get(point + reach) - get(point - reach);
    return MathNormalize(Coord2f{-along.y, along.x});
}

// On the inside of a sharp bend the outer edge runs backward.
void Unfold(ShoreStrip& strip) {
    constexpr size_t indicesPerQuad = 6;
    for (size_t i = 0; i < strip.indices.Count(); i += indicesPerQuad) {
        const size_t first = strip.indices[i];
        EffectVertex &start = strip.vertices[first], &end = strip.vertices[first + 2];
        if (MathCross(strip.vertices[first + 3].position - end.position, start.position - end.position).z > 0)
            std::swap(start, end);
    }
}

}  // namespace

Result<TArray<ShoreChain>> ShrReadChains(std::span<const std::byte> data, size_t fileCount) {
    ByteCursor cursor(data);
    TRY(MsReadSignature<uint32_t>(cursor, SHORE_MAGIC, SHORE_VERSION));
    TArray<ShoreChain> chains;
    for (uint32_t count = TRY(MsRead<uint32_t>(cursor)); count; --count)
        chains.Add(TRY(ReadChain(cursor, fileCount)));
    TRY(MsChunkRead(MAP_STAGE_BLOAT, cursor, MS_TAG_END));
    return chains;
}

ShoreStrip ShrBuildStrip(const ShoreChain& chain, const RectF& rect, Coord2u textureDims) {
    const size_t count = chain.points.Count(), segments = chain.IsLoop() ? count : count - 1;
    const float width = textureDims.y * UNITS_PER_TEXEL, z = chain.z - 1;

    ShoreStrip strip;
    float u = 0;
    const auto addPair = [&](size_t point, size_t outwardOf) {
        const bool isEnd = !chain.IsLoop() && (point == 0 || point == count - 1);
        const uint32_t alpha = isEnd ? 0 : uint32_t(chain.opacity * 255);
        const Coord2f inner = chain.points[point], outer = inner + GetOutward(chain, outwardOf) * width;
        strip.vertices.Add({{outer.x, outer.y, z / 2}, WHITE, {u, 1}});
        strip.vertices.Add({{inner.x, inner.y, z}, alpha << 24 | WHITE, {u, 0}});
    };
    for (size_t i = 0; i < segments; ++i) {
        if (!MathRectContains(rect, chain.points[i])) continue;
        const size_t next = (i + 1) % count, first = strip.vertices.Count();
        for (const size_t step : {0, 3, 1, 0, 2, 3}) strip.indices.Add(first + step);
        addPair(i, i);
        u += MathLength(chain.points[next] - chain.points[i]) / (UNITS_PER_TEXEL * textureDims.x);

        const bool isLast = i + 1 == segments, isFull = first + 8 > EFFECT_VERTICES_MAX;
        if (isLast || isFull || !MathRectContains(rect, chain.points[next]))
            addPair(next, isLast && !chain.IsLoop() ? i : next);
        if (isFull) break;
    }
    Unfold(strip);
    return strip;
}

ShoreWave ShrGetWave(float phase) {
    const float late = MATH_PI * (phase - 0.5f);
    const float strength = phase < 0.5f ? 0.4f * std::pow(2 * phase, 8.0f) + 0.5f : 0.9f * std::cos(late);
    const float way = phase < 0.5f ? std::sin(MATH_PI * phase) : std::cos(late / 2);
    return {1.0625f * way - 1, uint8_t(std::clamp(strength * 255, 0.0f, 255.0f))};
}
