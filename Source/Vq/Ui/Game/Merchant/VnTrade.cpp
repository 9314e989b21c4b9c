// A trader's pages. The server sets the prices: the player asks for the price of one thing, and takes it or
// leaves it.
#include <map>

#include "Engine/Frame/FrameForm.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Protocol/CharMerchantCodes.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/ItemParts/GmGold.h"
#include "Vq/Ui/Game/ItemParts/GmTipItem.h"
#include "Vq/Ui/Game/Merchant/Assets.h"
#include "Vq/Ui/Game/Merchant/VnItem.h"
#include "Vq/Ui/Game/Merchant/VnPages.h"
#include "Vq/Ui/Game/Merchant/VnProfessionButton.h"

namespace {

// What a page and its rows share.
struct Trader {
    bool isBuying = false;  // the player buys
    uint32_t kind = 0, units = 1;
    std::map<ItemId, uint32_t> prices = {};  // the last known; 0 for none
    uint32_t quotedPrice = 0;
};
struct TradeItem {
    std::shared_ptr<const Trader> trader;
    ItemId item = 0;
};

class CTradeItem final : public CVnItem {
    enum : uint32_t { LABEL = FIRST_OWN, UNKNOWN, LOTS };

public:
    void OnFrameCreate(const TradeItem& item) {
        m_trader = item.trader;
        CVnItem::OnFrameCreate(item.item);
    }

private:
    void Build() override {
        SetNameCount(m_trader->units);
        AddPrice(IsDetail() && m_trader->isBuying ? GOLD_STYLE_AFFORD : 0);
        if (!IsDetail()) {
            constexpr uint32_t right = CTLTEXT_STYLE_VCENTER | CTLTEXT_STYLE_RIGHT;
            AddText(LABEL, m_trader->isBuying ? TEXT_VN_LAST_PRICE : TEXT_VN_LAST_OFFER,
                    {.color = UI_COLOR_DISABLED, .styles = right, .name = u"TxtGoldLabel"});
            AddText(UNKNOWN, m_trader->isBuying ? TEXT_VN_NO_PRICE : TEXT_VN_NO_OFFER,
                    {.styles = right, .name = u"TxtGoldUnknown"});
            if (!m_trader->isBuying)
                AddText(LOTS, TEXT_ID_EMPTY,
                        {.fontFlags = GR_FONT_FLAG_SHADOW,
                         .styles = CTLTEXT_STYLE_VCENTER,
                         .name = u"TxtQuantity"});
        }
        SetForm(m_trader->isBuying ? u"VnTradeBuy-Item" : u"VnTradeSell-Item");
    }

    void Update(bool isOther) override {
        if (IsDetail()) return;
        if (isOther && Child(LOTS) && !(ItemCliGetData(GetItem()).flags & ITEM_FLAG_STACKABLE))
            SetForm(u"VnTradeSell-Item-NonStackable");
        const bool isKnown = GetPrice(1).gold;
        FrameShow(Child(PRICE), isKnown);
        FrameShow(Child(UNKNOWN), !isKnown);
        if (!Child(LOTS)) return;
        const uint32_t lots = ItemCliGetQuantity(GetItem()) / m_trader->units;
        const bool showsLots = m_trader->units > 1 || lots > 1;
        CtlTextSetCodedText(Child(LOTS),
                            showsLots ? TextEncodeId(TEXT_VN_COUNT, lots) : TextEncodeId(TEXT_ID_EMPTY));
        CtlTextSetColor(Child(LOTS), lots ? UI_COLOR_GOLD : UI_COLOR_ERROR);
    }

    VnPrice GetPrice(uint32_t) const override {
        if (IsDetail()) return {m_trader->quotedPrice};
        const auto found = m_trader->prices.find(GetItem());
        return {found == m_trader->prices.end() ? 0 : found->second};
    }
    FrameRecipe GetTip() const override {
        return m_trader->isBuying || m_trader->units < 2 ? CVnItem::GetTip()
                                                         : GmTipItemStackProc({GetItem(), m_trader->units});
    }

    std::shared_ptr<const Trader> m_trader;
};
constinit const TFrameProc<TradeItem> VnTradeItemProc = FrameProcOf<CTradeItem>("VnTradeItem");

// What both pages share. There is one quote at a time, dropped when the player selects something else or
// turns to another page.
class CTrade : public CVnPage {
protected:
    enum : uint32_t { QUOTE = FIRST_OWN, GROUND, ASK, HELP_QUOTE, FIRST_TRADE };
    enum EState : uint8_t { STATE_IDLE, STATE_REQUESTING_QUOTE, STATE_HAVE_QUOTE, STATE_TRANSACTING };

    void Join(const VnServiceParam& offer) {
        m_trader->isBuying = offer.service == CHAR_TRANSACTION_TRADE_BUY;
        m_trader->kind = offer.traderKind;
        m_trader->units = std::max(offer.unitsPerTrade, 1u);
        FrameSetLayer(Create(GROUND, UiCtlPanelProc().WithFlags(UI_CTL_PANEL_RAISED), 0, u"QuoteBackground"),
                      -1);
        Create(QUOTE, VnTradeItemProc({m_trader, 0}), VN_DETAIL_STYLE | FRAME_STYLE_HIDDEN, u"ItemDetail");
        AddButton(ASK, m_trader->isBuying ? TEXT_VN_ASK_PRICE : TEXT_VN_ASK_OFFER,
                  {FRAME_STYLE_DISABLED, u"BtnRequestQuote"});
        AddMarkup(HELP_QUOTE, m_trader->isBuying ? TEXT_VN_PRICE_HELP : TEXT_VN_OFFER_HELP,
                  {.name = u"TxtHelpQuote"});
        FrameRegisterMsg(m_frame, UI_MSG_VENDOR_PRICES, UI_MSG_VENDOR_QUOTE);
    }

    virtual bool IsTradable(ItemId item) const { return ItemCliValidate(item); }

    void OnFrameDestroy() override { DropQuote(); }

    void OnPageNotify(FrameNotifyMsg& notify) override {
        notify.On(ASK, CTL_BTN_NOTIFY_CLICKED, [&] {
            if (m_state != STATE_IDLE || !IsTradable(GetChosen())) return;
            m_item = GetChosen();
            SetState(STATE_REQUESTING_QUOTE);
            Send([&] { return RequestQuote(); });
            if (!IsWaiting()) SetState(STATE_IDLE);
        });
    }

    void OnPageMessage(FrameMsg& msg) override {
        msg.On(VN_PAGE_MSG_TAB_CHANGED, [&] {
            if (m_state != STATE_TRANSACTING) Reset();
        });
        msg.On(UI_MSG_VENDOR_QUOTE, [&](const UiMerchantQuote& quote) {
            TakeForgotten();
            if (m_state != STATE_REQUESTING_QUOTE || quote.item != m_item || !ItemCliValidate(m_item)) return;
            Settle();
            m_trader->quotedPrice = quote.price;
            SetState(STATE_HAVE_QUOTE);
            FrameSendMsg(Child(QUOTE), VN_DETAIL_MSG_SHOW, m_item);
        });
        msg.On(UI_MSG_VENDOR_PRICES, [&](const UiMerchantItems& list) {
            if ((list.service == CHAR_TRANSACTION_TRADE_BUY) != m_trader->isBuying) return;
            for (size_t i = 0; i < list.items.size(); ++i) m_trader->prices[list.items[i]] = list.prices[i];
            OnPrices(list.items);
            GmCtlGroupListRefresh(Child(LIST));
        });
    }
    virtual void OnPrices(std::span<const ItemId>) {}

    void OnChosen() override {
        if (m_state != STATE_TRANSACTING) Reset();
    }
    void OnDone() override {
        m_trader->prices[m_item] = m_trader->quotedPrice;
        GmCtlGroupListRefresh(Child(LIST));
        SetState(STATE_IDLE);
    }
    void OnUnanswered() override { Reset(); }
    void OnRefused(uint32_t error) override {
        if (error == CHAR_TRANSACT_ERROR_SOLD_OUT) OnSoldOut(m_item);
        Reset();
    }
    virtual void OnSoldOut(ItemId) {}

    bool CanAct() const override {
        return m_state == STATE_HAVE_QUOTE &&
               (!m_trader->isBuying || m_trader->quotedPrice <= ItemCliGetGold());
    }
    bool IsDealing() const override { return m_state == STATE_TRANSACTING; }
    bool Act() override {
        const CharGoods goods = {.items = {&m_item, 1}}, gold = {.gold = m_trader->quotedPrice};
        SetState(STATE_TRANSACTING);
        if (m_trader->isBuying ? CharCliTransact(CHAR_TRANSACTION_TRADE_BUY, gold, goods)
                               : CharCliTransact(CHAR_TRANSACTION_TRADE_SELL, goods, gold))
            return true;
        SetState(STATE_HAVE_QUOTE);
        return false;
    }

    void ShowState() override {
        const bool hasQuote = m_state == STATE_HAVE_QUOTE || m_state == STATE_TRANSACTING;
        FrameEnable(Child(ASK), m_state == STATE_IDLE && IsTradable(GetChosen()));
        FrameShow(Child(ASK), !hasQuote);
        FrameShow(Child(HELP_QUOTE), !hasQuote);
        FrameShow(Child(QUOTE), hasQuote);
    }

    // Gives the quote up, so that the player can choose again.
    void Reset() {
        if (m_state == STATE_REQUESTING_QUOTE) Forget();
        DropQuote();
        SetState(STATE_IDLE);
    }

    const std::shared_ptr<Trader> m_trader = std::make_shared<Trader>();
    EState m_state = STATE_IDLE;
    ItemId m_item = 0;  // that the quote is for

private:
    ECharTransaction GetService() const {
        return m_trader->isBuying ? CHAR_TRANSACTION_TRADE_BUY : CHAR_TRANSACTION_TRADE_SELL;
    }
    bool RequestQuote() const {
        const CharGoods goods = {.items = {&m_item, 1}};
        return m_trader->isBuying ? CharCliRequestQuote(GetService(), false, {}, goods)
                                  : CharCliRequestQuote(GetService(), false, goods, {});
    }
    void DropQuote() const {
        if (m_state == STATE_HAVE_QUOTE || m_state == STATE_REQUESTING_QUOTE) CharCliDropQuote(GetService());
    }
    void SetState(EState state) {
        m_state = state;
        Refresh();
    }
};

class CTradeBuy final : public CTrade {
    enum : uint32_t { FIRST_PROFESSION = FIRST_TRADE };

    void Build(const VnServiceParam& offer) override {
        Join(offer);
        if (m_trader->kind == CHAR_TRADER_UPGRADES) {
            for (const ECharProfession profession : VN_PROFESSIONS) AddProfession(profession);
            AddProfession(CHAR_PROFESSION_NONE);
        }
        AddHelp(m_trader->kind == ITEM_TYPE_CHARTER ? TEXT_VN_CHARTERS_HELP : TEXT_VN_TRADE_BUY_HELP);
        AddList([trader = m_trader](ItemId item) { return VnTradeItemProc({trader, item}); });
        AddPurse();
        AddButtons(
            {.caption = TEXT_VN_BUY, .name = u"BtnBuy", .doneSound = SOUND_BOUGHT, .ignoresRows = true});
        FrameSetForm(m_frame, u"VnTradeBuy");
        if (Child(FIRST_PROFESSION)) FrameSetForm(m_frame, u"VnTradeBuy-Professions");
    }

    void AddProfession(ECharProfession profession) {
        const uint32_t place = m_professionCount++;
        const FrameId button =
            Create(FIRST_PROFESSION + place, VnProfessionButtonProc(profession),
                   CTL_BTN_STYLE_RADIO | (place ? 0 : CTL_BTN_STYLE_GROUP), StrPrintf(u"profBtn%u", place));
        FrameSetUserData(button, profession);
    }
    // At first, the player sees what is for his own profession.
    void OnPrices(std::span<const ItemId> items) override {
        if (m_state != STATE_TRANSACTING) Reset();
        m_stock = TArray<ItemId>(items);
        if (!m_professionCount) return;
        m_profession = CharCliAgentGetPrimaryProfession(CharCliAgentGetControlled());
        for (uint32_t place = 0; place < m_professionCount; ++place) {
            const FrameId button = Child(FIRST_PROFESSION + place);
            CtlBtnSetChecked(button, FrameGetUserData<ECharProfession>(button) == m_profession);
        }
    }
    void OnSoldOut(ItemId item) override {
        m_stock.RemoveIf([&](ItemId other) { return other == item; });
        GmCtlGroupListRefresh(Child(LIST));
    }

    void List(TArray<GmCtlGroup>& groups) override {
        TArray<ItemId> shown = VnItemGetKnown(m_stock);
        if (m_profession) shown.RemoveIf([&](ItemId item) { return !IsFor(item, *m_profession); });
        groups.Add({.ids = std::move(shown)});
    }
    static bool IsFor(ItemId item, ECharProfession profession) {
        const ECharProfession own = ItemCliGetProfession(item);
        return profession == CHAR_PROFESSION_NONE || profession == CHAR_PROFESSION_ANY
                   ? own == CHAR_PROFESSION_NONE || own == CHAR_PROFESSION_ANY
                   : own == profession;
    }

    void OnPageNotify(FrameNotifyMsg& notify) override {
        CTrade::OnPageNotify(notify);
        if (notify.childCode < FIRST_PROFESSION) return;
        notify.On(notify.childCode, CTL_BTN_NOTIFY_CHECKED, [&] {
            m_profession = FrameGetUserData<ECharProfession>(notify.frame);
            GmCtlGroupListRefresh(Child(LIST));
        });
    }

    TArray<ItemId> m_stock;
    std::optional<ECharProfession> m_profession;  // none: all are shown
    uint32_t m_professionCount = 0;
};

// Whether a trader of that kind buys the item.
bool Takes(uint32_t kind, ItemId item) {
    const ItemData& data = ItemCliGetData(item);
    const auto has = [&](uint32_t flags) { return (data.flags & flags) != 0; };
    switch (kind) {
        case ITEM_TYPE_DYE: {
            const uint32_t color = ItemCliGetComponents(item).value_or(0);
            return data.type == kind && !has(ITEM_FLAG_BOUND) && color > 1 && color != 14;
        }
        case ITEM_TYPE_MATERIAL:
            return data.type == kind && has(ITEM_FLAG_RARE_MATERIAL) && !has(ITEM_FLAG_BOUND);
        case ITEM_TYPE_CHARTER:
        case ITEM_TYPE_SCROLL: return data.type == kind;
        case CHAR_TRADER_UPGRADES:
            return data.type == ITEM_TYPE_COMPONENT &&
                   ItemCliGetUpgradeTargetType(item) == ITEM_TYPE_ANY_ARMOR && !has(ITEM_FLAG_UNIDENTIFIED);
        case CHAR_TRADER_MATERIALS:
            return data.type == ITEM_TYPE_MATERIAL &&
                   !has(ITEM_FLAG_BOUND | ITEM_FLAG_RARE_MATERIAL | ITEM_FLAG_RARE);
        default: return false;
    }
}

class CTradeSell final : public CTrade {
    void Build(const VnServiceParam& offer) override {
        Join(offer);
        AddHelp(TEXT_VN_TRADE_SELL_HELP);
        AddInventory({.makeRow =
                          [trader = m_trader](ItemId item) {
                              return VnTradeItemProc({trader, item});
                          },
                      .isListed = [kind = m_trader->kind](ItemId item) { return Takes(kind, item); }});
        AddButtons(
            {.caption = TEXT_VN_SELL, .name = u"BtnSell", .doneSound = SOUND_BOUGHT, .ignoresRows = true});
        FrameRegisterMsg(m_frame, UI_MSG_ITEM_OUT_OF_BAG, UI_MSG_ITEM_CHANGED);
        FrameSetForm(m_frame, u"VnTradeSell");
    }

    bool IsTradable(ItemId item) const override {
        return ItemCliValidate(item) && ItemCliGetQuantity(item) >= m_trader->units;
    }

    void OnPageNotify(FrameNotifyMsg& notify) override {
        CTrade::OnPageNotify(notify);
        notify.On(LIST, VN_INVENTORY_NOTIFY_LISTED, [&](const TArray<ItemId>& items) { Inquire(items); });
    }
    // Asks for the prices of items that haven't been asked for yet, the last first.
    void Inquire(const TArray<ItemId>& items) {
        TArray<ItemId> unasked;
        for (const ItemId item : items)
            if (m_trader->prices.try_emplace(item).second) unasked.Add(item);
        while (!unasked.IsEmpty()) {
            const size_t count = std::min<size_t>(unasked.Count(), CHAR_MAX_TRANSACT_ITEM_COUNT);
            const std::span<const ItemId> last = std::span(unasked).last(count);
            CharCliRequestQuote(CHAR_TRANSACTION_TRADE_SELL, true, {.items = last}, {});
            unasked.RemoveAt(unasked.Count() - count, count);
        }
    }

    void OnPageMessage(FrameMsg& msg) override {
        CTrade::OnPageMessage(msg);
        msg.On(UI_MSG_ITEM_OUT_OF_BAG, [&](const UiItemInBag& gone) {
            if (gone.item == m_item) OnGone();
        });
        msg.On(UI_MSG_ITEM_CHANGED, [&](ItemId item) {
            if (item == m_item && !IsTradable(item)) OnGone();
        });
    }
    // The quoted item has left the bags: sold, if a deal is under way, though the server may confirm that
    // later.
    void OnGone() {
        if (m_state == STATE_TRANSACTING)
            Succeed();
        else if (m_state != STATE_IDLE)
            Reset();
    }
};

}  // namespace

constinit const TFrameProc<VnServiceParam> VnTradeBuyProc = FrameProcOf<CTradeBuy>("VnTradeBuy");
constinit const TFrameProc<VnServiceParam> VnTradeSellProc = FrameProcOf<CTradeSell>("VnTradeSell");
