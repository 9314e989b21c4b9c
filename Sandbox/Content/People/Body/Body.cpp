// The body's proportions, and its skeleton.
#include "Sandbox/Content/People/Body/Body.h"

#include "Sandbox/Content/Gait/Gait.h"
#include "Sandbox/Content/People/PeopleFiles.h"

namespace {

constexpr float ARM_SPREAD = 36 * TURN_DEGREE;

constexpr struct {
    LimbSection man, woman;
} TRUNK[] = {
    {{36.5f, 6.9f, 2.9f, -3.9f}, {36.5f, 7.0f, 2.5f, -4.0f}},
    {{40, 6.6f, 3.6f, -4.6f, 0, 2.3f}, {40, 6.6f, 3.0f, -4.8f, 0, 2.2f}},
    {{43, 5.9f, 3.7f, -3.8f, 0, 2.3f}, {43, 5.5f, 3.0f, -3.6f, 0, 2.1f}},
    {{SEAM_WAIST, 5.4f, 3.7f, -3.1f, 0, 2.3f}, {SEAM_WAIST, 4.4f, 2.9f, -2.5f}},
    {{48, 5.8f, 4.0f, -3.3f, 0, 2.3f}, {48, 4.1f, 3.0f, -2.3f}},
    {{51, 6.7f, 4.5f, -4.0f, 0, 2.4f}, {51, 4.8f, 3.4f, -2.8f, 0, 2.2f}},
    {{53.3f, 7.2f, 4.8f, -4.5f, 0, 2.5f}, {53.3f, 5.3f, 3.6f, -3.3f, 0, 2.3f}},
    {{55.3f, 7.3f, 4.5f, -4.7f, 0, 2.5f}, {55.3f, 5.4f, 3.2f, -3.5f, 0, 2.4f}},
    {{57, 7.1f, 3.6f, -4.5f, 0.3f, 2.4f}, {57, 5.4f, 2.4f, -3.4f, 0.2f, 2.3f}},
    {{58.3f, 6.2f, 2.5f, -3.9f, 0.8f}, {58.3f, 4.8f, 1.7f, -3.0f, 0.35f}},
    {{SEAM_NECK, 2.8f, 1.7f, -3.1f, 1.1f}, {SEAM_NECK, 1.95f, 1.15f, -2.4f, 0.6f}},
};

constexpr LimbSection ARM[] = {
    {-26.5f, 0.45f, 1.8f, -1.7f, 0, 3},
    {-25.4f, 0.8f, 2.0f, -1.9f, 0, 3},
    {-23.4f, 1.05f, 1.85f, -1.7f, 0, 2.5f},
    {BODY_WRIST, 1.05f, 1.3f, -1.3f},
    {SEAM_FOREARM, 1.65f, 1.8f, -1.7f},
    {-14.3f, 2.1f, 2.15f, -2.05f},
    {BODY_ELBOW, 1.8f, 1.7f, -1.95f},
    {-10, 1.9f, 1.95f, -2.0f},
    {-7.5f, 2.2f, 2.65f, -2.5f},
    {-5, 2.25f, 2.5f, -2.6f},
    {-2.5f, 2.7f, 2.75f, -2.75f},
};

constexpr LimbSection LEG[] = {
    {0, 2.15f, 7.7f, -2.1f, 0, 2.6f}, {1.1f, 2.2f, 7.6f, -2.3f, 0, 2.5f}, {2, 2.0f, 6.1f, -2.25f, 0, 2.3f},
    {2.9f, 1.65f, 3.5f, -2.0f},       {4.2f, 1.45f, 1.8f, -1.7f},         {6.5f, 1.35f, 1.3f, -1.55f},
    {10, 1.75f, 1.4f, -2.1f},         {SEAM_CALF, 2.35f, 1.7f, -3.0f},    {16.5f, 2.45f, 1.85f, -3.15f},
    {19, 2.1f, 1.95f, -2.2f},         {BODY_KNEE, 2.15f, 2.45f, -1.85f},  {23, 2.35f, 2.5f, -2.0f},
    {26.5f, 2.9f, 3.15f, -2.6f},      {30, 3.25f, 3.5f, -3.15f},          {33.5f, 3.4f, 3.45f, -3.6f},
};

LimbSection Thickened(LimbSection section, float by) {
    section.wide *= by, section.front *= by, section.back *= by;
    return section;
}

}  // namespace

Body::Body(const BodyBuild& desc) : build(desc) {
    for (const auto& [man, woman] : TRUNK) trunk.sections.Add(LimbMix(man, woman, build.feminine));
    trunk.relief = [bust = BySex(0.45f, 2.1f),
                    middle = Coord2f{BySex(3, 2.3f), BySex(54, 53.1f)}](Coord2f at) {
        return bust * LimbBump(at, middle, {2.3f, at.y < middle.y ? 1.6f : 2.4f});
    };

    arm.origin = At(BySex(7.9f, 5.9f), -0.6f, BODY_SHOULDER);
    arm.turn = TurnAbout(AXIS_FORWARD, ARM_SPREAD);
    for (const LimbSection& section : ARM)
        arm.sections.Add(Thickened(section, build.girth * BySex(1, 0.75f)));

    leg.origin = At(3.6f, 0, 0);
    for (const LimbSection& section : LEG) {
        const float slender =
            CurveValue({{2, 0.84f}, {6, 0.78f}, {16, 0.88f}, {BODY_KNEE, 0.86f}, {28, 1}, {33.5f, 1.02f}},
                       section.along);
        leg.sections.Add(Thickened(section, build.girth * BySex(1, slender)));
    }
}

TArray<ModelBoneDesc> Body::GetBones() const {
    const auto onArm = [&](float along, float x = 0, float y = 0) { return arm.Place(At(x, y, along)); };
    const auto onLeg = [&](float height, float y = 0) { return leg.Place(At(0, y, height)); };
    const ModelBoneDesc middle[] = {{},
                                    {BONE_ROOT, At(0, 0, BODY_HIP)},
                                    {BONE_PELVIS, At(0, -0.5f, 45)},
                                    {BONE_WAIST, At(0, -0.5f, 50.5f)},
                                    {BONE_CHEST, At(0, -0.8f, 59.8f)},
                                    {BONE_NECK, At(0, -0.5f, 63)},
                                    {BONE_HEAD, At(0, -0.2f, 64.8f)},
                                    {BONE_HEAD, At(0, -4.8f, 67)},
                                    {BONE_HAIR, At(0, -6.5f, 61)}};
    const ModelBoneDesc rightArm[] = {{BONE_CHEST, At(1.5f, -0.6f, 57)},
                                      {BONE_COLLAR, onArm(0)},
                                      {BONE_COLLAR, onArm(0)},
                                      {BONE_ARM, onArm(BODY_ELBOW)},
                                      {BONE_ARM, onArm(BODY_ELBOW)},
                                      {BONE_FOREARM, onArm(SEAM_FOREARM, BySex(2.8f, 2.3f))},
                                      {BONE_FOREARM, onArm(BODY_WRIST)},
                                      {BONE_HAND, onArm(BODY_KNUCKLES + 0.3f, -1.25f)},
                                      {BONE_HAND, onArm(-22.8f, -0.3f, 0.9f)},
                                      {BONE_HAND, onArm(BODY_KNUCKLES)},
                                      {BONE_FINGERS, onArm(BODY_KNUCKLES - 1.8f)}};
    const ModelBoneDesc rightLeg[] = {{BONE_PELVIS, onLeg(BODY_HIP)},  {BONE_PELVIS, onLeg(BODY_HIP)},
                                      {BONE_THIGH, onLeg(BODY_KNEE)},  {BONE_THIGH, onLeg(BODY_KNEE)},
                                      {BONE_THIGH, onLeg(BODY_KNEE)},  {BONE_CALF, onLeg(BODY_ANKLE)},
                                      {BONE_FOOT, onLeg(0, BODY_BALL)}};

    TArray<ModelBoneDesc> bones(middle);
    for (const auto limb :
         {std::span<const ModelBoneDesc>(rightArm), std::span<const ModelBoneDesc>(rightLeg)}) {
        bones.Append(limb);
        for (const auto& [parent, pivot, flags] : limb)
            bones.Add({BoneOnLeft(parent), {-pivot.x, pivot.y, pivot.z}});
    }
    for (ModelBoneDesc& bone : std::span(bones).subspan(1))
        bone.pivot = BodyGetGrown(*this, bone.pivot, {bone.parent});
    return bones;
}

TArray<ModelPointDesc> Body::GetPoints() const {
    const TArray<ModelBoneDesc> bones = GetBones();
    const auto pivotOf = [&](uint32_t bone) { return ModelSpot{bones[bone].pivot, bone}; };
    return {{PEOPLE_POINT_RIGHT_HAND, pivotOf(BONE_GRIP)},
            {PEOPLE_POINT_LEFT_HAND, pivotOf(BoneOnLeft(BONE_GRIP))},
            {PEOPLE_POINT_SHIELD, pivotOf(BoneOnLeft(BONE_SHIELD))},
            {GAIT_POINT_HEAD, {At(0, 0, BODY_CHIN + 5.5f), BONE_HEAD}},
            {GAIT_POINT_BODY, {At(0, 0, 54), BONE_CHEST}},
            {PEOPLE_POINT_RIGHT_FOOT, {leg.Place(At(0, 1.5f, 0)), BONE_FOOT}},
            {PEOPLE_POINT_LEFT_FOOT, {leg.Place(At(-2 * leg.origin.x, 1.5f, 0)), BoneOnLeft(BONE_FOOT)}},
            {PEOPLE_POINT_GROUND}};
}
