// A fixture in which the server's messages about characters meet a client that stands in the world.
#pragma once

#include <gtest/gtest.h>

#include "Tests/LogCapture.h"
#include "Tests/Vq/Char/Cli/CharGame.h"

template <class Ground = CCharBareGround>
class TCharGameTest : public testing::Test, public TCharGame<Ground> {
protected:
    void Tell(const auto&... messages) { EXPECT_TRUE(this->Deliver(messages...)); }
    // Subscribes until the test ends.
    void On(const auto& message, auto receiver) { m_spies.Add(FrameSubscribe(message, receiver)); }

    CLogCapture log;

private:
    TArray<FrameSubscription> m_spies;
};
