// The windows of what the player owns, with the sandbox behind them.
#include <random>
#include <sstream>

#include "Engine/Controls/Ctl.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Sandbox/Server/Items/Owner.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Game/Controls/GmCtlItemImage.h"
#include "Vq/Ui/Game/ItemParts/InvSlot.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

namespace {

class Bags : public testing::Test {
protected:
    static PlayStageDesc Describe() {
        return {.draws = getenv("TESSARINE_PICTURES") != nullptr, .size = {800, 600}};
    }

    ItemId Give(const Ware& ware) {
        const auto& placed = ui.Spy(UI_MSG_ITEM_IN_BAG);
        ItemsGive(player, {ware});
        stage.Wait(0.2f);
        return placed.back().item;
    }
    ItemId GetWorn(EItemEquipSlot slot) const {
        return ItemCliInventoryGetEquipped(ItemCliGetPlayerInventoryId(), slot).item;
    }
    // Of these windows alone: the screen is small for all that is on it.
    std::string Audit() {
        std::istringstream all(ui.Audit());
        std::string faults;
        for (std::string line; std::getline(all, line);)
            if (line.find("/Inv") != line.npos || line.find("Salvage") != line.npos) faults += line + '\n';
        return faults;
    }
    // The place that shows it, in any window.
    UiTarget FindPlace(ItemId item) { return {ui, FindIn(stage.GetView(), item)}; }
    UiTarget GetPlace(std::string_view bag, uint32_t slot) {
        return {ui, FrameGetChild(ui.Find(bag), 2 + slot)};
    }

    CPlayStage stage{Describe()};
    UiTest& ui = stage.ui;
    CPlayer& player = stage.client.GetPlayer();

private:
    static FrameId FindIn(FrameId parent, ItemId item) {
        for (const FrameId child : CtlGetChildren(parent)) {
            if (!FrameIsVisible(child)) continue;
            if (FrameHasClass(child, InvSlotProc) && FrameSendMsg(child, GM_CTL_ITEM_MSG_GET_ID) == item)
                return child;
            if (const FrameId found = FindIn(child, item)) return found;
        }
        return {};
    }
};

}  // namespace

TEST_F(Bags, OpenByKeyAndShowWhatIsInThem) {
    stage.Command(CONST_KEY_PANEL_INVENTORY);
    EXPECT_FALSE(ui.Shows("InvBag"));
    stage.Command(CONST_KEY_BACKPACK);
    const ItemId sword = Give(WareOfArms(ITEM_TYPE_SWORD, 50)), tusks = Give(WareOfSundry(SUNDRY_TUSK, 20));
    EXPECT_EQ(Audit(), "");
    stage.Photograph("Inventory");

    const ItemId held = GetWorn(ITEM_EQUIP_PRIMARY_HAND);
    FindPlace(sword).DoubleClick();
    stage.Wait(0.3f);
    EXPECT_EQ(GetWorn(ITEM_EQUIP_PRIMARY_HAND), sword);
    FindPlace(held).DragTo(ui.Find("PrimaryHand"));
    stage.Wait(0.3f);
    EXPECT_EQ(GetWorn(ITEM_EQUIP_PRIMARY_HAND), held);
    const ItemId helm = GetWorn(ITEM_EQUIP_CHEST);
    ui.Find("ChestArmor").DragTo(GetPlace("InvBag", 19));
    stage.Wait(0.3f);
    EXPECT_EQ(ItemCliBagGetItems(0)[19], helm);

    ui.KeyDown(KEY_SHIFT);
    FindPlace(tusks).DragTo(GetPlace("InvBag", 18));
    ui.KeyUp(KEY_SHIFT);
    ui.Type(u"5");
    ui.Key(KEY_RETURN);
    stage.Wait(0.3f);
    EXPECT_EQ(ItemCliGetQuantity(ItemCliBagGetItems(0)[18]), 5u);
}

TEST_F(Bags, HangBesideEachOtherAndOpenForWhatIsHeldOverThem) {
    stage.Command(CONST_KEY_BACKPACK);
    const ItemId pouch = Give(WareOfSundry(SUNDRY_POUCH)), tusk = Give(WareOfSundry(SUNDRY_TUSK));
    FindPlace(pouch).DoubleClick();
    stage.Wait(0.3f);
    EXPECT_EQ(ItemCliBagGetItemId(1), pouch);

    // Held over the pouch until that is open, and let go in it.
    ui.MouseMove(FindPlace(tusk).GetPoint());
    ui.MouseDown();
    ui.MouseMove(ui.Find("Slot2").GetPoint());
    ui.Wait(0.7f);
    ui.MouseMove(GetPlace("InvBag", 2).GetPoint());
    ui.MouseUp();
    stage.Wait(0.3f);
    EXPECT_EQ(ItemCliBagGetItems(1)[2], tusk);
    EXPECT_TRUE(FindPlace(tusk).Exists());

    ui.Find("Slot2").DragTo(ui.Find("Slot4"));
    stage.Wait(0.3f);
    EXPECT_EQ(ItemCliBagGetItemId(3), pouch);
    EXPECT_FALSE(ui.Shows("InvBag"));
    ui.Find("Slot4").Click();
    EXPECT_TRUE(FindPlace(tusk).Exists());
}
