// A window full of places for items: how long it takes to open, what it costs at rest, and a drag across it.
#include "Benchmarks/BenchFrames.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Tests/NoDriver.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Game/ItemParts/InvSlot.h"

namespace {

constexpr uint32_t PLACES = 400, COLUMNS = 25;
constexpr Coord2f PLACE = {39, 44};

class CBenchPlaces final : public CFrameClass {
public:
    void OnFrameCreate() {
        const std::span<const ItemId> items = ItemCliBagGetItems(0);
        for (uint32_t place = 0; place < PLACES; ++place) {
            const FrameId slot = Create(place, InvSlotProc());
            FrameSendMsg(slot, INV_SLOT_MSG_SET_FLAGS,
                         INV_SLOT_FLAG_TAKES_ITEM | INV_SLOT_FLAG_SHOW_QUANTITY);
            FrameSendMsg(slot, INV_SLOT_MSG_SET_ITEM, items[place % items.size()]);
        }
    }
    void OnFrameLayout(const FrameMsgLayout&) override {
        for (uint32_t place = 0; place < PLACES; ++place)
            FrameSetPosSize(Child(place),
                            {static_cast<float>(place % COLUMNS) * PLACE.x,
                             static_cast<float>(place / COLUMNS) * PLACE.y},
                            PLACE);
    }
};
constinit const TFrameProc<> BenchPlacesProc = FrameProcOf<CBenchPlaces>("BenchPlaces");

}  // namespace

int main() {
    CNoDriver driver;
    CPlayStage stage({.driver = &driver});
    UiTest& ui = stage.ui;
    stage.Wait(5);
    const BenchFrame without = BenchFrames(ui);
    FrameId window;
    const double opening = BenchOpening(ui, window, [&] {
        return ui.Open(BenchPlacesProc(), {4, 4, 4 + PLACE.x * COLUMNS, 714});
    });
    const BenchFrame with = BenchFrames(ui);
    ui.MouseMove({20, 20});
    ui.MouseDown();
    const BenchFrame drag = BenchFrames(ui, [&](int frame) {
        ui.MouseMove(
            {30 + static_cast<float>(frame % 24) * PLACE.x, 60 + static_cast<float>(frame % 14) * 44});
    });
    ui.MouseUp();
    FrameDestroy(window);
    BenchReport("Places: open 400", opening - without.ms, "ms", opening / without.ms, "frames without");
    BenchReport("Places: 400 at rest", (with - without).ms, "ms");
    BenchReport("Places: allocations at rest", (with - without).allocations, "");
    BenchReport("Places: a frame of a drag across them", (drag - with).ms, "ms");
}
