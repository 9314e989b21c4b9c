// A merchant's window: how long it takes to open with many goods and over full bags, and what it costs then.
#include "Benchmarks/BenchFrames.h"
#include "Sandbox/Server/Items/Owner.h"
#include "Tests/NoDriver.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Game/Panels/GmTradeMsg.h"
#include "Vq/Ui/Msg/UiMsgItem.h"
#include "Vq/Ui/Msg/UiMsgMerchant.h"

int main() {
    constexpr uint32_t GOODS = 300;
    CNoDriver driver;
    CPlayStage stage({.driver = &driver});
    UiTest& ui = stage.ui;
    CPlayer& player = stage.client.GetPlayer();
    const AgentId own = CharCliAgentGetControlled();

    TArray<ItemId> goods;
    for (uint32_t i = 0; i < GOODS; ++i) {
        Ware ware = WareOfArms(ITEM_TYPE_SWORD, 30 + i % 30);
        ware.dye = static_cast<uint16_t>(i);
        goods.Add(ItemsShowWare(player, ware));
    }
    for (const ESundry bag : {SUNDRY_PANNIER, SUNDRY_POUCH, SUNDRY_POUCH})
        ItemsGive(player, {WareOfSundry(bag)});
    for (uint32_t i = 0; i < 20; ++i) ItemsGive(player, {WareOfArms(ITEM_TYPE_BOW, 30 + i)});
    stage.Wait(5);

    const auto step = [&] { ui.Step(16); };
    const auto open = [&](const VnServiceParam& offer) {
        return [&, offer] {
            FrameBroadcastMsg(UI_MSG_VENDOR_SERVICE, offer);
            step();
        };
    };
    const VnServiceParam buying = {
        .service = CHAR_TRANSACTION_BUY, .merchant = own, .isNewMerchant = true, .items = goods};
    const VnServiceParam selling = {.service = CHAR_TRANSACTION_SELL, .merchant = own, .isNewMerchant = true};
    const auto [selling300, rest] = BenchSecondsOfTwo(open(selling), step, 20);
    const auto [buying300, restToo] = BenchSecondsOfTwo(open(buying), step, 20);
    BenchReport("Merchant: open with 300 goods", (buying300 - restToo) * 1e3, "ms", buying300 / restToo,
                "frames");
    BenchReport("Merchant: open over the bags", (selling300 - rest) * 1e3, "ms", selling300 / rest, "frames");

    open(buying)();
    stage.Wait(1);
    const auto change = [&] {
        FrameBroadcastMsg(UI_MSG_GOLD_CHANGED, {ItemCliGetPlayerInventoryId(), ItemCliGetGold()});
        step();
    };
    const auto [changed, unchanged] = BenchSecondsOfTwo(change, step, 100);
    BenchReport("Merchant: a change of gold", (changed - unchanged) * 1e3, "ms");
    const BenchFrame with = BenchFrames(ui);
    FrameDestroy(stage.GetDialog(DLG_MERCHANT));
    stage.Wait(1);
    BenchReport("Merchant: allocations at rest", (with - BenchFrames(ui)).allocations, "");
}
