// The files that people are made of. A person is a skeleton on which one part for each component is combined.
// Parts take their looks from the model's textures, into which each part's pictures are first painted:
//
//     const PeoplePartId boots = {CHAR_SEX_FEMALE, COMPOSITE_FEET, PeopleGetOutfit(profession, OUTFIT_GRAND)};
//     const FileId geometry = boots.GetGeometry(), picture = boots.GetPicture(COMPOSITE_BLIT_DRESS);
#pragma once

#include "Base/File/FilePath.h"
#include "Vq/Const/ConstComposite.h"
#include "Vq/Const/ConstOutfit.h"

// By EOutfitPiece. Any mix of the first four joins without a gap.
constexpr ECompositeComponent PEOPLE_OUTFIT_COMPONENTS[OUTFIT_PIECES] = {
    COMPOSITE_FEET, COMPOSITE_LEGS, COMPOSITE_HANDS, COMPOSITE_CHEST, COMPOSITE_HEADGEAR};

enum EPeopleOutfit : uint32_t {
    PEOPLE_BARE,
    // Those of the professions lie between.
    PEOPLE_MOTLEY = 1 + (CHAR_PROFESSIONS - 1) * OUTFIT_GRADES,
    PEOPLE_EFFIGY,  // a head of clay: as a hat, or on a chest piece
    PEOPLE_SMOCK,   // what townspeople wear
    PEOPLE_OUTFITS
};
constexpr EPeopleOutfit PeopleGetOutfit(uint32_t profession, EOutfitGrade grade) {
    return EPeopleOutfit{1 + (profession - 1) * OUTFIT_GRADES + grade};
}

// Each of these is the man's; the woman's is the next.
constexpr FileId PEOPLE_FILE_SKELETON = 0x210000;
constexpr FileId PEOPLE_FILE_MOTIONS = 0x210002;  // the skeleton's animation file

constexpr FileId PEOPLE_FILE_UNPAINTED = 0x210004;  // what a part shows where a model is given no texture
constexpr FileId PEOPLE_FILE_PARTS = 0x214000;

struct PeoplePartId {
    ECharSex sex;
    ECompositeComponent component;
    uint32_t kind = 0;  // which face, hair or outfit

    // Men's and women's skulls are alike enough to share what is worn on them.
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
    // What is worn as a model by itself, which lies on the ground and has the icon.
    constexpr FileId GetLoose() const {
        return PeoplePartId{CHAR_SEX_MALE, component, kind}.GetGeometry() + 1;
    }
    // Of the skin or the dress, to which hair, brows and beards count; 0 for none. What an outfit leaves bare
    // shows the bare part's picture. Each picture and mask has its half-size companion under the next id.
    constexpr FileId GetPicture(ECompositeBlit blit) const {
        const bool isDress = IsWorn() || component == COMPOSITE_HAIR;
        const bool has = component == COMPOSITE_FACE ||
                         (component != COMPOSITE_CAPE && isDress == (blit == COMPOSITE_BLIT_DRESS));
        return has ? GetGeometry() + 2 + 4 * blit : 0;
    }
    // Its alpha says where dye or the skin's colour goes. Hair and bare hands take their colour all over.
    constexpr FileId GetMask(ECompositeBlit blit) const {
        const bool has = blit == COMPOSITE_BLIT_DRESS ? IsWorn() : component != COMPOSITE_HANDS;
        return has && GetPicture(blit) ? GetPicture(blit) + 2 : 0;
    }
};

// Attachment points, beside those of Gait.h. What is held stands upright in its own file, with its grip at
// the origin; a shield faces +y.
enum EPeoplePoint : uint32_t {
    PEOPLE_POINT_LEFT_HAND = 0x0932B878,
    PEOPLE_POINT_RIGHT_HAND = 0x5F19EA9B,
    PEOPLE_POINT_LEFT_FOOT = 0x0932A411,
    PEOPLE_POINT_RIGHT_FOOT = 0x5F19F6F2,
    PEOPLE_POINT_SHIELD = 0x2AE38F,
    PEOPLE_POINT_GROUND = 0x2483CC,
};
