// The four kinds of books, as the sandbox's elder lends them.
#include <bit>

#include "Engine/Controls/Scroll/CtlView.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Sandbox/Server/Items/Owner.h"
#include "Sandbox/Server/World/Words.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Game/Book/Assets.h"

namespace {

class Books : public testing::Test {
protected:
    bool IsOpen() const { return bool(stage.GetChild(CONTROL_BOOK)); }
    ItemId FindOwn(ESundry sundry) {
        for (const Bag& bag : OwnerGet(player).bags)
            for (const Held& held : bag.slots)
                if (held && held.ware.Is(sundry)) return held.id;
        return 0;
    }
    ItemId Lend(ESundry sundry) {
        EXPECT_TRUE(ItemsOpenBook(player, sundry));
        stage.Wait(0.3f);
        EXPECT_TRUE(IsOpen());
        return FindOwn(sundry);
    }
    // In the satchel, which must be open.
    UiTarget GetPlace(ItemId item) {
        const std::span<const ItemId> items = ItemCliBagGetItems(0);
        const auto slot = static_cast<uint32_t>(std::ranges::find(items, item) - items.begin());
        return {ui, FrameGetChild(ui.Find("InvBag"), 2 + slot)};
    }
    void FillBags() {
        const Ware lens = WareOfSundry(SUNDRY_LENS);
        while (OwnerGet(player).FindFree(lens)) ItemsGive(player, {lens});
        stage.Wait(0.3f);
    }
    std::u16string Title(TextId text) { return ui.Decode(TextEncodeId(text)); }

    CPlayStage stage;
    UiTest& ui = stage.ui;
    CPlayer& player = stage.client.GetPlayer();
};

TEST_F(Books, AStoryIsTurnedReadAndTakenApart) {
    const ItemId book = Lend(SUNDRY_TALE);
    stage.Photograph("BookContents");
    ui.FindText(TEXT_TALE_FIRST + 2).Click();
    if (getenv("TESSARINE_PICTURES")) ui.Step(60);
    stage.Photograph("BookTurning");
    stage.Wait(1);
    const std::u16string firstWords = ui.Decode(TextEncodeId(TEXT_TALE_FIRST + 3)).substr(0, 20);
    EXPECT_TRUE(ui.Find("BkText").GetText().starts_with(firstWords));
    stage.Photograph("BookPage");

    ui.FindText(TEXT_BOOK_TAKE_PAGE).Click();
    stage.Wait(0.5f);
    EXPECT_FALSE(ItemCliGetBookPageMask(book) & 2);
    EXPECT_TRUE(ui.ShowsText(Title(TEXT_BOOK_PAGE_MISSING)));
    stage.Photograph("BookMissing");
    // It takes no page that is dropped on it, and lets none fall to the ground.
    stage.Command(CONST_KEY_BACKPACK);
    GetPlace(FindOwn(SUNDRY_PAGE)).DragTo(UiTarget(ui, stage.GetChild(CONTROL_BOOK)));
    stage.Wait(0.5f);
    EXPECT_TRUE(FindOwn(SUNDRY_PAGE));
    ui.Find("BkPageRight/6").Click();
    stage.Wait(0.5f);
    EXPECT_TRUE(ItemCliGetBookPageMask(book) & 2);
    EXPECT_FALSE(FindOwn(SUNDRY_PAGE));

    // A page that finds no room stays.
    FillBags();
    ui.FindText(TEXT_BOOK_TAKE_PAGE).Click();
    stage.Wait(0.5f);
    EXPECT_TRUE(ItemCliGetBookPageMask(book) & 2);

    OwnerChange(player, [&](Belongings& mine) {
        *mine.Find(book) = {};
        return OWNER_DONE;
    });
    stage.Wait(0.3f);
    EXPECT_FALSE(IsOpen());
}

TEST_F(Books, ALongPageScrollsToItsEndAndTheNextBeginsAtItsTop) {
    Lend(SUNDRY_TALE);
    for (const uint32_t page : {0u, 1u}) {
        CodedWords words = Words(TEXT_TALE_FIRST + 3 + 2 * page);
        for (const uint32_t more : {5u, 11u}) words = words + Words(TEXT_TALE_FIRST + more);
        MsgConnSend(player, ItemMsgBookPage{ITEM_BOOK_TALE, page, Words(TEXT_TALE_FIRST), {}, words, {}});
    }
    stage.Wait(0.2f);
    ui.Find("BkStory/5").Click();
    stage.Wait(1);
    const auto getScrolled = [&] { return CtlViewGetScrollDataV(ui.Find("BkText")).position; };
    // The scroll bar's lower arrow reaches into the page's corner.
    ui.Find("BkText").At({-8, 2}).Click();
    const int32_t byArrow = getScrolled();
    EXPECT_GT(byArrow, 0);
    ui.Find("BkText").Wheel(-3);
    EXPECT_GT(getScrolled(), byArrow);
    ui.Find("BkStory/5").Click();
    stage.Wait(1);
    EXPECT_TRUE(ui.ShowsText(u"2"));
    EXPECT_EQ(getScrolled(), 0);
}

TEST_F(Books, TheSameBookShutsWhenItIsOpenedAgainAndOthersTakeItsPlace) {
    for (const ESundry sundry : {SUNDRY_TALE, SUNDRY_LETTER, SUNDRY_CABINET, SUNDRY_CIPHER, SUNDRY_ALMANAC}) {
        Lend(sundry);
        stage.Photograph(StrPrintf("Book%u", uint32_t(sundry)));
    }
    ItemsOpenBook(player, SUNDRY_ALMANAC);
    stage.Wait(0.3f);
    EXPECT_FALSE(IsOpen());
    Lend(SUNDRY_TALE);
    ui.Monkey(2, 300);
}

TEST_F(Books, TheCipherReadsOnePageAndGivesItBack) {
    ItemsGive(player, {WareOfPage(ITEM_BOOK_CIPHER, 0)});
    stage.Command(CONST_KEY_BACKPACK);
    const ItemId book = Lend(SUNDRY_CIPHER);
    stage.Wait(1);
    const UiTarget slot = ui.Find("BkSlot");
    GetPlace(FindOwn(SUNDRY_PAGE)).DragTo(slot);
    EXPECT_TRUE(ui.ShowsText(Title(TEXT_CIPHER_FIRST)));
    slot.DragTo(GetPlace(0));
    stage.Wait(0.3f);
    EXPECT_FALSE(ui.ShowsText(Title(TEXT_CIPHER_FIRST)));
    GetPlace(FindOwn(SUNDRY_PAGE)).DragTo(slot);
    EXPECT_TRUE(ui.ShowsText(Title(TEXT_CIPHER_FIRST + 3)));
    stage.Photograph("BookCipherChoice");
    ui.FindText(TEXT_CIPHER_FIRST + 3).Click();
    stage.Wait(3);
    EXPECT_EQ(ItemCliGetBookPageMask(book), 2u);
    stage.Photograph("BookCipherPage");

    // Without room for the page it unrolls all the same.
    FillBags();
    for (int i = 0; i < 2; ++i) {
        ui.FindText(TEXT_BOOK_TAKE_PAGE).Click();
        stage.Wait(6);
        EXPECT_EQ(ItemCliGetBookPageMask(book), 2u);
    }
}

TEST_F(Books, ThePagesOfACollectionAreDraggedOutAndIn) {
    stage.Command(CONST_KEY_BACKPACK);
    const ItemId book = Lend(SUNDRY_CABINET);
    const uint32_t before = ItemCliGetBookPageMask(book);
    UiTarget(ui, FrameGetChild(ui.Find("BkCollection/1"), 1)).DragTo(GetPlace(0));
    stage.Wait(0.3f);
    EXPECT_EQ(ItemCliGetBookPageMask(book), before & ~1u);
    GetPlace(FindOwn(SUNDRY_PAGE)).DragTo(ui.Find("BkCollection"));
    stage.Wait(0.3f);
    EXPECT_EQ(ItemCliGetBookPageMask(book), before);
    EXPECT_FALSE(FindOwn(SUNDRY_PAGE));
}

// From the contents to the last page and out, in each way that a player may have.
TEST_F(Books, AreReadToTheirEndInEachWay) {
    const std::pair<const char*, std::function<void(const UiTarget&)>> ways[] = {
        {"mouse", [](const UiTarget& target) { target.Click(); }},
        {"touch", [](const UiTarget& target) { target.Tap(); }},
        {"gamepad", [&](const UiTarget& target) {
             target.ReachByPad();
             ui.Pad(GAMEPAD_BOTTOM);
         }}};
    for (const auto& [name, press] : ways) {
        Lend(SUNDRY_ALMANAC);
        for (uint32_t page = 1; page <= 4; ++page) {
            press(ui.Find("BkStory/5"));
            stage.Wait(1);
            EXPECT_TRUE(ui.ShowsText(StrPrintf(u"%u", page))) << name;
        }
        press(ui.Find("BkStory/3"));
        stage.Wait(3);
        press(ui.FindText(TEXT_ALMANAC_FIRST));
        stage.Wait(1);
        EXPECT_TRUE(ui.ShowsText(u"1")) << name;
        press(ui.Find("BkStory/2"));
        stage.Wait(0.3f);
        EXPECT_FALSE(IsOpen()) << name;
    }
}

TEST_F(Books, NothingThatHappensToItemsBreaksThem) {
    ui.LateTexts();
    for (uint32_t round = 0; round < 30; ++round) {
        const ESundry sundry = ESundry(SUNDRY_TALE + round % 4);
        if (!IsOpen()) ItemsOpenBook(player, sundry);
        const ItemId book = FindOwn(sundry);
        if (round % 5 == 4 && book) {
            // The item becomes another kind of book, and then nothing that is known.
            const Ware other = WareOfSundry(ESundry(SUNDRY_TALE + (round + 1) % 4));
            WareDescribe(player, book, other);
            MsgConnSend(player, ItemMsgBookOpen{book, 0});
        }
        if (round % 7 == 6 && book) MsgConnSend(player, ItemMsgRemoved{INVENTORY_OWN, book});
        stage.Wait(0.1f);
        if (!IsOpen()) continue;
        const RectF window = FrameGetScreenRect(stage.GetChild(CONTROL_BOOK));
        for (uint32_t i = 1; i < 8; ++i)
            ui.ClickAt({window.x0 + window.Width() * static_cast<float>(round * i % 13) / 13,
                        window.y0 + window.Height() * static_cast<float>(round * i % 11) / 11});
        const std::string faults = ui.Audit();
        EXPECT_EQ(faults.find("/Book"), std::string::npos) << faults;
    }
    ui.ForgiveErrors("Item");
}

// Whatever the player asks for meanwhile, and when the answer is lost with the line.
TEST(BookLine, LosesAndDoublesNoPage) {
    Character ada;
    CPlayStage stage(
        {.makeCharacter = [&](CClientStage& client) { return ada = client.MakeCharacter(u"Ada Quill"); }});
    UiTest& ui = stage.ui;
    const auto countPages = [&] {
        CPlayer& player = stage.client.GetPlayer();
        uint32_t count = 0;
        for (const Bag& bag : OwnerGet(player).bags)
            for (const Held& held : bag.slots)
                if (held && held.ware.Is(SUNDRY_TALE))
                    count += static_cast<uint32_t>(std::popcount(held.ware.amount));
        for (const Ware& page : WareListPages()) count += ItemsCount(player, page);
        return count;
    };
    const auto openPage = [&] {
        ItemsOpenBook(stage.client.GetPlayer(), SUNDRY_TALE);
        stage.Wait(1);
        ui.FindText(TEXT_TALE_FIRST + 2).Click();
        stage.Wait(2);
    };
    openPage();
    const uint32_t pages = countPages();
    CBadLine& line = stage.client.sandbox->game->GetLine();
    line.delayMs = 300;
    for (int i = 0; i < 2; ++i) {
        const auto hurry = [&](Coord2f point) {
            for (int press = 0; press < 3; ++press) ui.ClickAt(point);
        };
        hurry(ui.FindText(TEXT_BOOK_TAKE_PAGE).GetPoint());
        stage.Wait(1.5f);
        hurry(ui.Find("BkPageRight/6").GetPoint());
        stage.Wait(1.5f);
        EXPECT_EQ(countPages(), pages);
    }
    line.delayMs = 0;
    line.cutAfterMessagesOut = 0;
    ui.FindText(TEXT_BOOK_TAKE_PAGE).Click();
    stage.Wait(2);
    EXPECT_FALSE(ui.Shows("BkStory"));
    stage.client.BeginPlay(ada, MISSION_TOWN);
    stage.client.WaitForGame();
    EXPECT_EQ(countPages(), pages);
}

}  // namespace
