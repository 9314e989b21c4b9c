// Equipment for matches, made by the sandbox's character who may.
#include <sstream>

#include "Engine/Controls/Page/CtlPage.h"
#include "Engine/Dialog/DlgMsg.h"
#include "Sandbox/Server/Fight/Companions.h"
#include "Sandbox/Server/Items/Items.h"
#include "Sandbox/Server/Social/Unlocks.h"
#include "Sandbox/Server/Welcome/Welcome.h"
#include "Tests/Vq/Ui/Game/Fixture/Items.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Const/ConstItemPvp.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Ui/Game/Controls/GmListReveal.h"
#include "Vq/Ui/Game/Panels/GmInventoryMsg.h"
#include "Vq/Ui/Game/Panels/GmRosterMsg.h"
#include "Vq/Ui/Game/PvpItem/Assets.h"
#include "Vq/Ui/Game/PvpItem/PvpItemOffer.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

namespace {

class PvpItems : public testing::Test {
protected:
    static Character Prepare(CClientStage& client) {
        ASSERT(WelcomePrepare(*client.sandbox->auth, CSecret(NET_STAGE_PASSWORD)));
        return *client.sandbox->accounts->FindCharacter(u"Vesna Spar");
    }

    template <class Row>
    static uint32_t Find(const Row& (*get)(uint32_t), bool (*isIt)(const Row&)) {
        uint32_t row = 1;
        while (!isIt(get(row))) ++row;
        return row;
    }
    void ShowPage(EPvpItemPage page) {
        UiTarget(ui, FrameGetChild(ui.Find("PvpItemCreate/3"), ~uint32_t{page})).Click();
    }
    // A row of the shown page's lists.
    UiTarget FindRow(uint32_t list, uint32_t row) {
        const FrameId pages = ui.Find("PvpItemCreate/3"),
                      view = FrameGetChild(CtlPageGetPage(pages, *CtlPageGetCurrent(pages)), list);
        GmListReveal(view, row);
        ui.Step();
        return {ui, CtlFrameListGetItemFrameId(view, row)};
    }
    void Create() {
        ui.FindText(TEXT_PVP_ITEM_CREATE).Click();
        stage.Wait(0.4f);
    }
    std::string Audit() {
        std::istringstream all(ui.Audit());
        std::string faults;
        for (std::string line; std::getline(all, line);)
            if (line.find("PvpItem") != line.npos) faults += line + '\n';
        return faults;
    }

    CPlayStage stage{{.makeCharacter = Prepare}};
    UiTest& ui = stage.ui;
    CPlayer& player = stage.client.GetPlayer();
};
constexpr uint32_t PIECES = 2, SUFFIXES = 4;

}  // namespace

TEST_F(PvpItems, AreMadeForTheBodyOrTheBagsWithUnlockedUpgrades) {
    // Any sword, and one upgrade for its hilt.
    const uint32_t sword = Find<ItemPvpItem>(
        ConstItemPvpGetItem, [](const ItemPvpItem& row) { return row.type == ITEM_TYPE_SWORD; });
    const uint32_t hilt = Find<ItemPvpUnlock>(ConstItemPvpGetUnlock, [](const ItemPvpUnlock& row) {
        return row.targetType == ITEM_TYPE_SWORD && row.flags & ITEM_FLAG_SUFFIX;
    });
    const auto fits = [](EItemType type, EItemType target) {
        return std::ranges::any_of(
            PvpItemListUpgrades(ITEM_FLAGS_UPGRADED, type, CHAR_PROFESSION_MASON),
            [&](uint32_t row) { return ConstItemPvpGetUnlock(row).targetType == target; });
    };
    EXPECT_TRUE(fits(ITEM_TYPE_CHEST, ITEM_TYPE_ANY_ARMOR) && !fits(ITEM_TYPE_CHEST, ITEM_TYPE_SWORD));
    EXPECT_TRUE(fits(ITEM_TYPE_NONE, ITEM_TYPE_ANY_ARMOR) && fits(ITEM_TYPE_NONE, ITEM_TYPE_SWORD));

    stage.Command(CONST_KEY_PANEL_PVP_EQUIPMENT);
    stage.Wait(0.4f);
    EXPECT_EQ(Audit(), "");
    stage.Photograph("PvpItems");

    ShowPage(PVP_ITEM_PAGE_ONE_HANDED);
    FindRow(PIECES, sword).Click();
    EXPECT_FALSE(FrameIsEnabled(FindRow(SUFFIXES, hilt)));
    ASSERT_TRUE(UnlockGrant(player, UNLOCK_UPGRADE, hilt));
    stage.Wait(0.3f);
    FindRow(SUFFIXES, hilt).Click();
    stage.Photograph("PvpItemsUpgrade");
    EXPECT_EQ(Audit(), "");

    // Two clicks make one, and the answer shows what he then wears.
    const UiTarget create = ui.FindText(TEXT_PVP_ITEM_CREATE);
    create.Click();
    EXPECT_FALSE(FrameIsEnabled(create));
    stage.Wait(0.4f);
    EXPECT_TRUE(FrameIsEnabled(create));
    const Ware made = ItemsGetWorn(stage.GetOwn())[ITEM_EQUIP_PRIMARY_HAND];
    EXPECT_EQ(made.row, sword);
    EXPECT_EQ(made.upgrades[1], hilt);

    // What is worn already gets none of it.
    FindRow(PIECES, 0).Click();
    FindRow(SUFFIXES, 0).Click();
    Create();
    EXPECT_EQ(ItemsGetWorn(stage.GetOwn())[ITEM_EQUIP_PRIMARY_HAND].row, sword);
    EXPECT_EQ(ItemsGetWorn(stage.GetOwn())[ITEM_EQUIP_PRIMARY_HAND].upgrades[1], 0);

    ShowPage(PVP_ITEM_PAGE_HEAD);
    FindRow(PIECES, PvpItemListPieces(PVP_ITEM_PAGE_HEAD, CharCliAgentGetControlled()).Top()).Click();
    const ItemId helm = GetWorn(ITEM_EQUIP_HELM);
    const uint32_t carried = ItemCliBagGetItemCount(0);
    ui.FindText(TEXT_PVP_ITEM_EQUIP).Click();
    Create();
    EXPECT_EQ(GetWorn(ITEM_EQUIP_HELM), helm);
    EXPECT_EQ(ItemCliBagGetItemCount(0), carried + 1);
    stage.Photograph("PvpItemsHead");
}

TEST_F(PvpItems, AreOfferedInTheInventoryAndSoAreTemplates) {
    stage.Command(CONST_KEY_PANEL_INVENTORY);
    EXPECT_TRUE(ui.Shows("Inventory/SaveLoad"));
    EXPECT_EQ(ui.Audit(), "");
    stage.Photograph("InventoryForMatches");
    ui.Find("Inventory/PvpItem").Click();
    EXPECT_TRUE(stage.GetDialog(DLG_PVP_ITEM_CREATE));
}

TEST_F(PvpItems, ReplaceWhatWasNotMadeForMatchesOnlyAfterAQuestion) {
    CharCliHeroAdd(COMPANION_FIRST_HERO);
    ASSERT_TRUE(stage.WaitFor([] { return !PartyCliGetHeroes(PARTY_OWN).empty(); }));
    CActor& hero = *CompanionsOf(player)[0];
    stage.Command(CONST_KEY_PANEL_PVP_EQUIPMENT);
    FrameSendMsg(ui.Find("GmPosseRoster"), HERO_ROSTER_MSG_SET_AGENT, hero.agent);
    stage.Wait(0.4f);
    const Ware before = ItemsGetWorn(hero)[ITEM_EQUIP_PRIMARY_HAND];
    ASSERT_NE(before.kind, WARE_PVP);
    const EPvpItemPage page = PvpItemFindPage(WareGetData(before).type);
    const uint32_t piece = PvpItemListPieces(page, hero.agent)[0];
    // The loadout is somebody else's, so what is chosen stays.
    FindRow(PIECES, piece).Click();
    FrameBroadcastMsg(UI_MSG_PVP_LOADOUT, ItemCliGetPlayerInventoryId());
    EXPECT_FALSE(ui.ShowsText(TEXT_PVP_ITEM_EQUIP));
    Create();
    EXPECT_TRUE(ItemsGetWorn(hero)[ITEM_EQUIP_PRIMARY_HAND] == before);
    stage.Photograph("PvpItemsQuestion");
    ui.Find("UiQuestion").Find(StrPrintf("%u", DLG_MSG_YES)).Click();
    stage.Wait(0.4f);
    EXPECT_EQ(ItemsGetWorn(hero)[ITEM_EQUIP_PRIMARY_HAND].row, piece);

    // What heroes wear isn't made again, but they can get something else.
    ShowPage(PVP_ITEM_PAGE_CHEST);
    EXPECT_FALSE(FrameIsEnabled(FindRow(PIECES, 0)));
    const uint32_t coat = PvpItemListPieces(PVP_ITEM_PAGE_CHEST, hero.agent)[0];
    FindRow(PIECES, coat).Click();
    Create();
    EXPECT_EQ(ItemsGetWorn(hero)[ITEM_EQUIP_CHEST].row, coat);
}

TEST_F(PvpItems, StandAnythingOnAnyScreen) {
    ui.LateTexts();
    ui.Resize({800, 600});
    stage.Command(CONST_KEY_PANEL_PVP_EQUIPMENT);
    ui.SetLanguage(TEXT_LANGUAGE_GERMAN);
    stage.Wait(0.4f);
    EXPECT_EQ(Audit(), "");
    stage.Photograph("PvpItemsSmall");
    ui.Monkey(3, 300);
}
