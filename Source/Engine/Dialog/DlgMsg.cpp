#include "Engine/Dialog/DlgMsg.h"

#include "Engine/Controls/Basic/CtlBtn.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Controls/Scroll/CtlView.h"
#include "Engine/Frame/Layout/FrameMargins.h"

namespace {

constexpr uint32_t ICON_STYLES =
    DLG_MSG_STYLE_ICON_ERROR | DLG_MSG_STYLE_ICON_WARNING | DLG_MSG_STYLE_ICON_INFO;

constexpr Coord2f LEAST_SIZE = {330, 130};
constexpr float WIDTH = 360, WIDE_WIDTH = 560, EXTRA_WIDTH_FOR_ICON = 40;
constexpr float BUTTON_WIDTH = 120, ICON_LENGTH = 56;
constexpr float GAP = 10, GAP_ABOVE_BUTTONS = 14, GAP_ABOVE_CHECK = 16, GAP_OPPOSITE_ICON = 20;

struct Button {
    uint32_t code;
    const TFrameMsg<CodedView>& setText;
    const TFrameNotify<>& clicked;
};
// From right to left.
constexpr Button BUTTON_ROW[] = {
    {DLG_MSG_CANCEL, DLG_MSG_SET_CANCEL_TEXT, DLG_MSG_NOTIFY_CANCEL},
    {DLG_MSG_OK, DLG_MSG_SET_OK_TEXT, DLG_MSG_NOTIFY_OK},
    {DLG_MSG_NO, DLG_MSG_SET_NO_TEXT, DLG_MSG_NOTIFY_NO},
    {DLG_MSG_YES, DLG_MSG_SET_YES_TEXT, DLG_MSG_NOTIFY_YES},
};

struct Icons {
    enum : uint32_t { INFO, WARNING, ERROR };
    HFrameImageList list;
};

TArray<uint32_t> ChooseButtons(uint32_t styles) {
    const auto has = [&](uint32_t all) { return (styles & all) == all; };
    if (has(DLG_MSG_STYLE_OK_CANCEL)) return {DLG_MSG_OK, DLG_MSG_CANCEL};
    if (has(DLG_MSG_STYLE_YES_NO_CANCEL)) return {DLG_MSG_YES, DLG_MSG_NO, DLG_MSG_CANCEL};
    if (has(DLG_MSG_STYLE_YES_NO)) return {DLG_MSG_YES, DLG_MSG_NO};
    return {has(DLG_MSG_STYLE_BTN_OK) ? DLG_MSG_OK : DLG_MSG_CANCEL};
}

class CDlgMsg final : public CFrameClass {
public:
    static FrameRecipe Base(const CodedString&, uint32_t& styles) {
        styles |= FRAME_STYLE_MODAL | FRAME_STYLE_POPUP;
        return CtlDefDlgProc();
    }

    void OnFrameCreate(const CodedString& text) {
        if (HasStyle(ICON_STYLES)) Create(DLG_MSG_ICON, CtlImgProc(GetIcon()), FRAME_STYLE_MEASURED);
        Create(DLG_MSG_TEXT, CtlViewProc({0, CtlTextMlProc(text)}),
               FRAME_STYLE_MEASURED | CTL_VIEW_STYLE_SCROLL_ON_RIGHT);
        const TArray<uint32_t> codes = ChooseButtons(FrameTestStyles(m_frame, ~0u));
        for (const uint32_t code : codes) {
            const bool isDefault = code == codes[0] && !HasStyle(FRAME_STYLE_LEAVES_KEYS);
            const uint32_t roles =
                (isDefault ? CTL_BTN_STYLE_DEFAULT : 0) | (code == codes.Top() ? CTL_BTN_STYLE_CANCEL : 0);
            Create(code, CtlBtnProc(),
                   FRAME_STYLE_MEASURED | CTL_BTN_STYLE_PUSH_LIKE | CTL_BTN_STYLE_WIDTH_4_5 | roles);
        }
        if (HasStyle(DLG_MSG_STYLE_BTN_CHECK))
            Create(DLG_MSG_CHECK, CtlBtnProc(), FRAME_STYLE_MEASURED | CTL_BTN_STYLE_CHECK);
    }

    void Arrange(CFrameMargins& margins) override {
        // The buttons' row takes no width from what stands above it.
        CFrameMargins row = margins;
        float rowHeight = 0;
        for (const Button& button : BUTTON_ROW) {
            constexpr uint32_t flags = FRAME_MARGINS_RIGHT | FRAME_MARGINS_BOTTOM | FRAME_MARGINS_CONSUME_X;
            rowHeight = std::max(
                rowHeight,
                row.Place(Child(button.code), flags, {.width = FrameAtLeast(BUTTON_WIDTH)}).Height());
        }
        m_rowWidth = row.GetOccupied().x;
        margins.Shrink(rowHeight, FRAME_MARGINS_BOTTOM);

        const FrameId icon = Child(DLG_MSG_ICON), check = Child(DLG_MSG_CHECK);
        margins.Place(icon, FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X,
                      {FrameExactly(ICON_LENGTH), FrameExactly(ICON_LENGTH)});
        if (icon) margins.Shrink(GAP, FRAME_MARGINS_LEFT);
        if (check) margins.Shrink(GAP, FRAME_MARGINS_BOTTOM);
        margins.Place(check, FRAME_MARGINS_LEFT | FRAME_MARGINS_BOTTOM | FRAME_MARGINS_CONSUME_Y);
        margins.Shrink(check ? GAP_ABOVE_CHECK : GAP_ABOVE_BUTTONS, FRAME_MARGINS_BOTTOM);
        margins.Shrink(GAP, FRAME_MARGINS_TOP);
        if (icon) margins.Shrink(GAP_OPPOSITE_ICON, FRAME_MARGINS_RIGHT);
        margins.Place(Child(DLG_MSG_TEXT), FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_Y);
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        const float width = (HasStyle(DLG_MSG_STYLE_WIDE) ? WIDE_WIDTH : WIDTH) +
                            (HasStyle(ICON_STYLES) ? EXTRA_WIDTH_FOR_ICON : 0);
        CFrameClass::OnFrameMeasure({width, available.y}, desired);
        desired = {std::max({desired.x, m_rowWidth, LEAST_SIZE.x}), std::max(desired.y, LEAST_SIZE.y)};
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(DLG_MSG_TEXT, CTL_TEXTML_NOTIFY_LINK, [&](const CtlTextMlClick& click) {
            FrameNotify(m_frame, DLG_MSG_NOTIFY_LINK, click.linkId);
            Close();
        });
        notify.On(DLG_MSG_CHECK, CTL_BTN_NOTIFY_CHECKED,
                  [&] { FrameNotify(m_frame, DLG_MSG_NOTIFY_CHECK, true); });
        notify.On(DLG_MSG_CHECK, CTL_BTN_NOTIFY_UNCHECKED,
                  [&] { FrameNotify(m_frame, DLG_MSG_NOTIFY_CHECK, false); });
        for (const Button& button : BUTTON_ROW)
            notify.On(button.code, CTL_BTN_NOTIFY_CLICKED, [&] {
                FrameNotify(m_frame, button.clicked);
                Close();
            });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(FRAME_MSG_POST_CREATE, [&] { AddSkinClasses(); });
        msg.On(DLG_MSG_IS_CHECKED, [&](bool& isChecked) { isChecked = CtlBtnIsChecked(GetCheckBox()); });
        msg.On(DLG_MSG_SET_CHECKED, [&](bool isChecked) { CtlBtnSetChecked(GetCheckBox(), isChecked); });
        msg.On(DLG_MSG_SET_TEXT, [&](CodedView text) { CtlTextMlSetCodedText(Child(DLG_MSG_TEXT), text); });
        msg.On(DLG_MSG_SET_CHECK_TEXT, [&](CodedView text) { SetCaption(DLG_MSG_CHECK, text); });
        for (const Button& button : BUTTON_ROW)
            msg.On(button.setText, [&](CodedView text) { SetCaption(button.code, text); });
        msg.On(DLG_MSG_SET_ICON, [&](const CtlImgTexture& icon) {
            if (Child(DLG_MSG_ICON)) CtlImgSetTexture(Child(DLG_MSG_ICON), icon);
        });
    }

private:
    CtlImgTexture GetIcon() const {
        const HFrameImageList& list = FrameGetShared<Icons>().list;
        if (!list) return {};
        const FrameImage image =
            FrameImageListGetImage(list, HasStyle(DLG_MSG_STYLE_ICON_ERROR)  ? Icons::ERROR
                                         : HasStyle(DLG_MSG_STYLE_ICON_INFO) ? Icons::INFO
                                                                             : Icons::WARNING);
        return {image.material, FrameImageListGetImageDims(list), image.texSize, image.texPosition};
    }

    FrameId GetCheckBox() const {
        ASSERT(HasStyle(DLG_MSG_STYLE_BTN_CHECK));
        return Child(DLG_MSG_CHECK);
    }

    void AddSkinClasses() const {
        const DlgMsgClasses classes = DlgMsgGetClasses(m_frame);
        for (uint32_t code = DLG_MSG_TEXT; code <= DLG_MSG_YES; ++code) {
            const FrameRecipe& skin = code == DLG_MSG_TEXT ? classes.text : classes.button;
            if (skin && Child(code)) FrameAddClass(Child(code), skin);
        }
    }

    void SetCaption(uint32_t code, CodedView text) const {
        if (Child(code)) CtlBtnSetCodedText(Child(code), text);
    }

    void Close() const {
        if (!HasStyle(DLG_MSG_STYLE_STAY_OPEN)) FrameDestroy(m_frame);
    }

    float m_rowWidth = 0;  // as last measured
};

}  // namespace

constinit const TFrameProc<CodedString> DlgMsgProc = FrameProcOf<CDlgMsg>("DlgMsg");

void DlgMsgInit(const HFrameImageList& icons) {
    ASSERT(icons);
    FrameGetShared<Icons>().list = icons;
}
