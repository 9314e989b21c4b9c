// The checkout, and the receipt that follows it.
#include "Base/Rtl/Str.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Net/Cli/NetEvents.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiCtlBtn.h"
#include "Vq/Ui/Store/Assets.h"
#include "Vq/Ui/Store/StorePages.h"

namespace {

constexpr TFrameMsg<StoreReceipt> TOTALS_MSG_SHOW_RECEIPT;

// A row for each EStoreAmount, which is also the child code of the amount.
class CTotals final : public CStorePanel {
    static constexpr uint32_t LABELS = STORE_AMOUNTS;

public:
    void OnFrameCreate() {
        constexpr TextId texts[STORE_AMOUNTS] = {TEXT_STORE_SUBTOTAL, TEXT_STORE_SAVED, TEXT_STORE_CHARGED,
                                                 TEXT_STORE_TAX, TEXT_STORE_TOTAL};
        for (uint32_t row = 0; row < STORE_AMOUNTS; ++row) {
            const EConstTxtStyle style = row == STORE_AMOUNT_TOTAL ? TEXT_STYLE_HEADER1 : TEXT_STYLE_BODY;
            FrameSetTextStyle(Create(row, StorePriceProc(), FRAME_STYLE_MEASURED), style);
            AddText(LABELS + row, texts[row],
                    {.textStyle = style, .color = UI_COLOR_GOLD, .styles = CTLTEXT_STYLE_SINGLE_LINE});
            Show(row, CodedView());
        }
    }

    void Arrange(CFrameMargins& margins) override {
        const float gap = GetHalfLine();
        margins.Shrink(gap, FRAME_MARGINS_LEFT | FRAME_MARGINS_RIGHT | FRAME_MARGINS_TOP);
        for (uint32_t row = 0; row < STORE_AMOUNTS; ++row) {
            if (!FrameIsShown(Child(row))) continue;
            const float height = CFrameMargins(margins).Place(Child(LABELS + row), STORE_TOP_LEFT).Height();
            margins.Place(Child(row), FRAME_MARGINS_TOP | FRAME_MARGINS_RIGHT | FRAME_MARGINS_CONSUME_Y,
                          {.height = FrameAtLeast(height)});
            margins.Shrink(gap, FRAME_MARGINS_TOP);
        }
    }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        CFrameClass::OnFrameMeasure(available, desired);
        desired.x = 0;
        for (uint32_t row = 0; row < STORE_AMOUNTS; ++row)
            if (FrameIsShown(Child(row)))
                desired.x = std::max(desired.x, FrameMeasureUnbounded(Child(LABELS + row)).x +
                                                    6 * GetHalfLine() + FrameMeasureUnbounded(Child(row)).x);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(TOTALS_MSG_SHOW_RECEIPT, [&](const StoreReceipt& receipt) {
            for (uint32_t row = 0; row < STORE_AMOUNTS; ++row) {
                const bool isShown = receipt.amounts && (IsAlwaysShown(row) || (*receipt.amounts)[row] > 0);
                Show(row,
                     isShown ? StoreEncodeAmount((*receipt.amounts)[row], receipt.currency) : CodedView());
            }
        });
    }

private:
    static bool IsAlwaysShown(uint32_t row) {
        return row == STORE_AMOUNT_SUBTOTAL || row == STORE_AMOUNT_TOTAL;
    }

    // Without a value, the other rows are hidden.
    void Show(uint32_t row, CodedView value) const {
        for (const uint32_t code : {row, LABELS + row})
            FrameShow(Child(code), IsAlwaysShown(row) || !value.IsEmpty());
        CtlTextMlSetCodedText(Child(row), value.IsEmpty() ? TextEncodeId(TEXT_ID_EMPTY) : value);
        CtlInvalidate(m_frame);
        FrameInvalidateLayout(m_frame);
    }
};
constinit const TFrameProc<> StoreTotalsProc = FrameProcOf<CTotals>("StoreTotals");

class CCheckout final : public CStorePanel {
    enum : uint32_t { LIST, TOTALS = 3, HEADING };
    static constexpr uint32_t TIMER_GIVE_UP = 1;
    static constexpr float GIVE_UP_SECONDS = 600;

public:
    static FrameRecipe Base() {
        Log("FRAME_MSG_CLASS_CREATE");
        return CtlDefDlgProc();
    }

    void OnFrameCreate() {
        Create(LIST, StoreCartListProc(), STORE_CART_STYLE_COMPACT);
        FrameAddClass(Create(TOTALS, StoreTotalsProc(), FRAME_STYLE_MEASURED), StorePanelFrameProc());
        AddText(HEADING, TEXT_STORE_CHECK_ORDER);
        FrameRegisterMsg(m_frame, FRAME_MSG_NET, STORE_MSG_CHECKOUT_COMPLETE);
    }

    void Arrange(CFrameMargins& margins) override {
        const float line = FrameGetFontHeight(m_frame);
        margins.Shrink(line, FRAME_MARGINS_BOTTOM);
        margins.Place(Child(HEADING), STORE_BOTTOM_LEFT);
        margins.Shrink(line, FRAME_MARGINS_BOTTOM);
        margins.Place(Child(TOTALS), FRAME_MARGINS_RIGHT | FRAME_MARGINS_BOTTOM | FRAME_MARGINS_CONSUME_X);
        margins.Shrink(line, FRAME_MARGINS_RIGHT);
        margins.Place(Child(LIST), FRAME_MARGINS_FILL);
    }

    void OnFrameEnable(bool) override { Log("FRAME_MSG_ENABLE"); }
    void OnFrameTimer(const FrameMsgTimer&) override {
        FrameNotify(m_frame, STORE_CHECKOUT_NOTIFY_TIMED_OUT);
    }
    // Only logs the answer. The store's frame handles it.
    void OnFrameNet(const FrameMsgNet& net) override {
        net.On(NET_EVENT_SHOP_CHECKOUT, [](const NetShopCheckoutResult& answer) {
            LogPrintf(LOG_PERF, "%s %s", "IUi::Store::Checkout::CCheckout::OnFrameNet",
                      !answer.result                                     ? "NET_SUCCESS"
                      : answer.result == NET_ERR_TRANSACTION_IN_PROGRESS ? "NET_ERR_TRANSACTION_IN_PROGRESS"
                                                                         : "default");
        });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(FRAME_MSG_POST_CREATE, [&] { FrameAddClass(m_frame, StorePanelFrameProc()); });
        msg.On(STORE_CHECKOUT_MSG_GET, [&](TArray<NetShopLine>& order) {
            Log("STORE_CHECKOUT_MSG_GET");
            order = StoreGetCart().GetOrder();
            FrameEnable(Child(LIST), false);
            FrameRestartTimer(m_frame, TIMER_GIVE_UP, GIVE_UP_SECONDS);
        });
        msg.On(STORE_MSG_UPDATE_CART, [&] {
            Log("STORE_MSG_UPDATE_CART");
            SetSucceeded(false);
        });
        msg.On(STORE_MSG_CHECKOUT_COMPLETE, [&](bool hasSucceeded) {
            Log("STORE_MSG_CHECKOUT_COMPLETE");
            FrameEnable(Child(LIST), true);
            SetSucceeded(hasSucceeded);
        });
    }

private:
    static void Log(const char* message) {
        LogPrintf(LOG_PERF, "%s %s", "IUi::Store::Checkout::CCheckout::FrameProc", message);
    }
    void SetSucceeded(bool hasSucceeded) {
        if (std::exchange(m_hasSucceeded, hasSucceeded) != hasSucceeded)
            FrameNotify(m_frame, STORE_CHECKOUT_NOTIFY_OUTCOME_CHANGED);
    }

    bool m_hasSucceeded = false;
};

class CConfirm final : public CStorePanel {
    enum : uint32_t { GO_ON, CLOSE, ORDER, TOTALS };

public:
    static FrameRecipe Base() { return StorePanelFrameProc(); }

    void OnFrameCreate() {
        AddButton(GO_ON, TEXT_STORE_GO_ON);
        AddButton(CLOSE, TEXT_STORE_DONE);
        AddText(ORDER, TEXT_ID_EMPTY, {.textStyle = TEXT_STYLE_HEADER2, .styles = CTLTEXT_STYLE_CENTER});
        Create(TOTALS, StoreTotalsProc(), FRAME_STYLE_MEASURED);
    }

    void Arrange(CFrameMargins& margins) override {
        const float gap = GetHalfLine();
        margins.Shrink(gap, FRAME_MARGINS_TOP | FRAME_MARGINS_BOTTOM);
        margins.PlaceCenteredRow(Child(ORDER));
        margins.Shrink(5 * gap, FRAME_MARGINS_TOP);
        margins.PlaceCenteredRow(Child(TOTALS));
        margins.Shrink(4 * gap, FRAME_MARGINS_TOP);

        const float half = margins.GetRect().Width() / 2 + gap;
        CFrameMargins left = margins;
        left.Shrink(half, FRAME_MARGINS_RIGHT);
        left.Place(Child(GO_ON), FRAME_MARGINS_TOP | FRAME_MARGINS_RIGHT);
        margins.Shrink(half, FRAME_MARGINS_LEFT);
        margins.Place(Child(CLOSE), STORE_TOP_LEFT);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        for (const uint32_t code : {GO_ON, CLOSE})
            notify.On(code, CTL_BTN_NOTIFY_CLICKED, [&] {
                StorePlayClick();
                FrameNotify(m_frame, code == GO_ON ? STORE_CONFIRM_NOTIFY_GO_ON : STORE_CONFIRM_NOTIFY_CLOSE);
            });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(STORE_CONFIRM_MSG_SHOW, [&](const StoreReceipt& receipt) {
            CtlTextSetCodedText(Child(ORDER), TextEncodeId(TEXT_STORE_ORDER_NUMBER,
                                                           StrFromUtf8(std::to_string(receipt.orderNumber))));
            FrameSendMsg(Child(TOTALS), TOTALS_MSG_SHOW_RECEIPT, receipt);
        });
    }
};

}  // namespace

constinit const TFrameProc<> StoreCheckoutProc = FrameProcOf<CCheckout>("StoreCheckout");
constinit const TFrameProc<> StoreConfirmProc = FrameProcOf<CConfirm>("StoreConfirm");
