// The props of the sandbox's maps: their files, and the data for placing them. A prop stands on its origin
// and faces +y. Any thread may call.
//
//     const PropOutline house = PropGetOutline(PROP_HOUSE + 2);
//     map.props.Add({PROP_HOUSE + 2, map.OnGround(at), turnRadians});
#pragma once

#include "Base/File/FilePath.h"
#include "Sandbox/Content/Land/TerrainShadows.h"

// Further forms of a kind have the following ids. The ids of buildings are below PROP_WELL.
enum : FileId {
    PROP_HOUSE = 0x220000,  // eight for towns, then two cottages and a barn
    PROP_COTTAGE = PROP_HOUSE + 8,
    PROP_BARN = PROP_HOUSE + 10,
    PROP_HALL,
    PROP_BELL_TOWER = 0x220020,
    PROP_WINDMILL,
    PROP_KILN,
    PROP_FORGE,  // needs PR_FLAG_BENDS_PICTURE

    PROP_WALL = 0x220040,  // along x: one for towns, and one for the arena
    PROP_LOW_WALL,
    PROP_TOWER,
    PROP_GATE,  // players pass along y, as on the bridge
    PROP_BRIDGE,
    PROP_TERRACE,  // entered at the origin, towards +y, like the jetty
    PROP_JETTY,
    PROP_STAND,

    PROP_WELL = 0x220060,
    PROP_STATUE,  // needs PR_FLAG_MIRRORS
    PROP_GLOBE,   // needs PR_FLAG_BENDS_PICTURE
    PROP_MOSAIC,
    PROP_LANTERN,
    PROP_BENCH,
    PROP_FENCE,
    PROP_CART,
    PROP_HAYSTACK,
    PROP_DUMMY,
    PROP_BOAT,
    PROP_SIGNPOST = 0x220070,  // at the town's gate, with its front to the east
    PROP_DOWNS_SIGNPOST,       // at the crossroads, with its front to the south
    PROP_BANNER = 0x220078,    // has its cloth in PR_BLIT_OWN
    PROP_RED_BANNER,           // these team banners take colours and painters in PR_BLIT_PAINTED
    PROP_BLUE_BANNER,
    PROP_STALL = 0x220080,  // three
    PROP_BARRELS = 0x220088,
    PROP_CRATES,
    PROP_POTS,
    PROP_LOGS,

    PROP_ROTUNDA = 0x2200A0,
    PROP_COLUMN,  // three: whole, broken, fallen
    PROP_ARCH = 0x2200A8,

    PROP_OAK = 0x2200C0,    // three
    PROP_BIRCH = 0x2200C8,  // two
    PROP_FIR = 0x2200D0,    // two
    PROP_CHERRY = 0x2200D8,
    PROP_BUSH = 0x2200E0,  // two
    PROP_CROP = 0x2200E4,  // two
    PROP_ROCK = 0x2200E8,  // four

    // Cloths for a banner's PR_BLIT_OWN: the town's, and those of the two teams.
    PROP_CLOTH_TOWN = 0x221000,
    PROP_CLOTH_RED,
    PROP_CLOTH_BLUE,
    PROP_SIGN_WORDS,
    PROP_TEXTURES = 0x221010,
};

constexpr float PROP_WALL_LENGTH = 400, PROP_WALL_HEIGHT = 230, PROP_GATE_WIDTH = 660;
constexpr float PROP_BRIDGE_LENGTH = 1400, PROP_FENCE_LENGTH = 160, PROP_MOSAIC_RADIUS = 330;
constexpr float PROP_TERRACE_DEPTH = 560, PROP_LANTERN_HEIGHT = 150, PROP_CROP_LENGTH = 270;

// A gate is open until it is told to shut. PROP_GATE_SHUTS and PROP_GATE_OPENS move it, and hold their last
// pose.
enum EPropGateSequence : uint32_t { PROP_GATE_STANDS_OPEN = 1, PROP_GATE_SHUTS, PROP_GATE_OPENS };

// In the prop's own frame.
struct PropOutline {
    Coord2f halfSize{};  // size of the ground that it occupies
    TArray<TerrainCaster> casters;
};
PropOutline PropGetOutline(FileId model);
