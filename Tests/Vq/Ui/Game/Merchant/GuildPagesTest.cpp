#include "Sandbox/Server/Items/Items.h"
#include "Tests/Vq/Ui/Game/Merchant/MerchantStage.h"
#include "Vq/Const/ConstGuild.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Protocol/CharAccountMsg.h"
#include "Vq/Protocol/CharMerchantCodes.h"
#include "Vq/Protocol/ItemMsg.h"
#include "Vq/Ui/Game/Merchant/Assets.h"
#include "Vq/Ui/Game/Panels/GmTradeMsg.h"

namespace {

// The test is the steward: it offers, and hears what the player sends.
class GuildPages : public CMerchantStage {
protected:
    void SetUp() override { CharCliSetConnection(&sent); }

    void SetGold(uint32_t gold) {
        Deliver(ItemMsgGoldSubtract{{{INVENTORY_OWN}, static_cast<int32_t>(ItemCliGetGold())}});
        Deliver(ItemMsgGoldAdd{{{INVENTORY_OWN}, static_cast<int32_t>(gold)}});
        ui.Step();
    }
    void JoinGuild(EGuildRank rank = GUILD_RANK_LEADER) {
        constexpr GuildKey key = {std::byte{1}};
        GuildMsgFull guild = {};
        guild.guild = {{700}, key, u"The Lantern Keepers", u"LK", GUILD_STATUS_HALL};
        guild.territory = {GUILD_TERRITORY_NONE};
        guild.tabard = {0x28, 0x5A, 0x1F, 0, 0, 60, 0};
        Deliver(guild);
        Deliver(GuildMsgJoin{{700}, key, {rank}});
        ui.Step();
    }
    template <class Message>
    static void Deliver(const Message& message) {
        MsgChannelGet().Deliver(message);
    }
    template <class Message>
    size_t CountSent() {
        return sent.Find<Message>().size();
    }
    bool CanPress(std::string_view button) { return FrameIsEnabled(ui.Find(button)); }
    void Type(std::string_view entry, std::u16string_view text) {
        ui.Find(entry).Find("UiCtlEdit").Click();
        ui.Type(text);
    }
    void Look(std::string_view picture) {
        EXPECT_EQ(ui.Audit(), "") << picture;
        stage.Photograph(picture);
    }
};

TEST_F(GuildPages, AHallGetsWhatIsPaidForOnce) {
    const uint32_t price = ConstGuildGetServicePrice(1);
    SetGold(price - 1);
    Offer({.service = CHAR_TRANSACTION_GUILD_ADD_SERVICE, .offeredBits = ~0u, .ownedBits = 1 << 3});
    Look("MerchantHall");
    EXPECT_FALSE(CanPress("Vendor/BtnBuy"));
    ui.Find("Vendor/BtnBuy").Hover();
    ui.Wait(1);
    EXPECT_TRUE(ui.ShowsText(u"Kitchen: you lack 1 gold."));
    SetGold(price);
    ui.Find("GmCtlGroupList/1").DoubleClick();
    EXPECT_FALSE(CanPress("Vendor/BtnBuy"));
    ASSERT_EQ(CountSent<CharMsgGuildAddService>(), 1u);
    EXPECT_EQ(sent.Find<CharMsgGuildAddService>()[0].guildService, 1);

    // The answer belongs to what was paid for, not to what is chosen now.
    ui.FindText(TEXT_VN_HALL_SMITHY).Click();
    FrameBroadcastMsg(UI_MSG_VENDOR_TRANSACT_DONE, CHAR_TRANSACTION_GUILD_ADD_SERVICE);
    SetGold(1'000'000);
    EXPECT_TRUE(CanPress("Vendor/BtnBuy"));
    ui.FindText(TEXT_VN_HALL_KITCHEN).Click();
    EXPECT_FALSE(CanPress("Vendor/BtnBuy"));
}

TEST_F(GuildPages, AGuildIsFoundedByOneRequestAtATime) {
    SetGold(100);
    Offer({.service = CHAR_TRANSACTION_GUILD_REGISTER, .fee = 100});
    Look("MerchantRegister");
    ui.Type(u"Lantern Keepers");
    EXPECT_FALSE(CanPress("Vendor/BtnFound")) << "without a tag";
    Type("VnGuildNameEntry/1", u"LK");
    ui.Find("Vendor/BtnFound").Click();
    ASSERT_EQ(CountSent<CharMsgGuildRegister>(), 1u);
    EXPECT_EQ(sent.Find<CharMsgGuildRegister>()[0].name, u"Lantern Keepers");
    Type("VnGuildNameEntry/0", u"Salt Reed");
    SetGold(200);
    EXPECT_FALSE(CanPress("Vendor/BtnFound")) << "the answer is still to come";
    FrameBroadcastMsg(UI_MSG_VENDOR_TRANSACT_FAILED,
                      {CHAR_TRANSACTION_GUILD_REGISTER, CHAR_TRANSACT_ERROR_GUILD_NAME});
    EXPECT_TRUE(ui.Find("UiMsgBox").GetText().starts_with(u"There is a guild named Lantern Keepers"));
    ui.FindText(u"OK").Click();
    EXPECT_TRUE(CanPress("Vendor/BtnFound"));

    JoinGuild();
    EXPECT_FALSE(stage.GetDialog(DLG_MERCHANT));
    Offer({.service = CHAR_TRANSACTION_GUILD_REGISTER, .fee = 100});
    Look("MerchantRegisterMember");
    EXPECT_FALSE(ui.Shows("Vendor/BtnFound"));
    Deliver(GuildMsgLeft{});
    EXPECT_TRUE(ui.Shows("Vendor/BtnFound"));
}

TEST_F(GuildPages, AnAccountTakesTheNameThatIsTypedOnceMore) {
    Deliver(CharMsgAcctName{u"Somebody Else"});
    Offer({.service = CHAR_TRANSACTION_ACCT_NAME_SET});
    Look("MerchantAccount");
    ui.Find("Vendor/BtnAccept").Click();
    ui.Type(u"ada quil");
    EXPECT_FALSE(CanPress("VnAcctNameConfirm/2"));
    ui.Type(u"l");
    Look("MerchantAccountConfirm");
    ui.Find("VnAcctNameConfirm/2").Click();
    ASSERT_EQ(CountSent<CharMsgAcctNameChoose>(), 1u);
    EXPECT_EQ(sent.Find<CharMsgAcctNameChoose>()[0].name, u"Ada Quill");
    FrameBroadcastMsg(UI_MSG_VENDOR_TRANSACT_DONE, CHAR_TRANSACTION_ACCT_NAME_SET);
    EXPECT_FALSE(stage.GetDialog(DLG_MERCHANT));

    Deliver(CharMsgAcctName{u"Ada Quill"});
    Offer({.service = CHAR_TRANSACTION_ACCT_NAME_SET});
    EXPECT_FALSE(CanPress("Vendor/BtnAccept"));
    EXPECT_TRUE(ui.ShowsText(u"The account's name"));
}

TEST_F(GuildPages, OnlyTheLeaderOrdersACapeAndOnlyAnotherOne) {
    SetGold(50);
    JoinGuild(GUILD_RANK_OFFICER);
    Offer({.service = CHAR_TRANSACTION_GUILD_TABARD, .fee = 50});
    ui.Wait(2);
    Look("MerchantTabard");
    ui.Find("VnGuildTabardPattern/BtnLeft").Click();
    EXPECT_FALSE(CanPress("Vendor/BtnAccept"));
    Deliver(GuildMsgOwnRank{{GUILD_RANK_LEADER}});
    EXPECT_TRUE(CanPress("Vendor/BtnAccept"));
    ui.Find("VnGuildTabardPattern/BtnRight").Click();
    EXPECT_FALSE(CanPress("Vendor/BtnAccept")) << "it is the old one again";
    ui.Find("VnGuildTabardPattern/BtnLeft").Click();
    ui.Find("Vendor/BtnAccept").Click();
    ASSERT_EQ(CountSent<CharMsgGuildTabard>(), 1u);
    const CharMsgGuildTabard ordered = sent.Find<CharMsgGuildTabard>()[0];
    EXPECT_EQ(ordered.shape, 8);
    EXPECT_EQ(ordered.pattern, 31);
    EXPECT_EQ(ordered.emblem, 60);

    Deliver(GuildMsgLeft{});
    EXPECT_FALSE(ui.Shows("Vendor/BtnAccept"));
    JoinGuild();
    EXPECT_TRUE(ui.Shows("Vendor/BtnAccept"));
    ui.Find("VnGuildTabardPattern/BtnLeft").Click();
    ui.Key(KEY_ESCAPE);
    EXPECT_FALSE(ui.Shows("Vendor/BtnAccept"));
}

TEST_F(GuildPages, RandomPlayAndAnswersLeaveNoPageStranded) {
    constexpr ECharTransaction services[] = {CHAR_TRANSACTION_GUILD_TABARD, CHAR_TRANSACTION_GUILD_REGISTER,
                                             CHAR_TRANSACTION_GUILD_ADD_SERVICE,
                                             CHAR_TRANSACTION_ACCT_NAME_SET};
    SetGold(1'000'000);
    for (uint32_t round = 0; round < 8; ++round) {
        const ECharTransaction service = services[round % std::size(services)];
        Offer({.service = service, .offeredBits = ~0u, .ownedBits = round});
        ui.Monkey(round, 12);
        FrameBroadcastMsg(UI_MSG_VENDOR_TRANSACT_FAILED, {service, 7 * round});
        if (round % 3)
            JoinGuild();
        else
            Deliver(GuildMsgLeft{});
        ui.Monkey(round + 100, 6);
        FrameBroadcastMsg(UI_MSG_VENDOR_TRANSACT_DONE, service);
    }
}

// With the sandbox's own.
class Steward : public CMerchantStage {};

TEST_F(Steward, FoundsAGuildThatHasAllItPaysFor) {
    constexpr std::u16string_view reply = u"Open the rolls.";
    ItemsGive(player, {}, 20'000);
    const uint32_t had = ItemsGetGold(player);
    Visit(FOLK_STEWARD, {}, reply);
    // No guild passes for the staff, by its name or its tag.
    for (const auto& [name, tag] : {std::pair{u"Game Masters", u"LK"}, {u"Lantern Keepers", u"GM"}})
        MsgConnSend(NetGameClientGetGameConn(), CharMsgGuildRegister{40, name, tag});
    Settle();
    EXPECT_EQ(GuildCliGetPlayerGuildId(), 0u);
    ui.Type(u"Lantern Keepers");
    ui.Find("VnGuildNameEntry/1").Find("UiCtlEdit").Click();
    ui.Type(u"LK");
    stage.Photograph("MerchantSteward");
    ui.Find("Vendor/BtnFound").Click();
    ASSERT_TRUE(stage.WaitFor([] { return GuildCliGetPlayerGuildId() != 0; }, 10));
    EXPECT_EQ(GuildCliGetName(GuildCliGetPlayerGuildId()), u"Lantern Keepers");
    EXPECT_FALSE(GuildCliGetTabard(GUILD_OWN));

    Visit(FOLK_STEWARD, {}, reply);
    ui.Find("Vendor/BtnAccept").Click();
    EXPECT_TRUE(stage.WaitFor([] { return GuildCliGetTabard(GUILD_OWN) != nullptr; }, 10));

    Visit(FOLK_STEWARD, u"Guild Hall", reply);
    ui.Find("Vendor/BtnBuy").Click();
    Settle();
    EXPECT_TRUE(ui.ShowsText(u"In the hall"));
    EXPECT_TRUE(stage.WaitFor([] { return GuildCliGet(GUILD_OWN).status >= GUILD_STATUS_HALL; }, 10));
    stage.Photograph("MerchantHallOwned");
    EXPECT_EQ(ui.Audit(), "");
    EXPECT_EQ(ItemsGetGold(player), had - 40 - 20 - ConstGuildGetServicePrice(1));

    OpenTab(u"Account Name");
    ui.Find("VnAcctNameSet/BtnAccept").Click();
    ui.Type(u"Ada Quill");
    ui.Find("VnAcctNameConfirm/2").Click();
    Settle();
    EXPECT_EQ(std::u16string_view(CharCliGetAcctNameData()->name), u"Ada Quill");

    // All that is known again in another game.
    stage.Travel(MISSION_COUNTRY);
    EXPECT_TRUE(GuildCliGetTabard(GUILD_OWN));
    EXPECT_EQ(std::u16string_view(CharCliGetAcctNameData()->name), u"Ada Quill");
    stage.Travel(MISSION_TOWN);
    Visit(FOLK_STEWARD, u"Guild Hall", reply);
    EXPECT_TRUE(ui.ShowsText(u"In the hall"));
}

}  // namespace
