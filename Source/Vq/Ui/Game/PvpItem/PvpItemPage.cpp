#include "Vq/Ui/Game/PvpItem/PvpItemPage.h"

#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Controls/GmCtlColorPick.h"
#include "Vq/Ui/Game/Controls/GmListFollow.h"
#include "Vq/Ui/Game/Controls/GmListReveal.h"
#include "Vq/Ui/Game/Panels/GmItemHelpers.h"
#include "Vq/Ui/Game/PvpItem/Assets.h"
#include "Vq/Ui/Game/PvpItem/PvpItemRows.h"
#include "Vq/Ui/Msg/UiMsgAccount.h"
#include "Vq/Ui/Msg/UiMsgChar.h"

namespace {

constexpr uint32_t DYES[] = {9, 2, 3, 4, 5, 6, 7, 8};

class CPage final : public CUiPanel {
    // HEADINGS plus a list's code is its heading
    enum : uint32_t { COLORS, HELP, PIECES, UPGRADES, HEADINGS = 16 };
    enum : uint32_t { SORT_TIMER, SETTLE_TIMER, REVEAL_TIMER };

public:
    void OnFrameCreate(EPvpItemPage page) {
        m_page = page;
        AddText(HELP, TEXT_PVP_ITEM_HELP);
        AddHeadedList(PIECES, TEXT_PVP_ITEMS);
        for (uint32_t place = 0; place < ITEM_UPGRADE_SLOTS; ++place)
            AddHeadedList(UPGRADES + place, TEXT_ID_EMPTY);
        Create(COLORS, GmCtlColorPickProc({.colors = TArray<uint32_t>(DYES), .selection = 0}));
        HideUpgrades();
        FrameRegisterMsg(m_frame, UI_MSG_ATTRIB_CHANGED, UI_MSG_UNLOCKED_UPGRADE_ADDED,
                         UI_MSG_UNLOCKED_UPGRADE_REMOVED);
    }

    void OnFrameShow(bool show) override {
        if (show) Fill();
    }
    void OnFrameTimer(const FrameMsgTimer& timer) override {
        if (timer.code == SETTLE_TIMER) return void(m_isSettling = false);
        if (timer.code == REVEAL_TIMER) return RevealChosen();
        if (m_isStale) return;
        ListPieces();
        if (m_type) ListUpgrades(GetChoice().upgrades);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(PVP_ITEM_PAGE_MSG_SHOW_AGENT, [&](AgentId agent) {
            m_agent = agent;
            m_isStale = true;
            Fill();
        });
        msg.On(PVP_ITEM_PAGE_MSG_GET_CHOICE, [&](PvpItemChoice& choice) { choice = GetChoice(); });
        msg.On(PVP_ITEM_PAGE_MSG_SET_COLOR,
               [&](uint32_t color) { FrameSendMsg(Child(COLORS), GM_CTL_COLOR_PICK_MSG_SELECT, color); });
        // Sorts once after all broadcasts of this moment: ranks change many at a time.
        if (msg.IsBroadcast()) FrameRestartTimer(m_frame, SORT_TIMER, 0);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(COLORS, GM_CTL_COLOR_PICK_NOTIFY_PICKED,
                  [&](uint32_t color) { FrameNotify(m_frame, PVP_ITEM_PAGE_NOTIFY_COLOR, color); });
        // Rows grow when their texts arrive, so the selection is brought into view again.
        notify.On(notify.childCode, CTL_VIEW_NOTIFY_PAGE_SIZE, [&](const CtlViewPageSize&) {
            if (m_isSettling) FrameRestartTimer(m_frame, REVEAL_TIMER, 0);
        });
        if (m_isFilling) return;
        notify.On(notify.childCode, CTL_FRAMELIST_NOTIFY_SELECTED, [&](uint32_t row) {
            if (notify.childCode == PIECES) {
                m_type = GetType(row);
                ListUpgrades({});
            }
            FrameNotify(m_frame, PVP_ITEM_PAGE_NOTIFY_CHANGED);
        });
    }

    void Arrange(CFrameMargins& margins) override {
        constexpr float gap = 6;
        margins.PlaceRow(Child(HELP));
        margins.Shrink(gap, FRAME_MARGINS_TOP);
        if (margins.IsMeasuring()) return;
        CFrameMargins left = margins;
        TArray<uint32_t> upgrades;
        for (uint32_t list = UPGRADES; list < UPGRADES + ITEM_UPGRADE_SLOTS; ++list)
            if (FrameIsShown(Child(list))) upgrades.Add(list);
        const bool hasTwoColumns = upgrades.Count() >= 2;
        if (hasTwoColumns) {
            const float half = (margins.GetRect().Width() + gap) / 2;
            left.Shrink(half, FRAME_MARGINS_RIGHT);
            margins.Shrink(half, FRAME_MARGINS_LEFT);
        }
        if (FrameIsShown(Child(COLORS))) {
            left.PlaceRow(Child(COLORS), {.height = FrameExactly(margins.GetRect().Height() / 10)});
            left.Shrink(gap, FRAME_MARGINS_TOP);
        }
        PlaceHeadedList(left, PIECES, left.GetRect().Height() / (upgrades.Count() == 1 ? 2 : 1));
        if (!hasTwoColumns) margins = left;
        for (size_t count = upgrades.Count(); const uint32_t list : upgrades)
            PlaceHeadedList(margins, list, margins.GetRect().Height() / static_cast<float>(count--));
    }

private:
    void AddHeadedList(uint32_t list, TextId heading) const {
        AddText(HEADINGS + list, heading,
                {.textStyle = TEXT_STYLE_HEADER2, .styles = CTLTEXT_STYLE_SINGLE_LINE});
        FrameAddClass(AddSelectList(list), UiCtlPanelProc());
    }
    void PlaceHeadedList(CFrameMargins& margins, uint32_t list, float height) const {
        const float heading = margins.PlaceRow(Child(HEADINGS + list)).Height();
        margins.PlaceRow(Child(list), {.height = FrameExactly(height - heading)});
    }

    InventoryId GetInventory() const { return m_agent ? GmItemGetAgentInventory(m_agent) : 0; }
    ItemId GetWorn() const {
        return ItemCliInventoryGetEquipped(GetInventory(), PvpItemGetSlot(m_page)).item;
    }
    EItemType GetType(uint32_t row) const {
        if (row) return ConstItemPvpGetItem(row).type;
        const ItemId worn = GetWorn();
        return worn ? ItemCliGetData(worn).type : ITEM_TYPE_NONE;
    }
    const ItemEquipSpec::Entry* FindEntry() const {
        const ItemEquipSpec* spec = ItemCliInventoryGetEquipSpec(GetInventory());
        if (!spec) return nullptr;
        const auto entries = std::span(spec->entries).first(spec->count);
        const auto found = std::ranges::find_if(entries, [&](const ItemEquipSpec::Entry& entry) {
            return entry.equipSlot == PvpItemGetSlot(m_page) &&
                   PvpItemFindPage(GetType(entry.pvpItemIndex)) == m_page;
        });
        return found == entries.end() ? nullptr : &*found;
    }

    void Fill() {
        if (!m_isStale || !FrameIsShown(m_frame)) return;
        const ECharProfession profession = CharCliAgentGetPrimaryProfession(m_agent);
        if (profession == CHAR_PROFESSION_ANY) return;
        m_isStale = false;
        // The headgear of two professions takes no dye, and heroes' armour can't be dyed.
        const bool isDyeable = m_page != PVP_ITEM_PAGE_HEAD ||
                               (profession != CHAR_PROFESSION_WEAVER && profession != CHAR_PROFESSION_CUTLER);
        FrameShow(Child(COLORS),
                  isDyeable && (m_agent == CharCliAgentGetControlled() || !PvpItemIsArmorPage(m_page)));
        m_isFilling = true;
        CtlFrameListClear(Child(PIECES));
        const TArray<uint32_t> pieces = ListPieces();
        m_type.reset();
        if (const ItemEquipSpec::Entry* entry = FindEntry()) {
            m_type = GetType(entry->pvpItemIndex);
            if (!PvpItemIsFixed(GetWorn())) Select(PIECES, pieces, entry->pvpItemIndex);
            ListUpgrades(std::span(entry->unlockIds).first(entry->unlockCount));
        } else {
            HideUpgrades();
        }
        m_isFilling = false;
        m_isSettling = true;
        FrameRestartTimer(m_frame, SETTLE_TIMER, 1);
        FrameNotify(m_frame, PVP_ITEM_PAGE_NOTIFY_CHANGED);
    }

    void RevealChosen() const {
        for (uint32_t list = PIECES; list < UPGRADES + ITEM_UPGRADE_SLOTS; ++list)
            if (const auto row = CtlFrameListGetSelection(Child(list))) GmListReveal(Child(list), *row);
    }

    // In place of a row that isn't listed, the next one is selected.
    void Select(uint32_t list, std::span<const uint32_t> rows, uint32_t wanted) const {
        auto row = std::ranges::find(rows, wanted);
        if (row == rows.end())
            row = std::ranges::find_if(rows, [&](uint32_t other) { return other > wanted; });
        if (row != rows.end()) CtlFrameListSelect(Child(list), *row);
    }

    TArray<uint32_t> ListPieces() const {
        TArray<uint32_t> rows = {0};
        rows.Append(PvpItemListPieces(m_page, m_agent));
        GmListFollow(Child(PIECES), rows, [&](uint32_t row) {
            return PvpItemPieceProc({m_agent, m_page, row});
        });
        return rows;
    }

    void ListUpgrades(std::span<const uint32_t> chosen) {
        const bool wasFilling = std::exchange(m_isFilling, true);
        for (uint32_t place = 0; place < ITEM_UPGRADE_SLOTS; ++place) {
            const uint32_t flag = ITEM_UPGRADE_FLAGS[place], list = UPGRADES + place;
            const TArray<uint32_t> fitting =
                PvpItemListUpgrades(flag, *m_type, CharCliAgentGetPrimaryProfession(m_agent));
            ShowList(list, !fitting.IsEmpty());
            TArray<uint32_t> rows;
            if (!fitting.IsEmpty()) rows.Add(0);
            rows.Append(fitting);
            GmListFollow(Child(list), rows, PvpItemUpgradeProc);
            const TextId kind = GmApiGetItemTypeText(*m_type, flag);
            CtlTextSetCodedText(Child(HEADINGS + list),
                                kind == TEXT_ID_NONE
                                    ? TextEncodeId(TEXT_ID_EMPTY)
                                    : TextEncodeId(TEXT_PVP_ITEM_UPGRADES, TextEncodeId(kind)));
            const auto own = std::ranges::find_if(
                chosen, [&](uint32_t unlock) { return ConstItemPvpGetUnlock(unlock).flags & flag; });
            CtlFrameListClearSelection(Child(list));
            if (own != chosen.end()) Select(list, rows, *own);
        }
        m_isFilling = wasFilling;
    }
    void HideUpgrades() const {
        for (uint32_t place = 0; place < ITEM_UPGRADE_SLOTS; ++place) ShowList(UPGRADES + place, false);
    }
    void ShowList(uint32_t list, bool isShown) const {
        FrameShow(Child(list), isShown);
        FrameShow(Child(HEADINGS + list), isShown);
        FrameInvalidateLayout(m_frame);
    }

    PvpItemChoice GetChoice() const {
        PvpItemChoice choice;
        if (m_isStale) return choice;
        choice.row = CtlFrameListGetSelection(Child(PIECES));
        for (uint32_t list = UPGRADES; list < UPGRADES + ITEM_UPGRADE_SLOTS; ++list)
            if (const uint32_t unlock = CtlFrameListGetSelection(Child(list)).value_or(0);
                unlock && FrameIsShown(Child(list)))
                choice.upgrades.Add(unlock);
        choice.color = DYES[FrameSendMsg(Child(COLORS), GM_CTL_COLOR_PICK_MSG_GET_SELECTION).value_or(0)];
        return choice;
    }

    EPvpItemPage m_page = {};
    AgentId m_agent = 0;
    std::optional<EItemType> m_type;  // of the chosen piece
    bool m_isStale = true, m_isFilling = false;
    bool m_isSettling = false;  // the selection is still being brought into view
};

}  // namespace

constinit const TFrameProc<EPvpItemPage> PvpItemPageProc = FrameProcOf<CPage>("PvpItemPage");
