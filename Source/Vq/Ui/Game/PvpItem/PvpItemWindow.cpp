#include "Engine/Dialog/DlgMsg.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Account/Cli/AccountCli.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Dialog/UiMsgBox.h"
#include "Vq/Ui/Game/Controls/GmRequest.h"
#include "Vq/Ui/Game/Doll/GmPosseRoster.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Game/Panels/GmItemHelpers.h"
#include "Vq/Ui/Game/Panels/GmRosterMsg.h"
#include "Vq/Ui/Game/PvpItem/Assets.h"
#include "Vq/Ui/Game/PvpItem/PvpItem.h"
#include "Vq/Ui/Game/PvpItem/PvpItemPage.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

namespace {

// Whether the server equips a new piece or puts it into the bags.
constexpr uint8_t PVP_OPTION_EQUIP = 0, PVP_OPTION_KEEP = 255;

constexpr TextId PAGE_TITLES[PVP_ITEM_PAGES] = {
    TEXT_PVP_ITEM_TWO_HANDED, TEXT_PVP_ITEM_ONE_HANDED, TEXT_PVP_ITEM_OFF_HAND, TEXT_PVP_ITEM_HEAD,
    TEXT_PVP_ITEM_CHEST,      TEXT_PVP_ITEM_HANDS,      TEXT_PVP_ITEM_LEGS,     TEXT_PVP_ITEM_FEET};

class CPvpItemCreate final : public CUiPanel {
    enum : uint32_t { ROSTER, CREATE, EQUIP, PAGES, HINT, WARNING = 6, QUESTION };

public:
    void OnFrameCreate() {
        if (!CharCliIsPvpCharacter()) return;
        Create(ROSTER, GmPosseRosterProc(),
               FRAME_STYLE_MEASURED | (GmViewIsTouchLayout() ? HERO_ROSTER_STYLE_COLUMN : 0));
        Create(PAGES, UiCtlTabPageProc());
        for (uint32_t page = 0; page < PVP_ITEM_PAGES; ++page)
            CtlPageAddPage(Child(PAGES), TextEncodeId(PAGE_TITLES[page]), 0, page,
                           PvpItemPageProc(EPvpItemPage(page)));
        AddButton(CREATE, TEXT_PVP_ITEM_CREATE, {.styles = FRAME_STYLE_DISABLED});
        Create(EQUIP, UiCtlBtnProc(TextEncodeId(TEXT_PVP_ITEM_EQUIP)), CTL_BTN_STYLE_CHECK);
        CtlBtnSetChecked(Child(EQUIP), true);
        AddText(HINT, TEXT_PVP_ITEM_WORN_AT_ONCE);
        FrameRegisterMsg(m_frame, UI_MSG_PVP_UNLOCKS, UI_MSG_PVP_LOADOUT);
        const AgentId agent = FrameSendMsg(Child(ROSTER), HERO_ROSTER_MSG_GET_AGENT);
        ShowAgent(agent ? agent : CharCliAgentGetControlled());
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_PVP_UNLOCKS, [&] { ResetPages(); });
        // The loadout may be another agent's, for another window.
        msg.On(UI_MSG_PVP_LOADOUT, [&](InventoryId inventory) {
            if (inventory != GetInventory()) return;
            m_request.End();
            ResetPages();
        });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(ROSTER, HERO_ROSTER_NOTIFY_SELECTED, [&](AgentId agent) { ShowAgent(agent); });
        notify.On(CREATE, CTL_BTN_NOTIFY_CLICKED, [&] { Make(false); });
        notify.On(QUESTION, DLG_MSG_NOTIFY_YES, [&] { Make(true); });
        notify.On(PAGES, CTL_PAGE_NOTIFY_SHOWN, [&] { Refresh(); });
        notify.On(PAGES, CTL_PAGE_NOTIFY_PAGE, [&](const FrameNotifyMsg& page) {
            page.On(PVP_ITEM_PAGE_NOTIFY_CHANGED, [&] { Refresh(); });
            page.On(PVP_ITEM_PAGE_NOTIFY_COLOR, [&](uint32_t color) {
                VisitPages([&](FrameId other) { FrameSendMsg(other, PVP_ITEM_PAGE_MSG_SET_COLOR, color); });
            });
        });
    }

    void Arrange(CFrameMargins& margins) override {
        const float line = FrameGetFontHeight(m_frame);
        if (GmViewIsTouchLayout()) {
            margins.Place(Child(ROSTER), FRAME_MARGINS_LEFT | FRAME_MARGINS_FILL_Y | FRAME_MARGINS_CONSUME_X);
            margins.Shrink(line / 2, FRAME_MARGINS_LEFT);
        } else {
            margins.PlaceRow(Child(ROSTER));
            margins.Shrink(line / 2, FRAME_MARGINS_TOP);
        }
        if (!Child(CREATE)) return;
        CFrameMargins row = UiCtlBtnPlaceRow(margins, {Child(CREATE)}, line / 2, FrameAtLeast(120));
        row.PlaceBottomRow(Child(FrameIsShown(Child(EQUIP)) ? EQUIP : HINT));
        margins.Place(Child(PAGES), FRAME_MARGINS_FILL);
    }

private:
    InventoryId GetInventory() const { return m_agent ? GmItemGetAgentInventory(m_agent) : 0; }
    ItemId GetWorn(uint32_t slot) const { return ItemCliInventoryGetEquipped(GetInventory(), slot).item; }
    EPvpItemPage GetPage() const { return EPvpItemPage(CtlPageGetCurrent(Child(PAGES)).value_or(0)); }
    PvpItemChoice GetChoice() const {
        return FrameSendMsg(CtlPageGetPage(Child(PAGES), GetPage()), PVP_ITEM_PAGE_MSG_GET_CHOICE);
    }
    void VisitPages(const std::function<void(FrameId)>& visit) const {
        for (uint32_t page = 0; page < PVP_ITEM_PAGES; ++page) visit(CtlPageGetPage(Child(PAGES), page));
    }

    void ShowAgent(AgentId agent) {
        m_agent = agent;
        for (const uint32_t box : {WARNING, QUESTION}) FrameDestroy(Child(box));  // about the agent before
        CtlPageShowPage(Child(PAGES), FindWeaponPage());
        ResetPages();
        if (!ItemCliInventoryValidate(GetInventory())) return m_request.End();
        m_request.Begin();
        ItemCliRequestEquipSpec(GetInventory());
    }
    EPvpItemPage FindWeaponPage() const {
        for (const uint32_t slot : {ITEM_EQUIP_PRIMARY_HAND, ITEM_EQUIP_SECONDARY_HAND})
            if (const ItemId weapon = GetWorn(slot)) {
                const EPvpItemPage page = PvpItemFindPage(ItemCliGetData(weapon).type);
                return std::min(page, PVP_ITEM_PAGE_HEAD);
            }
        return PVP_ITEM_PAGE_HEAD;
    }
    void ResetPages() const {
        VisitPages([&](FrameId page) { FrameSendMsg(page, PVP_ITEM_PAGE_MSG_SHOW_AGENT, m_agent); });
        Refresh();
    }

    void Refresh() const {
        const std::optional<uint32_t> row = GetChoice().row;
        // Only the player can keep a new piece in his bags. A piece that he wears is replaced where it is.
        const bool mayKeep = row.value_or(0) && m_agent == CharCliAgentGetControlled();
        FrameShow(Child(EQUIP), mayKeep);
        FrameShow(Child(HINT), !mayKeep);
        FrameInvalidateLayout(m_frame);
        FrameEnable(Child(CREATE), CanMake(row));
    }
    bool CanMake(std::optional<uint32_t> row) const {
        return row && (*row || GetWorn(PvpItemGetSlot(GetPage()))) && AccountCliUnlockIsReady() &&
               ItemCliInventoryValidate(GetInventory()) && !m_request.IsWaiting();
    }

    void Make(bool isConfirmed) {
        const PvpItemChoice choice = GetChoice();
        if (!CanMake(choice.row)) return;
        const EItemEquipSlot slot = PvpItemGetSlot(GetPage());
        const bool isKept = FrameIsShown(Child(EQUIP)) && !CtlBtnIsChecked(Child(EQUIP));
        if (!isKept && !isConfirmed && !MayReplace(GetWorn(slot), *choice.row)) return;
        m_request.Begin();
        ItemCliPvpItemCreate(GetInventory(), *choice.row, choice.upgrades, choice.color,
                             isKept ? ITEM_EQUIP_NONE : slot, isKept ? PVP_OPTION_KEEP : PVP_OPTION_EQUIP);
    }
    // Whether the worn item may be replaced at once. Otherwise a box says why not, or asks.
    bool MayReplace(ItemId worn, uint32_t row) const {
        if (!worn) return true;
        const uint32_t flags = ItemCliGetData(worn).flags;
        if (!(flags & ITEM_FLAG_PVP)) {
            DlgMsgSetYesText(UiQuestionShow(m_frame, QUESTION, TextEncodeId(TEXT_PVP_ITEM_REPLACES)),
                             TextEncodeId(TEXT_PVP_ITEM_CREATE));
            return false;
        }
        if (!(flags & ITEM_FLAG_UNIQUE) || !row) return true;
        UiMsgBoxCreate(m_frame, WARNING, TextEncodeId(TEXT_PVP_ITEM_IS_UNIQUE));
        return false;
    }

    AgentId m_agent = 0;
    CGmRequest m_request{[this] { Refresh(); }};
};

}  // namespace

constinit const TFrameProc<> PvpItemCreateProc = FrameProcOf<CPvpItemCreate>("PvpItemCreate");
