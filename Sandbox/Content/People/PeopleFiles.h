// The files for people. A person consists of a skeleton and one part for each component. Parts use the
// model's textures, into which each part's pictures are first painted:
//
//     const PeoplePartId boots = {CHAR_SEX_FEMALE, COMPOSITE_FEET, PeopleGetOutfit(profession, OUTFIT_GRAND)};
//     const FileId geometry = boots.GetGeometry(), picture = boots.GetPicture(COMPOSITE_BLIT_DRESS);
#pragma once

#include "Base/File/FilePath.h"
#include "Vq/Const/ConstComposite.h"
#include "Vq/Const/ConstOutfit.h"

// Indexed by EOutfitPiece. The first four pieces fit together without gaps in any combination.
constexpr ECompositeComponent PEOPLE_OUTFIT_COMPONENTS[OUTFIT_PIECES] = {
    COMPOSITE_FEET, COMPOSITE_LEGS, COMPOSITE_HANDS, COMPOSITE_CHEST, COMPOSITE_HEADGEAR};

enum EPeopleOutfit : uint32_t {
    PEOPLE_BARE,
    // The outfits of the professions have the values in between.
    PEOPLE_MOTLEY = 1 + (CHAR_PROFESSIONS - 1) * OUTFIT_GRADES,
    PEOPLE_EFFIGY,  // a head of clay, as a hat or on a chest piece
    PEOPLE_SMOCK,   // the clothes of townspeople
    PEOPLE_OUTFITS
};
constexpr EPeopleOutfit PeopleGetOutfit(uint32_t profession, EOutfitGrade grade) {
    return EPeopleOutfit{1 + (profession - 1) * OUTFIT_GRADES + grade};
}

// The following ids are the male ones; add 1 for the female ones.
constexpr FileId PEOPLE_FILE_SKELETON = 0x210000;
constexpr FileId PEOPLE_FILE_MOTIONS = 0x210002;  // the skeleton's animation file

constexpr FileId PEOPLE_FILE_UNPAINTED = 0x210004;  // the texture of parts if a model has no textures yet
constexpr FileId PEOPLE_FILE_PARTS = 0x214000;

struct PeoplePartId {
    ECharSex sex;
    ECompositeComponent component;
    uint32_t kind = 0;  // the number of the face, hair or outfit

    // Both sexes have almost the same skull, so they share hair and headgear.
    constexpr bool IsShared() const { return component == COMPOSITE_HAIR || component == COMPOSITE_HEADGEAR; }
    constexpr bool IsWorn() const {
        return component != COMPOSITE_FACE && component != COMPOSITE_HAIR && component != COMPOSITE_CAPE &&
               kind != PEOPLE_BARE;
    }

    constexpr FileId GetGeometry() const {
        constexpr uint32_t FILES_OF_A_PART = 16;
        const uint32_t part = (kind * COMPOSITE_COMPONENTS + component) * CHAR_APPEARANCE_SEXES;
        return PEOPLE_FILE_PARTS + (part + (IsShared() ? CHAR_SEX_MALE : sex)) * FILES_OF_A_PART;
    }
    // A piece of clothing as a separate model, which lies on the ground and contains the icon.
    constexpr FileId GetLoose() const {
        return PeoplePartId{CHAR_SEX_MALE, component, kind}.GetGeometry() + 1;
    }
    // The picture for the skin or for the dress, which includes hair, brows and beards; 0 for none. Where an
    // outfit leaves skin visible, the bare part's picture is shown. The next id after each picture and mask
    // is its half-size version.
    constexpr FileId GetPicture(ECompositeBlit blit) const {
        const bool isDress = IsWorn() || component == COMPOSITE_HAIR;
        const bool has = component == COMPOSITE_FACE ||
                         (component != COMPOSITE_CAPE && isDress == (blit == COMPOSITE_BLIT_DRESS));
        return has ? GetGeometry() + 2 + 4 * blit : 0;
    }
    // The mask's alpha marks areas that take the dye or the skin's colour. Hair and bare hands take the
    // colour everywhere.
    constexpr FileId GetMask(ECompositeBlit blit) const {
        const bool has = blit == COMPOSITE_BLIT_DRESS ? IsWorn() : component != COMPOSITE_HANDS;
        return has && GetPicture(blit) ? GetPicture(blit) + 2 : 0;
    }
};

// Attachment points, in addition to those of Gait.h. Held items are upright in their own files, with the grip
// at the origin. Shields face +y.
enum EPeoplePoint : uint32_t {
    PEOPLE_POINT_LEFT_HAND = 0x0932B878,
    PEOPLE_POINT_RIGHT_HAND = 0x5F19EA9B,
    PEOPLE_POINT_LEFT_FOOT = 0x0932A411,
    PEOPLE_POINT_RIGHT_FOOT = 0x5F19F6F2,
    PEOPLE_POINT_SHIELD = 0x2AE38F,
    PEOPLE_POINT_GROUND = 0x2483CC,
};
