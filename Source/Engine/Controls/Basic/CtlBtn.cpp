#include "Engine/Controls/Basic/CtlBtn.h"

#include "Engine/Controls/CtlInput.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"

namespace {

constexpr uint32_t TIMER_BLINK = 0;
constexpr float PLAIN_INSET = 4;
constexpr uint32_t MNEMONIC_KEY_FLAGS[] = {0, FRAME_KEY_PRIORITY | FRAME_KEY_ALT};

// The character that the font underlines; two underscores stand for a plain one.
char16_t FindMnemonic(std::u16string_view caption) {
    for (size_t i = caption.find(u'_'); i < caption.size() - 1; i = caption.find(u'_', i + 2))
        if (caption[i + 1] != u'_') return caption[i + 1];
    return 0;
}

float GetLeastWidthInHeights(uint32_t styles) {
    switch (styles & CTL_BTN_STYLE_WIDTH_MASK) {
        case CTL_BTN_STYLE_WIDTH_3: return 3;
        case CTL_BTN_STYLE_WIDTH_4_5: return 4.5f;
        case CTL_BTN_STYLE_WIDTH_6: return 6;
        default: return 1;
    }
}

RectF PlaceAtLeft(Coord2f size, float height) {
    return {0, (height - size.y) / 2, size.x, (height + size.y) / 2};
}

RectF PlaceImage(Coord2f image, Coord2f button, const CtlBtnMetrics& metrics) {
    const auto [low, high] = std::minmax({button.x / image.x, button.y / image.y});
    switch (metrics.imageMode) {
        case CTL_BTN_IMAGE_STRETCH: image = button; break;
        case CTL_BTN_IMAGE_GROW: image *= std::max(high, 1.0f); break;
        case CTL_BTN_IMAGE_SHRINK: image *= std::min(low, 1.0f); break;
        default: return PlaceAtLeft(image, button.y);
    }
    const Coord2f corner = (button - image) * 0.5f;
    const FrameInsets& insets = metrics.imageInsets;
    return {corner.x + insets.left, corner.y + insets.bottom, corner.x + image.x - insets.right,
            corner.y + image.y - insets.top};
}

// A group runs from a button with the group style to the next, or to a sibling that is no button.
TArray<FrameId> FindOtherRadioButtons(FrameId button) {
    const auto isButton = [](FrameId frame) { return frame && FrameHasClass(frame, CtlBtnProc); };
    const auto beginsGroup = [](FrameId frame) { return FrameTestStyles(frame, CTL_BTN_STYLE_GROUP); };
    TArray<FrameId> others;
    for (FrameId other = button; !beginsGroup(other) && isButton(other = CtlGetPrevSibling(other));)
        others.Add(other);
    for (FrameId other = button; isButton(other = CtlGetNextSibling(other)) && !beginsGroup(other);)
        others.Add(other);
    others.RemoveIf([](FrameId other) { return !FrameTestStyles(other, CTL_BTN_STYLE_RADIO); });
    return others;
}

class CCtlBtn final : public CFrameClass {
public:
    static FrameRecipe Base() { return CtlDefProc(); }

    void OnFrameCreate(const CodedString& caption) {
        FrameSetGamepadFlags(m_frame,
                             FRAME_GAMEPAD_FLAG_ACTION | FRAME_GAMEPAD_FLAG_DIALOG |
                                 FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_SNAP,
                             0);
        for (const uint32_t key : {KEY_RETURN, KEY_PAD_ENTER, KEY_SPACE}) {
            if (HasStyle(CTL_BTN_STYLE_KEYS)) FrameRegisterHotKey(m_frame, key);
            if (HasStyle(CTL_BTN_STYLE_DEFAULT))
                FrameRegisterHotKey(m_frame, key,
                                    key == KEY_SPACE ? 0 : FRAME_KEY_PRIORITY | FRAME_KEY_IN_WINDOW);
        }
        if (HasStyle(CTL_BTN_STYLE_CANCEL))
            FrameRegisterHotKey(m_frame, KEY_ESCAPE, FRAME_KEY_PRIORITY | FRAME_KEY_IN_WINDOW);
        // Another keyboard layout has the mnemonic on another key.
        FrameRegisterMsg(m_frame, FRAME_MSG_TEXT_INPUT_MODE);
        m_caption.SetCoded(caption);
    }

    void OnFrameEnable(bool) override { FrameClearContent(m_frame); }
    void OnFrameFocus(bool) override { FrameClearContent(m_frame); }
    void OnFrameMouseFocus(bool) override { FrameClearContent(m_frame); }
    void OnFrameShow(bool) override { FrameClearContent(m_frame); }

    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (!FrameIsEnabled(m_frame) || !m_press.Down(mouse)) return;
        OnStateChange();
        if (HasStyle(CTL_BTN_STYLE_CLICK_ON_PRESS)) Click();
    }
    void OnFrameMouseMove(const FrameMsgMouse& mouse) override {
        if ((FrameIsEnabled(m_frame) || !mouse.isOver) && m_press.Move(mouse)) OnStateChange();
    }
    void OnFrameMouseUp(const FrameMsgMouse& mouse) override {
        if (!m_press.Up(mouse)) return;
        OnStateChange();
        if (mouse.isOver && !HasStyle(CTL_BTN_STYLE_CLICK_ON_PRESS)) Click();
    }
    void OnFrameKeyDown(const FrameMsgKey& key) override {
        if (!key.repeat && (!FrameHasFocus(m_frame) || ClicksWithFocus(key))) Click();
    }
    void OnFrameGamepadQuery(Coord2f, FrameGamepadLanding& landing) override {
        if (m_markCenter) landing.point = m_markCenter;
    }

    void OnFrameTimer(const FrameMsgTimer& timer) override {
        if (timer.code == TIMER_BLINK && m_blinkSeconds) Blink();
    }

    void OnFrameGetInsets(FrameInsets& insets) override {
        insets = {PLAIN_INSET, PLAIN_INSET, PLAIN_INSET, PLAIN_INSET};
        Stop();
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        const CtlBtnMetrics metrics = HasMark() ? CtlBtnGetMetrics(m_frame) : CtlBtnMetrics{};
        const float markWidth = metrics.markSize.x + metrics.markGap;
        if (!m_caption.Get().empty())
            desired = FrameMeasureText(
                m_frame, m_caption.Get(), {markWidth, 0, available.x, available.y},
                {.layoutFlags = HasMark() ? 0u : FRAME_TEXT_SINGLE_LINE, .fontFlags = GR_FONT_FLAG_ACCEL});
        else
            desired =
                m_images ? FrameImageListGetImageDims(m_images) : Coord2f{1, 1} * FrameGetFontHeight(m_frame);
        desired.x = std::max(desired.x, desired.y * GetLeastWidthInHeights(FrameTestStyles(m_frame, ~0u))) +
                    markWidth;
        desired.y = std::max(desired.y, metrics.markSize.y);
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        const CtlBtnMetrics metrics = CtlBtnGetMetrics(m_frame);
        const bool hasMark = HasMark();
        RectF image = hasMark ? PlaceAtLeft(metrics.markSize, update.size.y) : RectF{};
        if (m_images) image = PlaceImage(FrameImageListGetImageDims(m_images), update.size, metrics);
        if (hasMark) m_markCenter = image.Center();

        if (update.HasLayer(FRAME_CONTENT_CLIENT)) {
            if (m_images)
                FrameAddImage(m_frame, image, m_images, m_imageIndex, FRAME_CONTENT_CLIENT);
            else if (hasMark)
                FrameDrawElement(m_frame, CTL_BTN_ELEMENT_MARK, 0, image, FRAME_CONTENT_CLIENT);
        }
        if (update.HasLayer(FRAME_CONTENT_TEXT) && !m_caption.Get().empty()) {
            const RectF rect = {image.x1 + (hasMark ? metrics.markGap : 0), 0, update.size.x, update.size.y};
            const uint32_t flags = FRAME_TEXT_VCENTER | (hasMark ? 0u : FRAME_TEXT_CENTER);
            FrameSendMsg(m_frame, CTL_BTN_MSG_DRAW_CAPTION,
                         {{m_caption.Get(), rect, flags, GR_FONT_FLAG_ACCEL}, m_isCaptionHidden});
        }
    }

    void OnFrameDrawElement(const FrameMsgDrawElement& draw, HGrModel& model) override {
        if (draw.element != FRAME_ELEMENT_BACKGROUND) return;
        constexpr uint32_t normal = 0xFF404040, hovered = 0xFF808080, down = 0xFF8080FF;
        const bool isDown = CtlBtnIsChecked(m_frame) || CtlBtnIsPushed(m_frame);
        const RectF& rect = draw.rect;
        model = FrameAddColor(m_frame, {rect.x0 + 1, rect.y0 + 1, rect.x1 - 1, rect.y1 - 1},
                              isDown                        ? down
                              : FrameHasMouseFocus(m_frame) ? hovered
                                                            : normal,
                              draw.layer);
        Stop();
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(FRAME_MSG_TEXT_STYLE, [&] { CtlInvalidate(m_frame); });
        msg.On(FRAME_MSG_TEXT_INPUT_MODE, [&] { RegisterMnemonic(); });
        msg.On(CTL_BTN_MSG_CLICK, [&] {
            if (!m_press.IsPressed()) Click();
        });
        msg.On(CTL_BTN_MSG_SET_CHECKED, [&](bool isChecked) { SetChecked(isChecked); });
        msg.On(CTL_BTN_MSG_IS_CHECKED, [&](bool& reply) { reply = m_isChecked; });
        msg.On(CTL_BTN_MSG_IS_PUSHED, [&](bool& reply) { reply = m_press.IsPressed(); });
        msg.On(CTL_BTN_MSG_SET_IMAGE_INDEX, [&](uint32_t index) {
            m_imageIndex = index;
            FrameClearContentLayers(m_frame, FrameContentMask(FRAME_CONTENT_CLIENT));
        });
        msg.On(CTL_BTN_MSG_SET_IMAGE_LIST, [&](const HFrameImageList& list) {
            m_images = list;
            CtlInvalidate(m_frame, FrameContentMask(FRAME_CONTENT_CLIENT, FRAME_CONTENT_TEXT));
        });
        msg.On(CTL_BTN_MSG_SET_CODED_TEXT, [&](CodedView text) { m_caption.SetCoded(text); });
        msg.On(CTL_BTN_MSG_SET_TEXT, [&](std::u16string_view text) { m_caption.SetPlain(text); });
        msg.On(CTL_BTN_MSG_SET_BLINK, [&](std::optional<float> seconds) { SetBlink(seconds); });
        msg.On(CTL_BTN_MSG_DRAW_CAPTION, [&](const CtlBtnCaption& caption) { DrawCaption(caption); });
    }

private:
    bool HasMark() const {
        return HasStyle(CTL_BTN_STYLE_CHECK | CTL_BTN_STYLE_RADIO) && !HasStyle(CTL_BTN_STYLE_PUSH_LIKE);
    }

    // With the focus it gets every key, not only its hot keys.
    bool ClicksWithFocus(const FrameMsgKey& key) const {
        if (key.key == m_mnemonicKey) return !(key.modifiers & ~KEY_MODIFIER_ALT);
        if (key.key == KEY_ESCAPE) return HasStyle(CTL_BTN_STYLE_CANCEL);
        return CtlIsClickKey(key.key) && !key.modifiers;
    }

    void Click() {
        if (!FrameIsEnabled(m_frame)) return;
        if (HasStyle(CTL_BTN_STYLE_CHECK)) {
            SetChecked(!m_isChecked);
            FrameNotify(m_frame, m_isChecked ? CTL_BTN_NOTIFY_CHECKED : CTL_BTN_NOTIFY_UNCHECKED);
        } else if (HasStyle(CTL_BTN_STYLE_RADIO)) {
            if (SetChecked(true)) FrameNotify(m_frame, CTL_BTN_NOTIFY_CHECKED);
            for (const FrameId other : FindOtherRadioButtons(m_frame)) CtlBtnSetChecked(other, false);
        }
        FrameNotify(m_frame, CTL_BTN_NOTIFY_CLICKED);
    }

    bool SetChecked(bool isChecked) {
        if (std::exchange(m_isChecked, isChecked) == isChecked) return false;
        OnStateChange();
        return true;
    }

    // A skin may answer with other insets, to move the caption of a pushed button.
    void OnStateChange() const {
        FrameClearContent(m_frame);
        FrameInvalidateLayout(m_frame);
    }

    void OnCaptionChange() {
        RegisterMnemonic();
        CtlInvalidate(m_frame, CTL_TEXT_LAYER);
    }

    void RegisterMnemonic() {
        const std::optional<uint32_t> key = CtlLetterToKey(FindMnemonic(m_caption.Get()));
        for (const uint32_t flags : MNEMONIC_KEY_FLAGS) {
            if (m_mnemonicKey) FrameUnregisterHotKey(m_frame, *m_mnemonicKey, flags);
            if (key) FrameRegisterHotKey(m_frame, *key, flags);
        }
        m_mnemonicKey = key;
    }

    void SetBlink(std::optional<float> seconds) {
        const bool wasBlinking = std::exchange(m_blinkSeconds, seconds).has_value();
        if (seconds && !wasBlinking) Blink();
        if (seconds || !wasBlinking) return;
        FrameKillTimer(m_frame, TIMER_BLINK);
        HideCaption(false);
    }

    void Blink() {
        FrameRestartTimer(m_frame, TIMER_BLINK, *m_blinkSeconds);
        HideCaption(!m_isCaptionHidden);
    }

    void HideCaption(bool hide) {
        m_isCaptionHidden = hide;
        FrameClearContentLayers(m_frame, CTL_TEXT_LAYER);
    }

    void DrawCaption(const CtlBtnCaption& caption) const {
        constexpr uint32_t normal = 0xFFDCDCDC, hovered = 0xFFFFFFFF;
        if (caption.isHidden) return;
        CtlAddText(m_frame, caption,
                   !FrameIsEnabled(m_frame)      ? CTL_COLOR_DISABLED
                   : FrameHasMouseFocus(m_frame) ? hovered
                                                 : normal);
    }

    CFrameText m_caption{m_frame, [this] { OnCaptionChange(); }};
    std::optional<uint32_t> m_mnemonicKey;
    HFrameImageList m_images;
    uint32_t m_imageIndex = 0;
    CtlPress m_press;
    bool m_isChecked = false;
    bool m_isCaptionHidden = false;
    std::optional<float> m_blinkSeconds;
    std::optional<Coord2f> m_markCenter;
};

}  // namespace

constinit const TFrameProc<CodedString> CtlBtnProc = FrameProcOf<CCtlBtn>("CtlBtn");
