#include "Engine/Controls/Basic/CtlTextSelectable.h"

#include "Base/Rtl/Str.h"
#include "Engine/Frame/Input/FrameMouse.h"

namespace {

class CCtlTextSelectable final : public CFrameClass {
public:
    static FrameRecipe Base() { return CtlDefProc(); }

    void OnFrameCreate(const CodedString& text) { m_text.SetCoded(text); }

    void OnFrameEnable(bool enable) override {
        FrameClearContentLayers(m_frame, CTL_TEXT_LAYER);
        if (!enable) GiveUpSelection();
    }

    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (!m_isSelectable || mouse.button != MOUSE_LEFT) return;
        AskForSelection();
        if (!HasStyle(CTL_TEXTSEL_STYLE_ACTIVATE_ON_RELEASE))
            FrameNotify(m_frame, CTL_TEXTSEL_NOTIFY_ACTIVATED, mouse);
    }
    void OnFrameMouseUp(const FrameMsgMouse& mouse) override {
        if (m_isSelectable && mouse.button == MOUSE_LEFT && mouse.isOver &&
            HasStyle(CTL_TEXTSEL_STYLE_ACTIVATE_ON_RELEASE))
            FrameNotify(m_frame, CTL_TEXTSEL_NOTIFY_ACTIVATED, mouse);
    }
    void OnFrameMouseMove(const FrameMsgMouse& mouse) override {
        if (m_isSelectable && mouse.isOver && HasStyle(CTL_TEXTSEL_STYLE_SELECT_ON_HOVER)) AskForSelection();
    }
    void OnFrameMouseFocus(bool) override {
        if (m_isSelectable) FrameClearContent(m_frame);
    }

    void OnFrameGetInsets(FrameInsets& insets) override {
        insets = {.left = 1, .bottom = 0, .right = 1, .top = 2};
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        const float column = m_number.number ? std::min(m_number.columnWidth, available.x) : 0;
        desired = FrameMeasureText(m_frame, m_text.Get(), {column, 0, available.x, available.y},
                                   {GetLayoutFlags()});
        desired.x = std::min(desired.x + column, available.x);
        if (m_number.number || (m_text.Get().empty() && HasStyle(CTL_TEXTSEL_STYLE_SINGLE_LINE)))
            desired.y = std::min(std::max(desired.y, FrameGetFontHeight(m_frame)), available.y);
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_TEXT)) RequestTexts(update.frameRect);
        FrameSendMsg(m_frame, CTL_TEXTSEL_MSG_DRAW_BACKGROUND, update);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(FRAME_MSG_TEXT_STYLE, [&] { CtlInvalidate(m_frame, CTL_TEXT_LAYER); });
        msg.On(CTL_ITEM_MSG_DESELECT, [&] { SetSelected(false); });
        msg.On(CTL_ITEM_MSG_SELECT, [&] { SetSelected(true); });
        msg.On(CTL_TEXTSEL_MSG_GET_NUMBER, [&](CtlTextSelectableNumber& reply) { reply = m_number; });
        msg.On(CTL_TEXTSEL_MSG_IS_SELECTABLE, [&](bool& reply) { reply = m_isSelectable; });
        msg.On(CTL_TEXTSEL_MSG_IS_SELECTED, [&](bool& reply) { reply = m_isSelected; });
        msg.On(CTL_TEXTSEL_MSG_GET_TEXT, [&](std::u16string& reply) { reply = m_text.Get(); });
        msg.On(CTL_TEXTSEL_MSG_SET_NUMBER, [&](const CtlTextSelectableNumber& number) {
            m_number = number;
            CtlInvalidate(m_frame, CTL_TEXT_LAYER);
        });
        msg.On(CTL_TEXTSEL_MSG_SET_SELECTABLE, [&](bool isSelectable) {
            if (std::exchange(m_isSelectable, isSelectable) != isSelectable) FrameClearContent(m_frame);
            if (!isSelectable) GiveUpSelection();
        });
        msg.On(CTL_TEXTSEL_MSG_SET_CODED_TEXT, [&](CodedView text) {
            if (text.IsEmpty() || text != m_text.GetCoded()) m_text.SetCoded(text);
        });
        msg.On(CTL_TEXTSEL_MSG_SET_TEXT, [&](std::u16string_view text) { m_text.SetPlain(text); });
        for (const auto* draw : {&CTL_TEXTSEL_MSG_DRAW_TEXT, &CTL_TEXTSEL_MSG_DRAW_NUMBER})
            msg.On(*draw, [&](const FrameTextRequest& request) {
                CtlAddText(m_frame, request, FrameIsEnabled(m_frame) ? 0 : CTL_COLOR_DISABLED);
            });
        msg.On(CTL_TEXTSEL_MSG_DRAW_BACKGROUND,
               [&](const FrameMsgUpdateContent& update) { DrawBackground(update); });
    }

private:
    uint32_t GetLayoutFlags() const {
        return HasStyle(CTL_TEXTSEL_STYLE_SINGLE_LINE) ? FRAME_TEXT_SINGLE_LINE : 0u;
    }

    void AskForSelection() const {
        if (!m_isSelected) FrameNotify(m_frame, CTL_ITEM_NOTIFY_WANTS_SELECTION);
    }
    void GiveUpSelection() const {
        if (m_isSelected) FrameNotify(m_frame, CTL_ITEM_NOTIFY_UNSELECTABLE);
    }
    // A list that moves its selection on can't know whether the neighbour is selectable, so that may be.
    void SetSelected(bool isSelected) {
        ASSERT(m_isSelected != isSelected);
        m_isSelected = isSelected;
        FrameClearContent(m_frame);
    }

    void RequestTexts(RectF rect) const {
        if (m_number.number) {
            const RectF column = {rect.x0, rect.y0, std::min(rect.x0 + m_number.columnWidth, rect.x1),
                                  rect.y1};
            FrameSendMsg(m_frame, CTL_TEXTSEL_MSG_DRAW_NUMBER, {StrPrintf(u"%i", *m_number.number), column});
            rect.x0 = column.x1;
        }
        if (!m_text.Get().empty())
            FrameSendMsg(m_frame, CTL_TEXTSEL_MSG_DRAW_TEXT, {m_text.Get(), rect, GetLayoutFlags()});
    }

    void DrawBackground(const FrameMsgUpdateContent& update) const {
        constexpr uint32_t hovered = 0xFF404040, selected = 0xFF808080, both = 0xFF969696;
        const bool isHovered = FrameHasMouseFocus(m_frame);
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND) && m_isSelectable && (m_isSelected || isHovered))
            FrameAddColor(m_frame, update.clientRect,
                          !m_isSelected ? hovered
                          : isHovered   ? both
                                        : selected,
                          FRAME_CONTENT_BACKGROUND);
    }

    CFrameText m_text{m_frame, [this] { CtlInvalidate(m_frame, CTL_TEXT_LAYER); },
                      [this](bool) { FrameNotify(m_frame, CTL_TEXTSEL_NOTIFY_DECODED); }};
    CtlTextSelectableNumber m_number;
    bool m_isSelected = false;
    bool m_isSelectable = true;
};

template <class T>
int Compare(T a, T b) {
    return (a > b) - (a < b);
}

// The number that the text begins with, which it then leaves out.
uint32_t TakeNumber(std::u16string_view& text) {
    const size_t before = text.size();
    const uint32_t number = StrToUnsigned(text, 0).value_or(UINT32_MAX);
    if (text.size() == before) text.remove_prefix(1);
    return number;
}

}  // namespace

constinit const TFrameProc<CodedString> CtlTextSelectableProc =
    FrameProcOf<CCtlTextSelectable>("CtlTextSelectable");

int CtlTextSelectableCompare(std::u16string_view a, std::u16string_view b) {
    const auto first = [](std::u16string_view text) { return text.empty() ? u'\0' : text[0]; };
    const auto isDigit = [](char16_t c) { return c >= u'0' && c <= u'9'; };
    int byNumbers = 0;
    for (;; a.remove_prefix(1), b.remove_prefix(1)) {
        while (isDigit(first(a)) && isDigit(first(b))) {
            if (byNumbers) return byNumbers;
            byNumbers = Compare(TakeNumber(a), TakeNumber(b));
        }
        if (first(a) != first(b)) return Compare(first(a), first(b));
        if (!first(a)) return byNumbers;
    }
}

bool CtlTextSelectableSortAfter(FrameId a, FrameId b) {
    return CtlTextSelectableCompare(CtlTextSelectableGetText(a), CtlTextSelectableGetText(b)) > 0;
}
