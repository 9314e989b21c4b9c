// A shape for each kind of material, in the colour of each substance.
#include "Base/Rtl/Format.h"
#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/Things/Makers.h"

namespace {

constexpr uint32_t COLORS[ITEM_FORMS][ITEM_STUFFS] = {
    {0xC0683C, 0x5A6678, 0xE4E0D0, 0x2C54C0, 0x48A878, 0xE8B838},
    {0xC08050, 0xD8C090, 0xA87C44, 0xC06838, 0x6E4830, 0x403834},
    {0xA88C5C, 0xE4DCC0, 0x5C7858, 0xC82828, 0xE8C858, 0x583088},
    {0xB89870, 0x6A4C38, 0x8C9098, 0x8A5A30, 0x382C28, 0x3C8060},
    {0x48A050, 0xA8D8E8, 0x706878, 0xC02040, 0x3078E8, 0xF0A828},
    {0xF0F0E4, 0xD8B870, 0x38343C, 0xD88028, 0x3858C8, 0xA09888},
    {0xB8BCB8, 0xD07848, 0x707888, 0xC8A048, 0xDCE4F0},
};

CSculpture Small() { return CSculpture({128, 64}); }

CSculpture SculptTiles(const PaintColor& color) {
    const Mesh tile = ShapeBox({10, 10, 1.3f}, 0.35f);
    const Finish patterned = [color, plain = FinishPlain(color, 3)](const SurfacePoint& point) {
        const float x = std::abs(point.position.x), y = std::abs(point.position.y);
        const float lines = std::min(
            {std::abs(x + y - 3.6f) - 0.3f, std::hypot(x, y) - 1.1f, std::hypot(x - 5, y - 5) - 2.2f});
        const PaintColor slip = PaintLit(color, color.y > 0.7f ? -1 : 1.3f);
        return PaintTexel{PaintMix(plain(point).color, slip, FinishInside(point, lines)), 0.6f};
    };
    return Small()
        .Add(tile.Moved(At(0, 0, 2.6f)), patterned, 1.6f)
        .Add(tile.Turned(AXIS_UP, 0.3f) + tile.Turned(AXIS_UP, -0.2f).Moved(At(0.6f, 0, 1.3f)),
             FinishPlain(PaintLit(color, -0.2f)), 0.6f);
}

// Lies along y on the ground.
Mesh Roll(float radius, float length) {
    return ShapeLoft({{At(0, -length / 2, radius), radius}, {At(0, length / 2, radius), radius}},
                     {.section = OutlineCircle(10)});
}

CSculpture SculptLogs(const PaintColor& color) {
    constexpr float RADIUS = 2.4f;
    CSculpture logs = Small();
    for (const Coord3f& at : {At(-RADIUS, 0.5f, 0), At(RADIUS, -0.6f, 0), At(0, 0, 1.7f * RADIUS)})
        logs.Add(Roll(RADIUS, 13).Moved(at),
                 [=, bark = FinishWood(PaintLit(color, -0.7f), 0.7f)](const SurfacePoint& point) {
                     if (std::abs(point.normal.y) < 0.7f) return bark(point);
                     const float fromPith =
                         std::hypot(point.position.x - at.x, point.position.z - at.z + RADIUS);
                     return PaintTexel{PaintLit(color, 0.6f + 0.3f * std::cos(7 * fromPith)), 0};
                 });
    return logs;
}

CSculpture SculptCloth(const PaintColor& color) {
    constexpr float RADIUS = 3;
    const Finish woven = [=](const SurfacePoint& point) {
        const float x = point.position.x, z = point.position.z + RADIUS;
        const float light =
            std::abs(point.normal.y) > 0.7f
                ? 0.6f * std::sin(6 * std::hypot(x, z) + std::atan2(z, x)) - 0.3f
                : 0.15f - 0.7f * FinishInside(point, std::abs(std::abs(point.position.y) - 5) - 0.4f);
        return PaintTexel{PaintLit(color, light), 0.1f};
    };
    return Small().Add(Roll(RADIUS, 13) + ShapeBox({7, 12.8f, 0.4f}).Moved(At(3.8f, 0, 0)), woven);
}

CSculpture SculptHide(const PaintColor& color) {
    const Outline half = {{0, -9},      {1, -6},   {5.6f, -7},   {5.8f, -5},   {3.8f, -2.6f}, {4, 2},
                          {6.2f, 4.6f}, {5.2f, 6}, {2.2f, 5.2f}, {1.6f, 7.6f}, {0, 8.2f}};
    const Finish furry = [=](const SurfacePoint& point) {
        const auto [x, y, z] = point.position;
        const float hair = NoiseSolid({2 * x, 0.5f * y, 0}, 4) - 0.5f;
        return PaintTexel{PaintLit(color, 1.2f * hair + 0.22f * std::abs(x) - 0.4f), 0};
    };
    return Small().Add(
        ShapeExtrude(OutlineSmooth(OutlineMirrored(half), 2, true), 0.9f, 0.2f).Turned(POSE_ON_BACK), furry);
}

CSculpture SculptShards(const PaintColor& color) {
    const Mesh shard = ShapeLathe({{0, 0}, {2.6f, 2}, {2.2f, 7}, {0, 12}}, 4, 0).Scaled({1, 0.6f, 1});
    return Small().Add(shard.Turned(AXIS_FORWARD, 0.12f) +
                           shard.Scaled(0.7f).Turned(AXIS_FORWARD, -0.7f).Moved(At(1, 1, 0)) +
                           shard.Scaled(0.55f).Turned(AXIS_FORWARD, 0.9f).Moved(At(-1, 1.4f, 0)),
                       FinishGem(color));
}

CSculpture SculptPowder(const PaintColor& color) {
    return Small()
        .Add(ShapeLathe({{0, 0}, {3, 0}, {5.2f, 1.6f}, {6.2f, 4}, {5.6f, 4.1f}, {5.2f, 3}}, 14),
             FinishWood(PAINT_WOOD), 0.8f)
        .Add(ShapeLathe({{5.4f, 3.2f}, {3.4f, 4.8f}, {1.2f, 7}, {0, 7.4f}}, 14, MATH_PI).Roughened(2, 0.25f),
             ThingMatte(FinishPlain(color, 0.7f)));
}

CSculpture SculptBars(const PaintColor& color) {
    const Mesh bar = ShapeBox({4.8f, 12, 2.6f}, 0.25f).Warped([](const Coord3f& at) {
        return Coord3f{at.x * (1 + 0.1f * at.z), at.y * (1 + 0.04f * at.z), at.z};
    });
    return Small().Add(bar.Moved(At(-2.6f, 0, 0)) + bar.Moved(At(2.6f, 0, 0)) +
                           bar.Turned(AXIS_UP, 0.9f).Moved(At(0, 0, 2.6f)),
                       FinishMetal(color));
}

}  // namespace

TArray<HeldThing> ListMaterials() {
    constexpr CSculpture (*SCULPT[ITEM_FORMS])(const PaintColor&) = {
        SculptTiles, SculptLogs, SculptCloth, SculptHide, SculptShards, SculptPowder, SculptBars};
    TArray<HeldThing> things;
    for (uint32_t element = 0; element < ITEM_ELEMENTS; ++element) {
        const uint32_t form = element / ITEM_STUFFS;
        things.Add({ConstItemGetModelFile(ITEM_MODEL_FIRST_ELEMENT + element),
                    StrPrintf("Material%u", element),
                    [=] { return SCULPT[form](PaintRgb(COLORS[form][element % ITEM_STUFFS])); }});
        if (form == ITEM_FORM_HIDE) things.Top().pose = TurnAbout(AXIS_X, 0.6f) * POSE_FROM_ABOVE;
    }
    return things;
}
