#include "Vq/Ui/Controls/UiCtlBtn.h"

#include "Vq/Const/ConstKey.h"
#include "Vq/Ui/Controls/IUiSkin.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiInput.h"

namespace {

class CButtonSkin : public CUiSkin {
public:
    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_BTN_MSG_DRAW_CAPTION, [&](CtlBtnCaption caption) {
            // The insets include the art's shadow, so the caption of a low button may reach into them.
            const float lacking = std::max(FrameGetFontHeight(m_frame) - caption.rect.Height(), 0.0f);
            caption.rect =
                UiRectGrow(caption.rect, {0, lacking / 2 - m_captionLift, 0, lacking / 2 + m_captionLift});
            AnswerText(caption, IsEnabled() && !caption.isHidden ? UI_COLOR_WHITE : UI_COLOR_DISABLED,
                       GR_FONT_FLAG_GLOW);
        });
    }

protected:
    bool IsChecked() const { return CtlBtnIsChecked(m_frame); }
    bool IsPushed() const { return CtlBtnIsPushed(m_frame); }

    float m_captionLift = 0;
};

class CButton final : public CButtonSkin {
    static constexpr float MARK_SIZE = 18;
    // Cells of the picture. Each mark is followed by its pushed state, CHECKED_DISABLED by the unchecked
    // disabled mark.
    enum EMark : uint32_t { UNCHECKED = 0, CHECKED = 2, CHECKED_DISABLED = 4 };

public:
    static FrameRecipe Base(const CodedString& caption) { return CtlBtnProc(caption); }

    void OnFrameGetInsets(FrameInsets& insets) override {
        if (!HasStyle(UI_CTL_BTN_STYLE_FACE)) return;
        const float sunk = IsDown() ? 1 : 0;
        Answer(insets, HasFlag(UI_CTL_BTN_SMALL) ? IUiSink({6, 5, 8, 6}, {0, sunk})
                                                 : IUiSink({10, 11, 10, 9}, {sunk, sunk}));
    }

    void OnFrameMeasure(Coord2f, Coord2f& desired) override {
        PassOn();
        if (HasFlag(UI_CTL_BTN_MIN_WIDTH_100)) desired.x = std::max(desired.x, 100.0f);
        if (HasFlag(UI_CTL_BTN_MIN_WIDTH_120)) desired.x = std::max(desired.x, 120.0f);
    }

    void OnFrameDrawElement(const FrameMsgDrawElement& draw, HGrModel& model) override {
        Stop();
        if (draw.element == CTL_BTN_ELEMENT_MARK) {
            model = FrameAddImage(m_frame, draw.rect, UiArtGetImages<PICTURE_CHECK_MARKS>(), GetMark(),
                                  draw.layer);
        } else if (draw.element == FRAME_ELEMENT_BACKGROUND && HasStyle(UI_CTL_BTN_STYLE_FACE)) {
            model = AddThirds(draw.rect, GetFace(), draw.layer);
            if (IsHovered()) AddHoverGlow(draw.rect, draw.layer);
        }
    }

    void OnMessage(FrameMsg& msg) override {
        CButtonSkin::OnMessage(msg);
        msg.On(CTL_BTN_MSG_GET_METRICS, [&](CtlBtnMetrics& metrics) {
            Answer(metrics, {{MARK_SIZE, MARK_SIZE}, 4});
        });
    }

private:
    bool IsDown() const { return IsChecked() || IsPushed(); }

    uint32_t GetMark() const {
        if (!IsEnabled()) return CHECKED_DISABLED + !IsChecked();
        return (IsChecked() ? CHECKED : UNCHECKED) + IsPushed();
    }

    const PictureAsset& GetFace() const {
        const bool isDown = IsDown();
        if (HasFlag(UI_CTL_BTN_SMALL))
            return !IsEnabled() ? PICTURE_BUTTON_SMALL_DISABLED
                   : isDown     ? PICTURE_BUTTON_SMALL_DOWN
                                : PICTURE_BUTTON_SMALL;
        if (!IsEnabled()) return PICTURE_BUTTON_DISABLED;
        if (HasStyle(CTL_BTN_STYLE_DEFAULT | CTL_BTN_STYLE_KEYS))
            return isDown ? PICTURE_BUTTON_MAIN_DOWN : PICTURE_BUTTON_MAIN;
        if (HasStyle(UI_CTL_BTN_STYLE_FESTIVE))
            return isDown ? PICTURE_BUTTON_FESTIVE_DOWN : PICTURE_BUTTON_FESTIVE;
        return isDown ? PICTURE_BUTTON_DOWN : PICTURE_BUTTON;
    }
};

class CExpand final : public CButtonSkin {
public:
    static FrameRecipe Base(const CodedString& caption, uint32_t& styles) {
        styles |= CTL_BTN_STYLE_CHECK | CTL_BTN_STYLE_CLICK_ON_PRESS;
        return UiCtlBtnProc(caption);
    }

    void OnFrameGetInsets(FrameInsets& insets) override { Answer(insets, {}); }
    void OnFrameDrawElement(const FrameMsgDrawElement& draw, HGrModel& model) override {
        Stop();
        if (draw.element == FRAME_ELEMENT_BACKGROUND)
            model = FrameAddImage(m_frame, draw.rect, UiArtGetImages<PICTURE_EXPAND_MARKS>(),
                                  2 * IsChecked() + IsHovered(), draw.layer);
    }
};

class CExpandPlus final : public CFrameClass {
public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= UI_CTL_BTN_STYLE_FACE;
        return UiCtlBtnProc(TextEncodeId(TEXT_ID_LITERAL, u"+")).WithFlags(UI_CTL_BTN_SMALL);
    }

    void OnFrameMeasure(Coord2f, Coord2f& desired) override {
        PassOn();
        desired.x += 16;
    }
};

class CArrow final : public CButtonSkin {
    static constexpr Coord2u MARK_SIZE = PICTURE_LARGE_MARKS.cellDims;

public:
    static FrameRecipe Base(const CodedString& caption) { return UiCtlBtnProc(caption); }

    void OnFrameGetInsets(FrameInsets& insets) override {
        Answer(insets, IUiSink({10, 10, 10, 10}, IsPushed() ? Coord2f{2, 2} : Coord2f{}));
    }
    void OnFrameDrawElement(const FrameMsgDrawElement& draw, HGrModel& model) override {
        Stop();
        if (draw.element == CTL_BTN_ELEMENT_MARK && IsChecked())
            model =
                FrameAddArt(m_frame, draw.rect, PICTURE_LARGE_MARKS, {MARK_SIZE.x, 0}, MARK_SIZE, draw.layer);
        if (draw.element == FRAME_ELEMENT_BACKGROUND && (IsPushed() || IsHovered()))
            model =
                AddThirds(draw.rect, IsPushed() ? PICTURE_PANEL_SUNKEN : PICTURE_PANEL_RAISED, draw.layer);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_BTN_MSG_GET_METRICS, [&](CtlBtnMetrics& metrics) {
            Answer(metrics, {{MARK_SIZE.x, MARK_SIZE.y}, 8});
        });
    }
};

class CTab final : public CButtonSkin {
public:
    // Lifts the caption above the page's edge, which covers the tab's foot.
    CTab() { m_captionLift = 3; }

    void OnFrameGetInsets(FrameInsets& insets) override {
        Answer(insets, IsChecked() ? FrameInsets{16, 4, 16, 12} : FrameInsets{16, 2, 16, 14});
    }
    void OnFrameDrawElement(const FrameMsgDrawElement&, HGrModel&) override { Stop(); }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (!update.HasLayer(FRAME_CONTENT_BACKGROUND)) return;
        AddThirds(update.frameRect, IsChecked() ? PICTURE_TAB_SELECTED : PICTURE_TAB,
                  FRAME_CONTENT_BACKGROUND);
    }
};

class CHolder final : public CUiSkin {
    enum { BUTTON };

public:
    static FrameRecipe Base() { return UiCtlTipProc(); }

    void OnFrameCreate(const CodedString& caption) {
        Create(BUTTON, UiCtlBtnProc(caption).WithFlags(UI_CTL_BTN_SMALL),
               FrameTestStyles(m_frame, ~(FRAME_STYLE_EX - 1)) | FRAME_STYLE_FILL_PARENT |
                   FRAME_STYLE_PARENT_SIZE);
    }
    void OnFrameEnable(bool enable) override {
        FrameEnable(Child(BUTTON), enable);
        for (const FrameId frame : {m_frame, Child(BUTTON)})
            FrameSetMouseFlags(frame, enable ? FRAME_MOUSE_FLAGS_DEFAULT : 0,
                               enable ? 0 : FRAME_MOUSE_FLAGS_ALL);
    }
    void OnFrameGetInsets(FrameInsets& insets) override {
        PassOn();
        insets = {insets.left - 2, insets.bottom - 2, insets.right - 2, insets.top - 2};
    }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        Answer(desired, FrameMeasure(Child(BUTTON), available));
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        if (!notify.IsOfEngine()) FrameNotify(m_frame, notify.GetContent());
    }
    void OnMessage(FrameMsg& msg) override {
        if (msg.IsOfEngine()) return;
        FrameSendMsg(Child(BUTTON), msg);
        Stop();
    }
};

class CCorner final : public CUiSkin {
public:
    static FrameRecipe Base() { return CtlBtnProc(); }

    void OnMessage(FrameMsg& msg) override {
        msg.On(FRAME_MSG_HIT_TEST_CLIENT, [&](const FrameMsgHitTest& hit, uint32_t& element) {
            Answer(element, IsInside(hit) ? FRAME_HIT_CLIENT : FRAME_HIT_NONE);
        });
    }

private:
    bool IsInside(const FrameMsgHitTest& hit) const {
        // The slanted edge's slope, where it meets the left side, and on which side of it the button lies.
        constexpr struct {
            float slope, start, side;
        } edges[] = {{1, 0, 1}, {-1, 1, 1}, {-1, 1, -1}, {1, 0, -1}};
        const auto [corner, fraction] = FrameSendMsg(m_frame, UI_CTL_BTN_MSG_GET_CORNER);
        const auto [slope, start, side] = edges[corner];
        const auto [width, height] = hit.size;
        const float edge =
            start - 2 * side * (fraction - 0.5f) + hit.point.x / width * (slope * height / width);
        return (hit.point.y / height > edge) == (side > 0);
    }
};

}  // namespace

CFrameMargins UiCtlBtnPlaceRow(CFrameMargins& margins, std::initializer_list<FrameId> fromRight, float gap,
                               FrameLength width, std::optional<float> gapAbove) {
    CFrameMargins row = margins;
    float height = 0;
    for (const FrameId button : fromRight) {
        if (!button || !FrameIsShown(button)) continue;
        constexpr uint32_t place = FRAME_MARGINS_BOTTOM | FRAME_MARGINS_RIGHT | FRAME_MARGINS_CONSUME_X;
        height = std::max(height, row.Place(button, place, {width}).Height());
        row.Shrink(gap, FRAME_MARGINS_RIGHT);
    }
    if (height) margins.Shrink(height + gapAbove.value_or(gap), FRAME_MARGINS_BOTTOM);
    return row;
}

constinit const TFrameProc<CodedString> UiCtlBtnProc = FrameProcOf<CButton>("UiCtlBtn");
constinit const TFrameProc<CodedString> UiCtlBtnExpandProc = FrameProcOf<CExpand>("UiCtlBtnExpand");
constinit const TFrameProc<> UiCtlExpandPlusProc = FrameProcOf<CExpandPlus>("UiCtlExpandPlus");
constinit const TFrameProc<CodedString> UiCtlBtnArrowProc = FrameProcOf<CArrow>("UiCtlBtnArrow");
constinit const TFrameProc<> UiCtlTabBtnProc = FrameProcOf<CTab>("UiCtlTabBtn");
constinit const TFrameProc<CodedString> UiCtlBtnHolderProc = FrameProcOf<CHolder>("UiCtlBtnHolder");
constinit const TFrameProc<> UiCtlBtnCornerProc = FrameProcOf<CCorner>("UiCtlBtnCorner");
