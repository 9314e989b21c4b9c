#include "Vq/Ui/Game/Looks/StylistLook.h"

#include "Base/Rtl/Random.h"
#include "Vq/Char/CharData.h"

namespace {

constexpr ECharAppearance LISTED[] = {CHAR_APPEARANCE_FACE, CHAR_APPEARANCE_HAIR_COLOR, CHAR_APPEARANCE_HAIR,
                                      CHAR_APPEARANCE_SKIN_COLOR};

uint32_t Set(uint32_t word, ECharAppearance slot, uint32_t value) {
    return (word & ~CharDataAppearanceSet(slot, ~0u)) | CharDataAppearanceSet(slot, value);
}

constexpr struct {
    uint8_t profession;
    ECharSex sex;
    uint8_t hair, replacement;
} POOR_IN_COLOR[] = {
    {1, CHAR_SEX_MALE, 0, 3},     {1, CHAR_SEX_MALE, 1, 3},   {1, CHAR_SEX_MALE, 21, 3},
    {1, CHAR_SEX_FEMALE, 20, 10}, {2, CHAR_SEX_MALE, 17, 4},  {2, CHAR_SEX_MALE, 20, 4},
    {2, CHAR_SEX_FEMALE, 22, 2},  {3, CHAR_SEX_MALE, 0, 3},   {3, CHAR_SEX_MALE, 4, 3},
    {3, CHAR_SEX_MALE, 5, 3},     {3, CHAR_SEX_MALE, 6, 3},   {3, CHAR_SEX_MALE, 7, 3},
    {3, CHAR_SEX_MALE, 8, 3},     {3, CHAR_SEX_MALE, 17, 3},  {3, CHAR_SEX_MALE, 18, 3},
    {3, CHAR_SEX_MALE, 19, 3},    {3, CHAR_SEX_FEMALE, 4, 3}, {4, CHAR_SEX_MALE, 19, 15},
    {8, CHAR_SEX_MALE, 2, 3},     {9, CHAR_SEX_MALE, 3, 2},   {10, CHAR_SEX_MALE, 1, 0},
    {10, CHAR_SEX_FEMALE, 6, 3},
};

}  // namespace

uint32_t StylistGetCount(uint32_t word, ECharAppearance slot) {
    const uint32_t profession = CharDataAppearanceGet(CHAR_APPEARANCE_PROFESSION, word);
    const auto sex = static_cast<ECharSex>(CharDataAppearanceGet(CHAR_APPEARANCE_SEX, word));
    if (std::ranges::find(LISTED, slot) == std::end(LISTED)) return 0;
    if (slot != CHAR_APPEARANCE_FACE) return ConstCharGetAppearanceChoiceCount(slot, profession, sex);
    uint32_t count = 0;
    for (uint32_t chapter = 0; chapter < CHAR_APPEARANCE_CHAPTERS; ++chapter)
        count += ConstCharGetAppearanceCount(slot, chapter, profession, sex);
    return count;
}

uint32_t StylistChoose(uint32_t word, ECharAppearance slot, uint32_t choice) {
    const uint32_t count = StylistGetCount(word, slot);
    if (!count) return word;
    return Set(word, slot, choice == count ? 0 : std::min(choice, count - 1));
}

uint32_t StylistChooseRandom(uint32_t word) {
    for (const ECharAppearance slot : LISTED)
        word = StylistChoose(word, slot, RandomGetUnsigned() % StylistGetCount(word, slot));
    return word;
}

uint32_t StylistSwitchSex(uint32_t word) {
    return Set(word, CHAR_APPEARANCE_SEX, !CharDataAppearanceGet(CHAR_APPEARANCE_SEX, word));
}

uint32_t StylistFit(uint32_t word) {
    for (const ECharAppearance slot : LISTED)
        word = Set(word, slot, std::min(CharDataAppearanceGet(slot, word), StylistGetCount(word, slot) - 1));
    return word;
}

uint32_t StylistGetSize(uint32_t word) {
    return (CharDataAppearanceGet(CHAR_APPEARANCE_HEIGHT, word) + STYLIST_SIZE_USUAL) % STYLIST_SIZES;
}
uint32_t StylistSetSize(uint32_t word, uint32_t size) {
    return Set(word, CHAR_APPEARANCE_HEIGHT, (size + STYLIST_SIZE_USUAL) % STYLIST_SIZES);
}

uint32_t StylistShowHairColor(uint32_t word) {
    const auto has = [&](ECharAppearance slot, uint32_t value) {
        return CharDataAppearanceGet(slot, word) == value;
    };
    for (const auto& row : POOR_IN_COLOR)
        if (has(CHAR_APPEARANCE_PROFESSION, row.profession) && has(CHAR_APPEARANCE_SEX, row.sex) &&
            has(CHAR_APPEARANCE_HAIR, row.hair))
            return Set(word, CHAR_APPEARANCE_HAIR, row.replacement);
    return word;
}
