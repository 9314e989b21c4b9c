#include <gtest/gtest.h>

#include "Sandbox/Server/Portal/Guide.h"

namespace {

bool Shows(std::string_view path, std::string_view text, std::string_view search = {}) {
    return GuideWrite(path, search).find(text) != std::string::npos;
}

}  // namespace

TEST(Guide, AnswersEachLinkInItsLanguage) {
    constexpr std::pair<std::string_view, std::string_view> pages[] = {
        {"/en/link/4", "<h1>First steps"},
        {"/en/link/3", "<h1>Missions"},
        {"/en/link/39", "<h1>Parties"},
        {"/en/link/30", "<h1>When something is wrong"},
        {"/de/link/19", "<h1>Beute"},
        {"/de/Game_link:Skill_345", "<h1>Kämpfe"},
        {"/en/Game_link:Skills_for_profession_3", "<h1>Professions"},
        {"/en/Guild:Kiln+Keepers", "<h1>Parties"},
        {"/ko/link/5", "<h1>Fights"},
        {"/de/", "<h1>Erste Schritte"},
        {"", "<h1>First steps"},
    };
    for (const auto& [path, heading] : pages) EXPECT_TRUE(Shows(path, heading)) << path;
}

TEST(Guide, FindsTheChaptersWithAllWords) {
    EXPECT_TRUE(Shows("/en/", "Harl the Smith", "SMITH armour"));
    EXPECT_FALSE(Shows("/en/", "Captain Dask", "smith armour"));
    for (const char* path : {"/en/", "/de/"}) EXPECT_TRUE(Shows(path, "Belwyn", "duel")) << path;
    EXPECT_TRUE(Shows("/de/", "Verwalterin Averil", "gründet gilde"));
    EXPECT_TRUE(Shows("/en/", "How to win", "mission")) << "by the topic's title";
    EXPECT_TRUE(Shows("/en/", "Nothing has all those words", "<script>"));
    EXPECT_FALSE(Shows("/en/", "<script>", "<script>"));
    EXPECT_FALSE(Shows("/en/", "Harl the Smith", "tbody table kbd")) << "markup isn't text";
}
