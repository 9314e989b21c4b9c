#include "Vq/Item/ItemName.h"

#include <set>

#include "Base/Rtl/Str.h"
#include "Sandbox/Content/Content.h"
#include "Tests/Engine/Text/TextFixture.h"
#include "Vq/Const/ConstItemPvp.h"
#include "Vq/Const/ConstSkill.h"
#include "Vq/Const/ConstText.h"
#include "Vq/Item/ItemType.h"

namespace {

constexpr uint32_t PLAIN = ITEM_NAME_FULL & ~ITEM_NAME_COLORED;
constexpr ItemCode End(EItemMod mod, int32_t a, uint32_t b = 0) { return ItemCode(mod, a, b).EndingGroup(); }
constexpr ItemCode PREFIX = ItemCode::Marker(ITEM_NAME_PREFIX, 0),
                   POSTFIX = ItemCode::Marker(ITEM_NAME_POSTFIX, 0);

class ItemName : public TextTest {
protected:
    ItemName() { ConstTextRegisterFiles(); }

    static std::string Read(CodedView coded) { return coded.IsEmpty() ? "" : StrToUtf8(Decode(coded)); }
    // The name, and the tooltip below it.
    static std::string Show(const TArray<ItemCode>& codes,
                            ItemNameInput input = {.baseName = {}, .style = PLAIN}) {
        input.baseName = TextEncodeId(TEXT_ID_LITERAL, u"Thing");
        input.codes = codes;
        const ItemNames names = ItemNameCompose(input);
        return Read(names.name) + (names.tooltip.IsEmpty() ? "" : "\n") + Read(names.tooltip);
    }
    static void ExpectWorded(const std::string& text) {
        EXPECT_TRUE(!text.empty() && text.find_first_of("#[") == text.npos &&
                    text.find("%str") == text.npos && text.find("  ") == text.npos &&
                    text.find("(pending)") == text.npos)
            << text;
    }

private:
    const CContentArchive m_content;
};

}  // namespace

TEST_F(ItemName, ModifiersMakeLinesAndNames) {
    const struct {
        TArray<ItemCode> codes;
        const char* expected;
    } CASES[] = {
        {{}, "Thing"},
        {{{ITEM_MOD_IF_KIND, 1},
          POSTFIX,
          End(ITEM_MOD_BLOW_PERCENT_SIGNED, 18),
          {ITEM_MOD_REQUIREMENT, ATTRIB_SWORDPLAY, 8},
          PREFIX,
          {ITEM_MOD_DAMAGE_TYPE, 3},
          End(ITEM_MOD_REQUIRED_DAMAGE_RANGE, 24, 16)},
         "Searing Thing of Culling\nDamage: 16–24, heat (needs Swordplay 8)\nDamage +18% (against beasts)"},
        {{End(ITEM_MOD_REQUIREMENT, ATTRIB_OF_CASTER, 9), End(ITEM_MOD_REQUIRED_DAMAGE_RANGE, 5, 2)},
         "Thing\nDamage: 2–5 (needs Shards 9)\nDamage: 2–5 (needs Draught 9)\nDamage: 2–5 (needs Glare 9)\n"
         "Damage: 2–5 (needs Darning 9)\nDamage: 2–5 (needs Mist 9)"},
        {{End(ITEM_MOD_REQUIREMENT, ATTRIB_OF_TIDEWARDEN, 9), End(ITEM_MOD_REQUIRED_DAMAGE_RANGE, 5, 2)},
         "Thing\nDamage: 2–5 (needs Brine 9)\nDamage: 2–5 (needs Springwater 9)\n"
         "Damage: 2–5 (needs Undertow 9)\nDamage: 2–5 (needs Mist 9)"},
        // The mark reaches one modifier, and passes over a hidden one.
        {{POSTFIX, ItemCode(ItemCode(ITEM_MOD_PRIZED, 0).word | ItemCode::HIDDEN),
          End(ITEM_MOD_ATTRIB_BEST, ATTRIB_MIST, 2)},
         "Thing of Mist (II)\nMist +2 (only the best counts)"},
        {{POSTFIX, {ITEM_MOD_REQUIREMENT, 0}, End(ITEM_MOD_ATTRIB_STACKING, ATTRIB_MIST, 2)},
         "Thing\nMist +2 (adds up)"},
        {{{ITEM_MOD_BASE_ENERGY, 5}, {ITEM_MOD_BASE_ENERGY, -7}}, "Thing\nEnergy –7"},
        {{{ITEM_MOD_IF_ATTACKING, 0}, {ITEM_MOD_ARMOR_HEALTH_BELOW, 40, 9}},
         "Thing\nArmour +9 (while you attack, Health below 40%)"},
        {{{ITEM_MOD_HEALTH_BY_PIECE, 4}},
         "Thing\nHealth +12 (on a coat)\nHealth +8 (on breeches)\nHealth +4 (on other pieces)"},
        {{ItemCode::Marker(ITEM_NAME_MOTTO, ITEM_WORD_MOTTO_WASTE_NOT), {ITEM_MOD_EASY_SALVAGE, 0}},
         "Thing\nMotto: “Waste Not”\nComes apart cleanly"},
        {{{ITEM_MOD_DYE_COLOR, 2}}, "Woad Thing"},
        // Passed over: outside their tables, and without a requirement.
        {{{ITEM_MOD_ATTRIB_BEST, 51, 1},
          {ITEM_MOD_DYE_COLOR, 14},
          {ITEM_MOD_REQUIRED_ARMOR, 16},
          {ITEM_MOD_NOTE, 2},
          ItemCode::Marker(ITEM_NAME_PREFIX, ITEM_ATTRIBUTES),
          ItemCode::OfValue(ITEM_MOD_SKILL, SKILLS)},
         "Thing"},
    };
    for (const auto& [codes, expected] : CASES) EXPECT_EQ(Show(codes), expected);
}

TEST_F(ItemName, GermanPutsUpgradesBehindAndInTheirCase) {
    TextSetLanguage(TEXT_LANGUAGE_GERMAN);
    EXPECT_EQ(Show({ItemCode::Marker(ITEM_NAME_PREFIX, ITEM_WORD_KEEN),
                    {ITEM_MOD_PIERCING, 0, 8},
                    ItemCode::Marker(ITEM_NAME_POSTFIX, ITEM_WORD_THE_OX),
                    End(ITEM_MOD_IF_SKILL_TYPE_ACTIVE, 4)}),
              "Thing des Ochsen mit Schliff\nDurchschlagskraft +8% (solange eine Bürde auf dir liegt)");
    EXPECT_EQ(Show({POSTFIX, End(ITEM_MOD_ATTRIB_BEST, ATTRIB_MIST, 2)}),
              "Thing der Nebelschwaden (II)\nNebelschwaden +2 (nur das Beste zählt)");
}

TEST_F(ItemName, QuantityLevelFlagsAndStyleChangeThem) {
    const TArray<ItemCode> keen = {ItemCode::Marker(ITEM_NAME_PREFIX, ITEM_WORD_KEEN),
                                   {ITEM_MOD_PIERCING, 0, 8}};
    const TArray<ItemCode> growing = {{ITEM_MOD_ARMOR_BY_LEVEL, 20, 10}};
    EXPECT_EQ(Show(keen, {{}, 5, ITEM_TYPE_BOW, 0, PLAIN}), "5 Keen Thing\nArmour piercing +8%");
    EXPECT_EQ(Show(keen, {{}, 1, ITEM_TYPE_BOW, 0, ITEM_NAME_WITHOUT_UPGRADES}), "Thing");
    EXPECT_EQ(Show(keen, {{}, 1, ITEM_TYPE_PARCEL, 0, 0}), "Thing");
    EXPECT_EQ(Show(keen, {{}, 1, ITEM_TYPE_BOW, 0, ITEM_NAME_COLORED, ITEM_FLAG_UNIQUE}),
              "<c=@ItemUnique>Thing</c>\n<c=@ItemUnique>Armour piercing +8%</c>");
    EXPECT_EQ(Show(growing, {{}, 1, ITEM_TYPE_HELM, 10, 0}), "Thing\nArmour: 15 (grows with your level)");
    EXPECT_EQ(Show(growing, {{}, 1, ITEM_TYPE_HELM, 0, 0}), "Thing\nArmour: 10–20 (grows with your level)");
    EXPECT_EQ(Show({}, {{}, 1, ITEM_TYPE_GOLD, 0, PLAIN, ITEM_FLAG_SHOWS_VALUE, 37}), "37 Thing");
    EXPECT_EQ(Show({}, {{}, 1, ITEM_TYPE_DYE, 0, PLAIN}), "Thing\nDouble-click, then choose what to dye.");
    EXPECT_EQ(Show({}, {{}, 250, ITEM_TYPE_KEY, 0, PLAIN, ITEM_FLAG_SHOWS_VALUE, 4'000'000'000, 1001}),
              "250 Thing (for sale)\nWorth: 1,000,000,000 platinum\nAsking price: 1 platinum and 1 gold");
}

TEST_F(ItemName, EveryModifierHasItsSentence) {
    const std::set<uint32_t> silent = {2,   7,   576, 579, 585, 586, 587, 588, 590, 591, 592, 595, 597,
                                       598, 599, 604, 605, 612, 614, 616, 617, 618, 630, 633, 647, 648};
    for (uint32_t mod = 1; mod <= ITEM_MOD_ATTRIB_FLOOR; mod = mod == 20 ? 513 : mod + 1) {
        if (silent.contains(mod)) continue;
        const bool takesValue = mod == ITEM_MOD_DESCRIPTION || mod == ITEM_MOD_SKILL_RANK;
        const bool takesOne = mod == ITEM_MOD_NOTE || mod == ITEM_MOD_DYE_COLOR;
        TArray<ItemCode> codes = {{ITEM_MOD_REQUIREMENT, ATTRIB_FLETCHING, 9}};
        if (mod == ITEM_MOD_SKILL_RANK) codes.Add(ItemCode(ITEM_MOD_SKILL, 2, 2));
        if (mod <= 20) codes.Add({ITEM_MOD_ARMOR_UP, 0, 5});
        const ItemNameInput bow = {{}, 1, ITEM_TYPE_BOW, 0, PLAIN};
        const std::string without = Show(codes, bow);
        codes.Add({static_cast<EItemMod>(mod), takesValue ? 0 : takesOne ? 1 : 2, 2});
        const std::string with = Show(codes, bow);
        EXPECT_NE(with, without) << mod;
        ExpectWorded(with);
    }
}

TEST_F(ItemName, TheTablesRowsAreWordedAndHaveTheirFiles) {
    const auto check = [&](const auto& row, EItemType type) {
        if (!row.fileId) return;
        const ItemNames names =
            ItemNameCompose({TextEncodeId(row.name), 1, type, 0, PLAIN, row.flags, 0, 0, row.codes});
        ExpectWorded(Read(names.name));
        ExpectWorded(Read(names.tooltip));
        EXPECT_TRUE(row.flags & ITEM_FLAG_COMPOSITE || ContentGetCatalog().Find(row.fileId)) << row.fileId;
    };
    for (uint32_t i = 0; i < ITEM_PVP_ITEM_COUNT; ++i)
        check(ConstItemPvpGetItem(i), ConstItemPvpGetItem(i).type);
    for (uint32_t i = 0; i < ITEM_PVP_UNLOCK_COUNT; ++i) check(ConstItemPvpGetUnlock(i), ITEM_TYPE_COMPONENT);
    for (uint32_t i = 0; i < ITEM_ELEMENTS; ++i)
        ExpectWorded(Read(TextEncodeId(ConstItemGetElement(i).name)));
    for (uint32_t i = 0; i < ITEM_FORMULAS; ++i)
        for (const ItemIngredient& part : ConstItemGetFormula(i).GetIngredients())
            EXPECT_TRUE(part.element < ITEM_ELEMENTS && part.quantity && part.salvageQuantity >= 1) << i;
}

TEST(ItemType, WhatNobodyWearsHasNoSlot) {
    for (const uint32_t type : {3, 14, 23, 33, 46}) {
        EXPECT_EQ(ItemTypeGetEquipSlot(type), ITEM_EQUIP_NONE) << type;
        EXPECT_EQ(ItemTypeGetSlotBit(type), 0u) << type;
    }
    EXPECT_EQ(ItemTypeGetSlotBit(ITEM_TYPE_HELM), 1u << ITEM_EQUIP_HELM);
}

TEST(ItemType, UpgradesFitByGroupAndPlace) {
    EXPECT_TRUE(ItemTypeAcceptsUpgrade(ITEM_TYPE_ANY_WEAPON, ITEM_TYPE_ROD));
    EXPECT_FALSE(ItemTypeAcceptsUpgrade(ITEM_TYPE_ANY_MARTIAL, ITEM_TYPE_STAFF));
    EXPECT_FALSE(ItemTypeAcceptsUpgrade(ITEM_TYPE_ANY_OFFHAND, ITEM_TYPE_HAMMER));
    const struct {
        uint32_t component, type, itemFlags;
        bool strictly, loosely;
    } CASES[] = {
        {ITEM_FLAG_PREFIX | ITEM_FLAG_SUFFIX, ITEM_TYPE_SWORD, 0, false, false},
        {ITEM_FLAG_INSCRIPTION, ITEM_TYPE_SWORD, 0, false, false},
        {ITEM_FLAG_INSCRIPTION, ITEM_TYPE_SWORD, ITEM_FLAG_INSCRIBABLE, true, true},
        {ITEM_FLAG_PREFIX, ITEM_TYPE_ROD, 0, false, false},
        {ITEM_FLAG_PREFIX, ITEM_TYPE_BOOTS, ITEM_FLAG_ARMOR | ITEM_FLAG_LOOT_DEF, false, true},
        {ITEM_FLAG_SUFFIX, ITEM_TYPE_SHIELD, 0, false, true},
        {ITEM_FLAG_SUFFIX, ITEM_TYPE_SHIELD, ITEM_FLAG_FITTED, true, true},
        {ITEM_FLAG_SUFFIX, ITEM_TYPE_BOW, ITEM_FLAG_NO_SUFFIX, false, false},
    };
    for (const auto& [component, type, itemFlags, strictly, loosely] : CASES) {
        EXPECT_EQ(ItemTypeAcceptsComponent(component, type, itemFlags, true), strictly) << type;
        EXPECT_EQ(ItemTypeAcceptsComponent(component, type, itemFlags, false), loosely) << type;
    }
}
