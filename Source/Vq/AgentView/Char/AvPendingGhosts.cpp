#include "Vq/AgentView/Char/AvPendingGhosts.h"

#include "Vq/AgentView/Char/AvChar.h"
#include "Vq/AgentView/Core/AvManager.h"
#include "Vq/AgentView/Fx/AvGhost.h"
#include "Vq/AgentView/Keys/AvModelKeys.h"
#include "Vq/Const/ConstEffect.h"
#include "Vq/Const/ConstSkill.h"
#include "Vq/Mission/Cli/MissionCli.h"

namespace {

constexpr float PERSON_RADIUS = 14;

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

void CAvPendingGhosts::Update() {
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
