#include "Vq/AgentView/Things/AvGadget.h"

#include "Base/File/PendingFile.h"
#include "Engine/Gr/Scene/GrModelLayers.h"
#include "Vq/AgentView/Char/AvChar.h"
#include "Vq/AgentView/Core/AvScene.h"
#include "Vq/AgentView/Fx/AvMap.h"
#include "Vq/AgentView/Fx/AvProjectile.h"
#include "Vq/Const/ConstColor.h"
#include "Vq/Gadget/Cli/GadgetCli.h"
#include "Vq/Mission/Cli/MissionCli.h"

namespace {

constexpr uint32_t DYED_TEXTURE = 1, BANNER_TEXTURE = 2;
constexpr uint32_t COLOR_NAME = 0xFFFFFF00, COLOR_NEAR_NAME = 0xC0FFFF00;

uint32_t GetPlayFlags(uint32_t flags, EAvGadgetFlags animates) {
    return (flags & AV_GADGET_LOOP ? 0u : MODEL_PLAY_ONCE) |
           (flags & animates ? 0u : MODEL_PLAY_FROM_END | MODEL_PLAY_CUT);
}

}  // namespace

CAvGadget::CAvGadget(AvScene& scene, AgentId agent, uint32_t gadget)
    : CAvAgent(scene, agent, AV_TYPE_GADGET) {
    const GadgetEntry& entry = GadgetCliGetEntry(gadget);
    m_kind = entry.flags;
    m_modelFile = entry.modelFile;
    if (entry.scalePercent) m_modelScale = static_cast<float>(entry.scalePercent) / 100;
    BuildModel();
}

CAvGadget::~CAvGadget() { m_scene.sequencer.CompleteAll(m_waiting); }

void CAvGadget::BuildModel() {
    m_isAwaited = FileIsOnItsWay(m_modelFile);
    const HModel model = ModelCreate(m_isAwaited ? 0 : m_modelFile, m_position, MODEL_CREATE_NO_IMPOSTOR);
    ModelSetLayer(model, GR_MODEL_LAYER_PROPS);
    ModelSetScale(model, m_modelScale);
    SetModel(model);

    const bool isOpen = m_isOpen;
    const uint32_t flags = m_stateFlags & AV_GADGET_LOOP;
    On(Av::GadgetReset{flags});
    if (isOpen) Open(flags);
    if (m_teamToken)
        On(Av::GadgetSetTeam{m_teamToken});
    else if (m_color)
        Dye(m_color);
}

void CAvGadget::Update(float seconds) {
    if (m_isAwaited && FileExists(m_modelFile)) BuildModel();
    CAvAgent::Update(seconds);
    // Effects that are reported in later frames don't belong to these actions.
    for (const ActionChar& action : m_waiting) m_scene.sequencer.StopBinding(action);
}

void CAvGadget::CollectModels(bool isVisible, float seconds, TArray<HGrModel>& models) {
    if (isVisible) UpdateFade();
    // Animated even while it is out of view, so that a chest that opens behind the camera is open afterwards.
    const bool isDrawn = isVisible && IsShown() && !m_isAwaited;
    ModelAnimate(m_model, seconds, isDrawn ? &models : nullptr);
    m_isAnimated |= isDrawn;
}

void CAvGadget::FlushQueues() {
    while (!m_triggers.IsEmpty()) m_triggers.Flush();
}

std::optional<float> CAvGadget::FilterTest(uint32_t filter) const {
    const bool passes =
        filter & AV_FILTER_GADGET && m_kind & (GADGET_FLAG_USABLE | GADGET_FLAG_NAMED) && !m_isUntargetable;
    return passes ? std::optional(0.0f) : std::nullopt;
}

AvNameTag CAvGadget::GetNameTag(bool) {
    return {GadgetCliAgentGetName(m_agent), false, COLOR_NAME, COLOR_NEAR_NAME};
}

AvSequence CAvGadget::Open(uint32_t flags) {
    m_isOpen = true;
    m_stateFlags = flags;
    const AvSequence sequence = AvSeqPick(m_model, AV_SEQUENCE_GADGET_ACTIVATE);
    if (sequence)
        ModelPlaySequenceIndex(m_model, sequence.index, GetPlayFlags(flags, AV_GADGET_ANIMATE_OPENING));
    return sequence;
}

void CAvGadget::On(const Av::GadgetActivate& activate) {
    const AvSequence sequence = Open(activate.flags);
    m_triggers.Add(TRIGGER_TYPE_ACTIVATION,
                   AvSeqGetEventTime(m_model, sequence, AV_EVENT_STRIKE).value_or(0));
}

void CAvGadget::On(const Av::GadgetReset& reset) {
    m_isOpen = false;
    m_stateFlags = reset.flags;
    ModelPlaySequence(m_model, AV_SEQUENCE_GADGET_IDLE, GetPlayFlags(reset.flags, AV_GADGET_ANIMATE_CLOSING));
}

void CAvGadget::On(const Av::GadgetLaunch&) {
    const AvSequence sequence = AvSeqPick(m_model, AV_SEQUENCE_GADGET_LAUNCH);
    const std::optional<float> delay = AvSeqGetEventTime(m_model, sequence, AV_EVENT_STRIKE);
    if (!sequence)
        LogPrintf(LOG_ERROR, "Gadget lacks launch animation");
    else if (!delay)
        LogPrintf(LOG_ERROR, "Gadget launch animation lacks execute trigger");
    ModelPlaySequenceIndex(m_model, sequence ? sequence.index : 0, MODEL_PLAY_ONCE);
    m_triggers.Add(TRIGGER_TYPE_LAUNCH, delay.value_or(0));
}

void CAvGadget::On(const Av::ImpactWait& wait) {
    // The projectile may not have been launched yet. In that case the wait moves along with it.
    AvTrigger* launch = m_triggers.Find(TRIGGER_TYPE_LAUNCH);
    const auto isItsShot = [&](const ActionChar& action) {
        const auto* shot = std::get_if<Av::Projectile>(&action.what);
        return shot && shot->impactKey == wait.impactKey;
    };
    const bool isLoaded = launch && std::any_of(launch->actions.begin(), launch->actions.end(), isItsShot);
    Wait(wait, isLoaded ? *launch : m_triggers.FindOrAdd(TRIGGER_TYPE_IMPACT, wait.impactKey));
}

void CAvGadget::Wait(const AvAction& what, AvTrigger& trigger) {
    ActionChar& action = m_scene.sequencer.AddAction(m_agent, what);
    action.sequenceLink.Unlink();
    m_waiting.LinkTail(action);
    trigger.actions.LinkTail(action);
}

void CAvGadget::OnTrigger(AvTrigger& trigger) {
    if (trigger.type == TRIGGER_TYPE_ACTIVATION) return m_scene.drops.Release(m_agent);
    while (ActionChar* action = trigger.actions.Head()) {
        const auto* wait = std::get_if<Av::ImpactWait>(&action->what);
        if (wait && trigger.type == TRIGGER_TYPE_LAUNCH) {
            m_triggers.FindOrAdd(TRIGGER_TYPE_IMPACT, wait->impactKey).actions.LinkTail(*action);
            continue;
        }
        if (!wait) Throw(std::get<Av::Projectile>(action->what));
        AvCharActionRelease(m_scene, *action);
    }
}

void CAvGadget::Throw(const Av::Projectile& shot) {
    if (const FileId file = AvGetEffectFile(shot.effect))
        AvProjCreate({file, GetActionPoint(AV_POINT_GADGET_MISSILE), AvMapGroundPoint(shot.target),
                      shot.flightSeconds});
    m_triggers.Add(TRIGGER_TYPE_IMPACT, shot.flightSeconds).key = shot.impactKey;
}

void CAvGadget::On(const Av::GadgetSetColor& set) {
    m_teamToken = 0;
    m_color = set.color;
    Dye(m_color);
}

void CAvGadget::Dye(uint32_t color) const {
    for (const uint32_t slot : {BANNER_TEXTURE, DYED_TEXTURE}) {
        if (!ModelGetTexture(m_model, slot).texture) continue;
        ModelRestoreTexture(m_model, slot);
        if (color)
            GrTextureAdjust(ModelGetTexture(m_model, slot).texture, ConstColorGetAgentColorRecord(color));
        return;
    }
}

void CAvGadget::On(const Av::GadgetSetTeam& set) {
    const uint32_t party = MissionCliIsInGameMap() ? MissionCliFindTeam(set.teamToken) : 0;
    if (!party) return LogPrintf(LOG_ERROR, "Gadget %d is given to an unknown team", m_agent);
    m_teamToken = set.teamToken;
    if (!ModelGetTexture(m_model, BANNER_TEXTURE).texture) return Dye(MissionCliGetTeamColor(party));
    ModelRestoreTexture(m_model, BANNER_TEXTURE);
    GadgetCliTeamColorCallback(ModelGetTexture(m_model, BANNER_TEXTURE).texture, set.teamToken, true);
}

void CAvGadget::On(const Av::GadgetSetUntargetable& set) {
    m_isUntargetable = set.isOn;
    if (set.isOn) {
        SetTargeted(false);
        SetAutoTargeted(false);
    }
    m_scene.manager.ApplyNameTagFilters(*this);
}
