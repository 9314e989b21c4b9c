#include "Vq/Ui/Game/Camera/GmCamBystanders.h"

#include "Base/Rtl/Angle.h"
#include "Vq/AgentView/Av.h"

namespace {

constexpr float HALF_BODY = 20;

// Whether the line from the eye to the point runs through the agent.
bool IsBetween(AgentId agent, const Coord3f& eye, const Coord3f& point) {
    constexpr float BESIDE = 40;
    const Coord3f way = point - eye, feet = AvGetPosition(agent);
    const float length = MathLength(MathXy(way));
    if (length <= BESIDE) return false;
    const Coord2f along = MathXy(way) * (1 / length), offset = MathXy(feet - eye);
    const float distance = MathDot(offset, along);
    if (distance < 0 || distance > length - BESIDE || std::abs(MathCross(along, offset)) > HALF_BODY)
        return false;
    const float z = eye.z + way.z * distance / length;
    return z < feet.z && z > feet.z - AvGetHeight(agent);
}

}  // namespace

void CCamBystanders::Update(const Coord3f& eye, std::span<const AgentId> shown, float seconds) {
    m_hiding.Clear();
    for (const AgentId figure : shown) {
        if (!AvValidate(figure)) continue;
        const Coord3f middle = AvGetPosition(figure) - Coord3f{0, 0, AvGetHeight(figure) / 2};
        m_near.Clear();
        const RectF between = {std::min(eye.x, middle.x) - HALF_BODY, std::min(eye.y, middle.y) - HALF_BODY,
                               std::max(eye.x, middle.x) + HALF_BODY, std::max(eye.y, middle.y) + HALF_BODY};
        AvFindAgentsInRect(between, AV_FILTER_CHARS | AV_FILTER_NO_DEAD, m_near);
        for (const AgentId agent : m_near)
            if (!std::ranges::count(shown, agent) && !std::ranges::count(m_hiding, agent) &&
                IsBetween(agent, eye, middle))
                m_hiding.Add(agent);
    }
    for (const AgentId agent : m_hiding)
        if (!std::ranges::count(m_faded, agent, &Faded::agent)) m_faded.Add({agent});

    constexpr float LEAST = 0.25f, PER_SECOND = 3;
    for (Faded& faded : m_faded) {
        const float step = std::ranges::count(m_hiding, faded.agent) ? -PER_SECOND : PER_SECOND;
        faded.opacity = std::clamp(faded.opacity + step * seconds, LEAST, 1.f);
        AvSetOpacity(faded.agent, static_cast<uint8_t>(MathRoundToInt(faded.opacity * 255)));
    }
    m_faded.RemoveIf([](const Faded& faded) { return faded.opacity == 1; });
}

void CCamBystanders::ShowAll() {
    for (const Faded& faded : m_faded) AvSetOpacity(faded.agent, 255);
    m_faded.Clear();
}
