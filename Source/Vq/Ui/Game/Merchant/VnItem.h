// The base of the items on merchants' pages. The same class makes the rows of a list and, with
// VN_DETAIL_STYLE, the large view of the selected item. A page's own class adds prices and quantities, and
// names its two forms.
//
//     class CBuyItem final : public CVnItem {
//         void Build() override {
//             AddPrice(GOLD_STYLE_AFFORD);
//             if (IsDetail()) AddQuantity();
//             SetForm(u"VnBuy-Item");                                 the detail's is VnBuy-Item-Detail
//         }
//         void Update(bool isOther) override { SetMaxQuantity(GetAffordable(), isOther ? 1 : 0); }
//         VnPrice GetPrice(uint32_t quantity) const override { return GetUnitPrice(GetItem()) * quantity; }
//     };
//
// On the interactive thread.
#pragma once

#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Merchant/VnPage.h"
#include "Vq/Ui/Game/Merchant/VnPrice.h"

// What the player gets or gives when he presses the main button.
struct VnOrder {
    ItemId item = 0;  // none when nothing is shown, or it has gone
    uint32_t quantity = 0;
    VnPrice price;
};
inline constexpr TFrameMsg<FrameNothing, VnOrder> VN_ITEM_MSG_GET_ORDER;
inline VnOrder VnItemGetOrder(FrameId detail) { return FrameSendMsg(detail, VN_ITEM_MSG_GET_ORDER); }

class CVnItem : public CUiPanel {
public:
    static FrameRecipe Base(uint32_t& styles);

    void OnFrameCreate(ItemId item);
    void OnFrameMouseFocus(bool isOver) override;
    void OnFrameNotify(FrameNotifyMsg& notify) override;
    void OnMessage(FrameMsg& msg) final;

protected:
    enum : uint32_t { IMAGE, NAME, DESCRIPTION, PRICE, QUANTITY, FIRST_OWN };  // child codes

    virtual void Build() = 0;
    // Called for another item, and when the item has changed or, if the class has registered for that, the
    // player's gold.
    virtual void Update(bool /*isOther*/) {}
    virtual VnPrice GetPrice(uint32_t /*quantity*/) const { return {}; }
    virtual uint32_t GetRowQuantity() const { return 1; }
    virtual void AdjustNameStyle(uint32_t& /*style*/) const {}  // EItemNameStyle
    virtual FrameRecipe GetTip() const;                         // for rows only
    virtual void OnItemMessage(FrameMsg&) {}

    void AddPrice(uint32_t goldStyles) const;
    void AddQuantity() const;
    void SetForm(std::u16string_view name) const;
    // The box for the quantity shows only while max is above 1. A value of 0 keeps what the player has
    // chosen.
    void SetMaxQuantity(uint32_t max, uint32_t value) const;
    void SetNameCount(uint32_t count);
    void Refresh(bool isOther);

    bool IsDetail() const { return HasStyle(VN_DETAIL_STYLE); }
    // An item that exists, or 0.
    ItemId GetItem() const { return ItemCliValidate(m_item) ? m_item : 0; }
    uint32_t GetQuantity() const;

private:
    void Show(ItemId item);
    void Describe();

    ItemId m_item = 0;
    uint32_t m_nameCount = 0;
};

// The most that one order can hold.
uint32_t VnItemGetOrderMax(ItemId item);
// The items that exist, each once: a server may name unknown ones, or one twice.
TArray<ItemId> VnItemGetKnown(std::span<const ItemId> items);
