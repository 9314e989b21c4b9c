#include "Vq/Name/GmName.h"

#include <gtest/gtest.h>

#include "Base/Rtl/Str.h"
#include "Vq/Name/Assets.h"
#include "Vq/Name/GmChatText.h"
#include "Vq/Name/GmEmail.h"

TEST(GmName, MarksWhatBreaksTheRules) {
    constexpr auto character = GmNameCheckKind0, guild = GmNameCheckKind1, tag = GmNameCheckKind2;
    constexpr ENameMode latin = NAME_MODE_LATIN, japanese = NAME_MODE_JAPANESE, korean = NAME_MODE_KOREAN;
    const struct {
        NameCheck (*check)(std::u16string_view, ENameMode);
        ENameMode mode;
        std::u16string_view name, marked;
        uint32_t failed, vacant;
    } cases[] = {
        {character, latin, u"Ila Marsh", u"Ila Marsh", 0, 10},
        {character, latin, u"", u"", 2 | 8, 19},
        {character, latin, u"Ila ", u"Ila#", 8 | 16, 15},
        {character, latin, u" ila  MArsh", u"##la #M#rsh", 16, 8},
        {character, latin, u"Ilä Mar5", u"Il# Mar#", 16 | 32, 11},
        {character, latin, u"An7a Lée", u"An#a L#e", 16 | 32, 11},
        {character, latin, u"7Ila", u"#Ila", 8 | 32, 15},
        {character, latin, u"Ila Of The Long Marsh", u"Ila Of The Long Mar##", 1, 0},
        {guild, latin, u"Ila Of The Long Marsh", u"Ila Of The Long Marsh", 0, 10},
        // Each Chinese mode knows only its own form of "dragon".
        {character, NAME_MODE_CHINESE_SIMPLIFIED, u"小龙龍", u"小龙#", 16, 11},
        {character, NAME_MODE_CHINESE_TRADITIONAL, u"小龙龍", u"小#龍", 16, 11},
        {character, NAME_MODE_CHINESE_SIMPLIFIED, u"Ila 7", u"Ila##", 4 | 32 | 64, 11},
        {character, NAME_MODE_CHINESE_SIMPLIFIED, u"A一二三四五六七八", u"A一二三四五六七#", 1, 0},
        {character, japanese, u"ルー・さくら", u"ルー・さくら", 0, 4},
        {character, japanese, u"ー桜・", u"#桜#", 16, 10},
        {character, japanese, u"Aー龙", u"A##", 4 | 16, 12},
        {character, korean, u"하늘 7", u"하늘 7", 0, 15},
        {character, korean, u"하늘", u"하늘", 2, 17},
        {tag, latin, u"ILA", u"ILA", 0, 1},
        {tag, korean, u"하 7", u"하##", 32 | 64, 1},
        {tag, japanese, u"さくらんぼ", u"さくらん#", 1, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(StrToUtf8(c.name));
        const NameCheck check = c.check(c.name, c.mode);
        EXPECT_EQ(StrToUtf8(check.marked), StrToUtf8(c.marked));
        EXPECT_EQ(check.failedRuleFlags, c.failed);
        EXPECT_EQ(check.vacantEnglishCount, c.vacant);
    }
}

TEST(GmName, NormalizesBlanksAndCapitals) {
    std::u16string name = u"\t iLA \r\n éMÉ  m ";
    EXPECT_EQ(GmNameNormalize(name), 0u);
    EXPECT_EQ(StrToUtf8(name), "Ila émÉ M");
    name = u"  x ";
    EXPECT_EQ(GmNameNormalize(name), NAME_ERROR_TOO_SHORT);
}

TEST(GmChatText, KeepsTheScriptsOfTheLanguage) {
    const struct {
        std::u16string_view text, filtered;
        ETextLanguage language;
        bool allowsAnyScript;
        uint32_t failures;
    } cases[] = {
        {u"Żółć, да!", u"Żółć, ##!", TEXT_LANGUAGE_POLISH, false, 8},
        {u"да か", u"да #", TEXT_LANGUAGE_RUSSIAN, false, 8},
        {u"да か", u"да か", TEXT_LANGUAGE_ENGLISH, true, 0},
        {u"a\n\u202E\xD83D", u"a###", TEXT_LANGUAGE_ENGLISH, true, 2},
        {u"0123456789", u"012345678", TEXT_LANGUAGE_ENGLISH, false, 1},
    };
    for (const auto& c : cases) {
        const ChatText text = GmChatTextFilter(c.text, 10, c.language, c.allowsAnyScript);
        EXPECT_EQ(StrToUtf8(text.filtered), StrToUtf8(c.filtered));
        EXPECT_EQ(text.failureFlags, c.failures);
    }
}

TEST(GmEmail, SaysWhatIsWrong) {
    const std::u16string tooLong = std::u16string(60, u'a') + u"@b.c";
    const struct {
        std::u16string_view address;
        std::optional<TextId> asNew, atLogin = asNew;
    } cases[] = {
        {u"Ila.o'Marsh+7@mail-2.example.com", {}},
        {u"ila@partner", TEXT_EMAIL_DOMAIN, {}},
        {u"i#a@example.com", TEXT_EMAIL_CHARACTER, {}},
        {u"", TEXT_EMAIL_EMPTY},
        {tooLong, TEXT_EMAIL_TOO_LONG},
        {u"ila <a@example.com>", TEXT_EMAIL_CHARACTER},
        {u"a@b@example.com", TEXT_EMAIL_AT_SIGN},
        {u"a..b@example.com", TEXT_EMAIL_LOCAL_PART},
        {u"a@example-.com", TEXT_EMAIL_DOMAIN},
        {u"a@", TEXT_EMAIL_DOMAIN},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(GmNameCheckEmail(c.address, EMAIL_MODE_NEW), c.asNew) << StrToUtf8(c.address);
        EXPECT_EQ(GmNameCheckEmail(c.address, EMAIL_MODE_LOGIN), c.atLogin) << StrToUtf8(c.address);
    }
}
