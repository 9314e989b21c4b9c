#include "Engine/Services/PostProc/PostProcState.h"

namespace {

constexpr float NOTICEABLE = 1.0f / 512;
constexpr float COLORLESS = 0.98f;  // a higher saturation is as good as full

template <class T>
void Start(TSpringDamp<T>& spring, const T& value) {
    spring.value = value;
    spring.velocity = {};
}

}  // namespace

void CPostProcState::Fade(float seconds, float target) {
    m_master.target = target;
    if (seconds > 0) {
        m_master.smoothTime = seconds;
    } else {
        m_master.value = target;
        m_master.velocity = 0;
    }
}

void CPostProcState::SetBloomTarget(float strength) {
    m_bloomSpring.target = strength;
    if (Activate(BLOOM)) Start(m_bloomSpring, m_bloomBase);
}

void CPostProcState::SetTintTarget(const PostProcTint& tint) {
    m_tintSpring.target = {tint.amount, tint.saturation};
    m_colorSpring.target = tint.color;
    if (!Activate(TINT)) return;
    Start(m_tintSpring, m_tintSpring.target);
    Start(m_colorSpring, m_colorSpring.target);
}

void CPostProcState::SetDistortion(float amplitude, float scale, float speed) {
    m_distortionSpring.target = {amplitude, scale, speed};
    if (!Activate(DISTORTION)) return;
    Start(m_distortionSpring, {0, scale, speed});
    m_phase = 0;
}

void CPostProcState::SetFilterTarget(const PostProcFilter& filter) {
    m_filterSpring.target = {filter.amount, filter.zoom};
    if (Activate(FILTER)) Start(m_filterSpring, m_filterSpring.target);
}

void CPostProcState::Update(float seconds) {
    m_master.Step(seconds);
    m_bloom = m_bloomBase;
    m_filter = {};
    if (m_master.value <= NOTICEABLE && m_master.target <= 0) {
        m_active = 0;
        m_tint = m_tintBase;
        return;
    }
    // The master spring goes twice as fast while anything is shown.
    m_master.Step(seconds);
    const float share = m_master.value;
    const auto mix = [share](float base, float value) { return base + (value - base) * share; };
    if (m_active & DISTORTION) {
        m_distortionSpring.Step(seconds);
        m_phase += seconds * m_distortionSpring.value.z;
    }
    if (m_active & BLOOM) {
        m_bloomSpring.Step(seconds);
        m_bloom = mix(m_bloomBase, m_bloomSpring.value);
    }
    if (m_active & FILTER) {
        m_filterSpring.Step(seconds);
        m_filter = {mix(0, m_filterSpring.value.x), mix(1, m_filterSpring.value.y)};
    }
    if (m_active & TINT) {
        m_tintSpring.Step(seconds);
        m_colorSpring.Step(seconds);
        m_tint.amount = mix(m_tintBase.amount, m_tintSpring.value.x);
        m_tint.saturation = mix(m_tintBase.saturation, m_tintSpring.value.y);
        // From where it is, so that it changes gently also when the surroundings do.
        m_tint.color += (m_colorSpring.value - m_tint.color) * share;
    } else {
        m_tint = m_tintBase;
    }
}

std::optional<PostProcDistortion> CPostProcState::GetDistortion() const {
    if (!(m_active & DISTORTION)) return {};
    const Coord3f& value = m_distortionSpring.value;
    return PostProcDistortion{value.x * m_master.value, value.y, m_phase};
}

uint32_t CPostProcState::GetPasses(uint32_t enabled) const {
    uint32_t passes = POST_PROC_FXAA | POST_PROC_SSAO;
    if (m_bloom > NOTICEABLE) passes |= POST_PROC_BLOOM | POST_PROC_BLOOM_WIDE;
    if (m_filter.amount > NOTICEABLE) passes |= POST_PROC_FILTER;
    if (m_tint.amount > NOTICEABLE || m_tint.saturation < COLORLESS || m_active & DISTORTION)
        passes |= POST_PROC_TINT;
    return passes & enabled;
}
