#include "Vq/Ui/Game/Weapons/WeaponPicture.h"

#include "Engine/Frame/Draw/FrameContent.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Game/Weapons/Assets.h"
#include "Vq/Ui/Icons/UiIcon.h"

void WeaponPictureDraw(FrameId frame, const RectF& rect, const ItemWeaponSet& set, float active,
                       uint32_t layer) {
    enum { AT_REST, IN_USE };
    const HFrameImageList& grounds = UiArtGetImages<PICTURE_WEAPON_SLOT>();
    FrameAddImage(frame, rect, grounds, AT_REST, layer);
    if (const HGrModel glow = active > 0 ? FrameAddImage(frame, rect, grounds, IN_USE, layer) : HGrModel())
        GrModelSetColor(glow, static_cast<uint32_t>(active * 255) << 24 | 0xFFFFFF);
    const RectF inside = UiRectGrow(rect, -0.1f * rect.Width());
    for (const ItemId item : {set.offHand, set.mainHand})
        if (item && ItemCliValidate(item))
            FrameAddMaterial(frame, inside, UiArtCreateMaterial(UiIconGetItemImage(item)), {1, 1}, {}, layer);
}
