#include "Vq/Ui/Game/Merchant/VnFrame.h"

#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Merchant/Assets.h"
#include "Vq/Ui/Game/Merchant/VnPage.h"
#include "Vq/Ui/Game/Merchant/VnPages.h"
#include "Vq/Ui/Game/Panels/GmTradeMsg.h"

namespace {

struct VnServiceDesc {
    const TFrameProc<VnServiceParam>* page = nullptr;
    TextId title = TEXT_ID_NONE;
};
VnServiceDesc GetDesc(ECharTransaction service) {
    switch (service) {
        case CHAR_TRANSACTION_ACCT_NAME_SET: return {&VnAcctNameSetProc, TEXT_VN_ACCOUNT_TITLE};
        case CHAR_TRANSACTION_BUY: return {&VnBuyProc, TEXT_VN_BUY};
        case CHAR_TRANSACTION_COLLECT: return {&VnCollectProc, TEXT_VN_COLLECT_TITLE};
        case CHAR_TRANSACTION_CRAFT: return {&VnCraftProc, TEXT_VN_CRAFT};
        case CHAR_TRANSACTION_CUSTOMIZE: return {&VnCustomizeProc, TEXT_VN_CUSTOMIZE};
        case CHAR_TRANSACTION_GUILD_ADJUST_FACTION: return {&VnGuildFactionProc, TEXT_VN_ENVOY_TITLE};
        case CHAR_TRANSACTION_GUILD_ADD_SERVICE: return {&VnGuildAddServiceProc, TEXT_VN_HALL_TITLE};
        case CHAR_TRANSACTION_GUILD_REGISTER: return {&VnGuildRegisterProc, TEXT_VN_GUILD_TITLE};
        case CHAR_TRANSACTION_GUILD_TABARD: return {&VnGuildTabardProc, TEXT_VN_TABARD_TITLE};
        case CHAR_TRANSACTION_LEARN_SKILL: return {&VnLearnSkillProc, TEXT_VN_LEARN_TITLE};
        case CHAR_TRANSACTION_SELL: return {&VnSellProc, TEXT_VN_SELL};
        case CHAR_TRANSACTION_TRADE_BUY: return {&VnTradeBuyProc, TEXT_VN_TRADE_BUY};
        case CHAR_TRANSACTION_TRADE_SELL: return {&VnTradeSellProc, TEXT_VN_TRADE_SELL};
        case CHAR_TRANSACTION_UNLOCK_HERO: return {&VnUnlockHeroProc, TEXT_VN_HERO_TITLE};
        case CHAR_TRANSACTION_UNLOCK_ITEM: return {&VnUnlockItemProc, TEXT_VN_UPGRADE_TITLE};
        case CHAR_TRANSACTION_UNLOCK_SKILL: return {&VnUnlockSkillProc, TEXT_VN_SKILL_TITLE};
        default: return {};
    }
}

class CVnFrame final : public CUiPanel {
    enum { PAGES };

public:
    void OnFrameCreate() {
        Create(PAGES, UiCtlTabPageProc(),
               CTL_PAGE_STYLE_HIDE_SINGLE_TAB | FRAME_STYLE_PARENT_SIZE | FRAME_STYLE_FILL_PARENT);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(MERCHANT_MSG_ADD_SERVICE, [&](const VnServiceParam& offer) {
            const VnServiceDesc desc = GetDesc(offer.service);
            ASSERT(desc.page);
            // A window that can't be stretched is as high as its page.
            CtlPageAddPage(Child(PAGES), TextEncodeId(desc.title), FRAME_STYLE_MEASURED, m_pageCount++,
                           (*desc.page)(offer));
            FrameInvalidateSize(m_frame);
        });
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        desired = FrameMeasure(Child(PAGES), available);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(PAGES, CTL_PAGE_NOTIFY_SHOWN, [&] {
            for (uint32_t page = 0; page < m_pageCount; ++page)
                FrameSendMsg(CtlPageGetPage(Child(PAGES), page), VN_PAGE_MSG_TAB_CHANGED);
        });
        notify.On(PAGES, CTL_PAGE_NOTIFY_PAGE, [&](const FrameNotifyMsg& page) {
            page.On(page.childCode, VN_PAGE_NOTIFY_CLOSE, [&] { FrameDestroy(m_frame); });
        });
    }

private:
    uint32_t m_pageCount = 0;
};

}  // namespace

constinit const TFrameProc<> VnFrameProc = FrameProcOf<CVnFrame>("VnFrame");

bool VnFrameHasPage(ECharTransaction service) { return GetDesc(service).page; }
