#include "Tests/Vq/Ui/Store/StoreStage.h"

// With TESSARINE_PICTURES set they are in Build/Gallery afterwards.
class StorePictures : public testing::TestWithParam<Coord2u> {};
INSTANTIATE_TEST_SUITE_P(, StorePictures, testing::Values(Coord2u{800, 600}, Coord2u{1920, 1080}));

TEST_P(StorePictures, EveryPage) {
    StoreStage stage({.size = {320, 240}, .draws = std::getenv("TESSARINE_PICTURES") != nullptr});
    const auto look = [&](std::string_view name) {
        // The audit speaks German for a moment, which closes the list of skills.
        stage.client.Photograph(StrPrintf("Store%s%u", name, GetParam().x));
        EXPECT_EQ(stage.ui.Audit(), "") << name;
    };
    constexpr uint32_t offers = STORE_OFFER_STORAGE | STORE_OFFER_CHAPTERS;
    stage.Change([](Account& account) { account.promotions = offers; });
    stage.Open({.offerFlags = offers, .showsPromotion = true});
    stage.ui.Resize(GetParam());
    stage.Rest();
    look("Promotion");
    stage.Press("Promo/5");
    look("Start");
    stage.Press("StoreStartHeader");
    look("Extras");
    stage.Press("Categories/1");
    look("Chapters");

    stage.Show(STORE_ITEM_CHAPTER_2);
    look("Chapter");
    stage.Show(STORE_ITEM_STORAGE_PANE);
    look("Extra");
    stage.Show(STORE_ITEM_PATTERN_BOOK_1);
    look("SkillPack");
    stage.OpenSkills();
    look("Skills");

    for (const uint32_t item : {STORE_ITEM_CHAPTER_2, STORE_ITEM_STORAGE_PANE, STORE_ITEM_RENAME})
        stage.Put(item);
    look("Cart");
    stage.GoToCheckout();
    look("Checkout");
    stage.Press(TEXT_STORE_BUY);
    look("Receipt");
}
