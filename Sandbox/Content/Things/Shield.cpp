#include "Sandbox/Content/Things/Makers.h"

namespace {

constexpr PaintColor FIELD = PaintRgb(0x24509C);

// The right edge, from the point up to the shoulder.
Outline Edge() { return OutlineSmooth({{0, -16}, {5.6f, -11}, {9.4f, -3}, {10.6f, 5}, {10.4f, 10.5f}}, 3); }

// The board is curved around the arm, and has a peak at the top.
Coord3f OnBoard(float x, float height, float lift = 0) {
    const float peak =
        3 * PaintStep(0, 10.5f, height) * std::pow(1 - std::min(std::abs(x) / 10.6f, 1.0f), 1.6f);
    return At(x, 3.6f + lift - 0.028f * x * x - 0.005f * height * height, height + peak);
}

Mesh Board(float lift) {
    const Outline edge = Edge();
    const auto rows = static_cast<uint32_t>(edge.Count() - 1);
    const Mesh board = ShapeSurface({8, rows}, [&](Coord2f at) {
        const Coord2f side = edge[size_t(std::lround(at.y * float(rows)))];
        return OnBoard(side.x * (2 * at.x - 1), side.y, lift);
    });
    // Planks are vertical, and don't converge at the point.
    return board.Changed([](MeshVertex& vertex) { vertex.form = {vertex.position.x, vertex.position.z}; });
}

// A sun above three waves.
PaintTexel PaintFace(const SurfacePoint& point) {
    static const Sdf rays = SdfPlaced(SdfStar(12, 6.3f, 3.7f), {0, -3.4f}) - SdfCircle({0, -3.4f}, 3.3f);
    const auto [x, y] = point.form;
    const float waves = y - 5.6f - 0.55f * std::cos(1.25f * x);
    const PaintColor color = PaintMix(
        PaintMix(PaintLit(FIELD, -0.025f * y), PAINT_BONE,
                 FinishInside(
                     point, std::max(std::abs(std::remainder(waves, 3.0f)) - 0.7f, std::abs(waves - 3) - 4))),
        PAINT_GOLD, FinishInside(point, rays(point.form)));
    const PaintTexel wood = FinishWood(PAINT_WHITE * 0.8f, 0.45f, 4.2f)(point);
    return {PaintLit(color, 1.1f * (wood.color.y - 0.8f) -
                                0.5f * FinishInside(point, std::abs(rays(point.form) - 0.15f) - 0.12f)),
            0.3f};
}

Mesh Rim() {
    TArray<LoftRing> side, top;
    for (const Coord2f point : Edge()) side.Add({OnBoard(point.x, point.y, -0.3f), 0.95f});
    for (float x = 10.4f; x > -0.1f; x -= 2.6f) top.Add({OnBoard(x, 10.5f, -0.3f), 0.95f});
    const LoftStyle band = {
        .section = OutlineCircle(6), .across = AXIS_FORWARD, .isCapped = false, .creaseRadians = 1.3f};
    const Mesh half = ShapeLoft(side, band) + ShapeLoft(top, band);
    return half + half.Mirrored();
}

Mesh Stud(float x, float height, float radius, float lift) {
    return ShapeLathe({{radius, 0}, {0.75f * radius, 0.5f * radius}, {0, 0.75f * radius}}, 6, 1.3f)
        .Turned(AXIS_X, MATH_PI / 2)
        .Moved(OnBoard(x, height, lift));
}

CSculpture Sculpt() {
    Mesh studs;
    for (const size_t i : {3, 6, 9}) studs += Stud(Edge()[i].x, Edge()[i].y, 0.55f, 0.5f);
    const Mesh knob = ShapeBall({1.45f, 1.35f, 1.45f}, 8);
    const Mesh corner = knob.Moved(OnBoard(10.4f, 10.5f, -0.3f));
    const Mesh boss =
        ShapeLathe({{2.9f, -0.3f}, {2.8f, 0.35f}, {2.3f, 0.4f}, {1.9f, 1.2f}, {1, 1.8f}, {0, 2}}, 14)
            .Turned(AXIS_X, MATH_PI / 2)
            .Moved(At(0, 3.5f, 3.4f));
    const Mesh strap = ShapeLoft({{At(0, 2.9f, -4.5f), {1, 0.25f}},
                                  {At(0, -0.6f, -2.4f), {0.9f, 0.25f}},
                                  {At(0, -0.6f, 2.4f), {0.9f, 0.25f}},
                                  {At(0, 2.9f, 4.5f), {1, 0.25f}}},
                                 {.section = OutlineCircle(6, 4), .steps = 3, .isCapped = false});

    CSculpture shield({512, 512});
    shield.Add(Board(0), PaintFace, 1.6f)
        .Add(Board(-0.7f).InsideOut(), FinishWood(PAINT_WOOD, 0.45f, 4.2f), 0.8f);
    shield.Add(Rim(), FinishMetal(PaintLit(PAINT_STEEL, -0.15f)))
        .Add(strap + strap.Moved(At(-5, -0.6f, 0)), FinishPlain(PaintLit(PAINT_LEATHER, -0.3f), 1));
    return shield.Add(boss + studs + studs.Mirrored() + corner + corner.Mirrored() +
                          knob.Moved(OnBoard(0, -16, -0.3f)) + knob.Moved(OnBoard(0, 10.5f, -0.3f)),
                      FinishMetal(PAINT_GOLD));
}

}  // namespace

const HeldThing SHIELD = {THINGS_SHIELD, "Shield", Sculpt, DescribePlain, TurnAbout(AXIS_UP, 0.3f),
                          POSE_ON_BACK};
