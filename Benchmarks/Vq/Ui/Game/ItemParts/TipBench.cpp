// The longest tip of an item, from the moment at which it opens until it is laid out and drawn.
#include "Benchmarks/Bench.h"
#include "Net/Msg/MsgChannel.h"
#include "Sandbox/Server/Items/Ware.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Ui/Game/ItemParts/GmTipItem.h"

int main() {
    constexpr ItemId SWORD = 500'000;
    struct CDirect final : IMsgConn {
        void Send(const MsgDef&, std::span<const std::byte> bytes) override {
            MsgChannelGet().Dispatch(bytes);
        }
    } client;
    CPlayStage stage;
    Ware sword = WareOfArms(ITEM_TYPE_SWORD, 95);
    sword.rarity = WARE_RARE;
    sword.marks = WARE_CUSTOMIZED;
    for (uint16_t row = 1; row < ITEM_PVP_UNLOCK_COUNT; ++row) {
        const ItemPvpUnlock& upgrade = ConstItemPvpGetUnlock(row);
        if (upgrade.targetType != ITEM_TYPE_SWORD && upgrade.targetType != ITEM_TYPE_ANY_WEAPON) continue;
        for (uint32_t place = 0; place < ITEM_UPGRADE_SLOTS; ++place)
            if (upgrade.flags & ITEM_UPGRADE_FLAGS[place]) sword.upgrades[place] = row;
    }
    WareDescribe(client, SWORD, sword, u"Ada Quill");

    const auto idle = [&] { stage.ui.Step(); };
    const auto open = [&] {
        const FrameId tip = FrameCreate({}, FRAME_STYLE_POPUP, 0, GmTipItemProc({{SWORD}}));
        stage.ui.Step();
        FrameDestroy(tip);
    };
    const auto [opening, frame] = BenchSecondsOfTwo(open, idle, 200);
    const double seconds = opening - frame;
    BenchReport("Open the longest tip of an item", seconds * 1e3, "ms", seconds / 0.0005,
                "of the 0.5 ms aimed at");
}
