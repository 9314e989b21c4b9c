// The materials of props. A few pale textures repeat over all of them. Colour and shade come from a second
// layer, the palette: a vertex's tint selects the row, and its light the column. So a new colour needs
// neither a texture nor a draw call.
#pragma once

#include "Sandbox/Content/Model/ModelLook.h"

enum EPropPattern : uint8_t {
    PATTERN_MASONRY,
    PATTERN_TILES,
    PATTERN_PLANKS,
    PATTERN_PLAIN,
    PATTERN_ROCK,
    PATTERN_BARK,
    PATTERN_BIRCH,
    PATTERN_STRAW,
    // The following patterns don't repeat: meshes have their own texture coordinates.
    PATTERN_GLASS,
    PATTERN_MOSAIC,
    PATTERN_LEAVES,
    PATTERNS,
};
constexpr float PATTERN_PLANK_WIDTH = 20;

// The cells of PATTERN_LEAVES, from left to right.
enum EPropLeaves { LEAVES_BROAD, LEAVES_SMALL, LEAVES_NEEDLES, LEAVES_BLOSSOM, LEAVES_KINDS };

// A vertex may be between two neighbouring tints: for moss on rock and old stone.
enum EPropTint : uint8_t {
    TINT_WHITE,
    TINT_CREAM,
    TINT_OCHRE,
    TINT_ROSE,
    TINT_SKY,
    TINT_SANDSTONE,
    TINT_DRESSED,
    TINT_ROCK,
    TINT_MOSS,
    TINT_MARBLE,
    TINT_BRICK,
    TINT_TERRACOTTA,
    TINT_RUSSET,
    TINT_SLATE,
    TINT_VERDIGRIS,
    TINT_DARK_WOOD,
    TINT_WOOD,
    TINT_GREY_WOOD,
    TINT_STRAW,
    TINT_IRON,
    TINT_GOLD,
    TINT_RED,
    TINT_BLUE,
    TINT_TEAL,
    TINT_WATER,
    TINT_SOOT,
    TINT_FIR,
    TINT_OAK,
    TINT_LIME,
    TINT_AUTUMN,
    TINT_PINK,
    TINTS,
};

struct Stuff {
    EPropPattern pattern;
    EPropTint tint;
};
constexpr Stuff STUFF_STONE = {PATTERN_MASONRY, TINT_SANDSTONE},
                STUFF_DRESSED = {PATTERN_PLAIN, TINT_DRESSED};
constexpr Stuff STUFF_BRICK = {PATTERN_MASONRY, TINT_BRICK}, STUFF_SOOT = {PATTERN_PLAIN, TINT_SOOT};
constexpr Stuff STUFF_BEAM = {PATTERN_PLANKS, TINT_DARK_WOOD}, STUFF_WOOD = {PATTERN_PLANKS, TINT_WOOD};
constexpr Stuff STUFF_IRON = {PATTERN_PLAIN, TINT_IRON}, STUFF_GOLD = {PATTERN_PLAIN, TINT_GOLD};
// The rows of PROP_SIGN_WORDS.
enum EPropSign : uint8_t { SIGN_KILNFORD, SIGN_TESSEL, SIGN_ROTUNDA };
constexpr float PROP_SIGN_ROWS = 4;

constexpr Stuff STUFF_GLASS = {PATTERN_GLASS, TINT_WHITE}, STUFF_MOSAIC = {PATTERN_MOSAIC, TINT_WHITE};

// The length in units after which it repeats, or 0.
float StuffGetPeriod(EPropPattern pattern);
ModelLook StuffGetLook(EPropPattern pattern);
// The palette's texture coordinates for a tint, with light from 0 to 1.
Coord2f StuffGetPaletteUv(float tint, float light);

class CCatalog;
void StuffListFiles(CCatalog& catalog);
