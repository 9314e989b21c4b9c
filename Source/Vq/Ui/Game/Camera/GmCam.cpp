#include "Vq/Ui/Game/Camera/GmCam.h"

#include <bitset>

#include "Engine/Map/Map.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Const/ConstSkill.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Game/Camera/GmCamController.h"
#include "Vq/Ui/Game/Camera/GmCamShake.h"

namespace {

// What a controller needs. While the agent's view is missing, the follow controller takes its place.
enum class Needs { NOTHING, AGENT_OR_MARKER, AGENT_VIEW };

struct Kind {
    ECamMode mode;
    CamControllerMaker* make;
    Needs needs;
};
// The first one whose mode is active is used.
constexpr Kind KINDS[] = {
    {CAM_MODE_FLY, GmCamMakeFly, Needs::NOTHING},
    {CAM_MODE_DIRECTOR, GmCamMakeDirector, Needs::AGENT_OR_MARKER},
    {CAM_MODE_WATCH, GmCamMakeWatch, Needs::AGENT_OR_MARKER},
    {CAM_MODE_CINEMATIC, GmCamMakeCinematic, Needs::NOTHING},
    {CAM_MODE_ORBIT, GmCamMakeOrbit, Needs::AGENT_VIEW},
    {CAM_MODE_PAIR, GmCamMakePair, Needs::AGENT_VIEW},
    {CAM_MODE_CURSOR_WALK, GmCamMakeCursorWalk, Needs::AGENT_VIEW},
    {CAM_MODE_STICK_WALK, GmCamMakeStickWalk, Needs::AGENT_VIEW},
    {CAM_MODE_KEY_WALK, GmCamMakeKeyWalk, Needs::AGENT_VIEW},
};

// Whether the skill belongs to the games in which two characters face each other.
bool IsPairBuff(uint32_t skill) {
    const auto within = [](uint32_t value, uint32_t first, uint32_t last) {
        return value >= first && value <= last;
    };
    return within(MissionCliGetMissionId(), MISSION_PAIRS_FIRST, MISSION_PAIRS_LAST) &&
           (within(skill, SKILL_PAIRS_FIRST, SKILL_PAIRS_LAST) ||
            within(skill, SKILL_PAIRS_MORE_FIRST, SKILL_PAIRS_MORE_LAST) || skill == SKILL_PAIRS_ALSO);
}

// Fades the player's own character out when the eye comes close to it.
class CNearFade {
public:
    void Update(float distance) {
        constexpr float GONE = 55, WHOLE = 65;
        const AgentId agent = distance < WHOLE ? AvGetControlledAgent() : 0;
        const float share = std::clamp((distance - GONE) / (WHOLE - GONE), 0.f, 1.f);
        const auto opacity = static_cast<uint8_t>(agent ? MathRoundToInt(share * OPAQUE) : OPAQUE);
        if (agent == m_agent && opacity == m_opacity) return;
        if (agent != m_agent) Apply(m_agent, OPAQUE);
        Apply(m_agent = agent, m_opacity = opacity);
    }

private:
    static constexpr uint8_t OPAQUE = 255;

    static void Apply(AgentId agent, uint8_t opacity) {
        if (!AvValidate(agent)) return;
        AvSetOpacity(agent, opacity);
        CharCliSetCameraInside(opacity == 0);
    }

    AgentId m_agent = 0;
    uint8_t m_opacity = OPAQUE;
};

struct Buff {
    uint32_t id, skill;
};

// The state that lasts for one map.
struct Visit {
    std::bitset<CAM_MODES> modes;
    const Kind* kind = nullptr;  // null for the follow controller
    CamCast cast;
    TArray<Buff> buffs;
    Coord2f rotateInput{};
    float wheelNotches = 0;
    bool looksBehind = false;
    CCamShake shake;
    CNearFade fade;
    UiCameraView lastView = {{1, 1, 1}, {}};
};

struct CCamera : Visit {
    CCameraState state;
    std::unique_ptr<CCameraController> controller;
    bool invertsY = false;

    void RebuildController() {
        controller.reset();
        const Needs needs = kind ? kind->needs : Needs::NOTHING;
        if (needs == Needs::AGENT_OR_MARKER && !cast.agent && !cast.marker) return;
        const bool isReady = kind && (needs != Needs::AGENT_VIEW || AvValidate(cast.agent));
        controller = (isReady ? kind->make : GmCamMakeFollow)(state, cast);
    }

    void Show(const CamCast& newCast) {
        cast = newCast;
        RebuildController();
    }

    void NoteBuffs() {
        const auto has = [&](uint32_t skill) { return std::ranges::count(buffs, skill, &Buff::skill) > 0; };
        state.hasHighView = has(SKILL_HIGH_CAMERA);
        state.hasLowView = has(SKILL_LOW_CAMERA);
    }

    Coord2f Invert(Coord2f input) const { return {input.x, invertsY ? -input.y : input.y}; }

    void Rotate(const CamDrag& drag) {
        if (controller) controller->Rotate(drag);
        state.since.input = 0;
    }

    UiCameraView Compose(bool useLookBehind) {
        const Coord3f offset = shake.GetOffset();
        const Coord3f eye = (useLookBehind && looksBehind ? state.reverseEye : state.eye).current + offset;
        const Coord3f lookAt = state.lookAt.current + offset;
        // Keeps the last view when looking straight down, which leaves "up" undefined.
        if (MathXy(eye) != MathXy(lookAt)) lastView = {eye, lookAt};
        lastView.fovRadians = state.fov;
        return lastView;
    }
};

CCamera s_camera;

void ShakeFromAfar(float amplitude, float seconds, float distance) {
    constexpr float LOSS_PER_UNIT = 0.0032f;
    const float felt = amplitude - LOSS_PER_UNIT * distance;
    if (felt > 0 && AvValidate(AvGetControlledAgent())) GmCamShake(felt, seconds);
}

}  // namespace

void GmCamReset() {
    s_camera.controller.reset();
    s_camera.state.Reset();
    static_cast<Visit&>(s_camera) = {};
}

void GmCamSetMode(ECamMode mode, bool isOn) {
    s_camera.modes[mode] = isOn;
    const auto first =
        std::ranges::find_if(KINDS, [](const Kind& kind) { return s_camera.modes[kind.mode]; });
    const Kind* kind = first != std::end(KINDS) ? first : nullptr;
    if (std::exchange(s_camera.kind, kind) != kind) s_camera.RebuildController();
}

bool GmCamGetMode(ECamMode mode) { return s_camera.modes[mode]; }

std::optional<UiCameraView> GmCamUpdate(float seconds) {
    constexpr float STICK_PIXELS_PER_SECOND = 1600;
    CCamera& camera = s_camera;
    camera.shake.Advance(seconds);
    if (!camera.controller) return std::nullopt;
    if (camera.rotateInput != Coord2f{})
        camera.Rotate({CAM_ROTATE_ANGLES, camera.rotateInput * (STICK_PIXELS_PER_SECOND * seconds)});

    // A cinematic may end within its own update, and mustn't destroy its controller there.
    std::unique_ptr<CCameraController> running = std::move(camera.controller);
    const bool isPlaced = running->Update(seconds);
    if (!camera.controller) camera.controller = std::move(running);
    if (camera.controller->HasEnded()) GmCamSetMode(CAM_MODE_CINEMATIC, false);
    if (!isPlaced) return std::nullopt;

    const UiCameraView view = camera.Compose(true);
    if (!camera.state.hasHighView) camera.fade.Update(MathLength(view.eye - view.lookAt));
    return view;
}

UiCameraView GmCamGetView() { return s_camera.Compose(true); }

Coord3f GmCamGetViewDir(bool useLookBehind) {
    const UiCameraView view = s_camera.Compose(useLookBehind);
    return view.lookAt - view.eye;
}

UiCameraView GmCamGetDefaultView(Coord2f groundPoint, float heading) {
    constexpr float EYE_HEIGHT = 80;
    const Coord3f lookAt = {groundPoint.x, groundPoint.y, MapGetTerrainAltitude(groundPoint) - EYE_HEIGHT};
    const Coord3f eye = lookAt - MathFromAngles(heading, CAM_DEFAULT_PITCH) * CAM_DEFAULT_DISTANCE;
    return {eye, lookAt, s_camera.state.fovSetting};
}

void GmCamSetAgent(AgentId agent) { s_camera.Show({agent, s_camera.cast.subject, 0}); }
void GmCamSetMarker(uint32_t marker) { s_camera.Show({0, s_camera.cast.subject, marker}); }

void GmCamAgentRemoved(AgentId agent) {
    CamCast& cast = s_camera.cast;
    if (!agent || (agent != cast.agent && agent != cast.subject)) return;
    (agent == cast.agent ? cast.agent : cast.subject) = 0;
    if (!s_camera.kind || s_camera.kind->mode != CAM_MODE_CINEMATIC) s_camera.RebuildController();
}

void GmCamSetSubject(AgentId agent) {
    CamCast& cast = s_camera.cast;
    const AgentId subject = agent == cast.agent || agent == cast.subject ? 0 : agent;
    if (std::exchange(cast.subject, subject) != subject) s_camera.RebuildController();
}

void GmCamBuffAdded(uint32_t buffId, uint32_t skill) {
    if (IsPairBuff(skill)) GmCamSetMode(CAM_MODE_PAIR, true);
    s_camera.buffs.Add({buffId, skill});
    s_camera.NoteBuffs();
}

void GmCamBuffRemoved(uint32_t buffId) {
    TArray<Buff>& buffs = s_camera.buffs;
    const auto buff = std::ranges::find(buffs, buffId, &Buff::id);
    if (buff == buffs.end()) return;
    const uint32_t skill = buff->skill;
    buffs.RemoveSwap(buff - buffs.begin());
    s_camera.NoteBuffs();
    if (IsPairBuff(skill)) GmCamSetMode(CAM_MODE_PAIR, false);
}

void GmCamRotate(uint32_t sourceFlags, Coord2f delta, float viewHeight) {
    s_camera.Rotate({sourceFlags, s_camera.Invert(delta), std::max(viewHeight, 1.f)});
}

void GmCamSetRotateInput(Coord2f input) { s_camera.rotateInput = s_camera.Invert(input); }

void GmCamZoom(int32_t notches) {
    if (s_camera.controller) s_camera.controller->Zoom(notches);
    s_camera.state.since.input = 0;
}

void GmCamWheel(float notches) {
    float whole = 0;
    s_camera.wheelNotches = std::modf(s_camera.wheelNotches + notches, &whole);
    if (whole != 0) GmCamZoom(MathRoundToInt(whole));
}

void GmCamSteer(Coord2f stick) {
    if (s_camera.controller) s_camera.controller->Steer(stick);
}

void GmCamSetLookBehind(bool isOn) {
    if (!isOn || !GmCamGetMode(CAM_MODE_FLY)) s_camera.looksBehind = isOn;
}

void GmCamSetFreeLook(bool isOn) { s_camera.state.isFreeLook = isOn; }
bool GmCamIsFreeLook() { return s_camera.state.isFreeLook; }

void GmCamNoteKeyTurn() { s_camera.state.since.keyTurn = 0; }
void GmCamNoteSelect() { s_camera.state.since.select = 0; }
void GmCamNoteClickSelect() { s_camera.state.since.clickSelect = 0; }

void GmCamShake(float amplitude, float seconds) { s_camera.shake.StartJitter(amplitude, seconds); }

void GmCamShakeSmooth(float amplitude, float periodSeconds, float seconds) {
    s_camera.shake.StartSway(amplitude, periodSeconds, seconds);
}

void GmCamShakeAtAgent(float amplitude, float seconds, AgentId agent) {
    if (!AvValidate(agent)) return;
    ShakeFromAfar(amplitude, seconds,
                  MathLength(AvGetPosition(agent) - AvGetPosition(AvGetControlledAgent())));
}

void GmCamShakeAtPoint(float amplitude, float seconds, Coord2f point) {
    ShakeFromAfar(amplitude, seconds, MathLength(point - MathXy(AvGetPosition(AvGetControlledAgent()))));
}

void GmCamSetInvertY(bool isOn) { s_camera.invertsY = isOn; }
void GmCamSetFov(float degrees) { s_camera.state.fovSetting = MathRadians(degrees); }
void GmCamSetRotationSpeed(float factor) { s_camera.state.rotationSpeed = std::max(factor, 0.001f); }
