// What happens to items outside their windows.
#include "Engine/Controls/Edit/CtlEdit.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Text/Assets.h"
#include "Net/Msg/MsgChannel.h"
#include "Sandbox/Server/Items/Items.h"
#include "Tests/Vq/Ui/Game/Fixture/Items.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Protocol/CharCommandMsg.h"
#include "Vq/Protocol/PartyMsg.h"
#include "Vq/Ui/Game/Inventory/GmInventory.h"
#include "Vq/Ui/Game/Panels/GmDragMsg.h"
#include "Vq/Ui/Game/Panels/GmInventoryMsg.h"
#include "Vq/Ui/Game/Panels/GmTradeMsg.h"
#include "Vq/Ui/Msg/UiMsgTrade.h"

namespace {

class Inventory : public testing::Test {
protected:
    bool IsOpen(const GmDialogBase& dialog) const { return static_cast<bool>(stage.GetDialog(dialog)); }
    void ThrowDown(ItemId item) {
        FrameBeginDrag(stage.GetChild(CONTROL_WEAPON_BAR), MOUSE_LEFT, FRAME_DRAG_UNTIL_PRESS,
                       MOUSE_OP_DRAG_ITEM, item);
        ui.MouseMove({900, 300});
        ui.ClickAt({910, 300});
    }

    CPlayStage stage;
    UiTest& ui = stage.ui;
};

TEST_F(Inventory, DroppingAsksForAMinuteAfterATrade) {
    stage.Travel(MISSION_COUNTRY);
    const ItemId tusk = GiveItem(stage, WareOfSundry(SUNDRY_TUSK));
    CMsgRecorder sent;
    CharCliSetConnection(&sent);
    const auto drop = [&](ItemId item) {
        ThrowDown(item);
        return sent.Find<CharMsgDropItem>().Count();
    };
    EXPECT_EQ(drop(GetWorn(ITEM_EQUIP_PRIMARY_HAND)), 1u);
    FrameBroadcastMsg(UI_MSG_TRADE_STARTED, {true, MissionCliGetPlayerId()});
    FrameNotify(stage.GetDialog(DLG_TRADE), TRADE_NOTIFY_COMPLETED);
    FrameClose(stage.GetDialog(DLG_TRADE));
    ui.Step(30'000);
    EXPECT_EQ(drop(tusk), 1u);
    ui.FindText(TEXT_YES).Click();
    ui.Step(30'000);
    EXPECT_EQ(drop(tusk), 3u);
    CharCliSetConnection(nullptr);
}

TEST_F(Inventory, AnUpgradeIsShownBeforeItIsFittedAndOnlyAFineKitOffersItBack) {
    const auto give = [&](const Ware& ware) { return GiveItem(stage, ware); };
    const auto salvage = [&](ItemId kit, ItemId target) {
        FrameBroadcastMsg(UI_MSG_ITEM_USE_TARGET, {target, kit});
        stage.Wait(0.3f);
    };
    uint32_t row = 1;
    while (ConstItemPvpGetUnlock(row).targetType != ITEM_TYPE_SWORD ||
           !(ConstItemPvpGetUnlock(row).flags & ITEM_FLAG_SUFFIX))
        ++row;
    const ItemId sword = give(WareOfArms(ITEM_TYPE_SWORD, 50)), bow = give(WareOfArms(ITEM_TYPE_BOW, 50)),
                 grip = give(WareOfRow(WARE_UPGRADE, row)), kit = give(WareOfSundry(SUNDRY_FINE_PRY_BAR));

    FrameBroadcastMsg(UI_MSG_UPGRADE_REQUEST, {1, sword, grip});
    stage.Wait(0.3f);
    EXPECT_TRUE(IsOpen(DLG_INV_UPGRADE) && ItemCliValidate(grip));
    ItemCliUpgradeConfirm();
    stage.Wait(0.3f);
    EXPECT_FALSE(IsOpen(DLG_INV_UPGRADE) || ItemCliValidate(grip));

    salvage(kit, bow);
    EXPECT_FALSE(IsOpen(DLG_SALVAGE) || ItemCliValidate(bow));
    salvage(kit, sword);
    EXPECT_TRUE(IsOpen(DLG_SALVAGE) && ItemCliValidate(sword));
}

TEST_F(Inventory, WhatOpensByItselfLeavesThePlayerTheKeyboard) {
    Ware rare = WareOfArms(ITEM_TYPE_BOW, 50);
    rare.rarity = WARE_RARE;
    const ItemId bow = GiveItem(stage, rare), bar = GiveItem(stage, WareOfSundry(SUNDRY_PRY_BAR)),
                 fineBar = GiveItem(stage, WareOfSundry(SUNDRY_FINE_PRY_BAR));
    const std::pair<const char*, std::function<void()>> windows[] = {
        {"UiQuestion",
         [&] {
             FrameBroadcastMsg(UI_MSG_ITEM_USE_TARGET, {bow, bar});
         }},
        {"Salvage",
         [&] {
             FrameBroadcastMsg(UI_MSG_ITEM_USE_TARGET, {bow, fineBar});
         }},
        {"UiQuestion", [] { MsgChannelGet().Deliver(PartyMsgQuestion{PARTY_NOTICE_LEAVES_PARTY}); }},
    };
    for (const auto& [window, open] : windows) {
        stage.Command(CONST_KEY_CHAT_OPEN);
        const FrameId line = FrameGetFocus();
        ui.Type(u"who sells");
        open();
        stage.Wait(0.3f);
        EXPECT_TRUE(ui.Shows(window));
        ui.Type(u" wool");
        EXPECT_EQ(CtlEditGetText(line), u"who sells wool");
        for (const uint32_t key : {KEY_RETURN, KEY_SPACE, KEY_RETURN}) ui.Key(key);
        EXPECT_TRUE(ui.Shows(window)) << "no key has answered it";
        ui.Key(KEY_ESCAPE);
        ui.Key(KEY_ESCAPE);
        stage.Wait(0.3f);
        EXPECT_FALSE(ui.Shows(window));
        EXPECT_TRUE(ItemCliValidate(bow));
    }
}

TEST_F(Inventory, AUseThatWaitsOutlivesTheLastChargeOfTheOneBeforeIt) {
    Ware spent = WareOfSundry(SUNDRY_PRY_BAR);
    spent.amount = 1;
    const ItemId tusks = GiveItem(stage, WareOfSundry(SUNDRY_TUSK, 5)), last = GiveItem(stage, spent),
                 bow = GiveItem(stage, WareOfArms(ITEM_TYPE_BOW, 50)),
                 kit = GiveItem(stage, WareOfSundry(SUNDRY_PRY_BAR));
    FrameBroadcastMsg(UI_MSG_ITEM_USE_TARGET, {tusks, last});
    FrameBroadcastMsg(UI_MSG_ITEM_USE_TARGET, {bow, kit});
    stage.Wait(1);
    EXPECT_EQ(ItemCliGetQuantity(tusks), 4u);
    EXPECT_FALSE(ItemCliValidate(last) || ItemCliValidate(bow));
}

}  // namespace
