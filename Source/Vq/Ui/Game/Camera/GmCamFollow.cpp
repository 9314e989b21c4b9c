// The controllers that stay behind the player's character: one for standing, one for each way of walking, and
// one for a pair.
#include "Engine/Agent/Agent.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Mission/Cli/Feature.h"
#include "Vq/Protocol/CharEventMsg.h"
#include "Vq/Ui/Game/Camera/GmCamController.h"
#include "Vq/Ui/Game/Camera/GmCamSolve.h"

namespace {

// After the player has moved the camera, it stays there for so long.
constexpr float HOLD_SECONDS = 0.25f;
constexpr float BRISK_RATE = 8, SUBJECT_RATE = 3;

// Whether the camera is attached behind the character, and turns with it.
class CAttachment {
public:
    explicit CAttachment(bool isAttached) : m_isAttached(isAttached) {}

    // Whether the player has moved the camera or chosen a target since he began to turn by keys.
    static bool IsTouched(const CamTimers& since) {
        return std::min(since.input, since.select) <= since.keyTurn;
    }

    // Returns whether the camera follows the character's direction.
    bool Update(const CCameraState& state) {
        const float heading = MathHeading(CharCliGetHeading());
        const bool isBehind =
            state.targetYaw && std::abs(MathWrapAngle(*state.targetYaw - heading)) <= MathRadians(1);
        const bool isTouched = IsTouched(state.since);
        m_isAttached = isBehind || (m_isAttached && !isTouched);
        return m_isAttached && !isTouched;
    }

private:
    bool m_isAttached;
};

class CCamBehind : public CCameraController {
public:
    CCamBehind(CCameraState& state, const CamCast& cast) : CCameraController(state, cast) {
        state.BecomeUsers();
    }
    ~CCamBehind() override { m_state.limits = GetThirdPersonLimits(); }

    bool Update(float seconds) final {
        if (!AvValidate(m_cast.agent)) return false;
        const Pace pace = Aim(seconds, AvGetDirection(m_cast.agent));
        m_state.limits = m_state.isFirstPerson ? CamRange{1, 2} : GetThirdPersonLimits();
        GmCamSolve(m_state, seconds, pace.rate, GetLookAt(), pace.heading);
        return true;
    }

protected:
    struct Pace {
        float rate;
        Coord2f heading;
    };
    // Sets the camera's targets for this frame.
    virtual Pace Aim(float seconds, Coord2f facing) = 0;
    virtual float GetEyeLevel() const { return CAM_EYE_LEVEL; }

    Coord3f GetLookAt() const {
        constexpr float HIGH_AHEAD = 150, HIGH_LEVEL = 180, LOW_LEVEL = 80;
        const Coord3f position = AvGetPosition(m_cast.agent);
        if (m_state.hasHighView) {
            const Coord2f ahead = AvGetDirection(m_cast.agent) * HIGH_AHEAD;
            return position + Coord3f{ahead.x, ahead.y, -HIGH_LEVEL};
        }
        return position -
               Coord3f{0, 0, m_state.hasLowView ? LOW_LEVEL : GetEyeLevel() * AvGetHeight(m_cast.agent)};
    }

    bool FaceSubject() {
        if (!AvValidate(m_cast.subject)) return false;
        m_state.SetYawToward(MathXy(AvGetPosition(m_cast.subject) - AvGetPosition(m_cast.agent)));
        return true;
    }

    // Stops the camera's turn where it is.
    void StopSwinging() {
        const std::optional<float> yaw = m_state.GetViewYaw();
        m_state.SetTargetYaw(yaw);
        m_state.yaw = yaw;
    }

    // For a player who has never zoomed and only travels, the camera slowly comes nearer.
    void DriftCloser(float seconds) {
        constexpr float PEACE_SECONDS = 60, DISTANCE = 275, SPEED = 5;
        const CamTimers& since = m_state.since;
        if (std::min(since.select, since.clickSelect) < PEACE_SECONDS || since.zoom != CAM_FOREVER) return;
        if (m_state.targetDistance > DISTANCE)
            m_state.AddDistance(-std::min(SPEED * seconds, m_state.targetDistance - DISTANCE), false);
    }

    // First person ends only after several notches in quick succession.
    bool ZoomInFirstPerson(int32_t notches) {
        if (m_state.isFirstPerson && notches < 0) m_state.firstPersonRelease -= static_cast<float>(notches);
        return m_state.isFirstPerson;
    }
    void ReleaseFirstPerson(float seconds) {
        constexpr float NOTCHES_NEEDED = 2, FORGOTTEN_PER_SECOND = 0.5f;
        float& release = m_state.firstPersonRelease;
        if (release <= NOTCHES_NEEDED) {
            release = std::max(release - FORGOTTEN_PER_SECOND * seconds, 0.f);
            return;
        }
        release = 0;
        m_state.isFirstPerson = false;
        Zoom(-1);
    }

private:
    CamRange GetThirdPersonLimits() const {
        return m_state.hasHighView ? CamRange{400, 550} : CAM_USUAL_LIMITS;
    }
};

class CCamFollow final : public CCamBehind {
public:
    CCamFollow(CCameraState& state, const CamCast& cast) : CCamBehind(state, cast) {
        if (state.since.IsIdleFor(HOLD_SECONDS)) state.SetYawToward(CharCliGetHeading());
    }

    void Rotate(const CamDrag& drag) override { RotateWithCharacter(drag); }
    void Zoom(int32_t notches) override {
        if (ZoomInFirstPerson(notches)) return;
        m_state.Zoom(notches);
        TurnCharacter();
        m_state.isFirstPerson = m_state.targetDistance == CAM_USUAL_LIMITS.min;
    }

private:
    Pace Aim(float seconds, Coord2f facing) override {
        ReleaseFirstPerson(seconds);
        if (FaceSubject()) return {SUBJECT_RATE, facing};
        if (m_attachment.Update(m_state)) {
            CharCliSetHeading(facing);
            if (CharCliTurnedRecently()) m_state.SetYawToward(facing);
        }
        if (FeatureEnabled(FEATURE_CAMERA_FOLLOWS_PLAYER)) m_state.SetYawToward(facing);
        return {CAM_USUAL_RATE, facing};
    }

    float GetEyeLevel() const override {
        constexpr float SITTING = 0.33f;
        return AvCharGetFlags(m_cast.agent) & CHAR_STATUS_SITTING ? SITTING : CAM_EYE_LEVEL;
    }

    CAttachment m_attachment{true};
};

// A stick that points sideways lets the camera swing slowly behind the character, which thus runs in a curve.
class CCamStickWalk final : public CCamBehind {
public:
    using CCamBehind::CCamBehind;
    ~CCamStickWalk() override { StopSwinging(); }

    void Steer(Coord2f stick) override { m_forward = MathNormalize(stick).y; }
    void Rotate(const CamDrag& drag) override {
        if (!m_cast.subject) m_state.Turn(drag.delta, false);
    }
    void Zoom(int32_t) override {}

private:
    bool IsHeld() const {
        const bool isStraight =
            m_forward > std::cos(MathRadians(15)) || m_forward < -std::cos(MathRadians(30));
        return isStraight || !m_state.since.IsIdleFor(1);
    }

    Pace Aim(float, Coord2f facing) override {
        constexpr float SWING_RATE = 0.7f;
        if (FaceSubject()) return {SUBJECT_RATE, facing};
        const bool wasHeld = std::exchange(m_isHeld, IsHeld());
        if (!m_isHeld) m_state.SetYawToward(facing);
        if (m_isHeld && !wasHeld) StopSwinging();
        return {m_isHeld ? BRISK_RATE : SWING_RATE, facing};
    }

    float m_forward = 0;  // the forward part of the stick's direction
    bool m_isHeld = IsHeld();
};

class CCamKeyWalk final : public CCamBehind {
public:
    using CCamBehind::CCamBehind;

    void Rotate(const CamDrag& drag) override { RotateWithCharacter(drag); }
    void Zoom(int32_t notches) override {
        if (!ZoomInFirstPerson(notches)) m_state.Zoom(notches);
    }

private:
    Pace Aim(float seconds, Coord2f) override {
        ReleaseFirstPerson(seconds);
        const Coord2f heading = CharCliGetHeading();
        if (m_state.since.IsIdleFor(HOLD_SECONDS) && !m_state.isFreeLook) m_state.SetYawToward(heading);
        DriftCloser(seconds);
        return {BRISK_RATE, heading};
    }
};

class CCamCursorWalk final : public CCamBehind {
public:
    using CCamBehind::CCamBehind;
    ~CCamCursorWalk() override { StopSwinging(); }

    void Rotate(const CamDrag&) override {}
    void Zoom(int32_t) override {}

private:
    Pace Aim(float seconds, Coord2f facing) override {
        constexpr float SWING_RATE = 0.8f;
        if (m_state.since.IsIdleFor(HOLD_SECONDS)) m_state.SetYawToward(facing);
        DriftCloser(seconds);
        return {SWING_RATE, facing};
    }
};

// Shows the character and its partner together, a little from the side.
class CCamPair final : public CCameraController {
public:
    CCamPair(CCameraState& state, const CamCast& cast) : CCameraController(state, cast) {
        state.BecomeUsers();
        state.limits = CAM_USUAL_LIMITS;
    }

    bool Update(float seconds) override {
        if (!AvValidate(m_cast.agent)) return false;
        const bool characterLeads = m_attachment.Update(m_state);
        Coord3f middle = AvGetPosition(m_cast.agent);
        Coord2f heading = AvGetDirection(m_cast.agent);

        if (const AgentId partner = FindPartner()) {
            const Coord3f toPartner = AvGetPosition(partner) - middle;
            middle += toPartner * 0.5f;
            heading = MathFromHeading(MathHeading(MathXy(toPartner)) - MathRadians(11.5f));
            m_state.limits = {600, 800};
            if (!CAttachment::IsTouched(m_state.since) && m_state.since.IsIdleFor(HOLD_SECONDS))
                m_state.SetYawToward(heading);
        } else {
            m_state.limits = CAM_USUAL_LIMITS;
            if (characterLeads) CharCliSetHeading(heading);
        }
        middle.z -= CAM_EYE_LEVEL * AvGetHeight(m_cast.agent);
        GmCamSolve(m_state, seconds, CAM_USUAL_RATE, middle, heading);
        return true;
    }

    void Rotate(const CamDrag& drag) override {
        m_state.isPitchFree = true;
        CCameraController::Rotate(drag);
    }
    void Zoom(int32_t notches) override {
        m_state.isPitchFree = true;
        m_state.Zoom(notches);
    }

private:
    AgentId FindPartner() {
        for (const AgentId agent : Find(AV_FILTER_NPC))
            if (AgentGetTeamToken(agent) == CHAR_TEAM_TOWNSFOLK) return agent;
        return Find(AV_FILTER_FOE).IsEmpty() ? 0 : m_found[0];
    }
    const TArray<AgentId>& Find(uint32_t filter) {
        m_found.Clear();
        AvFindAgents(filter, m_found);
        return m_found;
    }

    CAttachment m_attachment{false};
    TArray<AgentId> m_found;
};

}  // namespace

std::unique_ptr<CCameraController> GmCamMakeFollow(CCameraState& state, const CamCast& cast) {
    return std::make_unique<CCamFollow>(state, cast);
}

std::unique_ptr<CCameraController> GmCamMakeStickWalk(CCameraState& state, const CamCast& cast) {
    return std::make_unique<CCamStickWalk>(state, cast);
}

std::unique_ptr<CCameraController> GmCamMakeKeyWalk(CCameraState& state, const CamCast& cast) {
    return std::make_unique<CCamKeyWalk>(state, cast);
}

std::unique_ptr<CCameraController> GmCamMakeCursorWalk(CCameraState& state, const CamCast& cast) {
    return std::make_unique<CCamCursorWalk>(state, cast);
}

std::unique_ptr<CCameraController> GmCamMakePair(CCameraState& state, const CamCast& cast) {
    return std::make_unique<CCamPair>(state, cast);
}
