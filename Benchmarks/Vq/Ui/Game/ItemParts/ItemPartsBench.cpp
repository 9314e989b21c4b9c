// A window full of places for items: how long it takes to open, what it costs at rest, and a drag across it.
#include "Benchmarks/Bench.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Tests/Allocations.h"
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

struct Cost {
    double seconds = 1e9;
    size_t allocations = SIZE_MAX;
};

}  // namespace

int main() {
    CNoDriver driver;
    CPlayStage stage({.driver = &driver});
    UiTest& ui = stage.ui;
    stage.Wait(5);
    // The cheapest of many frames, since the world goes on behind the window.
    const auto measure = [&](const std::function<void(int)>& act) {
        Cost best;
        for (int frame = 0; frame < 200; ++frame) {
            const size_t before = AllocationsGetCount();
            best.seconds = std::min(best.seconds, BenchSecondsOnce([&] { act(frame); }));
            best.allocations = std::min(best.allocations, AllocationsGetCount() - before);
        }
        return best;
    };
    const auto rest = [&](int) { ui.Step(16); };
    const Cost without = measure(rest);
    FrameId window;
    double opening = 1e9;
    for (int run = 0; run < 20; ++run) {
        FrameDestroy(window);
        ui.Step(16);
        opening = std::min(opening, BenchSecondsOnce([&] {
                               window = FrameCreate({}, FRAME_STYLE_POPUP, 0, BenchPlacesProc());
                               FrameSetPosSize(window, {4, 4}, {PLACE.x * COLUMNS, 710});
                               ui.Step(16);
                           }));
    }
    const Cost with = measure(rest);
    ui.MouseMove({20, 20});
    ui.MouseDown();
    const Cost drag = measure([&](int frame) {
        ui.MouseMove(
            {30 + static_cast<float>(frame % 24) * PLACE.x, 60 + static_cast<float>(frame % 14) * 44});
    });
    ui.MouseUp();
    FrameDestroy(window);
    BenchReport("Places: open 400", (opening - without.seconds) * 1e3, "ms", opening / without.seconds,
                "frames without");
    BenchReport("Places: 400 at rest", (with.seconds - without.seconds) * 1e3, "ms");
    BenchReport("Places: allocations at rest",
                static_cast<double>(with.allocations) - static_cast<double>(without.allocations), "");
    BenchReport("Places: a step of a drag across them", (drag.seconds - with.seconds) * 1e3, "ms");
}
