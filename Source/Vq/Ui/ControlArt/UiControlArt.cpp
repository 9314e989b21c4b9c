#include "Vq/Ui/ControlArt/UiControlArt.h"

#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Dialog/DlgMsg.h"
#include "Vq/Ui/ControlArt/Assets.h"

void UiControlArtDefine() {
    constexpr uint32_t iconCount = 3;
    constexpr PictureAsset icons = PICTURE_MESSAGE_ICONS;
    DlgMsgInit(FrameImageListCreateFromArt({}, icons.cellDims, icons.dims, icons, iconCount));

    constexpr Coord2f bulletSize = {PICTURE_BULLET.dims.x, PICTURE_BULLET.dims.y}, bulletOffset = {0, 3};
    CtlTextMlSetBulletArt(PICTURE_BULLET, bulletSize, {0, 0}, bulletSize, bulletOffset);
}
