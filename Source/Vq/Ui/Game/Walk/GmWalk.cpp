#include "Vq/Ui/Game/Walk/GmWalk.h"

#include "Base/Rtl/Angle.h"
#include "Base/Rtl/Time.h"
#include "Engine/Agent/Agent.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Map/Map.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Ui/Common/UiGamepad.h"
#include "Vq/Ui/Game/Camera/GmCam.h"
#include "Vq/Ui/Game/Walk/GmWalkGoals.h"
#include "Vq/Ui/Game/Walk/GmWalkKeys.h"

namespace {

constexpr uint32_t BUTTON_LEFT = 0x1, BUTTON_MIDDLE = 0x2, BUTTON_RIGHT = 0x4;
constexpr uint32_t REAIM_MS = 100;  // the interval for new goals while a stick or the cursor steers

bool HasPassed(uint32_t ms, uint32_t sinceMs) { return TimeGetMs() - sinceMs >= ms; }
Coord2f GetCameraHeading() { return MathNormalize(MathXy(GmCamGetViewDir(false))); }

Coord2f GetStickDirection(Coord2f stick) {
    if (stick == Coord2f{}) return {};
    return MathFromHeading(MathHeading(GetCameraHeading()) - MATH_PI / 2 + MathHeading(stick));
}

// A camera mode that walking has switched on.
class CCamRequest {
public:
    explicit CCamRequest(ECamMode mode) : m_mode(mode) {}

    void Set(bool isOn) {
        if (std::exchange(m_isOn, isOn) != isOn) GmCamSetMode(m_mode, isOn);
    }
    explicit operator bool() const { return m_isOn; }

private:
    ECamMode m_mode;
    bool m_isOn = false;
};

struct CWalk {
    uint32_t player = 0;
    HGrCamera camera;
    CWalkKeys keys;
    CWalkGoals goals;
    // While something else moves the character, input is noted but sends nothing.
    bool isOutsideMove = false;

    WalkStride lastStride;
    float turnSeconds = 0;
    bool wantsTurnAround = false;
    std::optional<uint32_t> turnAroundMs;

    Coord2f stick{};
    std::optional<uint32_t> stickMs;

    uint32_t buttons = 0;  // the left one only if it was pressed on the ground
    Coord2f cursor{};
    std::optional<uint32_t> pressMs;  // later the time of the last aim

    CCamRequest byKeys{CAM_MODE_KEY_WALK}, byStick{CAM_MODE_STICK_WALK}, byCursor{CAM_MODE_CURSOR_WALK};

    // The player's agent, or 0 if it has no view.
    AgentId GetAgent() const {
        const AgentId agent = player ? CharCliPlayerGetAgent(player) : 0;
        return AvValidate(agent) ? agent : 0;
    }

    std::optional<AgentPoint> PickGround(Coord2f at) const {
        if (!camera) return std::nullopt;
        const Coord3f eye = GrTransformUnproject(camera, at.x, at.y, false),
                      ray = GrTransformGetPickRay(camera, at.x, at.y);
        const std::optional<MapHit> hit = MapQueryIntersect(eye, ray);
        if (!hit) return std::nullopt;
        return AgentPoint{hit->point.x, hit->point.y, hit->plane};
    }

    void Update(float seconds) {
        constexpr uint32_t TURN_AROUND_MS = 500;
        const AgentId agent = GetAgent();
        if (!agent) return;
        const Coord2f position = AgentGetPoint(agent).Xy();

        WalkStride stride;
        if (buttons == BUTTON_LEFT && pressMs)
            FollowCursor(position);
        else if (std::exchange(wantsTurnAround, false))
            TurnAround(position);
        else if (byStick || stick != Coord2f{})
            FollowStick(position);
        else
            stride = FollowKeys(agent, position, seconds);

        if (turnAroundMs && HasPassed(TURN_AROUND_MS, *turnAroundMs)) turnAroundMs.reset();
        byKeys.Set(!stride.IsIdle() || turnAroundMs);
    }

    void FollowCursor(Coord2f position) {
        constexpr uint32_t HOLD_MS = 750;
        if (!HasPassed(byCursor ? REAIM_MS : HOLD_MS, *pressMs)) return;
        if (const auto point = isOutsideMove ? std::nullopt : PickGround(cursor))
            goals.Head(position, point->Xy() - position);
        byCursor.Set(true);
        pressMs = TimeGetMs();
    }

    // Turns the character around with a tiny step, so that other players see it too.
    void TurnAround(Coord2f position) {
        constexpr float STEP = 2;
        const Coord2f heading = -GetCameraHeading();
        goals.SetTurn(0);
        goals.Head(position, heading, {.forward = 1}, STEP);
        CharCliSetHeading(heading);
    }

    void FollowStick(Coord2f position) {
        if (stick == Coord2f{}) {
            stickMs.reset();
            return Halt(byStick);
        }
        const Coord2f direction = GetStickDirection(stick);
        AvSetWalkDirection(direction);
        if (!isOutsideMove && (!stickMs || HasPassed(REAIM_MS, *stickMs))) {
            goals.Head(position, direction);
            stickMs = TimeGetMs();
        }
        byStick.Set(true);
        GmCamSteer(stick);
    }

    void Halt(CCamRequest& request) {
        if (!request) return;
        CharCliSetHeading(GetCameraHeading());
        request.Set(false);
        goals.Stop();
    }

    WalkStride ReadKeys(AgentId agent) const {
        constexpr uint32_t BOTH = BUTTON_LEFT | BUTTON_RIGHT;
        WalkStride stride = {keys.GetForward((buttons & BOTH) == BOTH), keys.GetRight()};
        // While the mouse steers, the turning keys step aside.
        if ((buttons & BUTTON_RIGHT) && !GmCamIsFreeLook())
            stride.right -= keys.GetTurnLeft();
        else if (stride.IsMoving() || (AvGetVelocity(agent) == Coord3f{} && !CharCliIsHeld()))
            stride.turn = static_cast<float>(keys.GetTurnLeft());
        return stride;
    }

    // While running, a turn starts gently.
    float EaseTurn(const WalkStride& stride, float seconds) {
        if (stride.turn == 0) return turnSeconds = 0;
        if (!stride.IsMoving()) turnSeconds = std::numeric_limits<float>::infinity();
        const float held = std::exchange(turnSeconds, turnSeconds + seconds);
        return stride.turn * (held < 0.5f ? 0.425f : held < 0.75f ? 0.565f : held < 1 ? 0.752f : 1);
    }

    WalkStride FollowKeys(AgentId agent, Coord2f position, float seconds) {
        constexpr float TURN_SPEED = MathRadians(120), FIRST_SECONDS = 0.1f;
        WalkStride stride = ReadKeys(agent);
        if (stride.IsIdle() && lastStride.IsIdle()) return stride;
        if (stride.turn != 0 && lastStride.turn == 0) GmCamNoteKeyTurn();
        stride.turn = EaseTurn(stride, seconds);
        // A key that is new may have been pressed late in a long frame.
        if (keys.IsTurnNew()) seconds = std::min(seconds, FIRST_SECONDS);

        if (!isOutsideMove) {
            if (stride.IsMoving() && !byKeys && !GmCamIsFreeLook()) CharCliSetHeading(GetCameraHeading());
            if (stride.turn != 0) {
                const float angle = MathHeading(CharCliGetHeading()) + stride.turn * TURN_SPEED * seconds;
                CharCliSetHeading(MathFromHeading(angle));
            }
            goals.Stride(position, CharCliGetHeading(), stride, lastStride);
        } else if (stride.turn == 0) {
            goals.SetTurn(0);  // or a turn that began before would never end
        }
        return lastStride = stride;
    }

    // A character who was stopped on his way can be sent to the same point again.
    void GoTo(const AgentPoint& point) {
        if (AvGetVelocity(GetAgent()) == Coord3f{}) goals.Forget();
        goals.GoTo(point);
    }

    void PressGround(Coord2f at, std::optional<uint32_t> ms) {
        buttons |= BUTTON_LEFT;
        cursor = at;
        pressMs = ms;
        keys.StopAutoRun();
        wantsTurnAround = isOutsideMove = false;
    }
};

CWalk s_walk;

}  // namespace

void GmWalkSetPlayer(uint32_t player) {
    for (CCamRequest* request : {&s_walk.byKeys, &s_walk.byStick, &s_walk.byCursor}) request->Set(false);
    const CWalk before = std::exchange(s_walk, {});
    s_walk.player = player;
    s_walk.keys.EnableDoubleTap(before.keys.TakesDoubleTaps());
}

void GmWalkShutdown() {
    GmWalkSetPlayer(0);
    GmWalkEnableDoubleTap(false);
}

void GmWalkEnableDoubleTap(bool isOn) { s_walk.keys.EnableDoubleTap(isOn); }
void GmWalkSetCamera(HGrCamera camera) { s_walk.camera = std::move(camera); }
std::optional<AgentPoint> GmWalkFindGround(Coord2f screenPoint) { return s_walk.PickGround(screenPoint); }
void GmWalkUpdate(float seconds) {
    s_walk.Update(seconds);
    s_walk.keys.EndFrame();
}

void GmWalkRegisterKeys(FrameId frame) {
    for (const uint32_t key : CWalkKeys::GetCommands())
        FrameRegisterHotKey(frame, key, FRAME_KEY_ANY_MODIFIERS);
}

bool GmWalkKeyDown(uint32_t key) {
    const CWalkKeys::Press press = s_walk.keys.KeyDown(key);
    if (press == CWalkKeys::Press::IGNORED) return false;
    s_walk.isOutsideMove = false;
    if (press == CWalkKeys::Press::TURN_AROUND && !s_walk.buttons) {
        s_walk.wantsTurnAround = true;
        s_walk.turnAroundMs = TimeGetMs();
    }
    return true;
}

bool GmWalkKeyUp(uint32_t key) { return s_walk.keys.KeyUp(key); }
void GmWalkStopAutoRun() { s_walk.keys.StopAutoRun(); }

void GmWalkSetStick(Coord2f stick) {
    s_walk.stick = stick;
    s_walk.isOutsideMove = false;
    if (-stick.y > UiGetGamepadSettings().autorunCancelCosine) s_walk.keys.StopAutoRun();
    AvSetWalkDirection(GetStickDirection(stick));
}

void GmWalkClickGround(Coord2f screenPoint) {
    if (!s_walk.GetAgent()) return;
    GmWalkFlush();
    s_walk.PressGround(screenPoint, TimeGetMs());
    if (const std::optional<AgentPoint> point = s_walk.PickGround(screenPoint)) {
        AvSetTargetCursor(*point);
        s_walk.GoTo(*point);
    }
}

void GmWalkPressGround() { s_walk.PressGround({}, std::nullopt); }

void GmWalkReleaseGround() {
    s_walk.buttons &= ~BUTTON_LEFT;
    s_walk.cursor = {};
    s_walk.pressMs.reset();
    if (!s_walk.isOutsideMove) s_walk.Halt(s_walk.byCursor);
    s_walk.byCursor.Set(false);
}

void GmWalkMouseMove(Coord2f screenPoint) {
    constexpr float LEAST_MOVE_SQ = 0.001f;
    if (MathLengthSq(screenPoint - s_walk.cursor) < LEAST_MOVE_SQ) return;
    s_walk.cursor = screenPoint;
    if (!(s_walk.buttons & BUTTON_LEFT)) return;
    if (!s_walk.pressMs) s_walk.pressMs = TimeGetMs();
    s_walk.isOutsideMove = false;
    s_walk.keys.StopAutoRun();
}

void GmWalkButtons(uint32_t heldButtons, bool endsOutsideMove) {
    const uint32_t others = heldButtons & (BUTTON_MIDDLE | BUTTON_RIGHT);
    s_walk.buttons = (s_walk.buttons & BUTTON_LEFT) | others;
    if (endsOutsideMove) s_walk.isOutsideMove = false;
    if (others && !s_walk.isOutsideMove) s_walk.Halt(s_walk.byCursor);
}

void GmWalkFlush() {
    s_walk.isOutsideMove = true;
    s_walk.keys.StopAutoRun();
    s_walk.Update(0);
}

void GmWalkToPoint(const AgentPoint& point) {
    GmWalkFlush();
    if (s_walk.GetAgent()) s_walk.GoTo(point);
}

void GmWalkSendScreenPoint(Coord2f screenPoint) {
    if (const std::optional<AgentPoint> point = s_walk.PickGround(screenPoint)) CharCliTeleport(*point);
}

void GmWalkSendStartPoint(size_t index) {
    constexpr uint32_t START_TYPE = 1;
    if (const MapStartPoint* start = MapGetStartPoint(START_TYPE, index))
        CharCliTeleport({start->position.x, start->position.y});
}
