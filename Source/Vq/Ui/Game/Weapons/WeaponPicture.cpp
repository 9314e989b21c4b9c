#include "Vq/Ui/Game/Weapons/WeaponPicture.h"

#include "Engine/Frame/Draw/FrameContent.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Game/Weapons/Assets.h"
#include "Vq/Ui/Icons/UiIcon.h"

void WeaponPictureDraw(FrameId frame, const FrameMsgUpdateContent& update, const RectF& rect,
                       const ItemWeaponSet& set, float active) {
    // From the bottom up.
    enum : uint32_t { LAYER_AT_REST, LAYER_IN_USE, LAYER_OFF_HAND, LAYER_MAIN_HAND };
    const auto addGround = [&](uint32_t layer) {
        return update.HasLayer(layer)
                   ? FrameAddImage(frame, rect, UiArtGetImages<PICTURE_WEAPON_SLOT>(), layer, layer)
                   : HGrModel();
    };
    addGround(LAYER_AT_REST);
    if (const HGrModel lit = active > 0 ? addGround(LAYER_IN_USE) : HGrModel())
        GrModelSetColor(lit, static_cast<uint32_t>(active * 255) << 24 | 0xFFFFFF);
    constexpr Coord2f TEXTURE_POSITION = {-0.09375f, 0};  // brings the item to the middle
    for (const auto& [item, layer] :
         {std::pair{set.offHand, LAYER_OFF_HAND}, {set.mainHand, LAYER_MAIN_HAND}})
        if (ItemCliValidate(item) && update.HasLayer(layer))
            FrameAddMaterial(frame, rect, UiArtCreateMaterial(UiIconGetItemImage(item)), {1, 1},
                             TEXTURE_POSITION, layer);
}
