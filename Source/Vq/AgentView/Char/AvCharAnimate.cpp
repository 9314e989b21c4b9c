// Chooses the animation that a character shows, and what follows it.
#include "Base/Rtl/Random.h"
#include "Vq/AgentView/Char/AvChar.h"
#include "Vq/AgentView/Core/AvScene.h"
#include "Vq/AgentView/Fx/AvMap.h"

namespace {

constexpr float SPEED_FACTOR_MAX = 50;
constexpr float ALERT_SECONDS = 4;
constexpr float RUN_SPEED = 150, SPRINT_SPEED = 315;

// The direction of movement, relative to the character's facing.
enum EOctant { AHEAD, AHEAD_RIGHT, RIGHT, BACK_RIGHT, BACK, BACK_LEFT, LEFT, AHEAD_LEFT };

EOctant GetOctant(Coord2f facing, Coord2f way) {
    constexpr float cos22 = 0.92388f, cos67 = 0.382683f;
    const float cosine = MathDot(facing, way);
    const bool isLeft = MathCross(facing, way) >= 0;
    if (std::abs(cosine) > cos22) return cosine > 0 ? AHEAD : BACK;
    if (cosine > cos67) return isLeft ? AHEAD_LEFT : AHEAD_RIGHT;
    if (cosine > -cos67) return isLeft ? LEFT : RIGHT;
    return isLeft ? BACK_LEFT : BACK_RIGHT;
}

ECharAnim ChooseAlertRest() { return RandomGetUnsigned() % 8 < 5 ? ANIM_ALERT_FIDGET : ANIM_ALERT; }

}  // namespace

bool CAvChar::MayPlay(ECharAnim animation) const {
    return AvAnimGet(m_animation).priority <= AvAnimGet(animation).priority;
}

void CAvChar::Play(ECharAnim animation, AvSequence sequence, float seconds) {
    // An action that was under way at the character's death must not raise it again.
    if (m_isDead && m_animation >= ANIM_DEAD && m_animation != ANIM_NONE && animation != ANIM_DYING) return;

    const uint32_t before = AvAnimGet(m_animation).flags, flags = AvAnimGet(animation).flags;
    m_isBlocked = flags & ANIM_FLAG_BLOCKS || (m_isBlocked && !(before & ANIM_FLAG_BLOCKS));
    m_isInAttackPose = flags & ANIM_FLAG_SETS_POSE || (m_isInAttackPose && flags & ANIM_FLAG_KEEPS_POSE);
    m_animation = animation;

    m_triggers.CancelAll(TRIGGER_TYPE_ANIM_END);
    m_mustArm = true;
    m_mustStart |= sequence.index != m_sequence.index || !m_isLooping ||
                   AvAnimGet(animation).playFlags & MODEL_PLAY_ONCE;
    m_sequence = sequence;
    m_sequenceSeconds = AvSeqGetLength(m_model, sequence);
    m_speed = sequence && seconds != NATURAL_SPEED && m_sequenceSeconds > 0 ? m_sequenceSeconds / seconds : 1;
    if (!(m_speed > 0 && m_speed <= SPEED_FACTOR_MAX)) {
        Log("Animation scale limit exceeded");
        m_speed = 1;
    }
}

void CAvChar::Resume() {
    const ECharAnim movement = m_isDead ? ANIM_NONE : ChooseMovement();
    Play(movement == ANIM_NONE ? ChooseRest() : movement);
}

ECharAnim CAvChar::ChooseMovement() const {
    if (m_velocity == Coord2f{})
        return m_turning == TURNING_NOT    ? ANIM_NONE
               : m_turning == TURNING_LEFT ? ANIM_TURN_LEFT
                                           : ANIM_TURN_RIGHT;

    const float speed = MathLength(m_velocity);
    const EOctant octant = GetOctant(GetDirection(), m_velocity * (1 / speed));
    if (octant == BACK) return ANIM_WALK_BACK;
    if (octant == BACK_LEFT) return ANIM_WALK_BACK_LEFT;
    if (octant == BACK_RIGHT) return ANIM_WALK_BACK_RIGHT;
    if (m_shown.status & CHAR_STATUS_LIMPING) return ANIM_LIMP;
    if (speed < RUN_SPEED) return ANIM_WALK;
    if (octant == LEFT) return ANIM_STRAFE_LEFT;
    if (octant == RIGHT) return ANIM_STRAFE_RIGHT;
    if (m_player && speed >= SPRINT_SPEED) return ANIM_SPRINT;
    if (octant == AHEAD_LEFT) return m_isAlert ? ANIM_RUN_ALERT_LEFT : ANIM_RUN_LEFT;
    if (octant == AHEAD_RIGHT) return m_isAlert ? ANIM_RUN_ALERT_RIGHT : ANIM_RUN_RIGHT;
    return m_isAlert ? ANIM_RUN_ALERT : ANIM_RUN;
}

ECharAnim CAvChar::ChooseRest() const {
    if (m_isDead) return ANIM_DEAD;
    if (m_shown.status & CHAR_STATUS_CROUCHING) return ANIM_CROUCH_IDLE;
    if (m_shown.status & CHAR_STATUS_SITTING) return ANIM_SIT_IDLE;
    const bool isWary = m_isAlert || (HasClassFlag(CHAR_CLASS_FLAG_RESTLESS) && RandomGetUnsigned() % 4 == 3);
    return isWary ? ChooseAlertRest() : ANIM_IDLE;
}

void CAvChar::BeginSequence() {
    const uint32_t playFlags = AvAnimGet(m_animation).playFlags;
    // A loop that continues has already restarted. Counting from now would let the footsteps' sounds drift
    // behind the feet.
    const float late = m_mustStart ? 0 : m_lateSeconds;
    if (m_mustStart && m_sequence)
        ModelPlaySequenceIndex(m_model, m_sequence.index, playFlags | (m_isAnimated ? 0u : MODEL_PLAY_CUT));
    m_isLooping = !(playFlags & MODEL_PLAY_ONCE);
    m_mustStart = m_mustArm = false;
    m_lateSeconds = 0;

    m_triggers.CancelAll(TRIGGER_TYPE_FOOTSTEP);
    if (AvMapGetKind() == MISSION_MAP_GAME ? m_isPartyMember || m_isOwn : m_isOwn) {
        for (const EAvSequenceEvent step : {AV_EVENT_LEFT_STEP, AV_EVENT_RIGHT_STEP})
            if (const std::optional<float> at = AvSeqGetEventTime(m_model, m_sequence, step))
                m_triggers.Add(TRIGGER_TYPE_FOOTSTEP, *at / m_speed - late).key = step == AV_EVENT_RIGHT_STEP;
    }
    m_triggers.Add(TRIGGER_TYPE_ANIM_END, m_sequenceSeconds / m_speed - late);
}

void CAvChar::OnAnimationEnd(float lateSeconds) {
    m_lateSeconds = std::clamp(lateSeconds, 0.0f, m_sequenceSeconds);
    switch (m_animation) {
        case ANIM_CROUCH_FIDGET: return Play(ANIM_CROUCH_IDLE);
        case ANIM_SIT_FIDGET: return Play(ANIM_SIT_IDLE);
        case ANIM_FIDGET: return Play(m_isAlert ? ANIM_ALERT : ANIM_IDLE);
        case ANIM_ALERT_FIDGET: return Play(ANIM_ALERT);
        case ANIM_ALERT: return Play(m_isAlert ? ChooseAlertRest() : ChooseRest());
        case ANIM_EMOTE:
        case ANIM_GET_UP:
        case ANIM_NAMED: return Play(ChooseRest());
        case ANIM_EMOTE_LOOP:
        case ANIM_NAMED_LOOP: return Play(m_animation, m_sequence);
        case ANIM_FALL:
            if (Lookup(ANIM_DOWN)) Play(ANIM_DOWN);
            return;
        case ANIM_DYING: return OnDied();
        case ANIM_DEAD:
        case ANIM_NONE: return;
        default: break;
    }
    // Other loops may continue with another variant, but a change of gait would look like stumbling.
    if (m_isLooping) return IsMoving() ? Play(m_animation, m_sequence) : Play(m_animation);
    if (m_animation >= ANIM_ATTACK && m_animation <= ANIM_RELEASE_FAST) EnterAlert();
    Resume();
}

void CAvChar::EnterAlert() {
    if (m_isDead) return;
    m_triggers.CancelAll(TRIGGER_TYPE_ALERT_END);
    m_triggers.Add(TRIGGER_TYPE_ALERT_END, ALERT_SECONDS);
    if (!std::exchange(m_isAlert, true) && (m_animation == ANIM_IDLE || m_animation == ANIM_FIDGET))
        Play(ANIM_ALERT);
}

void CAvChar::LeaveAlert() {
    m_triggers.CancelAll(TRIGGER_TYPE_ALERT_END);
    if (std::exchange(m_isAlert, false) && (m_animation == ANIM_ALERT || m_animation == ANIM_ALERT_FIDGET))
        Play(ANIM_IDLE);
}

void CAvChar::ScheduleFidget() {
    m_triggers.CancelAll(TRIGGER_TYPE_FIDGET);
    const bool isPatient = !m_player && HasClassFlag(CHAR_CLASS_FLAG_TOWNSFOLK);
    m_triggers.Add(TRIGGER_TYPE_FIDGET,
                   isPatient ? RandomGetRangeFloat(60, 400) : RandomGetRangeFloat(5, m_player ? 20 : 15));
}

void CAvChar::Fidget() {
    ScheduleFidget();
    if (m_scene.manager.IsCinematic()) return;
    if (m_animation == ANIM_SIT_IDLE) return Play(ANIM_SIT_FIDGET);
    if (m_animation == ANIM_CROUCH_IDLE) return Play(ANIM_CROUCH_FIDGET);
    if (m_animation != ANIM_IDLE) return;
    const AvSequence pastime =
        HasClassFlag(CHAR_CLASS_FLAG_TOWNSFOLK) ? GetBody().set->PickIdle() : AvSequence{};
    pastime ? Play(ANIM_EMOTE, pastime) : Play(ANIM_FIDGET);
}

void CAvChar::KnockDown(float seconds) {
    if (seconds <= 0 || !MayPlay(ANIM_FALL)) return;
    const AvSequence fall = Lookup(ANIM_FALL), rise = Lookup(ANIM_GET_UP);
    if (!fall || !rise) return Play(ANIM_GET_UP, rise, seconds);

    const float fallSeconds = AvSeqGetLength(m_model, fall), riseSeconds = AvSeqGetLength(m_model, rise);
    const float haste = std::min(seconds / (fallSeconds + riseSeconds), 1.0f);
    if (m_animation != ANIM_FALL && m_animation != ANIM_DOWN) Play(ANIM_FALL, fall, fallSeconds * haste);
    m_triggers.CancelAll(TRIGGER_TYPE_KNOCKDOWN_END);
    m_triggers.Add(TRIGGER_TYPE_KNOCKDOWN_END, seconds - riseSeconds * haste).seconds = riseSeconds * haste;
}

void CAvChar::GetUp(float seconds) {
    if (AvAnimGet(m_animation).flags & ANIM_FLAG_DOWN) Play(ANIM_GET_UP, seconds);
}

void CAvChar::On(const Av::PlaySequence& play) {
    const AvSequence sequence = AvSeqPick(m_model, play.sequence, play.variant);
    if (sequence && MayPlay(ANIM_NAMED)) Play(play.loops ? ANIM_NAMED_LOOP : ANIM_NAMED, sequence);
}

void CAvChar::On(const Av::EndSequence&) {
    if (m_animation == ANIM_NAMED_LOOP) Resume();
}

void CAvChar::On(const Av::DeformerStart& start) {
    ModelAddLayerSequence(m_model, start.sequence, 1,
                          MODEL_PLAY_ONCE | (start.once ? 0u : MODEL_PLAY_FROZEN));
}

void CAvChar::On(const Av::DeformerWeight& set) {
    ModelSetLayerSequenceTime(m_model, set.sequence, std::clamp(set.weight, 0.0f, 1.0f));
}
