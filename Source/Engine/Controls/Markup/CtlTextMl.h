// Rich text: a coded text whose wording has tags (Markup.h) for colours, fonts, lists, images and links.
// Links and images are child frames, which are made anew whenever it is laid out.
//
//     Create(TERMS, CtlTextMlProc(TextEncodeId(TEXT_TERMS)));              "Read <a=1>the rules</a> first."
//     notify.On(TERMS, CTL_TEXTML_NOTIFY_LINK, [&](const CtlTextMlClick& click) { OpenPage(click.linkId); });
#pragma once

#include "Engine/Controls/Ctl.h"

extern const TFrameProc<CodedString> CtlTextMlProc;

constexpr uint32_t CTL_TEXTML_STYLE_SINGLE_LINE = 0x2000;  // lines aren't wrapped
constexpr uint32_t CTL_TEXTML_STYLE_HIDE_LINKS = 0x4000;   // the parent shows them its own way
constexpr uint32_t CTL_TEXTML_STYLE_LINK_ON_PRESS = 0x8000;

// Child codes; many children have each.
enum : uint32_t { CTL_TEXTML_IMAGE, CTL_TEXTML_LINK_IMAGE, CTL_TEXTML_LINK_TEXT };

struct CtlTextMlLink {
    uint32_t id;
    std::u16string text;
};
struct CtlTextMlClick {
    uint32_t linkId;
    bool isDoubleClick;
};
// After each decode, when links are hidden: one for each run of text in a link.
inline constexpr TFrameNotify<TArray<CtlTextMlLink>> CTL_TEXTML_NOTIFY_LINKS;
inline constexpr TFrameNotify<CtlTextMlClick> CTL_TEXTML_NOTIFY_LINK;
// The reply starts as the decoded text, and is shown as the parent leaves it.
inline constexpr TFrameNotify<FrameNothing, std::u16string> CTL_TEXTML_NOTIFY_FILTER;
inline constexpr TFrameNotify<bool> CTL_TEXTML_NOTIFY_DECODED;  // whether for a temporary language

struct CtlTextMlTextImages {
    CodedView text;
    std::span<const FilePath> imageFiles;
};
inline constexpr TFrameMsg<> CTL_TEXTML_MSG_REFILTER;
inline constexpr TFrameMsg<uint32_t, std::u16string> CTL_TEXTML_MSG_GET_LINK_TEXT;
inline constexpr TFrameMsg<uint32_t, std::u16string> CTL_TEXTML_MSG_GET_LINK_PARAM;
inline constexpr TFrameMsg<FrameNothing, std::u16string> CTL_TEXTML_MSG_GET_DECODED_TEXT;
inline constexpr TFrameMsg<FrameNothing, CodedString> CTL_TEXTML_MSG_GET_CODED_TEXT;
inline constexpr TFrameMsg<uint32_t> CTL_TEXTML_MSG_SET_LINK_COLOR;
inline constexpr TFrameMsg<uint32_t> CTL_TEXTML_MSG_SET_LINK_FONT_FLAGS;
inline constexpr TFrameMsg<uint32_t> CTL_TEXTML_MSG_SET_LINK_HOVER_COLOR;
inline constexpr TFrameMsg<uint32_t> CTL_TEXTML_MSG_SET_COLOR;
inline constexpr TFrameMsg<bool> CTL_TEXTML_MSG_SET_FILTER;
inline constexpr TFrameMsg<uint32_t> CTL_TEXTML_MSG_SET_FONT_FLAGS;
inline constexpr TFrameMsg<CodedView> CTL_TEXTML_MSG_SET_CODED_TEXT;
inline constexpr TFrameMsg<CtlTextMlTextImages> CTL_TEXTML_MSG_SET_CODED_TEXT_IMAGES;

// Whether it sends CTL_TEXTML_NOTIFY_FILTER; the second has it do so again.
inline void CtlTextMlSetFilter(FrameId text, bool filters) {
    FrameSendMsg(text, CTL_TEXTML_MSG_SET_FILTER, filters);
}
inline void CtlTextMlRefilter(FrameId text) { FrameSendMsg(text, CTL_TEXTML_MSG_REFILTER); }
inline std::u16string CtlTextMlGetLinkText(FrameId text, uint32_t linkId) {
    return FrameSendMsg(text, CTL_TEXTML_MSG_GET_LINK_TEXT, linkId);
}
// What its tag has behind "text=".
inline std::u16string CtlTextMlGetLinkParam(FrameId text, uint32_t linkId) {
    return FrameSendMsg(text, CTL_TEXTML_MSG_GET_LINK_PARAM, linkId);
}
// With its tags.
inline std::u16string CtlTextMlGetDecodedText(FrameId text) {
    return FrameSendMsg(text, CTL_TEXTML_MSG_GET_DECODED_TEXT);
}
inline CodedString CtlTextMlGetCodedText(FrameId text) {
    return FrameSendMsg(text, CTL_TEXTML_MSG_GET_CODED_TEXT);
}
inline void CtlTextMlSetLinkColor(FrameId text, uint32_t color) {
    FrameSendMsg(text, CTL_TEXTML_MSG_SET_LINK_COLOR, color);
}
inline void CtlTextMlSetLinkFontFlags(FrameId text, uint32_t flags) {
    FrameSendMsg(text, CTL_TEXTML_MSG_SET_LINK_FONT_FLAGS, flags);
}
inline void CtlTextMlSetLinkHoverColor(FrameId text, uint32_t color) {
    FrameSendMsg(text, CTL_TEXTML_MSG_SET_LINK_HOVER_COLOR, color);
}
inline void CtlTextMlSetColor(FrameId text, uint32_t color) {
    FrameSendMsg(text, CTL_TEXTML_MSG_SET_COLOR, color);
}
inline void CtlTextMlSetFontFlags(FrameId text, uint32_t flags) {
    FrameSendMsg(text, CTL_TEXTML_MSG_SET_FONT_FLAGS, flags);
}
inline void CtlTextMlSetCodedText(FrameId text, CodedView coded) {
    FrameSendMsg(text, CTL_TEXTML_MSG_SET_CODED_TEXT, coded);
}
// With the files that its image tags name by index.
inline void CtlTextMlSetCodedTextImages(FrameId text, CodedView coded, std::span<const FilePath> imageFiles) {
    FrameSendMsg(text, CTL_TEXTML_MSG_SET_CODED_TEXT_IMAGES, {coded, imageFiles});
}

// For all list items, until the frame engine stops. Sizes are texels, and the offset goes right and up. With
// an empty path they have no bullet.
void CtlTextMlSetBulletArt(const FilePath& file, Coord2f artSize, Coord2f viewPosition, Coord2f viewSize,
                           Coord2f offset);
