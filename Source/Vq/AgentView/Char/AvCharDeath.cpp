// A character's death and resurrection.
#include "Vq/AgentView/Char/AvChar.h"
#include "Vq/AgentView/Core/AvScene.h"
#include "Vq/Char/Cli/CharCli.h"

namespace {

constexpr float SHADOW_FADE_SECONDS = 5;

}  // namespace

void CAvChar::SetDead(bool isDead) {
    m_isDead = isDead;
    SetFreeOrientation(isDead);
}

// Call it after the character has died or risen, or has become a friend or a foe.
void CAvChar::RefreshStanding() {
    m_scene.manager.ApplyNameTagFilters(*this);
    RefreshNameTag();
    m_scene.selection.Refresh(m_agent);
}

// A death may be reported in the middle of an action, so the fall waits until the queue is served.
void CAvChar::BeginDeath() {
    m_shown.Drain();
    m_isDeathPending = true;
    if (m_allegiance != CHAR_ALLEGIANCE_PARTY) m_scene.selection.OnRemove(m_agent, false);
    m_scene.drops.Release(m_agent);
    m_scene.ghosts.LeaveWater(m_agent);
}

void CAvChar::FallDead() {
    m_isDeathPending = m_isBlocked = false;
    LeaveAlert();
    FlushActions();
    // The flushed actions may have raised the character, or killed it again.
    if (!m_shown.IsDead() || m_isDeathPending) return;

    SetDead(true);
    m_links.DetachIf([](EAvLinkType type, uint32_t) { return type != AV_LINK_AURA; });
    if (!m_player) m_weapon = m_offhand = {};
    ShowWeapons();
    Play(ANIM_DYING);
    RefreshStanding();
}

void CAvChar::OnDied() {
    m_hasFallen = true;
    FlushActions();
    if (!m_isDead) return;
    if (IsControlled()) FrameBroadcastMsg(UI_MSG_CAMERA_ORBIT_BEGIN);
    if (m_shadow) AvShadowFade(m_shadow, SHADOW_FADE_SECONDS);
}

void CAvChar::Resurrect() {
    m_isDeathPending = m_hasFallen = false;
    SetDead(false);
    if (!m_player)
        for (const EItemEquipSlot slot : {ITEM_EQUIP_PRIMARY_HAND, ITEM_EQUIP_SECONDARY_HAND})
            Equip(slot, CharCliAgentGetItem(m_agent, slot));
    ShowWeapons();
    AttachMarks();
    if (m_shadow) AvShadowFade(m_shadow, 0);
    Play(ANIM_RISE);
    ScheduleFidget();
    if (IsControlled()) FrameBroadcastMsg(UI_MSG_CAMERA_ORBIT_END);
    RefreshStanding();
}
