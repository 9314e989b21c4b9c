// A fixture for the character client alone: messages go in, and broadcasts can be noted as words.
#pragma once

#include <gtest/gtest.h>

#include "Tests/LogCapture.h"
#include "Tests/Vq/Char/Cli/CharStage.h"

class CharTest : public testing::Test, public CCharStage {
protected:
    void Tell(const auto&... messages) {
        for (const EMsgStatus status : {channel.Deliver(messages)...}) EXPECT_EQ(status, MSG_OK);
    }
    // The words that `describe` finds for each such broadcast go into the notes.
    template <class Data>
    void Note(const TFrameMsg<Data>& message, auto describe) {
        m_spies.Add(FrameSubscribe(message, [=, this](const Data& data) { notes += describe(data) + "; "; }));
    }
    std::string TakeNotes() { return std::exchange(notes, {}); }

    CLogCapture log;

private:
    TArray<FrameSubscription> m_spies;
};
