#include "Vq/AgentView/Fx/AvGhost.h"

#include <deque>

#include "Base/Rtl/Math.h"
#include "Engine/Gr/Scene/GrModelLayers.h"
#include "Engine/Map/Map.h"
#include "Vq/AgentView/Fx/AvModelUtil.h"
#include "Vq/AgentView/Fx/AvTrigger.h"
#include "Vq/Const/ConstColor.h"

namespace {

constexpr float ABOVE_WATER = 0.5f;

struct GhostState {
    GhostId id = {};
    HModel model = {};
    Coord3f position = {};
    uint32_t flags = 0;
    Coord2f facing = {1, 0};
    AgentId agent = 0, target = 0;
    uint32_t attachKey = 0;
    bool isBeam = false, facesTarget = false;
    bool isWaterEffect = false;  // false once its end has been ordered
    bool hasMoved = false;
    bool isDying = false;
    void (*onDestroy)(GhostId) = nullptr;
};

// The trigger first begins the ghost's end, and then completes it.
struct Ghost final : GhostState, CTrigger {
    void OnFire() override;
};

AvBodyFinder s_findBody;
std::deque<Ghost> s_ghosts;  // an entry without a model is free
TArray<uint32_t> s_freeIndices;
uint32_t s_lastSerial;

Ghost* Find(GhostId id) {
    return id && id.index < s_ghosts.size() && s_ghosts[id.index].id == id ? &s_ghosts[id.index] : nullptr;
}

void Ghost::OnFire() {
    const GhostId self = id;
    if (std::exchange(isDying, true)) return AvGhostDestroyNow(self);
    if (onDestroy) onDestroy(self);
    if (id != self) return;
    const float particleSeconds = ModelStopEffects(model, true);
    if (particleSeconds > 0) return AvTriggerSet(*this, particleSeconds);
    AvGhostDestroyNow(self);
}

Coord3f GetMiddle(const AvGhostBody& body) { return body.position - Coord3f{0, 0, body.height / 2}; }

Coord3f GetPlace(const AvGhostBody& body, uint32_t flags) {
    return flags & GHOST_FLAG_CENTER_ON_BODY ? GetMiddle(body) : body.position;
}

void SetBeamEnd(const Ghost& ghost, EModelShaderParam end, const AvGhostBody& body) {
    const Coord3f point =
        AvUtilGetActionPoint(*body.animatedModel, ghost.attachKey).value_or(GetMiddle(body));
    ModelSetShaderParam(ghost.model, end, {point.x, point.y, point.z, 0});
}

Coord3f FindFollowedPoint(const Ghost& ghost, const AvGhostBody& body) {
    if (!ghost.attachKey || !body.animatedModel) return GetPlace(body, ghost.flags);
    const std::optional<AvGhostBody> target = ghost.isBeam ? s_findBody(ghost.target) : std::nullopt;
    if (!target || !target->animatedModel)
        return AvUtilGetActionPoint(*body.animatedModel, ghost.attachKey)
            .value_or(GetPlace(body, ghost.flags));
    SetBeamEnd(ghost, MODEL_PARAM_LIGHTNING_SOURCE, body);
    SetBeamEnd(ghost, MODEL_PARAM_LIGHTNING_TARGET, *target);
    return body.position;
}

void Place(Ghost& ghost) {
    if (const std::optional<AvGhostBody> body = ghost.agent ? s_findBody(ghost.agent) : std::nullopt) {
        ghost.position = FindFollowedPoint(ghost, *body);
        if (ghost.flags & GHOST_FLAG_WATER_EFFECT) ghost.position.z = MapGetWaterLevel() - ABOVE_WATER;
        if (!ghost.facesTarget) ghost.facing = body->direction;
        ghost.hasMoved = true;
    }
    if (const std::optional<AvGhostBody> target =
            ghost.facesTarget ? s_findBody(ghost.target) : std::nullopt) {
        ghost.facing = {target->position.x - ghost.position.x, target->position.y - ghost.position.y};
        ghost.hasMoved = true;
    }
    if (!std::exchange(ghost.hasMoved, false)) return;
    const Coord2f facing =
        std::isnormal(MathLengthSq(ghost.facing)) ? MathNormalize(ghost.facing) : Coord2f{1, 0};
    ModelSetPositionForward(ghost.model, ghost.position, {facing.x, facing.y, 0});
}

}  // namespace

void AvGhostInit(AvBodyFinder findBody) { s_findBody = findBody; }

void AvGhostShutdown() {
    s_ghosts.clear();
    s_freeIndices = {};
}

GhostId AvGhostCreate(const FilePath& file, uint32_t sequence, float lifetime, const Coord3f& position,
                      uint32_t flags) {
    if (!(flags & GHOST_FLAG_SKIP_PRELOAD) && !ModelPreload(file)) return {};
    uint32_t createFlags = MODEL_CREATE_NO_IMPOSTOR;
    if (flags & GHOST_FLAG_MODEL_OPTION) createFlags |= MODEL_CREATE_PRIORITY_SOUNDS;
    const HModel model = ModelCreate(file, position, createFlags);
    ModelSetLayer(model, GR_MODEL_LAYER_EFFECTS);
    return AvGhostCreateAtPoint(model, sequence, lifetime, position, flags);
}

GhostId AvGhostCreateAtPoint(const HModel& model, uint32_t sequence, float lifetime, const Coord3f& position,
                             uint32_t flags) {
    ASSERT(!(flags & GHOST_FLAG_CENTER_ON_BODY && flags & GHOST_FLAG_WATER_EFFECT));
    if (s_freeIndices.IsEmpty()) {
        s_freeIndices.Add(uint32_t(s_ghosts.size()));
        s_ghosts.emplace_back();
    }
    const GhostId id = {s_freeIndices.Pop(), ++s_lastSerial};
    Ghost& ghost = s_ghosts[id.index];
    static_cast<GhostState&>(ghost) = {.id = id, .model = model, .position = position, .flags = flags};

    const ModelSequenceRange range = ModelGetSequenceRange(model, sequence);
    const uint32_t index = range.count ? range.first : 0;
    ModelPlaySequenceIndex(model, index, lifetime ? MODEL_PLAY_CUT : MODEL_PLAY_CUT | MODEL_PLAY_ONCE);
    if (lifetime != INFINITY)
        AvTriggerSet(ghost, lifetime ? lifetime : ModelQuerySequence(model, index).seconds);
    return id;
}

GhostId AvGhostCreateOnAgent(const HModel& model, uint32_t sequence, float lifetime, AgentId agent,
                             uint32_t flags) {
    const std::optional<AvGhostBody> body = s_findBody(agent);
    if (body) ModelMoveTo(model, GetPlace(*body, flags));
    return AvGhostCreateAtPoint(model, sequence, lifetime, body ? GetPlace(*body, flags) : Coord3f{}, flags);
}

void AvGhostFollowAgent(GhostId id, AgentId agent) {
    Ghost* ghost = Find(id);
    if (!ghost) return;
    ghost->agent = agent;
    ghost->attachKey = ModelGetCompanionFileId(ghost->model);
    ghost->isWaterEffect = ghost->flags & GHOST_FLAG_WATER_EFFECT;
}

void AvGhostSetBeamTarget(GhostId id, AgentId target) {
    if (Ghost* ghost = Find(id)) std::tie(ghost->target, ghost->isBeam) = std::pair(target, true);
}

void AvGhostSetFaceTarget(GhostId id, AgentId target) {
    if (Ghost* ghost = Find(id)) std::tie(ghost->target, ghost->facesTarget) = std::pair(target, true);
}

void AvGhostSetFacing(GhostId id, Coord2f direction) {
    Ghost* ghost = Find(id);
    if (!ghost) return;
    ghost->facing = direction;
    ghost->facesTarget = false;
    ghost->hasMoved = true;
}

void AvGhostSetScale(GhostId id, float scale) {
    if (Ghost* ghost = Find(id); ghost && scale > 0) ModelSetScale(ghost->model, scale);
}

void AvGhostSetColor(GhostId id, uint32_t colorId) {
    Ghost* ghost = Find(id);
    if (!ghost) return;
    if (const HGrTexture texture = ModelGetTexture(ghost->model, 0).texture)
        GrTextureAdjust(texture, ConstColorGetAgentColorRecord(colorId));
}

void AvGhostPlaySequence(GhostId id, uint32_t sequence) {
    // MODEL_PLAY_CONTINUE, since a loop that is requested in every frame must not restart each time.
    if (Ghost* ghost = Find(id)) ModelPlaySequence(ghost->model, sequence, MODEL_PLAY_CONTINUE);
}

void AvGhostSetDestroyCallback(GhostId id, void (*callback)(GhostId)) {
    if (Ghost* ghost = Find(id)) ghost->onDestroy = callback;
}

void AvGhostDestroy(GhostId id, float delaySeconds) {
    Ghost* ghost = Find(id);
    if (!ghost) return;
    ghost->isWaterEffect = false;
    const bool endsSooner = ghost->IsPending() && ghost->GetSecondsLeft() <= delaySeconds;
    if (!ghost->isDying && !endsSooner) AvTriggerSet(*ghost, delaySeconds);
}

void AvGhostDestroyNow(GhostId id) {
    Ghost* ghost = Find(id);
    if (!ghost) return;
    AvTriggerCancel(*ghost);
    static_cast<GhostState&>(*ghost) = {};
    s_freeIndices.Add(id.index);
}

GhostId AvGhostFindWaterEffect(AgentId agent) {
    for (const Ghost& ghost : s_ghosts)
        if (ghost.isWaterEffect && ghost.agent == agent) return ghost.id;
    return {};
}

bool AvGhostUpdateAll(float seconds, TArray<HGrModel>& models) {
    const size_t before = models.Count();
    for (Ghost& ghost : s_ghosts) {
        if (!ghost.model) continue;
        Place(ghost);
        ModelAnimate(ghost.model, seconds, &models,
                     ghost.isDying ? uint32_t(MODEL_ANIMATE_HIDE_GEOMETRY) : 0);
    }
    return models.Count() != before;
}

size_t AvGhostGetCount() { return s_ghosts.size() - s_freeIndices.Count(); }
