// Tab pages: children of which one is shown, each with a tab in a strip along the top.
//
//     const FrameId pages = Create(PAGES, CtlPageProc());
//     CtlPageAddPage(pages, TextEncodeId(TEXT_SOUND), 0, PAGE_SOUND, SoundPageProc());
//     notify.On(PAGES, CTL_PAGE_NOTIFY_SHOWN, [&](uint32_t code) { RememberPage(code); });
#pragma once

#include "Engine/Controls/Ctl.h"

extern const TFrameProc<> CtlPageProc;

constexpr uint32_t CTL_PAGE_STYLE_HIDE_SINGLE_TAB = 0x2000;
// The control wants the size of the page that is shown, and not of the largest.
constexpr uint32_t CTL_PAGE_STYLE_HEIGHT_OF_PAGE = 0x8000;
constexpr uint32_t CTL_PAGE_STYLE_WIDTH_OF_PAGE = 0x1'0000;
constexpr uint32_t CTL_PAGE_STYLE_MULTI_ROW = 0x2'0000;  // otherwise the tabs get narrower

// A page's child code is below 2³¹, and its tab's is the complement.
constexpr uint32_t CtlPageGetBtnCode(uint32_t pageCode) { return ~pageCode; }
constexpr bool CtlPageIsBtnCode(uint32_t code) { return code >> 31; }

inline constexpr TFrameNotify<uint32_t> CTL_PAGE_NOTIFY_SHOWN;  // the code of a page that the player chose
inline constexpr TFrameNotify<FrameNotifyMsg> CTL_PAGE_NOTIFY_PAGE;  // whatever a page notifies

struct CtlPageNewPage {
    CodedView caption;
    uint32_t styles;
    uint32_t code;
    FrameRecipe recipe;
};
inline constexpr TFrameMsg<CtlPageNewPage, FrameId> CTL_PAGE_MSG_ADD_PAGE;
inline constexpr TFrameMsg<uint32_t> CTL_PAGE_MSG_DISABLE_TAB;
inline constexpr TFrameMsg<uint32_t> CTL_PAGE_MSG_ENABLE_TAB;
inline constexpr TFrameMsg<FrameNothing, std::optional<uint32_t>> CTL_PAGE_MSG_GET_CURRENT;
inline constexpr TFrameMsg<uint32_t, FrameId> CTL_PAGE_MSG_GET_PAGE;
inline constexpr TFrameMsg<uint32_t, uint32_t> CTL_PAGE_MSG_GET_PAGE_CODE;
inline constexpr TFrameMsg<uint32_t, bool> CTL_PAGE_MSG_IS_TAB_ENABLED;
inline constexpr TFrameMsg<uint32_t> CTL_PAGE_MSG_SHOW_PAGE;

// The first one is shown.
inline FrameId CtlPageAddPage(FrameId pages, CodedView caption, uint32_t styles, uint32_t code,
                              const FrameRecipe& recipe) {
    return FrameSendMsg(pages, CTL_PAGE_MSG_ADD_PAGE, {caption, styles, code, recipe});
}
inline std::optional<uint32_t> CtlPageGetCurrent(FrameId pages) {
    return FrameSendMsg(pages, CTL_PAGE_MSG_GET_CURRENT);
}
inline uint32_t CtlPageGetPageCode(FrameId pages, uint32_t btnCode) {
    return FrameSendMsg(pages, CTL_PAGE_MSG_GET_PAGE_CODE, btnCode);
}

// For a code without a page these do nothing, or give zeros.

inline void CtlPageDisableTab(FrameId pages, uint32_t code) {
    FrameSendMsg(pages, CTL_PAGE_MSG_DISABLE_TAB, code);
}
inline void CtlPageEnableTab(FrameId pages, uint32_t code) {
    FrameSendMsg(pages, CTL_PAGE_MSG_ENABLE_TAB, code);
}
inline FrameId CtlPageGetPage(FrameId pages, uint32_t code) {
    return FrameSendMsg(pages, CTL_PAGE_MSG_GET_PAGE, code);
}
inline bool CtlPageIsTabEnabled(FrameId pages, uint32_t code) {
    return FrameSendMsg(pages, CTL_PAGE_MSG_IS_TAB_ENABLED, code);
}
// Nobody is told.
inline void CtlPageShowPage(FrameId pages, uint32_t code) {
    FrameSendMsg(pages, CTL_PAGE_MSG_SHOW_PAGE, code);
}

// For skins

struct CtlPageMetrics {
    FrameRecipe pageSkin, tabSkin;  // are put on top of each
    float leftMargin = 0;
    float tabGap = 1;
    float spaceBelowTabs = 0;
    float tabHeight = 20;
    float minTabWidth = 0;
};
inline constexpr TFrameMsg<bool, CtlPageMetrics> CTL_PAGE_MSG_GET_METRICS;
inline CtlPageMetrics CtlPageGetMetrics(FrameId pages, bool isStripHidden) {
    return FrameSendMsg(pages, CTL_PAGE_MSG_GET_METRICS, isStripHidden);
}
