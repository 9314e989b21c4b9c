// The test driver, on a small dialog with a form and texts.
#include <gtest/gtest-spi.h>

#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/FrameText.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Text/Assets.h"
#include "Sandbox/Content/Content.h"
#include "Tests/Engine/Frame/Input/Assets.h"
#include "Tests/Engine/Frame/Input/InputFixture.h"

namespace {

constexpr TFrameNotify<int> NOTIFY_CLICKED;

// A button that can be typed into.
class CLabel final : public CFrameClass {
    CFrameText m_text{m_frame};

public:
    void OnFrameCreate(const CodedString& text) { m_text.SetCoded(text); }
    void OnFrameChar(const FrameMsgChar& typed) override { m_text.SetPlain(m_text.Get() + typed.character); }
    void OnFrameMouseUp(const FrameMsgMouse&) override { FrameNotify(m_frame, NOTIFY_CLICKED, 7); }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        desired = FrameMeasureText(m_frame, m_text.Get(), {0, 0, available.x, available.y});
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        FrameAddText(m_frame, m_text.Get(), update.clientRect, {.fontFlags = GR_FONT_FLAG_ACCEL});
    }
};
constinit const TFrameProc<CodedString> LabelProc = FrameProcOf<CLabel>("Label");

class CGreeting final : public CFrameClass {
    enum { NAME, CANCEL };

public:
    struct Shared {
        Shared() { FrameLoadForms(FORM_DRIVER_TEST); }
    };
    void OnFrameCreate() {
        FrameSetFocus(Create(NAME, LabelProc(), 0, u"Name"));
        Create(CANCEL, LabelProc(TextEncodeId(TEXT_CANCEL)), 0, u"Cancel");
        FrameSetForm(m_frame, u"Greeting");
    }
};
constinit const TFrameProc<> GreetingProc = FrameProcOf<CGreeting>("Greeting");

// Destroys its frame when its text comes.
class CShy final : public CFrameClass {
    CFrameText m_text{m_frame, [this] {
                          FrameDestroy(m_frame);
                          EXPECT_EQ(m_text.Get(), u"Accept");
                      }};

public:
    void OnFrameCreate() { m_text.SetCoded(TextEncodeId(TEXT_ACCEPT)); }
};
constinit const TFrameProc<> ShyProc = FrameProcOf<CShy>("Shy");

// A white square, drawn as a model.
class CSquare final : public CFrameClass {
public:
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        const HGrModel model = GrBuildQuadModel(update.clientRect, 0, GR_BUILD_UV_TEXTURE,
                                                GrBuildColorMaterial(0xFFFFFFFF, GR_MATERIAL_INTERFACE));
        FrameAddModels(m_frame, {&model, 1}, FRAME_CONTENT_CLIENT);
    }
};
constinit const TFrameProc<> SquareProc = FrameProcOf<CSquare>("Square");

}  // namespace

TEST(Driver, UsesADialogAsAPlayerDoes) {
    for (const bool isLate : {false, true}) {
        UiTest ui;
        if (isLate) ui.LateTexts();
        const auto& clicks = ui.Spy(NOTIFY_CLICKED);
        const UiTarget dialog = ui.Open(GreetingProc());
        ui.Type(u"_Ann");
        ui.FindText(TEXT_CANCEL).Click();
        EXPECT_EQ(clicks, std::vector{7});
        EXPECT_EQ(ui.Dump(),
                  "GamepadCursor [GamepadCursor] 492,364 40x40 hidden\n"
                  "Greeting [Greeting] 362,334 300x100\n"
                  "Greeting/Name [Label] 372,404 280x20 focus \"Ann\"\n"
                  "Greeting/Cancel [Label] 562,344 90x20 hovered \"Cancel\"\n");

        FrameSetSize(dialog, {400, 200});
        ui.SetLanguage(TEXT_LANGUAGE_RUSSIAN);
        EXPECT_EQ(dialog.GetText(), u"Ann\nОтмена");
        EXPECT_EQ(ui.Find("Greeting/1").GetRect(), (RectF{662, 344, 752, 364}));
        ui.Resize({2048, 1536});
        ui.SetDpi(192);
        EXPECT_EQ(FrameGetFontHeight(dialog), 16);
        EXPECT_EQ(ui.Audit(), "");
        ui.Monkey(1, 300);
    }
}

TEST(Driver, TextsMayComeLateOrEndTheirFrame) {
    UiTest ui;
    ui.LateTexts();
    std::u16string decoded;
    const FrameRecipe reader = ProbeOn(
        FRAME_MSG_TEXT_DECODED, [&](FrameId, const FrameMsgTextDecoded& it, auto&) { decoded += it.text; });
    const UiTarget shy = ui.Open(ShyProc());
    EXPECT_TRUE(shy.Exists());
    const FrameId kept = ui.Open(reader), dropped = ui.Open(reader);
    for (const FrameId frame : {kept, dropped})
        for (const TextId text : {TextId(TEXT_ACCEPT), TextId(TEXT_CANCEL)})
            FrameDecodeText(frame, TextEncodeId(text), 1);
    FrameDestroy(dropped);
    ui.Wait(0.2f);
    EXPECT_EQ(decoded, u"Cancel");
    EXPECT_FALSE(shy.Exists());
}

TEST(Driver, ATextIsLaidOutAgainWhenItsGlyphsHaveBeenDownloaded) {
    struct : IFileSupplier {
        bool Request(FileId fileId) override { return (wanted = fileId) != 0; }
        FileId wanted = 0;
    } downloader;
    UiTest ui;
    ui.Decode(TextEncodeId(TEXT_ID_LITERAL, u""));
    FileSetSupplier(&downloader);
    const UiTarget label = ui.Open(LabelProc(TextEncodeId(TEXT_ID_LITERAL, u"Жизнь")));
    const float blankWidth = label.GetRect().Width();
    ASSERT_TRUE(FileWrite(downloader.wanted, *ContentGetCatalog().Read(downloader.wanted)));
    ui.Step();
    EXPECT_GT(label.GetRect().Width(), blankWidth);
}

TEST(Driver, TheAuditNamesWhatAPlayerWouldNotice) {
    UiTest ui;
    ui.Open(GreetingProc());
    FrameSetPosSize(ui.Find("Cancel"), {280, 60}, {30, 20});
    EXPECT_EQ(ui.Audit(),
              "Greeting/Name overlaps Greeting/Cancel\n"
              "Greeting/Cancel lies outside its window\n"
              "Greeting/Cancel cuts its text after \"Can\"\n");
}

TEST(Driver, SteersAnEngineThatRunsAlready) {
    CFrameStage client;
    UiTest ui([&](uint32_t ms) { client.Step(ms); });
    const FrameId label = FrameFixture::Make({}, {0, 0, 100, 20}, LabelProc());
    FrameSetFocus(label);
    ui.Type(u"Hi");
    EXPECT_EQ(FrameId(ui.FindText(u"Hi")), label);
}

TEST(Driver, ItsPictureShowsTheWindow) {
    UiTest ui({.draws = true});
    ui.Open(FrameElementProc(), {0, 0, 100, 100});
    const CImage picture = ui.Picture();
    const auto getGreen = [&](size_t x, size_t y) {
        return static_cast<int>(picture.GetBits()[(y * 1024 + x) * 4 + 1]);
    };
    EXPECT_EQ(getGreen(99, 668), 0);
    EXPECT_NE(getGreen(100, 668), 0);
}

TEST(Driver, AModelOfOneColourFadesWithItsFrame) {
    UiTest ui({.draws = true});
    const FrameId square = ui.Open(SquareProc(), {0, 0, 100, 100});
    const auto getGreen = [&] {
        return std::to_integer<int>(ui.Picture().GetBits()[(size_t{718} * 1024 + 50) * 4 + 1]);
    };
    EXPECT_EQ(getGreen(), 255);
    FrameSetOpacity(square, 0.5f);
    EXPECT_LT(getGreen(), 200);
}

TEST(Driver, FailsTheTestByItself) {
    const std::pair<const char*, void (*)(UiTest&)> cases[] = {
        {"2 frames match", [](UiTest& ui) { ui.Find("Label"); }},
        {"0 frames match", [](UiTest& ui) { ui.FindText(u"Help"); }},
        {"goes to Probe",
         [](UiTest& ui) {
             ui.Open(ProbeProc(), {0, 0, 1000, 700});
             ui.Find("Name").Click();
         }},
        {"doesn't reach", [](UiTest& ui) { ui.Find("Name").ReachByPad(); }},
        {"no form 'Farewell'", [](UiTest& ui) { FrameSetForm(ui.Find("Name"), u"Farewell"); }},
        {"Probe is left over", [](UiTest&) { FrameCreate({}, FRAME_STYLE_POPUP, 0, ProbeProc()); }},
    };
    for (const auto& [words, blunder] : cases) {
        const auto test = [&] {
            UiTest ui;
            ui.Open(GreetingProc());
            blunder(ui);
        };
        EXPECT_NONFATAL_FAILURE(test(), words);
    }
}
