// How each kind of weapon is carried, drawn and used. Keys give the weapon's position, and the arms are
// computed from it.
#include "Sandbox/Content/People/Motion/Pose.h"

namespace {

constexpr Coord3f UPRIGHT = AXIS_UP, AHEAD = AXIS_FORWARD;

class CArmory {
public:
    CArmory(const Body& body, TArray<ModelSequenceDesc>& sequences)
        : m_body(body), m_sequences(sequences), m_ease(PoseAtEase(body)), m_guard(PoseOnGuard(body)) {}

    void AddSword() {
        AddRest(GAIT_SWORD, Right(m_ease, {At(12, 3, 34), At(0.15f, 1, -0.55f)}));
        const Pose drawn = Right(PoseCoiled(m_guard), {At(12, -7, 46), At(-0.1f, 1, 0.1f)});
        const auto thrust = [&](float more) {
            return Right(PoseLunging(m_guard, more), {At(1, 32 + 4 * more, 47), At(-0.1f, 1, 0.15f)});
        };
        AddBlow("attack", GAIT_SWORD, m_guard, drawn, thrust(0), thrust(0.6f));

        const Pose wound = Right(Twisted(m_guard, -62), {At(-7, 10, 55), At(-0.7f, -0.5f, 0.5f)});
        const auto backhand = [&](float twist, const Hold& hold) {
            return Right(Twisted(PoseLunging(m_guard, -0.2f), twist), hold);
        };
        AddBlow("attack", GAIT_SWORD, m_guard, wound, backhand(0, {At(5, 31, 49), At(-0.3f, 1, 0.1f)}),
                backhand(50, {At(24, 15, 45), At(0.8f, 0.6f, 0)}));
    }

    void AddPoles() {
        const Pose ready = Pole(m_guard, At(3, 15, 45), At(-0.35f, 0.7f, 0.6f));
        AddRest(GAIT_POLE, Left(m_ease, {At(-13, 8, 42), At(-0.06f, 0.05f, 1), AHEAD}));
        AddReady(GAIT_POLE, ready);
        AddBlow("attack", GAIT_POLE, ready, Pole(PoseCoiled(m_guard), At(8, 5, 62), At(0.2f, -0.6f, 0.75f)),
                Pole(Driving(0), At(0, 28, 47), At(-0.25f, 1, 0.15f)),
                Pole(Driving(1), At(-3, 27, 36), At(-0.45f, 1, -0.25f)));
        AddBlow("attack", GAIT_POLE, ready, Pole(PoseCoiled(m_guard), At(8, 5, 45), At(-0.15f, 1, 0.15f)),
                Pole(Driving(0), At(3, 28, 45), At(-0.2f, 1, 0)),
                Pole(Driving(0.7f), At(3, 32, 43), At(-0.2f, 1, 0)));
        AddBlow("attack", GAIT_FLAIL, ready, Pole(PoseCoiled(m_guard), At(14, 4, 56), At(0.7f, -0.5f, 0.5f)),
                Pole(Driving(0), At(1, 29, 48), At(0.1f, 1, 0.2f)),
                Pole(PoseLunging(m_guard, 0.8f), At(-17, 20, 44), At(-1, 0.2f, 0)));
    }

    // The body stands sideways. An arrow lies along the edge of the drawing hand.
    void AddBow() {
        const Pose ready =
            PoseHolding(m_body, m_guard, Hold{At(-3, 19, 43), At(0.5f, 0.45f, 0.75f), At(0, 1, -0.6f)},
                        Hold{At(5, 10, 43), At(-0.6f, 0, 0.8f)});
        AddRest(GAIT_BOW, Left(m_ease, {At(-12, 3, 34), At(0, 1, 0.45f)}));
        AddReady(GAIT_BOW, ready);

        Pose stance = m_guard;
        stance.hips.z = -1.8f, stance.pelvis = {0, 0, 52}, stance.back = {-2, 0, 26}, stance.head = {2, 5, 8};
        const auto aiming = [&](float bowAhead, const Hold& hand) {
            return PoseHolding(m_body, stance, Hold{At(3, bowAhead, 57), At(0.15f, 0, 1), AHEAD}, hand);
        };
        Pose fetching = ready;
        fetching.back.twist = 14;
        fetching.rightArm = {.forward = 110, .out = 55, .elbow = 135, .twist = 25, .fist = 0.6f};
        const Pose nocked = aiming(24, {At(4.5f, 14, 57), UPRIGHT, AHEAD}),
                   drawn = aiming(31, {At(5, 2, 59), UPRIGHT, AHEAD});
        Pose loosed = aiming(32, {At(7, -7, 59), UPRIGHT});
        loosed.rightArm.fist = 0.1f, loosed.leftArm.dip += 12;
        Add("attack", GAIT_BOW,
            {ready, fetching.At(0.22f), nocked.At(0.46f), drawn.At(0.74f), drawn.At(0.9f), loosed.At(0.97f),
             loosed.At(1.2f), ready.At(1.6f)},
            {{GAIT_EVENT_NOCK, 0.42f}, {GAIT_EVENT_STRIKE, 0.9f}});
    }

    void AddStaff() {
        const Pose ready = Right(m_guard, {At(13, 9, 42), At(0, 0.3f, 1)});
        AddRest(GAIT_STAFF, Right(m_ease, {At(14, 8, 39), UPRIGHT}));
        AddReady(GAIT_STAFF, ready);
        const auto pointing = [&](float more) {
            return Right(PoseLunging(m_guard, more),
                         {At(7, 28 + 3 * more, 50), At(-0.1f, 0.9f + more / 2, 0.6f)});
        };
        const Pose drawn = Right(PoseCoiled(m_guard), {At(17, -2, 55), At(0.1f, -0.3f, 1)});
        AddBlow("attack", GAIT_STAFF, ready, drawn, pointing(-0.5f), pointing(-0.1f));

        Pose calling = m_guard;
        calling.back.bend = -8, calling.head.bend = -12;
        calling = Right(calling, {At(11, 14, 58), UPRIGHT});
        calling.leftArm = {.forward = 48, .out = 30, .elbow = 62, .roll = 60, .flex = 25, .fist = 0.15f};
        AddLoop("spwrm", GAIT_STAFF, 1.2f, calling, PoseBobbing);
        Add("spcst", GAIT_STAFF,
            {calling, drawn.At(0.24f), pointing(-0.3f).At(0.38f), pointing(0).At(0.66f), ready.At(1.05f)},
            {{GAIT_EVENT_STRIKE, 0.38f}});
    }

    void AddRod() {
        const auto pointing = [&](float height, float rise) {
            return Right(PoseLunging(m_guard, -0.6f), {At(4, 28, height), At(-0.1f, 1, rise)});
        };
        AddBlow("attack", GAIT_ROD, m_guard, Right(PoseCoiled(m_guard), {At(14, -2, 62), At(0, -0.6f, 1)}),
                pointing(55, 0.4f), pointing(49, 0.1f));
    }

    void AddKnives() {
        Pose low = m_guard;
        low.hips.z = -5.5f, low.back.bend = 18;
        const Pose ready = PoseHolding(m_body, low, Hold{At(-7, 19, 45), At(0.2f, 0.8f, 0.6f)},
                                       Hold{At(12, 10, 41), At(-0.1f, 1, 0.3f)});
        AddReady(GAIT_KNIVES, ready);
        const Pose drawn = PoseHolding(m_body, PoseCoiled(low), Hold{At(0, 16, 50), At(0.6f, 0.5f, 0.6f)},
                                       Hold{At(13, -8, 44), AHEAD});
        const auto stab = [&](float more) {
            return Right(PoseLunging(low, more), {At(1, 31 + 3 * more, 44), At(-0.15f, 1, 0.3f)});
        };
        const Pose cut = PoseHolding(m_body, Twisted(Driving(0.4f), 25),
                                     Hold{At(2, 34, 46), At(0.5f, 1, 0.2f)}, Hold{At(15, 1, 40), AHEAD});
        AddBlow("attack", GAIT_KNIVES, ready, drawn, stab(0), stab(0.5f));
        Add("attack", GAIT_KNIVES,
            {ready, Twisted(ready, -45).At(0.28f), cut.At(0.42f), cut.At(0.52f), ready.At(0.9f)},
            {{GAIT_EVENT_STRIKE, 0.42f}});
        Add("dual", GAIT_KNIVES, {ready, drawn.At(0.26f), stab(0.2f).At(0.4f), cut.At(0.7f), ready.At(1.15f)},
            {{GAIT_EVENT_STRIKE, 0.4f}, {GAIT_EVENT_FOLLOW_THROUGH, 0.7f}});
    }

    void AddThrown() {
        const auto add = [&](EGaitStyle style, const Pose& ready, const Coord3f& top) {
            Pose drawn = Right(PoseCoiled(m_guard), {At(13, -15, 62), top});
            drawn.leftArm = {.forward = 70, .out = 62, .elbow = 15, .fist = 0.2f};
            Pose through = PoseLunging(m_guard, 1);
            through.rightArm = {.forward = 55, .out = 0, .elbow = 18, .dip = 50, .fist = 0.6f};
            AddBlow("attack", style, ready, drawn, Right(PoseLunging(m_guard, -0.4f), {At(9, 20, 63), top}),
                    through);
        };
        const Coord3f level = At(0, 1, 0.3f);
        const Pose poised = Right(m_guard, {At(14, 2, 44), level});
        AddRest(GAIT_JAVELIN, Right(m_ease, {At(13, 7, 40), At(0.05f, 0.1f, 1)}));
        AddReady(GAIT_JAVELIN, poised);
        add(GAIT_JAVELIN, poised, At(0, 0.8f, 0.6f));
        add(GAIT_THROWN, m_guard, At(0, -0.3f, 1));
    }

    void AddCarrying() {
        Pose laden = m_ease;
        laden.back.bend = -9;
        laden = PoseHolding(m_body, laden, Hold{At(-6, 12, 42), UPRIGHT}, Hold{At(6, 12, 42), UPRIGHT});
        AddRest(GAIT_CARRYING, laden);
        AddReady(GAIT_CARRYING, laden);
    }

private:
    Pose Left(const Pose& pose, const Hold& hold) const { return PoseHolding(m_body, pose, hold); }
    Pose Right(const Pose& pose, const Hold& hold) const { return PoseHolding(m_body, pose, {}, hold); }
    // The left hand holds the grip, and the right one is farther down the shaft.
    Pose Pole(const Pose& pose, const Coord3f& grip, const Coord3f& top) const {
        constexpr float SPREAD = 12;
        return PoseHolding(m_body, pose, Hold{grip, top, MathCross(top, AXIS_X)},
                           Hold{grip - MathNormalize(top) * SPREAD, top});
    }

    static Pose Twisted(Pose pose, float degrees) {
        pose.pelvis.twist += 0.35f * degrees, pose.back.twist += 0.65f * degrees;
        return pose;
    }
    // A lunge with the left shoulder in front.
    Pose Driving(float more) const { return Twisted(PoseLunging(m_guard, more), 45 + 12 * more); }

    void Add(const char* name, EGaitStyle style, const TArray<Pose>& keys,
             TArray<ModelActionPoint> events = {}) {
        m_sequences.Add(PoseSequence(m_body, GaitSequenceId(name, style), keys, std::move(events)));
    }
    void AddLoop(const char* name, EGaitStyle style, float seconds, const Pose& pose,
                 Pose (*stir)(Pose, float)) {
        m_sequences.Add(PoseCycle(m_body, {GaitSequenceId(name, style), seconds},
                                  [&](float phase) { return stir(pose, phase); }));
    }
    void AddRest(EGaitStyle style, const Pose& pose) {
        AddLoop("stdidl", style, 6, pose, PoseBreathing);
        Add("fididl", style, PoseLookingAround(pose));
    }
    void AddReady(EGaitStyle style, const Pose& pose) { AddLoop("stdalt", style, 1.8f, pose, PoseBobbing); }

    // The weapon pauses briefly at the top of the wind-up, and again after the follow-through.
    void AddBlow(const char* name, EGaitStyle style, const Pose& ready, const Pose& drawn, const Pose& strike,
                 const Pose& through) {
        constexpr float STRIKE = 0.5f;
        Add(name, style,
            {ready, drawn.At(0.28f), Twisted(drawn, 7).At(0.38f), strike.At(STRIKE), through.At(0.6f),
             Twisted(through, 4).At(0.74f), ready.At(1.15f)},
            {{GAIT_EVENT_STRIKE, STRIKE}});
    }

    const Body& m_body;
    TArray<ModelSequenceDesc>& m_sequences;
    const Pose m_ease, m_guard;
};

}  // namespace

void PoseAddWeapons(const Body& body, TArray<ModelSequenceDesc>& sequences) {
    CArmory armory(body, sequences);
    for (const auto add : {&CArmory::AddSword, &CArmory::AddPoles, &CArmory::AddBow, &CArmory::AddStaff,
                           &CArmory::AddRod, &CArmory::AddKnives, &CArmory::AddThrown, &CArmory::AddCarrying})
        (armory.*add)();
}
