#include "Vq/AgentView/Char/AvPendingGhosts.h"

#include "Vq/AgentView/Char/AvChar.h"
#include "Vq/AgentView/Core/AvManager.h"
#include "Vq/AgentView/Fx/AvGhost.h"
#include "Vq/AgentView/Keys/AvFiles.h"
#include "Vq/AgentView/Keys/AvModelKeys.h"
#include "Vq/Const/ConstEffect.h"
#include "Vq/Const/ConstSkill.h"
#include "Vq/Mission/Cli/MissionCli.h"

namespace {

constexpr float PERSON_RADIUS = 14;

// Effects that can occur in any fight.
constexpr FileId USUAL_FILES[] = {AV_FILE_TARGET_CURSOR,   AV_FILE_IMPACT, AV_FILE_IMPACT_PARRIED,
                                  AV_FILE_IMPACT_CRITICAL, AV_FILE_HEALED, AV_FILE_DRAINED,
                                  AV_FILE_SKILL_BROKEN};
constexpr EEffect USUAL_EFFECTS[] = {EFFECT_SHORT_WARM_UP, EFFECT_LONG_WARM_UP, EFFECT_ATTACK_SKILL,
                                     EFFECT_ARROW};

// How a fight lights up who takes part in it.
constexpr EAvModelEffect LIGHTS[][2] = {{AV_MODEL_EFFECT_SELECTED, AV_MODEL_EFFECT_HIT},
                                        {AV_MODEL_EFFECT_SELECTED, AV_MODEL_EFFECT_SELECTED},
                                        {AV_MODEL_EFFECT_HIT, AV_MODEL_EFFECT_HIT}};

HModel CreateModel(const PendingGhost& ghost) {
    return AvUtilCreateModel(ghost.file, ghost.point.value_or(Coord3f{}),
                             ghost.isLocal ? MODEL_CREATE_PRIORITY_SOUNDS : 0u);
}

void Link(const PendingGhost& ghost, const HModel& bearer, const HModel& model, uint32_t point) {
    constexpr uint32_t flags = MODEL_LINK_REMOVE_WHEN_DONE | MODEL_LINK_OWN_ALPHA;
    if (point != AV_POINT_BOTH_HANDS) return ModelLink(bearer, point, model, flags);
    ModelLink(bearer, AV_POINT_RIGHT_HAND, CreateModel(ghost), flags);
    ModelLink(bearer, AV_POINT_LEFT_HAND, model, flags);
}

}  // namespace

FileId AvGetEffectFile(uint32_t effect) {
    return effect < EFFECTS ? ConstEffectGet(effect).GetFile(MissionCliIsTerritory5Or6()) : 0;
}

void AvPreloadSkill(uint32_t skill) {
    for (const uint32_t effect : ConstSkillGetData(skill).effects)
        if (const FileId file = AvGetEffectFile(effect)) ModelPreload(file);
}

float AvGetEffectScale(const CAvAgent& view) {
    return std::clamp(view.GetRadius() / PERSON_RADIUS, AV_SCALE_MIN, AV_SCALE_MAX);
}

void CAvPendingGhosts::Launch(const PendingGhost& ghost) {
    if (!ghost.file) return;
    if (ModelPreload(ghost.file))
        Create(ghost);
    else
        m_waiting.Add(ghost);
}

CAvPendingGhosts::CAvPendingGhosts(const CAvManager& manager) : m_manager(manager) {
    for (const FileId file : USUAL_FILES) PrepareFile(file);
    for (const EEffect effect : USUAL_EFFECTS) PrepareFile(AvGetEffectFile(effect));
    for (uint32_t aura = 0; aura < AURAS_WITH_FILES; ++aura) PrepareFile(ConstAuraGet(aura).file);
    for (const AvDustFile& dust : AV_FILES_DUST) PrepareFile(dust.model);
}

void CAvPendingGhosts::Prepare(uint32_t skill) {
    for (const uint32_t effect : ConstSkillGetData(skill).effects) PrepareFile(AvGetEffectFile(effect));
}

void CAvPendingGhosts::PrepareFile(FileId file) {
    if (file && std::ranges::find(m_prepared, file, &Prepared::file) == m_prepared.end())
        m_prepared.Add({file});
}

bool CAvPendingGhosts::PrepareNext() {
    for (Prepared& each : m_prepared) {
        if (each.isMade || !ModelPreload(each.file)) continue;
        each.isMade = true;
        each.model = ModelCreate(each.file, {}, MODEL_CREATE_NO_IMPOSTOR | MODEL_CREATE_NO_SOUNDS);
        return true;
    }
    return false;
}

bool CAvPendingGhosts::PrepareAll() {
    while (PrepareNext()) {
    }
    for (Prepared& each : m_prepared)
        if (each.model && !std::exchange(each.isDrawn, true)) m_primers.Add(each.model);
    return m_isUnseen = !m_primers.IsEmpty() || m_nextLight < std::size(LIGHTS);
}

void CAvPendingGhosts::Render(const Coord3f& inView, TArray<HGrModel>& models) {
    constexpr float step = 0.2f;
    for (const HModel& model : std::exchange(m_lit, {}))
        for (const EAvModelEffect effect : LIGHTS[0]) ModelRemoveEffect(model, effect);
    if (!std::exchange(m_isUnseen, false)) return;
    m_primers.Draw(inView, models, step);
    if (m_nextLight == std::size(LIGHTS)) return;
    m_manager.ForEachChar([this](const CAvChar& view) { m_lit.Add(view.GetModel()); });
    for (const EAvModelEffect effect : LIGHTS[m_nextLight++])
        for (const HModel& model : m_lit) ModelAddEffect(model, effect);
}

void CAvPendingGhosts::Update() {
    PrepareNext();  // one in each frame
    m_waiting.RemoveIf([&](const PendingGhost& ghost) {
        const bool isThere = ModelPreload(ghost.file);
        if (isThere) Create(ghost);
        return isThere;
    });
}

void CAvPendingGhosts::Forget(AgentId agent) {
    m_waiting.RemoveIf(
        [&](const PendingGhost& ghost) { return ghost.owner == agent || ghost.target == agent; });
    LeaveWater(agent);
}

void CAvPendingGhosts::LeaveWater(AgentId agent) {
    m_waiting.RemoveIf([&](const PendingGhost& ghost) { return ghost.owner == agent && ghost.isOnWater; });
    if (const GhostId ripples = AvGhostFindWaterEffect(agent)) AvGhostDestroy(ripples, 0);
}

void CAvPendingGhosts::Create(const PendingGhost& pending) const {
    const CAvAgent* owner = m_manager.Find(pending.owner);
    const HModel model = owner || pending.point ? CreateModel(pending) : HModel();
    if (!model) return;
    const bool isBeam = ModelGetClassFlags(model) & AV_MODEL_BEAM;
    if (const uint32_t point = ModelGetCompanionFileId(model); pending.mayLink && point && !isBeam)
        return Link(pending, owner->GetModel(), model, point);

    const uint32_t flags = (pending.isOnBody ? GHOST_FLAG_CENTER_ON_BODY : 0u) |
                           (pending.isOnWater ? GHOST_FLAG_WATER_EFFECT : 0u);
    const GhostId ghost =
        pending.point ? AvGhostCreateAtPoint(model, pending.sequence, pending.seconds, *pending.point, flags)
                      : AvGhostCreateOnAgent(model, pending.sequence, pending.seconds, pending.owner, flags);
    if (pending.color) AvGhostSetColor(ghost, pending.color);
    if (pending.point) return;

    const uint32_t skeleton = ModelGetSkeletonFlags(model);
    if (pending.fitsOwner || pending.isOnWater || isBeam || skeleton & AV_SKELETON_FOLLOWS)
        AvGhostFollowAgent(ghost, pending.owner);
    if (pending.fitsOwner) AvGhostSetScale(ghost, AvGetEffectScale(*owner));
    if (!m_manager.Find(pending.target)) return;
    if (isBeam)
        AvGhostSetBeamTarget(ghost, pending.target);
    else if (skeleton & AV_SKELETON_FACES_TARGET)
        AvGhostSetFaceTarget(ghost, pending.target);
}
