#include "Vq/AgentView/Select/AvSelection.h"

#include "Vq/AgentView/Char/AvChar.h"
#include "Vq/AgentView/Core/AvScene.h"
#include "Vq/AgentView/Fx/AvMap.h"
#include "Vq/Char/Cli/CharCli.h"

namespace {

void MoveMark(const CAvManager& manager, void (CAvAgent::*mark)(bool), AgentId from, AgentId to) {
    if (from == to) return;
    if (CAvAgent* view = manager.Find(from)) (view->*mark)(false);
    if (CAvAgent* view = manager.Find(to)) (view->*mark)(true);
}

}  // namespace

AgentId CAvSelection::Check(AgentId agent) const { return m_manager.Find(agent) ? agent : 0; }

AgentId CAvSelection::ChooseAutoMarked() const {
    if (!m_targets.manual || m_targets.manual == m_targets.automatic) return 0;
    const CAvChar* manual = m_manager.FindChar(m_targets.manual);
    const bool isFighting = manual && manual->GetAllegiance() == CHAR_ALLEGIANCE_FOE;
    return isFighting && m_settings.autoTargetMode != AV_AUTO_TARGET_WALKING ? 0 : m_targets.automatic;
}

void CAvSelection::SetTargets(AgentId manual, AgentId automatic) {
    const Targets now = {Check(manual), Check(automatic)};
    if (now.manual) m_lost = 0;
    if (!m_manager.IsShown() || now == m_targets) return;

    const Targets before = std::exchange(m_targets, now);
    const AgentId markedBefore = std::exchange(m_autoMarked, ChooseAutoMarked());
    const bool hasChanged = before.GetShown() != now.GetShown(),
               hasMarkChanged = markedBefore != m_autoMarked;
    MoveMark(m_manager, &CAvAgent::SetTargeted, before.GetShown(), now.GetShown());
    MoveMark(m_manager, &CAvAgent::SetAutoTargeted, markedBefore, m_autoMarked);
    if (hasMarkChanged) aimSeconds = 0;
    if (hasChanged || hasMarkChanged) CharCliSetTarget(now.GetShown(), m_autoMarked);
    FrameBroadcastMsg(UI_MSG_TARGET_CHANGED,
                      {now.GetShown(), hasChanged, now.automatic, now.automatic != before.automatic,
                       now.manual, now.manual != before.manual});
}

void CAvSelection::SetSelected(AgentId agent) {
    if (!m_manager.IsShown()) return;
    const AgentId before = std::exchange(m_selected, Check(agent));
    MoveMark(m_manager, &CAvAgent::SetSelected, before, m_selected);
}

bool CAvSelection::MayRestore(AgentId agent) const {
    const CAvChar* character = m_manager.FindChar(agent);
    return AvMapGetKind() != MISSION_MAP_OUTPOST && Check(agent) &&
           !(character && character->HasClassFlag(CHAR_CLASS_FLAG_UNTARGETABLE));
}

void CAvSelection::OnAppear(AgentId agent) {
    if (agent == m_lost && MayRestore(agent)) SetTargets(agent, m_targets.automatic);
}

void CAvSelection::OnRemove(AgentId agent, bool mayReturn) {
    const auto [manual, automatic] = m_targets;
    if (agent == manual || agent == automatic)
        SetTargets(agent == manual ? 0 : manual, agent == automatic ? 0 : automatic);
    if (agent == manual && mayReturn) m_lost = agent;
    if (agent == m_selected) SetSelected(0);
}

void CAvSelection::Refresh(AgentId agent) {
    if (!agent) return;
    const Targets targets = m_targets;
    const AgentId selected = m_selected;
    OnRemove(agent, false);
    SetTargets(targets.manual, targets.automatic);
    SetSelected(selected);
}

void CAvSelection::HideMarkers() {
    m_savedManual = m_targets.manual;
    m_savedSelected = m_selected;
    SetTargets(0, 0);
    SetSelected(0);
}

void CAvSelection::ShowMarkers() {
    if (const AgentId manual = std::exchange(m_savedManual, 0); MayRestore(manual)) SetTargets(manual, 0);
    if (const AgentId selected = std::exchange(m_savedSelected, 0); MayRestore(selected))
        SetSelected(selected);
}
