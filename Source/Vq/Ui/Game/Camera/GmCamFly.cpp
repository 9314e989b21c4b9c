// The game master's free camera, and its keys.
#include "Base/Rtl/Str.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Map/Map.h"
#include "Engine/Text/Text.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Comm/CommCli.h"
#include "Vq/Ui/Game/Camera/GmCamController.h"
#include "Vq/Ui/Game/Camera/GmCamSolve.h"

namespace {

// Two keys for opposite directions. The one that was pressed last counts.
struct FlyAxis {
    uint32_t plusKey, minusKey;
    float push = 0;
};
enum { FORWARD, LEFT, DOWN, YAW, PITCH };
constinit FlyAxis s_axes[] = {
    {'W', 'S'}, {'A', 'D'}, {KEY_PAGE_DOWN, KEY_PAGE_UP}, {'Q', 'E'}, {'2', 'Z'},
};
constexpr uint32_t KEY_SLOWER = KEY_MINUS, KEY_FASTER = KEY_EQUALS, KEY_TELL = KEY_ALT;
constinit float s_speedFactor = 1;
constinit bool s_isTellDown = false;

// The speed grows while a key is down, and quickly falls afterwards.
float Accelerate(float speed, bool isPushed, float seconds) {
    constexpr float GAIN = 1750, LOSS = 3500, SLOWEST = 50, FASTEST = 5000;
    return isPushed ? std::min(speed + GAIN * s_speedFactor * seconds, FASTEST * s_speedFactor)
                    : std::max(speed - LOSS * s_speedFactor * seconds, SLOWEST * s_speedFactor);
}

class CCamFly final : public CCameraController {
public:
    CCamFly(CCameraState& state, const CamCast& cast)
        : CCameraController(state, cast), m_position(state.eye.current) {
        state.BecomeUsers();
        state.targetLookHeight = 0;
        state.testsSight = state.avoidsTerrain = false;
        MapSetTerrainBudget(MAP_TERRAIN_BUDGET_CINEMATIC);
    }
    ~CCamFly() override {
        if (MapIsCreated()) MapSetTerrainBudget(MAP_TERRAIN_BUDGET_NORMAL);
        m_state.testsSight = m_state.avoidsTerrain = true;
        // Keys that are released after the mode has ended aren't reported.
        for (FlyAxis& axis : s_axes) axis.push = 0;
        s_isTellDown = false;
    }

    bool Update(float seconds) override {
        if (!AvValidate(m_cast.agent)) return false;
        Turn(seconds);
        Move(seconds);
        if (s_isTellDown && !m_hasTold) TellPlace();
        m_hasTold = s_isTellDown;
        m_state.limits = CAM_USUAL_LIMITS;
        GmCamSolve(m_state, seconds, CAM_USUAL_RATE, m_position, {1, 0});
        return true;
    }

    void Rotate(const CamDrag& drag) override { RotateWithCharacter(drag); }
    void Zoom(int32_t notches) override {
        m_state.Zoom(notches);
        TurnCharacter();
    }

private:
    Coord3f GetSight() const { return m_state.lookAt.current - m_state.eye.current; }

    void Turn(float seconds) {
        const float yaw = s_axes[YAW].push, pitch = s_axes[PITCH].push;
        const float angle = m_turnSpeed * MathRadians(0.05f) * seconds;
        if (yaw != 0) m_state.AddYaw(yaw * angle, true);
        if (pitch != 0) m_state.AddPitch(pitch * angle, true);
        m_turnSpeed = Accelerate(m_turnSpeed, yaw != 0 || pitch != 0, seconds);
    }

    void Move(float seconds) {
        constexpr float CLIMB = 0.2f;
        const Coord3f push = {s_axes[FORWARD].push, s_axes[LEFT].push, s_axes[DOWN].push};
        const Coord3f forward = MathNormalize(GetSight()), left = {-forward.y, forward.x, 0};
        m_position +=
            (forward * push.x + left * push.y + Coord3f{0, 0, CLIMB * push.z}) * (m_moveSpeed * seconds);
        m_moveSpeed = Accelerate(m_moveSpeed, push != Coord3f{}, seconds);
    }

    // Writes the camera's place into the chat, for authors of cinematics.
    void TellPlace() const {
        const Coord3f target = m_state.lookAt.current, eye = m_state.eye.current, sight = GetSight();
        const float bearing = MathDegrees(MathHeading(MathXy(sight))) + 180;
        const float elevation = MathDegrees(std::atan2(sight.z, MathLength(MathXy(sight))));
        char line[256];
        std::snprintf(
            line, sizeof line,
            "TargetPos: (%.0f, %.0f, %.0f)    CameraPos: (%.0f, %.0f, %.0f)    Angle: (%.0f, %.0f)    "
            "ViewDistance: (%.0f)    Fov: (%.0f)",
            target.x, target.y, target.z, eye.x, eye.y, eye.z, std::fmod(bearing, 360.f), elevation,
            MathLength(sight), MathDegrees(m_state.fov));
        CommCliPostCodedText(COMM_TYPE_NOTICE, TextEncodeId(TEXT_ID_LITERAL, StrFromUtf8(line)));
    }

    Coord3f m_position;
    float m_moveSpeed = 50, m_turnSpeed = 50;
    bool m_hasTold = false;
};

}  // namespace

std::unique_ptr<CCameraController> GmCamMakeFly(CCameraState& state, const CamCast& cast) {
    return std::make_unique<CCamFly>(state, cast);
}

void GmCamFlyRegisterKeys(FrameId frame) {
    for (const FlyAxis& axis : s_axes)
        for (const uint32_t key : {axis.plusKey, axis.minusKey})
            FrameRegisterHotKey(frame, key, FRAME_KEY_ANY_MODIFIERS);
    for (const uint32_t key : {KEY_SLOWER, KEY_FASTER, KEY_TELL})
        FrameRegisterHotKey(frame, key, FRAME_KEY_ANY_MODIFIERS);
}

bool GmCamFlyKeyDown(uint32_t key) {
    constexpr float SLOWER = 0.75f;
    if (key == KEY_TELL) s_isTellDown = true;  // not only for the camera, so the key isn't taken
    if (key == KEY_SLOWER || key == KEY_FASTER) {
        s_speedFactor *= key == KEY_SLOWER ? SLOWER : 1 / SLOWER;
        return true;
    }
    for (FlyAxis& axis : s_axes) {
        if (key != axis.plusKey && key != axis.minusKey) continue;
        axis.push = key == axis.plusKey ? 1 : -1;
        return true;
    }
    return false;
}

void GmCamFlyKeyUp(uint32_t key) {
    if (key == KEY_TELL) s_isTellDown = false;
    for (FlyAxis& axis : s_axes)
        if (key == (axis.push > 0 ? axis.plusKey : axis.minusKey)) axis.push = 0;
}
