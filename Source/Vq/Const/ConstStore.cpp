#include "Vq/Const/ConstStore.h"

#include <algorithm>

#include "Engine/Text/Text.h"

namespace {

constexpr FileId PICTURE_FILES = 0x40C000, SKILL_PACK_FILES = 0x40C100;

constexpr uint8_t PRODUCTS[STORE_ENTRIES] = {
    1,  1,  1,  1,  1,  1,  15, 2,  2,  2,  2,  2,  2,  16, 13, 17, 23, 21, 32, 3,  4,  5,  6,  7,  8,
    9,  10, 11, 12, 14, 22, 18, 18, 18, 18, 18, 18, 19, 19, 19, 19, 19, 19, 20, 20, 20, 20, 20, 20, 24,
    25, 26, 27, 28, 29, 30, 33, 35, 38, 39, 36, 37, 41, 40, 42, 43, 44, 45, 46, 47, 48, 50, 49, 51, 52,
    53, 54, 55, 56, 57, 59, 61, 62, 64, 58, 60, 63, 65, 66, 67, 68, 69, 70, 71, 72, 73, 75, 74, 76, 77};

constexpr uint8_t CHAPTER_ORDER[] = {33, 1,  2,  3,  4,  5,  6, 7,  8,  9,  10, 11, 12, 13, 14, 15, 16, 17,
                                     18, 43, 65, 64, 66, 36, 0, 48, 47, 46, 45, 44, 67, 31, 32, 63, 34, 35};
constexpr uint8_t EXTRA_ORDER[] = {29, 30, 38, 39, 40, 41, 21, 28, 27, 26, 25, 24, 37, 49, 23, 51,
                                   52, 53, 54, 55, 56, 57, 58, 59, 60, 61, 62, 22, 42, 20, 19, 50,
                                   68, 69, 70, 71, 72, 73, 74, 75, 76, 77, 78, 79, 80, 81, 82, 83,
                                   84, 85, 86, 87, 88, 89, 90, 91, 92, 93, 94, 95, 96, 97, 98, 99};
static_assert(std::size(CHAPTER_ORDER) + std::size(EXTRA_ORDER) == STORE_ENTRIES);

constexpr uint8_t SKILL_PACKS[] = {27, 28, 29, 49, 50, 51, 52, 53};

constexpr uint8_t GetQuantityMax(uint32_t index) {
    constexpr uint32_t CHARACTER_SLOT = 19, STYLIST = 58, NEW_FACE = 59, NEW_NAME = 60, STORAGE_PANE = 61,
                       FIVE_STYLISTS = 62, MERCENARY_SLOT = 87;
    switch (index) {
        case CHARACTER_SLOT: return 26;
        case STYLIST:
        case NEW_FACE:
        case NEW_NAME:
        case FIVE_STYLISTS: return 250;
        case STORAGE_PANE: return 4;
        case MERCENARY_SLOT: return 8;
        default: return 1;
    }
}

constexpr Coord2u GetPictureDims(uint32_t index, EStoreDisplay display) {
    constexpr uint32_t PROVING_PASS = 54, TALES = 56;
    if (index == PROVING_PASS) return {230, 230};
    return {index == TALES || display == STORE_DISPLAY_CHAPTER ? 256u : 185u, 256};
}

// The first and the last chapter in a product of the first category.
constexpr std::array<uint32_t, 2> GetChapters(uint32_t product) {
    switch (product) {
        case 2:
        case 16: return {2, 2};
        case 13:
        case 17: return {3, 3};
        case 21:
        case 23: return {4, 4};
        case 40: return {1, 3};
        case 32:
        case 42:
        case 45: return {1, 4};
        case 43: return {2, 4};
        case 44: return {3, 4};
        default: return {1, 1};
    }
}

constexpr StoreEntry MakeEntry(uint32_t index) {
    const uint32_t product = PRODUCTS[index];
    const bool isChapter = std::ranges::count(CHAPTER_ORDER, index),
               isPack = std::ranges::count(SKILL_PACKS, index);
    const EStoreDisplay display = isChapter ? STORE_DISPLAY_CHAPTER
                                  : isPack  ? STORE_DISPLAY_SKILL_PACK
                                            : STORE_DISPLAY_EXTRA;
    // Variants of a product are consecutive, and numbered from 1.
    const auto first = static_cast<uint32_t>(std::ranges::find(PRODUCTS, product) - PRODUCTS);
    const bool hasVariants = std::ranges::count(PRODUCTS, product) > 1;
    const auto [firstChapter, lastChapter] = GetChapters(product);
    return {.index = index,
            .product = product,
            .category = isChapter ? STORE_CATEGORY_CHAPTERS : STORE_CATEGORY_EXTRAS,
            .quantityMax = GetQuantityMax(index),
            .variant = hasVariants ? index - first + 1 : STORE_VARIANT_ALL,
            .display = display,
            .name = CONST_TEXTS_STORE_NAME[product - 1],
            .summary = CONST_TEXTS_STORE_SUMMARY[product - 1],
            .description = CONST_TEXTS_STORE_DESCRIPTION[product - 1],
            .pictures = {PICTURE_FILES + product, isChapter ? ConstStoreGetViewFile(firstChapter, 0) : 0,
                         isChapter ? ConstStoreGetViewFile(lastChapter, 1) : 0,
                         isPack ? SKILL_PACK_FILES + product : 0},
            .pictureDims = GetPictureDims(index, display)};
}

constexpr auto s_store = [] {
    std::array<StoreEntry, STORE_ENTRIES> entries = {};
    for (uint32_t index = 0; index < STORE_ENTRIES; ++index) entries[index] = MakeEntry(index);
    return entries;
}();

}  // namespace

const StoreEntry& ConstStoreGet(uint32_t index) {
    ASSERT(index < STORE_ENTRIES);
    return s_store[index];
}

std::span<const uint8_t> ConstStoreGetCategory(uint32_t category) {
    ASSERT(category < STORE_CATEGORIES);
    if (category == STORE_CATEGORY_CHAPTERS) return CHAPTER_ORDER;
    return EXTRA_ORDER;
}

// Only Europe has a variant for each of its languages.
uint32_t ConstStoreGetVariant(uint32_t territory, uint32_t textLanguage) {
    constexpr uint32_t EUROPE = 2;
    if (territory != EUROPE) return 1;
    switch (textLanguage) {
        case TEXT_LANGUAGE_FRENCH: return 3;
        case TEXT_LANGUAGE_ITALIAN: return 4;
        case TEXT_LANGUAGE_GERMAN: return 5;
        case TEXT_LANGUAGE_SPANISH: return 6;
        default: return 2;
    }
}
