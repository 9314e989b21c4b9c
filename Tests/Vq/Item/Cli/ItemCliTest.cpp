#include <gtest/gtest.h>

#include "Base/Rtl/Str.h"
#include "Net/Msg/MsgConn.h"
#include "Tests/Allocations.h"
#include "Tests/LogCapture.h"
#include "Tests/Vq/Item/Cli/ItemStage.h"
#include "Vq/AgentView/Link/AvRecording.h"
#include "Vq/Item/Cli/ItemTimer.h"
#include "Vq/Protocol/AgentDefs.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

namespace {

constexpr InventoryId OWN = 1;
enum : uint32_t { WORN = 1, PACK, PANE, SPARE_BAG };
enum : ItemId { SWORD = 1, SHIELD, BOW, POUCH, CRATE, SATCHEL, LAST = SATCHEL };
constexpr uint8_t FIRST_PANE = 9;

class ItemCli : public testing::Test, protected CItemStage {
protected:
    // A sword and a shield in the hands; a bow and a pouch in the satchel.
    ItemCli() {
        Tell(Describe(SWORD, ITEM_TYPE_SWORD), Describe(SHIELD, ITEM_TYPE_SHIELD),
             Describe(BOW, ITEM_TYPE_BOW, ITEM_FLAG_TWO_HANDED), Describe(POUCH, ITEM_TYPE_BAG),
             Describe(CRATE, ITEM_TYPE_BUNDLE), Describe(SATCHEL, ITEM_TYPE_BAG));
        Tell(ItemMsgInventoryCreate{OWN, 0}, ItemMsgBagAdd{OWN, ITEM_BAG_TYPE_EQUIP, 0, WORN, 9, 0},
             ItemMsgBagAdd{OWN, ITEM_BAG_TYPE_BASIC, 0, PACK, 5, SATCHEL},
             ItemMsgBagAdd{OWN, ITEM_BAG_TYPE_STORAGE, FIRST_PANE, PANE, 5, 0});
        Tell(ItemMsgPlaced{{OWN, SWORD, WORN, 0}}, ItemMsgPlaced{{OWN, SHIELD, WORN, 1}},
             ItemMsgPlaced{{OWN, BOW, PACK, 3}}, ItemMsgPlaced{{OWN, POUCH, PACK, 4}});
        Note(UI_MSG_ITEM_EQUIPPED,
             [](auto& e) { return StrPrintf("%s %u", e.isVisible ? "show" : "hide", e.item); });
        Note(UI_MSG_ITEM_UNEQUIPPED, [](auto& e) { return StrPrintf("off %u", e.item); });
        Note(UI_MSG_ITEM_IN_BAG, [](auto& e) { return StrPrintf("in %u %u/%u", e.item, e.bagSlot, e.slot); });
        Note(UI_MSG_ITEM_OUT_OF_BAG,
             [](auto& e) { return StrPrintf("out %u %u/%u", e.item, e.bagSlot, e.slot); });
        Note(UI_MSG_ITEM_SET_MASK, [](auto& e) { return StrPrintf("mask %u=%u", e.item, e.setMask); });
        Note(UI_MSG_WEAPON_SET_ITEMS, [](auto& e) { return StrPrintf("set %u", e.set); });
        Note(UI_MSG_BAG_ADDED, [](auto& e) { return StrPrintf("bag %u", e.bagSlot); });
        Note(UI_MSG_BAG_REMOVED, [](auto& e) { return StrPrintf("no bag %u", e.bagSlot); });
        Note(UI_MSG_ITEM_CHANGED, [](ItemId item) { return StrPrintf("changed %u", item); });
        Note(UI_MSG_ITEM_DELETED, [](ItemId item) { return StrPrintf("deleted %u", item); });
        Note(UI_MSG_ITEM_FILES_ARRIVED, [](ItemId item) { return StrPrintf("files %u", item); });
        Note(UI_MSG_MARKET_PAGE, [](uint32_t page) { return StrPrintf("page %u", page); });
        Note(UI_MSG_GOLD_CHANGED, [](auto& e) { return StrPrintf("gold %u", e.gold); });
    }

    // Returns what the interface has heard.
    std::string Tell(const auto&... messages) {
        for (const EMsgStatus status : {MsgChannelGet().Deliver(messages)...}) EXPECT_EQ(status, MSG_OK);
        EXPECT_TRUE(ItemStageIsSound(LAST));
        return std::exchange(m_notes, {});
    }
    void PutOnGround(AgentId agent, ItemId item) {
        AgentMsgCreate create = {};
        create.agent = agent;
        create.def = VQ_AGENTDEF_ITEM;
        create.defData = item;
        create.direction = Coord2f{0, 1};
        create.facing = AGENT_FACING_FORWARD;
        Tell(create);
        AgentUpdate(0);
    }

    CLogCapture log;
    CAvRecording views;

private:
    template <class Data>
    void Note(const TFrameMsg<Data>& message, auto describe) {
        m_spies.Add(FrameSubscribe(message, [=, this](const Data& data) {
            m_notes += (m_notes.empty() ? "" : ", ") + describe(data);
        }));
    }

    std::string m_notes;
    TArray<FrameSubscription> m_spies;
};

}  // namespace

TEST_F(ItemCli, HandsWeaponSetsAndBundlesAreToldInOrder) {
    EXPECT_EQ(
        Tell(ItemMsgSwapped{OWN, BOW, SWORD}),
        "out 3 0/3, off 1, show 2, out 1 21/0, mask 1=0, set 0, show 3, hide 2, mask 3=1, set 0, in 1 0/3");
    EXPECT_EQ(ItemCliGetWeaponSet(0).offHand, 0u);
    EXPECT_EQ(ItemCliGetEquipSetMask(SHIELD), 1u);
    EXPECT_EQ(Tell(ItemMsgSetBundle{OWN, CRATE}), "hide 3, show 5, hide 2");

    Tell(ItemMsgWeaponSet{OWN, 1, SWORD, SHIELD}, ItemMsgWeaponSet{OWN, 3, SWORD, 99});
    EXPECT_EQ(Tell(ItemMsgMoved{{OWN, SWORD, PANE, 2}}),
              "out 1 0/3, in 1 9/2, mask 1=8, set 1, mask 1=0, set 3");
    EXPECT_EQ(ItemCliGetWeaponSet(1).offHand, SHIELD);
}

TEST_F(ItemCli, BagsComeMoveAndGo) {
    EXPECT_EQ(Tell(ItemMsgBagEquipped{OWN, 1, SPARE_BAG, 4, POUCH}), "out 4 0/4, bag 1");
    Tell(ItemMsgMoved{{OWN, SHIELD, SPARE_BAG, 2}}, ItemMsgBagsSwapped{OWN, 1, 3},
         ItemMsgBagCompact{OWN, SPARE_BAG});
    EXPECT_EQ(ItemCliGetBagSlot(POUCH).bagSlot, 3u);
    EXPECT_EQ(ItemCliBagGetItems(3)[0], SHIELD);
    EXPECT_EQ(ItemCliCollectItemIds(OWN), (TArray<ItemId>{BOW, SHIELD, SWORD}));
    EXPECT_EQ(ItemCliCollectItemIds(OWN, 2).Count(), 2u);
    EXPECT_EQ(ItemCliFindNextByDef(SHIELD, BOW), SHIELD);
    EXPECT_EQ(ItemCliFindNextByDef(BOW, BOW), 0u);

    EXPECT_FALSE(ItemCliMoveItem(BOW, 0, 3) || ItemCliMoveItem(BOW, 2, 0) ||
                 ItemCliMoveItemQuantity(BOW, 2, 0, 0));
    EXPECT_TRUE(ItemCliMoveItem(BOW, ITEM_BAG_SLOT_ANY, ITEM_SLOT_ANY));

    EXPECT_EQ(Tell(ItemMsgBagUnequipped{{OWN, POUCH, PACK, 0}}), "out 2 3/0, no bag 3, in 4 0/0");
    EXPECT_FALSE(ItemCliIsInInventory(SHIELD));
    EXPECT_EQ(ItemCliGetStoragePaneCount(), 1u);
    EXPECT_EQ(Tell(ItemMsgBagRemove{OWN, PANE}), "");
    EXPECT_EQ(ItemCliGetStoragePaneCount(), 0u);
}

TEST_F(ItemCli, WhatGoesIsFirstTakenOutOfAllThatNamesIt) {
    Tell(ItemMsgWeaponSet{OWN, 2, BOW, 0}, ItemMsgSetBundle{OWN, CRATE});
    EXPECT_EQ(Tell(ItemMsgReplace{0, CRATE}), "show 1, show 2, deleted 5");
    EXPECT_EQ(Tell(ItemMsgBagResize{OWN, PACK, 4}), "out 4 0/4");
    EXPECT_EQ(Tell(ItemMsgBagAdd{OWN, ITEM_BAG_TYPE_BASIC, 2, PACK, 5, SATCHEL}),
              "mask 3=0, set 2, out 3 0/3, no bag 0, bag 2");
    EXPECT_EQ(Tell(ItemMsgCreateGeneral{SATCHEL, Describe(SATCHEL, ITEM_TYPE_KEY).general}), "no bag 2");
    Tell(ItemMsgInventoryDestroy{OWN});
    EXPECT_FALSE(ItemCliIsInInventory(SWORD) || ItemCliGetEquipSetMask(SWORD) || ItemCliHasPlayerInventory());
    EXPECT_EQ(log.Take(), "");
}

TEST_F(ItemCli, WhatDoesNotFitIsLoggedAndChangesNothing) {
    const auto expectRefused = [&](const auto& message) {
        MsgChannelGet().Deliver(message);
        EXPECT_EQ(Tell(ItemMsgRetired{}), "") << TMsgIdOf<std::decay_t<decltype(message)>>::ID.name;
        EXPECT_NE(log.Take(), "") << TMsgIdOf<std::decay_t<decltype(message)>>::ID.name;
    };
    expectRefused(ItemMsgMoved{{OWN, SWORD, PACK, 3}});
    expectRefused(ItemMsgMoved{{OWN, SATCHEL, PACK, 0}});
    expectRefused(ItemMsgPlaced{{OWN, BOW, PACK, 0}});
    expectRefused(ItemMsgPlaced{{OWN, CRATE, PACK, 5}});
    expectRefused(ItemMsgBagUnequipped{{OWN, SATCHEL, PACK, 0}});
    expectRefused(ItemMsgBagAdd{OWN, ITEM_BAG_TYPE_BASIC, 0, SPARE_BAG, 5, 0});
    expectRefused(ItemMsgBagAdd{OWN, ITEM_BAG_TYPE_BASIC, 1, SPARE_BAG, 5, CRATE});
    expectRefused(ItemMsgBagEquipped{OWN, 1, SPARE_BAG, 4, BOW});
    expectRefused(Describe(SATCHEL, ITEM_TYPE_KEY));
    Tell(ItemMsgCreateGeneral{CRATE, Describe(CRATE, ITEM_TYPE_BUNDLE).general});
    expectRefused(ItemMsgUpgradeReady{0, CRATE});
    expectRefused(ItemMsgUpgradeOffer{{OWN + 1, SWORD, {}}});
    expectRefused(ItemMsgBagResize{OWN, WORN, 1});
    expectRefused(ItemMsgGoldSubtract{{OWN, 1}});
    expectRefused(ItemMsgMarketPage{ITEM_MARKET_PAGES, 0});
    expectRefused(ItemMsgEquipSpec{OWN, {{0, 1, 4, {}, 0}}});
    expectRefused(ItemMsgBookOpen{SWORD, 0});
    expectRefused(ItemMsgSalvageOffer{{OWN, SWORD, {99}}});
    ItemMsgUpdate update = Describe(SWORD, ITEM_TYPE_SWORD);
    update.detail.codes = {ITEM_CODE_TERMINATOR, 0};
    expectRefused(update);
    expectRefused(ItemMsgUpdateGeneral{SWORD, {}});
}

TEST_F(ItemCli, AnUpdateKeepsThePlaceAndTheQuoteButNotTheDetail) {
    EXPECT_EQ(Tell(ItemMsgSetQuote{BOW, 50}, ItemMsgSetCustomText{BOW, u"Ada"}), "changed 3, changed 3");
    const CodedString quoted(ItemCliGetName(BOW, ITEM_NAME_FULL));
    EXPECT_EQ(Tell(ItemMsgUpdateGeneral{BOW, Describe(BOW, ITEM_TYPE_BOW).general}), "changed 3");
    EXPECT_FALSE(ItemCliHasCustomText(BOW) || ItemCliGetItemDef(BOW));
    EXPECT_EQ(ItemCliGetSlot(BOW), 3u);
    Tell(ItemMsgSetDetail{BOW, Describe(BOW, ITEM_TYPE_BOW).detail});
    EXPECT_EQ(ItemCliGetName(BOW, ITEM_NAME_FULL), CodedView(quoted));

    Tell(ItemMsgSetQuantity{BOW, 7});
    const size_t allocations = AllocationsGetCount();
    const ItemTexts cached = ItemCliGetTexts(BOW, ITEM_NAME_FULL);
    EXPECT_EQ(AllocationsGetCount(), allocations);
    EXPECT_EQ(cached.name, ItemCliGetName(BOW, ITEM_NAME_FULL, 7));
    EXPECT_NE(cached.name, CodedView(quoted));
}

TEST_F(ItemCli, FilesAreAskedForOnceAndMarketPagesLoseWhatIsMadeAnew) {
    EXPECT_EQ(Tell(ItemMsgFetchFile{SWORD, 500}), "");
    ItemCliFileTableSetNotify();
    EXPECT_EQ(Tell(ItemMsgFetchFile{BOW, 500}, ItemMsgFetchFile{BOW, 501}), "files 3");

    EXPECT_EQ(Tell(ItemMsgMarketEntry{CRATE, 1, 5, 60}, ItemMsgMarketPage{3, 0}, ItemMsgMarketPage{4, 0}),
              "page 3, page 4");
    EXPECT_EQ(Tell(ItemMsgCreateGeneral{CRATE, Describe(CRATE, ITEM_TYPE_KEY).general}), "page 3");
    ItemCliReset();
    EXPECT_EQ(Tell(Describe(BOW, ITEM_TYPE_BOW), ItemMsgFetchFile{BOW, 502}), "page 3, page 4");
}

TEST_F(ItemCli, AnItemOnTheGroundIsKeptForItsOwnerForAWhile) {
    constexpr AgentId LYING = 5, ADA = 9;
    const auto pass = [&](uint32_t ms) {
        Tell(AgentMsgTimeAdvance{ms});
        AgentUpdate(ms);
        return views.Take();
    };
    AgentSetWorldRect({-1000, -1000, 1000, 1000});
    Tell(ItemMsgAssign{CRATE, ADA, 2.5f});
    PutOnGround(LYING, CRATE);
    EXPECT_EQ(views.Take(), (AvReports{{LYING, Av::CreateItem{CRATE}}, {LYING, Av::ItemSetOwner{ADA}}}));
    EXPECT_EQ(ItemCliGetAgentItem(LYING), CRATE);
    EXPECT_EQ(pass(2499), AvReports{});
    EXPECT_EQ(pass(1), (AvReports{{LYING, Av::ItemSetOwner{0}}}));

    Tell(ItemMsgAssign{CRATE, ADA, 0.0f}, ItemMsgAssign{CRATE, ADA, 9.0f}, ItemMsgPickedUp{CRATE, ADA});
    const AvReports reports = views.Take();
    ASSERT_EQ(reports.size(), 5u);
    EXPECT_EQ(AvReports(reports.end() - 2, reports.end()),
              (AvReports{{LYING, Av::ItemSetOwner{0}}, {LYING, Av::ItemPickUp{ADA}}}));

    // The item's agent and its timer outlive it.
    Tell(ItemMsgAssign{CRATE, ADA, 1.0f});
    ItemCliReset();
    views.Take();
    EXPECT_EQ(pass(2000), AvReports{});
    EXPECT_EQ(ItemCliGetAgentItem(LYING), 0u);
}

TEST_F(ItemCli, TimersComeDueByTimeAndTheNewestFirst) {
    std::string fired;
    {
        CItemTimer timer([&](uint32_t id, uint32_t) { fired += char(id); },
                         [&](uint32_t id, uint32_t) { fired += char(id - 'a' + 'A'); });
        for (const auto& [id, delayMs] : {std::pair('a', 20u), {'b', 20}, {'c', 10}, {'d', 0}, {'e', 50}})
            timer.Set(uint32_t(id), delayMs);
        timer.Cancel('c');
        timer.Cancel('x');
        Tell(AgentMsgTimeAdvance{30});
    }
    EXPECT_EQ(fired, "dCbaE");
}

TEST(ItemMsg, HaveTheirWireForm) {
    const auto hex = [](const auto& message) {
        std::string text;
        for (const std::byte byte : ByteArray(TMsgEncoded(message))) StrAppendf(text, "%02x", uint32_t(byte));
        return text;
    };
    EXPECT_EQ(hex(ItemMsgUpdate{1, {2, ITEM_TYPE_BOW, 3, 4, 6, 7, 8, 9}, {10, 11, u"\x103", {0x24880000}}}),
              "6101"
              "01000000"
              "02000000"
              "05"
              "03"
              "0400"
              "0600"
              "07"
              "08000000"
              "09000000"
              "0a000000"
              "0b000000"
              "01000301"
              "01"
              "00008824");
    EXPECT_EQ(hex(ItemMsgBagAdd{1, ITEM_BAG_TYPE_STORAGE, 9, 2, 25, 3}),
              "3f01010004090200"
              "1903000000");
    EXPECT_EQ(hex(ItemMsgEquipSpec{1, {{2, 3, 1, {4, 0, 0}, 5}}}),
              "5c01010001"
              "020300010400000000000500");
    EXPECT_EQ(hex(ItemMsgPvpCreate{1, 2, {3}, 4, 9, 255}),
              "86000100020001000300"
              "0409ff");
}
