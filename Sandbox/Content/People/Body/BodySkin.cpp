// The meshes of the body's four parts, their bones, and their seams.
#include "Sandbox/Content/Paint/Color.h"
#include "Sandbox/Content/People/Body/Body.h"

namespace {

constexpr float MIDDLE = 0.01f;  // vertices closer than this to x = 0 belong to both halves

// The cells that are missing in the trunk for the arm, and the vertices around them, beginning at the armpit.
constexpr TRect<uint32_t> ARMHOLE_CELLS = {3, 4, 5, 7};
constexpr Coord2u ARMHOLE[ARM_SIDES] = {{4, 4}, {3, 4}, {3, 5}, {3, 6}, {3, 7},
                                        {4, 7}, {5, 7}, {5, 6}, {5, 5}, {5, 4}};

// A vertex gets the bones of the first zone whose top is above it.
struct Zone {
    float top;
    MeshBones bones;
};
MeshBones FindZone(std::initializer_list<Zone> zones, float along) {
    return std::ranges::find_if(zones, [&](const Zone& zone) { return along < zone.top; })->bones;
}

MeshBones GetArmBones(float along) {
    return FindZone({{BODY_WRIST - 0.7f, {BONE_HAND}},
                     {BODY_WRIST + 0.7f, {BONE_FOREARM, BONE_HAND}},
                     {BODY_ELBOW - 1.2f, {BONE_FOREARM}},
                     {BODY_ELBOW + 1.2f, {BONE_ELBOW}},
                     {-4, {BONE_ARM}},
                     {-2, {BONE_SHOULDER, BONE_ARM}},
                     {INFINITY, {BONE_SHOULDER}}},
                    along);
}

// The rings of a part. At seams they lie on the skin.
LimbRows Fitted(std::initializer_list<float> alongs, const LimbRows& fit) {
    LimbRows rows;
    for (const float along : alongs) {
        const bool isSeam =
            along == SEAM_CALF || along == SEAM_WAIST || along == SEAM_NECK || along == SEAM_FOREARM;
        rows.Add({along, isSeam ? 0 : CurveAt(fit, along).lift});
    }
    return rows;
}

float AroundTrunk(uint32_t side) { return LIMB_HALF.to * float(side) / TRUNK_SIDES; }
float Around(uint32_t side, uint32_t sides) {
    return PaintMix(LIMB_ROUND.from, LIMB_ROUND.to, float(side) / float(sides));
}
uint32_t CountCells(const LimbRows& rows) { return static_cast<uint32_t>(rows.Count() - 1); }

}  // namespace

BodyChest Body::MakeChest(const LimbRows& trunkFit, const LimbRows& armFit) const {
    const LimbRows rows =
        Fitted({SEAM_WAIST, 48, 50.4f, 51.9f, 53.3f, 55.3f, 57, 58.3f, SEAM_NECK}, trunkFit);
    Mesh chest = OnTrunk(ShapeGrid({TRUNK_SIDES, CountCells(rows)}, [&](uint32_t side, uint32_t row) {
        return MeshVertex{trunk.GetPoint(rows[row], AroundTrunk(side))};
    }));
    const auto rimAt = [&](uint32_t side) -> MeshVertex& {
        const Coord2u at = ARMHOLE[side % ARM_SIDES];
        return chest.vertices[at.y * (TRUNK_SIDES + 1) + at.x];
    };
    for (uint32_t side = 0; side < ARM_SIDES; ++side)
        if (ARMHOLE[side].y > ARMHOLE_CELLS.y0) rimAt(side).bones = {BONE_CHEST, BONE_SHOULDER};
    constexpr uint32_t CORNERS = 6;  // of a cell's two triangles
    for (uint32_t row = ARMHOLE_CELLS.y1; row-- > ARMHOLE_CELLS.y0;)
        chest.indices.RemoveAt(CORNERS * (row * TRUNK_SIDES + ARMHOLE_CELLS.x0),
                               CORNERS * ARMHOLE_CELLS.Width());

    // Two rings on the shoulder connect the arm with the hole.
    constexpr uint32_t BRIDGE = 3;
    const LimbRows armRows = Fitted({SEAM_FOREARM, -14.3f, BODY_ELBOW, -9.6f, -7.3f, -5, -3}, armFit);
    const Mesh sleeve =
        ShapeGrid({ARM_SIDES, CountCells(armRows) + BRIDGE}, [&](uint32_t side, uint32_t row) {
            const uint32_t own = std::min(row, CountCells(armRows));
            const Coord3f point = arm.GetPoint(armRows[own], Around(side, ARM_SIDES));
            if (row == own) return MeshVertex{.position = point, .bones = GetArmBones(armRows[row].along)};
            if (row == own + BRIDGE) return rimAt(side);
            const Coord3f out = PaintMix(point, rimAt(side).position, float(row - own) / BRIDGE) - arm.origin;
            const float radius =
                arm.sections.Top().wide * (row == own + 1 ? 1.05f : 0.8f) + armRows.Top().lift;
            return MeshVertex{.position = arm.origin + out * std::max(radius / MathLength(out), 1.0f),
                              .bones = {BONE_SHOULDER}};
        });
    const Mesh whole = (chest + sleeve).Smoothed();
    return {whole.GetChart(0), whole.GetChart(1)};
}

Mesh Body::MakeHand(float lift) const {
    Mesh hand =
        OnArm(arm.Wrap(Fitted({-26.5f, -25.4f, -23.4f, BODY_WRIST, SEAM_FOREARM}, {{0, lift}}), ARM_SIDES));
    const float size = arm.sections[0].front / 1.8f, thick = 0.5f * size + lift / 2;
    const LoftStyle style = {.section = OutlineCircle(5), .isCapped = false, .creaseRadians = MATH_PI};
    const auto at = [&](float x, float y, float along) { return arm.Place(At(x * size, y * size, along)); };

    // The position and the length of each finger.
    for (const auto [y, length] : {Coord2f{1.42f, 3.6f}, {0.48f, 3.9f}, {-0.46f, 3.6f}, {-1.36f, 2.9f}}) {
        const float tip = BODY_KNUCKLES - length * BySex(1, 0.92f);
        hand += ShapeLoft(
            {{at(0.05f, y, BODY_KNUCKLES + 0.3f), thick * 1.25f, {BONE_HAND, BONE_FINGERS}},
             {at(0, y * 1.06f, BODY_KNUCKLES - 1.8f), thick * 1.08f, {BONE_FINGERS, BONE_FINGERTIPS}},
             {at(0, y * 1.08f, tip + 0.3f), thick * 0.85f, {BONE_FINGERTIPS}},
             {at(0, y * 1.08f, tip), 0, {BONE_FINGERTIPS}}},
            style);
    }
    hand += ShapeLoft({{at(-0.2f, 0.6f, -22.3f), thick * 1.5f, {BONE_HAND}},
                       {at(-0.65f, 1.9f, -23.8f), thick * 1.6f, {BONE_THUMB}},
                       {at(-0.95f, 2.7f, -25), thick * 1.2f, {BONE_THUMB}},
                       {at(-1.1f, 2.95f, -26.2f), thick, {BONE_THUMB}},
                       {at(-1.1f, 3, -26.55f), 0, {BONE_THUMB}}},
                      style);
    return hand.Smoothed();
}

Mesh Body::MakeLeg(const LimbRows& fit) const {
    constexpr float CROTCH = 36.5f;
    constexpr uint32_t INNER_SIDES =
        (LEG_SIDES - TRUNK_SIDES) / 2;  // in front and behind: the trunk doesn't have them
    const LimbRows rows = Fitted(
        {SEAM_CALF, 16.5f, 18.8f, BODY_KNEE, 23.2f, 26.5f, 30, 33.5f, CROTCH, 40, 43, SEAM_WAIST}, fit);
    const Mesh grid = ShapeGrid({LEG_SIDES, CountCells(rows)}, [&](uint32_t side, uint32_t index) {
        const LimbRow& row = rows[index];
        if (row.along < CROTCH) return MeshVertex{leg.GetPoint(row, Around(side, LEG_SIDES))};
        const uint32_t outer = std::clamp(side, INNER_SIDES, LEG_SIDES - INNER_SIDES);
        const Coord3f point = trunk.GetPoint(row, AroundTrunk(outer - INNER_SIDES));
        if (side == outer || row.along > CROTCH) return MeshVertex{point};
        return MeshVertex{side % LEG_SIDES ? At(0, point.y * 0.6f, CROTCH - 0.9f)
                                           : At(0, -0.3f, CROTCH - 1.2f)};
    });
    return OnLeg(grid.Where([](const Coord3f& middle) { return middle.x > MIDDLE; })).Smoothed();
}

Mesh Body::MakeFoot(const LimbRows& fit) const {
    const LimbRows rows = Fitted({0, 1.1f, 2, 2.9f, 4.2f, 6.5f, 10, SEAM_CALF}, fit);
    const Mesh sole = ShapeGrid({LEG_SIDES / 2, 1}, [&](uint32_t side, uint32_t isInner) {
        const float degrees = LIMB_HALF.to * float(side) / (LEG_SIDES / 2);
        return MeshVertex{leg.GetPoint(rows[0], isInner ? -degrees : degrees)};
    });
    return OnLeg(leg.Wrap(rows, LEG_SIDES).Smoothed() + sole.InsideOut().Smoothed());
}

Mesh Body::OnTrunk(const Mesh& mesh) const {
    return mesh.Changed([](MeshVertex& vertex) {
        vertex.bones = FindZone({{44, {BONE_PELVIS}},
                                 {47.2f, {BONE_PELVIS, BONE_WAIST}},
                                 {49.5f, {BONE_WAIST}},
                                 {51.2f, {BONE_WAIST, BONE_CHEST}},
                                 {INFINITY, {BONE_CHEST}}},
                                -vertex.position.z);
    });
}

Mesh Body::OnArm(const Mesh& mesh) const {
    return mesh.Changed(
        [&](MeshVertex& vertex) { vertex.bones = GetArmBones(arm.GetAlong(vertex.position)); });
}

Mesh Body::OnLeg(const Mesh& mesh) const {
    return mesh.Changed([](MeshVertex& vertex) {
        const auto [x, y, z] = vertex.position;
        vertex.bones =
            FindZone({{3.4f, {y > BODY_BALL ? BONE_TOES : BONE_FOOT}},
                      {5.2f, {BONE_CALF, BONE_FOOT}},
                      {BODY_KNEE - 1.4f, {BONE_CALF}},
                      {BODY_KNEE + 1.4f, {BONE_KNEE}},
                      {32, {BONE_THIGH}},
                      {35, {BONE_HIP, BONE_THIGH}},
                      {38.5f, {x < MIDDLE ? BONE_PELVIS : BONE_HIP}},
                      {41.5f, x < MIDDLE ? MeshBones{BONE_PELVIS} : MeshBones{BONE_PELVIS, BONE_HIP}},
                      {44, {BONE_PELVIS}},
                      {INFINITY, {BONE_PELVIS, BONE_WAIST}}},
                     -z);
    });
}

Mesh Body::OnSkirt(const Mesh& mesh) const {
    return OnLeg(mesh).Changed([](MeshVertex& vertex) {
        const float height = -vertex.position.z;
        if (height > BODY_HIP) return;
        // Behind the legs, cloth that followed them completely would fold through itself.
        const bool isBehind = vertex.position.y < -3;
        MeshBones& bones = vertex.bones;
        bones = FindZone({{15, {BONE_HEM}},
                          {BODY_KNEE + 2, {BONE_THIGH, BONE_HEM}},
                          {35, {isBehind ? BONE_HIP : BONE_THIGH}},
                          {INFINITY, {BONE_HIP}}},
                         height);
        if (std::abs(vertex.position.x) < MIDDLE)
            bones = bones.count == 1
                        ? MeshBones{bones.ids[0], BoneOnLeft(bones.ids[0])}
                        : MeshBones{BONE_THIGH, BONE_HEM, BoneOnLeft(BONE_THIGH), BoneOnLeft(BONE_HEM)};
    });
}

Mesh Body::Sewn(const Mesh& mesh) const {
    Mesh seams = OnTrunk(trunk.Wrap({{SEAM_WAIST}, {SEAM_NECK}}, TRUNK_SIDES, LIMB_HALF));
    for (uint32_t side = 0; side < ARM_SIDES; ++side)
        seams.vertices.Add(
            {.position = arm.GetPoint({SEAM_FOREARM}, Around(side, ARM_SIDES)), .bones = {BONE_FOREARM}});
    for (uint32_t side = 0; side < LEG_SIDES; ++side)
        seams.vertices.Add(
            {.position = leg.GetPoint({SEAM_CALF}, Around(side, LEG_SIDES)), .bones = {BONE_CALF}});
    seams += BodyMirror(seams);

    return mesh.Changed([&](MeshVertex& vertex) {
        const auto found = std::ranges::find_if(seams.vertices, [&](const MeshVertex& stitch) {
            return MathLength(stitch.position - vertex.position) < MIDDLE;
        });
        if (found == seams.vertices.end()) return;
        vertex.seam = static_cast<uint32_t>(found - seams.vertices.begin()) + 1;
        vertex.position = found->position;
        vertex.bones = found->bones;
    });
}

Coord3f BodyGetGrown(const Body& body, const Coord3f& position, const MeshBones& bones) {
    constexpr float HEAD_GROWTH = 0.14f, HAND_GROWTH = 0.16f;
    constexpr Coord3f SKULL = At(0, -0.5f, BODY_CHIN + 2);
    const auto isOf = [](uint32_t first, uint32_t last) {
        return [=](uint32_t bone) { return bone >= first && bone <= last; };
    };
    const auto getShare = [&](auto&& moves) {
        return float(std::ranges::count_if(bones.Get(), moves)) / float(bones.count);
    };
    const float side = position.x < 0 ? -1 : 1;
    const Coord3f wrist = body.arm.Place(At(0, 0, BODY_WRIST));
    const float hand = getShare(isOf(BONE_HAND, BONE_FINGERTIPS)) +
                       getShare(isOf(BoneOnLeft(BONE_HAND), BoneOnLeft(BONE_FINGERTIPS)));
    return position + (position - SKULL) * (HEAD_GROWTH * getShare(isOf(BONE_HEAD, BONE_HAIR_TIP))) +
           (position - Coord3f{side * wrist.x, wrist.y, wrist.z}) * (HAND_GROWTH * hand);
}

Mesh Body::Grown(const Mesh& mesh) const {
    return mesh.Changed(
        [&](MeshVertex& vertex) { vertex.position = BodyGetGrown(*this, vertex.position, vertex.bones); });
}

Mesh BodyMirror(const Mesh& half) {
    return half.Mirrored().Changed([](MeshVertex& vertex) {
        if (std::abs(vertex.position.x) < MIDDLE) return;
        for (uint8_t& bone : std::span(vertex.bones.ids).first(vertex.bones.count))
            bone = static_cast<uint8_t>(BoneOnLeft(bone));
    });
}
