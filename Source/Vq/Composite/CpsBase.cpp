#include "Vq/Composite/CpsBase.h"

#include <algorithm>

#include "Base/File/PendingFile.h"
#include "Base/Rtl/Log.h"
#include "Vq/AgentView/Keys/AvModelKeys.h"
#include "Vq/Composite/CpsCache.h"
#include "Vq/Composite/CpsTex.h"
#include "Vq/Const/ConstCostume.h"

namespace {

// A crowd that arrives at once is dressed over several frames.
constexpr uint32_t HEAVY_UPDATES_IN_A_FRAME = 4;

enum ELink : uint32_t { LINK_LEFT_HAND, LINK_RIGHT_HAND, LINK_HEAD, LINK_SHIELD };
constexpr uint32_t s_actionPoint[] = {AV_POINT_LEFT_HAND, AV_POINT_RIGHT_HAND, AV_POINT_HEAD,
                                      AV_POINT_SHIELD};
constexpr uint32_t BOTH_HANDS = 1 << LINK_LEFT_HAND | 1 << LINK_RIGHT_HAND;

// Never destroyed, since handles in other static objects may be closed later.
TArray<CIComposite*>& s_all = *new TArray<CIComposite*>;
TArray<CIComposite*>& s_pending = *new TArray<CIComposite*>;

// A bit for each ELink.
uint32_t GetLinks(EItemType type) {
    switch (type) {
        case ITEM_TYPE_CLAWS:
        case ITEM_TYPE_HAMMER:
        case ITEM_TYPE_BUNDLE:
        case ITEM_TYPE_ROD:
        case ITEM_TYPE_STAFF:
        case ITEM_TYPE_SWORD:
        case ITEM_TYPE_THROWN:
        case ITEM_TYPE_JAVELIN:
        case ITEM_TYPE_SLING: return 1 << LINK_RIGHT_HAND;
        case ITEM_TYPE_BOW:
        case ITEM_TYPE_FOCUS:
        case ITEM_TYPE_GLAIVE:
        case ITEM_TYPE_FLAIL: return 1 << LINK_LEFT_HAND;
        case ITEM_TYPE_HELM: return 1 << LINK_HEAD;
        case ITEM_TYPE_SHIELD: return 1 << LINK_SHIELD;
        case ITEM_TYPE_KNIVES: return BOTH_HANDS;
        default: return 0;
    }
}

// Weapons are made for human size, and scale a little with their bearer.
float GetHeldScale(const HModel& holder) {
    constexpr float PERSON_HEIGHT = 72, SMALL = 48, LARGE = 96, LEAST = 0.8f, MOST = 1.2f;
    if (const float scale = ModelGetSkeletonScale(holder); scale != 1) return scale;
    const ModelBounds bounds = ModelGetBoundingCylinder(holder, 0);
    const float height = (bounds.upper - bounds.lower) * ModelGetScale(holder);
    return height < SMALL || height > LARGE ? std::clamp(height / PERSON_HEIGHT, LEAST, MOST) : 1;
}

void DyeModel(const HModel& model, const ItemData& item) {
    const std::optional<GrColorAdjust> dye = CpsGetDye(item);
    if (!dye) return;
    if (const auto [texture, mask] = ModelGetTexture(model, COMPOSITE_BLIT_DRESS); texture)
        CpsTexDye(texture, mask, *dye);
    else
        LogPrintf(LOG_ERROR,
                  "Linked item specifies a custom color but uses a model file %x that does not define an "
                  "armor texture.",
                  item.fileId);
}

EOutfitPiece GetPiece(EItemEquipSlot slot) {
    switch (slot) {
        case ITEM_EQUIP_BOOTS: return OUTFIT_FEET;
        case ITEM_EQUIP_LEGS: return OUTFIT_LEGS;
        case ITEM_EQUIP_GLOVES: return OUTFIT_HANDS;
        case ITEM_EQUIP_CHEST: return OUTFIT_CHEST;
        case ITEM_EQUIP_HELM: return OUTFIT_HEAD;
        default: return OUTFIT_PIECES;
    }
}

}  // namespace

std::optional<GrColorAdjust> CpsGetDye(const ItemData& item) {
    if (ConstItemColorIsIdentity(item.dye, item.flags)) return {};
    return ConstItemColorGetAdjust(item.dye, item.flags, item.material);
}

CIComposite::CIComposite(HModel model) : m_model(std::move(model)) { s_all.Add(this); }

CIComposite::~CIComposite() {
    const auto isThis = [this](const CIComposite* composite) { return composite == this; };
    s_all.RemoveIf(isThis);
    if (m_isQueued) s_pending.RemoveIf(isThis);
    if (s_all.IsEmpty()) CpsCacheClear();
}

std::span<CIComposite* const> CIComposite::GetAll() { return s_all; }

void CIComposite::Queue() {
    if (!std::exchange(m_isQueued, true)) s_pending.Add(this);
}

void CIComposite::UpdatePending() {
    uint32_t heavyUpdates = 0;
    for (CIComposite* composite : s_pending) {
        if (composite->HasHeavyWork() && heavyUpdates++ >= HEAVY_UPDATES_IN_A_FRAME) continue;
        composite->m_isQueued = composite->Update() == WAITING;
    }
    s_pending.RemoveIf([](const CIComposite* composite) { return !composite->m_isQueued; });
}

// Slots

ItemData CIComposite::Slot::GetDyed() const {
    ItemData dyed = data;
    if (item && dye) dyed.dye = dye, dyed.flags |= ITEM_FLAG_DYED;
    return dyed;
}

void CIComposite::SetSlotItem(EItemEquipSlot slot, ItemId item, const ItemData& data, uint16_t dye) {
    ASSERT(slot < ITEM_EQUIP_SLOTS);
    m_slots[slot] = {item, data, m_slots[slot].shown, dye};
    ShowSlots();
}

void CIComposite::SetItemData(ItemId item, const ItemData& data) {
    for (uint32_t i = 0; i < ITEM_EQUIP_SLOTS; ++i) {
        if (m_slots[i].item != item) continue;
        m_slots[i].data = data;
        ShowSlots();
        // The item's model file may have been downloaded since.
        if (m_slots[i].shown.fileId) ApplyItem(EItemEquipSlot(i));
    }
}

uint32_t CIComposite::FindCostumePiece(EItemEquipSlot slot) const {
    const EOutfitPiece piece = GetPiece(slot);
    if (!GetProfession() || piece == OUTFIT_PIECES) return 0;
    if (piece == OUTFIT_HEAD) {
        const uint32_t set = ConstCostumeFindHatSet(m_slots[ITEM_EQUIP_COSTUME_HAT].data.fileId, 0);
        return set ? ConstCostumeGetHatModel(set, GetProfession() - 1) : 0;
    }
    const uint32_t set = ConstCostumeFindBodySet(m_slots[ITEM_EQUIP_COSTUME].data.fileId, 0);
    return set ? ConstCostumeGetBodyModel(set, piece, GetProfession() - 1) : 0;
}

// A costume replaces only items in the slots that it covers.
ItemData CIComposite::Resolve(EItemEquipSlot slot) const {
    if (slot >= ITEM_EQUIP_COSTUME) return {};
    const uint32_t piece = FindCostumePiece(slot);
    if (!piece) return m_slots[slot].GetDyed();
    const ItemData costume =
        m_slots[slot == ITEM_EQUIP_HELM ? ITEM_EQUIP_COSTUME_HAT : ITEM_EQUIP_COSTUME].GetDyed();
    return {.fileId = piece,
            .material = costume.material,
            .dye = costume.dye,
            .flags = ITEM_FLAG_COMPOSITE | ITEM_FLAG_ARMOR | ITEM_FLAG_DYED};
}

void CIComposite::ShowSlots() {
    for (uint32_t i = 0; i < ITEM_EQUIP_SLOTS; ++i) {
        const EItemEquipSlot slot{uint8_t(i)};
        const ItemData next = Resolve(slot);
        ItemData& shown = m_slots[slot].shown;
        if (next == shown) continue;
        const bool isSameThing = next.fileId == shown.fileId && next.type == shown.type &&
                                 !((next.flags ^ shown.flags) & ITEM_FLAG_COMPOSITE);
        if (shown.fileId && !isSameThing) RemoveItem(slot);
        shown = next;
        if (shown.fileId) ApplyItem(slot);
    }
}

// Links

void CIComposite::ApplyItem(EItemEquipSlot slot) {
    const ItemData& item = GetShown(slot);
    // Armour has no model of its own; CICompositePlayer paints it.
    if (item.flags & ITEM_FLAG_COMPOSITE) return;
    for (uint32_t i = 0; i < LINKS; ++i) {
        if (!(GetLinks(item.type) >> i & 1)) continue;
        m_links[i].slot = slot;
        m_links[i].isDirty = true;
        Queue();
    }
}

void CIComposite::RemoveItem(EItemEquipSlot slot) {
    for (Link& link : m_links) {
        if (link.slot != slot) continue;
        link.slot = ITEM_EQUIP_NONE;
        link.isDirty = true;
        Queue();
    }
}

CIComposite::EProgress CIComposite::Update() {
    for (uint32_t i = 0; i < LINKS; ++i)
        if (std::exchange(m_links[i].isDirty, false)) Relink(i);
    return std::ranges::any_of(m_links, &Link::isDirty) ? WAITING : FINISHED;
}

void CIComposite::Relink(uint32_t index) {
    Link& link = m_links[index];
    if (link.model) ModelUnlink(m_model, s_actionPoint[index], std::exchange(link.model, nullptr));
    if (link.slot == ITEM_EQUIP_NONE) return;
    const ItemData& item = GetShown(link.slot);
    link.isDirty = FileIsOnItsWay(item.fileId);
    if (!FileExists(item.fileId)) return;

    const HModel model = ModelCreate(item.fileId, {0, 0, 0}, MODEL_CREATE_NO_IMPOSTOR);
    if (!AcceptLinkModel(model)) return;
    ModelSetScale(model, GetHeldScale(m_model));
    ModelLink(m_model, s_actionPoint[index], model);
    DyeModel(model, item);
    link.model = model;
}

HModel CIComposite::GetSlotModel(EItemEquipSlot slot, bool second) const {
    ASSERT(slot < ITEM_EQUIP_SLOTS);
    const uint32_t links = GetLinks(GetShown(slot).type);
    if (!links) return {};
    const Link& link =
        m_links[links == BOTH_HANDS && second ? uint32_t{LINK_RIGHT_HAND} : std::countr_zero(links)];
    return link.slot == slot ? link.model : nullptr;
}

uint32_t CIComposite::GetItemClassFlags(EItemEquipSlot slot) const {
    const HModel model = GetSlotModel(slot, false);
    return model && GetLinks(GetShown(slot).type) != BOTH_HANDS ? ModelGetClassFlags(model) : 0;
}
