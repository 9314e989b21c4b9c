#include "Engine/Frame/FrameText.h"

#include "Base/Rtl/Math.h"
#include "Base/Rtl/Str.h"
#include "Engine/Frame/IFrame.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Frame/Text/FrameFont.h"

static std::function<void(const FrameBuiltText&)> s_observer;

void CFrameText::SetCoded(CodedView coded) {
    if (coded.IsEmpty()) return SetPlain({});
    m_coded = coded;
    if (!m_onLanguage)
        m_onLanguage = FrameSubscribe(
            FRAME_MSG_LANGUAGE, [this](const FrameMsgLanguage& language) { Decode(language.isTemporary); });
    Decode(false);
}

void CFrameText::SetPlain(std::u16string_view text) {
    m_coded = CodedView();
    m_onLanguage.reset();
    m_decoding.Cancel();
    Take(text);
}

void CFrameText::Decode(bool isTemporary) {
    const auto onText = [this, isTemporary](std::u16string_view text) {
        Run([&] {
            Take(text);
            if (m_onDecoded) m_onDecoded(isTemporary);
        });
    };
    // Strings that are asked for at once let other decodes finish, whose handlers may destroy the frame.
    Run([&] { m_decoding.Decode(m_coded, onText, m_form); });
}

void CFrameText::Run(const std::function<void()>& function) const {
    if (Frame* frame = IFrameFind(m_frame)) frame->chain.Run(function);
}

void CFrameText::Take(std::u16string_view text) {
    Frame* frame = IFrameFind(m_frame);
    if (!frame || m_text == text) return;
    m_text = text;
    if (m_onChange) return frame->chain.Run(m_onChange);
    FrameClearContent(frame->id);
    FrameInvalidateSize(frame->id);
}

void FrameDecodeText(FrameId frameId, CodedView coded, uint32_t code) {
    Frame* frame = IFrameGet(frameId);
    if (!frame) return;
    frame->input.NeedExtras().decodes[code].Decode(coded, [frame, code](std::u16string_view text) {
        frame->input.extras->decodes.erase(code);
        IFrameSend(*frame, FRAME_MSG_TEXT_DECODED, {code, text});
    });
}

void FrameSetTextStyle(FrameId frameId, int32_t style) {
    Frame* frame = IFrameGet(frameId);
    if (!frame) return;
    frame->textStyle = style;
    IFrameSend(*frame, FRAME_MSG_TEXT_STYLE);
}

int32_t FrameGetTextStyle(FrameId frameId) {
    const Frame* frame = IFrameGet(frameId);
    return frame ? frame->textStyle : 0;
}

void FrameSetTextSize(int32_t step) {
    IFrameFontSetTextSizeStep(step);
    IFrameRelayoutAll();
}

static float GetHeight(int32_t style) {
    return IFrameFontGet(IFrameTextStyleGet(style).fontIndex, FrameGetPixelSize()).height;
}

float FrameGetFontHeight(FrameId frame) { return GetHeight(FrameGetTextStyle(frame)); }

float FrameGetTextStyleHeight(int32_t style) {
    ASSERT(style != FRAME_TEXT_STYLE_DEFAULT);
    return GetHeight(style);
}

void FrameLayoutText(FrameId frame, std::u16string_view text, const RectF& rect, const FrameTextFormat& given,
                     const FrameTextLayoutParams& params, TArray<HGrModel>* models) {
    FrameTextFormat format = given;
    if (format.style == FRAME_TEXT_STYLE_DEFAULT) format.style = FrameGetTextStyle(frame);
    if (!models || !s_observer)
        return IFrameTextLayOut(text, rect, format, FrameGetPixelSize(), params, models);

    RectF ownBounds;
    size_t ownChars;
    const FrameTextLayoutParams all = {params.bounds ? params.bounds : &ownBounds,
                                       params.chars ? params.chars : &ownChars, params.lines, params.pen};
    const size_t first = models->Count();
    IFrameTextLayOut(text, rect, format, FrameGetPixelSize(), all, models);
    // A caller who asks how far it went takes care of the rest.
    const bool isCut = !params.chars && ownChars < StrUntilZero(text).size();
    const bool marksAccelerator =
        (format.fontFlags | IFrameTextStyleGet(format.style).fontFlags) & GR_FONT_FLAG_ACCEL;
    s_observer({text.substr(0, *all.chars), marksAccelerator, isCut, *all.bounds,
                std::span(*models).subspan(first)});
}

Coord2f FrameMeasureText(FrameId frame, std::u16string_view text, const RectF& rect,
                         const FrameTextFormat& format, FrameTextLayoutParams params) {
    RectF bounds;
    if (!params.bounds) params.bounds = &bounds;
    FrameLayoutText(frame, text, rect, format, params);
    const bool hasLines = !StrUntilZero(text).empty() && MathRectIsValid(*params.bounds);
    return hasLines ? params.bounds->Size() : Coord2f{};
}

void FrameAddText(FrameId frame, std::u16string_view text, const RectF& rect, const FrameTextFormat& format,
                  uint32_t layer, const FrameTextLayoutParams& params, TArray<HGrModel>* models) {
    TArray<HGrModel> own;
    if (!models) models = &own;
    const size_t first = models->Count();
    FrameLayoutText(frame, text, rect, format, params, models);
    FrameAddModels(frame, std::span(*models).subspan(first), layer);
}

void FrameAddTextEx(FrameId frame, const FrameTextRequest& request) {
    FrameAddText(frame, request.text, request.rect,
                 {.layoutFlags = request.layoutFlags, .fontFlags = request.fontFlags}, FRAME_CONTENT_TEXT,
                 request.params, request.models);
}

void IFrameSetTextObserver(std::function<void(const FrameBuiltText&)> observer) {
    s_observer = std::move(observer);
}
