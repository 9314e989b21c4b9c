#include "Vq/AgentView/Core/AvManager.h"

#include "Engine/Map/Map.h"
#include "Vq/AgentView/Char/AvChar.h"
#include "Vq/AgentView/Core/AvScene.h"
#include "Vq/AgentView/Things/AvGadget.h"
#include "Vq/AgentView/Things/AvItem.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Mission/Cli/MissionCli.h"

namespace {

// The partition's cells are those of a level of the map's visibility bitmaps.
constexpr uint32_t VIS_LEVEL = 2, CELL_TILES = MAP_VIS_TILES_PER_BIT_XY << VIS_LEVEL;
constexpr auto VIEW_CELLS = static_cast<uint32_t>(AV_VIEW_DISTANCE / MapVisGetCellSize(VIS_LEVEL)) + 1;

template <class View>
View* As(CAvAgent* view, EAvType type) {
    return view && view->GetType() == type ? static_cast<View*>(view) : nullptr;
}

}  // namespace

CAvManager::CAvManager(AvScene& scene) : m_scene(scene) { m_partition.Create(MapGetRect(), CELL_TILES); }

CAvChar* CAvManager::FindChar(AgentId agent) const { return As<CAvChar>(Find(agent), AV_TYPE_CHAR); }
CAvGadget* CAvManager::FindGadget(AgentId agent) const { return As<CAvGadget>(Find(agent), AV_TYPE_GADGET); }
CAvItem* CAvManager::FindItem(AgentId agent) const { return As<CAvItem>(Find(agent), AV_TYPE_ITEM); }

void CAvManager::Add(std::unique_ptr<CAvAgent> added) {
    CAvAgent& view = *added;
    const AgentId agent = view.GetAgent();
    ASSERT(agent <= AGENT_MAX_ID && !Find(agent));
    if (agent >= m_views.Count()) m_views.SetCount(agent + 1);
    m_views[agent] = std::move(added);
    File(view);
    ApplyNameTagFilters(view);
}

void CAvManager::Remove(AgentId agent) {
    CAvAgent* view = Find(agent);
    if (!view) return;
    view->FlushQueues();
    m_scene.cycle.OnRemove(agent);
    m_scene.selection.OnRemove(agent, view->GetType() == AV_TYPE_CHAR);
    m_scene.drops.OnRemove(agent);
    // Removed from the tables before its destructor informs the interface, which may ask back.
    const std::unique_ptr<CAvAgent> removed = std::move(m_views[agent]);
    m_partition.Remove(*removed);
    while (!m_views.IsEmpty() && !m_views.Top()) m_views.Pop();
}

void CAvManager::RemoveAll() {
    ForEach([&](CAvAgent& view) { Remove(view.GetAgent()); });
}

void CAvManager::File(CAvAgent& view) {
    // A radius of 0 on the border between two cells would be in neither.
    m_partition.UpdateCircle(view, AvFlat(view.GetPosition()), std::max(view.GetRadius(), 1.0f));
}

void CAvManager::FindAgents(uint32_t filter, TArray<AgentId>& agents) const {
    ForEach([&](const CAvAgent& view) {
        if (view.FilterTest(filter)) agents.Add(view.GetAgent());
    });
}

void CAvManager::FindAgentsInRect(const RectF& rect, uint32_t filter, TArray<AgentId>& agents) {
    m_partition.Visit(rect, [&](const CAvAgent& view) {
        if (view.FilterTest(filter)) agents.Add(view.GetAgent());
    });
}

void CAvManager::Update(float seconds) {
    if (m_scene.sequencer.IsCongested()) {
        LogPrintf(LOG_ERROR, "Sequence queue congestion");
        ForEach([&](const CAvAgent& view) {
            if (CAvChar* character = FindChar(view.GetAgent())) character->FlushQueues();
        });
    }
    ForEach([&](CAvAgent& view) {
        view.Update(seconds);
        File(view);
    });
}

void CAvManager::MarkVisible() {
    ++m_frame;
    const CMapVisBits& bits = MapVisGetBits();
    m_partition.CollectVisible(
        AvFlat(m_scene.settings.eye), VIEW_CELLS, [&](Coord2i cell) { return bits.GetMask(VIS_LEVEL, cell); },
        [&](CAvAgent& view, uint32_t) { view.visibleFrame = m_frame; });
}

void CAvManager::Render(float seconds, TArray<HGrModel>& models) {
    m_camera = GrCameraGet();
    MarkVisible();
    m_frameModels.Clear();
    ForEach([&](CAvAgent& view) {
        view.firstModel = m_frameModels.Count();
        view.CollectModels(IsVisible(view), seconds, m_frameModels);
        view.modelCount = m_frameModels.Count() - view.firstModel;
    });

    models.Append(m_frameModels);
}

std::span<const HGrModel> CAvManager::GetModels(const CAvAgent& view) const {
    return std::span(m_frameModels).subspan(view.firstModel, view.modelCount);
}

void CAvManager::SetControlledAgent(AgentId agent) {
    m_followsOther = agent != CharCliAgentGetControlled();
    if (const CAvAgent* view = Find(agent)) m_referencePoint = view->GetPosition();
    ChangeControl(agent, 0);
}

void CAvManager::SetControlledMarker(uint32_t marker, const Coord3f& position) {
    m_followsOther = true;
    m_referencePoint = position;
    ChangeControl(0, marker);
}

void CAvManager::ChangeControl(AgentId agent, uint32_t marker) {
    const AgentId previous = std::exchange(m_controlled, agent);
    m_marker = marker;
    ForEach([&](CAvAgent& view) {
        if (CAvItem* item = FindItem(view.GetAgent())) item->ApplyOwnerState();
    });
    for (const AgentId changed : {agent, previous})
        if (CAvAgent* view = Find(changed)) ApplyNameTagFilters(*view);
}

bool CAvManager::IsSpectating() const { return m_followsOther || MissionCliIsObserver(); }

void CAvManager::SetNameTagFilters(std::optional<uint32_t> always, std::optional<uint32_t> ifNear) {
    const std::pair filters = {always.value_or(m_namedFilter), ifNear.value_or(m_namedIfNearFilter)};
    if (filters == std::pair(m_namedFilter, m_namedIfNearFilter)) return;
    std::tie(m_namedFilter, m_namedIfNearFilter) = filters;
    ForEach([&](CAvAgent& view) { ApplyNameTagFilters(view); });
}

void CAvManager::ApplyNameTagFilters(CAvAgent& view) const {
    view.SetFlag(AV_VIEW_NAMED, view.FilterTest(m_namedFilter).has_value());
    view.SetFlag(AV_VIEW_NAMED_IF_NEAR, view.FilterTest(m_namedIfNearFilter).has_value());
}

void CAvManager::Hide() {
    if (!m_showCount) {
        m_scene.selection.HideMarkers();
        ForEach([](CAvAgent& view) { view.SetFlag(AV_VIEW_SUPPRESSED, true); });
    }
    --m_showCount;
}

void CAvManager::Show() {
    if (++m_showCount) return;
    ForEach([](CAvAgent& view) { view.SetFlag(AV_VIEW_SUPPRESSED, false); });
    m_scene.selection.ShowMarkers();
}
