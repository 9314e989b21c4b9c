#include "Tests/SampleUi/SampleDlg.h"

#include "Engine/Controls/Basic/CtlBtn.h"
#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Controls/Basic/CtlText.h"
#include "Engine/Controls/Basic/CtlTextBtn.h"
#include "Engine/Controls/CtlLayout.h"
#include "Engine/Controls/Edit/CtlEditAutoComplete.h"
#include "Engine/Controls/List/CtlDropList.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Controls/Page/CtlPage.h"
#include "Engine/Controls/Scroll/CtlFrameList.h"
#include "Engine/Controls/Value/CtlProgress.h"
#include "Engine/Controls/Value/CtlSlider.h"
#include "Engine/Dialog/DlgMsg.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Sandbox/Content/Sample/Assets.h"
#include "Tests/SampleUi/SampleSkin.h"

namespace {

enum : uint32_t { PAGE_GOODS, PAGE_CAMPS };
// In the order of their icons.
constexpr TextId GOODS[] = {TEXT_SAMPLE_WINTERFANG, TEXT_SAMPLE_SHIELD, TEXT_SAMPLE_AXE};

CodedString Literal(std::u16string_view text) { return CodedString(TextEncodeId(TEXT_ID_LITERAL, text)); }

class CSampleDlg final : public CtlInstance {
    // In the order of Tab.
    enum : uint32_t {
        ICON,
        TITLE,
        NAME,
        PASSWORD,
        GUIDE,
        NOTES,
        REMEMBER,
        ON_FOOT,
        BY_BOAT,
        GIFT,
        DAYS,
        WAY,
        PAGES,
        RULES,
        HELP,
        OK,
        CANCEL,
        MESSAGE
    };

public:
    static FrameRecipe Base() { return CtlDefDlgProc(); }

    void OnFrameCreate(bool isSkinned) {
        Add(ICON, CtlImageListProc({SampleSkinGetIcons(), 1}));
        Add(TITLE, CtlTextProc(TextEncodeId(TEXT_SAMPLE_READY)));
        CreateEditBoxes();
        CreateChoices();
        const FrameId pages = Add(PAGES, CtlPageProc(), 0, u"pages");
        if (isSkinned) SampleSkinApply(pages);
        SampleDlgAddPages(pages);
        Add(RULES, CtlTextMlProc(TextEncodeId(TEXT_SAMPLE_RULES)));
        Add(HELP, CtlTextBtnProc(TextEncodeId(TEXT_SAMPLE_HELP)), CTL_STYLE_FOCUSABLE, u"help");
        Add(OK, CtlBtnProc(TextEncodeId(TEXT_SAMPLE_OK)),
            CTL_STYLE_FOCUSABLE | CTL_BTN_STYLE_PUSH_LIKE | CTL_BTN_STYLE_WIDTH_4_5, u"ok");
        Add(CANCEL, CtlBtnProc(TextEncodeId(TEXT_SAMPLE_CANCEL)),
            CTL_BTN_STYLE_CANCEL | CTL_BTN_STYLE_PUSH_LIKE | CTL_BTN_STYLE_WIDTH_4_5);
        if (isSkinned) SampleSkinApply(m_frame);

        // Buttons, edit boxes and drop lists see to this themselves.
        for (const FrameId target : {Child(DAYS), CtlPageGetPage(pages, PAGE_GOODS), Child(HELP)})
            FrameSetGamepadFlags(target, FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_SNAP, 0);
        FrameSetFocus(Child(NAME));
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_DIALOG, 0);
        FrameGamepadRegister(m_frame);
    }

    void BuildLayout(Ui::CLayout& layout) override {
        constexpr FrameInsets gap = {4, 4, 4, 4};
        constexpr float width = 220;
        const auto add = [&](uint32_t code, float height = 0) {
            layout.AddChild(code).SetDims({width, height}, DIMS_EXACT).SetSpacing(gap);
        };
        layout.Row(PLACE_LEFT, PLACE_TOP, [&] {
            layout.Column(PLACE_LEFT, PLACE_TOP, [&] {
                layout.Row(PLACE_LEFT, PLACE_TOP, [&] {
                    layout.AddChild(ICON).SetDims({32, 32}, DIMS_EXACT).SetSpacing(gap);
                    layout.AddChild(TITLE, PLACE_LEFT, PLACE_CENTER);
                });
                for (const uint32_t code : {NAME, PASSWORD, GUIDE}) add(code);
                add(NOTES, 70);
                for (const uint32_t code : {REMEMBER, ON_FOOT, BY_BOAT}) add(code);
            });
            layout.Column(PLACE_LEFT, PLACE_TOP, [&] {
                for (const uint32_t code : {GIFT, DAYS, WAY}) add(code);
                add(PAGES, 130);
                add(RULES);
                layout.AddChild(HELP).SetSpacing(gap);
                layout.Row(PLACE_RIGHT, PLACE_TOP, [&] {
                    for (const uint32_t code : {OK, CANCEL}) layout.AddChild(code).SetSpacing(gap);
                });
            });
        });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(DAYS, CTL_SLIDER_NOTIFY_CHANGED,
                  [&](int32_t days) { CtlProgressSetPercent(Child(WAY), static_cast<uint32_t>(10 * days)); });
        notify.On(HELP, CTL_TEXTBTN_NOTIFY_CLICKED, [&] { m_wasHelped = true; });
        notify.On(OK, CTL_BTN_NOTIFY_CLICKED,
                  [&] { FrameNotify(m_frame, SAMPLE_DLG_NOTIFY_BOOKED, Read()); });
        notify.On(CANCEL, CTL_BTN_NOTIFY_CLICKED, [&] { CtlEditSetText(Child(NOTES), {}); });
        notify.On(RULES, CTL_TEXTML_NOTIFY_LINK, [&] {
            DlgMsgSetOkText(Create(MESSAGE, SampleMsgProc(TextEncodeId(TEXT_SAMPLE_RULES)),
                                   DLG_MSG_STYLE_BTN_OK | DLG_MSG_STYLE_ICON_INFO),
                            TextEncodeId(TEXT_SAMPLE_OK));
        });
    }

private:
    FrameId Add(uint32_t code, const FrameRecipe& recipe, uint32_t styles = 0,
                std::u16string_view name = {}) const {
        return Create(code, recipe, styles | FRAME_STYLE_MEASURED, name);
    }

    void CreateEditBoxes() const {
        Add(NAME, CtlEditProc(),
            CTL_EDIT_STYLE_ALPHA | CTL_EDIT_STYLE_MULTIWORD | CTL_EDIT_STYLE_CAPITALIZE |
                CTL_EDIT_STYLE_ENABLE_IME,
            u"name");
        CtlEditSetMaxLength(Child(NAME), 20);
        Add(PASSWORD, CtlEditProc(), CTL_EDIT_STYLE_PASSWORD, u"password");
        const CodedString guides[] = {Literal(u"Maren"), Literal(u"Marsh Warden"), Literal(u"Odo")};
        CtlEditAutoCompleteSetCandidates(Add(GUIDE, CtlEditAutoCompleteProc(), 0, u"guide"), guides);
        CtlEditSetHint(
            Add(NOTES, CtlEditProc(), CTL_EDIT_STYLE_MULTILINE | CTL_EDIT_STYLE_ENABLE_IME, u"notes"),
            TextEncodeId(TEXT_SAMPLE_HELP));
    }

    void CreateChoices() const {
        constexpr uint32_t radio = CTL_STYLE_FOCUSABLE | CTL_BTN_STYLE_RADIO;
        Add(REMEMBER, CtlBtnProc(TextEncodeId(TEXT_SAMPLE_REMEMBER)),
            CTL_STYLE_FOCUSABLE | CTL_BTN_STYLE_CHECK, u"remember");
        CtlBtnSetChecked(
            Add(ON_FOOT, CtlBtnProc(TextEncodeId(TEXT_SAMPLE_ON_FOOT)), radio | CTL_BTN_STYLE_GROUP), true);
        Add(BY_BOAT, CtlBtnProc(TextEncodeId(TEXT_SAMPLE_BY_BOAT)), radio, u"byBoat");
        TArray<CodedString> gifts;
        for (const TextId text : GOODS) gifts.Emplace(TextEncodeId(text));
        Add(GIFT, CtlDropListProc(gifts), CTL_STYLE_FOCUSABLE, u"gift");
        Add(DAYS, CtlSliderProc({0, 10}), CTL_STYLE_FOCUSABLE, u"days");
        Add(WAY, CtlProgressProc(), CTL_PROGRESS_STYLE_TEXT_PERCENT);
    }

    SampleJourney Read() const {
        return {.name = CtlEditGetText(Child(NAME)),
                .password = CtlEditGetText(Child(PASSWORD)),
                .guide = CtlEditGetText(Child(GUIDE)),
                .notes = CtlEditGetText(Child(NOTES)),
                .remember = CtlBtnIsChecked(Child(REMEMBER)),
                .byBoat = CtlBtnIsChecked(Child(BY_BOAT)),
                .help = m_wasHelped,
                .gift = CtlDropListGetSelection(Child(GIFT)),
                .goods = CtlListGetSelection(CtlPageGetPage(Child(PAGES), PAGE_GOODS)),
                .days = CtlSliderGetValue(Child(DAYS)),
                .page = CtlPageGetCurrent(Child(PAGES))};
    }

    bool m_wasHelped = false;
};

}  // namespace

constinit const TFrameProc<bool> SampleDlgProc = FrameProcOf<CSampleDlg>("SampleDlg");

void SampleDlgAddPages(FrameId pages) {
    constexpr uint32_t rowCount = 12;
    const CtlListCreate columns = {{0.7f}, {{.text = Literal(u"Item")}, {.text = Literal(u"Gold")}}};
    const FrameId goods =
        CtlPageAddPage(pages, Literal(u"_Goods"), CTL_STYLE_FOCUSABLE | CTL_LIST_STYLE_HEADER, PAGE_GOODS,
                       CtlListProc(columns));
    CtlListSetImageList(goods, SampleSkinGetIcons());
    const FrameId camps =
        CtlPageAddPage(pages, Literal(u"_Camps"), CTL_VIEW_STYLE_SCROLL_ON_RIGHT, PAGE_CAMPS,
                       CtlViewProc({CTL_FRAMELIST_STYLE_SELECT_FIRST, CtlFrameListSelectProc()}));
    for (uint32_t row = 0; row < rowCount; ++row) {
        const auto kind = static_cast<uint32_t>(row % std::size(GOODS));
        CtlListInsertRow(goods, {{.text = CodedString(TextEncodeId(GOODS[kind])), .images = TArray{kind}},
                                 {.text = CodedString(TextEncodeId(TEXT_ID_NUMBER, 15 + 20 * row))}});
        CtlFrameListAddItem(camps, 0, row,
                            CtlTextSelectableProc(Literal(StrPrintf(u"Camp at milestone %u", 4 * row + 3))));
    }
}
