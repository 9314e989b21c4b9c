// The controls: every kind in every state, a page of markup, and the message box.
#include "Base/Os/Window/InputQueue.h"
#include "Engine/Controls/Basic/CtlBtn.h"
#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Controls/Basic/CtlText.h"
#include "Engine/Controls/Basic/CtlTextBtn.h"
#include "Engine/Controls/Edit/CtlEditAutoComplete.h"
#include "Engine/Controls/List/CtlDropList.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Controls/Page/CtlPage.h"
#include "Engine/Controls/Value/CtlProgress.h"
#include "Engine/Controls/Value/CtlSlider.h"
#include "Engine/Dialog/DlgMsg.h"
#include "Engine/Frame/IFrame.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Sandbox/Content/Sample/Assets.h"
#include "Tests/Gallery/ControlSheet.h"
#include "Tests/Gallery/SampleFrames.h"
#include "Tests/SampleUi/SampleDlg.h"
#include "Tests/SampleUi/SampleSkin.h"
#include "Vq/Const/ConstTxtStyle.h"
#include "Vq/Ui/ControlArt/UiControlArt.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"

namespace {

FrameId OpenWindow(std::u16string title, float left, float width, const FrameRecipe& body = {},
                   uint32_t styles = 0) {
    const FrameId window = Put({}, GALLERY_UI_SIZE.y, {left, 12}, {width, GALLERY_UI_SIZE.y - 16},
                               UiCtlDlgProc().WithFlags(UI_CTL_DLG_TITLE));
    FrameSetTitle(window, Literal(title));
    return FrameCreate(window, styles | FRAME_STYLE_FILL_PARENT, 0, body);
}

// There is one pointer and one focus. So they visit each control in turn, and this keeps it from hearing that
// they have gone on.
class CFrozen final : public CFrameClass {
public:
    void OnMessage(FrameMsg& msg) override {
        if (msg.Is(FRAME_MSG_MOUSE_FOCUS) || msg.Is(FRAME_MSG_FOCUS) || msg.Is(FRAME_MSG_MOUSE_UP) ||
            msg.Is(FRAME_MSG_MOUSE_MOVE))
            Stop();
    }
};
constinit const TFrameProc<> FrozenProc = FrameProcOf<CFrozen>("Frozen");

void PostMouse(TInput<InputMouse> input, FrameId over, uint32_t buttons) {
    const auto [x, y] = FrameNormalizePoint(FrameConvertPoint(over, FrameGetClientSize(over) * 0.5f, {}));
    InputPost(input, {input.id == INPUT_MOUSE_MOVE.id ? BUTTONS : MOUSE_LEFT, 0, x, y, buttons, 0});
}

class CSheet {
    static constexpr float HEIGHT = 504, CELL_WIDTH = 120, PITCH = 33;
    enum EState { NORMAL, HOVERED, PUSHED, CHECKED, DISABLED, FOCUSED };

public:
    explicit CSheet(bool isSkinned)
        : m_isSkinned(isSkinned),
          m_body(OpenWindow(isSkinned ? u"In the skin" : u"Plain", 4, GALLERY_UI_SIZE.x - 8)) {}

    GalleryScene Create() {
        float left = 0;
        for (const char16_t* state : {u"normal", u"hovered", u"pushed", u"checked", u"disabled", u"focused"})
            FrameSetTextStyle(Add({std::exchange(left, left + CELL_WIDTH + 10), 0}, {CELL_WIDTH, 20},
                                  CtlTextProc(Literal(state)), CTLTEXT_STYLE_CENTER),
                              TEXT_STYLE_DEEMPHASIS);
        AddStates();
        AddLargeOnes();
        if (m_isSkinned) SampleSkinApply(m_body);
        return Play(m_steps);
    }

private:
    using Change = std::function<void(FrameId)>;

    FrameId Add(Coord2f corner, Coord2f size, const FrameRecipe& recipe, uint32_t styles = 0) const {
        return Put(m_body, HEIGHT, corner, size, recipe, styles);
    }

    void AddRow(float height, const FrameRecipe& recipe, uint32_t styles, const Change& check,
                const Change& prepare = nullptr) {
        for (const EState state : {NORMAL, HOVERED, PUSHED, CHECKED, DISABLED, FOCUSED}) {
            if (state == PUSHED && recipe.GetProc() == &CtlDropListProc) continue;
            const FrameId frame =
                Add({static_cast<float>(state) * (CELL_WIDTH + 10), m_top + (PITCH - height) / 2},
                    {CELL_WIDTH, height}, recipe, styles);
            if (prepare) prepare(frame);
            if (state == CHECKED) check(frame);
            if (state == DISABLED) FrameEnable(frame, false);
            if (state == HOVERED || state == PUSHED || state == FOCUSED) Visit(frame, state);
        }
        m_top += PITCH;
    }

    void Visit(FrameId frame, EState state) {
        m_steps.Add([=, leave = m_leave, body = m_body] {
            if (leave) leave();
            if (state == FOCUSED) FrameSetFocus(frame);
            PostMouse(INPUT_MOUSE_MOVE, state == FOCUSED ? FrameGetChild(body, 0) : frame, 0);
            if (state == PUSHED) PostMouse(INPUT_MOUSE_DOWN, frame, 1);
        });
        m_leave = [=] {
            FrameAddClass(frame, FrozenProc());
            if (state == PUSHED) PostMouse(INPUT_MOUSE_UP, frame, 0);
        };
    }

    void AddStates() {
        const Change check = [](FrameId button) { CtlBtnSetChecked(button, true); };
        AddRow(m_isSkinned ? 36 : 28, CtlBtnProc(Literal(u"_Set out")), CTL_BTN_STYLE_PUSH_LIKE, check);
        AddRow(24, CtlBtnProc(Literal(u"_Check box")), CTL_BTN_STYLE_CHECK, check);
        AddRow(24, CtlBtnProc(Literal(u"_Radio button")), CTL_BTN_STYLE_RADIO | CTL_BTN_STYLE_GROUP, check);
        AddRow(20, CtlTextBtnProc(Literal(u"Text button")), 0,
               [](FrameId link) { CtlTextBtnSetColor(link, 0xFFB38AEC); });
        AddRow(20, CtlTextSelectableProc(Literal(u"Selectable")), 0, CtlItemSelect,
               [](FrameId item) { CtlTextSelectableSetNumber(item, 3, 16); });
        AddRow(
            26, CtlEditProc(), 0,
            [](FrameId edit) {
                CtlEditSetCharAttributes(edit, std::array{0u, 0u, 0u, 0u, 1u, 1u, 1u, 1u});
            },
            [](FrameId edit) { CtlEditSetText(edit, u"Old Mlil"); });
        AddRow(
            26, CtlEditProc(), CTL_EDIT_STYLE_PASSWORD,
            [](FrameId edit) { CtlEditSetText(edit, u"salt road"); },
            [](FrameId edit) { CtlEditSetHint(edit, Literal(u"Password")); });
        AddRow(
            m_isSkinned ? 32 : 20, CtlSliderProc({0, 10}), 0,
            [](FrameId slider) { CtlSliderSetValue(slider, 10); },
            [](FrameId slider) { CtlSliderSetValue(slider, 5); });
        AddRow(
            16, CtlScrollProc(), CTL_SCROLL_STYLE_HORIZONTAL, [](FrameId bar) { CtlScrollSetPos(bar, 8); },
            [](FrameId bar) {
                CtlScrollSetRange(bar, {0, 8});
                CtlScrollSetPos(bar, 4);
            });
        AddRow(
            22, CtlProgressProc(), CTL_PROGRESS_STYLE_TEXT_PERCENT,
            [](FrameId bar) { CtlProgressSetCurr(bar, 100); },
            [](FrameId bar) { CtlProgressSetCurr(bar, 60); });
        const TArray<CodedString> ways = {CodedString(Literal(u"On foot")), CodedString(Literal(u"By boat")),
                                          CodedString(Literal(u"By cart"))};
        AddRow(
            m_isSkinned ? 36 : 24, CtlDropListProc(ways), 0, [&](FrameId drop) { m_drop = drop; },
            [](FrameId drop) { CtlDropListAddDisabledItem(drop, Literal(u"By air")); });
    }

    void AddLargeOnes() {
        constexpr float left = 800, width = 305;
        for (const uint32_t page : {0, 1}) {
            const FrameId pages = Add({left, 150 * static_cast<float>(page)}, {width, 140}, CtlPageProc());
            if (m_isSkinned) SampleSkinApply(pages);
            SampleDlgAddPages(pages);
            CtlListSelect(CtlPageGetPage(pages, 0), 2);
            CtlPageShowPage(pages, page);
        }
        CtlEditSetText(Add({left, 300}, {width, 66}, CtlEditProc(), CTL_EDIT_STYLE_MULTILINE),
                       u"The ferryman would not cross before dawn. We made camp under the old beacon, and "
                       u"counted what was left in the packs.\nTomorrow we look for the road.");

        Add({0, 430}, {64, 64}, CtlImageListProc({SampleSkinGetIcons(), 0}));
        const FrameImage shield = FrameImageListGetImage(SampleSkinGetIcons(), 1);
        float x = 0;
        for (const uint32_t styles : {0u, CTL_IMG_STYLE_FIT, CTL_IMG_STYLE_COVER})
            Add({x += 76, 442}, {72, 40},
                CtlImgProc({shield.material, {64, 64}, shield.texSize, shield.texPosition}), styles);

        const FrameId composing = Add({left, 376}, {width, 26}, CtlEditProc(), CTL_EDIT_STYLE_ENABLE_IME);
        m_steps.Add([=, leave = m_leave, drop = m_drop] {
            leave();
            FrameSetFocus(composing);
            CtlDropListOpen(drop);
            InputPost(INPUT_IME_MODE, {0, 1, IME_LANG_OTHER});
            InputPost(INPUT_IME_COMPOSITION,
                      {5,
                       5,
                       1,
                       0,
                       u"灯台のした",
                       {{0, 2, IME_ATTRIBUTE_TARGET_CONVERTED}, {2, 5, IME_ATTRIBUTE_INPUT}}});
            InputPost(INPUT_IME_CANDIDATES_OPEN,
                      {1, 9, 1, 0, 0, 4, {u"灯台", u"燈台", u"東大", u"とうだい"}});
        });
    }

    const bool m_isSkinned;
    const FrameId m_body;
    float m_top = 22;
    FrameId m_drop;
    TArray<std::function<void()>> m_steps;
    std::function<void()> m_leave;
};

// A modal frame stands in the middle of the screen, where there is room for only one.
void MakeModeless(FrameId box) {
    Frame& frame = *IFrameFind(box);
    frame.styles &= ~FRAME_STYLE_MODAL;
    frame.content.dim = nullptr;
}

}  // namespace

GALLERY_FRAMES_SCENE(ControlsPlain, 96) {
    SampleFramesStart();
    return CSheet(false).Create();
}

GALLERY_FRAMES_SCENE(ControlsSkinned, 96) {
    SampleFramesStart();
    return CSheet(true).Create();
}

GALLERY_FRAMES_SCENE(ControlsMarkup, 96) {
    SampleFramesStart();
    UiControlArtDefine();
    const FilePath images[] = {PICTURE_SAMPLE_ICONS};
    float left = 4;
    for (const float width : {244, 360, 540}) {
        const FrameId view = OpenWindow(u"Journal", std::exchange(left, left + width), width,
                                        CtlViewProc({0, CtlTextMlProc()}), CTL_VIEW_STYLE_SCROLL_ON_RIGHT);
        SampleSkinApply(view);
        CtlTextMlSetCodedTextImages(view, TextEncodeId(TEXT_SAMPLE_MARKUP), images);
    }
    return Play();
}

GALLERY_FRAMES_SCENE(ControlsMessageBoxes, 96) {
    SampleFramesStart();
    UiControlArtDefine();
    const std::tuple<uint32_t, const char16_t*, Coord2f> boxes[] = {
        {DLG_MSG_STYLE_BTN_OK | DLG_MSG_STYLE_ICON_INFO,
         u"The ferry leaves at dawn. <a=1>See the timetable</a>.",
         {110, 320}},
        {DLG_MSG_STYLE_OK_CANCEL | DLG_MSG_STYLE_ICON_ERROR,
         u"The road is <c=@Warning>flooded</c>, and your party can't go on. Turn back to the last camp?",
         {600, 320}},
        {DLG_MSG_STYLE_YES_NO | DLG_MSG_STYLE_ICON_WARNING | DLG_MSG_STYLE_BTN_CHECK,
         u"<b>Break camp?</b><brx>What you leave behind here stays here.",
         {110, 50}},
        {DLG_MSG_STYLE_YES_NO_CANCEL, u"Keep the changes to your route?", {600, 50}},
    };
    for (const auto& [styles, text, corner] : boxes) {
        const FrameId box = FrameCreate({}, styles, 0, SampleMsgProc(Literal(TextMarkup(text))));
        MakeModeless(box);
        FrameSetPos(box, corner);
        DlgMsgSetOkText(box, TextEncodeId(TEXT_SAMPLE_OK));
        DlgMsgSetCancelText(box, TextEncodeId(TEXT_SAMPLE_CANCEL));
        DlgMsgSetYesText(box, TextEncodeId(TEXT_SAMPLE_YES));
        DlgMsgSetNoText(box, TextEncodeId(TEXT_SAMPLE_NO));
        DlgMsgSetCheckText(box, TextEncodeId(TEXT_SAMPLE_REMEMBER));
    }
    return Play();
}
