// The looks of a small control: which cell of a sheet shows it in which state.
//
//     constexpr GmPictureCells STEPS = {.sheet = PICTURE_STEPS, .hovered = 1, .pushed = 2, .disabled = 3};
//     GmPictureCellsDraw(m_frame, draw.rect, STEPS, GM_PICTURE_HOVERED, draw.layer);
#pragma once

#include "Engine/Frame/Draw/FrameContent.h"

// When several states apply, the first of them is shown.
enum EGmPictureState : uint8_t {
    GM_PICTURE_CHECKED_PUSHED,
    GM_PICTURE_CHECKED,
    GM_PICTURE_DISABLED,
    GM_PICTURE_PUSHED,
    GM_PICTURE_HOVERED,
    GM_PICTURE_AT_REST,
};

struct GmPictureCells {
    PictureAsset sheet = {};  // without a file nothing is drawn
    uint32_t atRest = 0;
    // States without a cell look as at rest.
    std::optional<uint32_t> hovered = {}, pushed = {}, checked = {}, disabled = {};
    std::optional<uint32_t> checkedPushed = checked;
    uint32_t first = 0;  // is added to each of the cells above
};

HGrModel GmPictureCellsDraw(FrameId frame, const RectF& rect, const GmPictureCells& cells,
                            EGmPictureState state, uint32_t layer);
// A glow round a control under the pointer that has no cell for that state.
HGrModel GmPictureGlowDraw(FrameId frame, const RectF& rect, uint32_t layer);
