#include "Vq/Const/ConstItem.h"

#include "Vq/Const/ConstMission.h"
#include "Vq/Const/ConstOutfit.h"

namespace {

constexpr uint32_t GRADES = 3;
constexpr uint32_t IRON = ConstItemGetElementOf(ITEM_FORM_INGOT, 2);

// The first formula is plain ironwork. The others repeat all combinations of element, form and grade.
constexpr auto s_formulas = [] {
    std::array<ItemFormula, ITEM_FORMULAS> rows = {{{150, 75, 0, 1, {{{IRON, 15, 10, 1}}}}}};
    for (uint32_t i = 0; i + 1 < ITEM_FORMULAS; ++i) {
        const uint32_t main = i % ITEM_ELEMENTS, grade = i / ITEM_ELEMENTS / ITEM_FORMS % GRADES;
        const auto form = static_cast<EItemElementForm>(i / ITEM_ELEMENTS % ITEM_FORMS);
        ItemFormula& row = rows[i + 1] = {float(50 << 2 * grade), 25u << 2 * grade, grade / 2, 0, {}};
        const auto add = [&](uint32_t element, uint32_t quantity, float chance) {
            const bool isNew = element != main || !row.ingredientCount;
            if (isNew)
                row.ingredients[row.ingredientCount++] = {element, quantity, float(quantity / 2), chance};
        };
        add(main, 6 + 4 * grade, 1);
        add(ConstItemGetElementOf(form, grade), 2 + 2 * grade, 0.5f);
        if (grade) add(ConstItemGetElementOf(form, ITEM_STUFFS_COMMON + grade - 1), 2, 0.2f);
    }
    return rows;
}();

}  // namespace

TextId ConstItemGetAttributeText(uint32_t attribute) {
    ASSERT(attribute < ITEM_ATTRIBUTES);
    return attribute && attribute < ITEM_WORDS ? CONST_TEXTS_ITEM_WORD[attribute - 1] : TEXT_ID_NONE;
}

TextId ConstItemGetDescriptionText(uint32_t description) {
    ASSERT(description < ITEM_DESCRIPTIONS);
    return description < ITEM_DESCRIPTIONS_WORDED ? CONST_TEXTS_ITEM_DESCRIPTION[description] : TEXT_ID_EMPTY;
}

ItemElement ConstItemGetElement(uint32_t element) {
    ASSERT(element < ITEM_ELEMENTS);
    // In the sheet, two of the metals have changed places.
    const uint32_t cell = element == 38 ? 40 : element == 40 ? 38 : element;
    return {CONST_TEXTS_ITEM_ELEMENT[element], element % ITEM_STUFFS >= ITEM_STUFFS_COMMON, false, element,
            cell};
}

const ItemFormula& ConstItemGetFormula(uint32_t formula) {
    ASSERT(formula < ITEM_FORMULAS);
    return s_formulas[formula];
}

uint32_t ConstItemFindFormula(uint32_t mainElement, EItemElementForm secondForm, uint32_t grade) {
    ASSERT(mainElement < ITEM_ELEMENTS && grade < GRADES);
    return 1 + mainElement + ITEM_ELEMENTS * (secondForm + ITEM_FORMS * grade);
}

ItemStarter ConstItemGetStarterItems(uint32_t chapter, uint32_t profession, uint32_t type) {
    ASSERT(chapter && chapter < CHAPTERS && profession < CHAR_PROFESSIONS && type < ITEM_STARTER_TYPES);
    if (!profession || type >= OUTFIT_PIECES) return {};
    // The second chapter uses other materials. A profession without one there uses the other chapters'.
    constexpr uint8_t MATERIALS[2][CHAR_PROFESSIONS] = {{0, 3, 22, 16, 20, 32, 29, 11, 12, 0, 0},
                                                        {0, 19, 23, 5, 6, 9, 8, 0, 0, 13, 14}};
    const uint32_t own = MATERIALS[chapter == 2][profession];
    return {ConstOutfitGetPiece(profession, OUTFIT_STARTER, static_cast<EOutfitPiece>(type)),
            own ? own : MATERIALS[chapter != 2][profession]};
}
