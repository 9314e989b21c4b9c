#include "Vq/AgentView/Select/AvPicker.h"

#include "Engine/Map/Map.h"
#include "Vq/AgentView/Core/AvManager.h"

namespace {

// A name appears within the narrow cone, and stays until the mouse has left the wide one.
constexpr float HOVER_ENTER_SPREAD = 0.025f, HOVER_LEAVE_SPREAD = 0.125f;
constexpr float MODEL_SPREAD = 0.01f, MODEL_DISTANCE_MIN = 20;
constexpr float DISTANCE_PER_WEIGHT = 200;

// The nearest of the offered agents beyond `minimum`.
struct Winner {
    void Offer(AgentId candidate, float candidateDistance) {
        if (candidateDistance <= minimum || candidateDistance > distance) return;
        agent = candidate;
        distance = candidateDistance;
    }

    float minimum, distance;
    AgentId agent = 0;
};

}  // namespace

AgentId CAvPicker::Pick(uint32_t filter, const AvRay& ray) {
    const float reach =
        MapQueryTerrainIntersect(ray.origin, ray.direction, AV_VIEW_DISTANCE).value_or(AV_VIEW_DISTANCE);
    // The controlled character often stands between the camera and others, so only its exact shape takes
    // clicks.
    const CAvAgent* controlled = m_manager.Find(m_manager.GetControlledAgent());
    Winner byCylinder = {controlled ? 0.9f * MathLength(controlled->GetPosition() - ray.origin) : 500, reach};
    Winner byModel = {MODEL_DISTANCE_MIN, reach};

    m_manager.ForEach([&](CAvAgent& view) {
        const std::optional<float> weight =
            m_manager.IsVisible(view) ? view.FilterTest(filter) : std::nullopt;
        const float spread = view.HasFlag(AV_VIEW_HOVERED) ? HOVER_LEAVE_SPREAD : HOVER_ENTER_SPREAD;
        view.SetFlag(AV_VIEW_HOVERED, weight && m_manager.IsShown() && view.NearRay(ray, reach, spread));
        if (!weight) return;
        const auto offer = [&](Winner& winner, float distance) {
            winner.Offer(view.GetAgent(), std::min(distance + *weight * DISTANCE_PER_WEIGHT, reach));
        };
        if (float distance = byCylinder.distance; view.HitTest(ray, distance)) offer(byCylinder, distance);
        if (float distance = byModel.distance; !byCylinder.agent && HitModels(view, ray, distance))
            offer(byModel, distance);
    });
    if (!m_manager.IsShown()) return 0;
    return byCylinder.agent ? byCylinder.agent : byModel.agent;
}

bool CAvPicker::HitModels(const CAvAgent& view, const AvRay& ray, float& distance) const {
    bool isHit = false;
    for (const HGrModel& model : m_manager.GetModels(view))
        isHit |= GrModelIntersectRay(model, ray.origin, ray.direction, MODEL_SPREAD, distance);
    return isHit;
}

void CAvPicker::ClearHover() {
    m_manager.ForEach([](CAvAgent& view) { view.SetFlag(AV_VIEW_HOVERED, false); });
}
