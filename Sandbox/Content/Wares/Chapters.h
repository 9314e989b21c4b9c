// What the chapters' posters and the books of their skills have in common.
#pragma once

#include "Sandbox/Content/Skin/Skin.h"
#include "Sandbox/Content/Wares/Wares.h"

// Of those in Tabard/Emblems.h.
enum EWareEmblem : uint32_t {
    WARE_EMBLEM_SUN = 0,
    WARE_EMBLEM_MOON = 1,
    WARE_EMBLEM_TOWER = 3,
    WARE_EMBLEM_BELL = 4,
    WARE_EMBLEM_HAMMERS = 6,
    WARE_EMBLEM_ANCHOR = 8,
    WARE_EMBLEM_CROWN = 14,
};

// Chapter 0 is what all share.
inline constexpr struct WareChapter {
    const char16_t* number;  // on pictures, which have no words but the game's name
    std::string_view view, hero, second;
    float focus;  // of its view, from left to right
    std::string_view views[2];
    EWareEmblem emblem;
    PaintColor color;
} WARE_CHAPTERS[1 + STORE_CHAPTERS] = {
    // clang-format off
    {u"", "Stands", "Challenger", "Champion", 0.5f, {}, WARE_EMBLEM_HAMMERS, PaintRgb(0x6C4424)},
    {u"I", "Square", "Champion", "Limelight", 0.62f, {"River", "Dome"}, WARE_EMBLEM_TOWER, PaintRgb(0x284C98)},
    {u"II", "Lagoon", "Figurehead", "Russet", 0.05f, {"Lagoon", "Jetty"}, WARE_EMBLEM_ANCHOR, PaintRgb(0x1C7C7C)},
    {u"III", "Harbour", "Domino", "Crier", 0.85f, {"Harbour", "Dusk"}, WARE_EMBLEM_BELL, PaintRgb(0x78346C)},
    {u"IV", "Terrace", "Lampblack", "Giant", 0.8f, {"Terrace", "StoneRing"}, WARE_EMBLEM_MOON, PaintRgb(0x6C1C28)},
    // clang-format on
};

// A round badge with a sign that reaches from −1 to 1.
void WarePaintBadge(CSkin& skin, Coord2f middle, float radius, const Sdf& sign, const PaintColor& color);

// False for an entry that has another kind of picture.
bool WarePaintPoster(CCanvas& canvas, uint32_t index);
