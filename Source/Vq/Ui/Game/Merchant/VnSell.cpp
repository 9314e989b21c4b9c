// The page on which the player sells to a merchant.
#include "Engine/Frame/FrameForm.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Ui/Game/Merchant/Assets.h"
#include "Vq/Ui/Game/Merchant/VnItem.h"
#include "Vq/Ui/Game/Merchant/VnPages.h"
#include "Vq/Ui/Game/Merchant/VnQuantity.h"
#include "Vq/Ui/Game/Panels/GmItemHelpers.h"

namespace {

class CSellItem final : public CVnItem {
    enum : uint32_t { COUNT = FIRST_OWN };

    void Build() override {
        AddPrice(0);
        if (IsDetail())
            AddQuantity();
        else
            AddText(
                COUNT, TEXT_ID_EMPTY,
                {.fontFlags = GR_FONT_FLAG_SHADOW, .styles = CTLTEXT_STYLE_VCENTER, .name = u"TxtQuantity"});
        SetForm(u"VnSell-Item");
    }

    void Update(bool isOther) override {
        const uint32_t all = GetRowQuantity();
        if (!IsDetail())
            return CtlTextSetCodedText(
                Child(COUNT), all > 1 ? TextEncodeId(TEXT_VN_COUNT, all) : TextEncodeId(TEXT_ID_EMPTY));
        SetMaxQuantity(all, isOther ? all : 0);
        // A message has one byte for a quantity, and none for a whole stack.
        if (GetQuantity() < all && GetQuantity() > UINT8_MAX)
            FrameSendMsg(Child(QUANTITY), VN_QUANTITY_MSG_SET_VALUE, UINT8_MAX);
    }

    uint32_t GetRowQuantity() const override { return ItemCliGetQuantity(GetItem()); }
    VnPrice GetPrice(uint32_t quantity) const override {
        return VnPrice{ItemCliGetData(GetItem()).value} * quantity;
    }
};
constinit const TFrameProc<ItemId> VnSellItemProc = FrameProcOf<CSellItem>("VnSellItem");

class CSell final : public CVnPage {
    void Build(const VnServiceParam&) override {
        AddHelp(TEXT_VN_SELL_HELP);
        AddInventory({VnSellItemProc});
        AddDetail(VnSellItemProc(), u"ItemDetail");
        AddButtons({TEXT_VN_SELL, u"BtnSell", SOUND_SOLD, true});
        FrameSetForm(m_frame, u"VnSell");
    }

    bool CanAct() const override { return VnItemGetOrder(Child(DETAIL)).price.gold; }

    CodedView GetQuestion() const override {
        const auto [item, quantity, price] = VnItemGetOrder(Child(DETAIL));
        return GmItemIsDear(item)
                   ? TextEncodeId(TEXT_VN_SELL_ASK, ItemCliGetName(item, ITEM_NAME_FULL, quantity))
                   : CodedView();
    }

    bool Act() override {
        const auto [item, quantity, price] = VnItemGetOrder(Child(DETAIL));
        const auto count = static_cast<uint8_t>(quantity);
        const bool isAll = quantity == ItemCliGetQuantity(item);
        return CharCliTransact(
            CHAR_TRANSACTION_SELL,
            {.items = {&item, 1},
             .quantities = isAll ? std::span<const uint8_t>() : std::span<const uint8_t>(&count, 1)},
            {.gold = price.gold});
    }
};

}  // namespace

constinit const TFrameProc<VnServiceParam> VnSellProc = FrameProcOf<CSell>("VnSell");
