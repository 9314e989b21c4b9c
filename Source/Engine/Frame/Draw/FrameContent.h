// What frames show. A frame never draws at once: it keeps models in ten layers, and fills those that were
// cleared when it is asked to.
//
//     void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
//         if (update.HasLayer(FRAME_CONTENT_CLIENT))
//             FrameAddArtFrame(m_frame, update.clientRect, PICTURE_WELL, FRAME_CONTENT_CLIENT);
//     }
//     FrameClearContentLayers(m_frame, FrameContentMask(FRAME_CONTENT_CLIENT));      for a new look
//
// Layers are drawn in their order. Within one, the graphics core sorts by sort group and material and NOT by
// the order of adding: what must cover something goes into a higher layer. Rectangles are in the frame's
// coordinates, and are snapped to pixels. Each function returns its model, for callers that change it later.
#pragma once

#include "Base/File/Asset.h"
#include "Engine/Frame/Art/FrameImageList.h"
#include "Engine/Frame/FrameEngineMsg.h"

// Layers from FRAME_CONTENT_CLIENT to before FRAME_CONTENT_TOP are clipped like the frame's children, the
// others like the frame itself.
constexpr uint32_t FRAME_CONTENT_BACKGROUND = 0;  // asked for as FRAME_ELEMENT_BACKGROUND too
constexpr uint32_t FRAME_CONTENT_DECORATION = 1;  // and the next two
constexpr uint32_t FRAME_CONTENT_CLIENT = 4;
constexpr uint32_t FRAME_CONTENT_IMAGE = 5;
constexpr uint32_t FRAME_CONTENT_TEXT = 6;
constexpr uint32_t FRAME_CONTENT_CARET = 7;  // blinks while the frame has the focus, and is hidden otherwise
constexpr uint32_t FRAME_CONTENT_SELECTION = 8;
constexpr uint32_t FRAME_CONTENT_TOP = 9;
constexpr uint32_t FRAME_CONTENT_LAYERS = 10;

template <class... Layers>
constexpr uint32_t FrameContentMask(Layers... layers) {
    return ((1u << layers) | ...);
}
constexpr uint32_t FRAME_CONTENT_ALL = (1u << FRAME_CONTENT_LAYERS) - 1;

// The layers are emptied and asked for again before the frame is next drawn.
void FrameClearContent(FrameId frame);
void FrameClearContentLayers(FrameId frame, uint32_t layerMask);

// A picture file, and how it meets what is behind it. All that are equal share one material.
struct FrameArt {
    FrameArt(FilePath path, Coord2u dims, EGrTexOp texOp = GR_TEXOP_BLEND, uint32_t flags = 0)
        : file(std::move(path)), size(dims), op(texOp), texFlags(flags) {}
    FrameArt(const PictureAsset& picture, EGrTexOp texOp = GR_TEXOP_BLEND, uint32_t flags = 0)
        : FrameArt(picture, picture.dims, texOp, flags) {}

    FilePath file;
    Coord2u size;  // powers of two, and no higher than wide
    EGrTexOp op;
    uint32_t texFlags;  // EGrTexFlags; fading with the frame comes by itself
};
// Forgets the art that was loaded; models keep what they use.
void FrameFreeModelCache();

// Only into a layer that is being asked for.

HGrModel FrameAddArt(FrameId frame, const RectF& rect, const FrameArt& art, uint32_t layer);
// A part of it, in texels from its upper left corner. An empty rectangle adds nothing.
HGrModel FrameAddArt(FrameId frame, const RectF& rect, const FrameArt& art, Coord2u sourcePosition,
                     Coord2u sourceSize, uint32_t layer);
// A nine-slice: the borders keep their width, a unit for each texel, and the middle stretches. A rectangle
// whose edges are exchanged mirrors it.
HGrModel FrameAddArtFrame(FrameId frame, const RectF& rect, const FrameInsets& border, const FrameArt& art,
                          uint32_t layer);
// With the border that the picture's table gives.
HGrModel FrameAddArtFrame(FrameId frame, const RectF& rect, const PictureAsset& picture, uint32_t layer);
HGrModel FrameAddArtFrameThirds(FrameId frame, const RectF& rect, const FrameArt& art, uint32_t layer);
HGrModel FrameAddImage(FrameId frame, const RectF& rect, const HFrameImageList& list, uint32_t index,
                       uint32_t layer);
// The texture position is that of the upper left corner.
HGrModel FrameAddMaterial(FrameId frame, const RectF& rect, const HGrMaterial& material, Coord2f texSize,
                          Coord2f texPosition, uint32_t layer);
// Colours are ARGB 8888.
HGrModel FrameAddColor(FrameId frame, const RectF& rect, uint32_t color, uint32_t layer);
// An outline. Each bit of the pattern, from the lowest, is a unit that is drawn or left out.
HGrModel FrameAddDashedRect(FrameId frame, const RectF& rect, uint32_t color, uint32_t pattern,
                            uint32_t layer);
// The models get the frame's camera and opacity.
void FrameAddModels(FrameId frame, std::span<const HGrModel> models, uint32_t layer);
// Asks the frame's own classes, from the top, to draw a part of it. That is how skins change a control's
// look.
HGrModel FrameDrawElement(FrameId frame, uint32_t element, uint32_t state, const RectF& rect, uint32_t layer);

// Opacity, from 0 to 1. It holds for the descendants too, except for popups and overlays. A frame that is
// wholly transparent counts as invisible.

void FrameSetOpacity(FrameId frame, float opacity);
float FrameGetOpacity(FrameId frame);

// At the fade's end the frame
constexpr uint32_t FRAME_FADE_DESTROY = 0x1;  // is destroyed,
constexpr uint32_t FRAME_FADE_FOCUS = 0x2;    // or gets the focus.
// Without this a fade goes on from the present opacity, and takes only the time that is left from there.
constexpr uint32_t FRAME_FADE_FROM_SOURCE = 0x4;
void FrameFadeOpacity(FrameId frame, float source, float target, float seconds, uint32_t flags = 0);
// The frame gets FRAME_MSG_OPACITY, and its models are left alone.
void FrameSetManualOpacity(FrameId frame, bool isManual);

// Whether a frame with FRAME_STYLE_RENDER_3D gets FRAME_MSG_RENDER_3D, as it does at first.
void FrameEnableRender3d(FrameId frame, bool enable);
