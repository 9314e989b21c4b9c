#include "Vq/Ui/Pregame/Scene/PreFlock.h"

#include "Base/Rtl/Math.h"
#include "Base/Rtl/Random.h"
#include "Vq/Ui/Pregame/Chapters/PreChapters.h"

Coord3f PreLevel(const Coord3f& direction) {
    const Coord3f level = {direction.x, direction.y, 0};
    return MathLengthSq(level) > 0 ? MathNormalize(level) : MODEL_FORWARD;
}

CPreFlock::CPreFlock(FileId file, uint32_t carrierFlags, uint32_t birdFlags)
    : m_carrier(ModelCreate(file, {}, carrierFlags)) {
    const ModelSequenceRange flaps = ModelGetSequenceRange(m_carrier, PRE_SEQUENCE_FLAP);
    const float flapSeconds = flaps.count ? ModelQuerySequence(m_carrier, flaps.first).seconds : 0;
    for (uint32_t i = 0; i < PRE_BIRDS; ++i) {
        const HModel& bird = m_birds.Emplace(ModelCreate(file, {}, birdFlags));
        ModelPlaySequence(bird, PRE_SEQUENCE_FLAP);
        ModelSetScale(bird, 0.75f + float(RandomGetUnsigned() % 51) / 100);
        ModelAnimate(bird, flapSeconds * float(RandomGetUnsigned() % 50) / 100, nullptr);
    }
    ModelPlaySequence(m_carrier, PRE_SEQUENCE_FLIGHT, MODEL_PLAY_CUT);
}

void CPreFlock::Animate(float seconds, TArray<HGrModel>& drawList) {
    ModelAnimate(m_carrier, seconds, &drawList, MODEL_ANIMATE_NO_DRAW);
    m_positions.Clear();
    m_directions.Clear();
    for (const uint32_t key : {PRE_POINT_MOVING, PRE_POINT_MORE_MOVING})
        ModelGetLinkPoints(m_carrier, key, m_positions, &m_directions);
    for (size_t i = 0; i < std::min(m_birds.Count(), m_positions.Count()); ++i) {
        ModelSetPositionForward(m_birds[i], m_positions[i], PreLevel(m_directions[i]));
        ModelAnimate(m_birds[i], seconds, &drawList);
    }
}
