// Floating boxes, panels' grounds, and the game's tips. Use a box or ground as a frame's base class, or put
// it on top of the frame. On the interactive thread.
//
//     FrameSetTip(m_frame, 0, UiTipTextProc(TextEncodeId(TEXT_SELL_HINT)));
//     FrameAddClass(Child(SUMMARY), UiCtlPanelProc().WithFlags(UI_CTL_PANEL_DARK));
#pragma once

#include "Engine/Controls/Ctl.h"

// The box of a tip, or of anything else that floats

extern const TFrameProc<> UiCtlTipProc;
constexpr uint32_t UI_CTL_TIP_CLOSE = 0x1;  // class flag: a close button

// ARGB colour that fills the box instead of its texture, unless the colour is transparent.
inline constexpr TFrameMsg<uint32_t> UI_CTL_TIP_MSG_SET_FILL;
inline void UiCtlTipSetFill(FrameId box, uint32_t color) {
    FrameSendMsg(box, UI_CTL_TIP_MSG_SET_FILL, color);
}

// The box of a hint, with its class flags

extern const TFrameProc<> UiCtlHintProc;
constexpr uint32_t UI_CTL_HINT_CLOSE = 0x1;
constexpr uint32_t UI_CTL_HINT_WARNING = 0x2;  // has priority over UI_CTL_HINT_NOTICE
constexpr uint32_t UI_CTL_HINT_NOTICE = 0x4;

// A panel's ground: a sunken field, unless a class flag names another. The first flag in this list has
// priority.

extern const TFrameProc<> UiCtlPanelProc;
constexpr uint32_t UI_CTL_PANEL_OUTLINE = 0x1;  // over the content, and without insets
constexpr uint32_t UI_CTL_PANEL_GLOW = 0x8;
constexpr uint32_t UI_CTL_PANEL_RAISED = 0x2;
constexpr uint32_t UI_CTL_PANEL_DARK = 0x4;  // opaque
constexpr uint32_t UI_CTL_PANEL_FRAMED = 0x10;
constexpr uint32_t UI_CTL_PANEL_HALF_OPACITY = 0x20;  // can be added to any ground

// Tips, for FrameSetTip. Their texts may have markup.

// Maximum widths of 200 and 600 units instead of 400.
constexpr uint32_t UI_TIP_STYLE_NARROW = 0x1000, UI_TIP_STYLE_WIDE = 0x2000;

extern const TFrameProc<CodedString> UiTipTextProc;

// The content of a tip that changes while it is open.
class UiTip {
public:
    virtual ~UiTip() = default;
    virtual CodedString GetText() = 0;
    // Returns whether the text has changed.
    virtual bool OnMessage(FrameMsg& msg) = 0;
    // The ids of the broadcasts that OnMessage needs.
    virtual TArray<FrameMsgId> GetMessages() = 0;
};
using UiTipFactory = std::function<std::unique_ptr<UiTip>()>;
extern const TFrameProc<UiTipFactory> UiTipFactoryProc;
