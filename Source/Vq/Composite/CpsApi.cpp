#include "Vq/Composite/CpsApi.h"

#include "Base/Rtl/Log.h"
#include "Vq/Composite/CpsCache.h"
#include "Vq/Composite/CpsPlayer.h"
#include "Vq/Item/Cli/ItemCli.h"

namespace {

HComposite s_controlledPlayer;

CIComposite& Get(const HComposite& composite) {
    ASSERT(composite);
    return *HandleGetObject(composite);
}

// Null for a monster.
CICompositePlayer* FindPlayer(const HComposite& composite) {
    return dynamic_cast<CICompositePlayer*>(&Get(composite));
}

CICompositePlayer* FindPlayerOrControlled(const HComposite& composite) {
    return dynamic_cast<CICompositePlayer*>(HandleGetObject(composite ? composite : s_controlledPlayer));
}

ECharSex GetControlledSex() {
    const CICompositePlayer* player = FindPlayerOrControlled({});
    return player ? player->GetSex() : CHAR_SEX_MALE;
}

EItemEquipSlot ToSlot(uint32_t equipSlot) {
    ASSERT(equipSlot < ITEM_EQUIP_SLOTS);
    return static_cast<EItemEquipSlot>(equipSlot);
}

}  // namespace

void CpsUpdatePending() { CIComposite::UpdatePending(); }

void CpsShutdown() {
    s_controlledPlayer.Close();
    CpsCacheClear();
}

void CpsSetControlledPlayer(const HComposite& composite) { s_controlledPlayer = composite; }

HCompositePlayer CpsCreatePlayer(uint32_t flags, ECpsResolution resolution, uint32_t appearance,
                                 const Coord3f& position) {
    const CpsBody body = CpsBody::Find(appearance, CpsGetSkeletonType(flags));
    return HComposite(new CICompositePlayer(body, flags, resolution, appearance, position));
}

bool CpsPreloadSkeletons(uint32_t flags) {
    bool areThere = true;
    for (uint32_t race = 0; race < CHAR_APPEARANCE_CHAPTERS; ++race)
        for (const ECharSex sex : {CHAR_SEX_MALE, CHAR_SEX_FEMALE})
            for (uint32_t profession = 1; profession < CHAR_PROFESSIONS; ++profession)
                areThere &=
                    ModelPreload(CpsBody{race, sex, profession}.GetGeometry(CpsGetSkeletonType(flags)));
    return areThere;
}

HModel CpsCreateItemModel(uint32_t itemId, const Coord3f& position) {
    const ItemData& item = ItemCliGetData(itemId);
    ASSERT(item.flags & ITEM_FLAG_COMPOSITE);
    return CICompositePlayer::CreateItemModel(item, GetControlledSex(), position);
}

void CpsSetSlotItem(const HComposite& composite, uint32_t equipSlot, uint32_t itemId, uint16_t dye) {
    if (itemId && !ItemCliValidate(itemId)) {
        LogPrintfThrottled(LOG_ERROR, "Composite: no item %u", itemId);
        itemId = 0;
    }
    Get(composite).SetSlotItem(ToSlot(equipSlot), itemId, itemId ? ItemCliGetData(itemId) : ItemData(), dye);
}

void CpsRefreshItem(uint32_t itemId) {
    ASSERT(itemId);
    if (!ItemCliValidate(itemId)) return;
    for (CIComposite* composite : CIComposite::GetAll())
        composite->SetItemData(itemId, ItemCliGetData(itemId));
}

void CpsSetItem(const HCompositePlayer& composite, uint32_t compositeId, uint16_t dye, uint32_t material) {
    if (CICompositePlayer* player = FindPlayerOrControlled(composite))
        player->SetItem({.fileId = compositeId,
                         .material = static_cast<uint8_t>(std::min(material, ITEM_MATERIALS)),
                         .dye = dye,
                         .flags = material ? ITEM_FLAG_DYED : 0});
}

void CpsClearItems(const HCompositePlayer& composite) {
    if (CICompositePlayer* player = FindPlayerOrControlled(composite)) player->ClearItems();
}

bool CpsSetAppearance(const HCompositePlayer& composite, uint32_t appearance) {
    ASSERT(composite || s_controlledPlayer);
    CICompositePlayer* player = FindPlayerOrControlled(composite);
    return player && player->SetAppearance(appearance);
}

void CpsSetVisibility(const HCompositePlayer& composite, uint32_t showBase, uint32_t hideBase,
                      uint32_t showItem, uint32_t hideItem) {
    if (CICompositePlayer* player = FindPlayer(composite))
        player->SetVisibility(showBase, hideBase, showItem, hideItem);
}

void CpsSetTeamColor(const HCompositePlayer& composite, uint32_t teamColorId) {
    ASSERT(teamColorId);
    if (CICompositePlayer* player = FindPlayer(composite)) player->SetEmblem(teamColorId, nullptr);
}

void CpsSetTabard(const HCompositePlayer& composite, const GuildTabard& tabard, uint32_t teamColorId) {
    if (CICompositePlayer* player = FindPlayer(composite)) player->SetEmblem(teamColorId, &tabard);
}

void CpsClearEmblem(const HCompositePlayer& composite) {
    if (CICompositePlayer* player = FindPlayer(composite)) player->ClearEmblem();
}

HModel CpsGetModel(const HComposite& composite) { return Get(composite).GetModel(); }
bool CpsIsDressed(const HComposite& composite) { return Get(composite).IsDressed(); }
bool CpsIsComplete(const HComposite& composite) { return Get(composite).IsComplete(); }

HModel CpsGetSlotModel(const HComposite& composite, uint32_t equipSlot, bool second) {
    return Get(composite).GetSlotModel(ToSlot(equipSlot), second);
}

uint32_t CpsGetSlotItem(const HComposite& composite, uint32_t equipSlot) {
    return Get(composite).GetSlotItem(ToSlot(equipSlot));
}

uint32_t CpsGetSlotClassFlags(const HComposite& composite, uint32_t equipSlot) {
    return Get(composite).GetItemClassFlags(ToSlot(equipSlot));
}

std::optional<CpsSummary> CpsGetSummary(const HCompositePlayer& composite) {
    const CICompositePlayer* player = FindPlayerOrControlled(composite);
    return player ? std::optional(player->GetSummary()) : std::nullopt;
}

FileId CpsGetItemGeometry(uint32_t compositeId) {
    return CICompositePlayer::GetCompositeGeometry(compositeId, GetControlledSex());
}
