#include "Tests/SampleUi/SampleSkin.h"

#include "Engine/Controls/Basic/CtlBtn.h"
#include "Engine/Controls/Basic/CtlText.h"
#include "Engine/Controls/Edit/CtlEditAutoComplete.h"
#include "Engine/Controls/Edit/CtlIme.h"
#include "Engine/Controls/List/CtlDropList.h"
#include "Engine/Controls/Page/CtlPage.h"
#include "Engine/Controls/Value/CtlProgress.h"
#include "Engine/Controls/Value/CtlSlider.h"
#include "Engine/Dialog/DlgMsg.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Sandbox/Content/Control/Assets.h"
#include "Sandbox/Content/Sample/Assets.h"

namespace {

constexpr uint32_t INK = 0xFFF0E8D8, BRIGHT = 0xFFFFFFFF, GOLD = 0xFFFFD373, FAINT = 0xFF7C8496;
constexpr uint32_t SELECTED = 0xFF2B4C8C, SHINE = 0x28FFFFFF, SHADE = 0x70080C18, FOCUS = 0xC0FFD373;
constexpr uint32_t DOTS = 0x5555'5555;

enum EMark : uint32_t { BOX, BOX_CHECKED, RADIO, RADIO_CHECKED, UP, DOWN, LEFT, RIGHT };
constexpr float MARK_SIZE = 16;

RectF Shrink(const RectF& rect, float by) { return {rect.x0 + by, rect.y0 + by, rect.x1 - by, rect.y1 - by}; }

// The procedure of each class here, and a recipe from it.
template <class Class, class Param = FrameNothing>
constinit const TFrameProc<Param> SkinProc = FrameProcOf<Class>("SampleSkin");

class CSkin : public CFrameClass {
public:
    void OnFrameEnable(bool) override { FrameClearContent(m_frame); }
    void OnFrameFocus(bool) override { FrameClearContent(m_frame); }

    // Whatever Draw gives a model for, the plain look doesn't get.
    void OnFrameDrawElement(const FrameMsgDrawElement& draw, HGrModel& model) final {
        if ((model = Draw(draw))) Stop();
    }

protected:
    virtual HGrModel Draw(const FrameMsgDrawElement&) { return nullptr; }

    HGrModel Well(const FrameMsgDrawElement& draw) const {
        return FrameAddArtFrame(m_frame, draw.rect, PICTURE_SAMPLE_WELL, draw.layer);
    }
    HGrModel Face(const FrameMsgDrawElement& draw) const {
        constexpr float border = 7;
        return FrameAddArtFrame(m_frame, draw.rect, {border, border, border, border}, PICTURE_SAMPLE_BUTTON,
                                draw.layer);
    }
    HGrModel Fill(const FrameMsgDrawElement& draw, uint32_t color) const {
        return FrameAddColor(m_frame, draw.rect, color, draw.layer);
    }
    HGrModel Mark(const RectF& rect, EMark mark, uint32_t layer) const {
        const Coord2u size = PICTURE_SAMPLE_MARKS.GetCellDims();
        const float x = std::round((rect.x0 + rect.x1 - MARK_SIZE) / 2),
                    y = std::round((rect.y0 + rect.y1 - MARK_SIZE) / 2);
        return FrameAddArt(m_frame, {x, y, x + MARK_SIZE, y + MARK_SIZE}, PICTURE_SAMPLE_MARKS,
                           {mark * size.x, 0}, size, layer);
    }

    void SetInsets(FrameInsets& insets, FrameInsets to) {
        insets = to;
        Stop();
    }
    void OnText(FrameMsg& msg, CtlTextRequestMsg message, uint32_t color) {
        msg.On(message, [&](const FrameTextRequest& request) { AddText(request, color); });
    }
    void AddText(const FrameTextRequest& request, uint32_t color) {
        CtlAddText(m_frame, request, FrameIsEnabled(m_frame) ? color : FAINT);
        Stop();
    }
};

// In a sunken field.
class CField : public CSkin {
public:
    void OnFrameGetInsets(FrameInsets& insets) override { SetInsets(insets, {5, 4, 5, 4}); }

protected:
    HGrModel Draw(const FrameMsgDrawElement& draw) override {
        return draw.element == FRAME_ELEMENT_BACKGROUND ? Well(draw) : nullptr;
    }
};

class CButton : public CSkin {
public:
    void OnFrameGetInsets(FrameInsets& insets) override {
        const float sunk = CtlBtnIsPushed(m_frame) ? 1 : 0;
        SetInsets(insets,
                  HasMark() ? FrameInsets{2, 2, 2, 2} : FrameInsets{8 + sunk, 5 - sunk, 8 - sunk, 5 + sunk});
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (!update.HasLayer(FRAME_CONTENT_BACKGROUND)) return;
        if (FrameHasFocus(m_frame))
            FrameAddDashedRect(m_frame, Shrink(update.frameRect, HasMark() ? 0 : 5), FOCUS, DOTS,
                               FRAME_CONTENT_DECORATION);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_BTN_MSG_GET_METRICS, [](CtlBtnMetrics& metrics) {
            metrics = {{MARK_SIZE, MARK_SIZE}, 6};
        });
        msg.On(CTL_BTN_MSG_DRAW_CAPTION, [&](const CtlBtnCaption& caption) {
            const bool isLit =
                caption.isHidden || CtlBtnIsPushed(m_frame) || (CtlBtnIsChecked(m_frame) && !HasMark());
            AddText(caption, isLit ? GOLD : FrameHasMouseFocus(m_frame) ? BRIGHT : INK);
        });
    }

private:
    bool HasMark() const { return CtlBtnHasMark(FrameTestStyles(m_frame, ~0u)); }

    HGrModel Draw(const FrameMsgDrawElement& draw) override {
        Stop();
        if (draw.element == CTL_BTN_ELEMENT_MARK)
            return Mark(draw.rect,
                        EMark((HasStyle(CTL_BTN_STYLE_RADIO) ? RADIO : BOX) + CtlBtnIsChecked(m_frame)),
                        draw.layer);
        const bool isDark =
            !HasMark() && (CtlBtnIsPushed(m_frame) || CtlBtnIsChecked(m_frame) || !FrameIsEnabled(m_frame));
        if (isDark || FrameHasMouseFocus(m_frame))
            FrameAddColor(m_frame, Shrink(draw.rect, HasMark() ? 0 : 4), isDark ? SHADE : SHINE,
                          FRAME_CONTENT_DECORATION);
        return HasMark() ? nullptr : Face(draw);
    }
};

class CScroll : public CSkin {
public:
    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_SCROLL_MSG_GET_METRICS, [](CtlScrollMetrics& metrics) {
            metrics = {MARK_SIZE, MARK_SIZE};
        });
    }

private:
    HGrModel Draw(const FrameMsgDrawElement& draw) override {
        const bool isHorizontal = HasStyle(CTL_SCROLL_STYLE_HORIZONTAL);
        switch (draw.element) {
            case CTL_SCROLL_ELEMENT_NEAR_BUTTON: return Mark(draw.rect, isHorizontal ? LEFT : UP, draw.layer);
            case CTL_SCROLL_ELEMENT_FAR_BUTTON:
                return Mark(draw.rect, isHorizontal ? RIGHT : DOWN, draw.layer);
            case CTL_SCROLL_ELEMENT_TRACK: return Well(draw);
            case CTL_SCROLL_ELEMENT_THUMB: return Face(draw);
            default: return nullptr;
        }
    }
};

class CItem : public CSkin {
public:
    void OnMessage(FrameMsg& msg) override {
        OnText(msg, CTL_TEXTSEL_MSG_DRAW_TEXT, INK);
        OnText(msg, CTL_TEXTSEL_MSG_DRAW_NUMBER, GOLD);
        msg.On(CTL_TEXTSEL_MSG_DRAW_BACKGROUND, [&](const FrameMsgUpdateContent& update) {
            Stop();
            const bool isSelected = CtlTextSelectableIsSelected(m_frame);
            if (update.HasLayer(FRAME_CONTENT_BACKGROUND) && (isSelected || FrameHasMouseFocus(m_frame)))
                FrameAddColor(m_frame, update.frameRect, isSelected ? SELECTED : SHINE,
                              FRAME_CONTENT_BACKGROUND);
        });
    }
};

template <bool HAS_WELL>
class TView : public std::conditional_t<HAS_WELL, CField, CSkin> {
public:
    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_VIEW_MSG_GET_SCROLL_CLASS, [](FrameRecipe& skin) { skin = SkinProc<CScroll>(); });
    }
};

// Some controls ask for whole recipes, not for a class to put on top.
template <const auto& PROC, class Skin, class Param>
class TOver final : public Skin {
public:
    static FrameRecipe Base(const Param& param) { return PROC(param); }
};
template <const auto& PROC, class Skin, class Param = FrameNothing>
constexpr const TFrameProc<Param>& OverProc = SkinProc<TOver<PROC, Skin, Param>, Param>;

class CCandidates : public CSkin {
public:
    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_IMECAND_MSG_GET_METRICS, [](CtlImeCandMetrics& metrics) {
            metrics.next = OverProc<CtlImeCandNextBtnProc, CButton>();
            metrics.prev = OverProc<CtlImeCandPrevBtnProc, CButton>();
            metrics.item = OverProc<CtlImeCandItemProc, CItem>();
            metrics.scroll = OverProc<CtlScrollProc, CScroll>();
        });
    }
    void OnFrameGetInsets(FrameInsets& insets) override { SetInsets(insets, {4, 4, 4, 4}); }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        Stop();
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            Well({0, 0, update.frameRect, FRAME_CONTENT_BACKGROUND});
    }
};

class CReading : public CField {
public:
    void OnMessage(FrameMsg& msg) override { OnText(msg, CTL_IMEREADING_MSG_DRAW_TEXT, INK); }
};

class CEdit final : public CField {
public:
    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_EDIT_MSG_DRAW_TEXT, [&](const FrameTextRequest& request) {
            AddText(request, CtlEditGetTextLength(m_frame) ? INK : FAINT);
        });
        msg.On(CTL_EDIT_MSG_GET_CAPS_WARNING, [](CtlEditCapsWarning& warning) {
            warning = {CodedString(TextEncodeId(TEXT_SAMPLE_CAPS_LOCK)), SkinProc<CField>()};
        });
        msg.On(CTL_EDIT_MSG_GET_CHILD_CLASSES, [](CtlEditChildClasses& classes) {
            classes.candidates = OverProc<CtlImeCandProc, CCandidates>();
            classes.reading = OverProc<CtlImeReadingProc, CReading>();
        });
        msg.On(CTL_EDIT_AUTOCOMPLETE_MSG_GET_METRICS, [](CtlEditAutoCompleteMetrics& metrics) {
            metrics.item = &OverProc<CtlTextSelectableProc, CItem, CodedString>;
            metrics.list = &OverProc<CtlViewProc, TView<true>, CtlViewPart>;
        });
    }

private:
    HGrModel Draw(const FrameMsgDrawElement& draw) override {
        if (draw.element == CTL_EDIT_ELEMENT_CARET) return Fill(draw, GOLD);
        if (draw.element == CTL_EDIT_ELEMENT_IME_MODE) return Mark(draw.rect, RADIO_CHECKED, draw.layer);
        return CField::Draw(draw);
    }
};

class CList : public CField {
public:
    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_LIST_MSG_GET_METRICS, [](CtlListMetrics& metrics) {
            metrics = {SkinProc<CScroll>(), {2, 2, 2, 2}, 3, 4};
        });
        OnText(msg, CTL_LIST_MSG_DRAW_TEXT, INK);
        OnText(msg, CTL_LIST_MSG_DRAW_DISABLED_TEXT, FAINT);
        OnText(msg, CTL_LIST_MSG_DRAW_SELECTED_TEXT, BRIGHT);
    }

private:
    HGrModel Draw(const FrameMsgDrawElement& draw) override {
        return draw.element == CTL_LIST_ELEMENT_SELECTION ? Fill(draw, SELECTED) : Well(draw);
    }
};

class CDropList final : public CSkin {
public:
    void OnFrameGetInsets(FrameInsets& insets) override { SetInsets(insets, {6, 4, 24, 4}); }
    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_DROPLIST_MSG_GET_PLACEMENT, [](CtlDropListPlacement& placement) {
            placement = {OverProc<CtlListProc, CList, CtlListCreate>(), {.below = 1, .above = -1}};
        });
        OnText(msg, CTL_DROPLIST_MSG_DRAW_TEXT, FrameHasFocus(m_frame) ? GOLD : INK);
    }

private:
    HGrModel Draw(const FrameMsgDrawElement& draw) override {
        const RectF& rect = draw.rect;
        Mark({rect.x1 - rect.Height(), rect.y0, rect.x1, rect.y1}, CtlDropListIsOpen(m_frame) ? UP : DOWN,
             FRAME_CONTENT_DECORATION);
        return Well(draw);
    }
};

class CSlider final : public CSkin {
public:
    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_SLIDER_MSG_GET_METRICS, [](CtlSliderMetrics& metrics) {
            metrics = {4, {MARK_SIZE, MARK_SIZE}};
        });
    }

private:
    HGrModel Draw(const FrameMsgDrawElement& draw) override {
        if (draw.element == CTL_SLIDER_ELEMENT_TRACK)
            return Fill(draw, FrameHasFocus(m_frame) ? FOCUS : FAINT);
        return draw.element == CTL_SLIDER_ELEMENT_THUMB
                   ? Mark(draw.rect, FrameIsEnabled(m_frame) ? RADIO_CHECKED : RADIO, draw.layer)
                   : nullptr;
    }
};

class CProgress final : public CSkin {
public:
    void OnMessage(FrameMsg& msg) override { OnText(msg, CTL_PROGRESS_MSG_DRAW_TEXT, BRIGHT); }

private:
    HGrModel Draw(const FrameMsgDrawElement& draw) override {
        if (draw.element == FRAME_ELEMENT_BACKGROUND) return Well(draw);
        const RectF inside = Shrink(draw.rect, 3);
        return FrameAddColor(m_frame, {inside.x0, inside.y0, std::max(inside.x0, inside.x1), inside.y1},
                             SELECTED, draw.layer);
    }
};

class CPages final : public CSkin {
public:
    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_PAGE_MSG_GET_METRICS, [](bool, CtlPageMetrics& metrics) {
            metrics = {.pageSkin = {},
                       .tabSkin = SkinProc<CButton>(),
                       .leftMargin = 4,
                       .tabGap = 0,
                       .tabHeight = 26,
                       .minTabWidth = 70};
        });
    }
};

class CMessageBox final : public CSkin {
public:
    static FrameRecipe Base(const CodedString& text) { return DlgMsgProc(text); }

    void OnFrameGetInsets(FrameInsets& insets) override { SetInsets(insets, {20, 20, 20, 44}); }
    void OnMessage(FrameMsg& msg) override {
        msg.On(DLG_MSG_GET_CLASSES, [](DlgMsgClasses& classes) {
            classes = {SkinProc<CButton>(), SkinProc<TView<false>>()};
        });
    }

private:
    HGrModel Draw(const FrameMsgDrawElement& draw) override {
        return FrameAddArtFrame(m_frame, draw.rect, PICTURE_SAMPLE_WINDOW, draw.layer);
    }
};

constexpr std::pair<const FrameProc*, const TFrameProc<>*> SKINS[] = {
    {&CtlBtnProc, &SkinProc<CButton>},          {&CtlScrollProc, &SkinProc<CScroll>},
    {&CtlTextSelectableProc, &SkinProc<CItem>}, {&CtlViewProc, &SkinProc<TView<true>>},
    {&CtlEditProc, &SkinProc<CEdit>},           {&CtlListProc, &SkinProc<CList>},
    {&CtlDropListProc, &SkinProc<CDropList>},   {&CtlSliderProc, &SkinProc<CSlider>},
    {&CtlProgressProc, &SkinProc<CProgress>},   {&CtlPageProc, &SkinProc<CPages>},
};

struct Icons {
    static constexpr PictureAsset ART = PICTURE_SAMPLE_ICONS;
    HFrameImageList list =
        FrameImageListCreateFromArt({}, ART.GetCellDims(), ART.dims, ART, ART.cells.x* ART.cells.y);
};

}  // namespace

constinit const TFrameProc<CodedString> SampleMsgProc = FrameProcOf<CMessageBox>("SampleMsg");

void SampleSkinApply(FrameId frame) {
    for (const auto& [kind, skin] : SKINS)
        if (FrameHasClass(frame, *kind) && !FrameHasClass(frame, *skin)) FrameAddClass(frame, (*skin)());
    for (const FrameId child : CtlGetChildren(frame)) SampleSkinApply(child);
}

const HFrameImageList& SampleSkinGetIcons() { return FrameGetShared<Icons>().list; }
