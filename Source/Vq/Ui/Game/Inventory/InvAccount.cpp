// The account's storage: gold, pages of slots, and materials.
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Controls/GmCtlPictureTab.h"
#include "Vq/Ui/Game/Inventory/Assets.h"
#include "Vq/Ui/Game/Inventory/GmInventory.h"
#include "Vq/Ui/Game/Inventory/InvBag.h"
#include "Vq/Ui/Game/ItemParts/GmGold.h"
#include "Vq/Ui/Game/ItemParts/GmGoldEdit.h"
#include "Vq/Ui/Game/ItemParts/GmSplit.h"
#include "Vq/Ui/Game/Panels/GmDragMsg.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

namespace {

constexpr uint32_t STORAGE_PANES = ITEM_BAG_SLOTS - ITEM_BAG_SLOT_STORAGE_FIRST;
constexpr uint32_t STORAGE_MATERIALS = STORAGE_PANES;  // the materials' page, after all panes

constexpr struct {
    uint32_t sign;
    TextId tip;
} STORAGE_TABS[STORAGE_PANES + 1] = {
    {0, TEXT_PANE_1},  {1, TEXT_PANE_2},  {2, TEXT_PANE_3},   {3, TEXT_PANE_4},   {8, TEXT_PANE_5},
    {9, TEXT_PANE_6},  {10, TEXT_PANE_7}, {11, TEXT_PANE_8},  {4, TEXT_PANE_9},   {5, TEXT_PANE_10},
    {6, TEXT_PANE_11}, {7, TEXT_PANE_12}, {12, TEXT_PANE_13}, {16, TEXT_PANE_14}, {17, TEXT_PANE_MATERIALS},
};

// From a tab to the pages.
constexpr TFrameNotify<> TAB_NOTIFY_OPEN;
constexpr TFrameNotify<InvItemDrop> TAB_NOTIFY_TAKE;

// A class on top of a tab. Something that is held over the tab for a while opens its page.
class CStorageTab final : public CFrameClass {
    static constexpr uint32_t OPEN_TIMER = 0;
    static constexpr float OPEN_SECONDS = 0.5f;

public:
    void OnFrameCreate(uint32_t page) {
        m_page = page;
        FrameSetMouseFlags(m_frame, FRAME_MOUSE_FLAG_DROP, 0);
    }
    void OnFrameTimer(const FrameMsgTimer& timer) override {
        if (timer.code == OPEN_TIMER) FrameNotify(m_frame, TAB_NOTIFY_OPEN);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(FRAME_MSG_DRAG_HOVER, [&](bool isOver) {
            isOver ? FrameRestartTimer(m_frame, OPEN_TIMER, OPEN_SECONDS)
                   : FrameKillTimer(m_frame, OPEN_TIMER);
        });
        msg.On(FRAME_MSG_DRAG_OVER, [&](const FrameMsgDrag& drag, int32_t& result) {
            if (Takes(drag)) result = GM_DROP_DISCARD;
        });
        msg.On(FRAME_MSG_DROP, [&](const FrameMsgDrag& drag, int32_t& result) {
            if (!Takes(drag)) return;
            result = GM_DROP_DISCARD;
            const bool isSplit = drag.modifiers & KEY_MODIFIER_SHIFT;
            if (isSplit) FrameNotify(m_frame, TAB_NOTIFY_OPEN);
            FrameNotify(m_frame, TAB_NOTIFY_TAKE, {*drag.data.Get<ItemId>(), isSplit});
            FrameKillTimer(m_frame, OPEN_TIMER);
        });
    }

private:
    bool Takes(const FrameMsgDrag& drag) const {
        const ItemId* item = drag.kind == MOUSE_OP_DRAG_ITEM ? drag.data.Get<ItemId>() : nullptr;
        return item && ItemCliValidate(*item) &&
               (m_page != STORAGE_MATERIALS || ItemCliGetElement(*item) != ITEM_ELEMENTS);
    }

    uint32_t m_page = 0;
};
constinit const TFrameProc<uint32_t> InvAccountTabProc = FrameProcOf<CStorageTab>("InvAccountTab");

class CStoragePages final : public CFrameClass {
public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= CTL_PAGE_STYLE_MULTI_ROW | CTL_PAGE_STYLE_HIDE_SINGLE_TAB | CTL_PAGE_STYLE_HEIGHT_OF_PAGE;
        return UiCtlTabPageProc();
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_PAGE_MSG_GET_METRICS, [&](bool isStripHidden, CtlPageMetrics& metrics) {
            PassOn();
            if (isStripHidden) return;
            metrics.leftMargin = 4;
            metrics.tabHeight = GM_CTL_PICTURE_TAB_HEIGHT;
        });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        const uint32_t page = ~notify.childCode;
        notify.On(TAB_NOTIFY_OPEN, [&] {
            if (CtlPageGetCurrent(m_frame) == page) return;
            CtlPageShowPage(m_frame, page);
            FrameNotify(m_frame, CTL_PAGE_NOTIFY_SHOWN, page);
        });
        notify.On(TAB_NOTIFY_TAKE, [&](const InvItemDrop& drop) {
            FrameSendMsg(CtlPageGetPage(m_frame, page), INV_BAG_MSG_TAKE, drop);
        });
    }
};
constinit const TFrameProc<> InvAccountPagesProc = FrameProcOf<CStoragePages>("InvAccountPages");

class CAccount final : public CUiPanel {
    enum : uint32_t { PAGES, GOLD, DEPOSIT, WITHDRAW, DEPOSIT_PROMPT, WITHDRAW_PROMPT };

public:
    void OnFrameCreate(const UiOpenStorage& storage) {
        FrameSetMouseFlags(m_frame, FRAME_MOUSE_FLAG_DROP, 0);
        FrameAddClass(Create(GOLD, GmGoldProc(), GOLD_STYLE_STORAGE | FRAME_STYLE_MEASURED),
                      UiCtlPanelProc());
        AddButton(DEPOSIT, TEXT_DEPOSIT);
        AddButton(WITHDRAW, TEXT_WITHDRAW);
        Create(PAGES, InvAccountPagesProc(), FRAME_STYLE_MEASURED);
        AddPages(storage.hasMaterials);
        FrameRegisterMsg(m_frame, UI_MSG_GOLD_CHANGED, UI_MSG_STORAGE_GOLD_CHANGED);
        EnableButtons();
    }

    void OnMessage(FrameMsg& msg) override {
        for (const auto* news : {&UI_MSG_GOLD_CHANGED, &UI_MSG_STORAGE_GOLD_CHANGED})
            msg.On(*news, [&] { EnableButtons(); });
        const auto answer = [](const FrameMsgDrag& drag, int32_t& result) {
            if (drag.kind == MOUSE_OP_DRAG_GOLD && GmGoldGetDepositable()) result = GM_DROP_DISCARD;
        };
        msg.On(FRAME_MSG_DRAG_OVER, answer);
        msg.On(FRAME_MSG_DROP, [&](const FrameMsgDrag& drag, int32_t& result) {
            answer(drag, result);
            if (drag.kind == MOUSE_OP_DRAG_GOLD) Deposit();
        });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(PAGES, CTL_PAGE_NOTIFY_SHOWN,
                  [](uint32_t page) { PrefSetValue(PREF_VALUE_STORAGE_PAGE, page); });
        // Dragging the stored gold to a place that accepts it means to withdraw some.
        notify.On(GOLD, GOLD_NOTIFY_DRAG_END, [&](const FrameMsgDrag& drag) {
            if (drag.isDoubleClick || drag.result) Withdraw();
        });
        notify.On(DEPOSIT, CTL_BTN_NOTIFY_CLICKED, [&] { Deposit(); });
        notify.On(WITHDRAW, CTL_BTN_NOTIFY_CLICKED, [&] { Withdraw(); });
        notify.On(DEPOSIT_PROMPT, SPLIT_NOTIFY_CHOSEN,
                  [](const GmSplitResult& gold) { Store(std::min(gold.quantity, GmGoldGetDepositable())); });
        notify.On(WITHDRAW_PROMPT, SPLIT_NOTIFY_CHOSEN, [](const GmSplitResult& gold) {
            Take(std::min(gold.quantity, GmGoldGetStorageTakeable()));
        });
    }

    void Arrange(CFrameMargins& margins) override {
        const float line = FrameGetFontHeight(m_frame);
        margins.PlaceRow(Child(GOLD), {.height = FrameExactly(24)});
        margins.Shrink(line / 2, FRAME_MARGINS_TOP);
        constexpr float gap = 6, least = 120;
        const float half = margins.IsMeasuring() ? least : (margins.GetRect().Width() - gap) / 2;
        CFrameMargins row = margins;
        row.Place(Child(DEPOSIT), FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP, {FrameExactly(half)});
        margins.Place(Child(WITHDRAW), FRAME_MARGINS_RIGHT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_Y,
                      {FrameExactly(half)});
        margins.Shrink(line, FRAME_MARGINS_TOP);
        margins.Place(Child(PAGES), FRAME_MARGINS_FILL);
    }

private:
    // Panes that the player doesn't have get a faint tab that can't be opened.
    void AddPages(bool hasMaterials) const {
        const FrameId pages = Child(PAGES);
        uint32_t count = 0;
        for (uint32_t pane = 0; pane < STORAGE_PANES; ++pane)
            count += ItemCliBagGetSlotCount(ITEM_BAG_SLOT_STORAGE_FIRST + pane) != 0;
        const bool hasTabs = hasMaterials || count != 1;
        for (uint32_t pane = 0; pane < STORAGE_PANES; ++pane) {
            const uint32_t bagSlot = ITEM_BAG_SLOT_STORAGE_FIRST + pane;
            if (ItemCliBagGetSlotCount(bagSlot)) {
                AddPage(pane, InvBagProc(bagSlot), hasTabs ? INV_BAG_STYLE_NO_TITLE : 0);
            } else if (hasTabs) {
                AddPage(pane, CtlDefProc(), 0);
                CtlPageDisableTab(pages, pane);
            }
        }
        if (hasMaterials)
            AddPage(STORAGE_MATERIALS, InvElementBagProc(ITEM_BAG_SLOT_EXTRA), INV_BAG_STYLE_NO_TITLE);
        const uint32_t last = PrefGetValue(PREF_VALUE_STORAGE_PAGE);
        for (const uint32_t page : {last, uint32_t{0}, STORAGE_MATERIALS})
            if (CtlPageIsTabEnabled(pages, page)) return CtlPageShowPage(pages, page);
    }
    void AddPage(uint32_t page, const FrameRecipe& recipe, uint32_t styles) const {
        const FrameId pages = Child(PAGES);
        const FrameId frame = CtlPageAddPage(pages, TextEncodeId(TEXT_ID_EMPTY), styles, page, recipe);
        if (!(styles & INV_BAG_STYLE_NO_TITLE)) FrameSetTitle(frame, TextEncodeId(TEXT_STORAGE_PANE));
        const FrameId tab = FrameGetChild(pages, CtlPageGetBtnCode(page));
        const auto [sign, name] = STORAGE_TABS[page];
        FrameAddClass(tab, GmCtlPictureTabProc({UiArtGetImages<PICTURE_STORAGE_TABS>(), sign, name}));
        FrameAddClass(tab, InvAccountTabProc(page));
    }

    void EnableButtons() const {
        FrameEnable(Child(DEPOSIT), GmGoldGetDepositable());
        FrameEnable(Child(WITHDRAW), GmGoldGetStorageTakeable());
    }

    static void Store(uint32_t gold) {
        ItemCliSetGold(ItemCliGetGold() - gold, ItemCliGetStorageGold() + gold);
    }
    static void Take(uint32_t gold) {
        ItemCliSetGold(ItemCliGetGold() + gold, ItemCliGetStorageGold() - gold);
    }

    void Deposit() const {
        const uint32_t most = GmGoldGetDepositable();
        if (most == 1) Store(1);
        if (most > 1)
            GmSplitShow(m_frame, DEPOSIT_PROMPT, {0, TEXT_DEPOSIT_HOW_MUCH, TEXT_DEPOSIT_NOW},
                        GOLD_EDIT_STYLE_DEPOSIT);
    }
    void Withdraw() const {
        const uint32_t most = GmGoldGetStorageTakeable();
        if (most == 1) Take(1);
        if (most > 1)
            GmSplitShow(m_frame, WITHDRAW_PROMPT, {0, TEXT_WITHDRAW_HOW_MUCH, TEXT_WITHDRAW_NOW},
                        GOLD_EDIT_STYLE_WITHDRAW);
    }
};

}  // namespace

constinit const TFrameProc<UiOpenStorage> InvAccountProc = FrameProcOf<CAccount>("InvAccount");
