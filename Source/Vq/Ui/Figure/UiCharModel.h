// Equipment and light for characters shown outside the world. On the interactive thread.
//
//     UiCharModelSetEquipSlot(composite, itemIds, {}, ITEM_EQUIP_HELM, UI_CHAR_MODEL_HIDE_HELM);
//
//     const CUiCharLights m_lights;
//     m_lights.Apply(drawList);
#pragma once

#include "Vq/Composite/CpsApi.h"
#include "Vq/Const/ConstItemDefs.h"

enum EUiCharModelFlags : uint32_t {
    UI_CHAR_MODEL_HIDE_HELM = 0x1,
    UI_CHAR_MODEL_CUT = 0x2,  // takes the weapon's stance without a cross-fade
    UI_CHAR_MODEL_HIDE_COSTUME = 0x4,
    UI_CHAR_MODEL_HIDE_COSTUME_HAT = 0x8,
};
// Shows the item of one slot. The two hand slots are updated together, and decide the stance. Ids of items
// that don't exist count as 0. `dyes` has one for each slot, or is empty.
void UiCharModelSetEquipSlot(const HComposite& composite, std::span<const uint32_t, ITEM_EQUIP_SLOTS> itemIds,
                             std::span<const uint16_t> dyes, uint32_t slot, uint32_t flags = 0);

// Two lights in a light zone of their own, shared by all objects of this class.
class CUiCharLights {
public:
    CUiCharLights();
    void Apply(std::span<const HGrModel> models) const;

private:
    struct Set;
    std::shared_ptr<const Set> m_set;
};
