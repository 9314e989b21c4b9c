// A class that is put on top of a tab of CtlPage.h: a picture in place of the caption, and a tip for its
// meaning.
//
//     FrameAddClass(FrameGetChild(pages, CtlPageGetBtnCode(page)),
//                   GmCtlPictureTabProc({UiArtGetImages<PICTURE_KINDS>(), page, TITLES[page]}));
#pragma once

#include "Engine/Frame/Art/FrameImageList.h"
#include "Engine/Frame/FrameRecipe.h"
#include "Engine/Text/Text.h"

struct GmCtlPictureTab {
    HFrameImageList images;
    uint32_t image = 0;
    TextId tip = {};
};
extern const TFrameProc<GmCtlPictureTab> GmCtlPictureTabProc;
constexpr float GM_CTL_PICTURE_TAB_HEIGHT = 32;  // for CtlPageMetrics
