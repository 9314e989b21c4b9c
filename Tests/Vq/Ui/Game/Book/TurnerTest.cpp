#include <gtest/gtest.h>

#include "Vq/Ui/Game/Book/BkTurner.h"

namespace {

constexpr uint32_t PAGES = 13;

class Turner : public testing::Test {
protected:
    void Settle() {
        for (int i = 0; i < 200; ++i) turner.Step(0.02f);
        EXPECT_FALSE(turner.GetNext());
    }
    // Pulls a page by its outer half.
    void Drag(float from, float to, uint32_t ms = 200) {
        turner.Press({from, 200}, 0);
        turner.Pull({to, 200});
        turner.Step(0.1f);
        turner.Release({to, 200}, ms);
        Settle();
    }
    std::string TakeSounds() { return std::exchange(sounds, {}); }

    std::string sounds;
    CBkTurner turner{[this](EBkSound sound) { sounds += "prl"[sound]; }};
};

TEST_F(Turner, APulledPageTurnsOnceItIsPastItsLimit) {
    constexpr struct {
        float from, to;
        uint32_t ms, page;
        const char* sound;
    } CASES[] = {{500, 333, 200, 5, "l"},
                 {500, 332, 200, 6, "p"},
                 {500, 332, 1001, 6, "l"},
                 {10, 179, 200, 5, "l"},
                 {10, 180, 200, 4, "p"}};
    for (const auto& [from, to, ms, page, sound] : CASES) {
        turner.Open(PAGES, 5);
        Drag(from, to, ms);
        EXPECT_EQ(turner.GetFront(), page) << from << " to " << to;
        EXPECT_EQ(TakeSounds(), sound);
    }
    // There is nothing beyond the covers.
    turner.Open(PAGES, 0);
    Drag(10, 400);
    EXPECT_EQ(turner.GetFront(), 0u);
    turner.Open(PAGES, PAGES - 1);
    Drag(500, 100);
    EXPECT_EQ(turner.GetFront(), PAGES - 1);
}

TEST_F(Turner, AClickOnACornerTurnsAndNothingElseMeanwhile) {
    turner.Open(PAGES, 3);
    turner.Press({505, 10}, 0);
    turner.Release({500, 12}, 50);
    turner.Step(0.02f);
    EXPECT_EQ(turner.GetNext(), 4u);
    turner.Press({5, 10}, 60);
    turner.Release({5, 10}, 70);
    Settle();
    EXPECT_EQ(turner.GetFront(), 4u);
}

TEST_F(Turner, GoesToAPageByAtMostThreeLeaves) {
    turner.Open(PAGES, 2);
    turner.TurnTo(4);
    Settle();
    EXPECT_EQ(TakeSounds(), "pp");
    turner.Open(PAGES, 1);
    turner.TurnTo(4);
    Settle();
    EXPECT_EQ(TakeSounds(), "r");
    turner.TurnTo(12);
    EXPECT_EQ(turner.GetFront(), 9u);
    EXPECT_EQ(turner.GetNext(), 10u);
    Settle();
    EXPECT_EQ(turner.GetFront(), 12u);
}

// Also when it is asked for while the first page is turning, or the page is taken from the player's hand.
TEST_F(Turner, ComesBackToThePageThatItLeft) {
    turner.Open(PAGES, 0);
    turner.TurnTo(1);
    turner.Step(0.05f);
    turner.TurnTo(0);
    EXPECT_EQ(turner.GetNext(), 1u);
    Settle();
    EXPECT_EQ(turner.GetFront(), 0u);
    turner.Press({505, 10}, 0);
    turner.LetGo();
    turner.Release({505, 10}, 50);
    Settle();
    EXPECT_EQ(turner.GetFront(), 0u);
}

}  // namespace
