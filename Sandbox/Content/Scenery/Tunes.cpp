// The town's music: tunes of a bit more than a minute, which the players vary from verse to verse.
#include "Sandbox/Content/Scenery/Tunes.h"

namespace {

constexpr uint32_t STRINGS = MUSIC_WITH_STRINGS, DRUMS = MUSIC_WITH_DRUMS, SECOND = MUSIC_WITH_SECOND,
                   PASSING = MUSIC_WITH_PASSING;

// A dance on market day.
constexpr std::string_view MARKET_START = R"("D"z6 | "G"z6 |)";
constexpr std::string_view MARKET = R"(
    "D"A2d f2e | "G"d2B B3 | "D"A2d f2a | "A"e4z2 |
    "Bm"d2f b2a | "G"g2d B2d | "D"f2d "A"e2c | "D"d4z2 |)";
constexpr std::string_view MARKET_TURN = R"(
    "G"b2a g2d | "D"a2f d3 | "Em"g2f e2B | "A"c2e a3 |
    "Bm"b2a f2d | "G"g2f g2b | "D"a2f "A"e2c | "D"d4z2 |)";
constexpr MusicVerse MARKET_VERSES[] = {{MARKET_START, MUSIC_LUTE},
                                        {MARKET, MUSIC_LUTE, DRUMS},
                                        {MARKET_TURN, MUSIC_LUTE, DRUMS | SECOND},
                                        {MARKET, MUSIC_FLUTE, DRUMS | STRINGS},
                                        {MARKET_TURN, MUSIC_FLUTE, DRUMS | STRINGS | SECOND},
                                        {MARKET, MUSIC_DULCIMER, DRUMS | STRINGS | PASSING},
                                        {MARKET_TURN, MUSIC_FLUTE, DRUMS | STRINGS | SECOND | PASSING}};

// A walk over the bridge.
constexpr std::string_view BRIDGE_START = R"("G"z8 | "C"z8 |)";
constexpr std::string_view BRIDGE = R"(
    "G"B2d2 g3f | "C"e4 c2e2 | "G"d2B2 "D"A2B2 | "Am"c4 "D"A4 |
    "G"B2d2 g3a | "Em"b4 g2e2 | "C"e2g2 "D"f2d2 | "G"g6z2 |)";
constexpr std::string_view BRIDGE_TURN = R"(
    "Em"b3a g2e2 | "Bm"f4 d2B2 | "C"c2e2 g2e2 | "D"f4 a4 |
    "Em"g3f e2B2 | "C"c2e2 "G"d2B2 | "Am"c3B "D"A2F2 | "G"G6z2 |)";
constexpr MusicVerse BRIDGE_VERSES[] = {{BRIDGE_START, MUSIC_FLUTE},
                                        {BRIDGE, MUSIC_FLUTE},
                                        {BRIDGE_TURN, MUSIC_FLUTE, STRINGS},
                                        {BRIDGE, MUSIC_DULCIMER, STRINGS | SECOND | PASSING},
                                        {BRIDGE_TURN, MUSIC_FLUTE, STRINGS | SECOND}};

// Lamps in the evening.
constexpr std::string_view LAMPS_START = R"("Em"z6 | "C"z6 | "Em"z6 | "D"z6 |)";
constexpr std::string_view LAMPS = R"(
    "Em"B4e2 | "Em"g3f e2 | "D"f4d2 | "Bm"B6 |
    "C"c3d e2 | "G"d4B2 | "Am"A2c2e2 | "B"^d6 |)";
constexpr std::string_view LAMPS_TURN = R"(
    "Em"e4g2 | "G"b4g2 | "D"a3g f2 | "Bm"d6 |
    "C"e3f g2 | "G"d4g2 | "B"f4^d2 | "Em"e6 |)";
constexpr MusicVerse LAMPS_VERSES[] = {{LAMPS_START, MUSIC_DULCIMER, STRINGS},
                                       {LAMPS, MUSIC_DULCIMER},
                                       {LAMPS_TURN, MUSIC_DULCIMER, STRINGS},
                                       {LAMPS, MUSIC_FLUTE, STRINGS | SECOND},
                                       {LAMPS_TURN, MUSIC_FLUTE, STRINGS | SECOND}};

// A round at the potters'.
constexpr std::string_view KILN_START = R"("A"z6 | "G"z6 |)";
constexpr std::string_view KILN = R"(
    "A"e2c A2c | "G"d2B G3 | "A"A2c e2a | "G"g3 "D"f3 |
    "A"e2c A2c | "G"d2e d2B | "Em"G2B "G"d2B | "A"A4z2 |)";
constexpr std::string_view KILN_TURN = R"(
    "D"f2a a2f | "A"e2c e3 | "G"d2g g2d | "Em"e2d B3 |
    "D"f2a a2f | "A"a2e c3 | "G"d2B "Em"G2B | "A"A4z2 |)";
constexpr MusicVerse KILN_VERSES[] = {{KILN_START, MUSIC_DULCIMER, DRUMS},
                                      {KILN, MUSIC_DULCIMER, DRUMS},
                                      {KILN, MUSIC_DULCIMER, DRUMS | SECOND},
                                      {KILN_TURN, MUSIC_REED, DRUMS | STRINGS},
                                      {KILN, MUSIC_DULCIMER, DRUMS | STRINGS | PASSING},
                                      {KILN_TURN, MUSIC_REED, DRUMS | STRINGS | SECOND},
                                      {KILN, MUSIC_LUTE, DRUMS | SECOND}};

// The ferry comes home.
constexpr std::string_view FERRY_START = R"("Bm"z8 | "G"z8 |)";
constexpr std::string_view FERRY = R"(
    "Bm"f4 d2f2 | "G"g4 d4 | "D"f3e d2A2 | "A"c4 e4 |
    "Bm"d4 f2b2 | "F#m"a4 f4 | "G"g3f "A"e2c2 | "Bm"B6z2 |)";
constexpr std::string_view FERRY_TURN = R"(
    "D"a4 f2d2 | "A"e3f e2c2 | "Bm"d4 f4 | "F#m"c4 A4 |
    "G"B3c d2g2 | "D"f4 a4 | "Em"g3f "A"e2c2 | "D"d6z2 |)";
constexpr MusicVerse FERRY_VERSES[] = {{FERRY_START, MUSIC_LUTE},
                                       {FERRY, MUSIC_LUTE, STRINGS},
                                       {FERRY_TURN, MUSIC_FLUTE, STRINGS},
                                       {FERRY, MUSIC_LUTE, STRINGS | SECOND | PASSING},
                                       {FERRY_TURN, MUSIC_FLUTE, STRINGS | SECOND}};

constexpr MusicTune TUNES[SCENERY_TUNES] = {
    {.verses = MARKET_VERSES, .sharps = 2, .eighthSeconds = 0.235f, .harp = "0-31-3", .drums = "D-sk-s"},
    {.verses = BRIDGE_VERSES, .sharps = 1, .eighthSeconds = 0.29f, .harp = "0-3-1-43"},
    {.verses = LAMPS_VERSES, .sharps = 1, .eighthSeconds = 0.33f, .harp = "012343"},
    {.verses = KILN_VERSES, .sharps = 2, .eighthSeconds = 0.215f, .harp = "0-3143", .drums = "D-sDks"},
    {.verses = FERRY_VERSES, .sharps = 2, .eighthSeconds = 0.34f, .harp = "01234321"}};

}  // namespace

std::span<const MusicTune> SceneryGetTunes() { return TUNES; }
