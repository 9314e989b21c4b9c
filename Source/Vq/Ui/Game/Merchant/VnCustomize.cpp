// The page on which a weapon is made the player's own, for a fee.
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/FrameForm.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Ui/Game/ItemParts/Assets.h"
#include "Vq/Ui/Game/ItemParts/GmGold.h"
#include "Vq/Ui/Game/Merchant/Assets.h"
#include "Vq/Ui/Game/Merchant/VnItem.h"
#include "Vq/Ui/Game/Merchant/VnPages.h"

namespace {

class CCustomizeItem : public CVnItem {
    enum : uint32_t { CUSTOMIZED = FIRST_OWN };

    void Build() override {
        if (!IsDetail())
            AddText(CUSTOMIZED, TEXT_VN_CUSTOMIZED,
                    {.textStyle = TEXT_STYLE_DEEMPHASIS,
                     .styles = CTLTEXT_STYLE_VCENTER | CTLTEXT_STYLE_RIGHT,
                     .name = u"TxtCustomized"});
        SetForm(u"VnCustomize-Item");
    }

    void Update(bool) override {
        const bool isCustomized = ItemCliHasCustomText(GetItem());
        CtlTextMlSetColor(Child(NAME), isCustomized ? UI_COLOR_DISABLED : UI_COLOR_TEXT);
        if (!IsDetail()) FrameShow(Child(CUSTOMIZED), isCustomized);
    }
};
constinit const TFrameProc<ItemId> VnCustomizeItemProc = FrameProcOf<CCustomizeItem>("VnCustomizeItem");

class CCustomizeDetail final : public CCustomizeItem {
public:
    void OnFrameCreate(VnPrice fee) {
        m_fee = fee;
        AddPrice(GOLD_STYLE_AFFORD);
        CCustomizeItem::OnFrameCreate(0);
    }

private:
    VnPrice GetPrice(uint32_t) const override { return m_fee; }

    VnPrice m_fee;
};
constinit const TFrameProc<VnPrice> VnCustomizeDetailProc =
    FrameProcOf<CCustomizeDetail>("VnCustomizeDetail");

// Customized weapons are listed too, so that the player sees why they can't be customized again.
bool IsListed(ItemId item) {
    return ItemCliGetData(item).flags & ITEM_FLAG_WEAPON &&
           (ItemCliHasCustomText(item) || ItemCliIsCustomizable(item));
}

class CCustomize final : public CVnPage {
    void Build(const VnServiceParam& offer) override {
        AddHelp(TEXT_VN_CUSTOMIZE_HELP);
        AddInventory({.makeRow = VnCustomizeItemProc, .isListed = IsListed, .showsWorn = true});
        AddDetail(VnCustomizeDetailProc(VnPrice{offer.fee}), u"ItemDetail");
        AddButtons({TEXT_VN_CUSTOMIZE, u"BtnCustomize", SOUND_UPGRADE});
        FrameSetForm(m_frame, u"VnCustomize");
    }

    bool CanAct() const override {
        const VnOrder order = VnItemGetOrder(Child(DETAIL));
        return order.item && ItemCliIsCustomizable(order.item) && order.price.gold <= ItemCliGetGold();
    }
    bool Act() override {
        const VnOrder order = VnItemGetOrder(Child(DETAIL));
        return CharCliTransact(CHAR_TRANSACTION_CUSTOMIZE,
                               {.gold = order.price.gold, .items = {&order.item, 1}}, {});
    }
};

}  // namespace

constinit const TFrameProc<VnServiceParam> VnCustomizeProc = FrameProcOf<CCustomize>("VnCustomize");
