// What windows with items are made of, in a window of the test's own and with the sandbox behind it.
#include <random>

#include "Engine/Controls/Basic/CtlText.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Sandbox/Server/Items/Owner.h"
#include "Tests/Vq/Ui/Game/Fixture/Items.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstGold.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Protocol/CharCommandMsg.h"
#include "Vq/Protocol/ItemMsg.h"
#include "Vq/Ui/Game/ItemParts/Assets.h"
#include "Vq/Ui/Game/ItemParts/GmGold.h"
#include "Vq/Ui/Game/ItemParts/GmGoldEdit.h"
#include "Vq/Ui/Game/ItemParts/GmItemActions.h"
#include "Vq/Ui/Game/ItemParts/GmSplit.h"
#include "Vq/Ui/Game/ItemParts/InvSlot.h"

namespace {

// The backpack, the main hand and the trash can.
class CTestBags final : public CFrameClass {
public:
    static constexpr uint32_t HAND = 100, TRASH = 101, COLUMNS = 5;
    static constexpr Coord2f PLACE = {39, 48};

    void OnFrameCreate() {
        for (uint32_t slot = 0; slot < ItemCliBagGetSlotCount(0); ++slot)
            FrameSendMsg(Create(slot, InvSlotProc()), INV_SLOT_MSG_SET_FLAGS,
                         INV_SLOT_FLAG_TAKES_ITEM | INV_SLOT_FLAG_TAKES_EMPTY_BAG |
                             INV_SLOT_FLAG_NO_SWAP_EQUIPPED | INV_SLOT_FLAG_SHOW_QUANTITY);
        const FrameId hand = Create(HAND, InvSlotProc());
        FrameSendMsg(hand, INV_SLOT_MSG_SET_CLASS_MASK, 1 << ITEM_EQUIP_PRIMARY_HAND);
        FrameSendMsg(hand, INV_SLOT_MSG_SET_STYLE, INV_PLACE_PRIMARY_HAND);
        Create(TRASH, InvTrashProc());
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_DIALOG, 0);
        FrameGamepadRegister(m_frame);
        FrameRegisterMsg(m_frame, UI_MSG_ITEM_IN_BAG, UI_MSG_ITEM_OUT_OF_BAG, UI_MSG_ITEM_EQUIPPED,
                         UI_MSG_ITEM_UNEQUIPPED);
        Refresh();
    }

    void OnFrameLayout(const FrameMsgLayout&) override {
        for (uint32_t slot = 0; Child(slot); ++slot) Put(slot, slot % COLUMNS, slot / COLUMNS);
        Put(HAND, COLUMNS, 0);
        Put(TRASH, COLUMNS, 1);
    }

    void OnMessage(FrameMsg& msg) override {
        for (const auto* news : {&UI_MSG_ITEM_IN_BAG, &UI_MSG_ITEM_OUT_OF_BAG})
            msg.On(*news, [&] { Refresh(); });
        for (const auto* news : {&UI_MSG_ITEM_EQUIPPED, &UI_MSG_ITEM_UNEQUIPPED})
            msg.On(*news, [&] { Refresh(); });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        const uint32_t place = notify.childCode;
        notify.On(place, INV_SLOT_NOTIFY_ITEM_DROP, [&](const InvItemDrop& drop) {
            FrameBroadcastMsg(UI_MSG_ITEM_MOVE, {drop.item, 0, place, drop.isSplit});
        });
        notify.On(place, INV_SLOT_NOTIFY_CLASS_DROP, [](ItemId item) {
            FrameBroadcastMsg(UI_MSG_ITEM_USE_ON_AGENT, {item, CharCliAgentGetControlled()});
        });
        notify.On(place, INV_SLOT_NOTIFY_DOUBLE_CLICK, [&] {
            if (place == HAND) return;
            const ItemId item = ItemCliBagGetItems(0)[place];
            const EItemType type = ItemCliGetData(item).type;
            const bool isSalvage = type == ITEM_TYPE_KIT && ItemCliGetTool(item) == ITEM_TOOL_SALVAGE;
            const std::optional<EGmDrag> kind =
                isSalvage                     ? std::optional(MOUSE_OP_DRAG_TOOL_SALVAGE)
                : type == ITEM_TYPE_KIT       ? std::optional(MOUSE_OP_DRAG_TOOL_APPLY)
                : type == ITEM_TYPE_DYE       ? std::optional(MOUSE_OP_DRAG_TOOL_DYE)
                : type == ITEM_TYPE_COMPONENT ? std::optional(MOUSE_OP_DRAG_TOOL_UPGRADE)
                                              : std::nullopt;
            if (kind) FrameSendMsg(notify.frame, INV_SLOT_MSG_BEGIN_TOOL_DRAG, {*kind, {}});
        });
    }

private:
    void Put(uint32_t child, uint32_t column, uint32_t row) const {
        const Coord2f corner = {static_cast<float>(column) * PLACE.x, static_cast<float>(row) * PLACE.y};
        FrameSetPosSize(Child(child), corner, PLACE);
    }
    void Refresh() const {
        const std::span<const ItemId> items = ItemCliBagGetItems(0);
        for (uint32_t slot = 0; slot < items.size(); ++slot)
            FrameSendMsg(Child(slot), INV_SLOT_MSG_SET_ITEM, items[slot]);
        FrameSendMsg(
            Child(HAND), INV_SLOT_MSG_SET_ITEM,
            ItemCliInventoryGetEquipped(ItemCliGetPlayerInventoryId(), ITEM_EQUIP_PRIMARY_HAND).item);
    }
};
constinit const TFrameProc<> TestBagsProc = FrameProcOf<CTestBags>("TestBags");

class ItemParts : public testing::Test {
protected:
    ItemId Give(const Ware& ware) { return GiveItem(stage, ware); }
    UiTarget OpenBags() {
        const UiTarget bags = ui.Open(TestBagsProc(), {900, 300, 1134, 492});
        ui.Step();
        return bags;
    }
    UiTarget GetPlace(FrameId bags, ItemId item) {
        const std::span<const ItemId> items = ItemCliBagGetItems(0);
        const auto slot = std::ranges::find(items, item) - items.begin();
        return {ui, FrameGetChild(bags, static_cast<uint32_t>(slot))};
    }
    void SetGold(uint32_t carried, uint32_t stored) {
        // Another one on each map.
        OwnerChange(stage.client.GetPlayer(), [&](Belongings& mine) -> Refusal {
            mine.gold = carried;
            mine.storedGold = stored;
            return OWNER_DONE;
        });
        stage.Wait(0.2f);
    }

    CPlayStage stage;
    UiTest& ui = stage.ui;
    CPlayer& player = stage.client.GetPlayer();
};

}  // namespace

TEST_F(ItemParts, GoldIsShownAndEditedWithinTheLimits) {
    const auto show = [&](uint32_t amount, uint32_t styles) {
        const UiTarget gold = ui.Open(GmGoldProc(), {100, 100, 400, 132}, styles | FRAME_STYLE_POPUP);
        FrameSendMsg(gold, GOLD_MSG_SET_AMOUNT, amount);
        ui.Step();
        const std::u16string text = gold.GetText();
        FrameDestroy(gold);
        return text;
    };
    EXPECT_EQ(show(250, 0), u"250");
    EXPECT_EQ(show(250, GOLD_STYLE_SHOW_PLATINUM), u"0\n250");
    EXPECT_EQ(show(12'034, GOLD_STYLE_LEFT), u"12\n34");
    EXPECT_EQ(show(12'034, GOLD_STYLE_SINGLE), u"12,034\ngold");

    const struct {
        uint32_t carried, stored, style, max;
    } limits[] = {
        {2000, 999'500, GOLD_EDIT_STYLE_DEPOSIT, 500},
        {2000, GOLD_STORAGE_MAX, GOLD_EDIT_STYLE_DEPOSIT, 0},
        {99'000, 5000, GOLD_EDIT_STYLE_WITHDRAW, 1000},
        {250'000, 5000, GOLD_EDIT_STYLE_WITHDRAW, 0},  // from earlier days
        {99'500, 0, GOLD_EDIT_STYLE_CARRIED, 99'500},
    };
    for (const auto& [carried, stored, style, max] : limits) {
        SetGold(carried, stored);
        const UiTarget edit = ui.Open(GmGoldEditProc(), {100, 100, 360, 132}, style | FRAME_STYLE_POPUP);
        EXPECT_EQ(FrameSendMsg(edit, GOLD_EDIT_MSG_GET_MAX), max);
        FrameDestroy(edit);
    }

    const UiTarget edit =
        ui.Open(GmGoldEditProc(), {100, 100, 360, 132}, GOLD_EDIT_STYLE_CARRIED | FRAME_STYLE_POPUP);
    const auto getValue = [&] { return FrameSendMsg(edit, GOLD_EDIT_MSG_GET_VALUE); };
    edit.Find("EditPlat").Click();
    ui.Type(u"9999");
    EXPECT_EQ(getValue(), 99'000u) << "More is refused, digit by digit";
    edit.Find("SpinPlat").At({8, -4}).Click();
    EXPECT_EQ(getValue(), 99'500u);
    edit.Find("SpinGold").At({8, 4}).Click();
    EXPECT_EQ(getValue(), 99'499u);
    SetGold(700, 0);
    EXPECT_EQ(getValue(), 700u);
    edit.Find("SpinPlat").At({8, 4}).Click();
    EXPECT_EQ(getValue(), 700u);
    FrameDestroy(edit);
}

TEST_F(ItemParts, GoldIsThrownAwayByItsCoins) {
    stage.Travel(MISSION_COUNTRY);
    SetGold(2000, 0);
    const auto& ends = ui.Spy(GOLD_NOTIFY_DRAG_END);
    const UiTarget purse =
        ui.Open(GmGoldProc(), {100, 300, 300, 332}, GOLD_STYLE_CARRIED | GOLD_STYLE_LEFT | FRAME_STYLE_POPUP);
    ui.Find("GmGold/1").Hover();
    ui.MouseDown();
    ui.MouseMove({900, 300});
    ui.MouseUp();
    EXPECT_EQ(ends.size(), 2u) << "Of the coin, and of the display";
    const UiTarget prompt = ui.Find("GmGoldSplit");
    EXPECT_EQ(ui.Audit(), "");
    EXPECT_FALSE(FrameIsEnabled(prompt.Find("BtnOk")));
    ui.Type(u"5");
    prompt.Find("BtnOk").ReachByPad();
    ui.Pad(GAMEPAD_BOTTOM);
    stage.Wait(0.5f);
    EXPECT_EQ(ItemCliGetGold(), 1995u);
    FrameDestroy(purse);
}

TEST_F(ItemParts, APromptAsksForPartOfAStackUntilThatGoes) {
    const ItemId tusks = Give(WareOfSundry(SUNDRY_TUSK, 20));
    const auto& chosen = ui.Spy(SPLIT_NOTIFY_CHOSEN);
    const auto ask = [&] {
        FrameBroadcastMsg(UI_MSG_ITEM_MOVE, {tusks, 0, 19, true});
        ui.Step();
        return ui.Find("GmItemSplit");
    };
    const UiTarget prompt = ask();
    EXPECT_EQ(ui.Audit(), "");
    const auto count = [&] { return prompt.Find("EditValue").GetText(); };
    ui.Key(KEY_BACKSPACE);
    EXPECT_FALSE(FrameIsEnabled(prompt.Find("BtnOk")));
    ui.Type(u"21");
    EXPECT_EQ(count(), u"2") << "No more than there are";
    prompt.Find("Spinner").At({8, 4}).Click();
    prompt.Find("Spinner").At({8, 4}).Click();
    EXPECT_EQ(count(), u"1");
    prompt.Find("BtnMax").Click();
    EXPECT_EQ(count(), u"20");
    ItemsTake(player, WareOfSundry(SUNDRY_TUSK, 5));
    stage.Wait(0.2f);
    EXPECT_EQ(count(), u"15");
    ui.Key(KEY_BACKSPACE);
    ui.Key(KEY_RETURN);
    ASSERT_EQ(chosen.size(), 1u);
    EXPECT_EQ(chosen[0].quantity, 1u);
    stage.Wait(0.2f);
    EXPECT_EQ(ItemCliGetQuantity(tusks), 14u);

    ask();
    ItemsTake(player, WareOfSundry(SUNDRY_TUSK, 15));
    stage.Wait(0.2f);
    EXPECT_FALSE(ui.Shows("GmItemSplit"));
    EXPECT_EQ(chosen.size(), 1u);
}

TEST_F(ItemParts, WhatABoxShowsIsWhatIsDone) {
    SetGold(2000, 0);
    const ItemId tusks = Give(WareOfSundry(SUNDRY_TUSK, 20));
    const auto& chosen = ui.Spy(SPLIT_NOTIFY_CHOSEN);
    const struct {
        ItemId item;
        std::string_view box;
        std::u16string_view typed, left;
        uint32_t chosen;
    } cases[] = {{0, "EditGold", u"150", u"150", 150},    {0, "EditGold", u"1500", u"150", 150},
                 {0, "EditPlat", u"2", u"2", 2000},       {0, "EditPlat", u"3", u"0", 0},
                 {tusks, "EditValue", u"7", u"7", 7},     {tusks, "EditValue", u"25", u"2", 2},
                 {tusks, "EditValue", u"010", u"10", 10}, {tusks, "EditValue", u"", u"", 0}};
    for (const auto& [item, box, typed, left, amount] : cases) {
        SCOPED_TRACE(std::string(box) + " " + StrToUtf8(typed));
        const GmSplit howMuch = {item, TEXT_COIN_GOLD, TEXT_COIN_GOLD};
        const UiTarget prompt = ui.Open(item ? GmItemSplitProc(howMuch) : GmGoldSplitProc(howMuch));
        prompt.Find(box).Click();
        ui.Key(KEY_BACKSPACE);
        EXPECT_EQ(prompt.Find(box).GetText(), u"");
        ui.Type(typed);
        EXPECT_EQ(prompt.Find(box).GetText(), left);
        const size_t before = chosen.size();
        ui.Key(KEY_RETURN);
        ASSERT_EQ(chosen.size(), before + (amount != 0));
        EXPECT_EQ(amount ? chosen.back().quantity : 0, amount);
        FrameDestroy(prompt);
    }
}

TEST_F(ItemParts, BroadcastsAboutWhatHasGoneDoNothing) {
    CMsgRecorder sent;
    CharCliSetConnection(&sent);
    const AgentId own = CharCliAgentGetControlled();
    const ItemId sword = Give(WareOfArms(ITEM_TYPE_SWORD, 50));
    FrameBroadcastMsg(UI_MSG_ITEM_USE_ON_AGENT, {9999, own});
    FrameBroadcastMsg(UI_MSG_ITEM_USE_ON_AGENT, {sword, 9999});
    FrameBroadcastMsg(UI_MSG_ITEM_USE_ON_AGENT, {sword, 0});
    FrameBroadcastMsg(UI_MSG_ITEM_MOVE, {9999, 0, 3, true});
    GmItemMoveToBag(sword, 0, 0, 3);
    GmItemMoveToBag(sword, 1, 99, 3);
    GmItemUnequipToBag(9999, ITEM_EQUIP_CHEST, 0, 3);
    EXPECT_EQ(sent.Find<CharMsgItemEquip>().Count(), 0u);
    FrameBroadcastMsg(UI_MSG_ITEM_USE_ON_AGENT, {sword, own});
    EXPECT_EQ(sent.Find<CharMsgItemEquip>().Count(), 1u);
    CharCliSetConnection(nullptr);
}

TEST_F(ItemParts, PlacesSayWhatTheyTake) {
    const ItemId sword = Give(WareOfArms(ITEM_TYPE_SWORD, 50)), tusk = Give(WareOfSundry(SUNDRY_TUSK)),
                 pouch = Give(WareOfSundry(SUNDRY_POUCH)), bar = Give(WareOfSundry(SUNDRY_PRY_BAR));
    const ItemId worn =
        ItemCliInventoryGetEquipped(ItemCliGetPlayerInventoryId(), ITEM_EQUIP_PRIMARY_HAND).item;
    const ItemId backpack = ItemCliBagGetItemId(0);
    constexpr uint32_t inBag =
        INV_SLOT_FLAG_TAKES_ITEM | INV_SLOT_FLAG_TAKES_EMPTY_BAG | INV_SLOT_FLAG_NO_SWAP_EQUIPPED;
    constexpr uint32_t hand = 1 << ITEM_EQUIP_PRIMARY_HAND;
    const struct {
        InvPlace place;
        EGmDrag kind;
        ItemId dragged;
        EInvAnswer answer;
    } cases[] = {
        {{0, inBag}, MOUSE_OP_DRAG_ITEM, tusk, INV_ANSWER_PLACE},
        {{tusk, inBag}, MOUSE_OP_DRAG_ITEM, tusk, INV_ANSWER_REFUSED},
        {{tusk, inBag}, MOUSE_OP_DRAG_ITEM, worn, INV_ANSWER_REFUSED},
        {{0, inBag}, MOUSE_OP_DRAG_ITEM, worn, INV_ANSWER_PLACE},
        {{worn, 0, hand}, MOUSE_OP_DRAG_ITEM, sword, INV_ANSWER_WEAR},
        {{worn, 0, hand}, MOUSE_OP_DRAG_ITEM, tusk, INV_ANSWER_REFUSED},
        {{worn, INV_SLOT_FLAG_NO_DRAG, hand}, MOUSE_OP_DRAG_ITEM, sword, INV_ANSWER_REFUSED},
        {{0, inBag}, MOUSE_OP_DRAG_BAG, pouch, INV_ANSWER_PLACE},
        {{0, inBag}, MOUSE_OP_DRAG_BAG, backpack, INV_ANSWER_REFUSED},
        {{0, INV_SLOT_FLAG_TAKES_FULL_BAG}, MOUSE_OP_DRAG_BAG, backpack, INV_ANSWER_PLACE},
        {{backpack, 0}, MOUSE_OP_DRAG_ITEM, tusk, INV_ANSWER_OPEN},
        {{sword, inBag}, MOUSE_OP_DRAG_TOOL_SALVAGE, bar, INV_ANSWER_SALVAGE},
        {{bar, inBag}, MOUSE_OP_DRAG_TOOL_SALVAGE, bar, INV_ANSWER_REFUSED},
        {{0, inBag}, MOUSE_OP_DRAG_TOOL_APPLY, bar, INV_ANSWER_REFUSED},
        {{sword, inBag}, MOUSE_OP_DRAG_ITEM, 9999, INV_ANSWER_REFUSED},
        {{9999, inBag}, MOUSE_OP_DRAG_ITEM, tusk, INV_ANSWER_PLACE},
        {{0, inBag}, MOUSE_OP_DRAG_SKILL, tusk, INV_ANSWER_REFUSED},
    };
    for (const auto& [place, kind, dragged, answer] : cases)
        EXPECT_EQ(InvSlotGetAnswer(place, kind, dragged), answer)
            << "case " << &answer - &cases[0].answer << " of kind " << kind;
}

TEST_F(ItemParts, DragsBetweenPlacesLeaveClientAndServerAgreed) {
    Give(WareOfSundry(SUNDRY_TUSK, 20));
    Give(WareOfArms(ITEM_TYPE_SWORD, 50));
    Give(WareOfArms(ITEM_TYPE_BOW, 50));
    Give(WareOfSundry(SUNDRY_PRY_BAR));
    Give(WareOfSundry(SUNDRY_LENS));
    const UiTarget bags = OpenBags();
    std::mt19937 random(11);
    const auto choose = [&] {
        const uint32_t place = random() % (ItemCliBagGetSlotCount(0) + 1);
        return UiTarget(ui, FrameGetChild(bags, place < ItemCliBagGetSlotCount(0) ? place : CTestBags::HAND));
    };
    uint32_t moves = 0;
    const auto& moved = ui.Spy(UI_MSG_ITEM_IN_BAG);
    for (int round = 0; round < 60; ++round) {
        const bool splits = random() % 4 == 0, usesTool = random() % 5 == 0;
        if (splits) ui.KeyDown(KEY_SHIFT);
        if (usesTool) {
            choose().DoubleClick();
            ui.ClickAt(choose().GetPoint());
        } else {
            ui.MouseMove(choose().GetPoint());
            ui.MouseDown();
            ui.MouseMove(choose().GetPoint());
            ui.MouseUp();
        }
        if (splits) ui.KeyUp(KEY_SHIFT);
        if (ui.Shows("GmItemSplit")) ui.Key(random() % 2 ? KEY_RETURN : KEY_ESCAPE);
        stage.Wait(0.1f);
        const Bag& bag = *OwnerGet(player).FindBagAt(0);
        for (uint32_t slot = 0; slot < ItemCliBagGetSlotCount(0); ++slot)
            ASSERT_EQ(bag.slots[slot].id, ItemCliBagGetItems(0)[slot]) << "Round " << round;
    }
    moves = static_cast<uint32_t>(moved.size());
    EXPECT_GT(moves, 20u);
}

TEST_F(ItemParts, WhatIsDraggedOrAskedAboutMayGo) {
    const ItemId tusk = Give(WareOfSundry(SUNDRY_TUSK)), sword = Give(WareOfArms(ITEM_TYPE_SWORD, 50));
    const UiTarget bags = OpenBags();
    GetPlace(bags, tusk).Hover();
    ui.MouseDown();
    ui.MouseMove({900, 600});
    EXPECT_TRUE(ui.Shows("GmCtlItemImage"));
    ItemsTake(player, WareOfSundry(SUNDRY_TUSK));
    stage.Wait(0.2f);
    ui.MouseUp();

    const UiTarget trash(ui, FrameGetChild(bags, CTestBags::TRASH));
    GetPlace(bags, sword).DragTo(trash);
    EXPECT_TRUE(ui.ShowsText(u"Cancel"));
    ui.Key(KEY_ESCAPE);
    EXPECT_TRUE(ItemCliValidate(sword));
    GetPlace(bags, sword).DragTo(trash);
    ui.FindText(u"OK").Click();
    stage.Wait(0.3f);
    EXPECT_FALSE(ItemCliValidate(sword));
}

TEST_F(ItemParts, FingersAndGamepadsDragToo) {
    const ItemId tusk = Give(WareOfSundry(SUNDRY_TUSK));
    const UiTarget bags = OpenBags();
    const auto isIn = [&](uint32_t slot) {
        stage.Wait(0.2f);
        return ItemCliBagGetItems(0)[slot] == tusk;
    };
    const std::vector<ItemId> before(ItemCliBagGetItems(0).begin(), ItemCliBagGetItems(0).end());
    ui.Wait(0.3f);  // what has just opened takes no press
    ui.TouchDown(GetPlace(bags, tusk).GetPoint());
    // Over all that lies between.
    for (uint32_t slot = 0; slot <= 17; ++slot)
        ui.TouchMove(UiTarget(ui, FrameGetChild(bags, slot)).GetPoint());
    ui.TouchUp();
    EXPECT_TRUE(isIn(17));

    GetPlace(bags, tusk).ReachByPad();
    ui.PadDown(GAMEPAD_BOTTOM);
    for (const uint32_t slot : {0, 4, 11, 19}) UiTarget(ui, FrameGetChild(bags, slot)).ReachByPad();
    ui.PadUp(GAMEPAD_BOTTOM);
    EXPECT_TRUE(isIn(19));
    EXPECT_EQ(ItemCliBagGetItems(0)[0], before[0]);
    EXPECT_EQ(ItemCliBagGetItems(0)[4], before[4]);
}

// Whatever is open, and whatever the server says of the items there.
TEST_F(ItemParts, SurvivesRandomNewsAndPlay) {
    OpenBags();
    std::mt19937 random(3);
    const auto choose = [&](uint32_t count) { return static_cast<uint32_t>(random() % count); };
    for (int round = 0; round < 6; ++round) {
        const Ware wares[] = {WareOfSundry(SUNDRY_TUSK, 1 + choose(20)), WareOfArms(ITEM_TYPE_SWORD, 50),
                              WareOfSundry(SUNDRY_PRY_BAR), WareOfSundry(SUNDRY_POUCH)};
        ItemsGive(player, {wares[choose(std::size(wares))]}, choose(500));
        const std::span<const ItemId> items = ItemCliBagGetItems(0);
        if (const ItemId item = items[choose(static_cast<uint32_t>(items.size()))])
            FrameBroadcastMsg(UI_MSG_ITEM_MOVE, {item, 0, choose(20), true});
        ui.Monkey(choose(1000), 25);
        OwnerChange(player, [&](Belongings& mine) -> Refusal {
            for (Held& held : mine.FindBagAt(0)->slots)
                if (!choose(3)) held = {};
            return OWNER_DONE;
        });
        stage.Wait(0.2f);
    }
}
