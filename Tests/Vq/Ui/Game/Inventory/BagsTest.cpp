// The windows of what the player owns, with the sandbox behind them.
#include <random>
#include <sstream>

#include "Engine/Controls/Ctl.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Sandbox/Server/Fight/Companions.h"
#include "Sandbox/Server/Items/Owner.h"
#include "Sandbox/Server/Welcome/Welcome.h"
#include "Tests/Vq/Ui/Game/Fixture/Items.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Const/ConstItemPvp.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Protocol/CharClassMsg.h"
#include "Vq/Protocol/ItemMsg.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Game/Controls/GmCtlItemImage.h"
#include "Vq/Ui/Game/Inventory/GmInventory.h"
#include "Vq/Ui/Game/ItemParts/InvSlot.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"
#include "Vq/Ui/Game/Panels/GmInventoryMsg.h"
#include "Vq/Ui/Game/Panels/GmItemHelpers.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"
#include "Vq/Ui/Msg/UiMsgGame.h"
#include "Vq/Ui/Msg/UiMsgItem.h"
#include "Vq/Ui/Pref/UiPref.h"

namespace {

class Bags : public testing::Test {
protected:
    static PlayStageDesc Describe() { return {.size = {800, 600}}; }

    ItemId Give(const Ware& ware) { return GiveItem(stage, ware); }
    // Audits the bags' windows alone: the screen is small for all that is on it.
    std::string Audit() {
        std::istringstream all(ui.Audit());
        std::string faults;
        for (std::string line; std::getline(all, line);)
            if (line.find("/Inv") != line.npos || line.find("Salvage") != line.npos) faults += line + '\n';
        return faults;
    }
    UiTarget FindPlace(ItemId item) { return {ui, FindPlaceOf(item)}; }
    void UseOn(ItemId tool, ItemId target) {
        FindPlace(tool).DoubleClick();
        ui.ClickAt(FindPlace(target).GetPoint());
    }
    // An upgrade for swords.
    static Ware GetGrip() {
        uint32_t row = 1;
        while (ConstItemPvpGetUnlock(row).targetType != ITEM_TYPE_SWORD ||
               !(ConstItemPvpGetUnlock(row).flags & ITEM_FLAG_SUFFIX))
            ++row;
        return WareOfRow(WARE_UPGRADE, row);
    }
    UiTarget GetPlace(std::string_view bag, uint32_t slot) {
        return {ui, FrameGetChild(ui.Find(bag), 2 + slot)};
    }

    CPlayStage stage{Describe()};
    UiTest& ui = stage.ui;
    CPlayer& player = stage.client.GetPlayer();
};

}  // namespace

TEST_F(Bags, OpenByKeyAndShowWhatIsInThem) {
    stage.Command(CONST_KEY_PANEL_INVENTORY);
    EXPECT_FALSE(ui.Shows("InvBag"));
    EXPECT_FALSE(ui.Shows("Inventory/SaveLoad")) << "Only characters for matches load equipment";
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

TEST(BagsForMatches, ComeBackWithAllTheirButtons) {
    CPlayStage stage({.makeCharacter = [](CClientStage& client) {
        ASSERT(WelcomePrepare(*client.sandbox->auth, CSecret(NET_STAGE_PASSWORD)));
        return *client.sandbox->accounts->FindCharacter(u"Vesna Spar");
    }});
    stage.Command(CONST_KEY_PANEL_INVENTORY);
    for (const uint32_t mission : {MISSION_TOWN, MISSION_RUIN, MISSION_TOWN}) {
        if (mission != MissionCliGetMissionId()) stage.Travel(mission);
        EXPECT_TRUE(stage.ui.Shows("Inventory/SaveLoad"));
        EXPECT_EQ(stage.ui.Shows("Inventory/PvpItem"), mission == MISSION_TOWN);
    }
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

TEST_F(Bags, AllAreOneGridIfThePlayerLikes) {
    const ItemId pouch = Give(WareOfSundry(SUNDRY_POUCH));
    ItemCliEquipBag(pouch, 1);
    stage.Wait(0.2f);
    stage.Command(CONST_KEY_BACKPACK);
    stage.Command(CONST_KEY_PANEL_ALL_BAGS);
    EXPECT_FALSE(ui.Shows("Inventory/InvBag")) << "Only the bag for equipment is shown beside them";
    const ItemId tusk = Give(WareOfSundry(SUNDRY_TUSK));
    EXPECT_EQ(Audit(), "");
    stage.Photograph("AllBags");
    ItemCliMoveItem(tusk, 1, 0);
    stage.Wait(0.3f);
    PrefSetFlag(PREF_FLAG_INVENTORY_ONE_GRID, true);
    FrameBroadcastMsg(UI_MSG_PREF_CHANGED, {PREF_FLAG_INVENTORY_ONE_GRID, true});
    ui.Step();
    stage.Photograph("AllBagsOneGrid");
    // The tusk lies beside the satchel's last place.
    const RectF last = FindPlace(tusk).GetRect();
    EXPECT_GT(last.x0, ui.Find("InvAggregate/InvAggregateBags/0").GetRect().x0 + 10);
    const uint32_t satchel = ItemCliBagGetId(0);
    const auto slotCount = static_cast<uint8_t>(ItemCliBagGetSlotCount(0));
    MsgConnSend(player, ItemMsgBagResize{INVENTORY_OWN, satchel, 12});
    stage.Wait(0.3f);
    EXPECT_EQ(FindPlace(tusk).GetRect().x0, GetPlace("InvAggregate/InvAggregateBags/0", 0).GetRect().x0);
    MsgConnSend(player, ItemMsgBagResize{INVENTORY_OWN, satchel, slotCount});
    stage.Wait(0.3f);
    EXPECT_EQ(FindPlace(tusk).GetRect().x0, last.x0);
    FindPlace(tusk).DragTo(GetPlace("InvAggregate/InvAggregateBags/0", 15));
    stage.Wait(0.3f);
    EXPECT_EQ(ItemCliBagGetItems(0)[15], tusk);
    stage.Command(CONST_KEY_PANEL_ALL_BAGS);
    EXPECT_TRUE(ui.Shows("Inventory/InvBag")) << "That one again which was open before";
}

TEST_F(Bags, StorageKeepsGoodsMaterialsAndGold) {
    stage.Command(CONST_KEY_BACKPACK);
    const ItemId tusk = Give(WareOfSundry(SUNDRY_TUSK)), tiles = Give(WareOfRow(WARE_MATERIAL, 0, 30));
    OwnerChange(player, [](Belongings& mine) -> Refusal {
        mine.gold = 1500;
        return OWNER_DONE;
    });
    FrameBroadcastMsg(UI_MSG_OPEN_ACCOUNT_INVENTORY, {0, true, false});
    stage.Wait(0.3f);
    EXPECT_EQ(Audit(), "");
    stage.Photograph("Storage");

    const auto drag = [&](const UiTarget& what, const UiTarget& to, float seconds) {
        ui.MouseMove(what.GetPoint());
        ui.MouseDown();
        ui.MouseMove(to.GetPoint());
        ui.Wait(seconds);
    };
    const auto getTab = [&](uint32_t page) {
        return UiTarget(ui, FrameGetChild(ui.Find("InvAccountPages"), CtlPageGetBtnCode(page)));
    };
    drag(FindPlace(tusk), getTab(1), 0.7f);
    ui.MouseMove(GetPlace("InvAccountPages/1", 3).GetPoint());
    ui.MouseUp();
    stage.Wait(0.3f);
    EXPECT_EQ(ItemCliBagGetItems(ITEM_BAG_SLOT_STORAGE_FIRST + 1)[3], tusk);
    FindPlace(tiles).DragTo(getTab(14));
    stage.Wait(0.3f);
    EXPECT_EQ(ItemCliGetContainerBagSlot(tiles), ITEM_BAG_SLOT_EXTRA);
    getTab(14).Click();
    EXPECT_EQ(Audit(), "");
    stage.Photograph("StorageMaterials");
    ui.Find("InvElementBag/2").DragTo(GetPlace("InvBag", 15));
    stage.Wait(0.3f);
    EXPECT_EQ(ItemCliBagGetItems(0)[15], tiles);

    ui.FindText(u"Deposit").Click();
    ui.Find("GmGoldSplit/BtnMax").Click();
    ui.Find("GmGoldSplit/BtnOk").Click();
    stage.Wait(0.3f);
    EXPECT_EQ(ItemCliGetStorageGold(), 1500u);
    // The account's coins, dragged into the inventory.
    ui.Find("InvAccount/1/0").DragTo(ui.Find("Inventory/7/Doll"));
    ui.Type(u"1");
    ui.Find("GmGoldSplit/BtnOk").Click();
    stage.Wait(0.3f);
    EXPECT_EQ(ItemCliGetGold(), 1u);
}

TEST_F(Bags, WhatWaitsOpensOnArrivalBesideThePlacesName) {
    while (ItemsGive(player, {WareOfSundry(SUNDRY_PRY_BAR)}) && !ItemCliBagGetItemCount(ITEM_BAG_SLOT_AUX))
        stage.Wait(0.1f);
    stage.Travel(MISSION_COUNTRY);
    EXPECT_FALSE(ui.Shows("InvAux"));
    stage.Travel(MISSION_TOWN);
    ASSERT_TRUE(stage.WaitFor([&] { return ui.Shows("InvAux") && ui.Shows("GmLabel/0"); }));
    stage.Wait(1);
    stage.Photograph("WaitingItemsAndPlace");
    EXPECT_FALSE(MathRectOverlap(ui.Find("GmLabel/0").GetRect(), ui.Find("InvAux").GetRect()));
    EXPECT_EQ(Audit(), "");
    // An item that comes while others are shown is shown, too.
    ItemsGive(stage.client.GetPlayer(), {WareOfArms(ITEM_TYPE_BOW, 50)});
    stage.Wait(0.2f);
    stage.Photograph("WaitingItems");
    const ItemId bow = ItemCliBagGetItems(ITEM_BAG_SLOT_AUX)[1];
    EXPECT_TRUE(FindPlace(bow).Exists());
    for (const uint32_t slot : {0, 1, 2, 3, 4}) ItemCliDestroyItem(ItemCliBagGetItems(0)[slot]);
    stage.Wait(0.3f);
    ui.FindText(u"Take All").Click();
    stage.Wait(0.3f);
    EXPECT_EQ(ItemCliGetContainerBagSlot(bow), 0u);
    EXPECT_FALSE(ui.Shows("InvAux"));
}

TEST_F(Bags, UpgradesAreFittedAndWonBackByDragging) {
    stage.Command(CONST_KEY_BACKPACK);
    const ItemId sword = Give(WareOfArms(ITEM_TYPE_SWORD, 50)), grip = Give(GetGrip()),
                 kit = Give(WareOfSundry(SUNDRY_FINE_PRY_BAR));
    const auto use = [&](ItemId tool, ItemId target) {
        UseOn(tool, target);
        stage.Wait(0.5f);
    };
    use(grip, sword);
    EXPECT_EQ(Audit(), "");
    stage.Photograph("Upgrade");
    ui.Key(KEY_ESCAPE);
    stage.Wait(0.3f);
    EXPECT_TRUE(ItemCliValidate(grip) && !ui.Shows("InvUpgrade"));
    use(grip, sword);
    ui.Find("InvUpgrade/1").Click();
    stage.Wait(0.5f);
    EXPECT_FALSE(ItemCliValidate(grip));

    use(kit, sword);
    EXPECT_EQ(Audit(), "");
    stage.Photograph("Salvage");
    ui.FindText(u"Materials").Click();
    ui.Find("Salvage/2").Click();
    ui.FindText(u"No").Click();
    ui.Find("Salvage/1").Click();
    stage.Wait(0.3f);
    EXPECT_TRUE(ItemCliValidate(sword) && !ui.Shows("Salvage"));
    use(kit, sword);
    ui.Find("Salvage/2").Click();
    stage.Wait(0.5f);
    EXPECT_FALSE(ui.Shows("Salvage"));
    EXPECT_FALSE(ItemCliValidate(sword) && ItemCliGetData(sword).flags & ITEM_FLAG_SUFFIX);

    // A server may take a thing out of its bag at any time.
    const ItemId bow = Give(WareOfArms(ITEM_TYPE_BOW, 50));
    MsgChannelGet().Deliver(ItemMsgRemoved{ItemCliGetPlayerInventoryId(), bow});
    FrameBroadcastMsg(UI_MSG_UPGRADE_REQUEST, {0, bow, kit});
}

TEST_F(Bags, WhatIsPreciousIsTakenApartOnlyAfterAQuestion) {
    stage.client.sandbox->game->GetLine().delayMs = 250;
    stage.Command(CONST_KEY_BACKPACK);
    const Ware upgraded = *WareUpgrade(WareOfArms(ITEM_TYPE_SWORD, 50), GetGrip());
    Ware rare = upgraded;
    rare.rarity = WARE_RARE;
    Ware unknown = rare;
    unknown.marks = WARE_UNIDENTIFIED;
    const ItemId first = Give(upgraded), second = Give(rare), third = Give(unknown),
                 bar = Give(WareOfSundry(SUNDRY_PRY_BAR)), fineBar = Give(WareOfSundry(SUNDRY_FINE_PRY_BAR));
    // The second is used before the first has been answered.
    UseOn(bar, first);
    UseOn(bar, second);
    stage.Wait(3);
    EXPECT_FALSE(ItemCliValidate(first));
    ASSERT_TRUE(ItemCliValidate(second));
    stage.Photograph("SalvagePrecious");
    ui.FindText(u"No").Click();
    UseOn(fineBar, third);
    stage.Wait(2);
    ASSERT_TRUE(ItemCliValidate(third));
    ui.FindText(u"Yes").Click();
    stage.Wait(2);
    EXPECT_TRUE(ItemCliValidate(second) && !ItemCliValidate(third));
    UseOn(bar, second);
    stage.Wait(1);
    ui.FindText(u"Yes").Click();
    stage.Wait(1);
    EXPECT_FALSE(ItemCliValidate(second));
}

// Whatever is open, and whatever the server says.
TEST_F(Bags, AgreeWithTheServerAfterRandomPlayAndNews) {
    std::mt19937 random(5);
    const auto choose = [&](uint32_t count) { return static_cast<uint32_t>(random() % count); };
    const auto open = [&] {
        FrameSetFocus({});  // an edit box would get the keys
        if (!stage.GetDialog(DLG_INVENTORY)) stage.Command(CONST_KEY_PANEL_INVENTORY);
        if (!stage.GetDialog(DLG_INV_AGGREGATE)) stage.Command(CONST_KEY_PANEL_ALL_BAGS);
        if (!stage.GetDialog(DLG_INV_ACCOUNT))
            FrameBroadcastMsg(UI_MSG_OPEN_ACCOUNT_INVENTORY, {0, true, false});
        if (choose(2)) GmViewGet().OpenDialog(DLG_INV_AUXILIARY);
    };
    for (int round = 0; round < 8; ++round) {
        const Ware wares[] = {WareOfSundry(SUNDRY_TUSK, 1 + choose(20)), WareOfArms(ITEM_TYPE_SWORD, 50),
                              WareOfSundry(SUNDRY_FINE_PRY_BAR),         WareOfSundry(SUNDRY_POUCH),
                              WareOfRow(WARE_MATERIAL, choose(40), 9),   WareOfRow(WARE_DYE, 1 + choose(8))};
        for (const Ware& ware : wares) ItemsGive(player, {ware}, choose(500));
        open();
        ui.Monkey(choose(1000), 40);
        OwnerChange(player, [&](Belongings& mine) -> Refusal {
            for (Held& held : mine.FindBagAt(0)->slots)
                if (!choose(3)) held = {};
            return OWNER_DONE;
        });
        stage.Wait(0.5f);
        open();
        stage.Wait(0.3f);
        const Bag& bag = *OwnerGet(player).FindBagAt(0);
        const FrameId pane = ui.Find("InvAggregateBags/0");
        for (uint32_t slot = 0; slot < ItemCliBagGetSlotCount(0); ++slot) {
            ASSERT_EQ(bag.slots[slot].id, ItemCliBagGetItems(0)[slot]) << "Round " << round;
            ASSERT_EQ(FrameSendMsg(FrameGetChild(pane, 2 + slot), GM_CTL_ITEM_MSG_GET_ID),
                      ItemCliBagGetItems(0)[slot]);
        }
    }
}

TEST_F(Bags, FollowABagThatShrinksOrGoes) {
    stage.Command(CONST_KEY_BACKPACK);
    const uint32_t bag = ItemCliBagGetId(0), pane = ItemCliBagGetId(ITEM_BAG_SLOT_STORAGE_FIRST);
    FrameBroadcastMsg(UI_MSG_OPEN_ACCOUNT_INVENTORY, {0, true, false});
    const auto countPlaces = [&](std::string_view path) {
        ui.Step();
        return CtlGetChildren(ui.Find(path)).Count();
    };
    MsgConnSend(player, ItemMsgBagResize{INVENTORY_OWN, bag, 7});
    MsgConnSend(player, ItemMsgBagCompact{INVENTORY_OWN, bag});
    MsgConnSend(player, ItemMsgBagResize{INVENTORY_OWN, pane, 3});
    stage.Wait(0.3f);
    EXPECT_EQ(countPlaces("Inventory/InvBag"), 7u);
    EXPECT_EQ(countPlaces("InvAccountPages/InvBag"), 3u);
    ui.Find("Inventory/InvBag/2").DragTo(GetPlace("InvAccountPages/InvBag", 2));
    MsgConnSend(player, ItemMsgBagRemove{INVENTORY_OWN, bag});
    stage.Wait(0.3f);
    EXPECT_FALSE(ui.Shows("Inventory/InvBag"));
    ui.Find("Inventory/Slot1").Click();
    EXPECT_FALSE(ui.Shows("Inventory/InvBag"));
}

TEST_F(Bags, OthersSeeWhatIsWornAndAllOfItTravelsWithThePlayer) {
    CBarePlayer& ben = stage.client.AddPlayer(u"Ben Marl");
    stage.Command(CONST_KEY_BACKPACK);
    const ItemId sword = Give(WareOfArms(ITEM_TYPE_SWORD, 50)), dye = Give(WareOfRow(WARE_DYE, 3));
    ben.heard = {};
    FindPlace(sword).DoubleClick();
    stage.Wait(0.5f);
    EXPECT_GE(ben.heard.Find<CharMsgWeapons>().Count() + ben.heard.Find<CharMsgEquipSlot>().Count(), 1u);

    for (const uint32_t count : {1, 3})
        EXPECT_EQ(ui.Decode(*TextValidateCoded(WareGetWords(WareOfRow(WARE_DYE, 3, count)))),
                  ui.Decode(ItemCliGetName(dye, ITEM_NAME_WITH_QUANTITY, count)))
            << "What the server says was picked up";
    const uint16_t before = ItemCliGetData(GetWorn(ITEM_EQUIP_CHEST)).dye;
    FindPlace(dye).DoubleClick();
    ui.ClickAt(ui.Find("ChestArmor").GetPoint());
    ui.Find("GmDye/Apply").Click();
    stage.Wait(0.5f);
    EXPECT_NE(ItemCliGetData(GetWorn(ITEM_EQUIP_CHEST)).dye, before);

    ben.heard = {};
    ui.Find("VisHelm").Click();
    ui.FindText(u"never").Click();
    stage.Wait(0.5f);
    EXPECT_GE(ben.heard.Find<CharMsgEquipSlot>().Count() + ben.heard.Find<CharMsgEquipment>().Count(), 1u);
    ui.Find("VisHelm").Hover();
    ui.Wait(1);
    EXPECT_TRUE(ui.ShowsText(u"Helm: never"));

    ui.Find("Inventory").At({60, -8}).DragBy({-200, -20});
    const RectF placed = ui.Find("Inventory").GetRect();
    stage.Travel(MISSION_COUNTRY);
    EXPECT_TRUE(ui.Shows("Inventory/InvBag"));
    EXPECT_NEAR(ui.Find("Inventory").GetRect().x0, placed.x0, 1);
    EXPECT_EQ(ItemCliGetWeaponSet(0).mainHand, GetWorn(ITEM_EQUIP_PRIMARY_HAND));
    ui.Find("VisHelm").Hover();
    ui.Wait(1);
    EXPECT_TRUE(ui.ShowsText(u"Helm: never"));
}

TEST_F(Bags, FillThePageOfTheTouchMenu) {
    stage.SetTouchLayout(true);
    stage.Command(CONST_KEY_PANEL_INVENTORY);
    ui.Wait(1);
    ui.Find("InvBags/Slot1").Tap();
    EXPECT_EQ(Audit(), "");
    stage.Photograph("InventoryTouch");
    const ItemId first = ItemCliBagGetItems(0)[0];
    ui.Wait(0.6f);  // or it would be a double tap
    ui.TouchDown(FindPlace(first).GetPoint());
    ui.TouchMove(GetPlace("InvBag", 15).GetPoint());
    ui.TouchUp();
    stage.Wait(0.3f);
    EXPECT_EQ(ItemCliBagGetItems(0)[15], first);
    ui.Find("ConfigEquipSets").Tap();
    EXPECT_TRUE(ui.Shows("InvEquipSet")) << "What it says reaches the view through the menu";
    stage.Photograph("InventoryTouchSets");
    stage.SetTouchLayout(false);
}

TEST_F(Bags, StandBesideTheStorageForAFinger) {
    const ItemId tusk = Give(WareOfSundry(SUNDRY_TUSK));
    stage.SetTouchLayout(true);
    FrameBroadcastMsg(UI_MSG_OPEN_ACCOUNT_INVENTORY, {0, true, false});
    stage.Command(CONST_KEY_PANEL_INVENTORY);
    ui.Find("InvBags/Slot1").Tap();
    EXPECT_EQ(Audit(), "");
    stage.Photograph("StorageTouch");
    ui.Wait(0.6f);
    ui.TouchDown(FindPlace(tusk).GetPoint());
    ui.TouchMove(GetPlace("InvAccountPages/InvBag", 3).GetPoint());
    ui.TouchUp();
    stage.Wait(0.3f);
    EXPECT_EQ(ItemCliBagGetItems(ITEM_BAG_SLOT_STORAGE_FIRST)[3], tusk);
}

TEST_F(Bags, AreReachedByGamepad) {
    stage.Command(CONST_KEY_BACKPACK);
    const ItemId first = ItemCliBagGetItems(0)[0];
    FindPlace(first).ReachByPad();
    ui.PadDown(GAMEPAD_BOTTOM);
    GetPlace("InvBag", 9).ReachByPad();
    ui.PadUp(GAMEPAD_BOTTOM);
    stage.Wait(0.3f);
    EXPECT_EQ(ItemCliBagGetItems(0)[9], first);
}

TEST_F(Bags, LoseAndDoubleNothingWhenTheLineIsCut) {
    const Character ada = player.character;
    const Ware wares[] = {WareOfArms(ITEM_TYPE_SWORD, 50), WareOfSundry(SUNDRY_TUSK, 20),
                          WareOfSundry(SUNDRY_FINE_PRY_BAR), WareOfRow(WARE_DYE, 2)};
    for (const Ware& ware : wares) Give(ware);
    const uint32_t count = ItemCliBagGetItemCount(0);
    // The items have other ids each time.
    const auto getLast = [&](uint32_t fromEnd) { return ItemCliBagGetItems(0)[count - 1 - fromEnd]; };
    const std::function<void()> begin[] = {
        [&] {
            ui.MouseMove(FindPlace(getLast(2)).GetPoint());
            ui.MouseDown();
            ui.MouseMove(GetPlace("InvBag", 12).GetPoint());
        },
        [&] {
            FrameBroadcastMsg(UI_MSG_ITEM_MOVE, {getLast(2), 0, 14, true});
        },
        [&] { FindPlace(getLast(0)).DoubleClick(); },
        [&] {
            FindPlace(getLast(1)).DoubleClick();
            ui.ClickAt(FindPlace(getLast(3)).GetPoint());
        },
    };
    for (const auto& beginSomething : begin) {
        stage.Command(CONST_KEY_BACKPACK);
        beginSomething();
        NetGameClientGameDisconnect();
        stage.Wait(2);
        ui.ReleaseAll();
        EXPECT_FALSE(stage.GetView());
        stage.client.BeginPlay(ada);
        stage.client.WaitForGame();
        stage.WaitForMap(MISSION_TOWN);
        // The last one may have made iron of the sword by then.
        const bool isSalvage = &beginSomething == std::end(begin) - 1;
        EXPECT_LE(std::abs(int(ItemCliBagGetItemCount(0)) - int(count)), isSalvage);
    }
}

TEST_F(Bags, HeroesAreArmedOutOfThem) {
    CharCliHeroAdd(COMPANION_FIRST_HERO);
    ASSERT_TRUE(stage.WaitFor([] { return !PartyCliGetHeroes(PARTY_OWN).empty(); }));
    const AgentId hero = PartyCliGetHeroes(PARTY_OWN)[0].agent;
    stage.Command(CONST_KEY_BACKPACK);
    const ItemId sword = Give(WareOfArms(ITEM_TYPE_SWORD, 50)), bow = Give(WareOfArms(ITEM_TYPE_BOW, 50));
    const TArray<FrameId> dolls = CtlGetChildren(ui.Find("Inventory/GmPosseRoster"));
    UiTarget(ui, dolls[1]).Click();
    ui.Wait(1.5f);
    EXPECT_FALSE(FrameIsVisible(ui.Find("Inventory/7/Doll")) && ui.Shows("Inventory/7/Gold"));
    EXPECT_EQ(Audit(), "");
    stage.Photograph("InventoryHero");
    const auto getHeld = [&] {
        stage.Wait(0.3f);
        return ItemCliInventoryGetEquipped(GmItemGetAgentInventory(hero), ITEM_EQUIP_PRIMARY_HAND).item;
    };
    FindPlace(sword).DragTo(ui.Find("PrimaryHand"));
    EXPECT_EQ(getHeld(), sword);
    FindPlace(bow).DoubleClick();
    EXPECT_EQ(getHeld(), bow) << "What is used is for him whose equipment is shown";
    CharCliHeroKick(COMPANION_FIRST_HERO);
    stage.Wait(1);
    EXPECT_TRUE(ui.Shows("Inventory/7/Gold"));
}

TEST_F(Bags, TakingAStackApartGoesOnAfterAnyAnswer) {
    const ItemId tusks = Give(WareOfSundry(SUNDRY_TUSK, 20)), kit = Give(WareOfSundry(SUNDRY_FINE_PRY_BAR));
    const FrameId window =
        GmViewGet().OpenDialog(DLG_SALVAGE, GmSalvage{{INVENTORY_OWN, tusks, {}}, {tusks, kit}});
    ui.Find("Salvage/2").Click();
    EXPECT_FALSE(FrameIsEnabled(window));
    FrameBroadcastMsg(UI_MSG_SALVAGE_FAILED, 1);
    EXPECT_TRUE(FrameIsEnabled(window));
    stage.Wait(0.5f);
    EXPECT_FALSE(ui.Shows("Salvage")) << "The sandbox takes no stacks apart";
}

// The server says whatever it likes, in any order, while the player goes on.
TEST_F(Bags, ShowWhatTheClientHasAfterAnyMessages) {
    std::mt19937 random(8);
    const auto choose = [&](uint32_t count) { return static_cast<uint8_t>(random() % count); };
    uint32_t compared = 0;
    for (int round = 0; round < 12; ++round) {
        if (!stage.GetDialog(DLG_INVENTORY)) stage.Command(CONST_KEY_PANEL_INVENTORY);
        if (!stage.GetDialog(DLG_INV_AGGREGATE)) stage.Command(CONST_KEY_PANEL_ALL_BAGS);
        if (!stage.GetDialog(DLG_INV_ACCOUNT))
            FrameBroadcastMsg(UI_MSG_OPEN_ACCOUNT_INVENTORY, {0, true, false});
        for (int count = 0; count < 8; ++count) {
            const uint32_t bag = ItemCliBagGetId(choose(ITEM_BAG_SLOTS)), item = 1 + choose(20);
            const std::function<void()> says[] = {
                [&] {
                    MsgConnSend(player, ItemMsgBagCompact{INVENTORY_OWN, bag});
                },
                [&] {
                    MsgConnSend(player, ItemMsgBagResize{INVENTORY_OWN, bag, choose(30)});
                },
                [&] {
                    MsgConnSend(player, ItemMsgBagsSwapped{INVENTORY_OWN, choose(5), choose(5)});
                },
                [&] {
                    MsgConnSend(player, ItemMsgRemoved{INVENTORY_OWN, item});
                },
                [&] {
                    MsgConnSend(player, ItemMsgPlaced{{INVENTORY_OWN, item, bag, choose(25)}});
                },
                [&] {
                    MsgConnSend(player, ItemMsgMoved{{INVENTORY_OWN, item, bag, choose(25)}});
                },
                [&] {
                    MsgConnSend(player, ItemMsgSwapped{INVENTORY_OWN, item, 1u + choose(20)});
                },
                [&] {
                    MsgConnSend(player, ItemMsgBagEquipped{INVENTORY_OWN, choose(5), 77u + choose(9),
                                                           choose(20), item});
                },
                [&] {
                    MsgConnSend(player, ItemMsgBagRemove{INVENTORY_OWN, bag});
                },
            };
            says[choose(round < 10 ? std::size(says) - 1 : std::size(says))]();
        }
        stage.Wait(0.3f);
        const FrameId bags = ui.Find("InvAggregateBags");
        for (uint32_t bagSlot = 0; bagSlot <= ITEM_BAG_SLOT_BASIC_LAST; ++bagSlot)
            if (const FrameId shown = FrameGetChild(bags, bagSlot)) {
                const std::span<const ItemId> items = ItemCliBagGetItems(bagSlot);
                ASSERT_EQ(CtlGetChildren(shown).Count(), items.size());
                compared += items.size();
                for (uint32_t slot = 0; slot < items.size(); ++slot)
                    ASSERT_EQ(FrameSendMsg(FrameGetChild(shown, 2 + slot), GM_CTL_ITEM_MSG_GET_ID),
                              items[slot]);
            }
    }
    EXPECT_GT(compared, 100u);
    ui.ForgiveErrors("");
}
