// The pages on which the account unlocks things, and that of a faction's envoy. The test is the merchant.
#include <sstream>

#include "Engine/Frame/Input/FrameKey.h"
#include "Sandbox/Server/Char/Factions.h"
#include "Sandbox/Server/Items/Ware.h"
#include "Sandbox/Server/Social/GuildCommands.h"
#include "Sandbox/Server/Social/Guilds.h"
#include "Sandbox/Server/Social/Unlocks.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Protocol/AccountMsg.h"
#include "Vq/Protocol/CharStatMsg.h"
#include "Vq/Protocol/CharTalkMsg.h"
#include "Vq/Protocol/CharVendorCodes.h"
#include "Vq/Protocol/GuildMsg.h"
#include "Vq/Protocol/ItemMsg.h"
#include "Vq/Ui/Msg/UiMsgVendor.h"

namespace {

class Unlock : public testing::Test {
protected:
    void SetUp() override { CharCliSetConnection(&sent); }
    void TearDown() override { CharCliSetConnection(nullptr); }

    void Offer(VnServiceParam offer) {
        offer.merchant = CharCliAgentGetControlled();
        offer.isNewMerchant = true;
        FrameBroadcastMsg(UI_MSG_VENDOR_SERVICE, offer);
        ui.Step();
    }
    // As the server would.
    void Tell(const auto& message) {
        MsgConnSend(stage.client.GetPlayer(), message);
        stage.Wait(0.3f);
    }
    void TellUpgrade(ItemId id, EItemType target, uint32_t cost) {
        uint32_t row = 1;
        while (ConstItemPvpGetUnlock(row).targetType != target) ++row;
        CMsgRecorder described;
        WareDescribe(described, id, WareOfRow(WARE_UPGRADE, row));
        ItemMsgUpdate update = described.Find<ItemMsgUpdate>()[0];
        if (cost) update.detail.codes.Add(ItemCode::OfValue(ITEM_MOD_UNLOCK_COST, cost).EndingGroup().word);
        Tell(update);
    }
    std::string Audit() {
        std::istringstream all(ui.Audit());
        std::string own;
        for (std::string line; std::getline(all, line);)
            if (line.find("/Vendor") != line.npos || line.find("/NPCInteract") != line.npos)
                own += line + '\n';
        return own;
    }

    // She leads a guild.
    static Character MakeCharacter(CClientStage& client) {
        const Character ada = client.MakeCharacter(u"Ada Quill");
        EXPECT_TRUE(
            GuildFound({client.sandbox->game->FindRules<CGuilds>()->book, *client.sandbox->accounts, ada},
                       {.name = u"Quill and Ink", .tag = u"INK"}));
        return ada;
    }

    CPlayStage stage{{.size = {800, 600}, .makeCharacter = MakeCharacter}};
    UiTest& ui = stage.ui;
    CMsgRecorder sent;
};

TEST_F(Unlock, AHeroIsUnlockedOnceAndForAllHisPoints) {
    const uint32_t cost = ConstHeroGetClientData(1).rewardPoints;
    Tell(CharMsgStatChange{CHAR_STAT_FACTION_2, int32_t(cost)});
    Offer({CHAR_TRANSACTION_UNLOCK_HERO});
    CharHeroOffer heroes[3] = {};
    for (uint32_t i = 0; i < 3; ++i) heroes[i].hero = i ? 1 : 2;
    heroes[0].isUnlocked = true;
    FrameBroadcastMsg(UI_MSG_VENDOR_HERO_LIST, {CHAR_TRANSACTION_UNLOCK_HERO, heroes});
    ui.Step();
    EXPECT_FALSE(FrameIsEnabled(ui.Find("Vendor/BtnUnlock"))) << "the first is unlocked already";
    ui.Find("VnUnlockHero/GmCtlGroupList/1").Click();
    EXPECT_EQ(Audit(), "");
    stage.Photograph("UnlockHero");
    ui.Find("Vendor/BtnUnlock").Click();
    EXPECT_FALSE(FrameIsEnabled(ui.Find("Vendor/BtnUnlock"))) << "until there is an answer";
    const auto replies = sent.Find<CharMsgDialogReply>();
    ASSERT_EQ(replies.Count(), 1u);
    EXPECT_EQ(replies[0].reply, 0x0E00'0001u);
    FrameBroadcastMsg(UI_MSG_VENDOR_TRANSACT_DONE, CHAR_TRANSACTION_UNLOCK_HERO);
    ui.Step();
    EXPECT_FALSE(FrameIsEnabled(ui.Find("Vendor/BtnUnlock")));
    EXPECT_EQ(ui.Find("VnUnlockHero/GmCtlGroupList/1/1").GetText(), u"Unlocked");
}

TEST_F(Unlock, TheQuartermasterTakesPointsForAHero) {
    CharCliSetConnection(nullptr);
    CPlayer& player = stage.client.GetPlayer();
    FactionsEarn(player, FACTION_YARD, 4000);
    CActor& keeper = stage.Find(FOLK_QUARTERMASTER);
    stage.client.Teleport(keeper.game.FindPointNear(keeper.GetPoint(), 60));
    AvSetTarget(keeper.agent);
    CharCliTalk(keeper.agent, false);
    ASSERT_TRUE(stage.WaitFor([&] { return ui.ShowsText(u"Who would join me?"); }, 10));
    ui.FindText(u"Who would join me?").Click();
    ASSERT_TRUE(stage.WaitFor([&] { return bool(stage.GetDialog(DLG_VENDOR)); }, 10));
    stage.Wait(1.5f);
    stage.Photograph("UnlockHeroAtQuartermaster");
    ui.Find("Vendor/BtnUnlock").Click();
    stage.Wait(0.3f);
    EXPECT_TRUE(UnlockGetAll(player, UNLOCK_HERO)->Test(1));
    EXPECT_EQ(FactionsGetPoints(player, FACTION_YARD), 4000 - ConstHeroGetClientData(1).rewardPoints);
    EXPECT_EQ(ui.Find("VnUnlockHero/GmCtlGroupList/1/1").GetText(), u"Unlocked");
}

TEST_F(Unlock, AnUpgradeStaysChosenWhenItHasBeenUnlocked) {
    constexpr ItemId armor = 90'001, sword = 90'002, unlocked = 90'003, unknown = 99'999;
    TellUpgrade(armor, ITEM_TYPE_ANY_ARMOR, 300);
    TellUpgrade(sword, ITEM_TYPE_SWORD, 500);
    Tell(CharMsgStatChange{CHAR_STAT_FACTION_2, 400});
    Offer({CHAR_TRANSACTION_UNLOCK_ITEM});
    const std::array items = {unknown, armor, sword, armor};
    FrameBroadcastMsg(UI_MSG_VENDOR_UNLOCK_ITEMS, {CHAR_TRANSACTION_UNLOCK_ITEM, items});
    ui.Step();
    ui.Find(StrPrintf("VnUnlockItem/GmCtlGroupList/%u", sword)).Click();
    EXPECT_FALSE(FrameIsEnabled(ui.Find("Vendor/BtnUnlock"))) << "too dear";
    // Unless the account has been granted one.
    Tell(AccountMsgFeature{4, 1, 0});
    EXPECT_TRUE(FrameIsEnabled(ui.Find("Vendor/BtnUnlock")));
    EXPECT_EQ(Audit(), "");
    stage.Photograph("UnlockItem");
    ui.Find("Vendor/BtnUnlock").Click();
    const auto deals = sent.Find<CharMsgTransact>();
    ASSERT_EQ(deals.Count(), 1u);
    EXPECT_EQ(deals[0].received.goods.items[0], sword);

    TellUpgrade(unlocked, ITEM_TYPE_SWORD, 0);
    FrameBroadcastMsg(UI_MSG_VENDOR_ITEM_UNLOCKED, {sword, unlocked});
    FrameBroadcastMsg(UI_MSG_VENDOR_TRANSACT_DONE, CHAR_TRANSACTION_UNLOCK_ITEM);
    ui.Step();
    EXPECT_TRUE(ui.Find(StrPrintf("VnUnlockItem/GmCtlGroupList/%u", unlocked)).Exists());
    EXPECT_FALSE(FrameIsEnabled(ui.Find("Vendor/BtnUnlock")));

    ui.Find("VnUnlockItem/typeBtn1").Click();
    EXPECT_EQ(sent.Find<CharMsgDialogReply>()[0].reply, 0x0F00'0000u | ITEM_TYPE_SWORD);
}

TEST_F(Unlock, AnEnvoyTakesPointsFromThoseAloneWhoseGuildStandsWithHim) {
    const uint32_t guild = GuildCliGetPlayerGuildId();
    Offer({.service = CHAR_TRANSACTION_GUILD_ADJUST_FACTION, .faction = 1});
    EXPECT_EQ(ui.Find("VnGuildAdjustFaction/8").GetText().find(u"Your guild doesn't"), 0u);
    Tell(GuildMsgFactionPoints{guild, 1, 0});
    Tell(CharMsgStatChange{CHAR_STAT_FACTION_1, 4999});
    EXPECT_FALSE(ui.Shows("NPCInteract/BtnDonate"));
    Tell(CharMsgStatChange{CHAR_STAT_FACTION_1, 1});
    EXPECT_FALSE(FrameIsEnabled(ui.Find("NPCInteract/BtnDonate")));
    ui.Find("NPCInteract/UiCtlEdit").Click();
    ui.Type(u"Ada Quill");
    EXPECT_EQ(Audit(), "");
    stage.Photograph("Envoy");
    for (int i = 0; i < 2; ++i) ui.Key(KEY_RETURN);
    const auto gifts = sent.Find<CharMsgGuildDonate>();
    ASSERT_EQ(gifts.Count(), 1u);
    EXPECT_EQ(gifts[0].points, 5000u);
    EXPECT_EQ(gifts[0].faction, 1);
}

}  // namespace
