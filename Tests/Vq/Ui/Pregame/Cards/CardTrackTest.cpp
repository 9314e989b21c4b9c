#include <gtest/gtest.h>

#include "Vq/Ui/Pregame/Cards/CardTrack.h"

namespace {

constexpr UiCardSelectParams PARAMS = {.cardSize = {0.4f, 0.4f}, .bulge = 1, .visibleCards = 8};

TEST(CardTrack, AnyCardOfAnyRowScrollsIntoViewAndAShortRowStaysCentred) {
    for (const uint32_t count : {1, 2, 6, 7, 20}) {
        CCardTrack track;
        track.Build(PARAMS, 4);
        track.SetCardCount(count);
        for (const uint32_t card : {count - 1, 0u, count / 2}) {
            track.ScrollIntoView(card);
            for (int step = 0; step < 100; ++step) track.Step(0.05f);
            EXPECT_TRUE(track.IsInView(card)) << card << " of " << count << " is at " << track.GetPlace(card);
        }
        track.ScrollBy(100);
        if (count <= 6) {
            EXPECT_FLOAT_EQ(track.GetPlace(0) + track.GetPlace(count - 1), 1);
        }
        EXPECT_TRUE(track.IsInView(0));
    }
}

}  // namespace
