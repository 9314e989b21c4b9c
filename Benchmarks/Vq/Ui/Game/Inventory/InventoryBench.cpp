// How long the inventory and a full storage take to open, and what they cost at rest.
#include "Benchmarks/BenchFrames.h"
#include "Sandbox/Server/Items/Owner.h"
#include "Tests/NoDriver.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"
#include "Vq/Ui/Game/Panels/GmInventoryMsg.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"

namespace {

// All panes that there are, with something else in each place.
void FillStorage(CPlayer& player) {
    constexpr uint32_t FIRST_BAG = 0x1000, SLOTS = 25;
    uint32_t kind = 0;
    for (uint32_t bagSlot = ITEM_BAG_SLOT_STORAGE_FIRST; bagSlot < ITEM_BAG_SLOTS; ++bagSlot) {
        const uint32_t known = ItemCliBagGetId(bagSlot), bag = known ? known : FIRST_BAG + bagSlot;
        if (!known)
            MsgConnSend(player, ItemMsgBagAdd{INVENTORY_OWN, ITEM_BAG_TYPE_STORAGE,
                                              static_cast<uint8_t>(bagSlot), bag, SLOTS, 0});
        for (uint8_t slot = 0; slot < SLOTS; ++slot, ++kind) {
            constexpr EItemType types[] = {ITEM_TYPE_SWORD, ITEM_TYPE_BOW, ITEM_TYPE_HAMMER, ITEM_TYPE_STAFF};
            const ItemId item = ItemsShowWare(player, WareOfArms(types[kind % 4], 10 + kind / 4));
            MsgConnSend(player, ItemMsgPlaced{{INVENTORY_OWN, item, bag, slot}});
        }
    }
}

}  // namespace

int main() {
    CNoDriver driver;
    CPlayStage stage({.driver = &driver});
    UiTest& ui = stage.ui;
    CPlayer& player = stage.client.GetPlayer();
    while (ItemCliBagGetItemCount(0) < ItemCliBagGetSlotCount(0)) {
        ItemsGive(player, {WareOfArms(ITEM_TYPE_SWORD, 40 + ItemCliBagGetItemCount(0))});
        stage.Wait(0.2f);
    }
    FillStorage(player);
    stage.Wait(5);

    const BenchFrame without = BenchFrames(ui);
    const auto measure = [&](const std::string& name, const auto& dialog, const auto&... record) {
        FrameId window;
        const double opening = BenchOpening(ui, window, [&] {
            GmViewGet().OpenDialog(dialog, record...);
            return stage.GetDialog(dialog);
        });
        const BenchFrame with = BenchFrames(ui);
        BenchReport(name + ": open", opening - without.ms, "ms");
        BenchReport(name + ": at rest", (with - without).ms, "ms");
        BenchReport(name + ": allocations at rest", (with - without).allocations, "");
        GmViewGet().CloseDialog(dialog);
    };
    stage.Command(CONST_KEY_BACKPACK);
    measure("Inventory with a full bag", DLG_INVENTORY);
    measure("Storage with 14 full panes", DLG_INV_ACCOUNT, UiOpenStorage{0, true, false});
}
