#include "Vq/Item/ItemLook.h"

#include "Vq/Const/ConstCostume.h"

ItemLook ItemGetLook(const ItemsWorn& worn, uint32_t profession) {
    ItemLook look;
    const auto wear = [&look](EItemEquipSlot slot, uint32_t composite, const ItemData& dyedLike) {
        look.models[slot - ITEM_EQUIP_CHEST] = uint32_t{dyedLike.material} << 16 | composite;
        look.colors[slot - ITEM_EQUIP_CHEST] = dyedLike.dye;
    };
    for (const auto slot :
         {ITEM_EQUIP_CHEST, ITEM_EQUIP_LEGS, ITEM_EQUIP_HELM, ITEM_EQUIP_BOOTS, ITEM_EQUIP_GLOVES})
        if (const ItemData* item = worn[slot]) wear(slot, item->fileId, *item);
    if (!profession) return look;

    const ItemData* costume = worn[ITEM_EQUIP_COSTUME];
    if (const uint32_t set = costume ? ConstCostumeFindBodySet(costume->fileId, 0) : 0) {
        constexpr std::pair<EItemEquipSlot, EOutfitPiece> PIECES[] = {{ITEM_EQUIP_CHEST, OUTFIT_CHEST},
                                                                      {ITEM_EQUIP_LEGS, OUTFIT_LEGS},
                                                                      {ITEM_EQUIP_BOOTS, OUTFIT_FEET},
                                                                      {ITEM_EQUIP_GLOVES, OUTFIT_HANDS}};
        for (const auto& [slot, piece] : PIECES)
            wear(slot, ConstCostumeGetBodyModel(set, piece, profession - 1), *costume);
    }
    const ItemData* hat = worn[ITEM_EQUIP_COSTUME_HAT];
    if (const uint32_t set = hat ? ConstCostumeFindHatSet(hat->fileId, 0) : 0)
        wear(ITEM_EQUIP_HELM, ConstCostumeGetHatModel(set, profession - 1), *hat);
    return look;
}
