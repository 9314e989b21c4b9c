// The windows of merchants: those of the sandbox, or the test itself in their place.
//
//     Visit(FOLK_SMITH, u"Craft");
//     ui.Find("VnCraft/BtnCraft").Click();
#pragma once

#include <sstream>

#include "Engine/Controls/Page/CtlPage.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Ui/Game/Panels/GmTradeMsg.h"
#include "Vq/Ui/Msg/UiMsgMerchant.h"

class CMerchantStage : public testing::Test {
protected:
    explicit CMerchantStage(const PlayStageDesc& desc = {}) : stage(desc) {}
    void TearDown() override { CharCliSetConnection(nullptr); }

    // Goes to somebody and talks to him.
    void Ask(EFolk folk, std::u16string_view question) {
        stage.TalkTo(folk);
        if (question.empty()) return;
        EXPECT_TRUE(stage.WaitFor([&] { return ChooseOption(question); }, 10));
    }
    // And opens the tab. Some have to be asked.
    UiTarget Visit(EFolk folk, std::u16string_view tab = {}, std::u16string_view question = {}) {
        if (ui.Shows("Vendor/BtnExit")) ui.Find("Vendor/BtnExit").Click();
        Ask(folk, question);
        const auto isOpen = [&] {
            return stage.GetDialog(DLG_MERCHANT) || stage.GetDialog(DLG_MERCHANT_TALK);
        };
        EXPECT_TRUE(stage.WaitFor(isOpen, 10));
        ui.Wait(0.5f);
        if (!tab.empty()) OpenTab(tab);
        return ui.Find(stage.GetDialog(DLG_MERCHANT) ? "Vendor" : "NPCInteract");
    }
    void OpenTab(std::u16string_view caption) {
        for (uint32_t page = 0;; ++page) {
            const UiTarget tab = ui.Find(StrPrintf("Vendor/0/%u", CtlPageGetBtnCode(page)));
            if (!tab.Exists()) return ADD_FAILURE() << StrToUtf8(caption);
            if (tab.GetText() == caption) return tab.Click();
        }
    }
    // As a merchant would, but from the test itself.
    void Offer(VnServiceParam offer, bool isNewMerchant = true) {
        offer.merchant = CharCliAgentGetControlled();
        offer.isNewMerchant = isNewMerchant;
        FrameBroadcastMsg(UI_MSG_VENDOR_SERVICE, offer);
        ui.Wait(0.5f);
    }

    // In a conversation, whose texts may have been made longer.
    bool ChooseOption(std::u16string_view question) {
        if (!ui.Shows("GmNpcPage")) return false;
        for (const FrameId option : CtlGetChildren(ui.Find("GmNpcPage"))) {
            const UiTarget target(ui, option);
            if (!target.GetText().starts_with(question)) continue;
            target.Click();
            return true;
        }
        return false;
    }

    void Settle() { stage.Wait(0.3f); }
    // What is wrong with these windows alone.
    std::string Audit() {
        std::istringstream all(ui.Audit());
        std::string own;
        for (std::string line; std::getline(all, line);)
            if (line.find("/Vendor") != line.npos || line.find("/NPCInteract") != line.npos)
                own += line + '\n';
        return own;
    }

    CPlayStage stage;
    UiTest& ui = stage.ui;
    CPlayer& player = stage.client.GetPlayer();
    CMsgRecorder sent;  // what the player sends, once it is his connection
};
