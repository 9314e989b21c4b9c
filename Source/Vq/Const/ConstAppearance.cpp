#include "Vq/Const/ConstAppearance.h"

#include <array>
#include <initializer_list>

#include "Base/Rtl/Math.h"

namespace {

constexpr uint32_t INDEX_END = 32;
constexpr uint32_t FIRST_LATER_PROFESSION = 7;  // this and all later professions belong to a single chapter

// Indexed by chapter and profession, which starts at 1.
using Counts = uint8_t[CHAR_APPEARANCE_CHAPTERS][CHAR_PROFESSIONS - 1];

// clang-format off
constexpr Counts s_faces[CHAR_APPEARANCE_SEXES] = {
    {{9, 11, 10, 11, 12, 11, 0, 0, 0, 0},  {7, 7, 7, 7, 7, 7, 7, 7, 0, 0},  {8, 8, 8, 8, 8, 8, 0, 0, 10, 8}},
    {{16, 13, 11, 15, 13, 12, 0, 0, 0, 0}, {7, 7, 7, 7, 7, 8, 7, 7, 0, 0},  {8, 8, 8, 8, 8, 8, 0, 0, 9, 9}},
};
constexpr Counts s_hair[CHAR_APPEARANCE_SEXES] = {
    {{9, 10, 12, 9, 8, 9, 0, 0, 0, 0},     {9, 8, 8, 8, 8, 9, 8, 9, 0, 0},          {9, 9, 10, 10, 9, 9, 0, 0, 11, 12}},
    {{10, 10, 10, 11, 10, 9, 0, 0, 0, 0},  {10, 10, 10, 10, 10, 10, 10, 10, 0, 0},  {9, 9, 8, 11, 9, 9, 0, 0, 13, 11}},
};
constexpr Counts s_hairColors =
    {{8, 7, 5, 11, 8, 10, 0, 0, 0, 0},  {8, 8, 5, 11, 8, 10, 7, 7, 0, 0},  {16, 16, 16, 16, 16, 16, 0, 0, 16, 16}};
constexpr Counts s_skinColors =
    {{8, 7, 7, 7, 6, 9, 0, 0, 0, 0},    {7, 7, 6, 6, 6, 6, 6, 7, 0, 0},    {8, 8, 8, 8, 8, 8, 0, 0, 8, 8}};
// clang-format on

constexpr uint32_t Bits(std::initializer_list<uint32_t> positions) {
    uint32_t bits = 0;
    for (const uint32_t position : positions) bits |= 1u << position;
    return bits;
}

// Choices of later chapters that aren't in the joined lists.
constexpr struct {
    ECharAppearance slot;
    uint32_t profession;
    std::optional<ECharSex> sex;
    uint32_t chapter;
    uint32_t locals;
} s_leftOut[] = {
    {CHAR_APPEARANCE_HAIR_COLOR, 1, {}, 1, ~0u},
    {CHAR_APPEARANCE_HAIR_COLOR, 2, {}, 1, ~Bits({0, 1, 6, 7})},
    {CHAR_APPEARANCE_HAIR_COLOR, 3, {}, 1, ~Bits({0, 1, 3})},
    {CHAR_APPEARANCE_HAIR_COLOR, 4, {}, 1, ~Bits({8})},
    {CHAR_APPEARANCE_HAIR_COLOR, 5, {}, 1, Bits({1, 4})},
    {CHAR_APPEARANCE_HAIR_COLOR, 6, {}, 1, ~Bits({0, 4, 5, 7})},
    {CHAR_APPEARANCE_HAIR, 1, CHAR_SEX_MALE, 2, Bits({1})},
    {CHAR_APPEARANCE_HAIR, 3, CHAR_SEX_MALE, 1, Bits({0})},
    {CHAR_APPEARANCE_HAIR, 3, CHAR_SEX_MALE, 2, Bits({0})},
    {CHAR_APPEARANCE_HAIR, 3, CHAR_SEX_FEMALE, 1, Bits({6})},
    {CHAR_APPEARANCE_HAIR, 3, CHAR_SEX_FEMALE, 2, Bits({3})},
    {CHAR_APPEARANCE_SKIN_COLOR, 1, {}, 1, Bits({5})},
    {CHAR_APPEARANCE_SKIN_COLOR, 2, {}, 1, Bits({5})},
    {CHAR_APPEARANCE_SKIN_COLOR, 3, {}, 1, Bits({5})},
    {CHAR_APPEARANCE_SKIN_COLOR, 4, {}, 1, Bits({5})},
    {CHAR_APPEARANCE_SKIN_COLOR, 5, {}, 1, Bits({5})},
    {CHAR_APPEARANCE_SKIN_COLOR, 5, {}, 2, Bits({7})},
    {CHAR_APPEARANCE_SKIN_COLOR, 6, {}, 1, Bits({5})},
};

// For each chapter, a mask of its choices that are in the joined list.
std::array<uint32_t, CHAR_APPEARANCE_CHAPTERS> GetListed(ECharAppearance slot, uint32_t profession,
                                                         ECharSex sex) {
    ASSERT(slot == CHAR_APPEARANCE_HAIR || slot == CHAR_APPEARANCE_HAIR_COLOR ||
           slot == CHAR_APPEARANCE_SKIN_COLOR);
    std::array<uint32_t, CHAR_APPEARANCE_CHAPTERS> listed;
    for (uint32_t chapter = 0; chapter < listed.size(); ++chapter)
        listed[chapter] = MathBitMaskCreate(ConstCharGetAppearanceCount(slot, chapter, profession, sex));
    for (const auto& row : s_leftOut)
        if (row.slot == slot && row.profession == profession && row.sex.value_or(sex) == sex)
            listed[row.chapter] &= ~row.locals;
    return listed;
}

}  // namespace

uint32_t ConstCharGetAppearanceCount(ECharAppearance slot, uint32_t chapter, uint32_t profession,
                                     ECharSex sex) {
    ASSERT(slot < CHAR_APPEARANCES && chapter < CHAR_APPEARANCE_CHAPTERS && sex < CHAR_APPEARANCE_SEXES);
    ASSERT(profession && profession < CHAR_PROFESSIONS);
    switch (slot) {
        case CHAR_APPEARANCE_FACE: return s_faces[sex][chapter][profession - 1];
        case CHAR_APPEARANCE_HAIR: return s_hair[sex][chapter][profession - 1];
        case CHAR_APPEARANCE_HAIR_COLOR: return s_hairColors[chapter][profession - 1];
        case CHAR_APPEARANCE_SKIN_COLOR: return s_skinColors[chapter][profession - 1];
        default: return 0;
    }
}

uint32_t ConstCharGetAppearanceChoiceCount(ECharAppearance slot, uint32_t profession, ECharSex sex) {
    uint32_t count = 0;
    for (const uint32_t locals : GetListed(slot, profession, sex)) count += MathBitCount(locals);
    return count;
}

std::optional<AppearanceChoice> ConstCharSplitAppearanceIndex(ECharAppearance slot, uint32_t index,
                                                              uint32_t profession, ECharSex sex) {
    if (index >= INDEX_END) index = 0;
    const auto listed = GetListed(slot, profession, sex);
    // Colours of professions that belong to a single chapter always come from that.
    if (profession >= FIRST_LATER_PROFESSION && slot != CHAR_APPEARANCE_HAIR)
        return AppearanceChoice{listed[1] ? 1u : 2u, index};
    for (uint32_t chapter = 0; chapter < listed.size(); ++chapter)
        for (uint32_t locals = listed[chapter]; locals; locals &= locals - 1)
            if (!index--) return AppearanceChoice{chapter, MathLowBitPos(locals)};
    return {};
}

uint32_t ConstCharJoinAppearanceIndex(ECharAppearance slot, AppearanceChoice choice, uint32_t profession,
                                      ECharSex sex) {
    ASSERT(choice.chapter < CHAR_APPEARANCE_CHAPTERS);
    if (!choice.chapter || profession >= FIRST_LATER_PROFESSION) return choice.local;
    const auto listed = GetListed(slot, profession, sex);
    if (choice.local >= INDEX_END || !(listed[choice.chapter] >> choice.local & 1)) return 0;
    uint32_t index = MathBitCount(listed[choice.chapter] & MathBitMaskCreate(choice.local));
    for (uint32_t chapter = 0; chapter < choice.chapter; ++chapter) index += MathBitCount(listed[chapter]);
    return index;
}
