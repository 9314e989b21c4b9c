#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <future>
#include <random>
#include <set>
#include <thread>

#include "Base/Services/BitStream.h"
#include "Base/Services/BufTransform.h"
#include "Base/Services/Color.h"
#include "Base/Services/IdCache.h"
#include "Base/Services/Riff.h"
#include "Base/Services/TokenTable.h"
#include "Base/Services/Url.h"

namespace {

ByteArray Bytes(std::initializer_list<int> values) {
    ByteArray bytes;
    for (const int value : values) bytes.Add(std::byte(value));
    return bytes;
}

}  // namespace

TEST(BitStream, PacksFromBitZeroUp) {
    CBitWriter writer;
    writer.Write(3, 5);
    writer.Write(32, 0xDEADBEEF);
    writer.Write(0, 0);
    writer.Write(6, 0x21);
    const ByteArray bytes = writer.Finish();
    EXPECT_EQ(bytes, Bytes({0x7D, 0xF7, 0x6D, 0xF5, 0x0E, 0x01}));

    CBitReader reader(bytes);
    EXPECT_EQ(reader.Read(3), 5u);
    EXPECT_EQ(reader.Read(32), 0xDEADBEEF);
    EXPECT_EQ(reader.Read(6), 0x21u);
    EXPECT_FALSE(reader.IsAtEnd());
    EXPECT_EQ(reader.Read(7), 0u);
    EXPECT_TRUE(reader.IsAtEnd());
    EXPECT_FALSE(reader.HasOverflowed());
    EXPECT_EQ(reader.Read(1), 0u);
    EXPECT_TRUE(reader.HasOverflowed());

    const ByteArray one = Bytes({0xFF});
    CBitReader cut(one);
    EXPECT_EQ(cut.Read(32), 0xFFu);
    EXPECT_TRUE(cut.HasOverflowed());
    EXPECT_DEATH(writer.Write(3, 8), "MathBitMaskCreate");
}

TEST(BufTransform, StopsWhereNoWayLeadsOn) {
    const BufTransformStep add = [](std::span<const std::byte> data, ByteArray& next) {
        next.Append(data);
        next.Add(std::byte(data.size()));
        return data.size() < 3;
    };
    const BufTransformStep steps[] = {nullptr, add, add, add, add};
    ByteArray data;
    EXPECT_EQ(BufTransformChain(data, 0, 5, steps), 0u);
    EXPECT_EQ(BufTransformChain(data, 1, 3, steps), 3u);
    EXPECT_EQ(data, Bytes({0, 1}));
    EXPECT_EQ(BufTransformChain(data, 3, 9, steps), 4u);  // the failing step leaves the data alone
    EXPECT_EQ(data, Bytes({0, 1, 2}));
}

TEST(TokenTable, IgnoresCaseAndPrefersLongKeywords) {
    constexpr TokenRow table[] = {{u"c", 1}, {u"Color", 2}, {u"a", 3}};
    EXPECT_EQ(TokenTableFind(table, u"COLOR"), 2);
    EXPECT_EQ(TokenTableFind(table, u"col"), std::nullopt);
    std::u16string_view text = u"colorca=";
    EXPECT_EQ(TokenTableMatch(table, text), 2);
    EXPECT_EQ(TokenTableMatch(table, text), 1);
    EXPECT_EQ(TokenTableMatch(table, text), 3);
    EXPECT_EQ(TokenTableMatch(table, text), std::nullopt);
    EXPECT_EQ(text, u"=");
}

TEST(IdCache, AgreesWithASet) {
    std::mt19937 random(1);
    CIdCache cache(4);
    std::set<uint32_t> set;
    for (int i = 0; i < 5000; ++i) {
        const uint32_t id = random() % 10000 + 1;
        cache.Add(id);
        set.insert(id);
    }
    cache.AddArray(std::initializer_list<uint32_t>{0xFFFFFFFF, 0xFFFFFFFF});
    EXPECT_EQ(cache.Count(), set.size() + 1);
    for (uint32_t id = 0; id <= 10001; ++id) ASSERT_EQ(cache.Contains(id), set.contains(id)) << id;
}

TEST(Color, MixesAndConverts) {
    EXPECT_EQ(ColorMixDyes(std::array<ColorRgb, 2>{{{255, 0, 10}, {0, 1, 255}}}), (ColorRgb{128, 1, 133}));
    for (const ColorRgbF& rgb : {ColorRgbF{1, 0, 0},
                                 {0.2f, 0.4f, 0.6f},
                                 {0.9f, 0.1f, 0.5f},
                                 {0.5f, 0.5f, 0.5f},
                                 {0, 1, 0.25f},
                                 {1, 1, 1},
                                 {0, 0, 0}}) {
        const ColorHsl hsl = ColorRgbToHsl(rgb);
        const ColorRgbF back = ColorHslToRgb(hsl);
        EXPECT_NEAR(back.r, rgb.r, 1e-5f);
        EXPECT_NEAR(back.g, rgb.g, 1e-5f);
        EXPECT_NEAR(back.b, rgb.b, 1e-5f);
    }
    const ColorHsl hsl = ColorRgbToHsl({0.2f, 0.4f, 0.6f});
    EXPECT_NEAR(hsl.hue, 210 / 360.0f, 1e-5f);
    EXPECT_NEAR(hsl.saturation, 0.5f, 1e-5f);
    EXPECT_NEAR(hsl.lightness, 0.4f, 1e-5f);
}

TEST(Riff, HoldsChunks) {
    CRiffWriter writer(RIFF_TYPE_MODEL);
    writer.Set(7, Bytes({1}));
    writer.Set(0x10000003, Bytes({2, 3}));
    writer.Set(8, {});
    writer.Set(7, Bytes({4, 5, 6}));
    ByteArray data = writer.Save();
    EXPECT_EQ(data.Count(), 5u + 8 + 3 + 8 + 2);

    const auto file = CRiffReader::Open(data);
    ASSERT_TRUE(file);
    EXPECT_EQ(file->GetType(), RIFF_TYPE_MODEL);
    EXPECT_EQ(ByteArray(file->Find(7)), Bytes({4, 5, 6}));
    EXPECT_EQ(ByteArray(file->Find(0x10000003)), Bytes({2, 3}));
    EXPECT_TRUE(file->Find(8).empty());

    for (size_t length = 0; length < data.Count(); ++length) {
        const auto cut = CRiffReader::Open(std::span(data).first(length));
        EXPECT_EQ(bool(cut), length == 5 || length == 16) << length;  // where a chunk ends
    }
    data[4] = std::byte(RIFF_TYPES);
    EXPECT_EQ(RiffGetType(data), RIFF_TYPE_INVALID);
}

TEST(Url, BuildsAndGuardsAddresses) {
    EXPECT_EQ(UrlEncode("a Z_9/\xC3\xA4"), "a+Z_9%2F%C3%A4");
    UrlSetLanguage(3);
    EXPECT_EQ(UrlGet(URL_ID_NONE), "");
    EXPECT_EQ(UrlGetPage(URL_ID_WIKI, "Quest_1"), "https://wiki.tessarine.example/de/Quest_1");
    EXPECT_EQ(UrlGetSearch(u"ü b"), "https://wiki.tessarine.example/de/?search=%C3%BC+b");
    UrlSetLanguage(99);
    EXPECT_EQ(UrlGet(17), "https://www.tessarine.example/en/link/17");
    EXPECT_TRUE(UrlSetWebsite("http://localhost:80"));
    EXPECT_FALSE(UrlSetWebsite("localhost"));
    EXPECT_EQ(UrlGet(17), "http://localhost:80/en/link/17");
    EXPECT_EQ(UrlGet(URL_ID_WIKI), "http://wiki.localhost:80/en/");
    EXPECT_TRUE(UrlSetWebsite("https://www.tessarine.example"));
    EXPECT_EQ(UrlGet(URL_ID_WIKI), "https://wiki.tessarine.example/en/");
    for (const char* address :
         {"file:///etc/passwd", "--help", "", "https://a b", "https://a\n", "javascript:1"})
        EXPECT_FALSE(UrlOpenText(address)) << address;
}

TEST(Url, HandsTheBrowserTheAddressAsItIsAndTellsWhenThereIsNone) {
    const std::string folder = testing::TempDir(), script = folder + "/xdg-open", opened = folder + "/opened";
    std::ofstream(script) << "#!/bin/sh\nexit 3\n";
    std::filesystem::permissions(script, std::filesystem::perms::owner_all);
    const std::string path = std::getenv("PATH");
    setenv("PATH", (folder + ":" + path).c_str(), 1);
    std::promise<void> failure;
    EXPECT_TRUE(UrlOpenText("https://a/", [&] { failure.set_value(); }));
    EXPECT_EQ(failure.get_future().wait_for(std::chrono::seconds(20)), std::future_status::ready);
    std::ofstream(script) << "#!/bin/sh\nprintf '%s %s' $# \"$1\" >'" << opened << ".new'\nmv '" << opened
                          << ".new' '" << opened << "'\n";
    EXPECT_TRUE(UrlOpenText("https://a/?b=$(c)&d='e'"));
    setenv("PATH", path.c_str(), 1);

    std::string text;
    for (int tries = 0; text.empty() && tries < 12'000; ++tries) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        std::getline(std::ifstream(opened), text);
    }
    EXPECT_EQ(text, "1 https://a/?b=$(c)&d='e'");
}
