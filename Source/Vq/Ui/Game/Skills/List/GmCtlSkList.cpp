#include "Vq/Ui/Game/Skills/List/GmCtlSkList.h"

#include "Engine/Controls/Basic/CtlText.h"
#include "Engine/Frame/Layout/FrameMargins.h"
#include "Vq/Const/ConstSealedDeck.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Panels/GmRow.h"
#include "Vq/Ui/Game/Skills/List/GmCtlSkCard.h"
#include "Vq/Ui/Game/Skills/List/GmCtlSkListPage.h"
#include "Vq/Ui/Game/Skills/List/GmCtlSkMenu.h"
#include "Vq/Ui/Pref/UiPref.h"

namespace {

bool IsSealed() { return ConstSealedDeckIsSealedMission(MissionCliGetMissionId()); }

class CSkList final : public CFrameClass {
    enum { VIEW, SEALED_MENU, SORT_MENU, VIEW_MENU, CARD, CAPTION };
    static constexpr std::pair<uint32_t, EPrefValue> MENU_PREFS[] = {
        {SORT_MENU, PREF_VALUE_SKILL_LIST_SORT_METHOD}, {VIEW_MENU, PREF_VALUE_SKILL_LIST_VIEW_MODE}};

public:
    void OnFrameCreate() {
        constexpr int32_t SCROLL_STEP = 64;
        const uint32_t styles = FrameTestStyles(m_frame, GM_CTL_SKILL_LIST_STYLE_NO_CARD);
        const FrameId view =
            Create(VIEW, UiCtlViewProc({styles, GmCtlSkListPageProc()}), CTL_VIEW_STYLE_SCROLL_ON_RIGHT);
        CtlViewSetScrollStep(view, SCROLL_STEP);
        FrameAddClass(view, UiCtlPanelProc());
        if (IsSealed()) Create(SEALED_MENU, GmCtlSkMenuProc(SKILL_MENU_SEALED_DECK));
        Create(SORT_MENU, GmCtlSkMenuProc(SKILL_MENU_SORT_METHOD));
        Create(VIEW_MENU, GmCtlSkMenuProc(SKILL_MENU_VIEW_MODE));
        if (!HasStyle(GM_CTL_SKILL_LIST_STYLE_NO_CARD)) Create(CARD, GmCtlSkCardProc());
        Create(CAPTION, CtlTextProc(TextEncodeId(TEXT_ID_EMPTY)),
               CTLTEXT_STYLE_SINGLE_LINE | CTLTEXT_STYLE_VCENTER);
        ShowPrefs();
        FrameRegisterMsg(m_frame, UI_MSG_PREF_VALUE_CHANGED);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_PREF_VALUE_CHANGED, [&] { ShowPrefs(); });
        msg.On(GM_CTL_SKILL_LIST_MSG_SET_CAPTION,
               [&](CodedView caption) { CtlTextSetCodedText(Child(CAPTION), caption); });
        msg.On(GM_CTL_SKILL_LIST_MSG_SET_USER,
               [&](AgentId user) { GmSend(Child(CARD), GM_CTL_SKILL_CARD_MSG_SET_USER, user); });
        if (!msg.IsOfEngine() && !msg.IsBroadcast()) FrameSendMsg(Child(VIEW), msg);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        for (const auto& [menu, pref] : MENU_PREFS)
            notify.On(menu, GM_CTL_SKILL_MENU_NOTIFY_CHOSEN,
                      [&](uint32_t value) { PrefSetValue(pref, value); });
        notify.On(SEALED_MENU, GM_CTL_SKILL_MENU_NOTIFY_CHOSEN, [&](uint32_t showsAll) {
            UiSealedDeckSettings settings = GmSkGetSealedDeckSettings();
            settings.showsAllProfessions = showsAll;
            FrameBroadcastMsg(UI_MSG_SEALED_DECK_SETTINGS, settings);
        });
        notify.On(VIEW, GM_CTL_SKILL_LIST_NOTIFY_SELECTED, [&](const GmSkListEntry& entry) {
            GmSend(Child(CARD), GM_CTL_SKILL_CARD_MSG_SET_ENTRY, entry);
            FrameNotify(m_frame, notify.GetContent());
        });
        if (notify.Is(GM_SKILL_NOTIFY_MAY_DRAG) || notify.Is(GM_SKILL_NOTIFY_DRAG_SIZE))
            FrameNotify(m_frame, notify.GetContent());
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override { desired = available; }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        constexpr float CARD_HEIGHT = 145, CARD_GAP = 3, LEAST_VIEW_HEIGHT = 60;
        CFrameMargins margins = CFrameMargins::ForPlacing(layout.size);
        margins.Shrink(PlaceHeading(margins) + 2, FRAME_MARGINS_TOP);
        if (Child(CARD)) {
            const bool hasRoom = margins.GetRect().Height() - CARD_HEIGHT - CARD_GAP >= LEAST_VIEW_HEIGHT;
            FrameShow(Child(CARD), hasRoom);
            margins.Place(Child(CARD), FRAME_MARGINS_BOTTOM | FRAME_MARGINS_FILL_X,
                          {.height = FrameExactly(CARD_HEIGHT)});
            if (hasRoom) margins.Shrink(CARD_HEIGHT + CARD_GAP, FRAME_MARGINS_BOTTOM);
        }
        margins.Place(Child(VIEW), FRAME_MARGINS_FILL);
    }

private:
    // Returns the heading's height.
    float PlaceHeading(CFrameMargins margins) const {
        float height = 0;
        for (const uint32_t menu : {VIEW_MENU, SORT_MENU, SEALED_MENU}) {
            const RectF rect =
                margins.Place(Child(menu), FRAME_MARGINS_TOP | FRAME_MARGINS_RIGHT | FRAME_MARGINS_CONSUME_X);
            height = std::max(height, rect.Height());
        }
        margins.Place(Child(CAPTION), FRAME_MARGINS_TOP | FRAME_MARGINS_FILL_X,
                      {.height = FrameExactly(height)});
        return height;
    }

    void ShowPrefs() const {
        for (const auto& [menu, pref] : MENU_PREFS)
            FrameSendMsg(Child(menu), GM_CTL_SKILL_MENU_MSG_SET_VALUE, PrefGetValue(pref));
    }
};

}  // namespace

constinit const TFrameProc<> GmCtlSkListProc = FrameProcOf<CSkList>("GmCtlSkList");

UiSealedDeckSettings GmSkGetSealedDeckSettings() {
    if (!IsSealed()) return {};
    return {PrefGetValue(PREF_VALUE_SEALED_SEED), PrefGetValue(PREF_VALUE_SEALED_COUNT)};
}
