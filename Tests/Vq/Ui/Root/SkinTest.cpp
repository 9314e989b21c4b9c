// The skin as a whole. With TESSARINE_PICTURES=1 the sheets are written to Build/Gallery/Sheet*.png.
#include "Engine/Controls/Basic/CtlText.h"
#include "Engine/Controls/CtlLayout.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Text/Assets.h"
#include "Sandbox/Content/Paint/Color.h"
#include "Sandbox/Content/Paint/Png.h"
#include "Tests/Allocations.h"
#include "Tests/NoDriver.h"
#include "Tests/UiTest/UiTest.h"
#include "Vq/Const/ConstChar.h"
#include "Vq/Const/ConstTxtStyle.h"
#include "Vq/Ui/Common/Assets.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiCtlBtn.h"
#include "Vq/Ui/Controls/UiCtlDisplay.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Controls/UiCtlEdit.h"
#include "Vq/Ui/Controls/UiCtlGroupHeader.h"
#include "Vq/Ui/Controls/UiCtlHideUi.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlProgress.h"
#include "Vq/Ui/Controls/UiCtlText.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiCtlUrl.h"

namespace {

CodedString Craft(uint32_t profession) {
    return CodedString(TextEncodeId(ConstCharGetProfessionName(profession)));
}

// Every control in the room that it asks for, so that all follows the fonts and the texts.
class CSheet final : public CtlInstance {
public:
    static FrameRecipe Base() { return UiCtlDlgProc().WithFlags(UI_CTL_DLG_TITLE | UI_CTL_DLG_CLOSE); }

    void OnFrameCreate() {
        FrameSetTitle(m_frame, TextEncodeId(TEXT_OPTIONS));
        AddStates(UiCtlBtnProc(TextEncodeId(TEXT_SUBMIT)), UI_CTL_BTN_STYLE_FACE | CTL_BTN_STYLE_PUSH_LIKE);
        Add(UiCtlBtnProc(TextEncodeId(TEXT_NEXT)), UI_CTL_BTN_STYLE_FACE | CTL_BTN_STYLE_DEFAULT);
        Add(UiCtlBtnProc(TextEncodeId(TEXT_CREATE)), UI_CTL_BTN_STYLE_FACE | UI_CTL_BTN_STYLE_FESTIVE);
        AddStates(UiCtlBtnProc(Craft(1)), CTL_BTN_STYLE_CHECK);
        Add(UiCtlHideUiProc());
        AddStates(UiCtlBtnProc(Craft(2)), CTL_BTN_STYLE_RADIO | CTL_BTN_STYLE_GROUP);
        Add(UiCtlUrlProc(UI_URL_SUPPORT));

        m_rows.Emplace();
        CtlEditSetText(Add(UiCtlEditCaptionProc({0, Craft(3)}), 0, 240), u"Maren of the Marsh");
        Add(UiCtlDropListProc(TArray{Craft(4), Craft(5)}), 0, 170);
        FrameEnable(Add(UiCtlDropListProc(TArray{Craft(6)}), 0, 150), false);
        CtlSliderSetValue(Add(UiCtlSliderProc({0, 10}), 0, 120), 7);

        m_rows.Emplace();
        const auto addBar = [&](const FrameRecipe& recipe) {
            const FrameId bar = Add(recipe, CTL_PROGRESS_STYLE_TEXT_COUNT, 160);
            CtlProgressSetCurr(bar, 60);
            return bar;
        };
        for (const EUiStatSkin skin : {UI_STAT_SKIN_HEALTH, UI_STAT_SKIN_ENERGY}) {
            const FrameId bar = addBar(UiCtlProgressStatProc());
            UiCtlProgressStatSetSkin(bar, skin);
            UiCtlProgressSetRate(bar, skin == UI_STAT_SKIN_HEALTH ? -1 : 2);
        }
        UiCtlProgressActionSetSkin(addBar(UiCtlProgressActionProc()), UI_ACTION_SKIN_AMBER);
        addBar(UiCtlProgressFillProc());

        m_rows.Emplace();
        Add(UiCtlTextProc(Craft(7)));
        UiCtlGroupHeaderSetOpen(Add(UiCtlGroupHeaderProc(Craft(8)), 0, 240), true);
        const FrameId stat = Add(UiCtlStatProc(), 0, 220);
        UiCtlStatSetName(stat, Craft(9));
        UiCtlStatSetNumber(stat, -15);
        Add(UiCtlExpandPlusProc());

        m_rows.Emplace();
        const CodedString story(TextEncodeId(ConstCharGetProfessionDescription(1)));
        Add(UiTipTextProc(story), 0, 220);
        FrameAddClass(Add(CtlTextMlProc(story), 0, 230), UiCtlHintProc().WithFlags(UI_CTL_HINT_CLOSE));
        const FrameId pages = Add(UiCtlTabPageProc(), 0, 240, 150);
        for (const uint32_t page : {0, 1})
            CtlPageAddPage(pages, Craft(page + 1), CTL_VIEW_STYLE_SCROLL_ON_RIGHT, page,
                           UiCtlViewProc({0, CtlTextMlProc(story)}));
    }

    void BuildLayout(Ui::CLayout& layout) override {
        uint32_t code = 0;
        layout.Column(PLACE_LEFT, PLACE_TOP, [&] {
            for (const TArray<Coord2f>& row : m_rows)
                layout.Row(PLACE_LEFT, PLACE_TOP, [&] {
                    for (const Coord2f dims : row)
                        layout.AddChild(code++, PLACE_LEFT, PLACE_CENTER)
                            .SetDims(dims, DIMS_EXACT)
                            .SetSpacing({8, 4, 8, 4});
                });
        });
    }

private:
    // For those that take any room they are given, in units of a font of 16.
    FrameId Add(const FrameRecipe& recipe, uint32_t styles = 0, float width = 0, float height = 0) {
        m_rows.Top().Add(Coord2f{width, height} * (FrameGetFontHeight(m_frame) / 16));
        return Create(m_count++, recipe, styles);
    }
    void AddStates(const FrameRecipe& button, uint32_t styles) {
        m_rows.Emplace();
        Add(button, styles);
        CtlBtnSetChecked(Add(button, styles), true);
        FrameEnable(Add(button, styles), false);
    }

    TArray<TArray<Coord2f>> m_rows;
    uint32_t m_count = 0;
};
constinit const TFrameProc<> SheetProc = FrameProcOf<CSheet>("Sheet");

// The worst that can shine through a window.
class CSnow final : public CFrameClass {
public:
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        FrameAddColor(m_frame, update.frameRect, 0xFFFFFFFF, FRAME_CONTENT_BACKGROUND);
    }
};
constinit const TFrameProc<> SnowProc = FrameProcOf<CSnow>("Snow");

// As WCAG has it.
float GetLuminance(const PaintColor& color) {
    const auto linear = [](float v) {
        return v <= 0.04045f ? v / 12.92f : std::pow((v + 0.055f) / 1.055f, 2.4f);
    };
    return 0.2126f * linear(color.x) + 0.7152f * linear(color.y) + 0.0722f * linear(color.z);
}

// `rect` is in units of a pixel, from the bottom.
float FindBrightest(const CImage& picture, const RectF& rect) {
    const Coord2u dims = picture.GetDims();
    float brightest = 0;
    for (auto y = uint32_t(rect.y0); y < uint32_t(rect.y1); ++y)
        for (auto x = uint32_t(rect.x0); x < uint32_t(rect.x1); ++x) {
            const auto bytes = picture.GetBits().subspan(((dims.y - 1 - y) * dims.x + x) * sizeof(uint32_t));
            brightest = std::max(brightest, GetLuminance(PaintRgb(*ByteCursor(bytes).Read<uint32_t>())));
        }
    return brightest;
}

}  // namespace

TEST(Skin, TheSheetIsCleanAtEverySizeAndScaleAlsoWithLongTexts) {
    const bool takesPictures = std::getenv("TESSARINE_PICTURES");
    // The root keeps the small screen to the smallest scale.
    constexpr std::pair<Coord2u, int32_t> screens[] = {
        {{800, 600}, -1}, {{1920, 1080}, -1}, {{1920, 1080}, 4}};
    for (const auto& [size, scale] : screens)
        for (const bool isLong : {false, true}) {
            UiTest ui({.size = size, .draws = takesPictures});
            FrameSetUiScale(scale);
            if (isLong) ui.LongTexts();
            ui.Open(SheetProc());
            const std::string name =
                StrPrintf("Sheet%u%s%s", size.x, scale < 0 ? "Small" : "Large", isLong ? "Long" : "");
            EXPECT_EQ(ui.Audit(), "") << name;
            if (takesPictures) ASSERT(PngWrite("Build/Gallery/" + name + ".png", ui.Picture()));
        }
}

// But for the faint window, which is meant to be seen through.
TEST(Skin, BodyTextStandsOutOnEveryPanel) {
    UiTest ui({.draws = true});
    const CodedString blank(TextEncodeId(TEXT_ID_EMPTY));
    const struct {
        const char* name;
        FrameRecipe recipe;
        uint32_t styles = 0;
        bool isInWindow = false;
    } panels[] = {
        {"window", UiCtlDlgProc()},
        {"titled window", UiCtlDlgProc().WithFlags(UI_CTL_DLG_TITLE)},
        {"resizable window", UiCtlDlgProc().WithFlags(UI_CTL_DLG_SIZE_X | UI_CTL_DLG_SIZE_Y)},
        {"ornate panel", UiArtPanelProc()},
        {"hint", UiCtlHintProc()},
        {"warning", UiCtlHintProc().WithFlags(UI_CTL_HINT_WARNING)},
        {"notice", UiCtlHintProc().WithFlags(UI_CTL_HINT_NOTICE)},
        {"tip", UiTipTextProc(blank)},
        {"field", UiCtlEditProc(), 0, true},
        {"sunken", UiCtlPanelProc(), 0, true},
        {"raised", UiCtlPanelProc().WithFlags(UI_CTL_PANEL_RAISED), 0, true},
        {"glow", UiCtlPanelProc().WithFlags(UI_CTL_PANEL_GLOW), 0, true},
        {"button", UiCtlBtnProc(blank), UI_CTL_BTN_STYLE_FACE, true},
        {"main button", UiCtlBtnProc(blank), UI_CTL_BTN_STYLE_FACE | CTL_BTN_STYLE_DEFAULT, true},
        {"festive button", UiCtlBtnProc(blank), UI_CTL_BTN_STYLE_FACE | UI_CTL_BTN_STYLE_FESTIVE, true},
    };
    const auto [red, green, blue] = ConstTxtStyleGet(TEXT_STYLE_BODY).color;
    const float text = GetLuminance(PaintColor{float(red), float(green), float(blue)} * (1 / 255.0f));

    ui.Open(SnowProc(), {0, 0, 1024, 768}, 0);
    for (const auto& [name, recipe, styles, isInWindow] : panels) {
        const FrameId window = isInWindow ? FrameId(ui.Open(UiCtlDlgProc(), {50, 50, 450, 350})) : FrameId();
        const FrameId panel = ui.Open(recipe, {100, 100, 400, 300}, styles | FRAME_STYLE_POPUP);
        ui.Step(1000);
        const float ground = FindBrightest(ui.Picture(), {145, 140, 355, 245});
        const float contrast = (text + 0.05f) / (ground + 0.05f);
        EXPECT_GE(contrast, 4.5f) << name;
        FrameDestroy(panel);
        if (window) FrameDestroy(window);
    }
}

TEST(Skin, AnUnchangedFrameAllocatesNothing) {
    CNoDriver driver;
    UiTest ui({.driver = &driver});
    ui.Open(SheetProc());
    ui.Wait(2);
    const size_t before = AllocationsGetCount();
    for (int step = 0; step < 50; ++step) ui.Step();
    EXPECT_EQ(AllocationsGetCount() - before, 0u);
}
