#include <gtest/gtest.h>

#include "Base/Rtl/Prop.h"
#include "Base/Rtl/Str.h"
#include "Engine/Frame/Text/FrameFont.h"
#include "Engine/Frame/Text/FrameTextLayout.h"

namespace {

// A font without glyphs: each character is a blank, a quarter of the height wide.
FrameFontDesc BlankFont(uint32_t height, int32_t baselineOffset = 0) {
    return {.cellSize = {height, height}, .files = {{u'!', u'~', {}}}, .baselineOffset = baselineOffset};
}

class TextLayout : public testing::Test {
protected:
    ~TextLayout() override {
        IFrameFontShutdown();
        IFrameTextStyleShutdown();
    }
    static TArray<FrameTextLine> LayOut(std::u16string_view text, const RectF& rect, uint32_t flags = 0,
                                        Coord2f* pen = nullptr) {
        TArray<FrameTextLine> lines;
        IFrameTextLayOut(text, rect, {flags}, 1, {.lines = &lines, .pen = pen}, nullptr);
        return lines;
    }

    PropContext m_context{true};
    CPropScope m_scope{&m_context};
};

}  // namespace

TEST_F(TextLayout, LinesEndWhereTheirScriptAllows) {
    FrameDefineFont(0, 0, 0, BlankFont(16));
    const struct {
        std::u16string_view text;
        float room, indent;  // in characters
        std::u16string_view lines;
    } cases[] = {
        {u"one two  three", 8, 0, u"one two|three|"},
        {u"see it(now)", 8, 0, u"see|it(now)|"},
        {u"a\nb", 20, 0, u"a|b|"},
        {u"a (\n\nb ", 20, 0, u"a (||b |"},
        {u"unbreakable", 4, 0, u"unbr|eaka|ble|"},
        {u"word on", 6, 3, u"|word|on|"},
        {u"ab\nc", 0, 0, u"a|b|c|"},
        {u"a\U0001F600\U0001F600", 2, 0, u"a|\U0001F600|\U0001F600|"},
        {u"\U0001F600", 1, 0, u"\U0001F600|"},
        {u"今日は晴れ。明日", 5, 0, u"今日は晴|れ。明日|"},
        {u"彼は言う「はい」", 5, 0, u"彼は言う|「はい」|"},
        {{u"cut\0off", 7}, 20, 0, u"cut|"},
        {u"", 20, 0, u""},
    };
    for (const auto& [text, room, indent, expected] : cases) {
        Coord2f pen = {indent * 4, 0};
        std::u16string lines;
        for (const FrameTextLine& line : LayOut(text, {0, 0, room * 4, 1000}, 0, &pen))
            lines.append(text.substr(line.start, line.drawn)).push_back(u'|');
        EXPECT_EQ(StrToUtf8(lines), StrToUtf8(expected));
    }
}

TEST_F(TextLayout, LinesArePlacedInTheirRectangle) {
    FrameDefineFont(0, 0, 0, BlankFont(16, -1));
    const auto lastBox = [](uint32_t flags, float height = 100) {
        return LayOut(u"aaaa\nbbb\ncc", {10, 0, 110, height}, flags).Top().box;
    };
    EXPECT_EQ(lastBox(0), (RectF{10, 47, 18, 63}));
    EXPECT_EQ(lastBox(FRAME_TEXT_CENTER | FRAME_TEXT_VCENTER), (RectF{56, 23, 64, 39}));
    EXPECT_EQ(lastBox(FRAME_TEXT_CENTER | FRAME_TEXT_RIGHT | FRAME_TEXT_VCENTER | FRAME_TEXT_BOTTOM),
              (RectF{102, -1, 110, 15}));
    EXPECT_EQ(lastBox(0, 0), (RectF{10, -17, 26, -1}));
    EXPECT_EQ(lastBox(FRAME_TEXT_SINGLE_LINE).Width(), 44);

    // A second run goes on where the first ended.
    Coord2f pen = {};
    LayOut(u"aaaa\nbb", {10, 0, 110, 100}, 0, &pen);
    EXPECT_EQ(LayOut(u"c", {10, 0, 110, 100}, 0, &pen)[0].box, (RectF{18, 65, 22, 81}));
    EXPECT_EQ(pen, (Coord2f{12, -18}));
}

TEST_F(TextLayout, FontsFollowTheSumOfTheSizeSteps) {
    EXPECT_EQ(IFrameFontGet(3, 1).height, 14);
    for (uint32_t step = 0; step < 5; ++step) {
        FrameDefineFont(0, step, 0, BlankFont(16 + 4 * step));
        FrameDefineFont(0, step, 2, BlankFont(40));
    }
    FrameDefineFont(3, 0, 0, BlankFont(18));
    EXPECT_EQ(IFrameFontGet(1, 1).handle, IFrameFontGet(0, 1).handle);
    EXPECT_EQ(IFrameFontGet(9, 0.5f).height, 20);

    IFrameChooseDpiFontStep(1.45f);
    EXPECT_EQ(FrameGetFontScale(), 1.5f);
    IFrameFontSetTextSizeStep(4);
    EXPECT_EQ(IFrameFontGet(0, 1).height, 41);  // 32 × 1.3
    EXPECT_EQ(FrameGetFontScale(), 1.5f);
    const HGrFont font = IFrameFontGet(0, 1).handle;
    IFrameFontSetTextSizeStep(4);
    EXPECT_EQ(IFrameFontGet(0, 1).handle, font);

    IFrameFontSetTextSizeStep(0);
    IFrameFontSetUiScaleStep(-4);
    EXPECT_FLOAT_EQ(FrameGetFontScale(), 0.8f);
    IFrameFontSetSet(3);
    EXPECT_EQ(IFrameFontGet(0, 1).height, 18);
    IFrameFontSetSet(1);
    EXPECT_EQ(IFrameFontGet(0, 1).height, 16);
}
