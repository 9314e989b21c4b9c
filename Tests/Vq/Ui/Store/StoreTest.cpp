// The store, played by the whole client against the sandbox's shop.
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Tests/Vq/ClientStage/SlowDownloads.h"
#include "Tests/Vq/Ui/Store/StoreStage.h"
#include "Vq/Ui/Controls/UiCtlBtn.h"

#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Sound/SndState.h"
#include "Engine/Text/Assets.h"
#include "Vq/Ui/Common/UiLanguage.h"
#include "Vq/Ui/Controls/UiCtlEdit.h"
#include "Vq/Ui/Dialog/UiErrorTables.h"
#include "Vq/Ui/Pregame/Slots/UiSlotOrder.h"
#include "Vq/Ui/Store/Art/StoreBanners.h"
#include "Vq/Ui/Store/Art/StoreMusic.h"
#include "Vq/Ui/Store/StorePages.h"

namespace {

constexpr ENetError TRY_AGAIN{UI_ERROR_CODE_TRY_AGAIN};

struct Store : testing::Test, StoreStage {
    void OpenWithSlotAtCheckout() {
        Open();
        Put(STORE_ITEM_CHARACTER_SLOT);
        GoToCheckout();
    }
    void TypeQuantity(std::string_view list, std::u16string_view digits) {
        ui.Find(list).Find("StoreCartLine/1/0").Click();
        ui.Key(KEY_END);
        for (int digit = 0; digit < 3; ++digit) ui.Key(KEY_BACKSPACE);
        ui.Type(digits);
    }
    bool Says(std::string_view path, std::u16string_view words) {
        return ui.Find(path).GetText().find(words) != std::u16string::npos;
    }
    void ExpectBackAtSelection() {
        Rest();
        EXPECT_FALSE(GetFrame());
        EXPECT_TRUE(ui.Shows("CharDelete"));
    }
};

TEST_F(Store, ASlotAndARenameAreBoughtAndUsed) {
    Open();
    ASSERT_EQ(UiSlotsGetCount(), 2u);
    Press("StoreStartHeader");
    Put(STORE_ITEM_CHARACTER_SLOT);
    Put(STORE_ITEM_RENAME);
    GoToCheckout();
    EXPECT_FALSE(Says("Checkout/StoreTotals", u"crowns"));
    Press(TEXT_STORE_BUY);
    EXPECT_TRUE(Says("Confirm", u"70001"));
    EXPECT_TRUE(Says("Confirm", u"19.98 crowns"));
    Press(TEXT_STORE_DONE);
    ExpectBackAtSelection();

    Press("CharRename");
    ui.Type(u"Ada Thorn");
    ui.Key(KEY_TAB);
    ui.Type(u"Ada Thorn");
    ui.Find("UiChPaidRename/8").Click();
    ui.Type(u"Ada Quill");
    ui.Key(KEY_RETURN);
    Press(TEXT_YES);
    EXPECT_TRUE(accounts.FindCharacter(u"Ada Thorn"));
    Card(2).Click();
    Rest();
    EXPECT_TRUE(FrameIsEnabled(ui.Find("CharCreateNoChar")));
}

TEST_F(Store, WithItsOwnFilterTheListsAreEmpty) {
    Open({.offerFlags = STORE_OFFER_STORAGE}, nullptr);
    EXPECT_FALSE(ui.Shows("StoreItemTile"));
    Press("StoreStartHeader");
    EXPECT_FALSE(ui.Shows("StoreItemTile") || ui.Shows("StoreItemStrip") || ui.Shows("StoreDetails"));
    EXPECT_EQ(ui.Audit(), "");
    // The banner still leads to its item, in that item's category.
    Press("Logo");
    Press("StorePromoBanner");
    EXPECT_EQ(FrameBroadcastMsg(STORE_MSG_GET_CATEGORY), STORE_CATEGORY_EXTRAS);
    Press(TEXT_STORE_ADD);
    EXPECT_EQ(StoreGetCart().GetQuantity(STORE_ITEM_STORAGE_PANE), 1u);
}

TEST_F(Store, AChapterTakesItsAddOnAlongAndAnEmptyCartLeavesTheCheckout) {
    Open();
    Show(STORE_ITEM_SKILLS_2);
    EXPECT_EQ(ui.Find("StoreDetails/2").GetText(), u"You need the second chapter first");
    Put(STORE_ITEM_CHAPTER_2);
    Put(STORE_ITEM_SKILLS_2);
    GoToCheckout();
    // A press on a page that is fading away may still come.
    FrameBroadcastMsg(STORE_MSG_SET_CATEGORY, STORE_CATEGORY_EXTRAS);
    Press("Checkout/CtlFrameList/0/0");
    EXPECT_TRUE(StoreGetCart().IsEmpty());
    EXPECT_TRUE(ui.Shows("StoreDetails/2"));
    EXPECT_FALSE(FrameIsEnabled(ui.Find("NavBar/1")) || ui.Shows("StoreCartList"));
}

TEST_F(Store, TypedQuantitiesAreCutAndLeavingAsksFirst) {
    shop.soldOut = {StoreCatalogGetProductId(STORE_ITEM_RENAME)};
    Open();
    Show(STORE_ITEM_RENAME);
    EXPECT_TRUE(ui.ShowsText(TEXT_STORE_NOT_AVAILABLE));
    EXPECT_FALSE(FrameIsEnabled(ui.Find("StoreDetails/0")) || ui.Shows("StoreDetails/3"));

    Put(STORE_ITEM_CHARACTER_SLOT);
    TypeQuantity("NavBar", u"0");
    EXPECT_FALSE(FrameIsEnabled(ui.Find("NavBar/3/1")));
    TypeQuantity("NavBar", u"9<9");
    EXPECT_EQ(CtlEditGetText(ui.Find("StoreCartLine/1")), u"26");
    EXPECT_TRUE(FrameIsEnabled(ui.Find("NavBar/3/1")));

    Press("NavBar/2");
    Press(TEXT_NO);
    EXPECT_FALSE(StoreGetCart().IsEmpty());
    Press("NavBar/2");
    Press(TEXT_YES);
    ExpectBackAtSelection();
}

TEST_F(Store, ALanguageSwapsRegionalEntries) {
    Change([](Account& own) { own.territory = TERRITORY_EUROPE; });
    client.sandbox->auth->territory = TERRITORY_EUROPE;
    Open();
    const uint32_t english = STORE_ITEM_CHAPTER_2 + 1, german = STORE_ITEM_CHAPTER_2 + 4;
    Put(english);
    const auto& shown = ui.Spy(STORE_MSG_ITEM_SHOW_DETAILS);
    ASSERT_EQ(UiLanguageSet(TEXT_LANGUAGE_GERMAN, LANGUAGE_USE_TEXT), UI_LANGUAGE_ALLOWED);
    Rest();
    EXPECT_TRUE(std::ranges::equal(StoreGetCart().GetEntries(), std::array{StoreCartEntry{german, 1}}));
    EXPECT_EQ(shown, std::vector{german});
    EXPECT_TRUE(ui.Shows(StrPrintf("StoreItemStrip/CtlFrameList/%u", german)));
    EXPECT_EQ(ui.Audit(), "");
    Press("StoreCartLine/0");
    EXPECT_TRUE(StoreGetCart().IsEmpty());
}

TEST_F(Store, LinksOpenOnlyTheirOwnPagesAndAskFirst) {
    Open();
    Show(STORE_ITEM_RENAME);
    const auto follow = [&](uint32_t link) {
        FrameNotify(ui.Find("StoreDetails/6"), CTL_TEXTML_NOTIFY_LINK, {link, false});
        return ui.Shows("UiQuestion");
    };
    EXPECT_FALSE(follow(0) || follow(4));
    EXPECT_TRUE(follow(2));
    EXPECT_TRUE(client.openedAddresses.empty());
}

TEST_F(Store, AShopThatFailsToOpenIsRetriedOrLeft) {
    shop.openingRefusals = {TRY_AGAIN};
    shop.catalogRefusals = {TRY_AGAIN};
    Open();
    Press(TEXT_OK);
    Press(TEXT_OK);
    EXPECT_TRUE(ui.Shows("StartPage"));
    Press("NavBar/2");

    const std::function<void()> faults[] = {
        [&] { shop.openingRefusals = {NET_ERR_BAD_LOGIN}; },
        [&] { shop.openingRefusals = {NET_ERR_SERVER_BUSY}; },
        [&] { line.Lie([](NetShopCatalog& catalog) {
                  catalog.items.Add({31, {1, -1, 1, 1}});
              }); },
        [&] { line.Lie([](NetShopCatalog& catalog) { catalog.discount = NET_SHOP_DISCOUNTS; }); },
    };
    for (const auto& fault : faults) {
        fault();
        Open();
        EXPECT_FALSE(ui.Shows("StartPage"));
        Press(TEXT_OK);
        ExpectBackAtSelection();
    }
    ui.ForgiveErrors("NetShopCatalog");

    line.lie = nullptr;
    line.Stall(6'000);
    Open();
    ui.Wait(1);
    Press(TEXT_CANCEL);
    ExpectBackAtSelection();
}

TEST_F(Store, ARefusedOrderShowsOneBoxAndIsSentAgainOnlyOnRequest) {
    OpenWithSlotAtCheckout();
    shop.checkoutRefusals = {NET_ERR_TRANSACTION_IN_PROGRESS, TRY_AGAIN, TRY_AGAIN};
    Press(TEXT_STORE_BUY);
    Press(TEXT_OK);
    Press(TEXT_STORE_BUY);
    Press(TEXT_CANCEL);
    EXPECT_EQ(shop.checkoutRefusals.size(), 1u);
    TypeQuantity("Checkout", u"2");
    Press(TEXT_STORE_BUY);
    EXPECT_EQ(Count(STORE_ITEM_CHARACTER_SLOT), 0u);
    Press(TEXT_OK);
    EXPECT_EQ(Count(STORE_ITEM_CHARACTER_SLOT), 2u);

    Press(TEXT_STORE_GO_ON);
    EXPECT_TRUE(ui.Shows("StartPage") && StoreGetCart().IsEmpty());
    EXPECT_EQ(StoreGetCart().GetLimit(STORE_ITEM_CHARACTER_SLOT), 24u);
}

TEST_F(Store, ADoubleClickAndEnterBuyOnce) {
    OpenWithSlotAtCheckout();
    line.delayMs = 800;
    ui.FindText(TEXT_STORE_BUY).Click();
    ui.MouseDown(MOUSE_LEFT);
    ui.MouseUp(MOUSE_LEFT);
    ui.Key(KEY_RETURN);
    EXPECT_TRUE(ui.ShowsText(TEXT_STORE_ORDERING));
    EXPECT_EQ(ui.Audit(), "");
    Rest();
    ui.Key(KEY_RETURN);
    Rest();
    EXPECT_EQ(Count(STORE_ITEM_CHARACTER_SLOT), 1u);
}

TEST_F(Store, ALostAnswerIsCalledUnknownAndNothingIsSentAgain) {
    OpenWithSlotAtCheckout();
    line.cutAfterMessagesOut = 0;
    Press(TEXT_STORE_BUY);
    EXPECT_TRUE(Says("UiMsgBox", u"unknown whether"));
    Press(TEXT_OK);
    for (int wait = 0; wait < 5; ++wait) Rest();
    EXPECT_EQ(Count(STORE_ITEM_CHARACTER_SLOT), 1u);
    EXPECT_EQ(UiSlotsGetCount(), 3u);

    line.Stall(35'000);
    Press(TEXT_STORE_BUY);
    for (int wait = 0; wait < 14; ++wait) Rest();
    EXPECT_TRUE(Says("UiMsgBox", u"unknown whether"));
    Press(TEXT_OK);
    EXPECT_LE(Count(STORE_ITEM_CHARACTER_SLOT), 2u);

    // A checkout that is left standing gives up in the end.
    for (int second = 0; second < 600; ++second) ui.Step(1000);
    Press(TEXT_OK);
    ExpectBackAtSelection();
    ui.ForgiveErrors("the peer is silent");
}

TEST_F(Store, AReceiptThatMakesNoSenseIsStillAReceipt) {
    OpenWithSlotAtCheckout();
    line.Lie([](NetShopCheckoutResult& receipt) { receipt.amounts[0] = NAN; });
    Press(TEXT_STORE_BUY);
    EXPECT_TRUE(Says("Confirm", u"70001"));
    EXPECT_FALSE(Says("Confirm", u"crowns"));
    EXPECT_EQ(ui.Audit(), "");
}

TEST_F(Store, TheShopChecksOrdersItself) {
    LogIn();
    const auto order = [&](std::initializer_list<StoreCartEntry> entries) {
        TArray<NetShopLine> lines;
        for (const auto [item, quantity] : entries)
            lines.Add({item < STORE_ENTRIES ? StoreCatalogGetProductId(item) : item, quantity});
        std::optional<ENetError> result;
        const EventHandler handler = EventRegister(
            NET_EVENT_SHOP_CHECKOUT, [&](const NetShopCheckoutResult& answer) { result = answer.result; });
        NetGameClientShopCheckout(lines);
        ui.WaitFor([&] { return result.has_value(); });
        return result == NET_SUCCESS;
    };
    EXPECT_FALSE(order({}) || order({{1000, 1}}) || order({{STORE_ITEM_CHAPTER_1, 1}}));
    EXPECT_FALSE(order({{STORE_ITEM_RENAME, 1}, {STORE_ITEM_SKILLS_2, 1}}));
    EXPECT_FALSE(order({{STORE_ITEM_RENAME, ~0u}}) ||
                 order({{STORE_ITEM_RENAME, 200}, {STORE_ITEM_RENAME, 200}}));
    EXPECT_EQ(Count(STORE_ITEM_RENAME), 0u);
    EXPECT_TRUE(order({{STORE_ITEM_SKILLS_2, 1}, {STORE_ITEM_RENAME, 0}, {STORE_ITEM_CHAPTER_2, 1}}));
    EXPECT_FALSE(order({{STORE_ITEM_CHAPTER_2, 1}}));
    EXPECT_EQ(UiSlotsGetCount(), 4u);
}

TEST_F(Store, EveryEntryAndBannerPassesTheAudit) {
    ui.Resize({800, 600});
    Open();
    // The store builds its page anew for another language.
    const auto audit = [&] {
        const std::string faults = ui.Audit();
        Rest();
        return faults;
    };
    for (uint32_t item = 0; item < STORE_ENTRIES; ++item) {
        Show(item);
        EXPECT_EQ(audit(), "") << "item " << item;
        if (ConstStoreGet(item).display != STORE_DISPLAY_SKILL_PACK) continue;
        OpenSkills();
        FrameClose(ui.Find("StoreSkillList"));
        EXPECT_FALSE(ui.Shows("StoreSkillList") || CtlBtnIsChecked(ui.Find("StoreDetails/7")));
        OpenSkills();
        EXPECT_EQ(audit(), "") << "the skills of item " << item;
    }
    for (uint32_t kind = 0; kind < std::size(STORE_BANNERS); ++kind) {
        const FrameId banner = ui.Open(StorePromoBannerProc(kind), {0, 200, FrameGetScreenSize().x, 456});
        EXPECT_EQ(ui.Audit(), "") << "banner " << kind;
        FrameDestroy(banner);
    }
}

TEST_F(Store, EveryCurrencyIsShownAndCharged) {
    const std::u16string_view shown[] = {u"8,99 florins5.99 marks", u"9.99 crowns", u"8,99 florins",
                                         u"5.99 marks"};
    ui.LateTexts();
    for (uint8_t currency = 0; currency < NET_SHOP_CURRENCIES; ++currency) {
        shop.currency = currency;
        Open({.showsPromotion = true});
        EXPECT_EQ(ui.Audit(), "");
        Put(STORE_ITEM_RENAME);
        EXPECT_EQ(ui.Find("StoreDetails/3").GetText(), shown[currency]);
        EXPECT_EQ(ui.Audit(), "");
        GoToCheckout();
        EXPECT_EQ(ui.Audit(), "");
        Press(TEXT_STORE_BUY);
        EXPECT_TRUE(Says("Confirm", shown[std::max<uint8_t>(currency, STORE_CURRENCY_CROWNS)]));
        EXPECT_EQ(ui.Audit(), "");
        Press(TEXT_STORE_DONE);
    }
}

TEST_F(Store, AChapterBringsItsMusicUntilTheStoreCloses) {
    Open();
    for (const uint32_t item : {STORE_ITEM_CHAPTER_2, STORE_ITEM_SEQUEL_SET}) {
        Show(item);
        EXPECT_EQ(SndGetVariable(SND_KEY_EVENT_ARGUMENT), STORE_MUSIC_CHAPTER_2);
    }
    Press("NavBar/2");
    EXPECT_EQ(SndGetVariable(SND_KEY_EVENT_ARGUMENT), STORE_MUSIC_USUAL);
}

TEST_F(Store, ItFitsInGermanAndClosesWhenTheGameIsLeft) {
    ui.Resize({800, 600});
    shop.currency = STORE_CURRENCY_UNSETTLED;
    LogIn();
    ASSERT_EQ(UiLanguageSet(TEXT_LANGUAGE_GERMAN, LANGUAGE_USE_TEXT), UI_LANGUAGE_ALLOWED);
    const std::function<void()> steps[] = {
        [&] { Open({.offerFlags = STORE_OFFER_ROOM, .showsPromotion = true}); },
        [&] { Press("Promo/5"); },
        [&] { Show(STORE_ITEM_SKILLS_2); },
        [&] { Put(STORE_ITEM_RENAME); },
        [&] { GoToCheckout(); },
        [&] { Press(TEXT_STORE_BUY); }};
    for (const auto& step : steps) {
        step();
        EXPECT_EQ(ui.Audit(), "");
    }
    FrameBroadcastMsg(UI_MSG_GAME_LEAVE);
    Rest();
    EXPECT_FALSE(GetFrame());
}

TEST_F(Store, TheGamepadReachesTheBars) {
    Open();
    ui.Find("StoreStartHeader").ReachByPad();
    Show(STORE_ITEM_RENAME);
    for (const char* path : {"StoreDetails/0", "BtnShopPrev", "Categories/1", "NavBar/2"})
        ui.Find(path).ReachByPad();
}

TEST_F(Store, ALanguageThatItLacksGivesWayWhileItIsOpen) {
    LogIn();
    ASSERT_EQ(UiLanguageSet(TEXT_LANGUAGE_CHINESE_TRADITIONAL, LANGUAGE_USE_TEXT), UI_LANGUAGE_ALLOWED);
    Open();
    EXPECT_NE(UiLanguageGetEffective(LANGUAGE_USE_TEXT), TEXT_LANGUAGE_CHINESE_TRADITIONAL);
    Press(TEXT_OK);
    Press("NavBar/2");
    EXPECT_EQ(UiLanguageGetEffective(LANGUAGE_USE_TEXT), TEXT_LANGUAGE_CHINESE_TRADITIONAL);
}

TEST_F(Store, NoPictureIsDrawnBeforeItHasBeenDownloaded) {
    LogIn();
    CSlowDownloads downloads;
    const auto deliver = [&] {
        EXPECT_EQ(ui.Audit(), "");
        downloads.Deliver();
        Rest();
    };
    Open({.showsPromotion = true});
    EXPECT_FALSE(ui.Shows("Promo"));
    deliver();
    Press("Promo/5");
    Show(STORE_ITEM_SKILLS_2);
    EXPECT_FALSE(ui.Shows("StoreDetails/6/0"));
    deliver();
    EXPECT_TRUE(ui.Shows("StoreDetails/6/0"));
    OpenSkills();
    deliver();
    deliver();
}

TEST_F(Store, SurvivesAMonkey) {
    for (uint32_t seed = 1; seed <= 12; ++seed) {
        if (!GetFrame()) Open();
        Show(seed * 37 % STORE_ENTRIES);
        if (StoreGetCart().CanAdd(STORE_ITEM_RENAME) == STORE_AVAILABLE)
            StoreGetCart().Add(STORE_ITEM_RENAME);
        if (seed % 3 == 0) FrameNotify(FrameFindChild(GetFrame(), u"NavBar"), STORE_NAV_NOTIFY_CHECKOUT);
        // The monkey stops when it has left the store.
        for (uint32_t turn = 0; turn < 300 && GetFrame() && !ui.Shows("CharDelete"); ++turn)
            ui.Monkey(seed * 1000 + turn, 1);
        Rest();
    }
}

}  // namespace
