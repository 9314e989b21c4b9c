// What tips say of items, in the whole client. With TESSARINE_PICTURES set, they leave pictures in
// Build/Gallery.
#include "Net/Msg/MsgChannel.h"
#include "Sandbox/Server/Items/Items.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstItem.h"
#include "Vq/Ui/Game/ItemParts/GmTipItem.h"

namespace {

class TipItem : public testing::Test {
protected:
    // Tells the client of items that the server doesn't know.
    class CDirect final : public IMsgConn {
        void Send(const MsgDef&, std::span<const std::byte> bytes) override {
            MsgChannelGet().Dispatch(bytes);
        }
    };
    ItemId Tell(const Ware& ware, ItemId item = 0) {
        CDirect client;
        if (!item) item = ++m_lastItem;
        WareDescribe(client, item, ware, u"Ada Quill");
        return item;
    }
    static uint16_t FindUpgrade(EItemType target, uint32_t kind) {
        uint16_t row = 1;
        while (ConstItemPvpGetUnlock(row).targetType != target || !(ConstItemPvpGetUnlock(row).flags & kind))
            ++row;
        return row;
    }
    // A rare one, made to measure, that has all that a weapon can have.
    static Ware MakeGreatSword() {
        Ware sword = WareOfArms(ITEM_TYPE_SWORD, 95);
        sword.rarity = WARE_RARE;
        sword.marks = WARE_CUSTOMIZED;
        sword.upgrades = {FindUpgrade(ITEM_TYPE_SWORD, ITEM_FLAG_PREFIX),
                          FindUpgrade(ITEM_TYPE_SWORD, ITEM_FLAG_SUFFIX),
                          FindUpgrade(ITEM_TYPE_ANY_WEAPON, ITEM_FLAG_INSCRIPTION)};
        return sword;
    }
    std::u16string Read(const FrameRecipe& tip, uint32_t styles = 0) {
        const UiTarget shown = ui.Open(tip, styles | FRAME_STYLE_POPUP);
        EXPECT_LE(shown.GetRect().Width(), 400 + 14);
        EXPECT_EQ(ui.Audit(), "");
        const std::u16string text = shown.GetText();
        FrameDestroy(shown);
        return text;
    }
    static bool Has(const std::u16string& text, std::u16string_view part) {
        return text.find(part) != text.npos;
    }

    CPlayStage stage;
    UiTest& ui = stage.ui;

private:
    ItemId m_lastItem = 500'000;
};

TEST_F(TipItem, SaysWhatEachKindOfItemIs) {
    const ItemId timber = Tell(WareOfRow(WARE_MATERIAL, ConstItemGetElementOf(ITEM_FORM_TIMBER, 0), 25)),
                 sword = Tell(MakeGreatSword()), shield = Tell(WareOfArms(ITEM_TYPE_SHIELD, 50));
    for (const auto& [recipe, part] : std::initializer_list<std::pair<FrameRecipe, std::u16string>>{
             {GmTipItemProc({{Tell(WareOfSundry(SUNDRY_LOAF))}}), u"\n"},
             {GmTipItemProc({{sword}}), u"Made to measure for Ada Quill"},
             {GmTipItemProc({{timber}, 7}), u"7 "},
             {GmTipItemProc({{1, GM_CTL_ITEM_TYPE_PVP}}), u"\n"},
             {GmTipItemProc({{4, GM_CTL_ITEM_TYPE_UNLOCK}}), u"\n"},
             {GmTipItemStackProc({timber, 10}), u"enough for 2 lots of 10"},
             {GmTipItemStackProc({timber, 30}), u"too few for a lot of 30"},
             {GmTipItemPairProc({sword, shield}), ui.Decode(ItemCliGetName(shield, 0))},
             {GmTipItemElementProc(ConstItemGetElementOf(ITEM_FORM_GLASS, 5)), u"A scarce material"}})
        EXPECT_TRUE(Has(Read(recipe), part)) << StrToUtf8(Read(recipe));

    // Armour that grows shows the level of its wearer.
    const ItemId worn = ItemCliInventoryGetEquipped(ItemCliGetPlayerInventoryId(), ITEM_EQUIP_CHEST).item;
    EXPECT_NE(Read(GmTipItemProc({{worn}})), Read(GmTipItemProc({{worn}}), TIP_ITEM_STYLE_WEARER_LEVEL));
}

TEST_F(TipItem, FollowsItsItemAndClosesWithIt) {
    ui.LateTexts();
    const ItemId bow = Tell(WareOfArms(ITEM_TYPE_BOW, 50)), shield = Tell(WareOfArms(ITEM_TYPE_SHIELD, 50));
    const UiTarget tip = ui.Open(GmTipItemProc({{bow}})), pair = ui.Open(GmTipItemPairProc({bow, shield}));
    Tell(MakeGreatSword(), bow);
    ui.Step();
    EXPECT_TRUE(Has(tip.GetText(), u"Ada Quill") && Has(pair.GetText(), u"Ada Quill"));
    Tell(WareOfSundry(SUNDRY_LOAF), bow);
    ui.Step();
    EXPECT_FALSE(Has(tip.GetText(), u"Ada Quill") || Has(pair.GetText(), u"Ada Quill"));

    MsgChannelGet().Deliver(ItemMsgReplace{0, bow});
    EXPECT_FALSE(tip.Exists() || pair.Exists());
    for (const FrameRecipe& recipe :
         {GmTipItemProc({{bow}}), GmTipItemStackProc({bow, 10}), GmTipItemPairProc({shield, bow})})
        EXPECT_FALSE(FrameIsValid(FrameCreate({}, FRAME_STYLE_POPUP, 0, recipe)));
}

TEST_F(TipItem, LootWithinReachHasOne) {
    stage.Travel(MISSION_COUNTRY);
    ui.Pad(GAMEPAD_PAD_RIGHT);
    ItemsDrop(stage.GetOwn().game, stage.GetOwn().GetPoint(), MakeGreatSword());
    ASSERT_TRUE(stage.WaitFor([&] { return ui.Shows("GmProximityEntry/GmCtlItemImage"); }));
    ui.Find("GmProximityEntry/GmCtlItemImage").Hover();
    EXPECT_TRUE(ui.Shows("GmTipItem"));
    stage.Photograph("TipLoot");
}

}  // namespace
