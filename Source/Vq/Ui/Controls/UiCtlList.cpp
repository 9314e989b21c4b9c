#include "Vq/Ui/Controls/UiCtlList.h"

#include "Engine/Frame/FrameText.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Ui/Controls/IUiSkin.h"
#include "Vq/Ui/Controls/UiCtlBtn.h"

namespace {

class CView final : public CUiSkin {
public:
    static FrameRecipe Base(const CtlViewPart& page) { return CtlViewProc(page); }

    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_VIEW_MSG_GET_SCROLL_CLASS, [&](FrameRecipe& skin) { Answer(skin, UiCtlScrollProc()); });
    }
};

class CList final : public CUiSkin {
public:
    static FrameRecipe Base(const CtlListCreate& columns) { return CtlListProc(columns); }

    void OnFrameDrawElement(const FrameMsgDrawElement& draw, HGrModel& model) override {
        Stop();
        if (draw.element == CTL_LIST_ELEMENT_SELECTION)
            model = UiArtDrawHighlight(m_frame, UiRectGrow(draw.rect, {3, 1, 5, 1}), draw.layer, true, false);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_LIST_MSG_GET_METRICS, [&](CtlListMetrics& metrics) {
            Answer(metrics, {UiCtlScrollProc(), {4, 2, 4, 2}, 2, 2});
        });
        const auto onText = [&](const CtlTextRequestMsg& message, uint32_t color) {
            msg.On(message,
                   [&](const FrameTextRequest& request) { AnswerText(request, color, GR_FONT_FLAG_SHADOW); });
        };
        onText(CTL_LIST_MSG_DRAW_TEXT, UI_COLOR_TEXT);
        onText(CTL_LIST_MSG_DRAW_GREYED_TEXT, UI_COLOR_DISABLED);
        onText(CTL_LIST_MSG_DRAW_SELECTED_TEXT, UI_COLOR_GOLD);
    }
};

class CDropListPopup final : public CUiSkin {
public:
    static FrameRecipe Base() { return UiCtlListProc(); }

    void OnFrameGetInsets(FrameInsets& insets) override { Answer(insets, {4, 4, 4, 2}); }
    void OnFrameDrawElement(const FrameMsgDrawElement& draw, HGrModel& model) override {
        if (draw.element == FRAME_ELEMENT_BACKGROUND)
            Answer(model, AddThirds(draw.rect, PICTURE_DROP_LIST_POPUP, draw.layer));
    }
};

class CDropList final : public CUiSkin {
    static constexpr FrameInsets INSETS = {14, 9, 36, 11};

public:
    static FrameRecipe Base(const TArray<CodedString>& items) { return CtlDropListProc(items); }

    void OnFrameEnable(bool) override { FrameClearContent(m_frame); }
    void OnFrameMouseFocus(bool) override { FrameClearContent(m_frame); }
    void OnFrameNotifySelf(FrameNotifyMsg&) override { FrameClearContent(m_frame); }
    void OnFrameGetInsets(FrameInsets& insets) override { Answer(insets, INSETS); }

    // The gamepad's cursor lands on the arrow, where it hides no text.
    void OnFrameGamepadQuery(Coord2f, FrameGamepadLanding& landing) override {
        const Coord2f size = FrameGetPosSize(m_frame).size;
        landing.point = Coord2f{size.x - INSETS.right * 0.85f, (size.y - INSETS.bottom - INSETS.top) / 2};
        Stop();
    }

    void OnFrameDrawElement(const FrameMsgDrawElement& draw, HGrModel& model) override {
        if (draw.element != FRAME_ELEMENT_BACKGROUND) return;
        const PictureAsset& art = CtlDropListIsOpen(m_frame) ? PICTURE_DROP_LIST_OPEN
                                  : IsEnabled()              ? PICTURE_DROP_LIST
                                                             : PICTURE_DROP_LIST_DISABLED;
        Answer(model, AddThirds(draw.rect, art, draw.layer));
        if (IsHovered()) AddHoverGlow(UiRectGrow(draw.rect, -3), draw.layer);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_DROPLIST_MSG_GET_PLACEMENT, [&](CtlDropListPlacement& placement) {
            Answer(placement, {UiCtlDropListPopupProc(), {4, -4, 5, -5}});
        });
        msg.On(CTL_DROPLIST_MSG_DRAW_TEXT, [&](const FrameTextRequest& request) {
            AnswerText(request, IsEnabled() ? UI_COLOR_WHITE : UI_COLOR_DISABLED, GR_FONT_FLAG_SHADOW,
                       FRAME_TEXT_VCENTER);
        });
    }
};

class CSlider final : public CUiSkin {
public:
    static FrameRecipe Base(const CtlSliderRange& range) { return CtlSliderProc(range); }

    void OnFrameEnable(bool) override { FrameClearContent(m_frame); }
    void OnFrameDrawElement(const FrameMsgDrawElement& draw, HGrModel& model) override {
        Stop();
        if (draw.element == CTL_SLIDER_ELEMENT_TRACK)
            model = AddThirds(draw.rect, IsEnabled() ? PICTURE_SLIDER_TRACK : PICTURE_SLIDER_TRACK_DISABLED,
                              draw.layer);
        if (draw.element == CTL_SLIDER_ELEMENT_THUMB)
            model =
                FrameAddArt(m_frame, draw.rect,
                            IsEnabled() ? PICTURE_SLIDER_THUMB : PICTURE_SLIDER_THUMB_DISABLED, draw.layer);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_SLIDER_MSG_GET_METRICS, [&](CtlSliderMetrics& metrics) {
            Answer(metrics, {16, {32, 32}});
        });
    }
};

class CScroll final : public CUiSkin {
    // Cells of the picture: the two arrows, followed by the two pressed arrows.
    enum EArrow : uint32_t { NEAR, FAR, PRESSED };

public:
    static FrameRecipe Base() { return CtlScrollProc(); }

    void OnFrameDrawElement(const FrameMsgDrawElement& draw, HGrModel& model) override {
        Stop();
        const bool isLying = HasStyle(CTL_SCROLL_STYLE_HORIZONTAL);
        switch (draw.element) {
            case CTL_SCROLL_ELEMENT_NEAR_BUTTON:
                model = AddArrow(draw, NEAR, CTL_SCROLL_HIT_NEAR_BUTTON);
                break;
            case CTL_SCROLL_ELEMENT_FAR_BUTTON: model = AddArrow(draw, FAR, CTL_SCROLL_HIT_FAR_BUTTON); break;
            case CTL_SCROLL_ELEMENT_TRACK:
                model = FrameAddArt(m_frame, draw.rect,
                                    isLying ? PICTURE_SCROLL_TRACK_LYING : PICTURE_SCROLL_TRACK, draw.layer);
                break;
            case CTL_SCROLL_ELEMENT_THUMB:
                model = AddThirds(draw.rect, isLying ? PICTURE_SCROLL_THUMB_LYING : PICTURE_SCROLL_THUMB,
                                  draw.layer);
        }
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_SCROLL_MSG_GET_METRICS, [&](CtlScrollMetrics& metrics) { Answer(metrics, {16, 16}); });
    }

private:
    HGrModel AddArrow(const FrameMsgDrawElement& draw, EArrow arrow, ECtlScrollHit hit) const {
        const HFrameImageList& arrows = HasStyle(CTL_SCROLL_STYLE_HORIZONTAL)
                                            ? UiArtGetImages<PICTURE_SCROLL_ARROWS_LYING>()
                                            : UiArtGetImages<PICTURE_SCROLL_ARROWS>();
        const bool isPressed = CtlScrollGetHeld(m_frame) == hit;
        return FrameAddImage(m_frame, draw.rect, arrows, isPressed ? PRESSED + arrow : arrow, draw.layer);
    }
};

class CTabPanel final : public CUiSkin {
public:
    void OnFrameGetInsets(FrameInsets& insets) override { Answer(insets, {8, 8, 8, 12}); }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            AddThirds(update.frameRect, PICTURE_TAB_PANEL, FRAME_CONTENT_BACKGROUND);
    }
};

class CTabPage final : public CUiSkin {
public:
    static FrameRecipe Base() { return CtlPageProc(); }

    void OnFrameGetInsets(FrameInsets& insets) override { Answer(insets, {}); }
    void OnMessage(FrameMsg& msg) override {
        // On a small screen, letters are larger in UI units.
        const float tabHeight = std::max(26.0f, FrameGetFontHeight(m_frame) + 8);
        msg.On(CTL_PAGE_MSG_GET_METRICS, [&](bool isStripHidden, CtlPageMetrics& metrics) {
            Answer(metrics, isStripHidden ? CtlPageMetrics{{}, {}, 0, 0, 0, 0, 0}
                                          : CtlPageMetrics{.pageSkin = UiCtlTabPanelProc(),
                                                           .tabSkin = UiCtlTabBtnProc(),
                                                           .leftMargin = 8,
                                                           .tabGap = 0,
                                                           .spaceBelowTabs = -2,
                                                           .tabHeight = tabHeight});
        });
    }
};

}  // namespace

constinit const TFrameProc<CtlViewPart> UiCtlViewProc = FrameProcOf<CView>("UiCtlView");
constinit const TFrameProc<CtlListCreate> UiCtlListProc = FrameProcOf<CList>("UiCtlList");
constinit const TFrameProc<TArray<CodedString>> UiCtlDropListProc = FrameProcOf<CDropList>("UiCtlDropList");
constinit const TFrameProc<> UiCtlDropListPopupProc = FrameProcOf<CDropListPopup>("UiCtlDropListPopup");
constinit const TFrameProc<CtlSliderRange> UiCtlSliderProc = FrameProcOf<CSlider>("UiCtlSlider");
constinit const TFrameProc<> UiCtlScrollProc = FrameProcOf<CScroll>("UiCtlScroll");
constinit const TFrameProc<> UiCtlTabPageProc = FrameProcOf<CTabPage>("UiCtlTabPage");
constinit const TFrameProc<> UiCtlTabPanelProc = FrameProcOf<CTabPanel>("UiCtlTabPanel");
