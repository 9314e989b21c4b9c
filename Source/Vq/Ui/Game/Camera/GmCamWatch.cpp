// The controllers for a player who only looks on: at a cinematic, at his own corpse, or at others' matches.
#include "Engine/Agent/Agent.h"
#include "Engine/Map/Map.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Cinematic/Cli/CinematicCli.h"
#include "Vq/Protocol/CharEventMsg.h"
#include "Vq/Ui/Game/Camera/GmCamController.h"
#include "Vq/Ui/Game/Camera/GmCamSolve.h"

namespace {

class CCamCinematic final : public CCameraController {
public:
    using CCameraController::CCameraController;

    bool Update(float seconds) override {
        m_hasEnded = !CinematicCliIsRunning();
        if (m_hasEnded) return false;
        const CineFrame frame = CinematicCliGetCamera(seconds);
        m_hasEnded = frame.isLast;

        const auto& [eye, lookAt, fov] = frame.view;
        const Coord3f mirrored = {2 * lookAt.x - eye.x, 2 * lookAt.y - eye.y, eye.z};
        if (frame.isMoving) {
            m_state.eye.FollowAround(eye, lookAt, seconds);
            m_state.reverseEye.FollowAround(mirrored, lookAt, seconds);
            m_state.lookAt.Follow(lookAt, seconds);
            m_state.SmoothFov(fov, seconds);
        } else {
            m_state.eye.Set(eye);
            m_state.reverseEye.Set(mirrored);
            m_state.lookAt.Set(lookAt);
            m_state.fov = fov;
        }
        return true;
    }
    bool HasEnded() const override { return m_hasEnded; }
    void Rotate(const CamDrag&) override {}

private:
    bool m_hasEnded = false;
};

// Rises from the corpse and circles it, until the player moves the camera himself.
class CCamOrbit final : public CCameraController {
public:
    CCamOrbit(CCameraState& state, const CamCast& cast) : CCameraController(state, cast) {
        constexpr CamPitchCurve CURVE = {{150, 700}, {MathRadians(15), MathRadians(45)}};
        constexpr float TURN_SPEED = 0.04f;
        state.TakeFromUser(CURVE, CURVE.distance.max);
        state.limits.min = CURVE.distance.min;
        const float facing = MathHeading(AvGetDirection(cast.agent));
        m_turnSpeed = MathWrapAngle(facing - state.targetYaw.value_or(facing)) > 0 ? TURN_SPEED : -TURN_SPEED;
    }
    ~CCamOrbit() override { m_state.limits.min = CAM_USUAL_LIMITS.min; }

    bool Update(float seconds) override {
        constexpr float RATE = 0.2f, RISING_SPEED = 100;
        if (!AvValidate(m_cast.agent)) return false;
        m_state.AddYaw(m_turnSpeed * seconds, false);

        const bool isDead = AvCharGetHealth(m_cast.agent).status & CHAR_STATUS_DEAD;
        const float wanted = isDead ? 0 : -CAM_EYE_LEVEL * AvGetHeight(m_cast.agent);
        const float step = RISING_SPEED * seconds;
        m_lookHeight += std::clamp(wanted - m_lookHeight, -step, step);
        m_state.targetLookHeight = m_lookHeight;
        GmCamSolve(m_state, seconds, RATE, AvGetPosition(m_cast.agent), AvGetDirection(m_cast.agent));
        m_state.targetLookHeight = 0;  // the next controller adds the eyes' height itself
        return true;
    }

    void Rotate(const CamDrag& drag) override {
        HandOver();
        CCameraController::Rotate(drag);
    }
    void Zoom(int32_t notches) override {
        HandOver();
        m_state.Zoom(notches);
    }

private:
    void HandOver() {
        m_turnSpeed = 0;
        m_state.isPitchFree = true;
    }

    float m_turnSpeed = 0, m_lookHeight = 0;
};

// Looks at an agent or a marker from above. Walls in between don't matter.
class CCamWatch : public CCameraController {
public:
    CCamWatch(CCameraState& state, const CamCast& cast,
              const CamPitchCurve& curve = {{150, 1400}, {MathRadians(15), MathRadians(36)}},
              float distance = 700)
        : CCameraController(state, cast) {
        state.limits = curve.distance;
        state.testsSight = false;
        state.keepsAboveGround = true;
        if (state.isUsers) state.TakeFromUser(curve, distance);

        Coord3f start = state.lookAt.current - ABOVE;
        if (AvValidate(cast.agent))
            start = AvGetPosition(cast.agent);
        else if (const CharMarker* marker = CharCliMarkerGet(cast.marker))
            start = {marker->point.x, marker->point.y, MapGetAltitude(marker->point)};
        m_lookAt.Set(start + ABOVE);
        if (state.lookAt.isSet) m_lookAt.current = state.lookAt.current;
    }
    ~CCamWatch() override {
        m_state.limits = CAM_USUAL_LIMITS;
        m_state.testsSight = true;
        m_state.keepsAboveGround = false;
    }

    bool Update(float seconds) final {
        Aim(seconds);
        GmCamSolve(m_state, seconds, CAM_USUAL_RATE, m_lookAt.current, {0, 1});
        return true;
    }

protected:
    static constexpr Coord3f ABOVE = {0, 0, -100};

    virtual void Aim(float seconds) {
        constexpr float RATE = 2.5f;
        const bool hasAgent = AvValidate(m_cast.agent);
        m_lookAt.Approach(hasAgent ? AvGetPosition(m_cast.agent) + ABOVE : m_lookAt.goal, seconds, RATE);
    }

    CamPoint m_lookAt;
};

// Keeps the group around the agent in the middle, and turns towards its enemies.
class CCamDirector final : public CCamWatch {
    static constexpr CamPitchCurve CURVE = {{500, 2250}, {MathRadians(22.5f), MathRadians(45)}};
    static constexpr float GROUP_RADIUS = 168;
    static constexpr CamRange ENEMY_RANGE = {1000, 2000};

public:
    CCamDirector(CCameraState& state, const CamCast& cast)
        : CCamWatch(state, cast, CURVE, CURVE.distance.min) {}

private:
    void Aim(float seconds) override {
        const bool hasAgent = AvValidate(m_cast.agent);
        Coord3f group =
            FindCenter(hasAgent ? AvGetPosition(m_cast.agent) : m_lookAt.goal, {0, GROUP_RADIUS}, 0);
        if (group != m_lookAt.goal) group += ABOVE;
        const Coord3f enemies =
            FindCenter(group, ENEMY_RANGE, hasAgent ? AgentGetTeamToken(m_cast.agent) : 0);
        const float lag = MathLength(group - m_lookAt.current);

        // The player's own input stops this for two seconds. In the next five it gradually takes over again.
        const float control = std::clamp((m_state.since.input - 2) / 5, 0.f, 1.f);
        TurnTowards(group, MathXy(enemies - group), control, seconds);
        BackAwayTo(lag >= ENEMY_RANGE.max ? CURVE.distance.max : CURVE.distance.min,
                   GmCamFraction(control, seconds));

        constexpr float SPEED = 300, MOST_HASTE = 6, RATE = 0.8f;
        Drive(m_positionGain, lag > GROUP_RADIUS, seconds);
        const float zoom = m_state.targetDistance / CURVE.distance.min;
        m_lookAt.Approach(group, seconds, m_positionGain * RATE, std::min(zoom * zoom, MOST_HASTE) * SPEED);
    }

    // The gain grows while there is far to go, and falls otherwise, so that the camera starts and stops
    // softly.
    static void Drive(float& gain, bool isFar, float seconds) {
        gain = std::clamp(gain + (isFar ? seconds : -seconds), 0.f, 2.f);
    }

    void TurnTowards(const Coord3f& group, Coord2f toEnemies, float control, float seconds) {
        constexpr float LEAD = 600, OCTANT = MATH_PI / 4, NEAR_ENOUGH = MATH_PI / 16;
        if (!m_state.eye.isSet || !m_state.targetYaw) return;
        Coord2f sight = MathXy(group - m_state.eye.current);
        if (MathLength(toEnemies) > ENEMY_RANGE.min)
            sight += MathFromHeading(MathRound(MathHeading(toEnemies) / OCTANT) * OCTANT) * LEAD;
        const float turn = MathWrapAngle(MathHeading(sight) - *m_state.targetYaw);
        Drive(m_yawGain, std::abs(turn) > NEAR_ENOUGH, seconds);
        m_state.AddYaw(turn * GmCamFraction(m_yawGain * control, seconds), false);
    }

    void BackAwayTo(float distance, float fraction) {
        m_state.AddPitch((m_state.curve.GetPitch(distance) - m_state.targetPitch) * fraction, false);
        m_state.AddDistance((distance - m_state.targetDistance) * fraction, false);
    }

    // The centre of the characters within a range who aren't of the excluded team; `around` itself if there
    // are none.
    Coord3f FindCenter(const Coord3f& around, CamRange range, uint32_t excludedTeam) {
        m_found.Clear();
        const RectF square = {around.x - range.max, around.y - range.max, around.x + range.max,
                              around.y + range.max};
        AvFindAgentsInRect(square, AV_FILTER_FOE | AV_FILTER_NPC, m_found);
        Coord3f sum{};
        float count = 0;
        for (const AgentId agent : m_found) {
            if (excludedTeam && AgentGetTeamToken(agent) == excludedTeam) continue;
            const Coord3f position = AvGetPosition(agent);
            const float distance = MathLength(MathXy(position - around));
            if (distance < range.min || distance > range.max) continue;
            sum += position;
            ++count;
        }
        return count > 0 ? sum * (1 / count) : around;
    }

    float m_yawGain = 1, m_positionGain = 1;
    TArray<AgentId> m_found;
};

}  // namespace

std::unique_ptr<CCameraController> GmCamMakeCinematic(CCameraState& state, const CamCast& cast) {
    return std::make_unique<CCamCinematic>(state, cast);
}

std::unique_ptr<CCameraController> GmCamMakeOrbit(CCameraState& state, const CamCast& cast) {
    return std::make_unique<CCamOrbit>(state, cast);
}

std::unique_ptr<CCameraController> GmCamMakeWatch(CCameraState& state, const CamCast& cast) {
    return std::make_unique<CCamWatch>(state, cast);
}

std::unique_ptr<CCameraController> GmCamMakeDirector(CCameraState& state, const CamCast& cast) {
    return std::make_unique<CCamDirector>(state, cast);
}
