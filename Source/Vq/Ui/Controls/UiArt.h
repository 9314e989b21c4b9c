// Colours and decorations that the game's windows share. The drawing functions add to a layer that is being
// built. On the interactive thread.
//
//     UiArtDrawHighlight(m_frame, update.frameRect, FRAME_CONTENT_BACKGROUND, m_isSelected, isHovered);
#pragma once

#include "Engine/Controls/Ctl.h"

// Text colours, as ARGB.
constexpr uint32_t UI_COLOR_TEXT = 0xFFF0F0F0, UI_COLOR_DISABLED = 0xFFA0A0A0, UI_COLOR_WHITE = 0xFFFFFFFF;
constexpr uint32_t UI_COLOR_GOLD = 0xFFFFEAB8;  // labels, and what is selected or under the pointer
constexpr uint32_t UI_COLOR_TITLE = 0xFFDCDCDC, UI_COLOR_TITLE_DISABLED = 0xFFB4B4B4;
constexpr uint32_t UI_COLOR_ERROR = 0xFFFC423B;
constexpr uint32_t UI_COLOR_HOVERED = 0xFFFFF5DF;  // golden words, such as links, under the pointer

inline RectF UiRectGrow(const RectF& rect, const FrameInsets& by) {
    return {rect.x0 - by.left, rect.y0 - by.bottom, rect.x1 + by.right, rect.y1 + by.top};
}
inline RectF UiRectGrow(const RectF& rect, float by) { return UiRectGrow(rect, {by, by, by, by}); }

// All cells of a picture as an image list: a new one, or the one that all callers share until the frame
// engine stops.
HFrameImageList UiArtCreateImageList(const PictureAsset& picture);
template <const PictureAsset& PICTURE>
const HFrameImageList& UiArtGetImages() {
    struct Images {
        HFrameImageList list = UiArtCreateImageList(PICTURE);
    };
    return FrameGetShared<Images>().list;
}

// The ground of a title: 64 units high, from the frame's origin.
HGrModel UiArtDrawBanner(FrameId frame, float width, uint32_t layer);
// A border around the rectangle; null when it is neither selected nor highlighted.
HGrModel UiArtDrawHighlight(FrameId frame, const RectF& rect, uint32_t layer, bool isSelected,
                            bool isHighlighted);
// The loading screen's ornament. It takes the top 128 units of `size`.
HGrModel UiArtDrawStrip(FrameId frame, Coord2f size, uint32_t layer);
// A quad from the origin, with one set of texture coordinates for each of `texRects`, whose y0 is the top.
HGrGeoset UiArtBuildQuadGeoset(Coord2f size, std::span<const RectF> texRects);

// For models that the frame engine's functions can't make, and for CtlImage.h. The texture doesn't repeat.
// The material takes the model's colour, or with GR_TEXFLAG_FADED only its alpha.
HGrTexture UiArtLoadTexture(const FilePath& file, uint32_t textureFlags = 0);
HGrMaterial UiArtCreateMaterial(const HGrTexture& texture, uint32_t tintFlag = GR_TEXFLAG_TINTED);
HGrModel UiArtBuildModel(const HGrGeoset& geoset, const HGrMaterial& material);

// Classes to put on top of a frame: an ornate panel, a bullet before a text, a small button with an arrow.
extern const TFrameProc<> UiArtPanelProc, UiArtBulletProc, UiArtImageBtnProc;
