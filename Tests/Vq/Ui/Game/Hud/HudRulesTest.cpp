// What the HUD works out without a frame.

#include <gtest/gtest.h>

#include <random>

#include "Base/Rtl/Str.h"
#include "Engine/Controls/Markup/Markup.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Tests/Vq/ClientStage/ClientStage.h"
#include "Vq/Ui/Game/AgentText/AtStack.h"
#include "Vq/Ui/Game/Chat/GmChatText.h"
#include "Vq/Ui/Game/HudBase/GmCurve.h"
#include "Vq/Ui/Game/Status/GmCtlBadgeList.h"

namespace {

std::string GetDrawn(const GmChatMarkup& line) {
    const Markup markup = MarkupParse(line.text);
    std::u16string drawn;
    for (const MarkupItem& item : markup.items)
        drawn += item.kind == MarkupItem::TEXT ? markup.GetText(item.start, item.length) : u"¶";
    return StrToUtf8(drawn);
}

TEST(ChatText, ALineIsSentWithItsChannelsMark) {
    const struct {
        ECommMark mark;
        std::u16string_view typed, sent;
    } cases[] = {
        {COMM_MARK_PARTY, u"hi", u"#hi"},    {COMM_MARK_WHISPER, u"hi", u"\"Abc,hi"},
        {COMM_MARK_WHISPER, u"!hi", u"!hi"}, {COMM_MARK_LOCAL, u"/sit", u"/sit"},
        {COMM_MARK_WHISPER, u" \t", u""},    {COMM_MARK_LOCAL, u"# ", u""},
    };
    for (const auto& [mark, typed, sent] : cases)
        EXPECT_EQ(StrToUtf8(GmChatCompose(mark, u"Abc", typed)), StrToUtf8(sent));
}

TEST(ChatText, WhatAPlayerTypesNeverBecomesMarkup) {
    const CClientStage stage;
    const std::u16string_view pieces[] = {u"<quote>", u"<quote=2>", u"<c=#FF0000>", u"</a>", u"<br>",
                                          u"[",       u";",         u"]",           u"<",    u"é"};
    std::mt19937 random(1);
    for (uint32_t round = 0; round < 2000; ++round) {
        std::u16string typed;
        for (size_t count = random() % 9; count--;) typed += pieces[random() % std::size(pieces)];
        const auto type = static_cast<ECommType>(round % COMM_TYPES);
        ASSERT_EQ(GetDrawn(GmChatMarkUp(u"<a=1>Ada</a>: <quote>" + typed, type, 3, {})),
                  "Ada: " + StrToUtf8(typed));
    }
}

TEST(ChatText, TemplatesBecomeLinksExceptWhereAllCanRead) {
    const CClientStage stage;
    const std::u16string code =
        *AccountTemplateEncode(AccountTemplateDataSkill{.profPrimary = 1, .attribs = {}});
    const std::u16string link = u"[<b>Mine;" + code + u"]";
    const auto markUp = [](const std::u16string& typed, ECommType type) {
        return GmChatMarkUp(u"<quote>" + typed, type, 0, {u"Skills: ", u""});
    };

    const GmChatMarkup line = markUp(u"x<p>" + link + u"y", COMM_TYPE_PARTY);
    EXPECT_EQ(GetDrawn(line), "x[Skills: <b>Mine]y");
    ASSERT_EQ(line.links.Count(), 1u);
    EXPECT_TRUE(line.links[0].code == code);
    for (const ECommType type : {COMM_TYPE_LOCAL, COMM_TYPE_TRADE}) {
        EXPECT_TRUE(markUp(link, type).links.IsEmpty());
        EXPECT_EQ(GetDrawn(markUp(link, type)), StrToUtf8(link));
    }
    EXPECT_TRUE(markUp(u"[a;?]" + link, COMM_TYPE_GUILD).links.IsEmpty());
}

TEST(ChatText, ABubbleNamesTemplatesAndIsCutBetweenCharacters) {
    const CClientStage stage;
    const std::u16string x27(27, u'x');
    const std::pair<std::u16string, std::u16string> cases[] = {
        {u"a [Ward;x7] b [c;d]", u"a [Ward] b [c]"},
        {u"[;x] [a;b]", u"[;x] [a;b]"},
        {u"a<p>b <3 c<p>", u"ab <3 c<p>"},
        {x27 + u"yyyy", x27 + u"yyyy"},
        {x27 + u"yyyyy", x27 + u"y..."},
        {x27 + u"\U0001F600yyy", x27 + u"..."},
    };
    for (const auto& [said, shown] : cases)
        EXPECT_EQ(StrToUtf8(GmChatGetSpeech(said, 0, true)), StrToUtf8(shown));
}

// Puts each rectangle above whichever earlier one it covers, until there is none.
void StackPlainly(std::vector<RectF>& rects) {
    std::vector<RectF*> order;
    for (RectF& rect : rects) order.push_back(&rect);
    std::ranges::stable_sort(order, {}, [](const RectF* rect) { return rect->y0 + rect->y1; });
    for (size_t i = 0; i < order.size(); ++i)
        for (size_t j = i; j--;) {
            RectF &a = *order[i], &b = *order[j];
            if (std::max(a.x0, b.x0) >= std::min(a.x1, b.x1) || std::max(a.y0, b.y0) >= std::min(a.y1, b.y1))
                continue;
            a = {a.x0, b.y1, a.x1, b.y1 + a.Height()};
            j = i;
        }
}

TEST(AgentTexts, CrowdsStackAsByThePlainRule) {
    std::mt19937 random(2);
    const auto below = [&](uint32_t limit) { return static_cast<float>(random() % limit); };
    CAtStack stack;
    for (uint32_t spread = 1; spread < 400; spread += 7) {
        std::vector<RectF> rects(60);
        for (RectF& rect : rects) {
            rect.x1 = (rect.x0 = below(spread * 2)) + 20 + below(90);
            rect.y1 = (rect.y0 = below(spread)) + 10 + below(30);
        }
        std::vector<RectF> expected = rects;
        StackPlainly(expected);
        stack.Stack(rects);
        ASSERT_TRUE(rects == expected) << spread;
    }
}

TEST(BadgeList, ItsIconsShareTheRoomAndAreNeverLarge) {
    UiTest ui;
    const UiTarget list = ui.Open(GmCtlBadgeListProc(3), {0, 0, 100, 40});
    EXPECT_EQ(list.Find("1").GetRect(), (RectF{40, 0, 80, 40}));
    for (const auto& [room, size] : {std::pair{Coord2f{0, 0}, Coord2f{128, 64}},
                                     {{64, 0}, {64, 32}},
                                     {{0, 16}, {32, 16}},
                                     {{500, 500}, {128, 64}}})
        EXPECT_EQ(FrameMeasure(list, room), size);
}

TEST(Curve, PassesThroughItsKeysAndEasesBetweenThem) {
    constexpr GmCurveKey curve[] = {
        {0, 0.25f}, {0.2f, 4, GM_EASE_OUT}, {0.5f, 1, GM_EASE_IN}, {1.5f, 1, GM_EASE_SMOOTH}};
    const std::pair<float, float> cases[] = {{-1, 0.25f},     {0.025f, 2.125f}, {0.2f, 4},
                                             {0.35f, 3.625f}, {1, 0.8125f},     {9, 1}};
    for (const auto& [seconds, value] : cases)
        EXPECT_NEAR(GmCurveEvaluate(curve, seconds), value, 1e-4) << seconds;
}

}  // namespace
