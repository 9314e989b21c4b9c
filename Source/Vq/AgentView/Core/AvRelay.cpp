#include "Vq/AgentView/Core/AvRelay.h"

#include "Engine/Agent/Agent.h"
#include "Vq/AgentView/Char/AvChar.h"
#include "Vq/AgentView/Core/AvCheck.h"
#include "Vq/AgentView/Fx/AvMap.h"
#include "Vq/AgentView/Fx/AvMusic.h"
#include "Vq/AgentView/Things/AvGadget.h"
#include "Vq/AgentView/Things/AvItem.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Item/Cli/ItemCli.h"

namespace {

template <class Handler, class Event>
concept Takes = requires(Handler& handler, const Event& event) {
    handler.On(event);
};

}  // namespace

CAvRelay::~CAvRelay() {
    AvSetLink(nullptr);
    AvShadowSetBlobsOnly(false);
}

void CAvRelay::Report(AgentId agent, const Av::Event& event) {
    if (agent > AGENT_MAX_ID || !AvIsSound(event))
        return LogPrintfThrottled(LOG_ERROR, "Agent view ignores a faulty report of kind %d", event.index());
    std::visit([&](const auto& report) { Dispatch(agent, report); }, event);
}

template <class Event>
void CAvRelay::Dispatch(AgentId agent, const Event& event) {
    if constexpr (requires { this->On(agent, event); }) {
        On(agent, event);
    } else if constexpr (std::is_constructible_v<AvEffect, Event>) {
        QueueEffect(agent, event);
    } else if constexpr (Takes<CAvMannequins, Event>) {
        m_scene.mannequins.On(event);
    } else {
        constexpr bool isAction = std::is_constructible_v<AvAction, Event>;
        static_assert(isAction || Takes<CAvChar, Event> || Takes<CAvGadget, Event>,
                      "nobody takes this event");
        if (CAvChar* view = m_scene.manager.FindChar(agent)) {
            if constexpr (isAction) view->QueueAction(event);
            if constexpr (Takes<CAvChar, Event>) view->On(event);
        } else if constexpr (Takes<CAvGadget, Event>) {
            if (CAvGadget* gadget = m_scene.manager.FindGadget(agent)) gadget->On(event);
        }
    }
}

std::optional<AvBody> CAvRelay::FindBody(AgentId agent) const {
    const CAvAgent* view = m_scene.manager.Find(agent);
    if (!view) return {};
    return AvBody{view->GetPosition(), view->GetHeight(), view->GetType() == AV_TYPE_CHAR};
}

void CAvRelay::QueueEffect(AgentId agent, const AvEffect& effect) {
    CAvChar* view = m_scene.manager.FindChar(agent);
    if (!view && (!agent || !AvCharData::IsChangedBy(effect))) return;
    AvCharData& data = m_scene.charData.Get(agent);
    const uint32_t statusBefore = data.status;
    const float applied = data.Take(effect);
    if (view && statusBefore & ~data.status & CHAR_STATUS_DEAD && data.GetHealth().GetShown() != 0)
        view->Log("Health non-zero on resurrect");
    if (view) return view->QueueEffect(effect, applied);

    AvCharAnnounceStatus(agent, statusBefore, data.status);
    if (AvIsAny<Av::ChangeLevel>(effect)) FrameBroadcastMsg(UI_MSG_AGENT_LEVEL, {agent, data.level});
}

// Removes an old view of the agent. An item's view may still wait to be picked up when its id is used again.
bool CAvRelay::MakeRoom(AgentId agent, std::string_view kind) {
    if (!AgentValidate(agent)) {
        LogPrintfThrottled(LOG_ERROR, "Agentview of a %s that isn't in the world", kind);
        return false;
    }
    if (const CAvAgent* old = m_scene.manager.Find(agent))
        LogPrintf(LOG_ERROR, "Agentview type %d replaced by %s", old->GetType(), kind);
    m_scene.manager.Remove(agent);
    return true;
}

// Characters

void CAvRelay::On(AgentId agent, const Av::CreateChar& create) {
    if (!MakeRoom(agent, "character")) return;
    m_scene.manager.Add(std::make_unique<CAvChar>(m_scene, agent, create.classId, create.player));
    m_scene.selection.OnAppear(agent);
    FrameBroadcastMsg(UI_MSG_AGENT_VIEW_CREATED, agent);
}

void CAvRelay::On(AgentId agent, const Av::DestroyChar&) {
    if (m_scene.manager.FindChar(agent)) m_scene.manager.Remove(agent);
    FrameBroadcastMsg(UI_MSG_AGENT_VIEW_DESTROYED, agent);
}

void CAvRelay::On(AgentId agent, const Av::DataReset&) {
    if (m_scene.charData.Find(agent)) m_scene.charData.Get(agent).Reset();
}

template <class Event, class Change>
void CAvRelay::SetData(AgentId agent, const Event& event, Change&& change) {
    change(m_scene.charData.Get(agent));
    if (CAvChar* view = m_scene.manager.FindChar(agent)) view->On(event);
}

void CAvRelay::On(AgentId agent, const Av::SetStatFraction& set) {
    SetData(agent, set, [&](AvCharData& data) { data.stats[set.stat].target = set.fraction; });
}

void CAvRelay::On(AgentId agent, const Av::SetLevel& set) {
    SetData(agent, set, [&](AvCharData& data) { data.level = set.level; });
    FrameBroadcastMsg(UI_MSG_AGENT_LEVEL, {agent, set.level});
}

void CAvRelay::On(AgentId agent, const Av::SetProfessions& set) {
    const UiProfessions professions = {agent, ECharProfession{set.primary}, ECharProfession{set.secondary}};
    SetData(agent, set, [&](AvCharData& data) {
        data.primary = professions.primary;
        data.secondary = professions.secondary;
    });
    FrameBroadcastMsg(UI_MSG_AGENT_PROFESSIONS, professions);
}

void CAvRelay::Retint(AgentId agent) {
    if (CAvChar* view = m_scene.manager.FindChar(agent)) view->ApplyTint();
}

void CAvRelay::On(AgentId agent, const Av::SetGuild& set) {
    if (std::exchange(m_scene.charData.Get(agent).guild, set.guild) != set.guild || set.always) Retint(agent);
}

void CAvRelay::On(AgentId agent, const Av::SetTeamColor& set) {
    if (std::exchange(m_scene.charData.Get(agent).teamColor, set.color) == set.color) return;
    Retint(agent);
    m_scene.selection.Refresh(agent);
}

void CAvRelay::On(AgentId agent, const Av::SetPose& set) { m_scene.charData.Get(agent).pose = set.pose; }

// Gadgets and items

void CAvRelay::On(AgentId agent, const Av::CreateGadget& create) {
    if (MakeRoom(agent, "gadget"))
        m_scene.manager.Add(std::make_unique<CAvGadget>(m_scene, agent, create.gadget));
}

void CAvRelay::On(AgentId agent, const Av::DestroyGadget&) {
    if (m_scene.manager.FindGadget(agent)) m_scene.manager.Remove(agent);
}

void CAvRelay::On(AgentId agent, const Av::CreateItem& create) {
    if (!ItemCliValidate(create.item))
        return LogPrintfThrottled(LOG_ERROR, "Agentview of an unreported item");
    if (MakeRoom(agent, "item")) m_scene.manager.Add(std::make_unique<CAvItem>(m_scene, agent, create.item));
}

void CAvRelay::On(AgentId agent, const Av::ItemRemove&) {
    const CAvItem* item = m_scene.manager.FindItem(agent);
    if (item && !item->IsBeingPickedUp()) m_scene.manager.Remove(agent);
}

void CAvRelay::On(AgentId agent, const Av::ItemPickUp& pickUp) {
    CAvItem* item = m_scene.manager.FindItem(agent);
    if (item && m_scene.manager.FindChar(pickUp.picker))
        item->StartPickUp(pickUp.picker);
    else
        On(agent, Av::ItemRemove{});
}

void CAvRelay::On(AgentId agent, const Av::ItemRebuild&) {
    if (CAvItem* item = m_scene.manager.FindItem(agent)) item->Rebuild();
}

void CAvRelay::On(AgentId agent, const Av::ItemDropFrom& drop) {
    if (m_scene.manager.FindChar(drop.source) || m_scene.manager.FindGadget(drop.source))
        m_scene.drops.Announce(agent, drop.source);
}

void CAvRelay::On(AgentId agent, const Av::ItemSetOwner& set) {
    if (CAvItem* item = m_scene.manager.FindItem(agent)) item->SetOwner(set.owner);
}

// The whole scene

void CAvRelay::On(AgentId agent, const Av::SetControlledAgent&) {
    m_scene.manager.SetControlledAgent(agent);
    FrameBroadcastMsg(UI_MSG_WATCHED_AGENT_CHANGED, agent);
}

void CAvRelay::On(AgentId, const Av::SetControlledMarker& set) {
    const CharMarker* marker = CharCliMarkerGet(set.marker);
    if (!marker) return LogPrintf(LOG_ERROR, "Marker %d can't be watched: there is none", set.marker);
    const AgentPoint point = marker->point;
    m_scene.manager.SetControlledMarker(set.marker, AvMapGroundPoint(point));
    FrameBroadcastMsg(UI_MSG_CAMERA_WATCH_MARKER, {set.marker, point});
}

void CAvRelay::On(AgentId agent, const Av::SetTarget&) {
    m_scene.selection.SetTargets(agent, m_scene.selection.GetAuto());
}

void CAvRelay::On(AgentId, const Av::SetCinematic& set) {
    CAvManager& manager = m_scene.manager;
    if (set.isOn == manager.IsCinematic()) return;
    manager.SetCinematic(set.isOn);
    AvShadowSetBlobsOnly(set.isOn);
    if (set.isOn) return manager.Hide();
    manager.Show();
    manager.ForEachChar([](CAvChar& view) {
        view.On(Av::EndSequence{});
        view.On(Av::Reequip{.clear = false});
    });
}

void CAvRelay::On(AgentId, const Av::RefreshPartyAll&) {
    m_scene.manager.ForEachChar([](CAvChar& view) { view.On(Av::RefreshParty{}); });
}

void CAvRelay::On(AgentId, const Av::GroundEffect& effect) {
    m_scene.groundEffects.LinkTail(m_scene.sequencer.AddEffect(0, effect));
    AvCharApplyGroundEffects(m_scene);
}

void CAvRelay::On(AgentId, const Av::PreloadSkill& preload) { m_scene.fightPrimers.Prepare(preload.skill); }

void CAvRelay::On(AgentId, const Av::MusicPlay& play) { AvMusicSetByIndex(play.music); }
