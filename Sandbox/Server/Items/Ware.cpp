#include "Sandbox/Server/Items/Ware.h"

#include "Sandbox/Server/Items/Assets.h"
#include "Vq/Const/ConstCostume.h"
#include "Vq/Const/ConstItemColor.h"
#include "Vq/Item/Assets.h"

namespace {

constexpr uint32_t PLAIN_PERCENT_MAX = 60, CUSTOMIZED_PERCENT = 110;
constexpr uint32_t USABLE_STACK = ITEM_FLAG_USABLE | ITEM_FLAG_STACKABLE;

constexpr ItemCode Tool(EItemTool tool) { return {ITEM_MOD_TOOL, tool}; }
constexpr ItemCode Book(EItemBook book) { return ItemCode::OfValue(ITEM_MOD_BOOK, book); }
constexpr ItemCode Note(EItemDescription description) {
    return ItemCode::OfValue(ITEM_MOD_DESCRIPTION, description);
}

// A loose page's amount has the book's number above that of the page.
constexpr uint32_t PAGE_BITS = 8;
struct PagePlace {
    uint32_t book, page;
};
constexpr PagePlace GetPagePlace(uint32_t amount) {
    return {amount >> PAGE_BITS, amount & ((1 << PAGE_BITS) - 1)};
}
const ItemBookPage* FindPage(uint32_t amount) {
    const auto [book, page] = GetPagePlace(amount);
    if (book >= ITEM_BOOKS_WRITTEN || page >= ConstItemGetBook(book).pages.size()) return nullptr;
    const ItemBookPage& found = ConstItemGetBook(book).pages[page];
    return found.itemDef == ITEM_PAGE_NO_ITEM ? nullptr : &found;
}

// A book's amount has a bit for each page, and above these another, if the page isn't lent as the book is.
constexpr uint32_t BOOK_PAGES = 16;

constexpr struct Sundry {
    TextId name;
    EItemType type;
    EItemModel model;
    uint32_t value, flags, amount;
    ItemCode code = {};
} SUNDRY_ROWS[SUNDRIES] = {
    {TEXT_WARE_SATCHEL, ITEM_TYPE_BAG, ITEM_MODEL_SATCHEL, 0, ITEM_FLAG_BOUND, 20},
    {TEXT_WARE_POUCH, ITEM_TYPE_BAG, ITEM_MODEL_POUCH, 15, 0, 5, Note(ITEM_DESCRIPTION_BAG)},
    {TEXT_WARE_PANNIER, ITEM_TYPE_BAG, ITEM_MODEL_SATCHEL, 60, 0, 10, Note(ITEM_DESCRIPTION_BAG)},
    {TEXT_WARE_PRY_BAR, ITEM_TYPE_KIT, ITEM_MODEL_PRY_BAR, 20, ITEM_FLAG_USABLE, 12, Tool(ITEM_TOOL_SALVAGE)},
    {TEXT_WARE_FINE_PRY_BAR, ITEM_TYPE_KIT, ITEM_MODEL_PRY_BAR, 70, ITEM_FLAG_USABLE, 12,
     Tool(ITEM_TOOL_SALVAGE_EXPERT)},
    {TEXT_WARE_LENS, ITEM_TYPE_KIT, ITEM_MODEL_LENS, 24, ITEM_FLAG_USABLE, 12, Tool(ITEM_TOOL_IDENTIFY)},
    {TEXT_WARE_SOAP, ITEM_TYPE_KIT, ITEM_MODEL_SOAP, 9, ITEM_FLAG_USABLE, 3, Tool(ITEM_TOOL_DYE_REMOVER)},
    {TEXT_WARE_ALMANAC, ITEM_TYPE_BOOK, ITEM_MODEL_BOOK, 10, ITEM_FLAG_USABLE, 1, Book(ITEM_BOOK_ALMANAC)},
    {TEXT_WARE_PAGE, ITEM_TYPE_USABLE, ITEM_MODEL_PAGE, 5, ITEM_FLAG_USABLE, 0, Note(ITEM_DESCRIPTION_PAGE)},
    {TEXT_WARE_TOME, ITEM_TYPE_USABLE, ITEM_MODEL_BOOK, 150, ITEM_FLAG_USABLE, 0,
     Note(ITEM_DESCRIPTION_TOME)},
    {TEXT_WARE_LOAF, ITEM_TYPE_USABLE, ITEM_MODEL_LOAF, 4, USABLE_STACK, 0, Note(ITEM_DESCRIPTION_LOAF)},
    {TEXT_WARE_TUSK, ITEM_TYPE_TROPHY, ITEM_MODEL_TUSK, 7, ITEM_FLAG_STACKABLE | ITEM_FLAG_LOOT_DEF, 0,
     Note(ITEM_DESCRIPTION_TUSK)},
    {TEXT_WARE_KEY, ITEM_TYPE_KEY, ITEM_MODEL_KEY, 30, ITEM_FLAG_STACKABLE, 0, Note(ITEM_DESCRIPTION_KEY)},
    {TEXT_WARE_SLING,
     ITEM_TYPE_SLING,
     ITEM_MODEL_SLING,
     12,
     ITEM_FLAG_WEAPON,
     0,
     {ITEM_MOD_DAMAGE_RANGE, 9, 5}},
    {TEXT_WARE_CRATE, ITEM_TYPE_BUNDLE, ITEM_MODEL_CRATE, 0, 0, 0,
     ItemCode::OfValue(ITEM_MOD_CARRIED_IN_BOTH_HANDS, 1)},
    {TEXT_WARE_JUG, ITEM_TYPE_BUNDLE, ITEM_MODEL_JUG, 0, 0, 0},
    {TEXT_WARE_TALE, ITEM_TYPE_BOOK, ITEM_MODEL_BOOK, 40, ITEM_FLAG_USABLE, 0xDEF, Book(ITEM_BOOK_TALE)},
    {TEXT_WARE_CIPHER, ITEM_TYPE_BOOK, ITEM_MODEL_LENS, 60, ITEM_FLAG_USABLE, 0, Book(ITEM_BOOK_CIPHER)},
    {TEXT_WARE_CABINET, ITEM_TYPE_BOOK, ITEM_MODEL_CRATE, 30, ITEM_FLAG_USABLE | ITEM_FLAG_DEDICATED, 0x2D,
     Book(ITEM_BOOK_CABINET)},
    {TEXT_WARE_LETTER, ITEM_TYPE_BOOK, ITEM_MODEL_PAGE, 1, ITEM_FLAG_USABLE, 1, Book(ITEM_BOOK_LETTER)},
};

WareFacts Make(EItemModel model, EItemType type, TextId name, uint32_t value, uint32_t flags) {
    return {{ConstItemGetModelFile(model), type, 0, 0, value, flags | ITEM_FLAG_NO_DYE}, name};
}

WareFacts DescribeSundry(const Ware& ware) {
    constexpr uint32_t TEXT_OF_USES = 9;
    const Sundry& row = SUNDRY_ROWS[ware.row];
    WareFacts facts = Make(row.model, row.type, row.name, row.value, row.flags);
    const auto add = [&](ItemCode code) { facts.codes.Add(code.EndingGroup()); };
    const auto amount = static_cast<int32_t>(ware.amount);
    if (row.type == ITEM_TYPE_BAG) add({ITEM_MOD_BAG_SLOTS, amount});
    if (row.type == ITEM_TYPE_BOOK) add(ItemCode::OfValue(ITEM_MOD_BOOK_PAGES, WareGetPages(ware)));
    if (row.type == ITEM_TYPE_KIT) {
        add({ITEM_MOD_TOOL_USES, amount, TEXT_OF_USES});
        facts.data.value = std::max(row.value * ware.amount / row.amount, 1u);
    }
    if (row.type == ITEM_TYPE_BUNDLE) add(Note(ITEM_DESCRIPTION_BUNDLE));
    if (row.code.word) add(row.code);
    if (ware.Is(SUNDRY_ALMANAC)) add(Note(ITEM_DESCRIPTION_BOOK));
    if (ware.Is(SUNDRY_PAGE)) {
        const ItemBookPage& page = *FindPage(ware.amount);
        const ItemBook book = ConstItemGetBook(GetPagePlace(ware.amount).book);
        facts.defId = page.itemDef;
        // Only stories are written on paper.
        if (book.type != ITEM_BOOK_TYPE_STORY) facts.data.fileId = page.picture;
        if (book.type == ITEM_BOOK_TYPE_CIPHER) facts.name = TEXT_WARE_CIPHER_PAGE;
        if (book.type == ITEM_BOOK_TYPE_COLLECTION) facts.name = TEXT_CABINET_FIRST + page.page;
    }
    if (ware.Is(SUNDRY_TUSK))
        facts.formula = ConstItemFindFormula(ConstItemGetElementOf(ITEM_FORM_POWDER, 0), ITEM_FORM_POWDER, 0);
    return facts;
}

WareFacts DescribeArms(const Ware& ware) {
    const ItemArms& arms = ConstItemGetArms()[ware.row];
    const bool isWooden = arms.damageType > CHAR_DAMAGE_STABBING || arms.type == ITEM_TYPE_BOW ||
                          arms.type == ITEM_TYPE_JAVELIN;
    const uint32_t wood = ConstItemGetElementOf(ITEM_FORM_TIMBER, 1),
                   iron = ConstItemGetElementOf(ITEM_FORM_INGOT, 2);
    WareFacts facts = {{ConstItemGetModelFile(arms.model), arms.type, 0, 0,
                        (ware.percent * ware.percent / 120u) << ware.rarity, arms.flags | ITEM_FLAG_NO_DYE},
                       CONST_TEXTS_ITEM_ARMS[ware.row * ITEM_ARMS_GRADES + ware.grade]};
    if (ware.grade) facts.data.flags |= ITEM_FLAG_INSCRIBABLE;
    // Better arms take more materials to make, and the best a skill point.
    const uint32_t grade = ware.percent < 100 ? ware.grade : 2;
    facts.formula = ConstItemFindFormula(isWooden ? wood : iron, ITEM_FORM_HIDE, grade);
    facts.codes.Append(ConstItemGetArmsCodes(arms, ware.percent, ware.attribute, ware.rank));
    return facts;
}

WareFacts DescribeOutfit(const Ware& ware) {
    const auto grade = static_cast<EOutfitGrade>(ware.grade);
    const auto piece = static_cast<EOutfitPiece>(ware.piece);
    const uint32_t best = ConstItemGetBestArmor(ware.row);
    const uint32_t chapter = std::max(ConstCharGetProfessionChapter(ware.row), 1u);
    WareFacts facts = {{ConstOutfitGetPiece(ware.row, grade, piece), ITEM_OUTFIT_TYPES[piece],
                        static_cast<uint8_t>(ConstItemGetStarterItems(chapter, ware.row, piece).material), 0,
                        grade == OUTFIT_GRAND ? 40u : 2u, ITEM_FLAG_COMPOSITE | ITEM_FLAG_ARMOR},
                       ConstItemGetOutfitName(ware.row, grade, piece)};
    facts.profession = static_cast<ECharProfession>(ware.row);
    facts.formula = ConstItemFindFormula(ConstItemGetElementOf(ITEM_FORM_CLOTH, 1), ITEM_FORM_HIDE,
                                         grade == OUTFIT_GRAND);
    // What an apprentice wears grows with him, but never to a master's.
    facts.codes.Add((grade == OUTFIT_GRAND ? ItemCode(ITEM_MOD_BASE_ARMOR, int32_t(best))
                                           : ItemCode(ITEM_MOD_ARMOR_BY_LEVEL, int32_t(best - 5), best - 15))
                        .EndingGroup());
    return facts;
}

WareFacts DescribeKind(const Ware& ware) {
    switch (ware.kind) {
        case WARE_ARMS: return DescribeArms(ware);
        case WARE_OUTFIT: return DescribeOutfit(ware);
        case WARE_SUNDRY: return DescribeSundry(ware);
        case WARE_PVP: {
            const ItemPvpItem& row = ConstItemPvpGetItem(ware.row);
            return {.data = {row.fileId, row.type, row.material, 0, 0, row.flags},
                    .name = row.name,
                    .profession = row.profession,
                    .codes = TArray<ItemCode>(row.codes)};
        }
        case WARE_UPGRADE: {
            const ItemPvpUnlock& row = ConstItemPvpGetUnlock(ware.row);
            return {.data = {row.fileId, ITEM_TYPE_COMPONENT, 0, 0, row.cost / 16,
                             row.flags | ITEM_FLAG_USABLE | ITEM_FLAG_NO_DYE | ITEM_FLAG_NO_SALVAGE},
                    .name = row.name,
                    .profession = row.profession,
                    .codes = TArray<ItemCode>(row.codes)};
        }
        case WARE_COSTUME: {
            const bool isHat = ware.piece == OUTFIT_HEAD;
            return {.data = {isHat ? ConstCostumeGetHatModel(ware.row, 0)
                                   : ConstCostumeGetBodyModel(ware.row, OUTFIT_CHEST, 0),
                             isHat ? ITEM_TYPE_COSTUME_HAT : ITEM_TYPE_COSTUME, 0, 0, 20,
                             ITEM_FLAG_COMPOSITE | ITEM_FLAG_ARMOR | ITEM_FLAG_NO_SALVAGE},
                    .name = isHat ? TEXT_WARE_COSTUME_HAT : TEXT_WARE_COSTUME};
        }
        case WARE_MATERIAL: {
            const ItemElement row = ConstItemGetElement(ware.row);
            WareFacts facts = Make(static_cast<EItemModel>(ITEM_MODEL_FIRST_ELEMENT + ware.row),
                                   ITEM_TYPE_MATERIAL, row.name, row.isRare ? 25 : 3,
                                   ITEM_FLAG_STACKABLE | (row.isRare ? ITEM_FLAG_RARE_MATERIAL : 0));
            facts.codes.Add({ITEM_MOD_ELEMENT, ware.row});
            return facts;
        }
        case WARE_DYE: {
            WareFacts facts = Make(ITEM_MODEL_DYE, ITEM_TYPE_DYE, TEXT_WARE_DYE, 8, USABLE_STACK);
            facts.codes = {ItemCode(ITEM_MOD_DYE_COLOR, ware.row).EndingGroup(),
                           ItemCode::OfValue(ITEM_MOD_DYE_MIX, ware.row)};
            return facts;
        }
        default: return Make(ITEM_MODEL_COINS, ITEM_TYPE_GOLD, TEXT_WARE_GOLD, ware.amount, 0);
    }
}

void AddUpgrade(WareFacts& facts, const ItemPvpUnlock& upgrade) {
    facts.data.flags |= upgrade.flags & ITEM_FLAGS_UPGRADED;
    const ItemCodes codes = ItemCodes(upgrade.codes).first(upgrade.codes.size() - 1);
    const auto ownType = std::ranges::find(facts.codes, ITEM_MOD_DAMAGE_TYPE, &ItemCode::GetMod);
    if (codes.back().GetMod() != ITEM_MOD_DAMAGE_TYPE || ownType == facts.codes.end())
        return facts.codes.Append(codes);
    // Another type of damage goes into the line of the damage itself.
    *ownType = {ITEM_MOD_DAMAGE_TYPE, static_cast<int32_t>(codes.back().GetA())};
    facts.codes.Insert(static_cast<size_t>(ownType - facts.codes.begin()), codes.front());
}

}  // namespace

Ware Ware::Times(uint32_t count) const {
    Ware ware = *this;
    ware.quantity = static_cast<uint16_t>(count);
    return ware;
}

Ware WareOfRow(EWareKind kind, uint32_t row, uint32_t quantity) {
    return Ware{.row = static_cast<uint16_t>(row), .kind = kind}.Times(quantity);
}

Ware WareOfGold(uint32_t amount) { return {.amount = amount, .kind = WARE_GOLD}; }

Ware WareOfArms(EItemType type, uint32_t percent) {
    const auto all = ConstItemGetArms();
    const auto arms = std::ranges::find(all, type, &ItemArms::type);
    ASSERT(arms != all.end() && percent <= 100);
    Ware ware = WareOfRow(WARE_ARMS, static_cast<uint32_t>(arms - all.begin()));
    ware.percent = static_cast<uint8_t>(percent);
    if (percent <= PLAIN_PERCENT_MAX) return ware;
    ware.grade = 1;
    ware.attribute = arms->attribute;
    ware.rank = static_cast<uint8_t>((percent - PLAIN_PERCENT_MAX + 4) / 5);
    return ware;
}

Ware WareOfOutfit(uint32_t profession, EOutfitGrade grade, EOutfitPiece piece, uint16_t dye) {
    Ware ware = WareOfRow(WARE_OUTFIT, profession);
    ware.grade = static_cast<uint8_t>(grade);
    ware.piece = static_cast<uint8_t>(piece);
    constexpr uint8_t USUAL_DYES[CHAR_PROFESSIONS] = {0, 9, 7, 2, 6, 5, 4, 3, 11, 10, 8};
    ware.dye = dye ? dye : USUAL_DYES[profession];
    return ware;
}

Ware WareOfCostume(uint32_t set, bool isHat) {
    Ware ware = WareOfRow(WARE_COSTUME, set);
    ware.piece = isHat ? OUTFIT_HEAD : OUTFIT_CHEST;
    return ware;
}

Ware WareOfSundry(ESundry sundry, uint32_t quantity) {
    Ware ware = WareOfRow(WARE_SUNDRY, sundry, quantity);
    ware.amount = SUNDRY_ROWS[sundry].amount;
    return ware;
}

Ware WareOfPage(uint32_t book, uint32_t page) {
    const std::span<const ItemBookPage> pages = ConstItemGetBook(book).pages;
    const auto first = std::ranges::find(pages, pages[page].itemDef, &ItemBookPage::itemDef);
    Ware ware = WareOfSundry(SUNDRY_PAGE);
    ware.amount = book << PAGE_BITS | first->page;
    return ware;
}

TArray<Ware> WareListPages() {
    TArray<Ware> wares;
    for (uint32_t book = 0; book < ITEM_BOOKS_WRITTEN; ++book)
        for (const ItemBookPage& page : ConstItemGetBook(book).pages) {
            if (page.itemDef == ITEM_PAGE_NO_ITEM) continue;
            if (const Ware ware = WareOfPage(book, page.page); !std::ranges::count(wares, ware))
                wares.Add(ware);
        }
    return wares;
}

Ware WareGetBookOfPage(const Ware& page) {
    Ware book = WareOfSundry(SUNDRY_ALMANAC);
    while (WareGetBook(book) != GetPagePlace(page.amount).book) book = WareOfSundry(ESundry(book.row + 1));
    return book;
}

uint32_t WareGetPages(const Ware& book) { return book.amount & ((1 << BOOK_PAGES) - 1); }

void WareAddPage(Ware& book, uint32_t page, const Ware& loose) {
    book.amount |= 1u << page;
    if ((loose.marks ^ book.marks) & WARE_LENT) book.amount |= 1u << (BOOK_PAGES + page);
}

Ware WareTakePage(Ware& book, uint32_t page) {
    const bool isOther = book.amount >> (BOOK_PAGES + page) & 1;
    book.amount &= ~(1u << page | 1u << (BOOK_PAGES + page));
    Ware loose = WareOfPage(WareGetBook(book), page);
    loose.marks = isOther ? book.marks ^ WARE_LENT : book.marks;
    return loose;
}

uint32_t WareGetBook(const Ware& ware) {
    const bool isBook = ware.kind == WARE_SUNDRY && SUNDRY_ROWS[ware.row].type == ITEM_TYPE_BOOK;
    return isBook ? SUNDRY_ROWS[ware.row].code.GetValue() : ITEM_BOOKS;
}

bool WareIsValid(const Ware& ware) {
    const auto isUnlock = [](uint32_t row) {
        return row < ITEM_PVP_UNLOCK_COUNT && ConstItemPvpGetUnlock(row).fileId;
    };
    if (!ware.quantity || ware.quantity > WARE_STACK_MAX || ware.rarity > WARE_RARE ||
        ware.attribute > ATTRIB_NONE ||
        !std::ranges::all_of(ware.upgrades, [&](uint32_t row) { return !row || isUnlock(row); }))
        return false;
    switch (ware.kind) {
        case WARE_ARMS: return ware.row < ITEM_ARMS && ware.grade < ITEM_ARMS_GRADES;
        case WARE_OUTFIT:
            return ware.row && ware.row < CHAR_PROFESSIONS && ware.grade < OUTFIT_GRADES &&
                   ware.piece < OUTFIT_PIECES;
        case WARE_PVP: return ware.row < ITEM_PVP_ITEM_COUNT && ConstItemPvpGetItem(ware.row).fileId;
        case WARE_UPGRADE: return isUnlock(ware.row);
        case WARE_MATERIAL: return ware.row < ITEM_ELEMENTS;
        case WARE_DYE: return ware.row < ITEM_COLORS;
        case WARE_COSTUME:
            return ware.row &&
                   ware.row <= (ware.piece == OUTFIT_HEAD ? COSTUME_HAT_COUNT : COSTUME_BODY_COUNT);
        case WARE_SUNDRY:
            if (ware.row >= SUNDRIES) return false;
            if (ware.Is(SUNDRY_PAGE)) return FindPage(ware.amount);
            if (const uint32_t book = WareGetBook(ware); book != ITEM_BOOKS)
                return !(WareGetPages(ware) >> ConstItemGetBook(book).pages.size() ||
                         ware.amount >> BOOK_PAGES & ~WareGetPages(ware));
            return ware.amount < ITEM_SLOT_ANY;
        default: return false;
    }
}

WareFacts WareGetFacts(const Ware& ware) {
    constexpr uint32_t DEFS_OF_KIND = 1000;
    constexpr uint32_t RARITY_FLAGS[] = {0, ITEM_FLAG_UNCOMMON, ITEM_FLAG_RARE};
    WareFacts facts = DescribeKind(ware);
    if (!facts.defId) facts.defId = ware.kind * DEFS_OF_KIND + ware.row;
    facts.data.dye = ware.kind == WARE_DYE ? ware.row : ware.dye;
    facts.data.flags |= ITEM_FLAG_DYED | RARITY_FLAGS[ware.rarity];
    if (ware.marks & WARE_LENT) {
        facts.data.value = 0;
        facts.data.flags |= ITEM_FLAG_BOUND;
    }
    if (ware.marks & WARE_UNIDENTIFIED) {
        facts.data.flags |= ITEM_FLAG_UNIDENTIFIED;
        facts.data.value = facts.data.value / 2 + 1;
        return facts;
    }
    facts.data.flags |= ITEM_FLAG_SHOWS_VALUE;
    for (const uint32_t upgrade : ware.upgrades)
        if (upgrade) AddUpgrade(facts, ConstItemPvpGetUnlock(upgrade));
    if (ware.marks & WARE_LOCKED)
        facts.codes.Add(
            ItemCode::OfValue(ITEM_MOD_UNLOCK_COST, ConstItemPvpGetUnlock(ware.row).cost).EndingGroup());
    if (ware.marks & WARE_CUSTOMIZED)
        facts.codes.Add(ItemCode(ITEM_MOD_CUSTOMIZED, CUSTOMIZED_PERCENT).EndingGroup());
    return facts;
}

CodedWords WareGetWords(const Ware& ware) {
    const CodedWords name = Words(WareGetFacts(ware).name);
    const uint32_t count = ware.kind == WARE_GOLD ? ware.amount : ware.quantity;
    if (ware.kind == WARE_DYE) {
        const CodedWords color = Words(ConstItemGetColorText(ware.row));
        return count > 1 ? Words(TEXT_ITEM_NAMES_COLOR, count, name, color)
                         : Words(TEXT_ITEM_NAME_COLOR, name, color);
    }
    return count > 1 ? Words(TEXT_ITEM_NAMES, count, name) : name;
}

bool WareMayChangeHands(const Ware& ware) {
    return !(WareGetData(ware).flags & ITEM_FLAG_BOUND) && !(ware.marks & WARE_CUSTOMIZED);
}

std::optional<Ware> WareUpgrade(Ware ware, const Ware& upgrade) {
    const WareFacts item = WareGetFacts(ware), component = WareGetFacts(upgrade);
    if (!ItemComponentFits(component.data, component.codes, item.data) || ware.marks & WARE_UNIDENTIFIED ||
        (component.profession != CHAR_PROFESSION_ANY && component.profession != item.profession))
        return std::nullopt;
    for (uint32_t place = 0; place < ITEM_UPGRADE_SLOTS; ++place)
        if (component.data.flags & ITEM_UPGRADE_FLAGS[place]) ware.upgrades[place] = upgrade.row;
    return ware;
}

void WareDescribe(IMsgConn& to, ItemId id, const Ware& ware, std::u16string_view owner) {
    const auto [data, name, defId, formula, profession, codes] = WareGetFacts(ware);
    ItemMsgUpdate update = {id,
                            {data.fileId | ITEM_MSG_FETCH_FILE, data.type, data.material, data.dye,
                             formula == ITEM_FORMULAS ? 0 : formula + 1, 1, data.flags, data.value},
                            {defId, ware.quantity, Words(name), {}}};
    for (const ItemCode code : codes) update.detail.codes.Add(code.word);
    MsgConnSend(to, update);
    if (profession != CHAR_PROFESSION_ANY) MsgConnSend(to, ItemMsgSetProfession{id, profession});
    if (ware.marks & WARE_CUSTOMIZED && !owner.empty()) MsgConnSend(to, ItemMsgSetCustomText{id, owner});
}
