// The page on which the player buys from a merchant.
#include "Engine/Frame/FrameForm.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Ui/Game/ItemParts/GmGold.h"
#include "Vq/Ui/Game/Merchant/Assets.h"
#include "Vq/Ui/Game/Merchant/VnItem.h"
#include "Vq/Ui/Game/Merchant/VnPages.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

namespace {

struct BuyItem {
    ItemId item = 0;
    float priceFactor = 1;
};

class CBuyItem final : public CVnItem {
public:
    void OnFrameCreate(const BuyItem& item) {
        m_priceFactor = item.priceFactor;
        CVnItem::OnFrameCreate(item.item);
    }

private:
    void Build() override {
        AddPrice(GOLD_STYLE_AFFORD);
        if (IsDetail()) {
            AddQuantity();
            FrameRegisterMsg(m_frame, UI_MSG_GOLD_CHANGED);
        }
        SetForm(u"VnBuy-Item");
    }

    void Update(bool isOther) override {
        const uint32_t price = GetPrice(1).gold;
        const uint32_t affordable = price ? std::max(ItemCliGetGold() / price, 1u) : UINT32_MAX;
        SetMaxQuantity(std::min(affordable, VnItemGetOrderMax(GetItem())), isOther ? 1 : 0);
    }

    VnPrice GetPrice(uint32_t quantity) const override {
        constexpr double markup = 2;
        return VnPrice::Round(ItemCliGetData(GetItem()).value * m_priceFactor * markup) * quantity;
    }

    double m_priceFactor = 1;
};
constinit const TFrameProc<BuyItem> VnBuyItemProc = FrameProcOf<CBuyItem>("VnBuyItem");

class CBuy final : public CVnPage {
    void Build(const VnServiceParam& offer) override {
        m_items = TArray<ItemId>(offer.items);
        const float factor = offer.priceFactor;
        AddHelp(TEXT_VN_BUY_HELP);
        AddList([factor](ItemId item) { return VnBuyItemProc({item, factor}); });
        AddDetail(VnBuyItemProc({0, factor}));
        AddPurse();
        AddButtons({TEXT_VN_BUY, u"BtnBuy", SOUND_BOUGHT, true});
        FrameSetForm(m_frame, u"VnBuy");
    }

    void List(TArray<GmCtlGroup>& groups) override { groups.Add({.ids = VnItemGetKnown(m_items)}); }

    bool CanAct() const override {
        const VnOrder order = VnItemGetOrder(Child(DETAIL));
        return order.item && order.price.gold <= ItemCliGetGold();
    }
    bool Act() override {
        const auto [item, quantity, price] = VnItemGetOrder(Child(DETAIL));
        const auto count = static_cast<uint8_t>(quantity);
        return CharCliTransact(CHAR_TRANSACTION_BUY, {.gold = price.gold},
                               {.items = {&item, 1}, .quantities = {&count, 1}});
    }

    TArray<ItemId> m_items;
};

}  // namespace

constinit const TFrameProc<VnServiceParam> VnBuyProc = FrameProcOf<CBuy>("VnBuy");
