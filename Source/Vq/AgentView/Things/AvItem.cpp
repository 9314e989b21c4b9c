#include "Vq/AgentView/Things/AvItem.h"

#include "Base/File/PendingFile.h"
#include "Engine/Agent/Agent.h"
#include "Engine/Text/Text.h"
#include "Vq/AgentView/Assets.h"
#include "Vq/AgentView/Av.h"
#include "Vq/AgentView/Core/AvScene.h"
#include "Vq/AgentView/Fx/AvSound.h"
#include "Vq/AgentView/Keys/AvFiles.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstItemColor.h"
#include "Vq/Item/Cli/ItemCli.h"

namespace {

constexpr uint32_t ITEM_TEXTURE = 1;
constexpr uint32_t COLOR_KEPT = 0xFF808080;
// Small and flat items would be hard to click.
constexpr float PICK_WIDENING = 1.5f, PICK_HEIGHT_MIN = 25;

AvItemSounds GetSounds(EItemType type) {
    switch (type) {
        case ITEM_TYPE_ANY_ARMOR:
        case ITEM_TYPE_LEGS: return AV_SOUNDS_ARMOR;
        case ITEM_TYPE_HAMMER:
        case ITEM_TYPE_GLAIVE:
        case ITEM_TYPE_HELM:
        case ITEM_TYPE_SHIELD: return AV_SOUNDS_HEAVY;
        case ITEM_TYPE_BOOTS:
        case ITEM_TYPE_GLOVES:
        case ITEM_TYPE_SWORD:
        case ITEM_TYPE_KNIVES: return AV_SOUNDS_METAL;
        case ITEM_TYPE_BOW:
        case ITEM_TYPE_STAFF: return AV_SOUNDS_WOOD;
        case ITEM_TYPE_CHEST: return AV_SOUNDS_CLOTH;
        case ITEM_TYPE_DYE: return AV_SOUNDS_VIAL;
        case ITEM_TYPE_GOLD: return AV_SOUNDS_COINS;
        default: return AV_SOUNDS_ITEM;
    }
}

HModel CreateModel(uint32_t item, const ItemData& data, const Coord3f& position) {
    if (data.flags & ITEM_FLAG_COMPOSITE) return CpsCreateItemModel(item, position);
    const HModel model = ModelCreate(data.fileId, position, MODEL_CREATE_NO_IMPOSTOR);
    if (ConstItemColorIsIdentity(data.dye, data.flags)) return model;
    if (const HGrTexture texture = ModelGetTexture(model, ITEM_TEXTURE).texture)
        GrTextureAdjust(texture, ConstItemColorGetAdjust(data.dye, data.flags, data.material));
    return model;
}

}  // namespace

CAvItem::CAvItem(AvScene& scene, AgentId agent, uint32_t item)
    : CAvAgent(scene, agent, AV_TYPE_ITEM), m_item(item) {
    Rebuild();
    if (scene.drops.IsAnnounced(agent)) return;
    m_state = STATE_LYING;
    Land();
}

void CAvItem::Rebuild() {
    if (!ItemCliValidate(m_item)) return;
    m_data = ItemCliGetData(m_item);
    if (m_carrier) ModelUnlink(m_carrier, AV_POINT_ORIGIN, m_model);
    m_isAwaited = !(m_data.flags & ITEM_FLAG_COMPOSITE) && FileIsOnItsWay(m_data.fileId);
    SetModel(m_isAwaited ? ModelCreateAt({}, m_position) : CreateModel(m_item, m_data, m_position));
    ModelPlaySequence(m_model, AV_SEQUENCE_ITEM_DROPPED, MODEL_PLAY_FROM_END | MODEL_PLAY_CUT);
    if (m_carrier) ModelLink(m_carrier, AV_POINT_ORIGIN, m_model);
    RefreshNameTag();
}

void CAvItem::ShowDrop() {
    if (m_state != STATE_HIDDEN) return;
    m_state = STATE_LYING;
    ApplyOwnerState();
    m_scene.manager.ApplyNameTagFilters(*this);
    m_carrier = AvUtilCreateModel(AV_FILE_ITEM_CARRIER, m_position);
    if (!m_carrier) return Land();
    ModelPlaySequenceIndex(m_carrier, 0, MODEL_PLAY_CUT | MODEL_PLAY_ONCE);
    ModelLink(m_carrier, AV_POINT_ORIGIN, m_model);
    m_triggers.Add(TRIGGER_TYPE_DROP_END, ModelQuerySequence(m_carrier, 0).seconds);
}

void CAvItem::Land() {
    if (m_carrier) ModelUnlink(std::exchange(m_carrier, {}), AV_POINT_ORIGIN, m_model);
    if (!(m_data.flags & ITEM_FLAG_NO_GROUND_MARKER))
        m_groundMarker = AvUtilCreateModel(AV_FILE_ITEM_MARKER, m_position);
    AvSoundPlayNamed(GetSounds(m_data.type).landing, m_position, false);
    ApplyOwnerState();
}

void CAvItem::StartPickUp(AgentId picker) {
    if (std::exchange(m_state, STATE_PICKED_UP) == STATE_PICKED_UP) return;
    m_scene.drops.StartPickUp(m_agent, picker);
    m_scene.manager.ApplyNameTagFilters(*this);
}

void CAvItem::AnnouncePickUp() const {
    AvSoundPlayNamed(GetSounds(m_data.type).pickUp, m_position, true);
    FrameBroadcastMsg(UI_MSG_ITEM_PICKED_UP, m_item);
}

void CAvItem::SetOwner(AgentId owner) {
    if (std::exchange(m_owner, owner) == owner) return;
    m_scene.selection.Refresh(m_agent);
    ApplyOwnerState();
}

bool CAvItem::IsKeptForAnother() const {
    return AgentValidate(m_owner) && !m_scene.manager.IsControlled(m_owner);
}

void CAvItem::ApplyOwnerState() {
    SetFlag(AV_VIEW_VETOED,
            m_data.flags & ITEM_FLAG_QUIET || (m_owner && !m_scene.manager.IsControlled(m_owner)));
    RefreshNameTag();
}

void CAvItem::Update(float seconds) {
    if (IsBeingPickedUp()) return;
    if (m_isAwaited && FileExists(m_data.fileId)) Rebuild();
    const Coord3f before = m_position;
    CAvAgent::Update(seconds);
    if (m_groundMarker && m_position != before) ModelMoveTo(m_groundMarker, m_position);
}

void CAvItem::CollectModels(bool isVisible, float seconds, TArray<HGrModel>& models) {
    const bool isInStory = m_data.type == ITEM_TYPE_BUNDLE || m_data.type == ITEM_TYPE_QUEST;
    if (!isVisible || m_state == STATE_HIDDEN || (m_scene.manager.IsCinematic() && !isInStory)) return;
    UpdateFade();
    if (!IsShown() || m_isAwaited) return;
    ModelAnimate(m_carrier ? m_carrier : m_model, seconds, &models);
    if (m_groundMarker) ModelAnimate(m_groundMarker, seconds, &models);
    m_isAnimated = true;
}

std::optional<float> CAvItem::FilterTest(uint32_t filter) const {
    if (!(filter & AV_FILTER_ITEM) || m_state != STATE_LYING) return {};
    if (filter & AV_FILTER_NO_RESERVED_ITEM && IsKeptForAnother()) return {};
    return 0.0f;
}

AvCylinder CAvItem::GetPickCylinder() const {
    return {AvFlat(m_position), PICK_WIDENING * GetRadius(),
            m_position.z - std::max(GetHeight(), PICK_HEIGHT_MIN), m_position.z};
}

AvNameTag CAvItem::GetNameTag(bool withDetail) {
    if (!ItemCliValidate(m_item)) return {};
    const bool isKept = IsKeptForAnother();
    const uint32_t color = isKept ? COLOR_KEPT : 0;
    AvNameTag tag = {ItemCliGetName(m_item, isKept ? ITEM_NAME_FULL & ~ITEM_NAME_COLORED : ITEM_NAME_FULL),
                     true, color, color};
    if (!withDetail) return tag;
    tag.detail = ItemCliGetTooltip(m_item, ITEM_NAME_FULL);
    if (!AgentValidate(m_owner)) m_owner = 0;  // otherwise a new agent with the same id would own the item
    if (m_scene.manager.FindChar(m_owner)) {
        if (!tag.detail.IsEmpty()) tag.detail = TextConcatId(tag.detail, TEXT_ID_LINE_BREAK);
        tag.detail = TextConcatId(tag.detail, TEXT_AV_RESERVED, CharCliAgentGetName(m_owner));
    }
    return tag;
}
