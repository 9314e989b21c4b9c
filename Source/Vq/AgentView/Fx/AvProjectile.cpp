#include "Vq/AgentView/Fx/AvProjectile.h"

#include "Vq/AgentView/Keys/AvModelKeys.h"

#include "Engine/Map/Map.h"
#include "Vq/AgentView/Fx/AvModelUtil.h"
#include "Vq/AgentView/Fx/AvSound.h"
#include "Vq/AgentView/Fx/AvStreak.h"
#include "Vq/Const/ConstEffect.h"

namespace {

constexpr float DISTANCE_MIN = 12, DISTANCE_MAX = 5000;
constexpr float GRAVITY = 720, GRAVITY_MAX = 7200, CLIMB_MAX = 5000;
constexpr float FLAT_SECONDS = 0.25f;  // shorter flights ignore hills
constexpr float STALE_SECONDS = 1;     // arrivals longer ago make no sound

struct Projectile {
    HModel model;
    AvArc arc;
    float seconds;
    uint32_t streakClass;  // 0 once the streak has begun
    bool facesBackward;
    float elapsed = 0;
};

TArray<Projectile> s_projectiles;
TArray<Coord3f> s_terrain;

float GetLevelDistance(const Coord3f& a, const Coord3f& b) {
    return MathLength(Coord2f{b.x - a.x, b.y - a.y});
}

// A projectile always moves over the ground, so `along` never points straight up.
void PlaceShot(const Projectile& shot) {
    const Coord3f along = MathNormalize(shot.arc.GetVelocity(shot.elapsed));
    const Coord3f forward = shot.facesBackward ? -along : along;
    const Coord3f up = MathNormalize(MathCross(forward, MathCross(forward, {0, 0, 1})));
    AvUtilSetPose(shot.model, shot.arc.GetPosition(shot.elapsed), forward, up);
}

// False when the projectile has arrived.
bool Fly(Projectile& shot, float seconds, TArray<HGrModel>& models) {
    shot.elapsed += seconds;
    if (shot.elapsed > shot.seconds) {
        if (shot.elapsed - shot.seconds < STALE_SECONDS)
            AvSoundPlayModelEffect(shot.model, AV_MODEL_SOUND_ARRIVAL, shot.arc.GetPosition(shot.seconds),
                                   false);
        return false;
    }
    PlaceShot(shot);
    ModelAnimate(shot.model, seconds, &models);
    if (const uint32_t streakClass = std::exchange(shot.streakClass, 0))
        AvStreakCreate(streakClass, shot.model, shot.seconds - shot.elapsed, true);
    return true;
}

}  // namespace

std::optional<AvArc> AvProjFitArc(const Coord3f& start, const Coord3f& end, float seconds,
                                  std::span<const Coord3f> terrain) {
    if (terrain.empty()) return std::nullopt;
    const float distance = GetLevelDistance(start, terrain.back()), speed = distance / seconds;
    if (!std::isnormal(speed)) return std::nullopt;

    const float drop = std::min(terrain.back().z, end.z) - start.z;
    float gravity = GRAVITY;
    const auto getSink = [&] { return drop / seconds - gravity * seconds; };
    for (size_t i = 1; seconds > FLAT_SECONDS && i + 1 < terrain.size(); ++i) {
        const float t = GetLevelDistance(start, terrain[i]) / speed, ground = terrain[i].z - start.z;
        const float bend = t * (t - seconds);
        if (bend && t * (gravity * t + getSink()) > ground)
            gravity = std::min((ground - drop * t / seconds) / bend, GRAVITY_MAX);
    }
    if (!(std::abs(gravity) <= GRAVITY_MAX && std::abs(getSink()) <= CLIMB_MAX)) return std::nullopt;
    const Coord2f level = MathNormalize(Coord2f{end.x - start.x, end.y - start.y}) * speed;
    return AvArc{start, {level.x, level.y, getSink()}, gravity};
}

bool AvProjCreate(const AvProjDesc& desc) {
    ASSERT(desc.streakClass < STREAK_CLASSES);
    const float distance = GetLevelDistance(desc.start, desc.end);
    if (!(desc.seconds > 0) || !ModelPreload(desc.file)) return false;
    if (!(distance >= DISTANCE_MIN && distance <= DISTANCE_MAX)) return false;
    s_terrain.Clear();
    if (!MapQueryTerrainLine({desc.start.x, desc.start.y}, {desc.end.x, desc.end.y}, s_terrain)) return false;
    const std::optional<AvArc> arc = AvProjFitArc(desc.start, desc.end, desc.seconds, s_terrain);
    if (!arc) return false;

    const HModel model = ModelCreate(desc.file, desc.start, MODEL_CREATE_NO_IMPOSTOR);
    ModelPlaySequence(model, AV_SEQUENCE_FLIGHT, MODEL_PLAY_CUT | MODEL_PLAY_ONCE);
    s_projectiles.Add({model, *arc, desc.seconds, desc.streakClass, desc.facesBackward});
    return true;
}

void AvProjUpdateAll(float seconds, TArray<HGrModel>& models) {
    for (Projectile& shot : s_projectiles)
        if (!Fly(shot, seconds, models)) shot.model = nullptr;
    s_projectiles.RemoveIf([](const Projectile& shot) { return !shot.model; });
}

void AvProjShutdown() {
    s_projectiles = {};
    s_terrain = {};
}

size_t AvProjGetCount() { return s_projectiles.Count(); }
