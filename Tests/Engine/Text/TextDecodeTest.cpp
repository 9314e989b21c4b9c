#include <ctime>

#include "Base/Crypt/Crypt.h"
#include "Base/Rtl/Str.h"
#include "Engine/Text/TextRecord.h"
#include "Sandbox/Content/Content.h"
#include "Sandbox/Content/Sample/Assets.h"
#include "Tests/Engine/Text/TextFixture.h"
#include "Vq/Const/ConstText.h"

using TextDecodeTest = TextTest;

TEST_F(TextDecodeTest, SpeaksEveryLanguage) {
    const CContentArchive content;
    ConstTextRegisterFiles();
    TextSetGender(TEXT_GENDER_FEMININE);

    struct Case {
        ETextLanguage language;
        const char* text;
    };
    const Case cases[] = {
        {TEXT_LANGUAGE_ENGLISH,
         "You find an axe. You find Winterfang. You drop the shield. You have 1,500 gold coins. "
         "Anna [GM] attacks Bo. You are ready. Bo has arrived."},
        {TEXT_LANGUAGE_KOREAN,
         "도끼를 찾았습니다. 겨울이빨을 찾았습니다. 방패를 버렸습니다. 금화 1,500개가 있습니다. "
         "Anna [GM]이(가) Bo을(를) 공격합니다. 준비되었습니다. Bo이(가) 도착했습니다."},
        {TEXT_LANGUAGE_FRENCH,
         "Vous trouvez une hache. Vous trouvez le Croc d'hiver. Vous lâchez le bouclier. "
         "Vous avez 1.500 pièces d'or. Anna [GM] attaque Bo. Vous êtes prête. Bo est arrivé."},
        {TEXT_LANGUAGE_GERMAN,
         "Ihr findet eine Axt. Ihr findet den Winterzahn. Ihr legt den Schild ab. Ihr habt 1.500 Goldmünzen. "
         "Anna [GM] greift Bo an. Ihr seid bereit. Bo ist angekommen."},
        {TEXT_LANGUAGE_ITALIAN,
         "Trovi un'ascia. Trovi la Zanna d'inverno. Lasci cadere lo scudo. Hai 1.500 monete d'oro. "
         "Anna [GM] attacca Bo. Sei pronta. Bo è arrivato."},
        {TEXT_LANGUAGE_SPANISH,
         "Encuentras un hacha. Encuentras el Colmillo Invernal. Sueltas el escudo. Tienes 1.500 monedas de "
         "oro. "
         "Anna [GM] ataca a Bo. Estás lista. Bo ha llegado."},
        {TEXT_LANGUAGE_CHINESE_TRADITIONAL,
         "你找到了斧頭。 你找到了寒冬之牙。 你丟下了盾牌。 你有1,500枚金幣。 "
         "Anna [GM]攻擊了Bo。 你準備好了。 Bo抵達了。"},
        {TEXT_LANGUAGE_CHINESE_SIMPLIFIED,
         "你找到了斧头。 你找到了寒冬之牙。 你丢下了盾牌。 你有1,500枚金币。 "
         "Anna [GM]攻击了Bo。 你准备好了。 Bo抵达了。"},
        {TEXT_LANGUAGE_JAPANESE,
         "斧を見つけました。 冬の牙を見つけました。 盾を捨てました。 金貨を1,500枚持っています。 "
         "Anna [GM]がBoを攻撃しました。 準備ができました。 Boが到着しました。"},
        {TEXT_LANGUAGE_POLISH,
         "Znaleziono: topór. Znaleziono: Zimowy Kieł. Upuszczono: tarcza. Złote monety: 1500 "
         "Anna [GM] atakuje. Cel: Bo. Jesteś gotowa. Bo przybył."},
        {TEXT_LANGUAGE_RUSSIAN,
         "Найдено: топор. Найдено: Зимний Клык. Выброшено: щит. Золотые монеты: 1500 "
         "Anna [GM] атакует. Цель: Bo. Ты готова. Bo прибыл."},
    };
    for (const Case& c : cases) {
        TextSetLanguage(c.language);

        const CodedView lines[] = {
            TextEncodeId(TEXT_SAMPLE_FIND, TextEncodeId(TEXT_SAMPLE_AXE)),
            TextEncodeId(TEXT_SAMPLE_FIND, TextEncodeId(TEXT_SAMPLE_WINTERFANG)),
            TextEncodeId(TEXT_SAMPLE_DROP, TextEncodeId(TEXT_SAMPLE_SHIELD)),
            TextEncodeId(TEXT_SAMPLE_GOLD, 1500),
            TextEncodeId(TEXT_SAMPLE_ATTACK, u"Anna [GM]", u"Bo"),
            TextEncodeId(TEXT_SAMPLE_READY),
            TextConcatId(TextEncodeId(TEXT_SAMPLE_ARRIVE, u"Bo"), TEXT_ID_OF_MAN),
        };
        std::u16string text;
        for (const CodedView line : lines) text += (text.empty() ? u"" : u" ") + Decode(line);
        EXPECT_EQ(StrToUtf8(text), c.text);
    }
    EXPECT_EQ(m_log, "");
}

TEST_F(TextDecodeTest, FillsPlaces) {
    struct Case {
        std::u16string_view stored;
        const char16_t* text;
    };
    const Case cases[] = {
        {u"Costs %num1% gold", u"Costs 1,500 gold"},
        {u"%NUM1% and %str1%, %str2%, %str1%", u"1,500 and [x], inner, [x]"},
        {u"none: %num2%%str3%%abc%%num7%%num0%%str%.", u"none: ."},
        {u"100%% sure", u"100% sure"},
        {u"open %num1", u"open "},
        {u"%str1%\\", u"[x]"},
        {u"a tab\tis no text", u""},
    };
    ByteArray file = TextContentBuildRecord(u"inner");
    for (const Case& c : cases) file.Append(TextContentBuildRecord(c.stored));
    SetFile(file, std::size(cases) + 1);
    for (uint32_t i = 0; i < std::size(cases); ++i)
        EXPECT_EQ(Decode(TextEncodeId(i + 1, 1500, u"[x]", TextEncodeId(0))), cases[i].text);
    EXPECT_NE(m_log.find("Invalid string:"), m_log.npos);
}

TEST_F(TextDecodeTest, InMarkupOnlyTheWordingHasTags) {
    SetTexts({u"<b>%str1%</b> %str2% arrow[s]", u"%str1%"});
    const auto decode = [](CodedView coded, ETextForm form) {
        std::u16string text;
        CTextDecoding decoding;
        decoding.Decode(
            coded, [&](std::u16string_view decoded) { text = decoded; }, form);
        WaitFor([&] { return !text.empty(); });
        std::ranges::replace(text, TEXT_LESS_THAN, u'{');
        return text;
    };
    // The second has been sent with brackets and backslashes as they like.
    const std::u16string sent = u"\x0101\x0107\\<a\\\\<b[f:\"<c>\"]<\\\x0001";
    const std::tuple<CodedString, const char16_t*, const char16_t*> cases[] = {
        {CodedString(TextEncodeId(0, u"<i>", 3)), u"<b>{i></b>  arrow", u"<b><i></b>  arrow"},
        {CodedString(*TextValidateCoded(sent)), u"{a\\{b[f:\"{c>\"]{", u"<a\\<b[f:\"<c>\"]<"},
        {CodedString(TextEncodeId(1, TextEncodeId(1, u"\\<"))), u"\\{", u"\\<"},
        {CodedString(TextEncodeId(1, TextMarkup(u"<u>[x]"))), u"<u>[x]", u"<u>[x]"},
        {CodedString(TextEncodeId(0, 2, u"<3", TextEncodeId(1, TextMarkup(u"<s>")))), u"<b>{3</b> <s> arrow",
         u"<b><3</b> <s> arrow"},
    };
    for (const auto& [coded, markup, plain] : cases) {
        EXPECT_EQ(decode(coded, TEXT_FORM_MARKUP), markup);
        EXPECT_EQ(decode(coded, TEXT_FORM_PLAIN), plain);
    }
}

TEST_F(TextDecodeTest, SurvivesHostileStrings) {
    SetTexts({u"%str1%%str1%%str1%%str1%", u"ok"});
    const auto decode = [](std::u16string words) { return Decode(*TextValidateCoded(words)); };
    const std::u16string ok = {0x101};

    EXPECT_EQ(decode(ok + u"\x0002\x7FFF"), u"ok");  // a text that nobody has
    EXPECT_NE(m_log.find("No text 32511"), m_log.npos);
    EXPECT_EQ(decode(ok + u"\x0003\\\x0001\x0002\x0101\x0003[\\\x0001"), u"okok[");  // backslashes at the end
    EXPECT_EQ(decode(ok + u"\x0003\x000B\x0001"), u"");                              // a control character

    // In `bomb` each level asks for the next one four times; in `tags` each tag looks back over all the
    // others.
    std::u16string bomb = ok, tags = ok + u'\x0003';
    for (int i = 0; i < 16; ++i) bomb = u"\x0100\x010A" + bomb + u"\x0001";
    for (int i = 0; i < 10'000; ++i) tags += u"a[s][x]";
    const std::clock_t start = std::clock();
    EXPECT_LT(decode(bomb).size(), 1u << 16);
    EXPECT_LT(decode(tags + u'\x0001').size(), 1u << 16);
    EXPECT_LT(std::clock() - start, 2 * CLOCKS_PER_SEC);
    EXPECT_LT(m_log.size(), 20'000u);
}

TEST_F(TextDecodeTest, ReadsProtectedTexts) {
    const uint64_t security = 0x23 * 0x7F00 + 0x45;
    ByteArray record = TextContentBuildRecord(u"secret");
    CCryptKey key(CptKeyDerive(std::as_bytes(std::span(&security, 1))));
    key.Crypt(std::span<std::byte>(record).subspan(sizeof(TextRecordHeader)));
    SetFile(record, 1);
    EXPECT_EQ(Decode(*TextValidateCoded(u"\x0100\x8123\x0145")), u"secret");
    EXPECT_NE(Decode(TextEncodeId(0)), u"secret");
}

TEST_F(TextDecodeTest, RecordsKeepTheirFormat) {
    struct Case {
        std::initializer_list<uint8_t> bytes;
        std::u16string text;
    };
    const Case cases[] = {
        {{10, 0, 0, 0, 16, 0, 'h', 0, 'i', 0}, u"hi"},
        {{10, 0, 0, 4, 16, 0, 0x30, 0, 12, 0}, u"\x0410u"},  // the same form, packed
        // Five indices from three bytes: the last one has the four bits that are left.
        {{9, 0, 0, 0, 5, 0, 0x41, 0x0C, 0x82}, u"0123s"},
        {{6, 0, 0, 0, 1, 0}, u""},
    };
    CTextRecordReader reader;
    std::u16string text;
    for (const Case& c : cases) {
        const auto record = TextRecordFind(std::as_bytes(std::span(c.bytes.begin(), c.bytes.size())));
        ASSERT_FALSE(record.empty());
        reader.Read(record, 0, text);
        EXPECT_EQ(text, c.text);
    }
    for (const std::u16string_view original :
         {u"", u"plain text, 100%", u"Žluťoučký kůň", u"漢字とかな", u"a\uFF01\U0001F600"}) {
        reader.Read(TextRecordFind(TextContentBuildRecord(original)), 0, text);
        EXPECT_EQ(text, original);
    }
}

// What a result function does while others wait.
namespace {

struct Chain {
    std::u16string log;
    CodedView next;
};
void Append(Chain* chain, std::u16string_view text) { chain->log += text; }
void CancelOthers(Chain* chain, std::u16string_view text) {
    TextDecodeCancel(Append, chain);
    TextDecodeCancel(CancelOthers, chain);  // itself: too late, but harmless
    TextDecodeAsync(chain->next, Append, chain);
    chain->log += text;  // still there, though another decode ran
}

}  // namespace

TEST_F(TextDecodeTest, ResultsMayCancelAndStartOthers) {
    SetTexts({u"first", u"second"});
    HideFile();
    Chain chain, other;
    chain.next = TextEncodeId(1);
    TextDecodeAsync(TextEncodeId(0), Append, &chain);
    TextDecodeAsync(TextEncodeId(0), Append, &other);
    TextDecodeAsync(TextEncodeId(1), Append, &chain);
    TextDecodeAsync(TextEncodeId(0), CancelOthers, &chain);  // the last to wait is served first
    ShowFile();
    WaitFor([&] { return !other.log.empty(); });
    EXPECT_EQ(chain.log, u"secondfirst");
    EXPECT_EQ(other.log, u"first");
    EXPECT_EQ(DecodeNow(TextEncodeId(0, TextEncodeId(1))), u"first");
}

TEST_F(TextDecodeTest, MembersShowTheirLastText) {
    SetTexts({u"old", u"new"});
    HideFile();
    std::u16string log;
    const auto append = [&](std::u16string_view text) { log += text; };
    CTextDecoding shown;
    {
        CTextDecoding gone;
        gone.Decode(TextEncodeId(0), append);
    }
    shown.Decode(TextEncodeId(0), append);
    shown.Decode(TextEncodeId(1), [&](std::u16string_view text) {
        append(text);
        shown.Decode(TextEncodeId(0), append);
    });
    ShowFile();
    EXPECT_EQ(Decode(TextEncodeId(0)), u"old");
    WaitFor([&] { return log.size() > 3; });
    EXPECT_EQ(log, u"newold");
}

// Thousands may wait for the same files, as after a change of the language, and each may ask for more.
TEST_F(TextDecodeTest, ServesCrowdsOneByOne) {
    struct Crowd {
        int served = 0, inside = 0, deepest = 0;
        static void Serve(Crowd* crowd, std::u16string_view text) {
            crowd->served += text == u"ab";
            crowd->deepest = std::max(crowd->deepest, ++crowd->inside);
            TextDecodeAsync(TextEncodeId(2), Serve, crowd);
            --crowd->inside;
        }
    } crowd;
    const FilePath files[] = {GetPath(0), GetPath(1), GetPath(2)};
    TextSetDownloadFunc([](FileId) {}, 1);
    TextSetLanguageFiles(TEXT_LANGUAGE_ENGLISH, files);
    for (int i = 0; i < 5'000; ++i) TextDecodeAsync(TextConcatId(TextEncodeId(0), 1), Crowd::Serve, &crowd);
    ASSERT_TRUE(FileWrite(files[0], TextContentBuildRecord(u"a")));
    EXPECT_EQ(Decode(TextEncodeId(0)), u"a");
    ASSERT_TRUE(FileWrite(files[1], TextContentBuildRecord(u"b")));
    WaitFor([&] { return crowd.served > 0; });
    EXPECT_EQ(crowd.served, 5'000);
    EXPECT_EQ(crowd.deepest, 1);
    TextDecodeCancel(Crowd::Serve, &crowd);
}

TEST_F(TextDecodeTest, DropsUnusedTexts) {
    ByteArray file;
    for (int i = 0; i < 200; ++i) file.Append(TextContentBuildRecord(u"text"));
    SetFile(file, 200);
    EXPECT_EQ(Decode(TextEncodeId(199)), u"text");
    TextCacheAdvance(60'000);
    EXPECT_EQ(DecodeNow(TextEncodeId(199)), u"text");  // used again: now the youngest
    TextCacheAdvance(1);                               // 128 go
    EXPECT_EQ(DecodeNow(TextEncodeId(128)), u"text");
    TextCacheAdvance(1);  // the other 70
    HideFile();
    EXPECT_EQ(DecodeNow(TextEncodeId(198)), std::nullopt);
    EXPECT_EQ(DecodeNow(TextEncodeId(128)), u"text");
    ShowFile();
    EXPECT_EQ(Decode(TextEncodeId(127)), u"text");  // read again
}

TEST_F(TextDecodeTest, StringFilesThatAreLateShortOrBroken) {
    const auto join = [](std::initializer_list<std::u16string_view> texts) {
        ByteArray file;
        for (const std::u16string_view text : texts) file.Append(TextContentBuildRecord(text));
        return file;
    };
    ByteArray broken = join({u"one", u"two", u"three"});
    broken.Pop();
    const FilePath files[] = {GetPath(0), GetPath(1), FilePath(0x1234), GetPath(3)};
    ASSERT_TRUE(FileWrite(files[1], broken));
    ASSERT_TRUE(FileWrite(files[3], join({u"last"})));
    static int s_downloads;
    s_downloads = 0;
    TextSetDownloadFunc([](FileId fileId) { s_downloads += fileId == 0x1234; }, 3);
    TextSetLanguageFiles(TEXT_LANGUAGE_ENGLISH, files);

    std::optional<std::u16string> late;
    TextDecodeAsync(TextEncodeId(2), StoreText, &late);
    TextCacheAdvance(1000);
    EXPECT_FALSE(late);
    ASSERT_TRUE(FileWrite(files[0], join({u"a", u"b", u"late"})));
    WaitFor([&] { return late.has_value(); });
    EXPECT_EQ(late, u"late");

    // What stands before the damage can be read, but is served only when it is asked for again.
    std::optional<std::u16string> before;
    TextDecodeAsync(TextEncodeId(3), StoreText, &before);
    WaitFor([&] { return !m_log.empty(); });
    EXPECT_NE(m_log.find("Invalid text string file data at language 0 string 5\n"), m_log.npos);
    EXPECT_FALSE(before);
    EXPECT_EQ(DecodeNow(TextEncodeId(4)), u"two");
    TextCacheAdvance(0);
    EXPECT_FALSE(before);
    EXPECT_EQ(DecodeNow(TextEncodeId(3)), u"one");
    TextCacheAdvance(0);
    EXPECT_EQ(before, u"one");

    std::optional<std::u16string> missing;
    TextDecodeAsync(TextEncodeId(6), StoreText, &missing);
    for (int i = 0; i < 10; ++i) TextCacheAdvance(100);
    TextDecodeCancel(StoreText, &missing);
    EXPECT_EQ(s_downloads, 1);

    EXPECT_EQ(Decode(TextEncodeId(11)), u"");  // the last file may end early
    EXPECT_EQ(Decode(TextEncodeId(9)), u"last");
}
