#include "Vq/Store/StoreRules.h"

#include <algorithm>
#include <bit>

namespace {

constexpr auto GRANTS = [] {
    std::array<StoreGrant, STORE_ENTRIES> grants = {};
    const auto same = [&](uint32_t first, uint32_t count, StoreGrant grant) {
        std::fill_n(grants.begin() + first, count, grant);
    };
    const auto kinds = [&](uint32_t item, std::initializer_list<uint32_t> inTurn) {
        for (const uint32_t kind : inTurn) grants[item++].kind = kind;
    };
    // Each chapter's variants are followed by its edition for matches.
    same(STORE_ITEM_CHAPTER_1, STORE_ITEM_VARIANTS + 1, {STORE_FEATURE_CHAPTER_1});
    same(STORE_ITEM_CHAPTER_2, STORE_ITEM_VARIANTS + 1, {STORE_FEATURE_CHAPTER_2});
    same(STORE_ITEM_CHAPTER_3, 2, {STORE_FEATURE_CHAPTER_3});
    same(STORE_ITEM_CHAPTER_1_GILDED, STORE_ITEM_VARIANTS, {STORE_FEATURE_CHAPTER_1, STORE_ACCESS_GILDING});
    same(STORE_ITEM_GILDING, STORE_ITEM_VARIANTS, {0, STORE_ACCESS_GILDING});
    same(STORE_ITEM_CHAPTER_1_GLAZED, STORE_ITEM_VARIANTS, {STORE_FEATURE_CHAPTER_1, STORE_ACCESS_GILDING});
    grants[STORE_ITEM_SEQUEL_PREVIEW] = {0, STORE_ACCESS_SEQUEL_PREVIEW};
    grants[STORE_ITEM_SEQUEL] = {0, STORE_ACCESS_SEQUEL};
    grants[STORE_ITEM_SEQUEL_SET] = {STORE_FEATURE_CHAPTER_1, STORE_ACCESS_SEQUEL};
    grants[STORE_ITEM_TALES] = {0, STORE_ACCESS_TALES};
    grants[STORE_ITEM_TRILOGY] = {STORE_FEATURES_CHAPTERS};
    grants[STORE_ITEM_CHAPTER_1_AND_SEQUEL] = {STORE_FEATURE_CHAPTER_1, STORE_ACCESS_SEQUEL};
    grants[STORE_ITEM_CHAPTER_2_AND_SEQUEL] = {STORE_FEATURE_CHAPTER_2, STORE_ACCESS_SEQUEL};
    grants[STORE_ITEM_CHAPTER_3_AND_SEQUEL] = {STORE_FEATURE_CHAPTER_3, STORE_ACCESS_SEQUEL};
    grants[STORE_ITEM_EVERYTHING] = {STORE_FEATURES_CHAPTERS, STORE_ACCESS_SEQUEL};
    // Kinds of account items, as NET_ACCOUNT_ITEM_CHARACTER_SLOT is one.
    kinds(STORE_ITEM_CHARACTER_SLOT, {1});
    kinds(STORE_ITEM_PATTERN_BOOK_1, {15, 17, 18});
    kinds(STORE_ITEM_SKILLS_CORE, {28, 29, 30, 31, 32, 88, 33});
    kinds(STORE_ITEM_PET_UNLOCKS, {87, 91, 92, 89, 90, 93});
    kinds(STORE_ITEM_LANTERNS_SET - 2,
          {98, 99, 101, 102, 103, 104, 105, 106, 107, 108, 109, 110, 112, 114, 115, 117});
    kinds(STORE_ITEM_MERCENARY, {118, 119, 120, 121, 122, 123, 124, 125, 126, 129, 130, 131, 132});
    return grants;
}();

// The parts of a set are the items before it.
struct CostumeSet {
    uint32_t item;
    uint32_t partCount;
    uint32_t partsAllowed;  // an account with more parts can't buy the set
    bool isInWardrobe = false;

    uint32_t GetFirstPart() const { return item - partCount; }
};
constexpr CostumeSet COSTUME_SETS[] = {
    {STORE_ITEM_LANTERNS_SET, 2, 1, true}, {STORE_ITEM_MIDWINTER_SET, 2, 1, true},
    {STORE_ITEM_MASQUE_SET, 2, 1, true},   {STORE_ITEM_WEDDING_SET, 2, 0},
    {STORE_ITEM_REGATTA_SET, 2, 0},        {STORE_ITEM_WILDWOOD_SET, 2, 0},
    {STORE_ITEM_TOURNEY_SET, 2, 0},        {STORE_ITEM_PAGEANT_SET, 3, 1},
};

// Packs that unlock something for matches. They need one of the features, the access or one of the chapters
// in the cart. An account that has one of the books doesn't need the pack.
struct Unlock {
    uint32_t item;
    uint32_t features;
    uint64_t access;
    uint32_t inCart;
    uint32_t firstBook = 0, bookCount = 0;
};
constexpr Unlock UNLOCKS[] = {
    {STORE_ITEM_SKILLS_CORE, STORE_FEATURES_ANY, 0, STORE_CART_ANY, STORE_ITEM_PATTERN_BOOK_1, 3},
    {STORE_ITEM_SKILLS_1, STORE_FEATURE_MATCHES_1, 0, STORE_CART_CHAPTER_1, STORE_ITEM_PATTERN_BOOK_1, 1},
    {STORE_ITEM_SKILLS_2, STORE_FEATURE_MATCHES_2, 0, STORE_CART_CHAPTER_2, STORE_ITEM_PATTERN_BOOK_2, 1},
    {STORE_ITEM_SKILLS_3, STORE_FEATURE_MATCHES_3, 0, STORE_CART_CHAPTER_3, STORE_ITEM_PATTERN_BOOK_3, 1},
    {STORE_ITEM_SKILLS_SEQUEL, 0, STORE_ACCESS_SEQUEL_MATCHES, STORE_CART_SEQUEL},
    {STORE_ITEM_EQUIPMENT_UNLOCKS, STORE_FEATURES_ANY, 0, STORE_CART_ANY},
};

const Unlock* FindUnlock(uint32_t item) {
    const auto unlock = std::ranges::find(UNLOCKS, item, &Unlock::item);
    return unlock == std::end(UNLOCKS) ? nullptr : unlock;
}

const CostumeSet* FindCostumeSet(uint32_t item) {
    for (const CostumeSet& set : COSTUME_SETS)
        if (item >= set.GetFirstPart() && item <= set.item) return &set;
    return nullptr;
}

bool IsService(uint32_t item) { return item >= STORE_ITEM_MAKEOVER && item <= STORE_ITEM_MAKEOVER_PACK; }
bool IsMercenary(uint32_t item) { return item >= STORE_ITEM_MERCENARY && item <= STORE_ITEM_MERCENARIES_8; }

constexpr uint32_t ToCartChapters(uint32_t features) { return features << 1; }

uint32_t GetCartChapters(const StoreQuantities& held) {
    uint32_t chapters = 0;
    for (uint32_t item = 0; item < STORE_ENTRIES; ++item) {
        if (!held[item]) continue;
        chapters |= ToCartChapters(GRANTS[item].chapters);
        if (GRANTS[item].access & STORE_ACCESS_SEQUEL) chapters |= STORE_CART_SEQUEL;
    }
    return chapters;
}

// Computes with signed 64-bit numbers, so that a server's values can't overflow.
class CJudge {
public:
    CJudge(const StoreAccount& account, const StoreQuantities& held)
        : m_account(account), m_held(held), m_inCart(GetCartChapters(held)) {}

    int64_t GetRemaining(uint32_t item) const {
        const StoreGrant& grant = GRANTS[item];
        if (!grant.IsForSale()) return 0;
        return grant.kind ? GetRemainingOfKind(item) : MayGrant(item) ? Max(item) - Held(item) : 0;
    }

    EStoreAvailability GetObstacle(uint32_t item) const {
        if (item == STORE_ITEM_SEQUEL || item == STORE_ITEM_TALES)
            return HasFullChapter() ? STORE_NOT_AVAILABLE : STORE_NEEDS_ANY_CHAPTER;
        if (item == STORE_ITEM_CHARACTER_SLOT || IsService(item) || FindCostumeSet(item) ||
            IsMercenary(item) || item == STORE_ITEM_WARDROBE)
            return HasAnyChapter() ? STORE_NOT_AVAILABLE : STORE_NEEDS_ANY_CHAPTER;
        if (StoreItemIsVariantOf(item, STORE_ITEM_GILDING) && !Features(STORE_FEATURE_CHAPTER_1))
            return STORE_NEEDS_FIRST_CHAPTER;
        if (item == STORE_ITEM_PET_UNLOCKS && !Features(STORE_FEATURES_CHAPTERS) && !m_inCart)
            return STORE_NEEDS_ANY_CHAPTER;
        const Unlock* unlock = FindUnlock(item);
        return unlock && !IsOpen(*unlock) ? STORE_NEEDS_OWN_CHAPTER : STORE_NOT_AVAILABLE;
    }

private:
    static int64_t Max(uint32_t item) { return ConstStoreGet(item).quantityMax; }
    int64_t Held(uint32_t item) const { return m_held[item]; }
    int64_t Owned(uint32_t item) const { return m_account.counts[GRANTS[item].kind]; }
    bool Has(uint32_t item) const { return Owned(item) || Held(item); }
    uint64_t Features(uint32_t mask) const { return m_account.features & mask; }

    bool HasAnyChapter() const { return Features(STORE_FEATURES_ANY) || m_inCart; }
    bool HasFullChapter() const {
        return Features(STORE_FEATURES_CHAPTERS) || m_inCart & STORE_CART_CHAPTERS;
    }
    bool IsOpen(const Unlock& unlock) const {
        return Features(unlock.features) || m_account.access & unlock.access || m_inCart & unlock.inCart ||
               Held(STORE_ITEM_MATCH_KIT);
    }

    // For items that grant features or access.
    bool MayGrant(uint32_t item) const {
        const auto [chapters, access, kind] = GRANTS[item];
        if (m_inCart & ToCartChapters(chapters)) return false;
        if (chapters == STORE_FEATURES_CHAPTERS) return std::popcount(Features(chapters)) <= 1;
        if (Features(chapters)) return false;
        if (StoreItemIsVariantOf(item, STORE_ITEM_CHAPTER_1_GILDED)) return true;
        if (item >= STORE_ITEM_CHAPTER_1_AND_SEQUEL && item <= STORE_ITEM_CHAPTER_3_AND_SEQUEL)
            return !Held(STORE_ITEM_SEQUEL) && !m_account.counts[STORE_KIND_NONE];
        if (m_account.access & access) return false;

        if (item == STORE_ITEM_SEQUEL_SET) return !Held(STORE_ITEM_SEQUEL);
        if (item == STORE_ITEM_SEQUEL) return HasFullChapter() && !HoldsSequelInSet();
        if (item == STORE_ITEM_TALES) return HasFullChapter();
        if (access != STORE_ACCESS_GILDING) return true;
        return chapters ? !Held(STORE_ITEM_SEQUEL_SET) : Features(STORE_FEATURE_CHAPTER_1);
    }

    bool HoldsSequelInSet() const {
        for (uint32_t item = STORE_ITEM_CHAPTER_1_AND_SEQUEL; item <= STORE_ITEM_EVERYTHING; ++item)
            if (Held(item)) return true;
        return Held(STORE_ITEM_SEQUEL_SET);
    }

    // For items of which the account has a number.
    int64_t GetRemainingOfKind(uint32_t item) const {
        if (item >= STORE_ITEM_PATTERN_BOOK_1 && item <= STORE_ITEM_PATTERN_BOOK_3) return !Has(item);
        if (item == STORE_ITEM_MATCH_KIT) return !Has(item) && !OwnsAllSkills();
        if (item == STORE_ITEM_PET_UNLOCKS)
            return Features(STORE_FEATURES_ANY) && !m_inCart && !Owned(item) ? Max(item) - Held(item) : 0;
        if (const Unlock* unlock = FindUnlock(item))
            return !Has(item) && IsOpen(*unlock) && !OwnsBook(*unlock);

        if (!HasAnyChapter()) return 0;
        if (item == STORE_ITEM_CHARACTER_SLOT) return GetRemainingBeside(item, GetSlotsBought());
        if (IsService(item)) return GetRemainingBeside(item, Owned(item));
        if (IsMercenary(item)) return GetMercenariesLeft(item);
        if (Has(item)) return 0;
        return item == STORE_ITEM_WARDROBE ? MayBuyWardrobe() : MayBuyCostume(item, *FindCostumeSet(item));
    }

    int64_t GetRemainingBeside(uint32_t item, int64_t owned) const {
        return Held(item) + owned < Max(item) ? Max(item) - owned : 0;
    }

    // Each chapter except the first includes two slots.
    int64_t GetSlotsBought() const {
        const int chapters = std::popcount(Features(STORE_FEATURES_CHAPTERS)) +
                             std::popcount(m_account.access & STORE_ACCESS_SEQUEL);
        return std::max<int64_t>(0, Owned(STORE_ITEM_CHARACTER_SLOT) - 2 * std::max(0, chapters - 1));
    }

    bool OwnsBook(const Unlock& unlock) const {
        for (uint32_t book = 0; book < unlock.bookCount; ++book)
            if (Owned(unlock.firstBook + book)) return true;
        return false;
    }
    bool OwnsAllSkills() const {
        for (uint32_t item = STORE_ITEM_SKILLS_1; item <= STORE_ITEM_SKILLS_SEQUEL; ++item)
            if (!Owned(item) && !OwnsBook(*FindUnlock(item))) return false;
        return true;
    }

    int64_t GetMercenariesLeft(uint32_t item) const {
        constexpr int64_t places = 8;
        if (Has(STORE_ITEM_MERCENARIES_8)) return 0;
        const int64_t taken = Owned(STORE_ITEM_MERCENARY) + Held(STORE_ITEM_MERCENARY) +
                              3 * (Owned(STORE_ITEM_MERCENARIES_3) + Held(STORE_ITEM_MERCENARIES_3));
        if (taken > places) return 0;
        if (item == STORE_ITEM_MERCENARY) return Max(item) - taken;
        return item == STORE_ITEM_MERCENARIES_3 ? (places - taken) / 3 : !taken;
    }

    bool MayBuyCostume(uint32_t item, const CostumeSet& set) const {
        if (set.isInWardrobe && Has(STORE_ITEM_WARDROBE)) return false;
        if (item != set.item) return !Has(set.item);
        uint32_t parts = 0;
        for (uint32_t part = set.GetFirstPart(); part < set.item; ++part) parts += Has(part);
        return parts <= set.partsAllowed;
    }

    bool MayBuyWardrobe() const {
        constexpr uint32_t costumes = 6;
        uint32_t owned = 0;
        for (const CostumeSet& set : COSTUME_SETS) {
            if (!set.isInWardrobe) continue;
            for (uint32_t item = set.GetFirstPart(); item <= set.item; ++item) {
                if (Held(item)) return false;
                if (Owned(item)) owned += item == set.item ? set.partCount : 1;
            }
        }
        return owned < costumes;
    }

    const StoreAccount& m_account;
    const StoreQuantities& m_held;
    const uint32_t m_inCart;
};

}  // namespace

const StoreGrant& StoreRulesGetGrant(uint32_t item) { return GRANTS[ConstStoreGet(item).index]; }

bool StoreRulesIsSingleCostume(uint32_t item) {
    const CostumeSet* set = FindCostumeSet(item);
    return set && set->item != item;
}

uint32_t StoreRulesGetRemaining(const StoreAccount& account, const StoreQuantities& held, uint32_t item) {
    return static_cast<uint32_t>(std::max<int64_t>(0, CJudge(account, held).GetRemaining(item)));
}

uint32_t StoreRulesGetLimit(const StoreAccount& account, StoreQuantities held, uint32_t item) {
    held[item] = 0;
    return StoreRulesGetRemaining(account, held, item);
}

EStoreAvailability StoreRulesGetObstacle(const StoreAccount& account, const StoreQuantities& held,
                                         uint32_t item) {
    return CJudge(account, held).GetObstacle(item);
}
