#include <gtest/gtest.h>

#include "Vq/Ui/Pref/UiPref.h"

TEST(UiPref, AWindowsNewPlaceIsBroadcastAndComesBackTheSame) {
    const CUiPrefBroadcasts broadcasts;
    std::optional<PrefWindow> heard;
    const auto listener =
        FrameSubscribe(UI_MSG_WINDOW_PREF_CHANGED, [&](const UiPrefWindow& change) { heard = change.value; });
    const FramePlacement placement = {
        .flags = FRAME_PLACE_LEFT | FRAME_PLACE_TOP, .left = 10, .bottom = 220, .right = 310, .top = 20};
    PrefSetWindow(EPrefWindow{}, UiPrefFromPlacement(placement, true));

    ASSERT_TRUE(heard);
    EXPECT_EQ(heard->flags, PREF_WINDOW_VISIBLE | PREF_WINDOW_LEFT | PREF_WINDOW_TOP);
    EXPECT_EQ(heard->offsets, (std::array<float, 4>{10, 20, 310, 220}));
    EXPECT_EQ(UiPrefToPlacement(*heard), placement);
}
