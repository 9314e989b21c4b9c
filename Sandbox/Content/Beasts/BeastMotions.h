// Records a monster's sequences from poses. Each kind of monster has its own pose struct, which must contain
// only floats, and begin with `seconds`.
//
//     TBeastMotions<CrabPose> motions(crab, Solve, FOLEY_VOICE_CRAB);
//     motions.AddCycle("stdidl", 3, Resting);
//     motions.AddFalls(ready, reeling, sagging, lying);
#pragma once

#include "Sandbox/Content/Foley/Foley.h"
#include "Sandbox/Content/Gait/Gait.h"

template <class Pose>
Pose BeastAt(Pose pose, float seconds) {
    pose.seconds = seconds;
    return pose;
}

template <class Pose>
class TBeastMotions {
public:
    TBeastMotions(ModelDesc& model, GaitFrame (*solve)(const Pose&), EFoleyVoice voice)
        : m_model(model), m_solve(solve), m_voice(voice) {
        model.soundKeys = FoleyListVoice(voice);
    }

    // A cycle with a speed is a gait.
    void AddCycle(const char* name, float seconds, const std::function<Pose(float)>& poseAt,
                  float speed = 0) {
        ModelSequenceDesc cycle = {.id = GaitSequenceId(name), .seconds = seconds, .value = speed};
        if (speed > 0)
            cycle.actionPoints = {{GAIT_EVENT_RIGHT_STEP, 0.01f}, {GAIT_EVENT_LEFT_STEP, seconds / 2}};
        m_model.sequences.Add(GaitRecord(cycle, [&](float phase) { return m_solve(poseAt(phase)); }));
    }

    ModelSequenceDesc& Add(const char* name, const TArray<Pose>& keys) {
        const float seconds = keys.Top().seconds;
        AddCycle(name, seconds, [&](float phase) { return CurveAt(keys, phase * seconds, CURVE_EASED); });
        return m_model.sequences.Top();
    }

    void AddBlow(const char* name, const TArray<Pose>& keys, float strikeSeconds) {
        ModelSequenceDesc& blow = Add(name, keys);
        blow.actionPoints = {{GAIT_EVENT_STRIKE, strikeSeconds}};
        blow.sounds = {{FoleyGetCry(m_voice, FOLEY_CRY_EFFORT), std::max(strikeSeconds - 0.2f, 0.0f)}};
    }

    // Being struck, knocked down and killed, and getting up.
    void AddFalls(const Pose& ready, const Pose& reeling, const Pose& sagging, const Pose& lying) {
        const Pose bounce = CurveAt<Pose>({BeastAt(lying, 0), BeastAt(sagging, 1)}, 0.08f);
        const auto falling = [&](float stagger) {
            return TArray<Pose>{BeastAt(ready, 0),
                                BeastAt(reeling, 0.1f),
                                BeastAt(sagging, stagger),
                                BeastAt(lying, stagger + 0.33f),
                                BeastAt(bounce, stagger + 0.45f),
                                BeastAt(lying, stagger + 0.6f),
                                BeastAt(lying, stagger + 0.75f)};
        };
        Add("struck", {BeastAt(ready, 0), BeastAt(reeling, 0.1f), BeastAt(ready, 0.55f)});
        Add("fall", falling(0.25f));
        Add("falidl", {BeastAt(lying, 0), BeastAt(bounce, 0.6f), BeastAt(lying, 1.2f)});
        Add("stdfal", {BeastAt(lying, 0), BeastAt(sagging, 0.45f), BeastAt(ready, 0.9f)});
        Add("death", falling(0.55f)).sounds = {{FoleyGetCry(m_voice, FOLEY_CRY_DEATH)}};
    }

private:
    ModelDesc& m_model;
    GaitFrame (*m_solve)(const Pose&);
    EFoleyVoice m_voice;
};
