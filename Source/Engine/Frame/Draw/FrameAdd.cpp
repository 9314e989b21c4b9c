// The shapes that frames add to their layers, and the class that draws elements with the plainest.
#include "Engine/Frame/Draw/IFrameModel.h"
#include "Engine/Frame/FrameClass.h"
#include "Engine/Frame/Layout/FrameScreen.h"

namespace {

HGrModel Add(FrameId frame, HGrModel model, uint32_t layer) {
    FrameAddModels(frame, {&model, 1}, layer);
    return model;
}

class CFrameElement final : public CFrameClass {
public:
    void OnFrameDrawElement(const FrameMsgDrawElement& draw, HGrModel& model) override {
        constexpr uint32_t colors[FRAME_CONTENT_LAYERS] = {0xFF000000, 0xFF202020, 0xFF808080, 0xFFFFFFFF,
                                                           0xFF808080, 0xFF808080, 0xFFFFFFFF, 0xFFFFFFFF,
                                                           0x20000000, 0x20000000};
        model = FrameAddColor(m_frame, draw.rect, colors[draw.layer], draw.layer);
        Stop();
    }
};

}  // namespace

constinit const TFrameProc<> FrameElementProc = FrameProcOf<CFrameElement>("FrameElement");

HGrModel FrameAddArt(FrameId frame, const RectF& rect, const FrameArt& art, uint32_t layer) {
    return FrameAddArt(frame, rect, art, {0, 0}, art.size, layer);
}

HGrModel FrameAddArt(FrameId frame, const RectF& rect, const FrameArt& art, Coord2u sourcePosition,
                     Coord2u sourceSize, uint32_t layer) {
    if (MathRectIsEmpty(rect)) return nullptr;
    return Add(frame, IFrameModelBuildArtQuad(FrameSnapRectToPixels(rect), art, sourcePosition, sourceSize),
               layer);
}

HGrModel FrameAddArtFrame(FrameId frame, const RectF& rect, const FrameInsets& border, const FrameArt& art,
                          uint32_t layer) {
    return Add(frame, IFrameModelBuildArtFrame(FrameSnapRectToPixels(rect), border, art), layer);
}

HGrModel FrameAddArtFrame(FrameId frame, const RectF& rect, const PictureAsset& picture, uint32_t layer) {
    const auto [left, top, right, bottom] = picture.border;
    const FrameInsets border = {static_cast<float>(left), static_cast<float>(bottom),
                                static_cast<float>(right), static_cast<float>(top)};
    return FrameAddArtFrame(frame, rect, border, picture, layer);
}

HGrModel FrameAddArtFrameThirds(FrameId frame, const RectF& rect, const FrameArt& art, uint32_t layer) {
    const float x = static_cast<float>(art.size.x) / 3, y = static_cast<float>(art.size.y) / 3;
    return FrameAddArtFrame(frame, rect, {x, y, x, y}, art, layer);
}

HGrModel FrameAddImage(FrameId frame, const RectF& rect, const HFrameImageList& list, uint32_t index,
                       uint32_t layer) {
    const auto [material, position, size] = FrameImageListGetImage(list, index);
    return Add(frame, IFrameModelBuildImage(FrameSnapRectToPixels(rect), position, position + size, material),
               layer);
}

HGrModel FrameAddMaterial(FrameId frame, const RectF& rect, const HGrMaterial& material, Coord2f texSize,
                          Coord2f texPosition, uint32_t layer) {
    return Add(
        frame,
        IFrameModelBuildQuad(FrameSnapRectToPixels(rect), texPosition, texPosition + texSize, material),
        layer);
}

HGrModel FrameAddColor(FrameId frame, const RectF& rect, uint32_t color, uint32_t layer) {
    return Add(frame, IFrameModelBuildColor(FrameSnapRectToPixels(rect), color), layer);
}

HGrModel FrameAddDashedRect(FrameId frame, const RectF& rect, uint32_t color, uint32_t pattern,
                            uint32_t layer) {
    return Add(frame, IFrameModelBuildDashedRect(FrameSnapRectToPixels(rect), color, pattern), layer);
}
