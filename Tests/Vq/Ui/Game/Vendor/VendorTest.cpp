#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Tests/Vq/Ui/Game/Fixture/RecordingPanels.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Ui/Msg/UiMsgVendor.h"

namespace {

TEST(Vendor, ServicesOfAMerchantShareAWindowButForTheLargeOnes) {
    CPlayStage stage({.panels = RecordingPanelsCreate()});
    const AgentId own = CharCliAgentGetControlled();
    FrameBroadcastMsg(UI_MSG_VENDOR_SERVICE, {CHAR_TRANSACTION_BUY, own, true});
    const FrameId shop = stage.GetDialog(DLG_VENDOR);
    FrameBroadcastMsg(UI_MSG_VENDOR_SERVICE, {CHAR_TRANSACTION_SELL, own});
    EXPECT_TRUE(FrameIsValid(shop) && !stage.GetDialog(DLG_VENDOR_TALK));
    FrameBroadcastMsg(UI_MSG_VENDOR_SERVICE, {CHAR_TRANSACTION_GUILD_TABARD, own});
    EXPECT_TRUE(!FrameIsValid(shop) && stage.GetDialog(DLG_VENDOR));
}

}  // namespace
