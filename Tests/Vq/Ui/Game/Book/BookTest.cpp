// The four kinds of books, as the sandbox's elder lends them.
#include <bit>

#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Sandbox/Server/Items/Owner.h"
#include "Sandbox/Server/World/Words.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Game/Book/Assets.h"
#include "Vq/Ui/Game/Panels/GmDragMsg.h"

namespace {

class Books : public testing::Test {
protected:
    bool IsOpen() const { return bool(stage.GetChild(CONTROL_BOOK)); }
    ItemId FindOwn(ESundry sundry) {
        for (const Sack& sack : OwnerGet(player).sacks)
            for (const Held& held : sack.slots)
                if (held && held.ware.Is(sundry)) return held.id;
        return 0;
    }
    ItemId Lend(ESundry sundry) {
        EXPECT_TRUE(ItemsOpenBook(player, sundry));
        stage.Wait(0.3f);
        EXPECT_TRUE(IsOpen());
        return FindOwn(sundry);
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
    ui.Find("BkPageRight/6").Click();
    stage.Wait(0.5f);
    EXPECT_TRUE(ItemCliGetBookPageMask(book) & 2);
    EXPECT_EQ(ItemsCount(player, WareOfPage(ITEM_BOOK_TALE, 1)), 0u);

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
    const ItemId book = Lend(SUNDRY_CIPHER);
    stage.Wait(1);
    const ItemId page = FindOwn(SUNDRY_PAGE);
    FrameBeginDrag(stage.GetChild(CONTROL_WEAPON_BAR), MOUSE_LEFT, FRAME_DRAG_UNTIL_PRESS, MOUSE_OP_DRAG_ITEM,
                   page);
    const Coord2f slot = ui.Find("BkSlot").GetPoint();
    ui.MouseMove(slot);
    ui.ClickAt(slot);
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

TEST_F(Books, ACollectionTakesWhatIsDroppedOnIt) {
    const ItemId book = Lend(SUNDRY_CABINET);
    const uint32_t before = ItemCliGetBookPageMask(book);
    ItemsGive(player, {WareOfPage(ITEM_BOOK_CABINET, 1)});
    stage.Wait(0.3f);
    FrameBeginDrag(stage.GetChild(CONTROL_WEAPON_BAR), MOUSE_LEFT, FRAME_DRAG_UNTIL_PRESS, MOUSE_OP_DRAG_ITEM,
                   FindOwn(SUNDRY_PAGE));
    const Coord2f tray = ui.Find("BkCollection").GetPoint();
    ui.MouseMove(tray);
    ui.ClickAt(tray);
    stage.Wait(0.5f);
    EXPECT_EQ(ItemCliGetBookPageMask(book), before | 2);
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
        stage.Wait(1.5f);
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
            // It becomes another kind of book, and then nothing that is known.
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
        for (const Sack& sack : OwnerGet(player).sacks)
            for (const Held& held : sack.slots)
                if (held && held.ware.Is(SUNDRY_TALE))
                    count += static_cast<uint32_t>(std::popcount(held.ware.amount));
        for (const Ware& page : WareListPages()) count += ItemsCount(player, page);
        return count;
    };
    const auto openPage = [&] {
        ItemsOpenBook(stage.client.GetPlayer(), SUNDRY_TALE);
        stage.Wait(1);
        ui.FindText(TEXT_TALE_FIRST + 2).Click();
        stage.Wait(1);
    };
    openPage();
    const uint32_t pages = countPages();
    CBadLine& line = stage.client.sandbox->game->GetLine();
    line.delayMs = 300;
    for (int i = 0; i < 2; ++i) {
        for (int press = 0; press < 3; ++press) ui.FindText(TEXT_BOOK_TAKE_PAGE).Click();
        stage.Wait(1.5f);
        for (int press = 0; press < 3; ++press) ui.Find("BkPageRight/6").Click();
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

TEST(BookPictures, ShowASpreadOnSmallAndLargeScreens) {
    if (!getenv("TESSARINE_PICTURES")) GTEST_SKIP() << "for looking at";
    CPlayStage stage({.draws = true});
    ItemsOpenBook(stage.client.GetPlayer(), SUNDRY_TALE);
    stage.Wait(0.5f);
    for (const Coord2u size : {Coord2u{1920, 1080}, {800, 600}}) {
        stage.ui.Resize(size);
        stage.ui.SetLanguage(size.x == 800 ? TEXT_LANGUAGE_GERMAN : TEXT_LANGUAGE_ENGLISH);
        stage.ui.Find("BkStory/5").Click();
        stage.Wait(1);
        stage.Photograph(StrPrintf("BookSpread%u", size.x));
        stage.ui.Find("BkStory/4").Click();
        stage.ui.Step(60);
        stage.Photograph(StrPrintf("BookTurningBack%u", size.x));
        stage.Wait(1);
    }
}

}  // namespace
