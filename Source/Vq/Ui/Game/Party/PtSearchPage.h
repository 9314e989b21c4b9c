// The base of the party search's pages (PtSearchLists.h): one list with a selection. A page says what it
// lists.
//
//     class CHeroList final : public CPtSearchPage {
//     public:
//         void OnFrameCreate() { BuildList(0, HeroRowProc, UI_MSG_CHAR_HERO_DATA_ADDED, UI_MSG_HERO_REMOVED); }
//     private:
//         void Fill(TArray<GmCtlGroup>& groups) override { groups.Add({.ids = GetHeroes()}); }
//     };
#pragma once

#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Controls/GmCtlGroupList.h"
#include "Vq/Ui/Game/Controls/GmCtlRow.h"
#include "Vq/Ui/Game/Party/PtSearchLists.h"

class CPtSearchPage : public CUiPanel {
protected:
    enum { LIST };

public:
    static FrameRecipe Base() { return UiCtlPanelProc(); }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(LIST, GM_CTL_GROUP_LIST_NOTIFY_FILL, [&](TArray<GmCtlGroup>& groups) { Fill(groups); });
        notify.On(LIST, CTL_FRAMELIST_NOTIFY_SELECTED,
                  [&](uint32_t id) { FrameNotify(m_frame, PT_SEARCH_LIST_NOTIFY_SELECTED, id); });
        notify.On(LIST, CTL_FRAMELIST_NOTIFY_DESELECTED, [&](uint32_t) {
            if (!GetSelection()) FrameNotify(m_frame, PT_SEARCH_LIST_NOTIFY_SELECTED, 0);
        });
        notify.On(LIST, CTL_FRAMELIST_NOTIFY_ITEM, [&](const FrameNotifyMsg& row) {
            row.On(GM_CTL_ROW_NOTIFY_ACTIVATED,
                   [&] { FrameNotify(m_frame, PT_SEARCH_LIST_NOTIFY_ACTIVATED); });
        });
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(PT_SEARCH_LIST_MSG_GET_SELECTION, [&](uint32_t& id) { id = GetSelection(); });
    }
    void Arrange(CFrameMargins& margins) override { margins.Place(Child(LIST), FRAME_MARGINS_FILL); }

protected:
    // Creates the list, which is filled anew after each of these broadcasts.
    template <class... Messages>
    FrameId BuildList(uint32_t listStyles, const TFrameProc<uint32_t>& rowProc,
                      const Messages&... changes) const {
        const FrameId list = Create(LIST, UiCtlViewProc({listStyles, GmCtlGroupListProc(rowProc)}),
                                    CTL_VIEW_STYLE_SCROLL_ON_RIGHT);
        GmCtlGroupListRefreshOn(list, changes...);
        return list;
    }
    virtual void Fill(TArray<GmCtlGroup>& groups) = 0;

private:
    uint32_t GetSelection() const { return CtlFrameListGetSelection(Child(LIST)).value_or(0); }
};
