// The files of a man and a woman, and where their pictures go. A person is a skeleton on which one part for
// each component is combined. Parts take their looks from the model's texture slots, into which each part's
// pictures are first painted:
//
//     const PeoplePartId boots = {PEOPLE_WOMAN, PEOPLE_FEET, PEOPLE_LEATHER};
//     const FileId geometry = boots.GetGeometry(), picture = boots.GetPicture(PEOPLE_SLOT_DRESS);
//     const PeopleRect where = PEOPLE_RECTS[PEOPLE_SLOT_DRESS][boots.component];
#pragma once

#include "Base/File/FilePath.h"
#include "Base/Rtl/Coord.h"

enum EPeopleSex : uint32_t { PEOPLE_MAN, PEOPLE_WOMAN, PEOPLE_SEXES };

enum EPeopleComponent : uint32_t {
    PEOPLE_FACE,
    PEOPLE_HEADGEAR,
    PEOPLE_HAIR,
    PEOPLE_CHEST,
    PEOPLE_HANDS,
    PEOPLE_LEGS,
    PEOPLE_FEET,
    PEOPLE_CAPE,
    PEOPLE_COMPONENTS
};
// An outfit has a part for each of these. Any mix of them joins without a gap.
constexpr EPeopleComponent PEOPLE_OUTFIT_COMPONENTS[] = {PEOPLE_CHEST, PEOPLE_HANDS, PEOPLE_LEGS,
                                                         PEOPLE_FEET};

enum EPeopleOutfit : uint32_t { PEOPLE_BARE, PEOPLE_PLATE, PEOPLE_LEATHER, PEOPLE_ROBE, PEOPLE_OUTFITS };
enum EPeopleHair : uint32_t { PEOPLE_TOUSLED, PEOPLE_PONYTAIL, PEOPLE_LONG, PEOPLE_KNOT, PEOPLE_HAIRS };
constexpr uint32_t PEOPLE_FACES = 4;

// Hair counts as dress. The cape's slot takes one whole picture.
enum EPeopleSlot : uint8_t { PEOPLE_SLOT_SKIN, PEOPLE_SLOT_DRESS, PEOPLE_SLOT_CAPE, PEOPLE_SLOTS };
constexpr Coord2u PEOPLE_SLOT_DIMS[PEOPLE_SLOTS] = {{512, 256}, {512, 512}, {256, 128}};

// What a part's picture covers of a slot.
using PeopleRect = TRect<uint32_t>;
constexpr PeopleRect PEOPLE_RECTS[PEOPLE_SLOT_CAPE][PEOPLE_COMPONENTS] = {
    {{0, 0, 256, 128},
     {0, 0, 256, 128},
     {0, 0, 256, 128},
     {256, 0, 512, 256},
     {256, 0, 384, 128},
     {128, 128, 256, 256},
     {0, 128, 128, 256}},
    {{256, 256, 384, 384},
     {384, 256, 512, 384},
     {0, 256, 256, 512},
     {0, 0, 256, 256},
     {256, 384, 384, 512},
     {256, 0, 512, 256},
     {384, 384, 512, 512}},
};
// The skin of the hands lies within the chest's rectangle, so the chest keeps to this much of it.
constexpr PeopleRect PEOPLE_CHEST_SKIN = {256, 128, 512, 256};

// Each of these is the man's; the woman's is the next.
constexpr FileId PEOPLE_FILE_SKELETON = 0x210000;
constexpr FileId PEOPLE_FILE_MOTIONS = 0x210002;  // the skeleton's animation file
constexpr FileId PEOPLE_FILE_WHOLE = 0x210004;    // dressed for good, as one plain model
constexpr FileId PEOPLE_FILE_WHOLE_SKIN = 0x210006, PEOPLE_FILE_WHOLE_DRESS = 0x210008;

constexpr FileId PEOPLE_FILE_CAPE_PICTURE = 0x21000A;  // for those who have no colours of their own
constexpr FileId PEOPLE_FILE_PARTS = 0x214000;

struct PeoplePartId {
    EPeopleSex sex;
    EPeopleComponent component;
    uint32_t kind = 0;  // which face, hair or outfit

    constexpr FileId GetGeometry() const {
        constexpr uint32_t FILES_OF_A_PART = 16;
        return PEOPLE_FILE_PARTS +
               ((kind * PEOPLE_COMPONENTS + component) * PEOPLE_SEXES + sex) * FILES_OF_A_PART;
    }
    // A mask's alpha says where dye, or the colour of skin or hair, goes. Each picture and mask has its
    // half-size companion under the next id.
    constexpr FileId GetPicture(EPeopleSlot slot) const { return GetGeometry() + 2 + 4 * slot; }
    constexpr FileId GetMask(EPeopleSlot slot) const { return GetPicture(slot) + 2; }
    // What an outfit leaves bare shows the bare part's picture.
    constexpr bool HasPicture(EPeopleSlot slot) const {
        if (component == PEOPLE_CAPE) return false;
        if (component == PEOPLE_FACE) return true;
        return (component != PEOPLE_HAIR && kind == PEOPLE_BARE) == (slot == PEOPLE_SLOT_SKIN);
    }
};

// Attachment points, beside those of Gait.h. What is held stands upright in its own file, with its grip at
// the origin; a shield faces +y.
enum EPeoplePoint : uint32_t {
    PEOPLE_POINT_LEFT_HAND = 0x0932B878,
    PEOPLE_POINT_RIGHT_HAND = 0x5F19EA9B,
    PEOPLE_POINT_SHIELD = 0x2AE38F,
    PEOPLE_POINT_CAMERA_TARGET = 0x64B0B3FA,
};
