// The number of faces, hair styles and colours that a character can have.
//
// Each of three chapters has its own choices. A character stores an index into a list that joins them, while
// models and colours are found by chapter:
//
//     const AppearanceChoice hair =
//         *ConstCharSplitAppearanceIndex(CHAR_APPEARANCE_HAIR, stored, profession, sex);
#pragma once

#include <cstdint>
#include <optional>

constexpr uint32_t CHAR_PROFESSIONS = 11;  // including 0 for none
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

// `profession` must not be 0. The count is 0 for slots without a list of choices, and for chapters without
// the profession.
uint32_t ConstCharGetAppearanceCount(ECharAppearance slot, uint32_t chapter, uint32_t profession,
                                     ECharSex sex);

struct AppearanceChoice {
    uint32_t chapter;
    uint32_t local;

    bool operator==(const AppearanceChoice&) const = default;
};

// The three functions below are for slots with a joined list: hair, hair colour and skin colour.
uint32_t ConstCharGetAppearanceChoiceCount(ECharAppearance slot, uint32_t profession, ECharSex sex);
// Nothing for an index beyond the list. It then counts within the chapter that the caller expects.
std::optional<AppearanceChoice> ConstCharSplitAppearanceIndex(ECharAppearance slot, uint32_t index,
                                                              uint32_t profession, ECharSex sex);
// 0 for a choice that the joined list leaves out, since an earlier chapter has a similar one.
uint32_t ConstCharJoinAppearanceIndex(ECharAppearance slot, AppearanceChoice choice, uint32_t profession,
                                      ECharSex sex);
