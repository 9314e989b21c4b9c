// Emotes, idle movements, and actions while kneeling or with raised arms.
#include "Sandbox/Content/People/Motion/Pose.h"

namespace {

Pose WithArms(Pose pose, const ArmPose& both) {
    pose.leftArm = pose.rightArm = both;
    return pose;
}

// Moves into a pose, slowly on to another, and back.
TArray<Pose> Held(const Pose& rest, const Pose& first, const Pose& last, float seconds) {
    return {rest, first.At(0.65f), last.At(0.65f + seconds), rest.At(1.4f + seconds)};
}

TArray<Pose> Bowing(const Pose& rest) {
    Pose flourish = rest, low = rest;
    flourish.back.bend = -8;
    flourish.rightArm = {.forward = 45, .out = 62, .elbow = 40, .roll = 50, .fist = 0.1f};
    low.hips = {0, -5, -2.5f}, low.pelvis.bend = 30, low.back = {28}, low.head = {62};
    low.rightArm = {.forward = 30, .out = 8, .elbow = 105, .twist = -70, .fist = 0.1f};
    low.leftArm = {.forward = -35, .out = 42, .elbow = 12, .fist = 0.1f};
    return {rest, flourish.At(0.4f), low.At(0.95f), low.At(1.5f), rest.At(2.3f)};
}

TArray<Pose> Cheering(const Pose& rest) {
    Pose dip = WithArms(rest, {.forward = 30, .out = 35, .elbow = 120, .twist = 20, .fist = 1});
    dip.hips.z = -6, dip.back.bend = 16, dip.head.bend = 8;
    Pose leap = WithArms(rest, {.forward = 50, .out = 142, .elbow = 16, .twist = 60, .fist = 1});
    leap.hips.z = 8, leap.back.bend = -14, leap.head.bend = -24;
    for (FootPose* foot : {&leap.leftFoot, &leap.rightFoot}) foot->lift = 7, foot->pitch = 45;
    Pose proud = WithArms(rest, leap.leftArm);
    proud.back.bend = -10, proud.head.bend = -14;
    return {rest,          dip.At(0.3f),   leap.At(0.58f), dip.At(0.86f), leap.At(1.14f),
            dip.At(1.42f), proud.At(1.7f), proud.At(2),    rest.At(2.6f)};
}

void AddIdling(const Body& body, const std::function<void(const char*, const TArray<Pose>&)>& add) {
    const Pose rest = PoseAtEase(body);
    const auto tipped = [](Pose pose, const Attitude& head, float lean = 0) {
        pose.head = head, pose.back.lean += lean;
        return pose;
    };
    const Pose covering = PoseHolding(body, rest, {}, Hold{At(0.5f, 7.5f, 62), At(-1, 0, 0.2f)});
    add("yawn", Held(rest, tipped(covering, {-14}), tipped(covering, {-22, 6}), 1.1f));

    const Pose akimbo = WithArms(rest, {.forward = -18, .out = 44, .elbow = 98, .twist = -72, .fist = 1});
    add("bored", Held(rest, tipped(akimbo, {-6, 5, -35}), tipped(akimbo, {-12, -5, 30}), 2.6f));

    Pose reaching = WithArms(rest, {.forward = 40, .out = 150, .elbow = 30, .twist = 60, .fist = 0.8f});
    reaching.back.bend = -16;
    add("stretc", Held(rest, tipped(reaching, {-20, -8}, -16), tipped(reaching, {-20, 8}, 14), 1.6f));

    const Pose musing =
        PoseHolding(body, rest, Hold{At(3, 8, 46), AXIS_UP}, Hold{At(1, 7, 58), At(-0.6f, -0.6f, 0.3f)});
    add("ponder", Held(rest, tipped(musing, {10, 6, 8}), tipped(musing, {-8, -6, -14}), 2.4f));

    const auto brushing = [&](float height) {
        return tipped(PoseHolding(body, rest, {}, Hold{At(-6, 6, height), AXIS_UP}), {22, 0, -35});
    };
    const Pose high = brushing(55), low = brushing(47);
    add("primp", {rest, high.At(0.6f), low.At(0.85f), high.At(1.15f), low.At(1.4f), rest.At(2.1f)});

    Pose asleep = tipped(rest, {42, 10});
    asleep.back.bend = 14;
    add("nodoff", {rest, asleep.At(2.2f), asleep.At(3), tipped(rest, {-12, 0, 15}).At(3.2f), rest.At(4)});
}

// On the right knee.
Pose Kneeling(const Body& body) {
    Pose pose = PoseOnGuard(body);
    pose.hips = {0, -3, -19}, pose.pelvis = {12, 0, 8}, pose.back = {26, 0, -8}, pose.head = {30};
    pose.rightFoot = {.out = 1, .ahead = -17, .pitch = 68, .splay = 4};
    pose.leftFoot.ahead = 10;
    return WithArms(pose, {.forward = 58, .out = 16, .elbow = 28, .roll = -70, .flex = 35, .fist = 0.15f});
}

Pose Stooping(const Body& body) {
    Pose pose = PoseAtEase(body);
    pose.hips = {0, -7, -17}, pose.pelvis.bend = 42, pose.back = {38, 8, -18}, pose.head = {48};
    pose.leftArm = {.forward = 35, .out = 34, .elbow = 70};
    pose.rightArm = {.forward = 88, .out = 14, .elbow = 10, .fist = 0.1f};
    return pose;
}

Pose Imploring(const Body& body) {
    Pose pose = WithArms(PoseOnGuard(body),
                         {.forward = 75, .out = 112, .elbow = 28, .twist = 40, .flex = 30, .fist = 0.05f});
    pose.hips.z = -0.8f, pose.back = {-18, 0, -20}, pose.head = {-28}, pose.hair.bend = 25;
    return pose;
}

}  // namespace

TArray<Pose> PoseLookingAround(const Pose& standing) {
    Pose left = standing, right = standing;
    left.head = {-4, 0, -52}, left.back.twist -= 9, left.hips.x -= 0.8f;
    right.head = {3, 3, 44}, right.back.twist += 7, right.hips.x += 0.6f;
    return {standing, left.At(0.6f), left.At(1.3f), right.At(2.1f), right.At(2.9f), standing.At(3.6f)};
}

void PoseAddGestures(const Body& body, TArray<ModelSequenceDesc>& sequences) {
    const auto emote = [&](const char* name, const TArray<Pose>& keys) {
        sequences.Add(PoseSequence(body, GaitSequenceId(name, GAIT_EMOTE), keys));
    };
    const auto once = [&](const char* name, const TArray<Pose>& keys) {
        sequences.Add(PoseSequence(body, GaitSequenceId(name), keys));
    };
    // The action happens at the third key.
    const auto act = [&](const char* name, const TArray<Pose>& keys) {
        sequences.Add(PoseSequence(body, GaitSequenceId(name), keys, {{GAIT_EVENT_STRIKE, keys[2].seconds}}));
    };
    const auto loop = [&](const char* name, const Pose& pose) {
        sequences.Add(PoseCycle(body, {GaitSequenceId(name), 2.4f},
                                [&](float phase) { return PoseBreathing(pose, phase); }));
    };

    const Pose rest = PoseAtEase(body), guard = PoseOnGuard(body), kneeling = Kneeling(body),
               imploring = Imploring(body);
    emote("bow", Bowing(rest));
    emote("cheer", Cheering(rest));
    AddIdling(body, emote);
    once("fididl", PoseLookingAround(rest));

    Pose grasping = Stooping(body);
    grasping.rightArm.fist = 1;
    act("pickup", {rest, Stooping(body).At(0.35f), grasping.At(0.45f), rest.At(0.95f)});

    const TArray<Pose> kneelingDown = {guard, kneeling.At(0.5f)};
    once("turtle", kneelingDown);
    once("stdtrt", PoseReversed(kneelingDown));
    for (const char* name : {"trtidl", "spwrmr", "spwrmt"}) loop(name, kneeling);
    Pose pressing = kneeling;
    pressing.back.bend += 22, pressing.leftArm.forward = pressing.rightArm.forward = 72;
    act("sptrap", {kneeling, kneeling.At(0.15f), pressing.At(0.35f), guard.At(1)});
    act("spritl", {kneeling, pressing.At(0.2f), imploring.At(0.7f), imploring.At(1), guard.At(1.5f)});

    Pose gathered = WithArms(guard, {.forward = 35, .out = 5, .elbow = 120, .twist = -45, .fist = 0.8f});
    gathered.hips.z = -6, gathered.back.bend = gathered.head.bend = 24;
    act("spslo", {guard, gathered.At(0.35f), imploring.At(0.6f), imploring.At(0.95f), guard.At(1.4f)});
    Pose flung = guard;
    flung.hips.y = 2, flung.back.twist = 18;
    flung.leftArm = {.forward = 88, .out = 45, .elbow = 8, .roll = -75, .flex = 55, .fist = 0.05f};
    act("spfast", {guard, gathered.At(0.14f), flung.At(0.26f), flung.At(0.42f), guard.At(0.75f)});
}
