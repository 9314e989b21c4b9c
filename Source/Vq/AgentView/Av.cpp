// Starts and stops the views, and runs the steps of a frame in their order.
#include "Vq/AgentView/Av.h"

#include "Engine/Agent/Agent.h"
#include "Vq/AgentView/Char/AvChar.h"
#include "Vq/AgentView/Core/AvRelay.h"
#include "Vq/AgentView/Core/AvRunning.h"
#include "Vq/AgentView/Fx/AvFootprint.h"
#include "Vq/AgentView/Fx/AvMap.h"
#include "Vq/AgentView/Fx/AvMusic.h"
#include "Vq/AgentView/Fx/AvProjectile.h"
#include "Vq/AgentView/Fx/AvSound.h"
#include "Vq/AgentView/Fx/AvStreak.h"
#include "Vq/Mission/Cli/MissionCli.h"

namespace {

AvSettings s_settings;
std::optional<AvScene> s_scene;
std::optional<CAvRelay> s_relay;
bool s_hasFallbacks;

std::optional<AvGhostBody> FindBody(AgentId agent) {
    const CAvAgent* view = s_scene ? s_scene->manager.Find(agent) : nullptr;
    if (!view) return {};
    return AvGhostBody{view->GetPosition(), view->GetDirection(), view->GetHeight(),
                       view->IsAnimated() ? &view->GetModel() : nullptr};
}

bool IsPartyAlert() {
    bool isAlert = false;
    s_scene->manager.ForEachChar(
        [&](const CAvChar& view) { isAlert |= view.IsAlert() && view.IsPartyMember(); });
    return isAlert;
}

void MeasureDanger(AvDanger& danger) {
    s_scene->manager.ForEachChar([&](const CAvChar& view) {
        const uint32_t level = view.GetShownData().level;
        if (view.IsPartyMember() &&
            view.FilterTest(AV_FILTER_FRIEND | AV_FILTER_NPC | AV_FILTER_PLAYER | AV_FILTER_NO_DEAD))
            danger.AddPartyMember(level);
        if (view.FilterTest(AV_FILTER_FOE | AV_FILTER_NO_DEAD))
            danger.AddFoe(level, view.GetCameraDistance(), view.IsGlowing());
    });
}

}  // namespace

AvSettings& AvGetSettings() { return s_settings; }
AvScene* AvGetScene() { return s_scene ? &*s_scene : nullptr; }

void AvInit() {
    AvShutdown();
    if (!std::exchange(s_hasFallbacks, true)) AvSeqInstallFallbacks();
    AvTriggerReset();
    AvMapInit(MissionCliGetMap(), MissionCliGetMissionId());
    AvGhostInit(FindBody);
    AvFootprintInit();
    AvShadowInit();
    AvStreakInit();
    AvSoundInit();
    AvMusicInit();
    s_relay.emplace(s_scene.emplace(s_settings));
}

void AvShutdown() {
    if (!s_scene) return;
    // Views go first, since they use everything else until their end. Most are removed with their agents.
    AgentClear(true);
    s_scene->manager.RemoveAll();
    s_relay.reset();
    s_scene.reset();

    AvGhostShutdown();
    AvStreakShutdown();
    AvProjShutdown();
    AvMusicShutdown();
    AvSoundShutdown();
    AvShadowShutdown();
    AvFootprintShutdown();
    AvMapShutdown();
    AvTriggerReset();
    AvLogShutdown();
}

void AvSetCamera(const Coord3f& eye, const Coord3f& target) {
    s_settings.eye = eye;
    // A camera that looks straight down, or stands on its target, keeps its last direction.
    if (eye != target) s_settings.viewDirection = MathNormalize(target - eye);
    if (AvFlat(eye) != AvFlat(target)) s_settings.cameraDirection = MathNormalize(AvFlat(target - eye));
}

Coord2f AvGetCameraDir() { return s_settings.cameraDirection; }

void AvUpdate(float seconds) {
    if (!s_scene || !(seconds > 0 && std::isfinite(seconds))) return;
    AvScene& scene = *s_scene;
    scene.fightPrimers.Update();
    scene.ghosts.Update();
    AvMusicUpdate(seconds, IsPartyAlert(), MeasureDanger);
    AvTriggerAdvance(seconds);
    scene.charData.Advance(seconds);
    scene.manager.Update(seconds);
    AvCharApplyGroundEffects(scene);
    scene.drops.Update();
    scene.autoTarget.Update(seconds);
    AvShadowUpdateAll();
    scene.animSets.Purge();
    scene.sequencer.RunDeferred();
}

AvModelRange AvRender(float seconds, TArray<HGrModel>& models) {
    if (!s_scene) return {models.Count()};
    const size_t before = models.Count();
    CpsUpdatePending();
    AvShadowUpdateProximity(s_scene->manager.GetReferencePoint());
    AvFootprintRender(s_settings.eye, models);
    AvGhostUpdateAll(seconds, models);

    const size_t first = models.Count();
    s_scene->manager.Render(seconds, models);
    s_scene->mannequins.Render(s_settings.eye, models);
    const size_t count = models.Count() - first;

    AvProjUpdateAll(seconds, models);
    AvStreakUpdateAll(seconds, models);
    constexpr float inView = 200;
    s_scene->fightPrimers.Render(s_settings.eye + s_settings.viewDirection * inView, models);
    GrModelListSetCamera(std::span(models).subspan(before));
    return {first, count};
}

uint32_t AvPrefGet(EAvPref) { return AvShadowGetType(); }
void AvPrefSet(EAvPref, uint32_t value) { AvShadowSetType(std::min(value, AV_SHADOW_TYPES - 1)); }
void AvSetTextStyle(bool showSkillNames) { s_settings.showsSkillNames = showSkillNames; }

bool AvPrepareFights() { return s_scene && s_scene->fightPrimers.PrepareAll(); }

void AvLogSaved() { LogPrintf(LOG_ERROR, "AgentView log saved to disk"); }
