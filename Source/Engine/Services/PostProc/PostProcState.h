// What the effects are at this moment.
#pragma once

#include "Base/Rtl/Math.h"
#include "Engine/Services/PostProc/PostProc.h"

struct PostProcTint {
    float amount = 0;
    float saturation = 1;
    Coord3f color = {1, 1, 1};
};
struct PostProcDistortion {
    float amplitude = 0, scale = 0, phase = 0;
};
struct PostProcFilter {
    float amount = 0;
    float zoom = 1;
};

// Values that game events fade over those of the surroundings.
class CPostProcState {
public:
    void SetBloom(float strength, bool screen) { m_bloomBase = strength, m_isScreen = screen; }
    void SetTint(const PostProcTint& tint) { m_tintBase = tint; }
    void Clear() { *this = {}; }

    void SetBloomTarget(float strength);
    void SetTintTarget(const PostProcTint& tint);
    void SetDistortion(float amplitude, float scale, float speed);
    void SetFilterTarget(const PostProcFilter& filter);
    void FadeIn(float seconds) { Fade(seconds, 1); }
    void FadeOut(float seconds) { Fade(seconds, 0); }

    void Update(float seconds);

    float GetBloom() const { return m_bloom; }
    bool IsScreen() const { return m_isScreen; }
    const PostProcTint& GetTint() const { return m_tint; }
    const PostProcFilter& GetFilter() const { return m_filter; }
    std::optional<PostProcDistortion> GetDistortion() const;
    // The passes that this frame needs (EPostProc), of those that are enabled.
    uint32_t GetPasses(uint32_t enabled) const;

private:
    enum EActive : uint32_t { BLOOM = 1, DISTORTION = 2, FILTER = 4, TINT = 8 };

    void Fade(float seconds, float target);
    // Whether the effect begins just now, and has to start from somewhere.
    bool Activate(EActive effect) { return !(std::exchange(m_active, m_active | effect) & effect); }

    uint32_t m_active = 0;
    TSpringDamp<float> m_master{1, 0, 0, 0};

    float m_bloomBase = 0, m_bloom = 0;
    bool m_isScreen = false;
    TSpringDamp<float> m_bloomSpring{1, 0, 0, 0};

    PostProcTint m_tintBase, m_tint;
    TSpringDamp<Coord2f> m_tintSpring{1, {}, {}, {}};  // amount and saturation
    TSpringDamp<Coord3f> m_colorSpring{1, {}, {}, {}};

    PostProcFilter m_filter;
    TSpringDamp<Coord2f> m_filterSpring{1, {}, {}, {}};

    TSpringDamp<Coord3f> m_distortionSpring{1, {}, {}, {}};  // amplitude, scale and speed
    float m_phase = 0;
};
