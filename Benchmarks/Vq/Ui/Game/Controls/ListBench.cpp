// A long list in groups: how long it takes to open, and what a change costs.
#include "Benchmarks/Bench.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Tests/Allocations.h"
#include "Tests/NoDriver.h"
#include "Tests/UiTest/UiTest.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Game/Controls/GmCtlGroupList.h"
#include "Vq/Ui/Game/Controls/GmCtlPersonRow.h"
#include "Vq/Ui/Game/Controls/GmCtlRow.h"

namespace {

constexpr uint32_t GROUPS = 20, IDS = 1000;

class CBenchRow final : public CGmListRow {
public:
    static FrameRecipe Base() { return GmCtlPersonRowProc(); }

private:
    void Refresh() override {
        GmCtlPersonRowShow(m_frame, {.name = CodedString(TextEncodeId(TEXT_ID_NUMBER, GetId())),
                                     .status = CodedString(TextEncodeId(TEXT_ID_NUMBER, GetId() % 4))});
    }
};
constinit const TFrameProc<uint32_t> BenchRowProc = FrameProcOf<CBenchRow>("BenchRow");

uint32_t s_missing = IDS;

class CBenchWindow final : public CFrameClass {
    enum { LIST };

public:
    void OnFrameCreate() {
        Create(LIST, UiCtlViewProc({0, GmCtlGroupListProc(BenchRowProc)}),
               CTL_VIEW_STYLE_SCROLL_ON_RIGHT | FRAME_STYLE_FILL_PARENT);
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(LIST, GM_CTL_GROUP_LIST_NOTIFY_FILL, [](TArray<GmCtlGroup>& groups) {
            for (uint32_t group = 0; group < GROUPS; ++group) {
                groups.Add({.code = group, .title = CodedString(TextEncodeId(TEXT_ID_NUMBER, group))});
                for (uint32_t id = group; id < IDS; id += GROUPS)
                    if (id != s_missing) groups.Top().ids.Add(id);
            }
        });
    }
};
constinit const TFrameProc<> BenchWindowProc = FrameProcOf<CBenchWindow>("BenchWindow");

}  // namespace

int main() {
    constexpr int idleSteps = 100;
    CNoDriver driver;
    UiTest ui({.driver = &driver});
    FrameId window;
    double opening = 1e9, change = 1e9, news = 1e9, idle = 1e9;
    for (int run = 0; run < 20; ++run) {
        FrameDestroy(window);
        ui.Step();
        opening = std::min(opening, BenchSecondsOnce([&] {
                               window = FrameCreate({}, FRAME_STYLE_POPUP, 0, BenchWindowProc());
                               FrameSetPosSize(window, {4, 4}, {300, 700});
                               ui.Step();
                           }));
    }
    ui.Wait(1);
    const size_t before = AllocationsGetCount();
    for (int step = 0; step < idleSteps; ++step) idle = std::min(idle, BenchSecondsOnce([&] { ui.Step(); }));
    const auto allocations = static_cast<double>(AllocationsGetCount() - before) / idleSteps;
    const FrameId list = FrameGetChild(window, 0);
    const auto refresh = [&] {
        GmCtlGroupListRefresh(list);
        ui.Step();
    };
    for (uint32_t id = 0; id < 100; ++id) {
        s_missing = id % 2 ? IDS : 7 * id;
        change = std::min(change, BenchSecondsOnce(refresh));
        news = std::min(news, BenchSecondsOnce(refresh));
    }
    FrameDestroy(window);
    BenchReport("Lists: open 1,000 ids in 20 groups", opening * 1e3, "ms");
    BenchReport("Lists: one record changes", (news - idle) * 1e3, "ms", news / opening, "of that");
    BenchReport("Lists: one id goes or comes", (change - idle) * 1e3, "ms", change / opening, "of that");
    BenchReport("Lists: allocations in an unchanged frame", allocations, "");
}
