#include "Sandbox/Server/Portal/Guide.h"

#include <algorithm>
#include <cctype>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Str.h"

namespace {

constexpr char PAGE[] =
    R"(<!doctype html>
<html lang="%s">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>%s – Tessarine</title>
<style>
body { background: #101830; color: #f0f0f0; font: 1.1em/1.5 sans-serif; margin: 2em auto; max-width: 42em; padding: 0 1em; }
h1, h2, b, nav a:hover { color: #ffeab8; }
h2 { font-size: 1.2em; margin: 1.6em 0 0.4em; }
p, ul, ol, table { margin: 0.4em 0; }
a { color: #8fc7ff; }
nav a { display: inline-block; margin-right: 1.2em; }
td { padding: 0.1em 1.2em 0.1em 0; vertical-align: top; }
kbd { background: #2a3a66; border-radius: 0.3em; padding: 0.05em 0.45em; }
</style>
<nav>%s</nav>
<h1>%s</h1>
%s
)";
constexpr std::string_view CHAPTER = "<h2>";
constexpr GuideWords FOUND = {"What was found",
                              "<p>Nothing has all those words. Try one alone, or a topic above.</p>"},
                     GERMAN_FOUND = {"Gefunden",
                                     "<p>Nichts enthält alle diese Wörter. Versuch es mit einem davon oder "
                                     "mit einem Thema oben.</p>"};

// What stands in the game's links: the numbers of Url.h, and what the wiki's names begin with.
constexpr std::pair<std::string_view, std::string_view> LINKS[] = {
    {"link/3", "missions"},         {"link/4", "start"},
    {"link/5", "fights"},           {"link/19", "things"},
    {"link/39", "company"},         {"link/", "trouble"},
    {"Game_link:Quest_", "quests"}, {"Game_link:Skills_for_profession_", "professions"},
    {"Game_link:Skill_", "fights"}, {"Game_link:", "missions"},
    {"Guild:", "company"},
};

const GuideTopic& FindTopic(std::string_view page) {
    const auto link = std::ranges::find_if(LINKS, [&](const auto& each) {
        const bool isWhole = std::isdigit(static_cast<unsigned char>(each.first.back()));
        return isWhole ? page == each.first : page.starts_with(each.first);
    });
    if (link != std::end(LINKS)) page = link->second;
    const std::span<const GuideTopic> topics = GuideGetTopics();
    const auto topic = std::ranges::find(topics, page, &GuideTopic::name);
    return topic == topics.end() ? topics[0] : *topic;
}

TArray<std::string_view> SplitChapters(std::string_view text) {
    TArray<std::string_view> chapters;
    while (!text.empty()) {
        const size_t end = std::min(text.find(CHAPTER, CHAPTER.size()), text.size());
        chapters.Add(text.substr(0, end));
        text.remove_prefix(end);
    }
    return chapters;
}

// Without its markup.
std::u16string GetPlainText(std::string_view chapter) {
    std::string text;
    bool isTag = false;
    for (const char c : chapter) {
        isTag |= c == '<';
        if (!isTag) text += c;
        isTag &= c != '>';
    }
    return StrFromUtf8(text);
}

bool HasWords(std::string_view chapter, std::u16string_view words) {
    const std::u16string text = GetPlainText(chapter);
    while (!words.empty()) {
        const size_t end = std::min(words.find(u' '), words.size());
        if (end && StrFindI(text, words.substr(0, end)) == text.npos) return false;
        words.remove_prefix(std::min(end + 1, words.size()));
    }
    return true;
}

std::string Search(const GuideWords GuideTopic::*language, std::string_view search) {
    std::string found;
    for (const GuideTopic& topic : GuideGetTopics())
        for (const std::string_view chapter : SplitChapters((topic.*language).chapters))
            // The topic's title says what its chapters needn't repeat.
            if (HasWords(StrPrintf("%s %s", (topic.*language).title, chapter), StrFromUtf8(search)))
                found += chapter;
    return found;
}

}  // namespace

std::string GuideWrite(std::string_view path, std::string_view search) {
    const bool isGerman = path.starts_with("/de/");
    const GuideWords GuideTopic::*language = isGerman ? &GuideTopic::german : &GuideTopic::english;
    const std::string_view folder = isGerman ? "/de/" : "/en/";
    std::string ways;
    for (const GuideTopic& topic : GuideGetTopics())
        StrAppendf(ways, "<a href=\"%s%s\">%s</a>\n", folder, topic.name, (topic.*language).title);

    GuideWords shown = FindTopic(path.substr(std::min(folder.size(), path.size()))).*language;
    const std::string found = search.empty() ? std::string() : Search(language, search);
    if (!search.empty()) shown = isGerman ? GERMAN_FOUND : FOUND;
    if (!found.empty()) shown.chapters = found;
    return StrPrintf(PAGE, isGerman ? "de" : "en", shown.title, ways, shown.title, shown.chapters);
}
