#include "Vq/Ui/Store/Store.h"

#include "Engine/Dialog/DlgMsg.h"
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Vq/Lang/Lang.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Ui/Common/Assets.h"
#include "Vq/Ui/Common/UiLanguage.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Dialog/Assets.h"
#include "Vq/Ui/Dialog/UiMsgBox.h"
#include "Vq/Ui/Msg/UiMsgStore.h"
#include "Vq/Ui/Store/Assets.h"
#include "Vq/Ui/Store/StoreBackdrop.h"
#include "Vq/Ui/Store/StoreChildren.h"
#include "Vq/Ui/Store/StoreFiles.h"
#include "Vq/Ui/Store/StorePages.h"

namespace {

using enum StoreChildren::EChild;

constexpr const char* STATE_NAMES[STORE_STATES] = {
    "STORE_STATE_CHECKOUT",       "STORE_STATE_CONFIRMATION", "STORE_STATE_CREATE_LOGIN",
    "STORE_STATE_CREATE_NEW",     "STORE_STATE_GET_CATALOG",  "STORE_STATE_LOGIN_EXISTING",
    "STORE_STATE_PHONE_PAYMENT",  "STORE_STATE_PROMO",        "STORE_STATE_DISPLAY",
    "STORE_STATE_STORE_CAMPAIGN", "STORE_STATE_STORE_UPGRADE"};

StoreAccount GetAccount() {
    StoreAccount account = {NetGameClientGetAccountFeatures(), NetGameClientGetAccountAccess()};
    for (uint32_t kind = 0; kind < STORE_KINDS; ++kind)
        account.counts[kind] = NetGameClientGetAccountItemCount(kind);
    return account;
}

// Whether the order was sent, but no answer could be understood.
bool IsOutcomeUnknown(ENetError error) {
    return error == NET_ERR_CONNECTION_LOST || error == NET_ERR_TIMEOUT || error == NET_ERR_PROTOCOL;
}

// The forward link of a state leads to where the Back button returns. The back link is the checkout, while
// the cart is ready.
class CStore final : public CFrameClass {
public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= FRAME_STYLE_FILL_PARENT | FRAME_STYLE_RENDER_3D;
        return {};
    }

    void OnFrameCreate(const UiStoreParams& params) {
        m_params = params;
        SetUpCart();
        FrameRegisterMsg(m_frame, FRAME_MSG_UPDATE, FRAME_MSG_LANGUAGE, FRAME_MSG_NET, FRAME_MSG_PREPARE,
                         UI_MSG_GAME_LEAVE, STORE_MSG_ADD_TO_CART, STORE_MSG_SET_CATEGORY, STORE_MSG_GET_CART,
                         STORE_MSG_GET_CATEGORY, STORE_MSG_GET_LISTED, STORE_MSG_ITEM_SHOW_DETAILS,
                         STORE_MSG_REMOVE_TO_CART, STORE_MSG_SHOW_PROMOTION, STORE_MSG_UPDATE_TO_CART);
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_DIALOG, 0);
        FrameGamepadRegister(m_frame);
        StoreRequestArt();
        Request(NetGameClientShopInit);
        CheckLanguage();
    }

    void OnFrameDestroy() override {
        StoreFileCacheEmpty();
        NetGameClientShopEnd();
        FrameUnregisterMsg(m_frame, FRAME_MSG_LANGUAGE);
        UiLanguageRestorePreferred();
    }

    void OnFrameUpdate(const FrameMsgUpdate& update) override { m_backdrop.Update(update.seconds); }
    // While the store fades out, the screen behind it draws its own scene again.
    void OnFrameRender3d(const FrameMsgRender3d& render) override {
        if (!m_isClosing) m_backdrop.Render(render.seconds);
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (!IsIn(STORE_STATE_GET_CATALOG)) m_backdrop.AddContent(m_state.Get(), update);
    }
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        constexpr float narrowest = 980;  // with room for the checkout
        if (const bool isNarrow = layout.size.x < narrowest; std::exchange(m_isNarrow, isNarrow) != isNarrow)
            SetForm();
    }
    void OnFrameLanguage(const FrameMsgLanguage&) override { m_cart.CheckRegion(StoreGetRegion()); }

    void OnFramePrepare(float) override {
        static uint32_t s_loggedState = UiInterfaceState::NONE;
        if (std::exchange(s_loggedState, m_state.Get()) != m_state.Get())
            LogPrintf(LOG_PERF, "CStore::OnFramePrepare currentState = %s", GetStateName());
        for (uint32_t category = 0; category < STORE_CATEGORIES; ++category)
            if (IsIn(STORE_STATE_DISPLAY) || IsIn(STORE_STATE_STORE_START + category))
                StoreFileRequestCategory(category);
        StoreFilePoll();
        OpenWhenReady();
    }

    void OnFrameNet(const FrameMsgNet& net) override {
        net.On(NET_EVENT_ACCOUNT_RIGHTS, [&] { OnAccountChanged(); });
        net.On(NET_EVENT_ACCOUNT_ITEMS, [&] { OnAccountChanged(); });
        if (m_isClosing) return;
        // Answers may still come to a store that was closed before this one.
        if (Child(OPENING)) {
            net.On(NET_EVENT_SHOP_INIT, [&](const NetShopInitResult& answer) { OnShopOpened(answer); });
            net.On(NET_EVENT_SHOP_CATALOG, [&](const NetShopCatalog& answer) { OnCatalog(answer); });
        }
        if (Child(ORDERING))
            net.On(NET_EVENT_SHOP_CHECKOUT,
                   [&](const NetShopCheckoutResult& answer) { OnCheckedOut(answer); });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        if (m_isClosing) return;
        OnButton(notify);
        OnPage(notify);
        OnDialog(notify);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_GAME_LEAVE, [&] { Close(); });
        msg.On(STORE_MSG_SET_FILTER, [&](StoreItemFilter filter) { m_filter = filter; });
        for (const auto* change : {&STORE_MSG_ADD_TO_CART, &STORE_MSG_REMOVE_TO_CART})
            msg.On(*change, [&] { OnCartChanged(); });
        msg.On(STORE_MSG_UPDATE_TO_CART, [&] { OnCartChanged(); });

        msg.On(STORE_MSG_GET_CART, [&](StoreShopCart*& cart) { cart = &m_cart; });
        msg.On(STORE_MSG_GET_CATEGORY, [&](uint32_t& category) {
            ASSERT(StoreStateHasCategory(m_state.Get()));
            category = m_state.Get() - STORE_STATE_STORE_START;
        });
        msg.On(STORE_MSG_GET_LISTED, [&](uint32_t category, TArray<uint32_t>& items) {
            for (const uint32_t item : ConstStoreGetCategory(category))
                if (ConstStoreGet(item).IsOffered(StoreGetRegion()) && m_filter(m_cart, item))
                    items.Add(item);
        });

        msg.On(STORE_MSG_ITEM_SHOW_DETAILS, [&](uint32_t item) {
            m_detailItem = item;
            m_backdrop.Choose(m_state.Get(), item);
        });
        msg.On(STORE_MSG_SET_CATEGORY, [&](uint32_t category) { SetCategory(category); });
        msg.On(STORE_MSG_SHOW_PROMOTION, [&] {
            m_state.Set(STORE_STATE_PROMO);
            m_state.SetForwardOf(STORE_STATE_PROMO, STORE_STATE_DISPLAY);
            UpdateState();
        });
    }

private:
    // Opening and closing

    void SetUpCart() {
        m_cart.SetOfferFlags(m_params.offerFlags);
        m_cart.SetAccount(GetAccount());
        m_cart.onAdded = [](uint32_t item) { FrameBroadcastMsg(STORE_MSG_ADD_TO_CART, item); };
        m_cart.onUpdated = [](StoreCartEntry entry) { FrameBroadcastMsg(STORE_MSG_UPDATE_TO_CART, entry); };
        m_cart.onRemoved = [](uint32_t item) { FrameBroadcastMsg(STORE_MSG_REMOVE_TO_CART, item); };
        m_cart.onReplaced = [](StoreCartReplacement pair) {
            FrameBroadcastMsg(STORE_MSG_CART_ITEM_REPLACED, pair);
        };
        m_cart.onRegionChanged = [] { FrameBroadcastMsg(STORE_MSG_CART_REGION_CHANGED); };
    }

    static void CheckLanguage() {
        const uint32_t language = UiLanguageGetPreferred(LANGUAGE_USE_TEXT);
        const EUiLanguageRefusal refusal = UiLanguageCheck(language, LANGUAGE_USE_TEXT);
        if (refusal) UiLanguageValidateCurrent();
        if (refusal == UI_LANGUAGE_NOT_IN_STORE)
            UiMsgBoxCreate({}, 0, TextEncodeId(TEXT_STORE_LANGUAGE, TextEncodeId(LangGetNameText(language))));
    }

    // The player can cancel until the first page is shown.
    void Request(void (*send)()) {
        if (!Child(OPENING)) Create(OPENING, DlgNetCancelProc());
        send();
    }

    void OnShopOpened(const NetShopInitResult& answer) {
        if (!answer.result) return NetGameClientShopCatalog();
        FrameDestroy(Child(OPENING));
        UiErrorShow(m_frame, answer.result == NET_ERR_BAD_LOGIN ? SHOP_REFUSAL : SHOP_ERROR,
                    NET_EVENT_SHOP_INIT, answer);
    }

    void OnCatalog(const NetShopCatalog& answer) {
        const Result<StoreCatalog> catalog = StoreCatalogRead(answer);
        if (answer.result || !catalog) {
            FrameDestroy(Child(OPENING));
            UiErrorShow(m_frame, CATALOG_ERROR,
                        {NET_EVENT_SHOP_CATALOG.id, answer.result ? answer.result : NET_ERR_PROTOCOL});
            return;
        }
        m_cart.LoadCatalog(*catalog);
        m_hasCatalog = true;
        OpenWhenReady();
    }

    // With an empty cart, the checkout leads straight on to the start page.
    void OpenWhenReady() {
        if (!IsIn(STORE_STATE_GET_CATALOG) || m_isClosing || !m_hasCatalog || !StoreRequestArt()) return;
        FrameDestroy(Child(OPENING));
        ReplaceState(STORE_STATE_CHECKOUT);
        m_state.SetForwardOf(STORE_STATE_CHECKOUT, STORE_STATE_DISPLAY);
        if (m_params.showsPromotion) FrameBroadcastMsg(STORE_MSG_SHOW_PROMOTION);
        OnCartChanged();
    }

    void Close() {
        if (std::exchange(m_isClosing, true)) return;
        for (uint32_t dialog = LEAVE_QUESTION; dialog <= SHOP_REFUSAL; ++dialog) FrameDestroy(Child(dialog));
        FrameEnable(m_frame, false);
        FrameFadeOpacity(m_frame, 1, 0, STORE_FADE_SECONDS, FRAME_FADE_DESTROY);
        FrameNotify(m_frame, UI_SCREEN_NOTIFY_DONE);
    }

    // States

    bool IsIn(uint32_t state) const { return m_state.Get() == state; }
    bool IsBrowsing() const { return m_state.Get() >= STORE_STATE_PROMO; }
    const char* GetStateName() const { return STATE_NAMES[m_state.Get()]; }

    void ReplaceState(uint32_t state) {
        LogPrintf(LOG_PERF, "%s from old state %s to new state %s", "IUi::Store::CStore::ReplaceState",
                  GetStateName(), STATE_NAMES[state]);
        if (m_state.Change(state)) UpdateState();
    }

    void UpdateState() {
        LogPrintf(LOG_PERF, "CStore::UpdateState: %s", GetStateName());
        m_backdrop.Choose(m_state.Get(), m_detailItem);
        UiPageChildrenShow(m_frame, StoreChildren::GetPages(), m_state);
        SetForm();
        FrameClearContent(m_frame);
    }

    void SetForm() const {
        FrameSetForm(m_frame, m_isNarrow ? u"Store-Base-Narrow" : u"Store-Base");
        if (IsIn(STORE_STATE_CHECKOUT))
            FrameSetForm(m_frame, m_isNarrow ? u"Store-Checkout-Narrow" : u"Store-Checkout");
    }

    void GoForward() {
        m_state.GoForward();
        UpdateState();
        if (StoreStateHasCategory(m_state.Get())) OnCartChanged();
    }

    // The other states' links lead back to a category, so the promotion page is left before its state is
    // replaced.
    void SetCategory(uint32_t category) {
        if (!IsBrowsing()) return;
        if (IsIn(STORE_STATE_PROMO)) m_state.GoForward();
        ReplaceState(STORE_STATE_STORE_START + category);
        OnCartChanged();
        FrameBroadcastMsg(STORE_MSG_CATEGORY_CHANGED, category);
    }

    void GoHome() {
        if (IsIn(STORE_STATE_PROMO)) return GoForward();
        if (StoreStateHasCategory(m_state.Get())) ReplaceState(STORE_STATE_DISPLAY);
    }

    // The cart

    void OnAccountChanged() {
        m_cart.SetAccount(GetAccount());
        FrameBroadcastMsg(UI_MSG_ACCOUNT_REFRESH);
    }

    void OnCartChanged() {
        LogPrintf(LOG_PERF, "%s", "IUi::Store::CStore::OnCartChanged");
        if (IsIn(STORE_STATE_CHECKOUT)) {
            if (m_cart.IsEmpty()) GoForward();
            FrameSendMsg(Child(CHECKOUT), STORE_MSG_UPDATE_CART);
        }
        const bool isReady = m_cart.IsReady();
        if (Child(NAV_BAR)) FrameSendMsg(Child(NAV_BAR), STORE_NAV_MSG_SET_READY, isReady);
        if (m_state.Get() >= STORE_STATE_DISPLAY)
            m_state.SetBack(isReady ? STORE_STATE_CHECKOUT : UiInterfaceState::NONE);
    }

    void GoToCheckout() {
        if (!IsBrowsing()) return;
        m_state.SetBack(STORE_STATE_CHECKOUT);
        m_state.GoBack();
        UpdateState();
        FrameSendMsg(Child(CHECKOUT), STORE_MSG_UPDATE_CART);
    }

    void SendCheckout() {
        if (!IsIn(STORE_STATE_CHECKOUT) || Child(ORDERING)) return;
        FrameEnable(m_frame, false);
        FrameAddClass(Create(ORDERING, CtlTextProc(TextEncodeId(TEXT_STORE_ORDERING)),
                             FRAME_STYLE_MODAL | FRAME_STYLE_POPUP),
                      UiCtlDlgProc());
        NetGameClientShopCheckout(FrameSendMsg(Child(CHECKOUT), STORE_CHECKOUT_MSG_GET));
    }

    void OnCheckedOut(const NetShopCheckoutResult& answer) {
        FrameDestroy(Child(ORDERING));
        if (IsOutcomeUnknown(answer.result)) {
            UiErrorShowText(m_frame, CHECKOUT_ERROR, TextEncodeId(TEXT_STORE_OUTCOME_UNKNOWN), answer.result);
        } else if (answer.result) {
            UiErrorShow(m_frame, CHECKOUT_ERROR, NET_EVENT_SHOP_CHECKOUT, answer);
        } else {
            const StoreReceipt receipt = StoreReceiptRead(answer);
            FrameEnable(m_frame, true);
            ReplaceState(STORE_STATE_CONFIRMATION);
            FrameSendMsg(Child(CONFIRM), STORE_CONFIRM_MSG_SHOW, receipt);
            m_cart.NotePurchase(receipt);
        }
        FrameBroadcastMsg(STORE_MSG_CHECKOUT_COMPLETE, !answer.result);
    }

    void GoOnShopping() {
        m_cart.Clear();
        m_state.Set(STORE_STATE_DISPLAY);
        m_state.SetBack(UiInterfaceState::NONE);
        UpdateState();
        if (Child(ITEM_PAGE)) FrameSendMsg(Child(ITEM_PAGE), STORE_ITEM_PAGE_MSG_RESET);
    }

    // Children

    void OnButton(const FrameNotifyMsg& notify) {
        const auto onClick = [&](uint32_t code, void (CStore::*act)()) {
            notify.On(code, CTL_BTN_NOTIFY_CLICKED, [&] {
                (this->*act)();
                StorePlayClick();
            });
        };
        onClick(BTN_PREV, &CStore::GoForward);
        onClick(BTN_SHOP_PREV, &CStore::GoHome);
        onClick(CHECKOUT_NEXT, &CStore::SendCheckout);
    }

    void OnPage(const FrameNotifyMsg& notify) {
        for (const uint32_t code : {LOGO, PROMO}) notify.On(code, STORE_NOTIFY_GO_HOME, [&] { GoHome(); });
        notify.On(NAV_BAR, STORE_NAV_NOTIFY_CHECKOUT, [&] { GoToCheckout(); });
        notify.On(NAV_BAR, STORE_NAV_NOTIFY_LEAVE, [&] {
            if (m_cart.IsEmpty()) return Close();
            UiQuestionShow(m_frame, LEAVE_QUESTION, TextEncodeId(TEXT_STORE_LEAVE_QUESTION));
        });
        notify.On(ITEM_PAGE, STORE_ITEM_PAGE_NOTIFY_GET_CART_RECT,
                  [&](RectF& rect) { rect = FrameSendMsg(Child(NAV_BAR), STORE_NAV_MSG_GET_CART_RECT); });
        notify.On(CONFIRM, STORE_CONFIRM_NOTIFY_CLOSE, [&] { Close(); });
        notify.On(CONFIRM, STORE_CONFIRM_NOTIFY_GO_ON, [&] { GoOnShopping(); });
        notify.On(CHECKOUT, STORE_CHECKOUT_NOTIFY_OUTCOME_CHANGED, [&] {
            if (IsIn(STORE_STATE_CHECKOUT)) m_state.SetBack(UiInterfaceState::NONE);
        });
        notify.On(CHECKOUT, STORE_CHECKOUT_NOTIFY_TIMED_OUT, [&] {
            if (!IsIn(STORE_STATE_CHECKOUT)) return;
            FrameFadeOpacity(Child(CHECKOUT), 1, 0, STORE_FADE_SECONDS);
            UiQuestionShow(m_frame, CLOSING_NOTICE, TextEncodeId(TEXT_ERROR_STORE),
                           DLG_MSG_STYLE_BTN_OK | DLG_MSG_STYLE_ICON_INFO);
        });
    }

    void OnDialog(const FrameNotifyMsg& notify) {
        notify.On(LEAVE_QUESTION, DLG_MSG_NOTIFY_YES, [&] {
            m_cart.Clear();
            FrameSendMsg(Child(NAV_BAR), STORE_NAV_MSG_PRESS_LEAVE);
        });
        notify.On(OPENING, DLG_MSG_NOTIFY_CANCEL, [&] { Close(); });
        notify.On(CLOSING_NOTICE, DLG_MSG_NOTIFY_OK, [&] { Close(); });
        for (const uint32_t code : {SHOP_ERROR, SHOP_REFUSAL, CATALOG_ERROR})
            notify.On(code, UI_MSG_BOX_NOTIFY_CLOSED, [&] { Close(); });
        notify.On(SHOP_ERROR, UI_MSG_BOX_NOTIFY_RETRY, [&] { Request(NetGameClientShopInit); });
        notify.On(CATALOG_ERROR, UI_MSG_BOX_NOTIFY_RETRY, [&] { Request(NetGameClientShopCatalog); });
        notify.On(CHECKOUT_ERROR, UI_MSG_BOX_NOTIFY_CLOSED, [&] { FrameEnable(m_frame, true); });
        notify.On(CHECKOUT_ERROR, UI_MSG_BOX_NOTIFY_RETRY, [&] { SendCheckout(); });
    }

    UiStoreParams m_params;
    UiInterfaceState m_state{STORE_STATES, STORE_STATE_GET_CATALOG};
    StoreShopCart m_cart;
    StoreItemFilter m_filter = [](const StoreShopCart&, uint32_t) { return false; };
    CStoreBackdrop m_backdrop{m_frame};
    uint32_t m_detailItem = STORE_ITEM_NONE;
    bool m_hasCatalog = false;
    bool m_isClosing = false;
    bool m_isNarrow = false;
};

}  // namespace

constinit const TFrameProc<UiStoreParams> StoreProc = FrameProcOf<CStore>("StoreFrame");
