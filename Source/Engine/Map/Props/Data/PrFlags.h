// What a map says of a prop, and the slots of its model's textures that the map fills.
#pragma once

#include <cstdint>

enum EPrFlags : uint8_t {
    PR_FLAG_NO_OUTLINE = 0x01,      // walkers ignore its model's outlines and floors
    PR_FLAG_ALWAYS_DRAWN = 0x02,    // from anywhere, and never as an impostor: a landmark
    PR_FLAG_ALLOW_IMPOSTOR = 0x04,  // though it has an id
    PR_FLAG_NO_SUN = 0x08,          // directional lights don't reach it
    PR_FLAG_NO_IMPOSTOR = 0x10,
    PR_FLAG_MIRRORS = 0x20,        // gets the nearest cube map
    PR_FLAG_BENDS_PICTURE = 0x40,  // gets the picture, and is drawn over it too
    PR_FLAG_NO_SIGHT = 0x80,       // its model's solids block nothing
};

enum EPrBlitSlot : uint8_t {
    PR_BLIT_PAINTED = 1,  // colours and painters work on the second of these, if the model has it
    PR_BLIT_PAINTED_SECOND = 2,
    PR_BLIT_OWN = 3,  // the texture that the map names for this prop
    PR_BLIT_CUBE_MAP = 4,
    PR_BLIT_PICTURE = 5,
};

// Among the class flags of a model's geometry: what its floors sound like.
enum EPrSurfaceClass : uint32_t {
    PR_CLASS_WOOD = 0x10,
    PR_CLASS_STONE = 0x80,
    PR_CLASS_METAL = 0x100,
};
