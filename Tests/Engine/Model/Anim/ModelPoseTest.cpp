#include "Engine/Model/Anim/ModelPose.h"

#include <gtest/gtest.h>

#include <random>

#include "Engine/Model/Anim/ModelMatrix.h"

namespace {

constexpr int32_t LENGTH = 100'000;

TEST(ModelKeys, AreFoundAsByALinearSearch) {
    TArray<int32_t> times = {-10};
    for (int count = 2; count < 12; ++count) {
        times.Add(times.Top() + count);
        for (int32_t time = -12; time <= times.Top() + 2; ++time) {
            size_t last = 0;
            while (last + 1 < times.Count() && times[last + 1] <= time) ++last;
            ASSERT_EQ(ModelKeyFindIndex(times, time), last);
        }
    }
}

TEST(ModelKeys, HoldTheirEndsExactlyAndCutBytesOff) {
    const TModelTrack<float> floats = {{10, 20}, {1e8f, 0.1f}};
    EXPECT_EQ(ModelKeyValue(floats, 0), 1e8f);
    EXPECT_EQ(ModelKeyValue(floats, 20), 0.1f);
    const TModelTrack<uint32_t> colors = {{0, 10}, {0xFF0000FF, 0x65FF0100}};
    EXPECT_EQ(ModelKeyColor(colors, 5, 0.5f), 0x597F007Fu);

    const Coord4f halfway = QuatNlerp(QUAT_IDENTITY, {0, 0, -0.6f, -0.8f}, 0.5f);
    EXPECT_NEAR(halfway.z, 0.31623f, 1e-4f) << "the shorter arc";
    EXPECT_NEAR(halfway.w, 0.94868f, 1e-4f);

    const ModelMoment late = {7, (int64_t{1} << 31) + 5};
    EXPECT_EQ(late.For(floats, false), 3) << "loops go on after six hours";
    EXPECT_EQ(late.For(floats, true), 7);
}

// The plainest way to the same: each point goes up through its bone's ancestors, in doubles.
using Vector = TCoord3<double>;
using Quat = std::array<double, 4>;
struct Local {
    Vector translation;
    Quat rotation;
    Vector scale;
};

Vector Widen(const Coord3f& v) { return {v.x, v.y, v.z}; }
Vector Cross(const Vector& a, const Vector& b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

Local Mix(const Local& a, const Local& b, double f) {
    const double sign =
        std::inner_product(a.rotation.begin(), a.rotation.end(), b.rotation.begin(), 0.0) < 0 ? -1 : 1;
    Quat q;
    for (int i = 0; i < 4; ++i) q[i] = a.rotation[i] * (1 - f) + b.rotation[i] * f * sign;
    const double length = std::sqrt(std::inner_product(q.begin(), q.end(), q.begin(), 0.0));
    for (double& part : q) part /= length;
    return {a.translation * (1 - f) + b.translation * f, q, a.scale * (1 - f) + b.scale * f};
}

// All tracks of these skeletons have a key at each half of the sequence.
Local Sample(const ModelBone& bone, int32_t time) {
    const auto key = [&](size_t i) {
        const Coord4f q = bone.rotation.IsEmpty() ? QUAT_IDENTITY : bone.rotation.values[i];
        return Local{bone.translation.IsEmpty() ? Vector{} : Widen(bone.translation.values[i]),
                     {q.x, q.y, q.z, q.w},
                     bone.scale.IsEmpty() ? Vector{1, 1, 1} : Widen(bone.scale.values[i])};
    };
    const size_t first = time >= LENGTH / 2;
    return Mix(key(first), key(first + 1), time * 2.0 / LENGTH - static_cast<double>(first));
}

Vector Apply(const Local& local, const Vector& pivot, Vector p) {
    p -= pivot;
    p = {p.x * local.scale.x, p.y * local.scale.y, p.z * local.scale.z};
    const Vector axis = {-local.rotation[0], -local.rotation[1], -local.rotation[2]};
    p += Cross(axis, Cross(axis, p) + p * local.rotation[3]) * 2;
    return p + pivot + local.translation;
}

ModelSkeletonData MakeSkeleton(uint32_t seed) {
    std::mt19937 random(seed), shape(1);
    const auto any = [&] { return std::uniform_real_distribution<float>(-1, 1)(random); };
    ModelSkeletonData skeleton;
    for (uint32_t i = 0; i < 24; ++i) {
        ModelBone& bone = skeleton.bones.Emplace();
        bone.pivot = Coord3f{any(), any(), any()} * 10;
        bone.parent = i % 12 ? shape() % i : MODEL_NO_BONE;
        if (i % 5 == 1) bone.flags = MODEL_BONE_NO_SLOT;
        const uint32_t tracks = random();
        for (const int32_t time : {0, LENGTH / 2, LENGTH}) {
            const Coord3f axis = MathNormalize(Coord3f{any(), any(), any()}) * 0.6f;
            if (tracks & 1) bone.translation.Add(time, Coord3f{any(), any(), any()} * 5);
            if (tracks & 6) bone.rotation.Add(time, {axis.x, axis.y, axis.z, any() < 0 ? -0.8f : 0.8f});
            if (tracks % 5 == 0) bone.scale.Add(time, {1 + any() / 4, 1 + any() / 4, time ? 1.0f : 0.0f});
        }
    }
    return skeleton;
}

TEST(ModelPose, EqualsAWalkUpEachBonesParents) {
    const ModelSkeletonData own = MakeSkeleton(1), first = MakeSkeleton(2), second = MakeSkeleton(3);
    const ModelSkeletonData* const files[] = {&own, &first, &second};
    const ModelSequence sequences[] = {
        {1, 0, 0, LENGTH, 1, 0, {}}, {2, 1, 0, LENGTH, 1, 0, {}}, {3, 2, 0, LENGTH, 1, 0, {}}};
    const ModelRig rig = ModelRigFromSkeleton(own);
    const GrMatrix world = QuatToMatrix({0, 0, 0.6f, 0.8f}, {100, 200, -30});

    CModelPlayers players(sequences[0]);
    CModelPose pose;
    for (int frame = 0; frame < 30; ++frame) {
        if (frame == 10) players.Play(sequences[1], 0);
        if (frame == 12) players.AddLayers(sequences[2], std::array{1u, 4u}, 0.7f, 0);
        if (frame == 14) players.AddLayers(sequences[0], std::array{4u, 9u}, 0.4f, 0);
        players.Advance(frame ? 3'100 : 0, nullptr);
        pose.Compute(rig, files, players, world, {});

        const auto sample = [&](const ModelPlayer& player, uint32_t bone) {
            return Sample(files[player.sequence->fileIndex]->bones[bone], player.time);
        };
        const auto getLocal = [&](uint32_t bone) {
            Local local = sample(players.GetMain(), bone);
            for (const ModelLayerPlayer& layer : players.GetLayers())
                if (layer.bone == bone) local = Mix(local, sample(layer, bone), layer.weight);
            if (players.GetSecondWeight() == 0 ||
                std::ranges::count(players.GetLayers(), bone, &ModelLayerPlayer::bone))
                return local;
            return Mix(local, sample(players.GetSecond(), bone), players.GetSecondWeight());
        };
        const TArray<ModelBone>& bones = files[players.GetMain().sequence->fileIndex]->bones;
        for (uint32_t i = 0, slot = 0; i < bones.Count(); ++i) {
            constexpr Coord3f point = {3, -4, 5};
            Vector p = Widen(point);
            for (uint32_t bone = i; bone != MODEL_NO_BONE; bone = bones[bone].parent)
                p = Apply(getLocal(bone), Widen(bones[bone].pivot), p);
            const Coord3f expected = world.Point({float(p.x), float(p.y), float(p.z)});
            EXPECT_LT(MathLength(pose.GetFrame(i, point - bones[i].pivot).GetTranslation() - expected),
                      0.05f);
            if (bones[i].flags & MODEL_BONE_NO_SLOT) continue;
            ASSERT_LT(MathLength(pose.GetSlots()[slot++].Point(point) - expected), 0.05f)
                << frame << " " << i;
        }
    }
}

TEST(ModelPose, BillboardsKeepTheirPlaceAndSizeButNotTheirParentsTurn) {
    ModelSkeletonData skeleton;
    skeleton.bones.Emplace().pivot = {10, 0, 0};
    skeleton.bones[0].flags = MODEL_BONE_BILLBOARD | MODEL_BONE_BILLBOARD_UPRIGHT;
    const ModelSkeletonData* const files[] = {&skeleton};
    const ModelSequence still = {1, 0, 0, 0, 0, 0, {}};
    const GrMatrix quarter = GrMatrixFromRows({0, -1, 0, 0}, {1, 0, 0, 0}, {0, 0, 1, 0});
    CModelPose pose;
    pose.Compute(ModelRigFromSkeleton(skeleton), files, CModelPlayers(still), ModelMatrixScale(quarter, 2),
                 {.upright = quarter * quarter});
    EXPECT_EQ(pose.GetSlots()[0].Point({11, 0, 3}), (Coord3f{-2, 20, 6}));
}

TEST(ModelPose, TexturesScaleAboutTheirMiddleOnEitherClock) {
    ModelTexAnimation animation = {
        1, 0, {0.5f, 0.5f, 0}, {{0, 1000}, {{0, 0, 0}, {1, 0, 0}}}, {{0, 500}, {{2, 2, 1}, {2, 2, 1}}}};
    const ModelSequence sequence = {1, 0, 500, 1000, 0, 0, {}};
    const CModelPlayers players(sequence);
    EXPECT_EQ(ModelPoseTexAnimation(animation, players, 7250, false).Point({1, 0.5f, 0}),
              (Coord3f{2, 0.5f, 0}));
    animation.flags = MODEL_TEX_ANIMATION_GLOBAL_CLOCK;
    EXPECT_EQ(ModelPoseTexAnimation(animation, players, 7250, false).Point({1, 0.5f, 0}),
              (Coord3f{1.75f, 0.5f, 0}));
    EXPECT_EQ(ModelPoseTexAnimation(animation, players, 7250, true).Point({1, 1, 0}),
              (Coord3f{1.75f, -0.5f, 0}));
}

TEST(ModelPose, AVisibilityTrackShowsOnlyWhileItsControllerDoes) {
    const ModelVisibilityTrack tracks[] = {{31, 1, {0, 100, 200}}, {0, 1, {0, 250}}, {31, 1, {}}};
    uint32_t mask = ~0u;
    for (const auto& [time, bits] : {std::pair{50, 0b011u}, {150, 0b000u}, {220, 0b011u}, {300, 0b001u}}) {
        mask = ModelPoseVisibility(tracks, time, mask);
        EXPECT_EQ(mask, ~0b111u | bits) << time;
    }
    EXPECT_EQ(ModelPoseVisibility({}, 0, mask), ~0u);
}

}  // namespace
