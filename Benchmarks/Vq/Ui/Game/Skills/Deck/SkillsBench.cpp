// The list of skills with as many as a player may know, and a bar that recharges. Frames are counted without
// what the screen around them costs.
#include "Benchmarks/Bench.h"
#include "Engine/Controls/Scroll/CtlView.h"
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Tests/Allocations.h"
#include "Tests/NoDriver.h"
#include "Tests/UiTest/UiTest.h"
#include "Vq/Clients/All/Clients.h"
#include "Vq/Const/ConstSkill.h"
#include "Vq/Ui/Game/Panels/GmSkillMsg.h"
#include "Vq/Ui/Game/Skills/Image/GmCtlSkImage.h"
#include "Vq/Ui/Game/Skills/Image/GmCtlTextureCache.h"
#include "Vq/Ui/Game/Skills/List/Assets.h"
#include "Vq/Ui/Game/Skills/List/GmCtlSkList.h"
#include "Vq/Ui/Game/Skills/List/GmCtlSkListItem.h"
#include "Vq/Ui/Pref/UiPref.h"

namespace {

struct Frame {
    double ms, allocations;
};

// The median of what `act` and the frame after it take.
template <class Function>
Frame MeasureFrame(UiTest& ui, Function act) {
    std::array<double, 301> seconds;
    const size_t before = AllocationsGetCount();
    for (double& each : seconds)
        each = BenchSecondsOnce([&] {
            act();
            ui.Step();
        });
    std::ranges::sort(seconds);
    return {seconds[seconds.size() / 2] * 1e3,
            static_cast<double>(AllocationsGetCount() - before) / seconds.size()};
}

void MeasureList(UiTest& ui) {
    constexpr size_t SKILLS_KNOWN = 1200;
    TArray<uint32_t> known;
    for (uint32_t skill = 1; known.Count() < SKILLS_KNOWN; ++skill)
        if (ConstSkillGetData(skill).isPlayable) known.Add(skill);

    FrameId list;
    const auto open = [&] {
        list = ui.Open(GmCtlSkListProc(), {100, 50, 700, 700});
        for (const uint32_t skill : known) FrameSendMsg(list, GM_CTL_SKILL_LIST_MSG_ADD, {skill});
        ui.Step();
    };
    double opening = 1e9;
    for (int run = 0; run < 10; ++run) {
        FrameDestroy(list);
        ui.Step();
        opening = std::min(opening, BenchSecondsOnce(open));
    }
    BenchReport("Skills: open a list of 1,200", opening * 1e3, "ms");

    double regrouping = 0;
    for (uint32_t method = 0; method < SKILL_LIST_SORT_METHODS; ++method) {
        double best = 1e9;
        for (int run = 0; run < 10; ++run) {
            PrefSetValue(PREF_VALUE_SKILL_LIST_SORT_METHOD, (method + 1) % SKILL_LIST_SORT_METHODS);
            ui.Step();
            best = std::min(best, BenchSecondsOnce([&] {
                                PrefSetValue(PREF_VALUE_SKILL_LIST_SORT_METHOD, method);
                                ui.Step();
                            }));
        }
        regrouping = std::max(regrouping, best);
    }
    BenchReport("Skills: regroup them, at most", regrouping * 1e3, "ms");

    const double idle = MeasureFrame(ui, [] {}).ms;
    int32_t position = 0;
    const FrameId view = FrameGetChild(list, 0);
    const double scrolling = MeasureFrame(ui, [&] { CtlViewSetScrollPosV(view, position += 16); }).ms;
    BenchReport("Skills: a frame of scrolling", scrolling - idle, "ms", scrolling / idle,
                "times an idle one");
    FrameDestroy(list);
    ui.Step();
}

void MeasureRecharge(UiTest& ui) {
    TArray<FrameId> icons;
    for (float x = 100; icons.Count() < CHAR_SKILL_HOTKEYS; x += 60) {
        icons.Add(ui.Open(GmCtlSkImageProc(), {x, 100, x + 56, 156}));
        FrameSendMsg(icons.Top(), GM_CTL_SKILL_IMAGE_MSG_SET_SKILL,
                     300 + static_cast<uint32_t>(icons.Count()));
    }
    ui.Wait(1);
    const Frame idle = MeasureFrame(ui, [] {});
    for (const FrameId icon : icons) FrameSendMsg(icon, GM_CTL_SKILL_IMAGE_MSG_SET_RECHARGE, {1000, 1000});
    ui.Wait(1);
    const Frame recharging = MeasureFrame(ui, [] {});
    BenchReport("Skills: eight that recharge, in a frame", recharging.ms - idle.ms, "ms",
                recharging.ms / idle.ms, "times without");
    BenchReport("Skills: allocations for that", recharging.allocations - idle.allocations, "");
}

}  // namespace

int main() {
    ClientsRegister();
    CNoDriver driver;
    UiTest ui({.driver = &driver});
    const CUiPrefBroadcasts broadcasts;
    FrameLoadForms(FORM_SKILL_CARD);
    MeasureList(ui);
    MeasureRecharge(ui);
}
