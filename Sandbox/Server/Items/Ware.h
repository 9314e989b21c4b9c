// A ware is what an item is, in a few numbers that can be stored and compared. All that a client is told of
// it follows from them.
//
//     ItemsGive(player, {WareOfSundry(SUNDRY_LOAF, 3), WareOfArms(ITEM_TYPE_BOW, 80)}, 50);
#pragma once

#include "Sandbox/Server/World/Words.h"
#include "Vq/Const/ConstItemPvp.h"
#include "Vq/Item/ItemType.h"
#include "Vq/Protocol/ItemMsg.h"

enum EWareKind : uint8_t {
    WARE_NONE,
    WARE_GOLD,      // only on the ground
    WARE_ARMS,      // its row is one of ConstItemGetArms
    WARE_OUTFIT,    // a profession
    WARE_PVP,       // a PvP item
    WARE_UPGRADE,   // an unlock
    WARE_MATERIAL,  // an element
    WARE_DYE,       // a colour
    WARE_SUNDRY,
    WARE_COSTUME,  // a set, of which the piece is the hat or all the rest
    WARE_KINDS,
};

enum ESundry : uint16_t {
    SUNDRY_SATCHEL,
    SUNDRY_POUCH,
    SUNDRY_PANNIER,
    SUNDRY_PRY_BAR,
    SUNDRY_FINE_PRY_BAR,
    SUNDRY_LENS,
    SUNDRY_SOAP,
    SUNDRY_ALMANAC,
    SUNDRY_PAGE,
    SUNDRY_TOME,
    SUNDRY_LOAF,
    SUNDRY_TUSK,
    SUNDRY_KEY,
    SUNDRY_SLING,
    SUNDRY_CRATE,
    SUNDRY_JUG,
    SUNDRY_TALE,
    SUNDRY_CIPHER,
    SUNDRY_CABINET,
    SUNDRY_LETTER,
    SUNDRIES,
};

enum EWareRarity : uint8_t { WARE_COMMON, WARE_UNCOMMON, WARE_RARE };
enum EWareMarks : uint8_t {
    WARE_UNIDENTIFIED = 0x1,
    WARE_CUSTOMIZED = 0x2,
    WARE_LOCKED = 0x4,  // an upgrade that its viewer's account could unlock
    WARE_LENT = 0x8,    // worth nothing to anybody else
};
constexpr uint32_t WARE_STACK_MAX = 250;

struct Ware {
    // How much gold it is; a kit's uses, a bag's slots, a book's pages (WareAddPage), a loose page
    // (WareOfPage), a tome's profession.
    uint32_t amount = 0;
    uint16_t row = 0;
    uint16_t quantity = 1;
    uint16_t dye = 0;
    std::array<uint16_t, ITEM_UPGRADE_SLOTS> upgrades = {};  // unlocks, by place
    EWareKind kind = WARE_NONE;
    uint8_t piece = 0, grade = 0;  // of an outfit; arms have a grade too
    uint8_t percent = 100;         // of the best that arms do
    ECharAttrib attribute = ATTRIB_NONE;
    uint8_t rank = 0;
    EWareRarity rarity = WARE_COMMON;
    uint8_t marks = 0;

    explicit operator bool() const { return kind != WARE_NONE; }
    bool Is(ESundry sundry) const { return kind == WARE_SUNDRY && row == sundry; }
    Ware Times(uint32_t count) const;
    // Whether they differ in nothing but their quantity.
    bool IsLike(const Ware& other) const { return Times(1) == other.Times(1); }
    auto operator<=>(const Ware&) const = default;
};

Ware WareOfGold(uint32_t amount);
// A row of ConstItemGetArms. Above 60 per cent it is of the better grade, and requires its usual attribute.
Ware WareOfArms(EItemType type, uint32_t percent);
// Without a dye it has its profession's usual colour.
Ware WareOfOutfit(uint32_t profession, EOutfitGrade grade, EOutfitPiece piece, uint16_t dye = 0);
Ware WareOfRow(EWareKind kind, uint32_t row, uint32_t quantity = 1);
Ware WareOfCostume(uint32_t set, bool isHat);
// A kit is new, and a book has its first page.
Ware WareOfSundry(ESundry sundry, uint32_t quantity = 1);
// Pages that look the same are all the first of them.
Ware WareOfPage(uint32_t book, uint32_t page);
TArray<Ware> WareListPages();
Ware WareGetBookOfPage(const Ware& page);
uint32_t WareGetBook(const Ware& ware);  // ITEM_BOOKS for none
// The pages that are in a book, as bits. Each is lent or not, as it was before it was put in.
uint32_t WareGetPages(const Ware& book);
void WareAddPage(Ware& book, uint32_t page, const Ware& loose);
Ware WareTakePage(Ware& book, uint32_t page);
// Whether its rows exist. Ask this of what comes from a database.
bool WareIsValid(const Ware& ware);

struct WareFacts {
    ItemData data;
    TextId name = TEXT_ID_UNKNOWN;
    uint32_t defId = 0, formula = ITEM_FORMULAS;
    ECharProfession profession = CHAR_PROFESSION_ANY;
    TArray<ItemCode> codes = {};
};
WareFacts WareGetFacts(const Ware& ware);
inline ItemData WareGetData(const Ware& ware) { return ware ? WareGetFacts(ware).data : ItemData{}; }
inline EItemEquipSlot WareGetEquipSlot(const Ware& ware) {
    return ware ? ItemTypeGetEquipSlot(WareGetData(ware).type) : ITEM_EQUIP_NONE;
}
// The ware's name, and how many there are.
CodedWords WareGetWords(const Ware& ware);
bool WareMayChangeHands(const Ware& ware);
// The ware as it would be with the upgrade, if that fits.
std::optional<Ware> WareUpgrade(Ware ware, const Ware& upgrade);

// Tells a client of the item, or what it has become. `owner` is named on what is customized.
void WareDescribe(IMsgConn& to, ItemId id, const Ware& ware, std::u16string_view owner = {});
