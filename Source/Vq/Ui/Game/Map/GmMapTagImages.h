// The images that make up the tag of a place. Each world has its own shapes for tags, and marks on them tell
// how far the player has come.
#pragma once

#include "Base/File/Asset.h"
#include "Base/Rtl/Array.h"
#include "Engine/Frame/FrameEngineMsg.h"
#include "Vq/Const/ConstMission.h"

struct GmMapTagArt {
    PictureAsset picture;
    Coord2f size;       // of one image
    FrameInsets empty;  // the edges that don't count toward the tag's size
    Coord2f middle;     // the point that is put on the tag's middle
    bool isGlow = false;
};
enum EGmMapTagImage : uint8_t {
    MAP_TAG_ART,
    MAP_TAG_HOLDER,  // the art in the colour of the faction that holds the place
    MAP_TAG_EMBLEM,  // the emblem of the guild that holds the place
    MAP_TAG_UNKNOWN,
};
struct GmMapTagImage {
    EGmMapTagImage kind = MAP_TAG_ART;
    const GmMapTagArt* art = nullptr;
    uint32_t cell = 0;
    bool pulses = false;

    bool operator==(const GmMapTagImage&) const = default;
};

// All that a tag depends on.
struct GmMapTagState {
    uint32_t mission = MISSION_NOWHERE, world = 0;
    uint32_t flags = 0;                 // EMissionFlags
    uint32_t icon = MISSION_TYPE_TOWN;  // GmApiGetMissionMapIcon
    bool isSmall = false;               // on the overview of a world
    bool isHovered = false;
    bool inHardMode = false;
    // What the player has done there in the current mode. The medal is that of CharCliGetMissionMedal.
    bool hasFirstGoal = false, hasSecondGoal = false, isCleared = false;
    uint32_t medal = 0;
    uint32_t faction = MISSION_FACTION_NONE;
};
// The images from the lowest up.
TArray<GmMapTagImage> GmMapGetTagImages(const GmMapTagState& state);
