// All pieces of a list together.
#include <random>

#include "Tests/UiTest/UiTest.h"
#include "Tests/Vq/Ui/Game/Sample/SampleRoll.h"
#include "Vq/Ui/Controls/UiCtlDropMenu.h"
#include "Vq/Ui/Game/Controls/GmCtlMenuFace.h"
#include "Vq/Ui/Game/Controls/GmCtlPictureBtn.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

namespace {

class Roll : public testing::Test {
protected:
    Roll() {
        SampleRollGet() = {.friends = {{1, u"Odo", true}, {2, u"Maren", true}, {3, u"Tamsin", false}},
                           .errands = {{1, u"The Old Mill", u"Marsh"}, {2, u"A Lost Lamb", u"Downs"}}};
    }
    ~Roll() override { SampleRollGet() = {}; }

    void Open() { window = ui.Open(SampleRollProc(), {100, 100, 460, 660}); }
    void Change() {
        FrameBroadcastMsg(SAMPLE_MSG_ROLL_CHANGED);
        ui.Step();
    }

    UiTest ui;
    FrameId window;
};

}  // namespace

TEST_F(Roll, SortsByTextsThatComeLateAndWhispersByADoubleClick) {
    ui.LateTexts();
    Open();
    EXPECT_LT(ui.FindText(u"Odo").GetRect().y1, ui.FindText(u"Maren").GetRect().y0);
    EXPECT_LT(ui.FindText(u"The Old Mill").GetRect().y1, ui.FindText(u"A Lost Lamb").GetRect().y0);
    EXPECT_EQ(ui.Audit(), "");

    const auto& whispers = ui.Spy(UI_MSG_CHAT_WHISPER);
    ui.FindText(u"Tamsin").DoubleClick();
    EXPECT_TRUE(whispers.empty()) << "She is away";
    SampleRollGet().friends[2].isOnline = true;
    Change();
    ui.FindText(u"Tamsin").DoubleClick();
    EXPECT_EQ(whispers.size(), 1u);

    ui.Find("UiCtlDropMenu").Click();
    ui.FindText(u"By place").Click();
    EXPECT_LT(ui.FindText(u"The Old Mill").GetRect().y1, ui.FindText(u"A Lost Lamb").GetRect().y0);
}

TEST_F(Roll, OutlivesAPlayerAtRandomWhileItsRecordsChange) {
    ui.LateTexts();
    Open();
    std::mt19937 random(5);
    for (uint32_t round = 0; round < 30; ++round) {
        SampleRoll& roll = SampleRollGet();
        if (!roll.friends.IsEmpty() && random() % 2) roll.friends.RemoveAt(random() % roll.friends.Count());
        if (!roll.errands.IsEmpty() && random() % 3 == 0)
            roll.errands.RemoveAt(random() % roll.errands.Count());
        for (SampleErrand& errand : roll.errands) errand.isDone = random() % 2;
        roll.errands.Add({100 + round, StrPrintf(u"Errand %u", round), u"Harbour"});
        roll.friends.Add({100 + round, StrPrintf(u"Friend %u", round), random() % 2 != 0});
        FrameBroadcastMsg(SAMPLE_MSG_ROLL_CHANGED);
        ui.Monkey(round, 60);
        if (!FrameIsValid(window)) Open();
    }
}
