// Names for the store's items, and for what an account can own. An item is an index of ConstStore.h. If it
// has regional variants, the name stands for the first.
#pragma once

#include <cstdint>

enum EStoreItem : uint32_t {
    STORE_ITEM_CHAPTER_1 = 0,
    STORE_ITEM_CHAPTER_1_MATCHES = 6,
    STORE_ITEM_CHAPTER_2,
    STORE_ITEM_CHAPTER_2_MATCHES = 13,
    STORE_ITEM_CHAPTER_3,
    STORE_ITEM_CHAPTER_3_MATCHES,
    STORE_ITEM_SEQUEL_PREVIEW,
    STORE_ITEM_SEQUEL,
    STORE_ITEM_SEQUEL_SET,  // includes the first chapter
    STORE_ITEM_CHARACTER_SLOT,
    STORE_ITEM_PATTERN_BOOK_1 = 27,  // a chapter's skills and the core skills
    STORE_ITEM_PATTERN_BOOK_2,
    STORE_ITEM_PATTERN_BOOK_3,
    STORE_ITEM_CHAPTER_1_GILDED = 31,
    STORE_ITEM_GILDING = 37,
    STORE_ITEM_CHAPTER_1_GLAZED = 43,
    STORE_ITEM_SKILLS_CORE = 49,
    STORE_ITEM_SKILLS_1,
    STORE_ITEM_SKILLS_2,
    STORE_ITEM_SKILLS_3,
    STORE_ITEM_SKILLS_SEQUEL,
    STORE_ITEM_MATCH_KIT,
    STORE_ITEM_EQUIPMENT_UNLOCKS,
    STORE_ITEM_TALES,
    STORE_ITEM_PET_UNLOCKS,
    STORE_ITEM_MAKEOVER,
    STORE_ITEM_MAKEOVER_FULL,
    STORE_ITEM_RENAME,
    STORE_ITEM_STORAGE_PANE,
    STORE_ITEM_MAKEOVER_PACK,
    STORE_ITEM_TRILOGY,
    STORE_ITEM_CHAPTER_1_AND_SEQUEL,
    STORE_ITEM_CHAPTER_2_AND_SEQUEL,
    STORE_ITEM_CHAPTER_3_AND_SEQUEL,
    STORE_ITEM_EVERYTHING,
    // The costumes of a set come before it. The wardrobe contains the lanterns, midwinter and masque sets.
    STORE_ITEM_LANTERNS_SET = 70,
    STORE_ITEM_WEDDING_SET = 73,
    STORE_ITEM_WILDWOOD_SET = 76,
    STORE_ITEM_MIDWINTER_SET = 79,
    STORE_ITEM_PAGEANT_SET = 83,  // has three parts
    STORE_ITEM_MERCENARY = 87,
    STORE_ITEM_MERCENARIES_3,
    STORE_ITEM_MERCENARIES_8,
    STORE_ITEM_REGATTA_SET = 92,
    STORE_ITEM_TOURNEY_SET = 95,
    STORE_ITEM_MASQUE_SET = 98,
    STORE_ITEM_WARDROBE,
    STORE_ITEM_NONE,
};
constexpr uint32_t STORE_ITEM_VARIANTS = 6;
constexpr bool StoreItemIsVariantOf(uint32_t item, EStoreItem first) {
    return item >= first && item < first + STORE_ITEM_VARIANTS;
}

// Bits of an account's features. Each chapter has a second bit for its edition for matches.
constexpr uint32_t STORE_FEATURE_CHAPTER_1 = 0x1, STORE_FEATURE_CHAPTER_2 = 0x2,
                   STORE_FEATURE_CHAPTER_3 = 0x4;
constexpr uint32_t STORE_FEATURE_MATCHES_1 = 0x8, STORE_FEATURE_MATCHES_2 = 0x10,
                   STORE_FEATURE_MATCHES_3 = 0x20;
constexpr uint32_t STORE_FEATURES_CHAPTERS = 0x7, STORE_FEATURES_ANY = 0x3F;

// Bits of an account's access.
constexpr uint64_t STORE_ACCESS_GILDING = 0x3F80;
constexpr uint64_t STORE_ACCESS_SEQUEL_PREVIEW = 0x1'0000, STORE_ACCESS_SEQUEL = 0x2'0000;
constexpr uint64_t STORE_ACCESS_SEQUEL_MATCHES = 0x1'0000'0000, STORE_ACCESS_TALES = 0x2'0000'0000;

// Bits for the chapters in a cart.
constexpr uint32_t STORE_CART_CHAPTER_1 = 0x2, STORE_CART_CHAPTER_2 = 0x4, STORE_CART_CHAPTER_3 = 0x8;
constexpr uint32_t STORE_CART_SEQUEL = 0x10;
constexpr uint32_t STORE_CART_CHAPTERS = 0xE, STORE_CART_ANY = 0x1E;

// Kinds of things that an account has a number of. Most kinds are known only by the item that grants them.
constexpr uint32_t STORE_KIND_NONE = 0, STORE_KINDS = 133;

// The current offers, as passed when the store is opened.
enum EStoreOffer : uint32_t {
    STORE_OFFER_SECOND_CHAPTER = 0x4,  // a second chapter costs half
    STORE_OFFER_STORAGE = 0x8,
    STORE_OFFER_CHAPTERS = 0x10,
    STORE_OFFER_WEDDING = 0x20,
    STORE_OFFER_WILDWOOD = 0x40,
    STORE_OFFER_MIDWINTER = 0x80,
    STORE_OFFER_SEQUEL = 0x100,
    STORE_OFFER_PAGEANT = 0x200,
    STORE_OFFER_MERCENARIES = 0x400,
    STORE_OFFER_SKILLS = 0x800,
    STORE_OFFER_WARDROBE_SETS = 0x1000,
    STORE_OFFER_ROOM = 0x2000,
    STORE_OFFER_KILN_DAYS = 0x4000,  // this and the next two have only a banner
    STORE_OFFER_SALT_FAIR = 0x8000,
    STORE_OFFER_HARVEST = 0x1'0000,
    STORE_OFFER_REGATTA = 0x2'0000,
    STORE_OFFER_TOURNEY = 0x4'0000,
    STORE_OFFER_MASQUE = 0x8'0000,
};
