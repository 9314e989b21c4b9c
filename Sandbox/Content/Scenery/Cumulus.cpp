// A cloud consists of spheres with smaller ones on them, seen from afar and cut off at the base. Noise makes
// the edges irregular.

#include "Sandbox/Content/Scenery/Cumulus.h"

#include "Base/Rtl/Random.h"
#include "Engine/Map/Environment/EnvSky.h"
#include "Sandbox/Content/Paint/NoiseField.h"
#include "Sandbox/Content/Scenery/Moods.h"

namespace {

// Relative to half the cloud's width: x along the horizon, y up from the base, z towards the viewer.
struct Puff {
    Coord3f at;
    float radius;
};

struct Cloud {
    SkyAngles base;
    float size;     // half its width, in radians
    float flatten;  // for distant clouds, which look lower
    uint32_t seed;
    TArray<Puff> puffs = {};
};

constexpr RectF CLOUD_BOUNDS = {-1.35f, -0.15f, 1.35f, 1.25f};

// Rows of clouds from the horizon upwards. Closer clouds are higher and larger.
constexpr struct {
    int count;
    float elevation, size, flatten;
} ROWS[] = {{26, 0.035f, 0.10f, 0.5f},
            {17, 0.085f, 0.13f, 0.65f},
            {11, 0.16f, 0.19f, 0.85f},
            {8, 0.29f, 0.17f, 0.7f}};

float Pick(CRandom& random, float low, float high) { return PaintMix(low, high, random.GetFloat()); }

void Sprout(CRandom& random, const Puff& parent, int generations, TArray<Puff>& puffs) {
    puffs.Add(parent);
    for (int i = 0; generations && i < 4; ++i) {
        const Coord3f way =
            MathNormalize(Coord3f{Pick(random, -1, 1), Pick(random, -0.15f, 1), Pick(random, -0.2f, 0.9f)});
        Sprout(random,
               {parent.at + way * (0.85f * parent.radius), parent.radius * Pick(random, 0.35f, 0.55f)},
               generations - 1, puffs);
    }
}

TArray<Puff> MakePuffs(CRandom& random) {
    const float peak = Pick(random, -0.35f, 0.35f), height = Pick(random, 0.22f, 0.42f);
    TArray<Puff> puffs;
    for (float x = -1; x < 1;) {
        const float radius =
            (0.05f + height * std::exp(-4 * (x - peak) * (x - peak))) * Pick(random, 0.7f, 1.05f);
        Sprout(random, {{x, radius * Pick(random, 0.2f, 0.8f), Pick(random, -0.1f, 0.1f)}, radius},
               radius > 0.14f ? 2 : 1, puffs);
        x += radius * Pick(random, 0.8f, 1.2f);
    }
    return puffs;
}

TArray<Cloud> PlaceClouds() {
    CRandom random(11);
    TArray<Cloud> clouds;
    for (const auto& row : ROWS) {
        for (int i = 0; i < row.count; ++i) {
            const SkyAngles base((i + Pick(random, 0.1f, 0.9f)) * 2 * MATH_PI / row.count,
                                 row.elevation * Pick(random, 0.7f, 1.3f));
            const Cloud cloud = {base, row.size * Pick(random, 0.55f, 1.35f), row.flatten,
                                 random.GetUnsigned(), MakePuffs(random)};
            // Skips clouds in front of the sun, which is drawn over them.
            if (MathLength(base.GetDirection() - MoodGetSun()) > 1.2f * cloud.size + 0.1f) clouds.Add(cloud);
        }
    }
    return clouds;
}

struct Surface {
    float inside = -1;  // distance from the outline
    Coord3f normal = {};
};

// Mostly shows the front spheres, blended with their neighbours.
Surface Look(std::span<const Puff> puffs, Coord2f at) {
    Surface surface;
    for (const Puff& puff : puffs) {
        const Coord2f off = at - Coord2f{puff.at.x, puff.at.y};
        const float depthSq = puff.radius * puff.radius - MathLengthSq(off);
        if (depthSq <= 0) continue;
        const float depth = std::sqrt(depthSq), inside = puff.radius - MathLength(off);
        surface.inside = std::max(surface.inside, inside);
        surface.normal += Coord3f{off.x, off.y, depth} *
                          (std::exp(9 * (puff.at.z + depth)) * inside / (puff.radius * puff.radius));
    }
    surface.normal = MathNormalize(surface.normal);
    return surface;
}

void Paint(const Cloud& cloud, const CumulusLight& light, const Coord3f& toSun, Coord2f at,
           PaintTexel& texel) {
    const auto noise = [&](Coord2f scale, uint32_t seed, int layers) {
        return NoiseFieldLayered({at.x * scale.x, at.y * scale.y}, cloud.seed + seed, layers, 0.6f);
    };
    if (std::ranges::none_of(cloud.puffs, [&](const Puff& puff) {
            return MathLengthSq(at - Coord2f{puff.at.x, puff.at.y}) <
                   (puff.radius + 0.05f) * (puff.radius + 0.05f);
        }))
        return;
    const Surface surface = Look(cloud.puffs, at + Coord2f{noise({7, 7}, 1, 4), noise({7, 7}, 2, 4)} * 0.05f);
    if (surface.inside <= 0) return;

    // Sharp at the top and ragged at the bottom.
    const float above = at.y + 0.05f * noise({2.5f, 14}, 3, 3);
    const float alpha = PaintStep(0, PaintMix(0.11f, 0.03f, PaintStep(0, 0.3f, above)), surface.inside) *
                        PaintStep(-0.04f, 0.07f, above);
    const Coord3f normal = MathNormalize(surface.normal + Coord3f{at.x * 0.4f, at.y * 0.5f, 0});
    const float sun = PaintStep(-0.75f, 1, MathDot(normal, toSun)), sky = 0.5f + 0.5f * normal.y;
    const float brightness = (0.8f * sun + 0.35f * sky) * PaintMix(0.3f, 1, PaintStep(-0.02f, 0.3f, above));
    PaintColor color = PaintMix(light.shade, light.lit, std::min(brightness, 1.0f));
    color = PaintMix(color, light.lining, PaintStep(-0.3f, 0.9f, -toSun.z) * std::exp(-surface.inside * 9));
    const float far = std::exp(-cloud.base.elevation * 11);
    texel.Cover(PaintMix(color, light.haze, 0.7f * far), alpha * (1 - 0.3f * far));
}

}  // namespace

SkyAngles::SkyAngles(Coord2f uv) : azimuth(2 * MATH_PI * (1 - uv.x)) {
    size_t ring = 1;
    while (ring + 1 < std::size(ENV_DOME_RINGS) && uv.y < ENV_DOME_RINGS[ring].v) ++ring;
    const EnvDomeRing &low = ENV_DOME_RINGS[ring - 1], &high = ENV_DOME_RINGS[ring];
    const float part = std::min((uv.y - low.v) / (high.v - low.v), 1.0f);
    elevation = std::atan2(PaintMix(low.height, high.height, part), PaintMix(low.radius, high.radius, part));
}

Coord3f SkyAngles::GetDirection() const {
    const float level = std::cos(elevation);
    return {std::cos(azimuth) * level, std::sin(azimuth) * level, -std::sin(elevation)};
}

void CumulusPaint(CCanvas& canvas, const CumulusLight& light) {
    // Filtering would mix the colour of transparent texels into the edges.
    canvas.Fill([&](Coord2f) { return PaintTexel{light.lit, 0}; });
    const Coord2u dims = canvas.GetDims();
    const float radiansPerTexel = 2 * MATH_PI / dims.x;
    for (const Cloud& cloud : PlaceClouds()) {
        const Coord3f ahead = cloud.base.GetDirection();
        const Coord3f along = SkyAngles(cloud.base.azimuth - MATH_PI / 2, 0).GetDirection();
        const Coord3f up = SkyAngles(cloud.base.azimuth, cloud.base.elevation + MATH_PI / 2).GetDirection();
        const Coord3f toSun = {MathDot(light.toSun, along), MathDot(light.toSun, up),
                               -MathDot(light.toSun, ahead)};

        const int32_t middle = dims.x - cloud.base.azimuth / radiansPerTexel;
        const int32_t reach = CLOUD_BOUNDS.x1 * cloud.size / radiansPerTexel;
        for (uint32_t row = 0; row < dims.y; ++row) {
            const float elevation = SkyAngles(Coord2f{0, (row + 0.5f) / dims.y}).elevation;
            const float y = (elevation - cloud.base.elevation) / (cloud.size * cloud.flatten);
            if (y < CLOUD_BOUNDS.y0 || y > CLOUD_BOUNDS.y1) continue;
            for (int32_t x = -reach; x <= reach; ++x)
                Paint(cloud, light, toSun, {x * radiansPerTexel / cloud.size, y}, canvas.At(middle + x, row));
        }
    }
}
