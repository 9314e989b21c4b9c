#include "Sandbox/Content/People/Dress/Garments.h"

namespace {

Limb GetSkirtShape(const Body& body, float lift, float flare) {
    constexpr float WIDEST = 40;
    Limb skirt;
    for (const float height : {0.0f, 20.0f, 36.5f, WIDEST, 43.0f, SEAM_WAIST}) {
        LimbSection section = CurveAt(body.trunk.sections, std::max(height, WIDEST));
        const float out =
            lift * PaintStep(SEAM_WAIST + 2, 42, height) + flare * std::max(WIDEST - height, 0.0f);
        const float overThighs = 1.1f * PaintStep(43, 35, height);
        skirt.sections.Add({height, section.wide + out + 0.5f * overThighs,
                            section.front + std::min(out, 1.6f) + overThighs, section.back - out, 0, 2.4f});
    }
    return skirt;
}

// Wide enough for the ears and the jaw.
Limb GetHelmShape() {
    return {{{-2, 4.1f, 3.6f, -4.5f},
             {4, 4.45f, 4.6f, -4.8f, 0, 2.2f},
             {6.6f, 4.25f, 4.65f, -4.95f, 0, 2.3f},
             {8.6f, 3.7f, 4, -4.5f, 0, 2.2f},
             {10.2f, 2.3f, 2.3f, -3},
             {11, 0, -0.4f, -0.4f}},
            HeadAt(0, 0, 0)};
}

}  // namespace

// On the trunk

Part GarmentTop(const Body& body, Finish trunk, Finish sleeves, float sleeveEnd, const LimbRows& armFit) {
    const auto [trunkMesh, sleeve] = body.MakeChest({{0, 0.3f}}, armFit);
    const auto isCovered = [=, arm = body.arm](const Coord3f& at) {
        return sleeveEnd == SLEEVE_LONG || arm.GetAlong(at) > sleeveEnd;
    };
    Part part;
    part.dress.Add(trunkMesh, std::move(trunk), 1.3f).Add(sleeve.Where(isCovered), std::move(sleeves), 0.8f);
    if (sleeveEnd != SLEEVE_LONG)
        part.bares = [=, arm = body.arm](const Coord3f& at) {
            return !isCovered(at) && arm.ToUpright(at).x > -3;
        };
    return part;
}

Mesh GarmentArmBand(const Body& body, float along, float width, float lift) {
    return body.OnArm(
        body.arm.Band({{along - width / 2, lift}, {along + width / 2, lift}}, ARM_SIDES, LIMB_ROUND, lift));
}

Mesh GarmentBelt(const Body& body, float width, float lift) {
    const LimbRows rows = {{SEAM_WAIST - width / 2 - 0.3f, lift, 0.15f},
                           {SEAM_WAIST + width / 2 - 0.3f, lift, 0.15f}};
    return body.trunk.Band(rows, TRUNK_SIDES, LIMB_HALF, lift).OnBones({BONE_PELVIS, BONE_WAIST});
}

Mesh GarmentCollar(const Body& body, float height, float flare, float fromDegrees) {
    const auto point = [&](Coord2f at) {
        const float degrees = PaintMix(fromDegrees, LIMB_HALF.to, at.x);
        return body.trunk.GetPoint({SEAM_NECK, 0.45f + flare * at.y * at.y}, degrees) +
               AXIS_UP * PaintMix(-0.5f, height, at.y);
    };
    // Lit from above, as both sides of the collar are visible.
    return ShapeSurface({TRUNK_SIDES, 2}, point).OnBones({BONE_CHEST}).Changed([](MeshVertex& vertex) {
        vertex.normal = MathNormalize(vertex.normal * 0.6f + AXIS_UP);
    });
}

Mesh GarmentBoss(const Body& body, const LimbRow& where, Coord2f radii, uint32_t sides) {
    const Coord3f middle = body.trunk.GetPoint(where, 0);
    const Mesh boss = ShapeLoft({{middle - AXIS_FORWARD * 0.3f, {radii.x, radii.y}},
                                 {middle + AXIS_FORWARD * 0.25f, {radii.x, radii.y}},
                                 {middle + AXIS_FORWARD * 0.5f, {0.62f * radii.x, 0.62f * radii.y}},
                                 {middle + AXIS_FORWARD * 0.75f, 0}},
                                {.section = OutlineCircle(sides), .isCapped = false, .creaseRadians = 0.7f});
    return boss.OnBones(body.OnTrunk({.vertices = {{middle}}, .indices = {}}).vertices[0].bones);
}

Mesh GarmentMuffler(const Body& body, float thickness, float frill) {
    constexpr Coord2f ROLL[] = {
        {0.75f, -0.85f}, {1.25f, -0.2f}, {1.05f, 0.45f}, {0.45f, 0.85f}, {-0.15f, 0.6f}};
    const uint32_t sides = frill ? 2 * TRUNK_SIDES : TRUNK_SIDES;
    return ShapeGrid({sides, std::size(ROLL) - 1},
                     [&](uint32_t side, uint32_t row) {
                         const float degrees = LIMB_HALF.to * float(side) / float(sides);
                         const float out = ROLL[row].x * (thickness + frill * float(side % 2));
                         return MeshVertex{body.trunk.GetPoint({SEAM_NECK, out}, degrees) +
                                           AXIS_UP * (ROLL[row].y * std::min(thickness, 1.7f) -
                                                      0.5f * PaintStep(90, 180, degrees))};
                     })
        .Smoothed()
        .OnBones({BONE_CHEST});
}

Mesh GarmentCapelet(const Body& body, float hem, float lift, float fromDegrees, float dags) {
    constexpr uint32_t SIDES = 12, ROWS = 4;
    constexpr float TOP = 59.9f;
    const float shoulder = body.arm.origin.x, arm = body.arm.sections.Top().wide;
    const LimbSection neck = body.trunk.sections.Top();
    const float front = body.BySex(5.3f, 5.6f), back = body.BySex(-5.2f, -4.1f);
    const Limb cone = {
        {{46, shoulder + arm + 7, front + 0.6f, back - 1.2f},
         {53, shoulder + arm + 3.6f, front + 0.2f, back - 0.4f, 0, 2.3f},
         {57, shoulder + arm + 0.9f, body.BySex(4.1f, 3.2f), back + 0.1f, 0.25f, 2.5f},
         {58.7f, shoulder + 0.5f * arm, body.BySex(2.8f, 2.1f), back + 0.7f, body.BySex(0.65f, 0.35f), 2.4f},
         {TOP, neck.wide, neck.front, neck.back, neck.rise}}};
    const auto vertexAt = [&](uint32_t side, uint32_t row) {
        const float bottom = hem - dags * float(side % 2);
        const float heights[ROWS + 1] = {bottom, (hem + 57) / 2, 57, 58.7f, TOP};
        // Columns are closer together where the shoulder's curvature is highest.
        const float share = float(side) / SIDES, degrees = PaintMix(fromDegrees, LIMB_HALF.to, share);
        const Coord3f point =
            cone.GetPoint({heights[row], row == ROWS ? 0.1f : lift}, degrees) + AXIS_UP * (0.4f * lift);
        return MeshVertex{.position = point,
                          .bones = point.x > shoulder + 1   ? MeshBones{BONE_SHOULDER}
                                   : point.x > shoulder - 2 ? MeshBones{BONE_CHEST, BONE_SHOULDER}
                                                            : MeshBones{BONE_CHEST}};
    };
    return ShapeGrid({SIDES, ROWS}, vertexAt).Smoothed();
}

Mesh GarmentOnShoulder(const Body& body, const Mesh& mesh, float leanRadians) {
    return mesh.Scaled(body.BySex(1, 0.78f))
        .Turned(AXIS_FORWARD, -leanRadians)
        .Moved(body.arm.origin + At(0.4f, 0, 0))
        .OnBones({BONE_SHOULDER});
}

Coord3f GarmentGetBack(const Body& body, float x, float height, float lift) {
    return At(x, CurveAt(body.trunk.sections, 55).back - lift, height);
}

// From the waist down

Mesh GarmentSkirt(const Body& body, const GarmentSkirtDesc& skirt) {
    const Limb shape = GetSkirtShape(body, skirt.lift, skirt.flare);
    const float lowest = std::ranges::min(skirt.hem, {}, &Coord2f::y).y - skirt.dags;
    // Rows are at the heights where the bones change.
    TArray<float> heights = {lowest};
    if (skirt.lip) heights.Add(lowest + 2);
    for (const float height : {12.0f, BODY_KNEE, 29.0f, 36.5f, 40.0f, 43.0f, SEAM_WAIST})
        if (height > heights.Top() + 2) heights.Add(height);
    const Mesh mesh =
        ShapeGrid({skirt.sides, uint32_t(heights.Count() - 1)}, [&](uint32_t side, uint32_t row) {
            // In a stride, the cloth between the legs must stay on the inner side of the front leg.
            const float share = side == 1 ? 0.35f : float(side);
            const float degrees = PaintMix(skirt.arc.from, skirt.arc.to, share / float(skirt.sides));
            const float raised = CurveValue(skirt.hem, degrees) - skirt.dags * float(side % 2) - lowest;
            const float height = heights[row] + raised * std::max(43 - heights[row], 0.0f) / (43 - lowest);
            const float pleat = skirt.pleats * (side % 2 ? 1 : -0.3f) * PaintStep(42, lowest, height);
            return MeshVertex{shape.GetPoint({height, pleat + (row ? 0 : skirt.lip)}, degrees)};
        });
    return body.OnSkirt(skirt.arc.from < skirt.arc.to ? mesh.Smoothed() : mesh.InsideOut().Smoothed());
}

Mesh GarmentLegEnds(const Body& body) {
    return body.MakeLeg({{BODY_KNEE, 0}, {33, -1.5f}}).Where([](const Coord3f& middle) {
        return -middle.z < 30 || -middle.z > 43;
    });
}

Part GarmentRobe(const Body& body, const GarmentSkirtDesc& skirt, const Finish& cloth, Finish stockings) {
    const auto shaded = [cloth](const SurfacePoint& point) {
        PaintTexel texel = cloth(point);
        texel.color *= 0.22f;
        return texel;
    };
    Part part;
    part.dress.Add(GarmentLegEnds(body), std::move(stockings), 0.4f)
        .AddLined(GarmentSkirt(body, skirt), cloth, shaded);
    return part;
}

// On the limbs

Mesh GarmentCuff(const Body& body, float top, float flare, float lift) {
    constexpr float WRIST = BODY_WRIST + 0.4f;
    return body.arm.Band({{WRIST, lift}, {(WRIST + top) / 2, PaintMix(lift, flare, 0.3f)}, {top, flare}}, 8)
        .OnBones({BONE_FOREARM});
}

Mesh GarmentShaft(const Body& body, float bottom, float top, float lift, float flare) {
    LimbRows rows;
    for (const float up : {0.0f, 0.4f, 0.72f, 1.0f})
        rows.Add({PaintMix(bottom, top, up), lift + flare * up * up, -0.4f * flare * up * up});
    return body.leg.Band(rows, 10, LIMB_ROUND, lift).OnBones({BONE_CALF});
}

Part GarmentShoe(const Body& body, Finish finish, float lift) {
    Part part;
    part.dress.Add(body.MakeFoot({{0, lift}, {6.5f, lift + 0.15f}}),
                   FabricBelow(std::move(finish), FabricLeather(FABRIC_SOOT), 0.6f));
    return part;
}

// On the head

Mesh GarmentHeadband(float height, float width) {
    const Limb skull = {{{0, 3.55f, 3.6f, -4.55f, 0, 2.3f}}, HeadAt(0, 0, 0)};
    constexpr float TILT = -0.35f, LIFT = 1.25f;
    return skull
        .Band({{height - width / 2, LIFT, TILT}, {height + width / 2, LIFT - 0.15f * width, TILT}}, 8,
              LIMB_HALF, LIFT)
        .OnBones({BONE_HEAD});
}

Mesh GarmentDome(float lift) {
    return GetHelmShape()
        .Wrap({{6.5f, -0.7f}, {6.5f, lift + 0.15f}, {7.6f, lift + 0.1f}, {9, lift}, {10.2f, lift}, {11}}, 8,
              LIMB_HALF)
        .OnBones({BONE_HEAD});
}

Mesh GarmentNeckGuard(float bottom, float flare, float fromDegrees) {
    return GetHelmShape()
        .Wrap({{bottom, flare, 0.3f},
               {PaintMix(bottom, 6.8f, 0.4f), 0.2f * flare},
               {6.8f, -0.1f},
               {8.2f, -0.3f}},
              7, {fromDegrees, 180})
        .OnBones({BONE_HEAD});
}

Mesh GarmentHat(const Outline& profile, uint32_t sides) {
    return ShapeLathe(profile, sides).Scaled({1, 1.1f, 1}).Moved(HeadAt(0, -0.2f, 0)).OnBones({BONE_HEAD});
}

Mesh GarmentHood(const Coord3f& tip) {
    const Coord3f back = HeadAt(0, -4.7f, 5.4f);
    return ShapeLoft({{HeadAt(0, 3.9f, 3.6f), {3.75f, 5}},
                      {HeadAt(0, 2.2f, 4.1f), {4.65f, 6.2f}},
                      {HeadAt(0, -1.5f, 4.5f), {5, 6.7f}},
                      {back, {3.8f, 5.2f}},
                      {back + At(0, -1.4f, 0), {1.7f, 2.4f}},
                      {back + At(0, -2.2f, 0), 0}},
                     {.section = OutlineCircle(14), .isCapped = false, .creaseRadians = MATH_PI})
        .Warped([&](const Coord3f& at) {
            // The brim extends over the brow.
            const float jut = 1.2f * PaintStep(2, 4, at.y) * PaintStep(3, 9, -at.z - BODY_CHIN);
            return at + AXIS_FORWARD * jut + (tip - back - At(0, -2.2f, 0)) * PaintStep(-4.4f, -7.2f, at.y);
        })
        .Changed([](MeshVertex& vertex) {
            vertex.bones =
                -vertex.position.z > BODY_CHIN ? MeshBones{BONE_HEAD} : MeshBones{BONE_NECK, BONE_HEAD};
        });
}

// Ornaments

Mesh GarmentBlade(const Coord3f& root, const Coord3f& tip, float width, const Coord3f& across, float belly) {
    const Coord3f along = MathNormalize(tip - root);
    const float thick = std::min(0.3f * width, 0.4f);
    return ShapeLoft(
        {{root, {0.35f * width, 0.6f * thick}}, {PaintMix(root, tip, belly), {width, thick}}, {tip, 0}},
        {.section = OutlineCircle(4),
         .across = MathNormalize(across - along * MathDot(across, along)),
         .isCapped = false,
         .creaseRadians = 0.45f});
}

Mesh GarmentRod(const TArray<Coord3f>& path, float radius) {
    TArray<LoftRing> rings;
    for (const Coord3f& point : path) rings.Add({point, radius});
    const Coord3f along = MathNormalize(path[1] - path[0]);
    return ShapeLoft(
        rings, {.section = OutlineCircle(5),
                .steps = path.Count() > 2 ? 2u : 1u,
                .across = MathNormalize(MathCross(along, std::abs(along.y) < 0.8f ? AXIS_FORWARD : AXIS_X)),
                .creaseRadians = 1.4f});
}

Mesh GarmentBell(float size) {
    return ShapeLathe({{0, -2.25f},
                       {0.22f, -1.75f},
                       {1, -1.9f},
                       {0.7f, -1.35f},
                       {0.56f, -0.4f},
                       {0.3f, -0.1f},
                       {0, 0}},
                      8, 1.3f)
        .Scaled(size);
}
