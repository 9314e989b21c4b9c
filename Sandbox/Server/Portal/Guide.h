// The guide for players: short pages of help in English and German, which the game's links lead to. Its words
// stand in GuideTopics.cpp.
//
//     GuideWrite("/de/link/19", {})             the page about loot and crafts, in German
//     GuideWrite("/en/", "smith boots")         the chapters that have both words
#pragma once

#include <span>
#include <string>
#include <string_view>

// The page at that address, or the first topic's for one that it doesn't know.
std::string GuideWrite(std::string_view path, std::string_view search);

struct GuideWords {
    std::string_view title;
    std::string_view chapters;  // HTML; each begins with a heading
};
struct GuideTopic {
    std::string_view name;  // in addresses
    GuideWords english, german;
};
// The first is for whoever asks for nothing special.
std::span<const GuideTopic> GuideGetTopics();
