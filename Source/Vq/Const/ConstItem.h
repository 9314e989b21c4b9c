// Items that the client itself knows: materials and formulas, books, a new character's clothes, and the words
// for modifiers. ConstItemPvp.h has the equipment for PvP.
//
//     for (const ItemIngredient& ingredient : ConstItemGetFormula(formula).GetIngredients()) ...
#pragma once

#include <array>
#include <span>

#include "Base/File/FilePath.h"
#include "Vq/Const/ConstItemDefs.h"
#include "Vq/Const/ConstTextIds.h"

// Models of items. Each file contains an interface picture, and the model's texture has the next file id.
enum EItemModel : uint32_t {
    ITEM_MODEL_SWORD,
    ITEM_MODEL_HAMMER,
    ITEM_MODEL_GLAIVE,
    ITEM_MODEL_KNIFE,
    ITEM_MODEL_FLAIL,
    ITEM_MODEL_JAVELIN,
    ITEM_MODEL_BOW,
    ITEM_MODEL_ROD,
    ITEM_MODEL_STAFF,
    ITEM_MODEL_SHIELD,
    ITEM_MODEL_LANTERN,
    ITEM_MODEL_SLING,
    ITEM_MODEL_CRATE,
    ITEM_MODEL_JUG,
    ITEM_MODEL_SATCHEL,
    ITEM_MODEL_POUCH,
    ITEM_MODEL_COINS,
    ITEM_MODEL_DYE,
    ITEM_MODEL_PRY_BAR,
    ITEM_MODEL_LENS,
    ITEM_MODEL_SOAP,
    ITEM_MODEL_BOOK,
    ITEM_MODEL_PAGE,
    ITEM_MODEL_LOAF,
    ITEM_MODEL_KEY,
    ITEM_MODEL_TUSK,
    ITEM_MODEL_FITTING,
    ITEM_MODEL_GRIP,
    ITEM_MODEL_PLAQUE,
    ITEM_MODEL_LINING,
    ITEM_MODEL_SEAL,
    ITEM_MODELS,
    ITEM_MODEL_FIRST_ELEMENT = 0x80,
};
constexpr FileId ConstItemGetModelFile(uint32_t model) { return 0x230000 + 2 * model; }

// Words that name markers add to an item's name. Rows beyond these have no text.
enum EItemWord : uint32_t {
    ITEM_WORD_NONE,  // named by the modifier behind the marker
    ITEM_WORD_KEEN,
    ITEM_WORD_EAGER,
    ITEM_WORD_THIRSTY,
    ITEM_WORD_JAGGED,
    ITEM_WORD_HUMMING,
    ITEM_WORD_QUILTED,
    ITEM_WORD_WAXED,
    ITEM_WORD_RIVETED,
    ITEM_WORD_SPANGLED,
    ITEM_WORD_THE_OX,
    ITEM_WORD_THE_WALL,
    ITEM_WORD_THE_EAVES,
    ITEM_WORD_LONG_EVENINGS,
    ITEM_WORD_THE_WELL,
    ITEM_WORD_MOTTO_WELL_BEGUN,
    ITEM_WORD_MOTTO_NOT_DONE_YET,
    ITEM_WORD_MOTTO_MEASURE_TWICE,
    ITEM_WORD_MOTTO_MANY_HANDS,
    ITEM_WORD_MOTTO_WASTE_NOT,
    ITEM_WORD_MOTTO_MIND_THE_GAP,
    ITEM_WORDS,
};
TextId ConstItemGetAttributeText(uint32_t attribute);

// Sentences at the end of a tooltip. Rows beyond these show nothing.
enum EItemDescription : uint32_t {
    ITEM_DESCRIPTION_LOAF,
    ITEM_DESCRIPTION_TUSK,
    ITEM_DESCRIPTION_KEY,
    ITEM_DESCRIPTION_BOOK,
    ITEM_DESCRIPTION_PAGE,
    ITEM_DESCRIPTION_BUNDLE,
    ITEM_DESCRIPTION_TOME,
    ITEM_DESCRIPTION_BAG,
    ITEM_DESCRIPTIONS_WORDED,
};
TextId ConstItemGetDescriptionText(uint32_t description);

// Materials have seven forms with six stuffs each, except that the last form lacks one.
enum EItemElementForm : uint32_t {
    ITEM_FORM_TILE,
    ITEM_FORM_TIMBER,
    ITEM_FORM_CLOTH,
    ITEM_FORM_HIDE,
    ITEM_FORM_GLASS,
    ITEM_FORM_POWDER,
    ITEM_FORM_INGOT,
    ITEM_FORMS,
};
constexpr uint32_t ITEM_STUFFS = 6, ITEM_STUFFS_COMMON = 3;
constexpr uint32_t ConstItemGetElementOf(EItemElementForm form, uint32_t stuff) {
    return form * ITEM_STUFFS + stuff;
}
struct ItemElement {
    TextId name;
    bool isRare, isHidden;
    uint32_t position;  // in the material bag; ITEM_ELEMENTS if it has none
    uint32_t cell;      // of its small picture in the common sheet
};
ItemElement ConstItemGetElement(uint32_t element);

struct ItemIngredient {
    uint32_t element, quantity;
    float salvageQuantity, salvageChance;  // returned when the item is salvaged
};
struct ItemFormula {
    float worth;
    uint32_t goldCost, skillPointCost;
    uint32_t ingredientCount;
    std::array<ItemIngredient, 4> ingredients;

    std::span<const ItemIngredient> GetIngredients() const { return {ingredients.data(), ingredientCount}; }
};
const ItemFormula& ConstItemGetFormula(uint32_t formula);
// The formula needs mostly `mainElement`, and some of another. Higher grades (below 3) cost more, and add a
// rare element.
uint32_t ConstItemFindFormula(uint32_t mainElement, EItemElementForm secondForm, uint32_t grade);

enum EItemBookType : uint32_t {
    ITEM_BOOK_TYPE_STORY,
    ITEM_BOOK_TYPE_CIPHER,
    ITEM_BOOK_TYPE_COLLECTION,
    ITEM_BOOK_TYPE_LETTER,
    ITEM_BOOK_TYPE_NONE,
};
constexpr uint32_t ITEM_BOOK_FLAG_ACTION = 0x2;  // pages have a button
enum EItemPageFlags : uint32_t {
    ITEM_PAGE_PICTURE_OF_MODEL = 0x1,
    ITEM_PAGE_PICTURE_SMALL = 0x2,
    ITEM_PAGE_REMOVABLE = 0x4,
};
constexpr uint32_t ITEM_PAGE_NO_ITEM = UINT32_MAX;
struct ItemBookPage {
    uint32_t itemDef;  // of the item that is this page
    uint32_t page, flags;
    FileId picture;
};
struct ItemBook {
    uint32_t book = ITEM_BOOKS;
    EItemBookType type = ITEM_BOOK_TYPE_NONE;
    uint32_t flags = 0;
    TextId description = TEXT_ID_NONE;
    FileId picture = 0;
    std::span<const ItemBookPage> pages = {};
};
// The books that exist. Other rows are empty.
enum EItemBook : uint32_t {
    ITEM_BOOK_ALMANAC,
    ITEM_BOOK_TALE,
    ITEM_BOOK_CIPHER,
    ITEM_BOOK_CABINET,
    ITEM_BOOK_LETTER,
    ITEM_BOOKS_WRITTEN,
};
ItemBook ConstItemGetBook(uint32_t book);

// The first five types are the pieces of an outfit (ConstOutfit.h).
constexpr uint32_t ITEM_STARTER_TYPES = 6;
struct ItemStarter {
    uint32_t compositeId = 0;  // 0 for none
    uint32_t material = 0;
};
ItemStarter ConstItemGetStarterItems(uint32_t chapter, uint32_t profession, uint32_t type);

constexpr ConstTextRun CONST_TEXTS_ITEM_WORD = {17'000, ITEM_WORDS - 1};
constexpr ConstTextRun CONST_TEXTS_ITEM_DESCRIPTION = {17'100, ITEM_DESCRIPTIONS_WORDED};
constexpr ConstTextRun CONST_TEXTS_ITEM_ELEMENT = {17'150, ITEM_ELEMENTS};
