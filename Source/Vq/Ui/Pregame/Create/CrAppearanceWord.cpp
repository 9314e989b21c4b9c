#include "Vq/Ui/Pregame/Create/CrAppearanceWord.h"

#include "Base/Rtl/Random.h"
#include "Vq/Char/CharData.h"
#include "Vq/Composite/Data/CpsData.h"
#include "Vq/Const/ConstColor.h"

namespace {

struct Kind {
    explicit Kind(uint32_t word)
        : race(CharDataAppearanceGet(CHAR_APPEARANCE_RACE, word)),
          profession(CharDataAppearanceGet(CHAR_APPEARANCE_PROFESSION, word)),
          sex(ECharSex(CharDataAppearanceGet(CHAR_APPEARANCE_SEX, word))) {}

    uint32_t race, profession;
    ECharSex sex;
};

size_t CrAppearanceGetValueCount(const Kind& kind, ECharAppearance property) {
    const auto [race, profession, sex] = kind;
    if (!profession || !ConstCharGetAppearanceCount(property, race, profession, sex)) return 0;
    switch (property) {
        case CHAR_APPEARANCE_FACE: return CpsGetComponentIds(CpsGetFaceType(sex), race, profession).size();
        case CHAR_APPEARANCE_HAIR: return CpsGetComponentIds(CpsGetHairType(sex), race, profession).size();
        case CHAR_APPEARANCE_HAIR_COLOR: return ConstColorHairGetRange(race, sex, profession).size();
        case CHAR_APPEARANCE_SKIN_COLOR: return ConstColorSkinGetRange(race, sex, profession).size();
        default: return 0;
    }
}

// Converts an index among the chapter's own choices into the word's value.
uint32_t CrAppearanceJoinIndex(const Kind& kind, ECharAppearance property, uint32_t index) {
    if (!kind.race) return index;
    if (property != CHAR_APPEARANCE_FACE)
        return ConstCharJoinAppearanceIndex(property, {kind.race, index}, kind.profession, kind.sex);
    for (uint32_t earlier = 0; earlier < kind.race; ++earlier)
        index += ConstCharGetAppearanceCount(property, earlier, kind.profession, kind.sex);
    return index;
}

bool MayBeDrawn(ECharAppearance property, uint32_t index) {
    if (property == CHAR_APPEARANCE_HAIR_COLOR)
        return ConstColorHairGetFlags(index) & CONST_COLOR_FLAG_RANDOM;
    return property != CHAR_APPEARANCE_SKIN_COLOR || ConstColorSkinGetFlags(index) & CONST_COLOR_FLAG_RANDOM;
}

TArray<uint32_t> ListValues(const Kind& kind, ECharAppearance property, bool isForDrawing) {
    TArray<uint32_t> values;
    const size_t count = CrAppearanceGetValueCount(kind, property);
    for (uint32_t index = 0; index < count && values.Count() < CR_OPTIONS_MAX; ++index) {
        // Several indices may stand for the same choice of an earlier chapter.
        const uint32_t value = CrAppearanceJoinIndex(kind, property, index);
        if (!std::ranges::count(values, value) && (!isForDrawing || MayBeDrawn(property, index)))
            values.Add(value);
    }
    return values;
}

}  // namespace

TArray<uint32_t> CrAppearanceGetOptions(uint32_t word, ECharAppearance property) {
    return ListValues(Kind(word), property, false);
}

uint32_t CrAppearanceChange(uint32_t word, ECharAppearance property, uint32_t value) {
    const uint32_t old = CharDataAppearanceSet(property, CharDataAppearanceGet(property, word));
    return (word & ~old) | CharDataAppearanceSet(property, value);
}

int32_t CrAppearanceGetBodyScale(uint32_t word) {
    const auto packed = static_cast<int32_t>(CharDataAppearanceGet(CHAR_APPEARANCE_HEIGHT, word));
    return packed > CR_BODY_SCALE_MAX ? packed + 2 * CR_BODY_SCALE_MIN : packed;
}

uint32_t CrRandomAppearance(uint32_t race, uint32_t profession, ECharSex sex) {
    uint32_t word = CharDataAppearanceSet(CHAR_APPEARANCE_RACE, race) |
                    CharDataAppearanceSet(CHAR_APPEARANCE_PROFESSION, profession) |
                    CharDataAppearanceSet(CHAR_APPEARANCE_SEX, sex);
    for (const ECharAppearance property : {CHAR_APPEARANCE_FACE, CHAR_APPEARANCE_HAIR,
                                           CHAR_APPEARANCE_HAIR_COLOR, CHAR_APPEARANCE_SKIN_COLOR}) {
        const TArray<uint32_t> values = ListValues(Kind(word), property, true);
        if (!values.Count()) return 0;
        word |= CharDataAppearanceSet(property, values[RandomGetUnsigned() % values.Count()]);
    }
    const int32_t scale = RandomGetRange(CR_BODY_SCALE_MIN, CR_BODY_SCALE_MAX + 1);
    return word | CharDataAppearanceSet(CHAR_APPEARANCE_HEIGHT, CrAppearancePackBodyScale(scale));
}
