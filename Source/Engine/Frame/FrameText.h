// A frame's texts: their style, their size, and decoding them. On the interactive thread.
//
//     CFrameText m_caption{m_frame};                                                         a member
//     m_caption.SetCoded(TextEncodeId(TEXT_PRICE, gold));
//     desired = FrameMeasureText(m_frame, m_caption.Get(), {0, 0, available.x, available.y});
//     FrameAddText(m_frame, m_caption.Get(), update.clientRect, {FRAME_TEXT_CENTER});
#pragma once

#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Text/FrameTextLayout.h"
#include "Engine/Text/Text.h"

// A text that a frame shows. A coded one is decoded, and again whenever the language changes.
class CFrameText {
public:
    // `onChange` comes when Get has a new answer: inside the call that sets it, unless strings must be loaded
    // first. Without one the frame is measured and drawn anew.
    // `onDecoded` follows every decode, also one that changes nothing. It is told whether that was for a
    // temporary language.
    explicit CFrameText(FrameId frame, std::function<void()> onChange = nullptr,
                        std::function<void(bool)> onDecoded = nullptr, ETextForm form = TEXT_FORM_PLAIN)
        : m_frame(frame), m_onChange(std::move(onChange)), m_onDecoded(std::move(onDecoded)), m_form(form) {}

    // Until it is decoded, the text before stays.
    void SetCoded(CodedView coded);
    void SetPlain(std::u16string_view text);

    const std::u16string& Get() const { return m_text; }
    CodedView GetCoded() const { return m_coded; }  // empty for a plain one

private:
    void Decode(bool isTemporary);
    void Run(const std::function<void()>& function) const;
    void Take(std::u16string_view text);

    const FrameId m_frame;
    const std::function<void()> m_onChange;
    const std::function<void(bool)> m_onDecoded;
    const ETextForm m_form;
    CodedString m_coded;
    std::u16string m_text;
    CTextDecoding m_decoding;
    FrameSubscription m_onLanguage;
};

// The frame gets FRAME_MSG_TEXT_DECODED with the code: inside the call, unless strings must be loaded first.
// It replaces a decode with the same code that still waits.
void FrameDecodeText(FrameId frame, CodedView coded, uint32_t code);

// A new frame has its parent's style.
void FrameSetTextStyle(FrameId frame, int32_t style);
int32_t FrameGetTextStyle(FrameId frame);
// Size steps that the player adds to all fonts.
void FrameSetTextSize(int32_t step);

// The height of a line, in UI units.
float FrameGetFontHeight(FrameId frame);
float FrameGetTextStyleHeight(int32_t style);

// Appends a model for each line to `models`, unless that is null.
void FrameLayoutText(FrameId frame, std::u16string_view text, const RectF& rect,
                     const FrameTextFormat& format, const FrameTextLayoutParams& params,
                     TArray<HGrModel>* models = nullptr);
// The size of all lines that find room; zeros for none.
Coord2f FrameMeasureText(FrameId frame, std::u16string_view text, const RectF& rect,
                         const FrameTextFormat& format = {}, FrameTextLayoutParams params = {});

// Lays it out into a content layer that is being built. `models` gets the lines' models too.
void FrameAddText(FrameId frame, std::u16string_view text, const RectF& rect,
                  const FrameTextFormat& format = {}, uint32_t layer = FRAME_CONTENT_TEXT,
                  const FrameTextLayoutParams& params = {}, TArray<HGrModel>* models = nullptr);

// What a control sends to its own frame to have a text drawn, so that a skin can do that its own way.
struct FrameTextRequest {
    std::u16string_view text;
    RectF rect;
    uint32_t layoutFlags = 0;
    uint32_t fontFlags = 0;
    FrameTextLayoutParams params = {};
    TArray<HGrModel>* models = nullptr;
};
// The plain way: in the frame's style.
void FrameAddTextEx(FrameId frame, const FrameTextRequest& request);

// For the test driver: hears of each text for which models are built.
struct FrameBuiltText {
    std::u16string_view text;
    bool marksAccelerator;
    bool isCut;
    RectF bounds;
    std::span<const HGrModel> models;
};
void IFrameSetTextObserver(std::function<void(const FrameBuiltText&)> observer);
