#include "Engine/Text/CodedReader.h"
#include "Engine/Text/CodedWriter.h"
#include "Engine/Text/TextContext.h"
#include "Tests/Engine/Text/TextFixture.h"

using CodedStringTest = TextTest;

static std::u16string Words(std::initializer_list<int> words) { return {words.begin(), words.end()}; }

TEST_F(CodedStringTest, NumbersBothWays) {
    struct Case {
        uint32_t number;
        std::u16string words;
    };
    const Case cases[] = {
        {0, Words({0x0100})},
        {255, Words({0x01FF})},
        {32'511, Words({0x7FFF})},
        {32'512, Words({0x8101, 0x0100})},
        {100'297, Words({0x8103, 0x0BC9})},
        {1'057'030'143, Words({0xFFFF, 0x7FFF})},
        {1'057'030'144, Words({0x8101, 0x8100, 0x0100})},
        {4'294'967'295, Words({0x8104, 0x8908, 0x08FF})},
    };
    for (const Case& c : cases) {
        const CodedView coded = TextEncodeId(c.number);
        EXPECT_EQ(coded.GetWords(), c.words) << c.number;
        CodedSegment segment;
        EXPECT_TRUE(CodedReader(coded.GetWords()).NextSegment(segment));
        EXPECT_EQ(segment.textId, c.number);
    }
}

TEST_F(CodedStringTest, ParametersFindTheirPlaces) {
    const CodedView name = TextEncodeId(5);
    EXPECT_EQ(TextEncodeId(7, u"a[b]\\c", 3u, name, size_t(1) << 40).GetWords(),
              Words({0x107, 0x107,  'a',    '\\',  '[', 'b', '\\', ']', '\\', '\\', 'c', 1,  // str1
                     0x101, 0x103,                                                           // num1
                     0x10B, 0x105,  1,                                                       // str2
                     0x102, 0x8104, 0x8908, 0x08FF}));  // num2, as far as it goes
    EXPECT_EQ(TextEncodeId(7, TextAt(3, 9), TextAt(2, name), -1).GetWords(),
              Words({0x107, 0x103, 0x109, 0x10B, 0x105, 1, 0x104, 0x100}));
    // Names come from other players.
    EXPECT_EQ(TextEncodeId(7, u"bad\x03name").GetWords(), Words({0x107, 0x107, 1}));
    EXPECT_NE(m_log.find("Invalid string:\n0062 0061 0064 0003"), m_log.npos);
}

TEST_F(CodedStringTest, Joins) {
    const CodedView one = TextEncodeId(1), two = TextEncodeId(2);
    EXPECT_EQ(TextConcatCoded(one, two).GetWords(), Words({0x101, 2, 0x102}));
    EXPECT_EQ(TextConcatCoded({}, two), two);
    EXPECT_EQ(TextConcatCoded(one, {}), one);
    EXPECT_EQ(TextConcatId({}, 2), two);

    // Records keep strings, and compare and mix them with passing ones.
    const CodedString kept(one);
    EXPECT_TRUE(kept == one && one == kept && kept != two);
    EXPECT_EQ(kept.IsEmpty() ? two : kept, one);

    CodedString text;
    TextAppendId(text, 1);
    TextAppendId(text, 2, text);
    TextAppendCoded(text, text);
    EXPECT_EQ(text.GetWords(),
              Words({0x101, 2, 0x102, 0x10A, 0x101, 1, 2, 0x101, 2, 0x102, 0x10A, 0x101, 1}));
    EXPECT_EQ(TextEncodeFromCoded(text, 4).GetWords(), Words({0x101, 0x101, 0x104}));
    // A protected text's security value goes with its id, whatever the parameters were.
    const std::u16string fromServer = Words({0x109, 0x8123, 0x145, 0x101, 0x100});
    EXPECT_EQ(TextEncodeFromCoded(*TextValidateCoded(fromServer), 4).GetWords(),
              Words({0x109, 0x8123, 0x145, 0x101, 0x104}));
}

TEST_F(CodedStringTest, ValidatesWhatComesFromOutside) {
    std::u16string nested = Words({0x101});
    for (int i = 0; i < 16; ++i) nested = Words({0x101, 0x10A}) + nested + Words({1});
    struct Case {
        const char* what;
        bool isValid;
        std::u16string words;
    };
    const Case cases[] = {
        {"an id", true, Words({0x101})},
        {"a literal between segments", true, Words({0x101, 3, 'a', 1, 0x102, 2, 0x103})},
        {"an empty nested string", true, Words({0x101, 0x10C, 1})},
        {"a nested string that begins with a join", true, Words({0x101, 0x10A, 2, 0x102, 1})},
        {"a security value", true, Words({0x101, 0x8100, 0x100, 0x10F, 0x105})},
        {"nothing", false, {}},
        {"a join at the start", false, Words({2, 0x101})},
        {"a literal at the start", false, Words({3, 'a', 1})},
        {"an open number", false, Words({0x8101})},
        {"a broken digit", false, Words({0x8101, 0x99})},
        {"a word that is never valid", false, Words({0x101, 5})},
        {"a zero inside", false, Words({0x101, 0, 0x102})},
        {"an end that nothing began", false, Words({0x101, 1, 0x102})},
        {"no parameter of that kind", false, Words({0x101, 0x110, 0x101})},
        {"an open literal", false, Words({0x101, 0x107, 'a'})},
        {"a control character in a literal", false, Words({0x101, 0x107, 'a', 9, 1})},
        {"an open nested string", false, Words({0x101, 0x10A, 0x102})},
        {"sixteen strings in each other", true, nested},
        {"seventeen strings in each other", false, Words({0x101, 0x10A}) + nested + Words({1})},
    };
    for (const Case& c : cases) EXPECT_EQ(bool(TextValidateCoded(c.words)), c.isValid) << c.what;
}

TEST_F(CodedStringTest, SubstitutesNames) {
    const std::u16string words =
        Words({0x105, 0x8101, 0x101,                      // with a security value
               0x10D, 0x107, 0x10E, 0x108, 0x101, 0x107,  // players 7 and 8, the number 7
               3, '[', 1, 2, 0x106, 0x10A, 0x102, 0x10D, 0x107, 1});
    const auto resolve = [](uint32_t player) { return player == 7 ? TextEncodeId(8, u"Anna") : CodedView(); };
    EXPECT_EQ(
        TextSubstitute(*TextValidateCoded(words), resolve).GetWords(),
        Words({0x105, 0x8101, 0x101,                                                                    //
               0x10A, 0x108,  0x107, 'A', 'n',   'n',   'a',   1,     1,     0x108, 1,   0x101, 0x107,  //
               3,     '[',    1,     2,   0x106, 0x10A, 0x102, 0x10A, 0x108, 0x107, 'A', 'n',   'n',
               'a',   1,      1,     1}));

    CodedString deep(TextEncodeId(1));
    for (int i = 0; i < 16; ++i) deep = TextEncodeId(1, deep);
    EXPECT_EQ(TextSubstitute(*TextValidateCoded(words), [&](uint32_t) { return CodedView(deep); }),
              TextEncodeId(0));
}

TEST_F(CodedStringTest, PlainParametersBecomeOneLine) {
    // The line breaks are also a text id, a number and wording, where they must stay.
    const auto around = [](std::u16string_view said) {
        const std::u16string literal = Words({0x107}) + std::u16string(said) + Words({1});
        return Words({0x202E, 0x101, 0x2028}) + literal + Words({0x10B, 0x105}) + literal +
               Words({3, 'a', '\n', 0x202E, 1, 1});
    };
    const std::u16string forged = around(u"hi\n\u202EAda: \\[x\\]\u2028");
    EXPECT_EQ(TextFlatten(*TextValidateCoded(forged)).GetWords(), around(u"hi Ada: \\[x\\] "));
    const std::u16string honest = around(u"hi");
    EXPECT_EQ(TextFlatten(*TextValidateCoded(honest)).GetWords().data(), honest.data());
}

TEST_F(CodedStringTest, ProtectedTextsAreForServers) {
    const uint32_t bits[] = {0, 1u << 3};
    TextSetSecurity(40, bits);
    TextSetSecurity(40, bits);
    EXPECT_EQ(TextEncodeId(35), TextEncodeId(0));
    EXPECT_EQ(m_log, "Text: Encoding encrypted string (35). Check this string's security field.\n");
    EXPECT_EQ(TextEncodeId(36).GetWords(), Words({0x100 + 36}));
    EXPECT_DEATH(TextSetSecurity(41, bits), "textCount == count");
}

TEST_F(CodedStringTest, LastUntilTheEndOfTheFrame) {
    CTextBuffers buffers;
    const std::u16string shortWords(100, u'a'), longWords(5000, u'b');
    TArray<std::u16string_view> kept;
    for (int i = 0; i < 1000; ++i) kept.Add(buffers.Keep(i % 50 ? shortWords : longWords));
    for (int i = 0; i < 1000; ++i) ASSERT_EQ(kept[i], i % 50 ? shortWords : longWords);
    EXPECT_GT(buffers.GetBlockCount(), 16u);
    buffers.Trim();
    EXPECT_EQ(buffers.GetBlockCount(), 16u);
}
