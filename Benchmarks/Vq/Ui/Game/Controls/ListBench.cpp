// A long list in groups: how long it takes to open, and what a change costs.
#include "Benchmarks/BenchFrames.h"
#include "Engine/Frame/Layout/FrameRect.h"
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
    CNoDriver driver;
    UiTest ui({.driver = &driver});
    FrameId window;
    const double opening = BenchOpening(ui, window, [&] {
        return ui.Open(BenchWindowProc(), {4, 4, 304, 704});
    });
    ui.Wait(1);
    const BenchFrame idle = BenchFrames(ui);
    const FrameId list = FrameGetChild(window, 0);
    const BenchFrame news = BenchFrames(ui, [&](int) { GmCtlGroupListRefresh(list); });
    const BenchFrame change = BenchFrames(ui, [&](int frame) {
        s_missing = frame % 2 ? IDS : 3 * static_cast<uint32_t>(frame);
        GmCtlGroupListRefresh(list);
    });
    FrameDestroy(window);
    BenchReport("Lists: open 1,000 ids in 20 groups", opening, "ms");
    BenchReport("Lists: one record changes", (news - idle).ms, "ms", news.ms / opening, "of that");
    BenchReport("Lists: one id goes or comes", (change - idle).ms, "ms", change.ms / opening, "of that");
    BenchReport("Lists: allocations in an unchanged frame", idle.allocations, "");
}
