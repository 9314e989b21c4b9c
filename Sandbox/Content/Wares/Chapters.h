// Data that the chapters' posters and skill books share.
#pragma once

#include "Sandbox/Content/Skin/Skin.h"
#include "Sandbox/Content/Tabard/Emblems.h"
#include "Sandbox/Content/Wares/Wares.h"

// Entry 0 is for content that all chapters share.
inline constexpr struct WareChapter {
    const char16_t* number;  // shown in pictures, whose only words are the game's name
    std::string_view view, hero, second;
    float focus;  // horizontal position in the view, from left to right
    std::string_view views[2];
    EEmblem emblem;
    PaintColor color;
} WARE_CHAPTERS[1 + STORE_CHAPTERS] = {
    // clang-format off
    {u"", "Stands", "Challenger", "Champion", 0.5f, {}, EMBLEM_HAMMERS, PaintRgb(0x6C4424)},
    {u"I", "Square", "Champion", "Limelight", 0.62f, {"River", "Dome"}, EMBLEM_TOWER, PaintRgb(0x284C98)},
    {u"II", "Lagoon", "Figurehead", "Russet", 0.05f, {"Lagoon", "Jetty"}, EMBLEM_ANCHOR, PaintRgb(0x1C7C7C)},
    {u"III", "Harbour", "Domino", "Crier", 0.85f, {"Harbour", "Dusk"}, EMBLEM_BELL, PaintRgb(0x78346C)},
    {u"IV", "Terrace", "Lampblack", "Giant", 0.8f, {"Terrace", "StoneRing"}, EMBLEM_MOON, PaintRgb(0x6C1C28)},
    // clang-format on
};

// A round badge with a sign that extends from −1 to 1.
void WarePaintBadge(CSkin& skin, Coord2f middle, float radius, const Sdf& sign, const PaintColor& color);

// Returns false for an entry with another kind of picture.
bool WarePaintPoster(CCanvas& canvas, uint32_t index);
