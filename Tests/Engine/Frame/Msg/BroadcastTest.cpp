#include <gtest/gtest.h>

#include "Engine/Frame/Msg/FrameMsg.h"

namespace {

constexpr TFrameMsg<int> NEWS;
constexpr TFrameMsg<int, int> SUM;

}  // namespace

TEST(Broadcast, OneInsideAnotherReachesEverybody) {
    std::string heard;
    const auto first = FrameSubscribe(NEWS, [&](int number) {
        heard += "a" + std::to_string(number);
        if (number == 1) FrameBroadcastMsg(NEWS, 2);
    });
    const auto second = FrameSubscribe(NEWS, [&](int number) { heard += "b" + std::to_string(number); });
    FrameBroadcastMsg(NEWS, 1);
    EXPECT_EQ(heard, "a1a2b2b1");
}

TEST(Broadcast, SubscribersComeAndGoMeanwhile) {
    std::string heard;
    FrameSubscription own, leaving, coming;
    own = FrameSubscribe(NEWS, [&] {
        own.reset();
        leaving.reset();
        coming = FrameSubscribe(NEWS, [&] { heard += "c"; });
        heard += "o";
    });
    leaving = FrameSubscribe(NEWS, [&] { heard += "l"; });
    const auto staying = FrameSubscribe(NEWS, [&] { heard += "s"; });
    FrameBroadcastMsg(NEWS, 1);
    FrameBroadcastMsg(NEWS, 2);
    EXPECT_EQ(heard, "ossc");
}

TEST(Broadcast, AllShareOneReply) {
    EXPECT_EQ(FrameBroadcastMsg(SUM, 5), 0);
    const auto add = [](int number, int& sum) { sum += number; };
    const FrameSubscription two[] = {FrameSubscribe(SUM, add), FrameSubscribe(SUM, add)};
    EXPECT_EQ(FrameBroadcastMsg(SUM, 5), 10);
}
