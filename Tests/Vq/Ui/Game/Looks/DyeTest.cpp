// The dye window, with the sandbox that dyes behind it.
#include <map>

#include "Engine/Controls/Ctl.h"
#include "Net/Msg/MsgChannel.h"
#include "Sandbox/Server/Items/Owner.h"
#include "Tests/Vq/Ui/Game/Fixture/Items.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Game/Controls/GmCtlItemImage.h"
#include "Vq/Ui/Game/Doll/GmDoll.h"
#include "Vq/Ui/Game/ItemParts/InvSlot.h"
#include "Vq/Ui/Game/Looks/Assets.h"
#include "Vq/Ui/Game/Looks/GmDye.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

namespace {

// On top of a doll: what that follows its character in.
class CDollSpy final : public CFrameClass {
public:
    void OnFrameCreate(std::map<uint32_t, ItemId>* worn) { m_worn = worn; }
    void OnMessage(FrameMsg& msg) override {
        msg.On(DOLL_MSG_SET_EQUIP_SLOT,
               [&](const DollEquipSlot& change) { (*m_worn)[change.slot] = change.itemId; });
    }

private:
    std::map<uint32_t, ItemId>* m_worn = nullptr;
};
constinit const TFrameProc<std::map<uint32_t, ItemId>*> DollSpyProc = FrameProcOf<CDollSpy>("DollSpy");

class Dye : public testing::Test {
protected:
    explicit Dye(Coord2u size = {800, 600}) : stage({.size = size}) {}

    ItemId Give(uint32_t color, uint32_t count = 1) {
        return GiveItem(stage, WareOfRow(WARE_DYE, color, count));
    }
    void Open(ItemId dye, ItemId target) {
        FrameBroadcastMsg(UI_MSG_DYE_OPEN, {dye, target});
        ui.Wait(0.5f);
    }
    UiTarget FindInBag(ItemId item) {
        for (const FrameId place : CtlGetChildren(ui.Find("Inventory/InvBag")))
            if (FrameHasClass(place, InvSlotProc) && FrameSendMsg(place, GM_CTL_ITEM_MSG_GET_ID) == item)
                return {ui, place};
        return {ui, {}};
    }
    ItemId GetDye(std::string_view slot) { return FrameSendMsg(ui.Find(slot), GM_CTL_ITEM_MSG_GET_ID); }
    // Whether nothing but this keeps the player from dyeing.
    bool Warns(TextId text) {
        return ui.Find("MixWarning").GetText() == ui.Decode(TextEncodeId(text)) &&
               !FrameIsEnabled(ui.Find("GmDye/Apply"));
    }

    CPlayStage stage;
    UiTest& ui = stage.ui;
    CPlayer& player = stage.client.GetPlayer();
};

TEST_F(Dye, MixesWhatIsDroppedAndSaysWhatIsAmiss) {
    stage.Command(CONST_KEY_BACKPACK);
    const ItemId first = Give(7), other = Give(9, 2), coat = GetWorn(ITEM_EQUIP_CHEST);
    Open(first, coat);
    EXPECT_TRUE(FrameIsEnabled(ui.Find("GmDye/Apply")));
    stage.Photograph("DyeOne");
    EXPECT_EQ(ui.Audit(), "");

    // There is only one of the first, so it moves.
    FindInBag(first).DragTo(ui.Find("Dye3"));
    EXPECT_EQ(GetDye("Dye1"), 0u);
    EXPECT_EQ(GetDye("Dye3"), first);
    ui.Find("Dye3").DragBy({0, -150});
    EXPECT_EQ(GetDye("Dye3"), 0u);
    EXPECT_TRUE(Warns(TEXT_DYE_NO_DYE));
    for (const char* slot : {"Dye1", "Dye2"}) FindInBag(other).DragTo(ui.Find(slot));
    EXPECT_TRUE(Warns(TEXT_DYE_ALL_ALIKE));
    FindInBag(first).DragTo(ui.Find("Dye4"));
    ui.Wait(2);
    stage.Photograph("DyeThree");
    ui.Find("GmDye/Apply").Click();
    EXPECT_FALSE(stage.GetDialog(DLG_DYE));
    stage.Wait(0.5f);
    EXPECT_EQ(GmDyeColorCounts(ItemCliGetData(coat).dye), GmDyeColorCounts(0x799));

    Open(Give(7), coat);
    const ItemId more = Give(9, 2);
    FindInBag(more).DragTo(ui.Find("Dye2"));
    EXPECT_TRUE(FrameIsEnabled(ui.Find("GmDye/Apply")));
    FindInBag(more).DragTo(ui.Find("Dye3"));
    EXPECT_TRUE(Warns(TEXT_DYE_AS_BEFORE));
}

TEST_F(Dye, LetsGoOfWhatIsGoneAndTakesOnlyClothes) {
    stage.Command(CONST_KEY_BACKPACK);
    const ItemId dye = Give(8, 2), boots = GetWorn(ITEM_EQUIP_BOOTS);
    const auto& placed = ui.Spy(UI_MSG_ITEM_IN_BAG);
    ItemsGive(player, {WareOfSundry(SUNDRY_TUSK)});
    stage.Wait(0.2f);
    const ItemId tusk = placed.back().item;
    Open(dye, tusk);
    EXPECT_TRUE(Warns(TEXT_DYE_NO_ITEM));
    FindInBag(tusk).DragTo(ui.Find("GmDye/Preview"));
    EXPECT_TRUE(Warns(TEXT_DYE_NO_ITEM));
    ui.Find("Inventory/Boots").DragTo(ui.Find("GmDye/Preview"));
    EXPECT_TRUE(FrameIsEnabled(ui.Find("GmDye/Apply")));

    MsgConnSend(player, ItemMsgReplace{0, boots});
    stage.Wait(0.2f);
    EXPECT_TRUE(Warns(TEXT_DYE_NO_ITEM));
    Open(dye, GetWorn(ITEM_EQUIP_CHEST));
    MsgConnSend(player, ItemMsgReplace{0, dye});
    stage.Wait(0.2f);
    EXPECT_TRUE(Warns(TEXT_DYE_NO_DYE));
    ui.Monkey(4, 150);
}

// Then it lies nowhere when it goes, and here in two slots.
TEST_F(Dye, LetsGoOfWhatGoesAfterItsInventory) {
    stage.Command(CONST_KEY_BACKPACK);
    const ItemId dye = Give(8, 2), coat = GetWorn(ITEM_EQUIP_CHEST);
    Open(dye, coat);
    EXPECT_TRUE(FrameIsEnabled(ui.Find("GmDye/Apply")));
    FindInBag(dye).DragTo(ui.Find("Dye3"));
    MsgChannelGet().Deliver(ItemMsgInventoryDestroy{ItemCliGetPlayerInventoryId()});
    MsgChannelGet().Deliver(ItemMsgReplace{0, dye});
    EXPECT_TRUE(Warns(TEXT_DYE_NO_DYE));
    MsgChannelGet().Deliver(ItemMsgReplace{0, coat});
    EXPECT_TRUE(Warns(TEXT_DYE_NO_ITEM));
    ui.ForgiveErrors("is unknown");  // the server still has them
}

// Without the costume, which would hide it.
TEST_F(Dye, ShowsWhatIsDyedAndTheRestAsWorn) {
    stage.Command(CONST_KEY_BACKPACK);
    Open(Give(8), 0);
    for (const auto& [dyed, place] : {std::pair{ITEM_EQUIP_BOOTS, "Inventory/Boots"},
                                      std::pair{ITEM_EQUIP_CHEST, "Inventory/ChestArmor"}}) {
        std::map<uint32_t, ItemId> worn;
        FrameAddClass(ui.Find("GmDye/Preview"), DollSpyProc(&worn));
        ui.Find(place).DragTo(ui.Find("GmDye/Preview"));
        for (const EItemEquipSlot slot : {ITEM_EQUIP_BOOTS, ITEM_EQUIP_CHEST, ITEM_EQUIP_LEGS})
            EXPECT_EQ(worn[slot], slot == dyed ? 0 : GetWorn(slot)) << slot;
        for (const uint32_t slot : {ITEM_EQUIP_COSTUME, ITEM_EQUIP_COSTUME_HAT})
            EXPECT_FALSE(worn[slot]) << slot;
    }
}

TEST(DyeMix, KeepsTheLastFourAndCountsThemInAnyOrder) {
    EXPECT_EQ(GmDyeMix(std::array{2u, 0u, 5u}), 0x25);
    EXPECT_EQ(GmDyeMix(std::array{0x432u, 0x876u}), 0x4678);
    EXPECT_EQ(GmDyeColorCounts(0x2552), GmDyeColorCounts(0x5225));
    EXPECT_NE(GmDyeColorCounts(0x255), GmDyeColorCounts(0x225));
}

}  // namespace
