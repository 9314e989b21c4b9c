// The store's items. The server only adds the prices, by product. A product that differs between regions has
// an entry for each.
//
//     for (const uint8_t index : ConstStoreGetCategory(STORE_CATEGORY_EXTRAS))
//         if (ConstStoreGet(index).IsOffered(variant)) AddTile(index);
#pragma once

#include <array>
#include <span>

#include "Base/File/FilePath.h"
#include "Base/Rtl/Coord.h"
#include "Vq/Const/ConstTextIds.h"

constexpr uint32_t STORE_ENTRIES = 100, STORE_PRODUCTS = 78, STORE_CHAPTERS = 4;
enum EStoreCategory : uint8_t { STORE_CATEGORY_CHAPTERS, STORE_CATEGORY_EXTRAS, STORE_CATEGORIES };
// The layout of an item's page.
enum EStoreDisplay : uint8_t {
    STORE_DISPLAY_CHAPTER,
    STORE_DISPLAY_EXTRA,
    STORE_DISPLAY_NONE,
    STORE_DISPLAY_SKILL_PACK,
};
constexpr uint32_t STORE_VARIANT_ALL = 0;

// Indexed by product, from 1.
constexpr ConstTextRun CONST_TEXTS_STORE_NAME = {29'500, STORE_PRODUCTS - 1};
constexpr ConstTextRun CONST_TEXTS_STORE_SUMMARY = CONST_TEXTS_STORE_NAME.Then(STORE_PRODUCTS - 1);
constexpr ConstTextRun CONST_TEXTS_STORE_DESCRIPTION = CONST_TEXTS_STORE_SUMMARY.Then(STORE_PRODUCTS - 1);

struct StoreEntry {
    uint32_t index, product;
    EStoreCategory category;
    uint8_t quantityMax;  // for each account
    uint32_t variant;
    EStoreDisplay display;
    // The description's first parameter is the summary.
    TextId name, summary, description;
    // Pictures of the tile, two for the description, and one for a skill pack's page; 0 for none.
    std::array<FileId, 4> pictures;
    // The used part of the first picture's 256 × 256 texels, from the top left corner.
    Coord2u pictureDims;

    bool IsOffered(uint32_t storeVariant) const {
        return variant == STORE_VARIANT_ALL || variant == storeVariant;
    }
};

// Each chapter, numbered from 1, has two pictures of its landscape.
constexpr FileId ConstStoreGetViewFile(uint32_t chapter, uint32_t view) {
    return 0x40C200 + 2 * chapter + view;
}

const StoreEntry& ConstStoreGet(uint32_t index);
// The category's entries in display order.
std::span<const uint8_t> ConstStoreGetCategory(uint32_t category);
uint32_t ConstStoreGetVariant(uint32_t territory, uint32_t textLanguage);
