#include "Base/Services/Profile.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "Base/Rtl/Str.h"
#include "Base/Services/Settings.h"

TEST(Profile, ReadsWhatPeopleWrite) {
    CProfile profile;
    profile.AddText(
        u"\uFEFFalone=1\r\n\r\n; not=this\r\n[ Login ]\r\n  DefSize = 640 , 480,\" a, \"\"b\"\" \",-7\r\n"
        u"word\r\ntext=Hello, all\r\n[other\r\n0=0x10,1e3,99999999999,x\r\n[LOGIN]\nword=2");
    EXPECT_EQ(profile.Get(u"", u"Alone").ToInt(), 1);
    const CProfileValue& size = profile.Get(u"login", u"defsize");
    EXPECT_EQ(size.ToUnsigned(), 640u);
    EXPECT_EQ(size[1].ToUnsigned(), 480u);
    EXPECT_EQ(size[2].ToString(), u" a, \"b\" ");
    EXPECT_EQ(size[3].ToInt(), -7);
    EXPECT_EQ(size[3].ToUnsigned(5), 5u);
    EXPECT_EQ(size[4].ToInt(6), 6);
    EXPECT_EQ(profile.Get(u"Login", u"text").ToString(), u"Hello, all");
    EXPECT_EQ(profile.Get(u"Login", u"word").ToInt(), 2);

    const CProfileValue& other = profile.Get(u"other", u"0");
    EXPECT_EQ(other.ToInt(), 16);
    EXPECT_EQ(other[1].ToFloat(), 1000.0f);
    EXPECT_EQ(other[2].ToInt(3), 3);
    EXPECT_EQ(other[3].ToFloat(0.5f), 0.5f);
    EXPECT_EQ(profile.Get(u"nothing", u"x").ToString(u"y"), u"y");

    std::u16string names;
    for (const ProfileSection& section : profile.GetSections())
        for (const ProfileKey& key : section.keys) names += section.name + u"." + key.name + u" ";
    EXPECT_EQ(names, u".alone Login.DefSize Login.word Login.text Login.word other.0 ");
}

TEST(Profile, WritesWhatItReads) {
    const std::u16string texts[] = {
        u"",   u"plain",         u" blanks ", u"a,b", u"\"quoted\"", u"says \"hi\", loud",
        u"\"", u"ключ=значение", u"[x]",      u";"};
    CProfile profile;
    profile.Set(u"Window", u"Rect", 10, -20, 3000000000u, 0.1f);
    for (const std::u16string& text : texts) profile.Set(u"Texts", u"old", text);
    for (size_t i = 0; i < std::size(texts); ++i) profile.Set(u"Texts", StrPrintf(u"%u", i), texts[i], 7);
    profile.Set(u"Texts", u"name", u"x\n[Window]\nRect=1");

    CProfile again;
    again.AddText(StrFromUtf8(profile.Write()));
    for (size_t i = 0; i < std::size(texts); ++i) {
        const CProfileValue& value = again.Get(u"Texts", StrPrintf(u"%u", i));
        EXPECT_EQ(value[0].ToString(), texts[i]);
        EXPECT_EQ(value[1].ToInt(), 7);
    }
    EXPECT_EQ(again.Get(u"Window", u"Rect")[1].ToInt(), -20);
    EXPECT_EQ(again.Get(u"Window", u"Rect")[2].ToUnsigned(), 3000000000u);
    EXPECT_EQ(again.Get(u"Window", u"Rect")[3].ToFloat(), 0.1f);
    EXPECT_EQ(again.Get(u"Texts", u"name").ToString(), u"x [Window] Rect=1");
    EXPECT_EQ(again.FindSection(u"Texts")->keys.Count(), std::size(texts) + 2);
}

TEST(Settings, LiveInTheUsersFolder) {
    const std::string folder = testing::TempDir() + "Settings";
    std::filesystem::remove_all(folder);
    setenv("XDG_CONFIG_HOME", folder.c_str(), 1);
    EXPECT_EQ(InGetTerritory(), -1);
    ASSERT_TRUE(InSetTerritory(5));
    std::ofstream(folder + "/tessarine/settings.ini", std::ios::app) << "[Music]\nMusicPath=/a b/c\n";
    EXPECT_EQ(InGetTerritory(), 5);
    EXPECT_EQ(OsRegReadProgramString(u"Music", u"MusicPath"), u"/a b/c");

    // What can't be read must not be written over.
    std::filesystem::remove(folder + "/tessarine/settings.ini");
    std::filesystem::create_directory(folder + "/tessarine/settings.ini");
    EXPECT_FALSE(InSetTerritory(1));
    EXPECT_EQ(InGetTerritory(), -1);
    std::filesystem::remove_all(folder);
}
