#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Controls/Markup/MarkupLayout.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Sandbox/Content/Sample/Assets.h"
#include "Tests/Engine/Controls/Host.h"
#include "Vq/Ui/ControlArt/UiControlArt.h"

namespace {

const FilePath IMAGES[] = {PICTURE_SAMPLE_ICONS};

// Each item with what differs from the plain state: "one|two{f1}|br".
std::string Describe(const Markup& markup) {
    constexpr const char* kinds[] = {"", "br", "brx", "p", "img", "li"};
    std::string all;
    for (const auto& [kind, start, length, state] : markup.items) {
        all += (all.empty() ? "" : "|") + (length ? StrToUtf8(markup.GetText(start, length)) : kinds[kind]);
        if (state.fontFlags) all += StrPrintf("{f%x}", state.fontFlags);
        if (state.color) all += StrPrintf("{c%x}", *state.color);
        if (state.indent) all += StrPrintf("{i%u}", state.indent);
        if (state.IsLink()) all += StrPrintf("{a%u}", markup.links[state.link].id);
    }
    return all;
}

struct RichText : HostTest {
    UiTarget AddText(std::u16string_view text, uint32_t styles = 0, float width = 200) {
        const UiTarget target = Add(CtlTextMlProc(), styles, RectF{0, 0, width, 500});
        CtlTextMlSetCodedTextImages(target, Literal(TextMarkup(text)), IMAGES);
        ui.Wait(0.1f);
        return target;
    }
    static MarkupLayout LayOut(std::u16string_view text, float width = 200) {
        return MarkupLayOut(MarkupParse(text, IMAGES), {}, width);
    }
};

TEST_F(RichText, ShowsWordsAsTheyAre) {
    const std::u16string said = u"<a=1>Ada</a><p>: 1 < 2 <quote=1><";
    const UiTarget text = Add(CtlTextMlProc(), 0, RectF{0, 0, 400, 500});
    CtlTextMlSetCodedText(text, Literal(said));
    ui.Wait(0.1f);
    EXPECT_EQ(CtlTextMlGetDecodedText(text), said);
    EXPECT_TRUE(ui.ShowsText(said));
    EXPECT_TRUE(CtlGetChildren(text).IsEmpty());
}

TEST_F(RichText, ParsesTagsAndLeavesTheirFaultsOut) {
    const std::tuple<const char16_t*, const char*, const char*> cases[] = {
        {u"<B>a<u>b</b>c</s></u><BRX><br><p>", "a{f1}|b{f101}|c{f100}|brx|br|p", nullptr},
        {u"<c=#32F00d>a<c=@itemuniquepvp>b</c>c<c=0xF1>d", "a{cff32f00d}|b{cffed1c24}|c{cff32f00d}|d{cf1}",
         nullptr},
        {u"<indent><li size=( 8 , 8 )><a=7>a</indent>b", "li{i2}|a{i2}{a7}|b{i1}{a7}", nullptr},
        {u"<quote=5><b></b>x<quote=99><u>", "<b></|b>x|<u>", nullptr},
        {u"<quote><b>", "<b>", nullptr},
        {u"<quote=1,000>a<b>c", "a<b>c", "digit separator"},
        {u"<bold>a", "a{f1}", "Invalid parameter name detected. Context: \"old>\"."},
        {u"a<x>b</br>c", "a|b|c", "Invalid tag name"},
        {u"a<c=#123456", "a", "Invalid tag name"},
        {u"<c=#12345>a", "a{cffffffff}", "non-hex"},
        {u"<a=1 =2>a", "a{a1}", "Redundant"},
        {u"<img=1 size=(8,8)>", "",
         "is 1, but only 1 image filenames have been specified (max image index = 0)"},
        {u"<img fileId=77777777 size=(8,8)>", "", "does not exist"},
        {u"<img=0 size=(8;8)>", "", "delimeter"},
        {u"<img=0 size=(0,8)>", "", "greater than zero"},
    };
    for (const auto& [text, items, error] : cases) {
        EXPECT_EQ(Describe(MarkupParse(text, IMAGES)), items);
        if (!error) continue;
        // One fault may lead to others.
        LogWrite(LOG_ERROR, "CtlTextMl::");
        ui.ExpectError(error);
        ui.ExpectError("CtlTextMl::");
    }
}

TEST_F(RichText, BreaksLinesAndFlowsAroundImages) {
    const float line = FrameGetTextStyleHeight(0);
    const MarkupLayout breaks = LayOut(u"a<br>b<p>c\nd");
    EXPECT_EQ(breaks.pieces[2].position, (Coord2f{0, 3 * line}));
    EXPECT_EQ(breaks.size.y, 5 * line + 2);

    std::u16string words;
    for (int i = 0; i < 40; ++i) words += u"marsh road ";
    const MarkupLayout flow = LayOut(u"<img=0 size=(50,40)><img=0 size=(30,70) halign=right>" + words);
    EXPECT_NEAR(flow.pieces[1].position.x, 170, 0.1);
    for (const MarkupPiece& piece : std::span(flow.pieces).subspan(2)) {
        EXPECT_EQ(piece.position.x, piece.position.y < 40 ? 50 : 0);
        EXPECT_LT(piece.position.x + piece.size.x, piece.position.y < 70 ? 170.1 : 200.1);
    }
    EXPECT_EQ(LayOut(u"<img=0 size=(50,40) textFlow=0>" + words).pieces.Top().position.x, 50);
    EXPECT_EQ(LayOut(u"<img=0 size=(50,40) halign=center>a").pieces[1].position, (Coord2f{0, 40}));

    // A text must break the same way in the width that it asks for.
    for (const std::u16string& text :
         {words, u"<indent>" + words, u"<img=0 size=(30,30) halign=right>" + words})
        for (float width = 100; width < 400; width += 7) {
            const MarkupLayout measured = LayOut(text, width);
            EXPECT_EQ(LayOut(text, measured.size.x).size.y, measured.size.y) << width;
        }
}

TEST_F(RichText, ALinkOverTwoLinesAndItsImageAllClick) {
    const auto& clicks = ui.Spy(CTL_TEXTML_NOTIFY_LINK);
    const std::u16string param(128, u'p');
    const UiTarget text = AddText(
        u"<a=3><img=0 size=(20,20)></a>See <a=7 text=" + param + u"x>the crossing at the old beacon</a>.", 0,
        160);
    const TArray<FrameId> children = CtlGetChildren(text);
    ASSERT_EQ(children.Count(), 3u);
    std::string ids;
    for (const FrameId child : children) {
        UiTarget(ui, child).Click();
        ids += std::to_string(clicks.back().linkId);
    }
    EXPECT_EQ(ids, "377");
    EXPECT_EQ(CtlTextMlGetLinkText(text, 7), u"the crossing at the old beacon");
    EXPECT_EQ(CtlTextMlGetLinkParam(text, 7), param);
    EXPECT_EQ(ui.Audit().find("cut"), std::string::npos) << ui.Audit();
}

TEST_F(RichText, ALinkStandsOnThePixelsOfTheTextAroundIt) {
    ui.Resize({800, 600});
    const UiTarget text = AddText(u"Wait here until the ferryman has rung, and see <a=1>the rules</a>.");
    const RectF around = text.GetRect(), link = text.Find("2").GetRect();
    for (const float distance : {link.x0 - around.x0, link.y0 - around.y0}) {
        const float pixels = distance / FrameGetPixelSize();
        EXPECT_NEAR(pixels, std::round(pixels), 0.01f);
    }
}

TEST_F(RichText, TheParentMayFilterItAndTakeItsLinks) {
    const auto& links = ui.Spy(CTL_TEXTML_NOTIFY_LINKS);
    const UiTarget text = AddText(u"Go<a=1>north</a><a=2>south</a>", CTL_TEXTML_STYLE_HIDE_LINKS);
    EXPECT_EQ(Heard(), "0:DECODED 0:LINKS");
    EXPECT_EQ(text.GetText(), u"Go");
    EXPECT_EQ(links.at(0)[1].text, u"south");

    onNotify = [](const FrameNotifyMsg& notify) {
        notify.On(CTL_TEXTML_NOTIFY_FILTER, [](std::u16string& decoded) { decoded.replace(0, 2, u"**"); });
    };
    CtlTextMlSetFilter(text, true);
    CtlTextMlRefilter(text);
    ui.FindText(u"**");
    EXPECT_EQ(Heard(), "0:FILTER 0:DECODED 0:LINKS");
}

TEST_F(RichText, IsMeasuredAnewWithOtherFonts) {
    const FrameId text = AddText(u"The ferryman");
    const float before = FrameMeasureUnbounded(text).x;
    FrameSetTextSize(2);
    EXPECT_GT(FrameMeasureUnbounded(text).x, before);
}

TEST_F(RichText, SurvivesWhatAHostilePlayerMayWrite) {
    std::u16string text = u"<img=0 size=(4000000000,4000000000)><font=99999>";
    for (int i = 0; i < 50; ++i) text += u"<li>x";
    const FrameId frame = AddText(text, 0, 30);
    ui.ExpectError("Too many tags");
    EXPECT_LT(FrameMeasure(frame, {30, 0}).y, 10'000);
    // A file that exists, but is no picture.
    AddText(StrPrintf(u"<img fileId=%u size=(8,8)>", SOUND_SAMPLE_CHIME));
    ui.ExpectError("");
    EXPECT_EQ(CtlGetChildren(AddText(u"<li>a")).Count(), 0u);
    UiControlArtDefine();
    EXPECT_EQ(CtlGetChildren(AddText(u"<li>a")).Count(), 1u);
}

}  // namespace
