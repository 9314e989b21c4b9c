// The camera's messages, and effects on the whole picture: cinematics, death, flashes and hazes.
#include "Base/Rtl/Log.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Services/PostProc/PostProc.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Game/Camera/GmCam.h"
#include "Vq/Ui/Game/View/Assets.h"
#include "Vq/Ui/Game/View/GmViewRecord.h"
#include "Vq/Ui/Game/Walk/GmWalk.h"
#include "Vq/Ui/Msg/UiMsgCharWorld.h"

namespace {

constexpr float EFFECT_FADE_SECONDS = 1;

struct ScreenEffect {
    float blur, zoom;
    float amplitude, scale, speed;  // of the distortion
    float tint;
    uint32_t color;
};
constexpr ScreenEffect SCREEN_EFFECTS[GM_SCREEN_EFFECTS] = {
    {0.6f, 1.01f, 0.015f, 3.4f, 2, 0.75f, 0xFF005CFF},   {0.8f, 1.02f, 0.04f, 0.75757f, 1, 0, 0xFFFFFFFF},
    {0.6f, 1.01f, 0.01f, 2.5757f, 0.5f, 1, 0xFF439500},  {0.6f, 1.01f, 0.01f, 1.7575f, 0.5f, 1, 0xFF7878FC},
    {0.8f, 1.02f, 0.04f, 1.2f, 2, 1, 0xFF1CF0F8},        {0.9f, 1.04f, 0.04f, 0.75757f, 1, 0, 0xFFFFFFFF},
    {0.7f, 1.04f, 0.02f, 1.6f, 1, 0.75f, 0xFF125FED},    {0.6f, 1.01f, 0.01f, 0.75757f, 0.5f, 1, 0xFF439500},
    {0.6f, 1.01f, 0.01f, 0.75757f, 0.5f, 1, 0xFF7878FC},
};

void OnScreenEffect(const UiScreenEffect& effect) {
    if (effect.kind >= GM_SCREEN_EFFECTS_OF_SERVER || !std::isfinite(effect.strength))
        return LogPrintf(LOG_ERROR, "GmView: There is no screen effect %u of strength %f", effect.kind,
                         effect.strength);
    const float strength = std::clamp(effect.strength, 0.0f, 1.0f);
    if (PostProcGetState())
        GmViewStartScreenEffect(effect.kind, effect.kind ? strength * strength : strength);
}

void BeginCinematic(GmView& view) {
    if (std::exchange(view.waitsForCinematic, false)) FrameInvalidateLayout(view.frame);
    GmCamSetMode(CAM_MODE_CINEMATIC, true);
    if (std::exchange(view.isInCinematic, true)) return;
    GmWalkStopAutoRun();
    GmViewRestSticks(view);
    view.children.ShowHud(SHOW_CINEMATIC, false);
    AvHideAll();
    GmViewUpdateProximity(view);
}

void EndCinematic(GmView& view) {
    view.waitsForCinematic = false;
    GmCamSetMode(CAM_MODE_CINEMATIC, false);
    view.children.ShowHud(SHOW_CINEMATIC, true);
    if (std::exchange(view.isInCinematic, false)) AvShowAll();
    GmViewUpdateProximity(view);
}

void BeginOrbit(const GmView& view) {
    constexpr float saturation = 0.4f, fadeSeconds = 4;
    GmCamSetMode(CAM_MODE_ORBIT, true);
    if (view.isObserver) return;
    PostProcSetTintTarget(0, 0xFF000000, saturation);
    PostProcFadeIn(fadeSeconds);
    UiPlaySound(SOUND_FALL, true);
}

void EndOrbit(const GmView& view) {
    GmCamSetMode(CAM_MODE_ORBIT, false);
    GmWalkStopAutoRun();
    if (view.isObserver) return;
    PostProcFadeOut(EFFECT_FADE_SECONDS);
    UiPlaySound(SOUND_RISE, true);
}

void Flash(GmView& view, uint32_t color) {
    const FrameId flash = view.children.Create(CONTROL_SCREEN_FLASH, view.panels.screenFlash(color),
                                               {FRAME_STYLE_FILL_PARENT, 1});
    if (flash) FrameFadeOpacity(flash, 0.5f, 0, 0.25f, FRAME_FADE_DESTROY | FRAME_FADE_FROM_SOURCE);
}

}  // namespace

void GmViewStartScreenEffect(uint32_t kind, float strength) {
    if (strength == 0) return PostProcFadeOut(EFFECT_FADE_SECONDS);
    const ScreenEffect& effect = SCREEN_EFFECTS[kind];
    PostProcSetFilterTarget(effect.blur * strength, (effect.zoom - 1) * strength + 1);
    PostProcSetTintTarget(effect.tint * strength, effect.color, 1);
    PostProcSetDistortion(effect.amplitude * strength, effect.scale, effect.speed);
    PostProcFadeIn(EFFECT_FADE_SECONDS);
}

void GmViewListenToCamera(GmView& view) {
    view.On(UI_MSG_WATCHED_AGENT_CHANGED, GmCamSetAgent);
    view.On(UI_MSG_AGENT_VIEW_DESTROYED, GmCamAgentRemoved);
    view.On(UI_MSG_CAMERA_WATCH_MARKER,
            [](const UiWatchedMarker& watched) { GmCamSetMarker(watched.marker); });
    view.On(UI_MSG_CAMERA_GET_VIEW, [](UiCameraView& reply) { reply = GmCamGetView(); });
    view.On(UI_MSG_LOCAL_PLAYER_CHANGED, [&](uint32_t player) {
        if (!view.isObserver) GmWalkSetPlayer(player);
    });
    view.On(UI_MSG_BUFF_TARGET_ADD, [](const TUiOfAgent<const CharBuffTarget*>& buff) {
        if (buff.agent == CharCliAgentGetControlled()) GmCamBuffAdded(buff.value->buffId, buff.value->skill);
    });
    view.On(UI_MSG_BUFF_TARGET_REMOVE, GmCamBuffRemoved);

    view.On(UI_MSG_CAMERA_SHAKE,
            [](const UiCameraShake& shake) { GmCamShake(shake.amplitude, shake.seconds); });
    view.On(UI_MSG_CAMERA_SHAKE_SMOOTH, [](const UiCameraShakeSmooth& shake) {
        GmCamShakeSmooth(shake.amplitude, shake.periodSeconds, shake.seconds);
    });
    view.On(UI_MSG_CAMERA_SHAKE_AT_AGENT, [](const UiShakeAtAgent& shake) {
        GmCamShakeAtAgent(shake.amplitude, shake.seconds, shake.agent);
    });
    view.On(UI_MSG_CAMERA_SHAKE_AT_POINT, [](const UiShakeAtPoint& shake) {
        GmCamShakeAtPoint(shake.amplitude, shake.seconds, shake.position);
    });

    view.On(UI_MSG_CINEMATIC_START, [&] { BeginCinematic(view); });
    view.On(UI_MSG_CINEMATIC_END, [&] { EndCinematic(view); });
    view.On(UI_MSG_CAMERA_ORBIT_BEGIN, [&] { BeginOrbit(view); });
    view.On(UI_MSG_CAMERA_ORBIT_END, [&] { EndOrbit(view); });
    view.On(UI_MSG_SCREEN_FLASH, [&](uint32_t color) { Flash(view, color); });
    view.On(UI_MSG_SCREEN_EFFECT, OnScreenEffect);
}
