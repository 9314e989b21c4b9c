// What a character can look like: how many faces, hair styles and colours there are to choose from.
//
// Each of three chapters brought choices of its own. A character stores one index into a list that joins
// them, and its models and colours are found by chapter:
//
//     const AppearanceChoice hair =
//         *ConstCharSplitAppearanceIndex(CHAR_APPEARANCE_HAIR, stored, profession, sex);
#pragma once

#include <cstdint>
#include <optional>

constexpr uint32_t CHAR_PROFESSIONS = 11;  // with 0, which is none
constexpr uint32_t CHAR_APPEARANCE_CHAPTERS = 3;

enum ECharSex : uint32_t { CHAR_SEX_MALE, CHAR_SEX_FEMALE, CHAR_APPEARANCE_SEXES };

// The slots of a character's appearance word.
enum ECharAppearance : uint32_t {
    CHAR_APPEARANCE_FACE,
    CHAR_APPEARANCE_HAIR_COLOR,
    CHAR_APPEARANCE_HAIR,
    CHAR_APPEARANCE_PROFESSION,
    CHAR_APPEARANCE_RACE,
    CHAR_APPEARANCE_HEIGHT,
    CHAR_APPEARANCE_SEX,
    CHAR_APPEARANCE_SKIN_COLOR,
    CHAR_APPEARANCES,
};

// 0 for slots that aren't chosen from a list, and for chapters without the profession, which is never 0 here.
uint32_t ConstCharGetAppearanceCount(ECharAppearance slot, uint32_t chapter, uint32_t profession,
                                     ECharSex sex);

struct AppearanceChoice {
    uint32_t chapter;
    uint32_t local;

    bool operator==(const AppearanceChoice&) const = default;
};

// These three are for the slots with a joined list: hair, its colour, and the skin's.
uint32_t ConstCharGetAppearanceChoiceCount(ECharAppearance slot, uint32_t profession, ECharSex sex);
// None beyond the list: then the index counts within whichever chapter the caller had in mind.
std::optional<AppearanceChoice> ConstCharSplitAppearanceIndex(ECharAppearance slot, uint32_t index,
                                                              uint32_t profession, ECharSex sex);
// A choice that the list leaves out, since an earlier chapter has its like, gives 0.
uint32_t ConstCharJoinAppearanceIndex(ECharAppearance slot, AppearanceChoice choice, uint32_t profession,
                                      ECharSex sex);
