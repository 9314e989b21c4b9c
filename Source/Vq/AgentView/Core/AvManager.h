// Owns the views of a map, and updates them in each frame. It also keeps who is controlled, the name-tag
// filters, and whether tags and markers are shown.
#pragma once

#include "Engine/Gr/Scene/GrTransform.h"
#include "Vq/AgentView/Core/AvAgent.h"

class CAvChar;
class CAvGadget;
class CAvItem;

class CAvManager {
public:
    explicit CAvManager(AvScene& scene);

    // The view's agent must not have a view yet.
    void Add(std::unique_ptr<CAvAgent> view);
    // Does nothing if the agent has no view.
    void Remove(AgentId agent);
    void RemoveAll();

    CAvAgent* Find(AgentId agent) const { return agent < m_views.Count() ? m_views[agent].get() : nullptr; }
    CAvChar* FindChar(AgentId agent) const;
    CAvGadget* FindGadget(AgentId agent) const;
    CAvItem* FindItem(AgentId agent) const;
    // Sorted by id. The visitor may add and remove views.
    template <class Visitor>
    void ForEach(Visitor&& visit) const {
        for (size_t agent = 0; agent < m_views.Count(); ++agent)
            if (CAvAgent* view = m_views[agent].get()) visit(*view);
    }
    template <class Visitor>
    void ForEachChar(Visitor&& visit) const {
        for (size_t agent = 0; agent < m_views.Count(); ++agent)
            if (CAvChar* view = FindChar(static_cast<AgentId>(agent))) visit(*view);
    }
    void FindAgents(uint32_t filter, TArray<AgentId>& agents) const;
    void FindAgentsInRect(const RectF& rect, uint32_t filter, TArray<AgentId>& agents);

    void Update(float seconds);
    void Render(float seconds, TArray<HGrModel>& models);
    // Refers to the last frame and its camera.
    bool IsVisible(const CAvAgent& view) const { return view.visibleFrame == m_frame; }
    std::span<const HGrModel> GetModels(const CAvAgent& view) const;
    const HGrCamera& GetCamera() const { return m_camera; }

    // The camera's subject: an agent or a marker of the map.
    void SetControlledAgent(AgentId agent);
    void SetControlledMarker(uint32_t marker, const Coord3f& position);
    AgentId GetControlledAgent() const { return Find(m_controlled) ? m_controlled : 0; }
    bool IsControlled(AgentId agent) const { return agent == m_controlled; }
    uint32_t GetControlledMarker() const { return m_marker; }
    bool IsSpectating() const;
    // The point from which "near" is measured.
    const Coord3f& GetReferencePoint() const { return m_referencePoint; }
    void SetReferencePoint(const Coord3f& point) { m_referencePoint = point; }

    void SetNameTagFilters(std::optional<uint32_t> always, std::optional<uint32_t> ifNear);
    // Call it after a change that may affect the filters.
    void ApplyNameTagFilters(CAvAgent& view) const;

    // The calls nest. A Show without a Hide cancels the next Hide.
    void Hide();
    void Show();
    bool IsShown() const { return m_showCount >= 0; }
    void SetCinematic(bool isOn) { m_isCinematic = isOn; }
    bool IsCinematic() const { return m_isCinematic; }

private:
    void File(CAvAgent& view);
    void MarkVisible();
    void ChangeControl(AgentId agent, uint32_t marker);

    AvScene& m_scene;
    TPartition<CAvAgent, &CAvAgent::partitionEntry> m_partition;
    TArray<std::unique_ptr<CAvAgent>> m_views;  // indexed by agent

    uint32_t m_frame = 1;
    TArray<HGrModel> m_frameModels;
    HGrCamera m_camera;

    AgentId m_controlled = 0;
    uint32_t m_marker = 0;
    bool m_followsOther = false;
    Coord3f m_referencePoint{};
    uint32_t m_namedFilter = 0, m_namedIfNearFilter = 0;
    int32_t m_showCount = 0;
    bool m_isCinematic = false;
};
