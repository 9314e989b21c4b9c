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
            AddText(COUNT, TEXT_ID_EMPTY, {.styles = CTLTEXT_STYLE_VCENTER, .name = u"TxtQuantity"});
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
        AddInventory({VnSellItemProc, [this](ItemId item) { return !IsGiven(item, true); }});
        AddDetail(VnSellItemProc(), u"ItemDetail");
        AddButtons({TEXT_VN_SELL, u"BtnSell", SOUND_SOLD, true});
        FrameSetForm(m_frame, u"VnSell");
    }

    bool CanAct() const override {
        const VnOrder order = VnItemGetOrder(Child(DETAIL));
        return order.price.gold && !IsGiven(order.item);
    }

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
        const bool isSent = CharCliTransact(
            CHAR_TRANSACTION_SELL,
            {.items = {&item, 1},
             .quantities = isAll ? std::span<const uint8_t>() : std::span<const uint8_t>(&count, 1)},
            {.gold = price.gold});
        if (isSent) m_given.Add({item, isAll});
        GmCtlGroupListRefresh(Child(LIST));
        return isSent;
    }
    void OnAnswer(bool isLast) override {
        isLast ? m_given.Clear() : m_given.RemoveAt(0);
        GmCtlGroupListRefresh(Child(LIST));
    }

    bool IsGiven(ItemId item, bool isWhole = false) const {
        return std::ranges::any_of(
            m_given, [&](const Given& given) { return given.item == item && (given.isWhole || !isWhole); });
    }

    // What the merchant has yet to take. Whole things leave the list at once, so that on a slow line, too,
    // the next press is for the next one, which the player has seen.
    struct Given {
        ItemId item;
        bool isWhole;
    };
    TArray<Given> m_given;
};

}  // namespace

constinit const TFrameProc<VnServiceParam> VnSellProc = FrameProcOf<CSell>("VnSell");
