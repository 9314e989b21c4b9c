#include "Vq/Ui/Game/Controls/GmPictureCells.h"

#include <map>

#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Game/Controls/Assets.h"

namespace {

const HFrameImageList& GetImages(const PictureAsset& sheet) {
    struct Lists {
        std::map<FileId, HFrameImageList> byFile;
    };
    HFrameImageList& list = FrameGetShared<Lists>().byFile[sheet.fileId];
    if (!list) list = UiArtCreateImageList(sheet);
    return list;
}

uint32_t GetCell(const GmPictureCells& cells, EGmPictureState state) {
    const std::optional<uint32_t> own[] = {cells.checkedPushed, cells.checked, cells.disabled,
                                           cells.pushed,        cells.hovered, {}};
    return cells.first + own[state].value_or(cells.atRest);
}

}  // namespace

HGrModel GmPictureCellsDraw(FrameId frame, const RectF& rect, const GmPictureCells& cells,
                            EGmPictureState state, uint32_t layer) {
    if (!cells.sheet.fileId) return nullptr;
    return FrameAddImage(frame, rect, GetImages(cells.sheet), GetCell(cells, state), layer);
}

// The halo takes a quarter of the picture, so the picture is larger than `rect`.
HGrModel GmPictureGlowDraw(FrameId frame, const RectF& rect, uint32_t layer) {
    const float x = rect.Width() / 6, y = rect.Height() / 6;
    return FrameAddArt(frame, UiRectGrow(rect, {x, y, x, y}), PICTURE_BUTTON_GLOW, layer);
}
