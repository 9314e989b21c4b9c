// The looks of a small control: which cell of a sheet shows it in which state.
//
//     constexpr GmPictureCells STEPS = {.sheet = PICTURE_STEPS, .hovered = 1, .pushed = 2, .disabled = 3};
//     GmPictureCellsDraw(m_frame, draw.rect, STEPS, GM_PICTURE_HOVERED, draw.layer);
#pragma once

#include "Engine/Frame/Draw/FrameContent.h"

// Of several, the earlier counts.
enum EGmPictureState : uint8_t {
    GM_PICTURE_CHECKED_PUSHED,
    GM_PICTURE_CHECKED,
    GM_PICTURE_DISABLED,
    GM_PICTURE_PUSHED,
    GM_PICTURE_HOVERED,
    GM_PICTURE_AT_REST,
};

struct GmPictureCells {
    PictureAsset sheet = {};  // may be none
    uint32_t atRest = 0;
    // Those that are left out look as at rest.
    std::optional<uint32_t> hovered = {}, pushed = {}, checked = {}, disabled = {};
    std::optional<uint32_t> checkedPushed = checked;
    uint32_t first = 0;  // is added to each
};

HGrModel GmPictureCellsDraw(FrameId frame, const RectF& rect, const GmPictureCells& cells,
                            EGmPictureState state, uint32_t layer);
// Round what lies under the pointer and has no cell for that.
HGrModel GmPictureGlowDraw(FrameId frame, const RectF& rect, uint32_t layer);
