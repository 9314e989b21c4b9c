// A character's composite, its clothes and weapons, and its tints.
#include "Base/File/File.h"
#include "Base/Rtl/Random.h"
#include "Base/Rtl/Time.h"
#include "Engine/Model/Format/ModelRecords.h"
#include "Vq/AgentView/Char/AvChar.h"
#include "Vq/AgentView/Core/AvScene.h"
#include "Vq/AgentView/Fx/AvMap.h"
#include "Vq/AgentView/Fx/AvSound.h"
#include "Vq/AgentView/Keys/AvFiles.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstColor.h"
#include "Vq/Const/ConstEffect.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Pref/Pref.h"

namespace {

constexpr uint32_t LOOK_PART_HAT = 2, LOOK_MATERIAL = 43;

// Links a hat that is a model instead of a piece of armour.
bool LinkHat(const HModel& bearer, FileId file) {
    if (!FileExists(file)) return false;
    const HModel hat = ModelCreate(file, {});
    if (ModelIsLoaded(hat)) ModelLink(bearer, ModelGetCompanionFileId(hat), hat);
    return ModelIsLoaded(hat);
}

void Dress(const HCompositePlayer& composite, const CharLook& look) {
    for (uint32_t part = 0; part < CHAR_LOOK_PARTS; ++part) {
        const uint32_t id = look.models[part] & 0xFFFF, material = look.models[part] >> 16;
        if (!id || (part == LOOK_PART_HAT && LinkHat(CpsGetModel(composite), look.models[part]))) continue;
        CpsSetItem(composite, id, static_cast<uint16_t>(look.colors[part]),
                   material ? material : LOOK_MATERIAL);
    }
}

void CopyItems(const HComposite& from, const HComposite& to) {
    for (uint32_t slot = 0; slot < ITEM_EQUIP_SLOTS; ++slot)
        if (const uint32_t item = CpsGetSlotItem(from, slot)) CpsSetSlotItem(to, slot, item);
}

void SetModelEffect(const HModel& model, EAvModelEffect effect, bool isOn) {
    (isOn ? ModelAddEffect : ModelRemoveEffect)(model, effect);
}

uint32_t GetTeamColor(const AvCharData& data) {
    return AvMapGetMissionFlags() & MISSION_FLAG_MATCH ? data.teamColor : 0;
}

}  // namespace

ECpsResolution CAvChar::ChooseResolution() const {
    const bool isFull =
        m_isOwn || AvMapGetKind() == MISSION_MAP_GAME || PrefGetFlag(PREF_FLAG_PLAYER_RESOLUTION);
    return isFull ? CPS_RESOLUTION_FULL : CPS_RESOLUTION_HALF;
}

void CAvChar::UpdateResolution() {
    if (!m_player || m_resolution == ChooseResolution()) return;
    // One character in each frame, since changing a whole town at once would stall it.
    if (const uint32_t now = TimeGetMs(); std::exchange(m_scene.lastQualityChangeMs, now) == now) return;
    m_resolution = ChooseResolution();
    On(Av::RebuildModel{});
}

void CAvChar::BuildComposite() {
    const CharLook& look = CharCliAgentGetLook(m_agent);
    HComposite composite;
    if (look.appearance || m_player) {
        composite = CpsCreatePlayer(m_isOwn ? CPS_CREATE_FULL_DETAIL : 0u, m_resolution,
                                    look.appearance ? look.appearance : m_class.appearance, m_position);
        if (look.appearance) Dress(composite, look);
    } else {
        composite = CpsCreateMonsterAgent(m_agent, m_classId, m_position);
    }
    if (m_own.composite) CopyItems(m_own.composite, composite);
    m_own = MakeBody(composite);
    if (m_isOwn) CpsSetControlledPlayer(composite);
}

CAvChar::Body CAvChar::MakeBody(const HComposite& composite) const {
    const HModel model = CpsGetModel(composite);
    if (const float scale = ModelGetScale(model); scale < AV_SCALE_MIN || scale > AV_SCALE_MAX) {
        Log("(AgentId=%d) has scale %g", m_agent, scale);
        ModelSetScale(model, std::clamp(scale, AV_SCALE_MIN, AV_SCALE_MAX));
    }
    return {composite, m_scene.animSets.Acquire(model)};
}

// The caller must choose an animation afterwards, since the new model plays none.
void CAvChar::ShowBody() {
    const bool wasFalling = m_animation == ANIM_DYING && m_isDead && !m_hasFallen;
    const HModel model = CpsGetModel(GetBody().composite);
    if (m_model) {
        for (const EAvModelEffect effect : {AV_MODEL_EFFECT_SELECTED, AV_MODEL_EFFECT_HIT})
            ModelRemoveEffect(m_model, effect);
    }
    m_links.SetBearer(model, GetBody().set.get());
    SetModel(model);
    ++m_modelSerial;
    m_shadow = {};
    m_sequence = {};
    m_animation = ANIM_NONE;
    // Stays blocked only for an action that waits for the character's own blow, not for a projectile in the
    // air.
    m_isBlocked = m_isBlocked && std::any_of(m_parked.begin(), m_parked.end(), [](const ActionChar& action) {
                      return !AvIsAny<Av::ImpactWait>(action.what);
                  });
    m_hasFallen = m_isDead && !m_isDeathPending;
    ShowModelEffects();
    AttachMarks();
    ShowWeapons();
    // The new body is already lying, so no animation would report the end of the fall.
    if (wasFalling) OnDied();
}

void CAvChar::On(const Av::RebuildModel&) {
    m_class = CharCliClassGetData(m_classId);
    BuildComposite();
    if (m_transform.composite) return;
    ShowBody();
    Play(m_isDead ? ANIM_DEAD : ANIM_FIDGET);
}

void CAvChar::On(const Av::Transform& transform) {
    m_transformClassId = transform.classId;
    m_transform = MakeBody(CpsCreateMonsterAgent(m_agent, transform.classId, m_position));
    ShowBody();
    Play(!m_isDead && Lookup(ANIM_FORM) ? ANIM_FORM : ChooseRest());
}

void CAvChar::On(const Av::Revert&) {
    if (!m_transform.composite) return;
    m_transform = {};
    m_transformClassId = 0;
    ShowBody();
    Play(ChooseRest());
}

AvPreview CAvChar::BuildPreview() const {
    HComposite composite;
    if (m_player && !m_transform.composite) {
        composite = CpsCreatePlayer(CPS_CREATE_FULL_DETAIL, CPS_RESOLUTION_FULL, m_class.appearance, {});
        CopyItems(m_own.composite, composite);
    } else {
        composite = CpsCreateMonsterAgent(m_agent, m_transformClassId ? m_transformClassId : m_classId, {});
    }
    const HModel model = CpsGetModel(composite);
    ModelPlaySequence(model, AV_SEQUENCE_AT_EASE);
    return {model, composite};
}

// Attaches what a character wears as long as some state lasts.
void CAvChar::AttachMarks() {
    if (m_isDead) return;
    if (m_player && !m_transform.composite && std::ranges::count(AV_MARKED_REGIONS, AvMapGetMissionRegion()))
        m_links.Attach(AV_LINK_REGION_MARK, AV_FILE_REGION_MARK);
    if (m_shown.status & CHAR_STATUS_MARKED) m_links.Attach(AV_LINK_STATUS_MARK, AV_FILE_STATUS_MARK);
    for (uint32_t aura = 0; aura < CHAR_AURAS; ++aura)
        if (m_auras[aura])
            m_links.Attach(AV_LINK_AURA, ConstAuraGet(aura).file, aura, AvGetEffectScale(*this));
    if (m_npcMarker) {
        const size_t size = HasClassFlag(CHAR_CLASS_FLAG_SECOND_MARKER)  ? 1
                            : HasClassFlag(CHAR_CLASS_FLAG_THIRD_MARKER) ? 2
                                                                         : 0;
        m_links.Attach(AV_LINK_NPC_MARKER, ConstNpcBangGet(*m_npcMarker).files[size], *m_npcMarker);
    }
}

void CAvChar::On(const Av::SetNpcMarker& set) {
    if (std::exchange(m_npcMarker, set.marker) != set.marker) m_links.Detach(AV_LINK_NPC_MARKER);
    AttachMarks();
    m_scene.manager.ApplyNameTagFilters(*this);
}

void CAvChar::On(const Av::ClearNpcMarker&) {
    m_npcMarker.reset();
    m_links.Detach(AV_LINK_NPC_MARKER);
    m_scene.manager.ApplyNameTagFilters(*this);
}

void CAvChar::On(const Av::SetGlow& set) {
    m_glow = ConstGlowGet(set.glow).rgb;
    ShowModelEffects();
}

void CAvChar::On(const Av::SetEmblemShown& set) {
    if (std::exchange(m_isEmblemHidden, !set.isShown) == set.isShown) ApplyTint();
}

void CAvChar::ShowModelEffects() {
    const uint32_t team = m_player ? 0 : GetTeamColor(m_data);
    const std::optional<uint32_t> color =
        m_glow || !team ? m_glow : std::optional(ConstColorGetAgentColorA(team));
    SetModelEffect(m_model, AV_MODEL_EFFECT_SPENT, m_shown.status & CHAR_STATUS_SPENT);
    SetModelEffect(m_model, AV_MODEL_EFFECT_COLORED, color.has_value());
    if (!color) return;
    const auto channel = [&](uint32_t shift) { return static_cast<float>(*color >> shift & 0xFF) / 255; };
    ModelSetShaderParam(m_model, MODEL_PARAM_EFFECT_COLOR, {channel(16), channel(8), channel(0), 1});
}

void CAvChar::ApplyTint() {
    // An unseen character is tinted when it is first seen.
    if (!m_isAnimated) return;
    ShowModelEffects();
    if (m_player) {
        const uint32_t team = GetTeamColor(m_data);
        const GuildTabard* tabard =
            m_data.guild && (team || !m_isEmblemHidden) ? GuildCliGetTabard(m_data.guild) : nullptr;
        if (tabard)
            CpsSetTabard(m_own.composite, *tabard, team);
        else if (team)
            CpsSetTeamColor(m_own.composite, team);
        else if (m_hasEmblem)
            CpsClearEmblem(m_own.composite);
        m_hasEmblem = tabard || team;
    }
    RefreshNameTag();
}

void CAvChar::SetSlotItem(uint32_t slot, uint32_t item) {
    const bool isHand = slot <= ITEM_EQUIP_SECONDARY_HAND;
    for (const HComposite& composite : {m_own.composite, isHand ? m_transform.composite : HComposite()})
        if (composite && CpsGetSlotItem(composite, slot) != item) CpsSetSlotItem(composite, slot, item);
}

// Item 0 empties the slot.
void CAvChar::Equip(uint32_t slot, uint32_t item) {
    const AvHeldItem held(item);
    if (held.id != item) {
        // A character that changes weapons quickly may have put this one away before it is seen to take it.
        if (CharCliAgentGetItem(m_agent, EItemEquipSlot(slot)) == item)
            Log("(AgentId=%d) equipped unreported item #%d", m_agent, item);
        return;
    }
    if (slot > ITEM_EQUIP_SECONDARY_HAND) return SetSlotItem(slot, item);
    (slot == ITEM_EQUIP_PRIMARY_HAND ? m_weapon : m_offhand) = held;
    ShowWeapons();
}

void CAvChar::On(const Av::Reequip& reequip) {
    for (const EItemEquipSlot slot : {ITEM_EQUIP_PRIMARY_HAND, ITEM_EQUIP_SECONDARY_HAND}) {
        if (reequip.clear)
            QueueAction(Av::Unequip{slot});
        else if (const uint32_t item = CharCliAgentGetItem(m_agent, slot))
            QueueAction(Av::Equip{slot, item});
    }
}

void CAvChar::ShowWeapons() {
    const EAvStyle before = m_weapons.style;
    // At death only the fire on a weapon goes out.
    m_weapons = AvWeaponsGetLook(m_weapon, m_offhand,
                                 m_isDead ? m_shown.status & ~CHAR_STATUS_KINDLED : m_shown.status);
    m_links.DetachIf([](EAvLinkType type, uint32_t) { return type >= AV_LINK_BOTH_HANDS; });
    const auto show = [&](uint32_t slot, uint32_t item, const AvWeaponLink& link) {
        SetSlotItem(slot, link.file ? 0 : item);
        m_links.Attach(link.type, link.file);
    };
    show(ITEM_EQUIP_PRIMARY_HAND, m_weapon.id, m_weapons.weapon);
    show(ITEM_EQUIP_SECONDARY_HAND, m_offhand.id, m_weapons.offhand);
    if (m_weapons.style != before && (m_animation == ANIM_IDLE || m_animation == ANIM_ALERT)) Resume();
}

// Without a weapon this is the body itself. Null while the weapon's model isn't linked.
HModel CAvChar::GetWeaponModel() const {
    return m_weapon.id ? CpsGetSlotModel(GetBody().composite, ITEM_EQUIP_PRIMARY_HAND) : m_model;
}

uint32_t CAvChar::GetSlotMaterial(uint32_t slot) const {
    // The class flags of the materials, in the order of the materials' bits. Bare skin has no flag.
    constexpr uint32_t classFlags[] = {0x1, 0x800, 0x400, 0, 0x2000, 0x10, 0x8, 0x80, 0x100, 0x4000};
    constexpr uint32_t bare = 0x8;
    const uint32_t flags =
        m_player ? CpsGetSlotClassFlags(m_own.composite, slot) : ModelGetClassFlags(m_model);
    uint32_t materials = 0;
    for (uint32_t bit = 0; bit < std::size(classFlags); ++bit)
        if (flags & classFlags[bit]) materials |= 1u << bit;
    return materials ? materials : bare;
}

uint32_t CAvChar::PickStruckMaterial() const {
    constexpr EItemEquipSlot slots[] = {ITEM_EQUIP_CHEST, ITEM_EQUIP_CHEST, ITEM_EQUIP_CHEST,
                                        ITEM_EQUIP_LEGS,  ITEM_EQUIP_LEGS,  ITEM_EQUIP_HELM,
                                        ITEM_EQUIP_BOOTS, ITEM_EQUIP_GLOVES};
    return GetSlotMaterial(slots[RandomGetUnsigned() % std::size(slots)]);
}
