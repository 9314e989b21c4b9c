#include "Vq/Ui/Game/Camera/GmCamOutlook.h"

#include "Engine/Map/Map.h"
#include "Vq/Ui/Game/Camera/GmCamSolve.h"

namespace {

constexpr float TOLERABLE = 0.25f;

class CJudge {
public:
    CJudge(CCameraState& state, const Coord3f& lookAt, const CamCompany& company)
        : m_state(state), m_lookAt(lookAt), m_company(company) {}

    // How bad a yaw is: 0 if everything is visible and the eye has room.
    float GetFault(float yaw) const {
        constexpr float ENOUGH_ROOM = 160, EDGE = MathRadians(40), ABREAST = MathRadians(110),
                        SHOULDER = MathRadians(9);
        constexpr float OUTSIDE = 1, HIDDEN = 0.5f, COVERED = 0.3f;
        const Coord3f eye = GmCamFindEye(m_state, yaw, m_lookAt);
        const float room = MathLength(eye - m_lookAt) / std::min(m_state.distance, ENOUGH_ROOM);
        const float sight = MathHeading(MathXy(m_lookAt - eye));
        const float crowded = std::max(1 - room, 0.f) + GetWalled(eye, sight);
        const auto isWithin = [&](float angle, const Coord3f& from) {
            return std::abs(MathWrapAngle(MathHeading(MathXy(m_company.head - from)) - sight)) <= angle;
        };
        if (!isWithin(EDGE, eye) || !isWithin(ABREAST, m_lookAt)) return crowded + OUTSIDE;
        if (MapQuerySight(eye, m_company.head, ST_FLAG_CAMERA)) return crowded + HIDDEN;
        // A speaker is shown past the character's right shoulder, since his words are on the left.
        const float toTheLeft = MathWrapAngle(MathHeading(MathXy(m_company.head - m_lookAt)) - sight);
        return crowded + (m_company.isSpeaking && toTheLeft > -SHOULDER ? COVERED : 0);
    }

private:
    // A wall close beside the line of sight fills that half of the picture.
    static float GetWalled(const Coord3f& eye, float sight) {
        constexpr float ASIDE = MathRadians(25), NEAR = 200, EACH = 0.12f;
        float walled = 0;
        for (const float aside : {-ASIDE, ASIDE}) {
            const Coord2f way = MathFromHeading(sight + aside) * NEAR;
            if (MapQuerySight(eye, eye + Coord3f{way.x, way.y, 0}, ST_FLAG_CAMERA)) walled += EACH;
        }
        return walled;
    }

    CCameraState& m_state;
    const Coord3f m_lookAt;
    const CamCompany m_company;
};

}  // namespace

std::optional<float> GmCamFindOutlook(CCameraState& state, const Coord3f& lookAt, const CamCompany& company) {
    constexpr float FIRST_STEP = MathRadians(15), STEP = MathRadians(20);
    const CJudge judge(state, lookAt, company);
    float least = judge.GetFault(*state.targetYaw);
    if (least <= TOLERABLE) return {};

    const float middle = MathHeading(MathXy(company.head - lookAt));
    const float side = MathWrapAngle(*state.targetYaw - middle) < 0 ? -1 : 1;
    std::optional<float> best;
    for (float aside = FIRST_STEP; aside < MATH_PI && least > 0; aside += STEP)
        for (const float yaw : {middle + side * aside, middle - side * aside}) {
            // A small improvement isn't worth the turn.
            const float fault = judge.GetFault(yaw);
            if (fault >= least - (best ? 0 : TOLERABLE / 2)) continue;
            least = fault;
            best = MathWrapAngle(yaw);
        }
    return best;
}
