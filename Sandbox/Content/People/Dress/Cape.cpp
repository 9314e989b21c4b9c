#include "Sandbox/Content/People/Dress/Garments.h"

namespace {

constexpr Coord2u CELLS = {6, 8};
constexpr float TOP = 59.6f, LENGTH = 41, WIDTH = 22;

}  // namespace

ModelClothDesc GarmentMakeCape(const Body& body, ModelLook look) {
    const float shoulders = body.arm.origin.x, back = CurveAt(body.trunk.sections, 55).back;
    Mesh cape = ShapeGrid(CELLS, [&](uint32_t column, uint32_t row) {
        const float across = 1 - 2 * float(column) / CELLS.x, down = std::pow(float(row) / CELLS.y, 1.2f);
        const float half =
            CurveValue({{0, 0.62f * shoulders}, {0.1f, 0.95f * shoulders}, {1, WIDTH / 2}}, down);
        const float behind =
            CurveValue({{0, 0.2f}, {0.1f, 2}, {1, 5.5f}}, down) + (column % 2 ? 0.9f * down : 0);
        return MeshVertex{
            .position = At(across * half, back - behind + 2 * across * across, TOP - LENGTH * down),
            .uv = {1 - down, float(column) / CELLS.x},
            .bones = {down < 0.3f ? BONE_CHEST : BONE_PELVIS}};
    });
    const auto hold = [](const MeshVertex& vertex) {
        return CurveValue({{0, 0}, {0.6f, 0.03f}, {0.88f, 1}}, vertex.uv.x);
    };
    ModelClothDesc cloth = {cape, std::move(look), hold};
    cloth.weight = 0.32f;  // light enough to stream behind a runner
    // Keeps the cape behind the body when a character stops or turns.
    cloth.colliders.Add({GR_CLOTH_PLANE, BONE_PELVIS, At(0, -2, 42), -AXIS_FORWARD});
    cloth.colliders.Add({GR_CLOTH_SPHERE, BONE_CHEST, At(0, 2, 52), {}, 3.4f - back});
    // Leans back, so that the cape hangs over skirts and coats.
    const Coord3f downAndBack = MathNormalize(-AXIS_UP - AXIS_FORWARD * 0.14f);
    cloth.colliders.Add({GR_CLOTH_CAPSULE, BONE_PELVIS, At(0, 3, 42), downAndBack, 11.4f});
    for (const float side : {-1.0f, 1.0f})
        cloth.colliders.Add(
            {GR_CLOTH_SPHERE, side > 0 ? BONE_CALF : BoneOnLeft(BONE_CALF), At(side * 3.6f, 0, 12), {}, 7});
    return cloth;
}
