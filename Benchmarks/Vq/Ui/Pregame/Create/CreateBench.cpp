// How long each click in character creation holds a frame up: the longest of the steps that follow it, in the
// thread's own time and up to the driver. The servers run on the same thread.
#include <map>

#include "Benchmarks/BenchThread.h"
#include "Engine/Model/Data/ModelCache.h"
#include "Vq/Composite/CpsApi.h"
#include "Vq/Ui/Pregame/Cards/UiCardSelect.h"
#include "Vq/Ui/Pregame/Select/UiCharSelect.h"

namespace {

using Times = std::map<std::string_view, double>;  // the shortest of several turns

double MeasureClick(UiTest& ui, const std::function<void()>& click) {
    double longest = BenchThreadSecondsOnce(click);
    for (int step = 0; step < 90; ++step)
        longest = std::max(longest, BenchThreadSecondsOnce([&] { ui.Step(); }));
    return longest;
}

// Of a screen that is made anew.
void ClickThrough(CClientStage& stage, Times& times) {
    UiTest& ui = stage.ui;
    const auto measure = [&](std::string_view what, const std::function<void()>& click) {
        const double seconds = MeasureClick(ui, click);
        const auto [known, isNew] = times.emplace(what, seconds);
        if (!isNew) known->second = std::min(known->second, seconds);
    };
    const UiTarget begin = ui.Find("CharCreate-PvpPvm/Next");
    measure("Begin", [&] { begin.Click(); });
    for (const char* step : {"Profession", "Sex", "Looks", "Body", "Name"}) {
        const UiTarget next = ui.Find("StateNext");
        measure(step, [&] { next.Click(); });
        if (!ui.Shows("FaceType")) continue;
        for (const char* picker : {"HairColor", "FaceType", "SkinColor"}) {
            const UiTarget target = ui.Find(picker);
            measure(picker, [&] { target.Hover(); });
        }
        const UiTarget skin = ui.Find("SkinColor/4");
        measure("A skin", [&] { skin.Click(); });
    }
    const UiTarget back = ui.Find("CrState/0");
    measure("Back to the chapter", [&] { back.Click(); });
    const UiTarget cards = ui.Find("Chapter/Cards");
    const UiTarget chapter = cards.At(FrameSendMsg(cards, UI_CARD_MSG_GET_POINT, 0));
    measure("Another chapter", [&] { chapter.Click(); });
    ui.Key(KEY_ESCAPE);
    ui.WaitFor([] { return UiGetState() == UI_STATE_PREGAME_CHAR_CREATE_PREPARE; });
    ui.Wait(2);
    ModelPurgeAllUnusedData();
}

}  // namespace

int main() {
    CClientStage stage;
    stage.Choose(stage.MakeCharacter(u"Ben Marl"));
    stage.ui.Wait(1);
    FrameNotify(FrameGetChild(stage.ui.Find("UiPregame"), 1), UI_CHAR_SELECT_NOTIFY_CREATE, 1);
    // Afterwards the archive has the files in the form that a download leaves them in.
    Times first, times;
    for (int turn = 0; turn < 3; ++turn) ClickThrough(stage, first);
    // As the log-in does when they are there.
    while (!CpsPreloadSkeletons(CPS_CREATE_ALT_SKELETON)) stage.ui.Step();
    for (int turn = 0; turn < 4; ++turn) ClickThrough(stage, times);
    std::puts("Character creation: the longest step after each click");
    for (const auto& [what, seconds] : times) BenchReport(StrPrintf("  %s", what), seconds * 1e3, "ms");
}
