// The motion of wolves, and of the boar, which has the same skeleton.
#include "Sandbox/Content/Beasts/BeastMotions.h"
#include "Sandbox/Content/Beasts/Beasts.h"
#include "Sandbox/Content/Beasts/WolfBones.h"

namespace {

constexpr Coord3f HIPS = At(0, -14, 31), CHEST = At(0, -4, 31);

// Only floats, so that CurveAt can interpolate poses. Angles are in degrees.
struct WolfPose {
    float seconds = 0;
    Coord3f move = {};  // to the right, forward and up
    Attitude hips = {}, chest = {}, neck = {}, head = {}, tail = {};
    float jaw = 0;
    std::array<Footfall, 4> paws = {};  // right hind, left hind, right fore, left fore
    float limp = 0;                     // from 0 to 1: the legs leave the ground, and follow the body
};

GaitFrame Solve(const WolfPose& pose) {
    GaitFrame frame = {
        .turns = {}, .movedBone = WOLF_HIPS, .move = At(pose.move.x, pose.move.y, pose.move.z)};
    frame.turns.SetCount(WOLF_BONES);
    const Turn hips = frame.turns[WOLF_HIPS] = pose.hips.ToTurn(),
               chest = hips * (frame.turns[WOLF_CHEST] = pose.chest.ToTurn());
    frame.turns[WOLF_NECK] = pose.neck.ToTurn();
    frame.turns[WOLF_HEAD] = pose.head.ToTurn();
    frame.turns[WOLF_JAW] = Attitude{pose.jaw}.ToTurn();
    frame.turns[WOLF_TAIL] = pose.tail.ToTurn();
    frame.turns[WOLF_TAIL_TIP] = pose.tail.ToTurn(0.6f);

    for (uint32_t i = 0; i < pose.paws.size(); ++i) {
        const bool isFore = i >= 2, isLeft = i % 2;
        const WolfLeg& leg = isFore ? WOLF_FORE : WOLF_HIND;
        const auto own = [&](const Coord3f& right) {
            return Coord3f{isLeft ? -right.x : right.x, right.y, right.z};
        };
        const Turn body = isFore ? chest : hips, foot = Attitude{pose.paws[i].pitch}.ToTurn();
        const Coord3f top = frame.move + HIPS + hips.Apply(CHEST - HIPS) + body.Apply(own(leg.top) - CHEST);
        const Coord3f ankle =
            own(leg.toe) + At(0, pose.paws[i].ahead, pose.paws[i].lift) + foot.Apply(leg.ankle - leg.toe);
        const auto [upper, lower] =
            GaitReach(leg.joint - leg.top, leg.ankle - leg.joint, ankle - top, isFore ? -AXIS_X : AXIS_X);
        const Turn turns[WOLF_LEG_BONES] = {body.Inverse() * upper, upper.Inverse() * lower,
                                            lower.Inverse() * foot};
        for (uint32_t bone = 0; bone < WOLF_LEG_BONES; ++bone)
            frame.turns[leg.bone + isLeft * WOLF_LEG_BONES + bone] = TurnScaled(turns[bone], 1 - pose.limp);
    }
    return frame;
}

WolfPose Standing(float phase) {
    return {.move = {0, 0, 0.25f * GaitWave(phase, 0, 3) - 0.8f},
            .neck = {6, 0, 9 * GaitWave(phase, 0.25f)},
            .head = {-2 + GaitWave(phase, 0, 3), 0, 8 * GaitWave(phase, 0.25f)},
            .tail = {0, 0, 12 * GaitWave(phase, 0.125f, 2)},
            .jaw = 3 - 3 * GaitWave(phase, 0, 3),
            .paws = {{{0, -3}, {0, 2}, {0, 1}, {0, -1.5f}}}};
}

const Stride TROT = {MOVE_STROLL_SPEED,
                     0.5f,
                     0.42f,
                     10,
                     {{0, 0}, {0.2f, 0}, {0.42f, 0, 0, 32}, {0.62f, -9, 4, 75}, {0.85f, 9, 3.5f, 10}}};
const Stride GALLOP = {
    MOVE_RUN_SPEED,
    0.42f,
    0.19f,
    11,
    {{0, 0}, {0.08f, 0}, {0.19f, 0, 0, 42}, {0.36f, -27, 9, 85}, {0.6f, -6, 9, 70}, {0.84f, 18, 8, -25}}};

// `landings` are the phases at which the paws come down.
std::array<Footfall, 4> Paws(const Stride& stride, float phase, const std::array<float, 4>& landings) {
    std::array<Footfall, 4> paws;
    std::ranges::transform(landings, paws.begin(),
                           [&](float landing) { return GaitStep(stride, phase - landing); });
    // A hock is already high, so a hind paw is lifted less, and reaches forward with the whole foot.
    for (Footfall& hind : std::span(paws).first(2)) {
        hind.lift *= 0.45f;
        hind.pitch -= 10 * hind.lift * PaintStep(-12, 8, hind.ahead);
    }
    return paws;
}

WolfPose Trotting(float phase) {
    const float bounce = GaitWave(phase, 0.45f, 2);
    return {.move = {0, 0, 0.6f * bounce - 2.8f},
            .hips = {0, 2 * GaitWave(phase, 0.2f)},
            .chest = {0, -4 * GaitWave(phase, 0.2f)},
            .neck = {18 + 2 * bounce},
            .head = {-14 - bounce},
            .tail = {12 - 5 * bounce, 0, 10 * GaitWave(phase)},
            .jaw = 6,
            .paws = Paws(TROT, phase, {0, 0.5f, 0.5f, 0})};
}

// The back arches as the hind legs come under it, and stretches as they push off.
WolfPose Galloping(float phase) {
    const float arch = GaitWave(phase, 0.9f), pitch = GaitWave(phase, 0.62f);
    return {.move = {0, 1.5f * arch, 1.2f * GaitWave(phase, 0.38f, 2) + 1.2f * pitch - 3.4f},
            .hips = {5 * pitch - 9 * arch},
            .chest = {16 * arch},
            .neck = {24 - 7 * arch},
            .head = {-20 - 5 * pitch},
            .tail = {28 + 14 * GaitWave(phase, 0.9f)},
            .jaw = 14 - 6 * arch,
            .paws = Paws(GALLOP, phase, {0, 0.1f, 0.56f, 0.46f})};
}

WolfPose Snarling(float seconds) {
    WolfPose pose = Standing(0);
    pose.seconds = seconds;
    pose.move = {0, -1, -3.5f};
    pose.hips.bend = 4, pose.neck.bend = 22, pose.head.bend = -22, pose.tail.bend = 15, pose.jaw = 12;
    return pose;
}

TArray<WolfPose> Biting() {
    WolfPose drawn = Snarling(0.3f), leap = Snarling(0.43f), bite = Snarling(0.5f), shake = Snarling(0.66f);
    drawn.move = {0, -6, -7}, drawn.neck.bend = 8, drawn.head.bend = -8, drawn.jaw = 20;
    leap.move = {0, 8, -3}, leap.hips.bend = -17, leap.head.bend = -18, leap.jaw = 42;
    bite.move = {0, 11, -4}, bite.hips.bend = -14, bite.head.bend = -2, bite.jaw = 0;
    shake.move = {0, 6, -4}, shake.hips.bend = -4, shake.head = {0, 25, 20}, shake.jaw = 2;
    for (const size_t fore : {2, 3}) {
        leap.paws[fore] = {0, 15, 12, 35}, bite.paws[fore] = {0, 20, 9, 10}, shake.paws[fore] = {0, 7, 3, 20};
        leap.paws[fore - 2].pitch = bite.paws[fore - 2].pitch = 35;
    }
    return {Snarling(0), drawn, leap, bite, shake, Snarling(0.85f), Snarling(1.1f)};
}

// The head goes down, the whole body drives forward, and the tusks come up.
TArray<WolfPose> Goring() {
    WolfPose drawn = Snarling(0.3f), drive = Snarling(0.43f), toss = Snarling(0.56f);
    drawn.move = {0, -6, -6}, drawn.neck.bend = 24, drawn.head.bend = 4;
    drive.move = {0, 8, -6}, drive.neck.bend = 24, drive.head.bend = 8;
    toss.move = {0, 9, -3}, toss.hips.bend = -13, toss.neck = {-8, 0, 12}, toss.head = {-26, 24},
    toss.jaw = 18;
    for (const size_t fore : {2, 3}) drive.paws[fore] = {0, 6, 2, 10}, toss.paws[fore] = {0, 13, 7, 30};
    return {Snarling(0), drawn, drive, toss, Snarling(0.85f), Snarling(1.1f)};
}

WolfPose Howling(float phase) {
    WolfPose pose = Standing(0);
    pose.move = {0, -3, -6}, pose.hips.bend = -13, pose.neck.bend = -26, pose.head.bend = -22;
    pose.jaw = 20 + 4 * GaitWave(phase);
    return pose;
}

void AddFalls(TBeastMotions<WolfPose>& motions, float flankHeight) {
    WolfPose hit = Snarling(0), sagging = hit;
    hit.move = {1.5f, -5, -5}, hit.neck = {-8, 0, 22}, hit.head = {-12, 15}, hit.jaw = 28,
    hit.tail.bend = -25;
    sagging.move = {2, -2, -10}, sagging.hips = {10, 12}, sagging.head.bend = 5;
    motions.AddFalls(Snarling(0), hit, sagging,
                     {.move = {9, 0, flankHeight + HIPS.z},
                      .hips = {0, 87},
                      .neck = {18, 0, 8},
                      .head = {4, 0, 6},
                      .jaw = 16,
                      .limp = 1});
}

ModelDesc Describe(EFoleyVoice voice, const TArray<WolfPose>& attack, float flankHeight,
                   const Coord3f& muzzle) {
    ModelDesc wolf = {
        .bones = {{}, {WOLF_ROOT, HIPS}, {WOLF_HIPS, At(0, -21, 32)}, {WOLF_TAIL, At(0, -33, 27)}}};
    const auto addLegs = [&](const WolfLeg& leg) {
        for (const float side : {1.0f, -1.0f})
            for (uint32_t parent = leg.parent; const Coord3f& pivot : {leg.top, leg.joint, leg.ankle})
                parent = static_cast<uint32_t>(wolf.bones.Add({parent, {side * pivot.x, pivot.y, pivot.z}}));
    };
    addLegs(WOLF_HIND);
    wolf.bones.Append({{{WOLF_HIPS, CHEST},
                        {WOLF_CHEST, At(0, 15, 33)},
                        {WOLF_NECK, At(0, 23, 39.5f)},
                        {WOLF_HEAD, At(0, 27, 38.5f)}}});
    addLegs(WOLF_FORE);

    wolf.points =
        BeastsListPoints({At(0, 0, 28)}, {At(0, 28, 41), WOLF_HEAD}, {muzzle, WOLF_HEAD}, {muzzle, WOLF_JAW});
    wolf.skeletonClass = MODEL_CLASS_PITCHES;

    TBeastMotions<WolfPose> motions(wolf, Solve, voice);
    motions.AddCycle("stdidl", 4, Standing);
    motions.AddCycle("wlkfor", TROT.seconds, Trotting, TROT.speed);
    motions.AddCycle("runfor", GALLOP.seconds, Galloping, GALLOP.speed);
    motions.AddCycle("stdalt", 0.8f, [](float phase) {
        WolfPose pose = Snarling(0);
        pose.move.z += 0.4f * (GaitWave(phase) - 1), pose.jaw += 3 * GaitWave(phase, 0.25f);
        return pose;
    });
    motions.AddCycle("spwrm", 0.6f, Howling);
    motions.AddBlow("attack", attack, 0.5f);
    AddFalls(motions, flankHeight);
    return wolf;
}

}  // namespace

ModelDesc WolfDescribe() { return Describe(FOLEY_VOICE_WOLF, Biting(), 6.8f, At(0, 37, 38)); }
ModelDesc BoarDescribe() { return Describe(FOLEY_VOICE_BOAR, Goring(), 10, At(0, 42, 27)); }
