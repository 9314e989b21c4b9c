#include "Benchmarks/Bench.h"
#include "Tests/Vq/Item/Cli/ItemStage.h"
#include "Vq/Const/ConstItemPvp.h"

int main() {
    constexpr ItemId COUNT = 2000;
    const CItemStage stage;
    // Weapons with a requirement and two upgrades: about the longest tooltips that there are.
    TArray<ByteArray> messages;
    for (ItemId item = 1; item <= COUNT; ++item) {
        const ItemArms& arms = ConstItemGetArms()[item % 7];
        ItemMsgUpdate update = CItemStage::Describe(item, arms.type, arms.flags | ITEM_FLAG_SHOWS_VALUE);
        for (const CItemCodeList& codes :
             {ConstItemGetArmsCodes(arms, 90, arms.attribute, 8), ConstItemPvpGetUnlock(4 + item % 5).codes,
              ConstItemPvpGetUnlock(9 + item % 6).codes})
            for (const ItemCode code : codes)
                if (code.GetMod() != ITEM_MOD_UPGRADE_TARGET) update.detail.codes.Add(code.word);
        messages.Add(ByteArray(TMsgEncoded(update)));
    }
    const double seconds = BenchSeconds([&] {
        ItemCliReset();
        for (const ByteArray& message : messages) MsgChannelGet().Dispatch(message);
        TextBuffersTrim();
    });
    BenchReport("2,000 items with their names", seconds * 1e3, "ms", seconds / 0.010,
                "of the 10 ms aimed at");
}
