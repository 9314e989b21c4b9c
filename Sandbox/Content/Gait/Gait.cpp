#include "Sandbox/Content/Gait/Gait.h"

Footfall GaitStep(const Stride& stride, float phase) {
    const auto onGround = [&](float at) { return stride.landing - stride.speed * stride.seconds * at; };
    TArray<Footfall> path = stride.path;
    path.Add({1, stride.landing, 0, path[0].pitch});
    for (Footfall& key : path)
        if (key.phase <= stride.stance) key.ahead = onGround(key.phase);

    phase -= std::floor(phase);
    Footfall foot = CurveAt(path, phase);
    if (phase <= stride.stance) foot.ahead = onGround(phase);
    return foot;
}

GaitLimbTurns GaitReach(const Coord3f& upperAtRest, const Coord3f& lowerAtRest, const Coord3f& toTarget,
                        const Coord3f& hinge) {
    const float upper = MathLength(upperAtRest), lower = MathLength(lowerAtRest);
    const float reach = std::clamp(MathLength(toTarget), std::abs(upper - lower) + 0.01f, upper + lower);
    const Coord3f along = MathNormalize(toTarget),
                  axis = MathNormalize(hinge - along * MathDot(hinge, along));
    const float toJoint = (reach * reach + upper * upper - lower * lower) / (2 * reach);
    const Coord3f joint = along * toJoint + MathCross(along, axis) *
                                                std::sqrt(std::max(upper * upper - toJoint * toJoint, 0.0f));

    const Turn plane = TurnBetween(AXIS_X, MathDot(axis, AXIS_X) < 0 ? -axis : axis);
    const auto aim = [&](const Coord3f& atRest, const Coord3f& now) {
        return TurnBetween(plane.Apply(atRest), now) * plane;
    };
    return {aim(upperAtRest, joint), aim(lowerAtRest, along * reach - joint)};
}

ModelSequenceDesc GaitRecord(ModelSequenceDesc sequence,
                             const std::function<GaitFrame(float phase)>& frameAt) {
    constexpr float KEYS_PER_SECOND = 24, LEAST_STEPS = 48;  // a fast stride needs all of them
    const auto steps = static_cast<uint32_t>(std::max(sequence.seconds * KEYS_PER_SECOND, LEAST_STEPS));
    for (const auto& [seconds, frame] : ModelKeysOf(sequence.seconds, steps, frameAt)) {
        for (uint32_t bone = 0; bone < frame.turns.Count(); ++bone) {
            if (bone == sequence.motions.Count()) sequence.motions.Add({bone});
            sequence.motions[bone].turns.Add({seconds, frame.turns[bone]});
        }
        sequence.motions[frame.movedBone].moves.Add({seconds, frame.move});
    }
    for (ModelMotion& motion : sequence.motions) {
        const Turn first = motion.turns[0].value;
        if (std::ranges::all_of(motion.turns, [&](const auto& key) { return key.value == first; }))
            motion.turns.SetCount(first == Turn{} ? 0 : 1);
    }
    return sequence;
}
