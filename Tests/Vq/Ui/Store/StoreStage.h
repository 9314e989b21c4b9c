// The whole client at the selection, with the two doors of the store that a player can't open.
#pragma once

#include "Engine/Controls/Scroll/CtlView.h"
#include "Tests/Vq/Ui/Pregame/Select/SelectStage.h"
#include "Vq/Ui/Common/Assets.h"
#include "Vq/Ui/Store/Assets.h"
#include "Vq/Ui/Store/Store.h"
#include "Vq/Ui/Store/StoreMsg.h"

struct StoreStage : SelectStage {
    // The account owns the first chapter, and has two characters.
    explicit StoreStage(const ClientStageDesc& desc = {}) : SelectStage(desc) {
        Add(u"Ada Quill");
        Add(u"Ben Marl");
        Change([](Account& own) { own.rights.features = STORE_FEATURE_CHAPTER_1 | STORE_FEATURE_MATCHES_1; });
    }
    void Change(const std::function<void(Account&)>& change) { ASSERT(accounts.Change(account.id, change)); }

    // Returns before the shop has answered. Without a filter the store keeps its own.
    void BeginOpen(const UiStoreParams& params = {}, StoreItemFilter filter = StoreFilterPriced) {
        if (UiGetState() == UI_STATE_PREGAME_LOGIN) LogIn();
        FrameNotify(ui.Find("UiCharSelect"), UI_CHAR_SELECT_NOTIFY_STORE, params);
        if (filter) FrameSendMsg(GetFrame(), STORE_MSG_SET_FILTER, filter);
    }
    void Open(const UiStoreParams& params = {}, StoreItemFilter filter = StoreFilterPriced) {
        BeginOpen(params, filter);
        Rest();
    }
    FrameId GetFrame() const {
        constexpr uint32_t code = 4;
        return FrameGetChild(client.GetGameFrame(), code);
    }
    // Until all has stopped sliding.
    void Rest() {
        for (int step = 0; step < 6; ++step) ui.Step(500);
    }

    // As its tile does, which may be scrolled out of sight.
    void Show(uint32_t item) {
        FrameBroadcastMsg(STORE_MSG_SET_CATEGORY, ConstStoreGet(item).category);
        FrameBroadcastMsg(STORE_MSG_ITEM_SHOW_DETAILS, item);
        Rest();
    }
    void Press(TextId caption) {
        ui.FindText(caption).Click();
        Rest();
    }
    void Press(std::string_view path) {
        ui.Find(path).Click();
        Rest();
    }
    void Put(uint32_t item) {
        Show(item);
        if (ui.Shows("NavBar/StoreCartList")) Press(TEXT_CLOSE);
        ScrollDetailsToEnd();
        Press("StoreDetails/0");
    }
    void OpenSkills() {
        ScrollDetailsToEnd();
        Press("StoreDetails/7");
    }
    void ScrollDetailsToEnd() {
        const FrameId view = FrameGetParent(FrameGetParent(ui.Find("StoreDetails")));
        CtlViewScrollToRect(view, {0, 0, 1, 1});
    }
    void GoToCheckout() { Press("NavBar/1"); }

    uint32_t Count(uint32_t item) { return *accounts.CountItems(account.id, StoreRulesGetGrant(item).kind); }

    AuthShop& shop = client.sandbox->auth->shop;
    CBadLine& line = client.sandbox->auth->GetLine();
};
