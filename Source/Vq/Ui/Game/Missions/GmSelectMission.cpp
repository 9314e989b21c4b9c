#include "Vq/Ui/Game/Missions/GmSelectMission.h"

#include "Base/Rtl/Random.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Text/Assets.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Controls/GmCtlRow.h"
#include "Vq/Ui/Game/Controls/GmListFollow.h"
#include "Vq/Ui/Game/HudBase/GmHudBase.h"
#include "Vq/Ui/Game/Missions/Assets.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmPartyMsg.h"
#include "Vq/Ui/Widgets/UiMissionImage.h"

namespace {

// The row that leaves the choice to chance.
constexpr uint32_t ANY = MISSION_NOWHERE;

TextId GetName(uint32_t mission) {
    return mission == ANY ? TEXT_SELECT_ANY : ConstMissionGetClientData(mission).name;
}

class CMissionRow final : public CUiPanel {
    enum { PICTURE, NAME, DESCRIPTION };
    static constexpr float HEIGHT = 100;

public:
    static FrameRecipe Base() { return GmCtlRowProc(); }

    void OnFrameCreate(uint32_t mission) {
        Create(PICTURE, UiMissionImageProc(mission));
        AddText(NAME, GetName(mission), {.textStyle = TEXT_STYLE_HEADER2});
        const TextId description =
            mission == ANY ? TEXT_SELECT_ANY_WHY : ConstMissionGetClientData(mission).description;
        const FrameId view = Create(DESCRIPTION, UiCtlViewProc({0, CtlTextMlProc(TextEncodeId(description))}),
                                    FRAME_STYLE_PARENT_LAYOUT | CTL_VIEW_STYLE_SCROLL_ON_RIGHT);
        for (const FrameId frame : {view, FrameGetChild(view, CTL_VIEW_HOLDER), CtlViewGetPage(view)})
            FrameIgnoreMouse(frame);
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override { desired = {available.x, HEIGHT}; }
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const float line = FrameGetFontHeight(m_frame), half = std::ceil(line / 2);
        CFrameMargins margins = CFrameMargins::ForPlacing(layout.size);
        margins.Place(Child(PICTURE), FRAME_MARGINS_LEFT | FRAME_MARGINS_FILL_Y | FRAME_MARGINS_CONSUME_X,
                      {FrameExactly(HEIGHT)});
        margins.Shrink(half, FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP);
        margins.Shrink(line, FRAME_MARGINS_BOTTOM);
        margins.PlaceRow(Child(NAME));
        margins.Shrink(line, FRAME_MARGINS_TOP);
        margins.PlaceRow(Child(DESCRIPTION));
    }
};
constinit const TFrameProc<uint32_t> RowProc = FrameProcOf<CMissionRow>("GmSelectMissionRow");

class CSelectMission final : public CUiPanel {
    enum { SELECT, CANCEL, MISSIONS_LIST, MISSION_NAME, FOES_LABEL, FOES, FOES_WHY };

public:
    void OnFrameCreate(const PartyMissionChoice* choice) {
        // A server may leave either of the lists empty.
        if (choice) m_choice = *choice;
        AddButton(SELECT, TEXT_TAKE_PART, {.styles = m_choice.missions.IsEmpty() ? FRAME_STYLE_DISABLED : 0});
        AddButton(CANCEL, TEXT_CANCEL);
        CreateFoes();

        const FrameId list =
            Create(MISSIONS_LIST,
                   UiCtlViewProc({CTL_FRAMELIST_STYLE_SELECT_NEIGHBOUR | CTL_FRAMELIST_STYLE_SELECT_FIRST,
                                  CtlFrameListSelectProc()}),
                   CTL_VIEW_STYLE_SCROLL_ON_RIGHT);
        FrameAddClass(list, UiCtlPanelProc());
        TArray<uint32_t> rows = {ANY};
        for (const uint32_t mission : m_choice.missions) rows.Add(mission);
        GmListFollow(list, rows, RowProc);
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        constexpr float buttonWidthMin = 100, foesHeight = 160;
        const float gap = std::ceil(FrameGetFontHeight(m_frame) / 2);
        CFrameMargins margins = CFrameMargins::ForPlacing(layout.size);
        UiCtlBtnPlaceRow(margins, {Child(CANCEL), Child(SELECT)}, 0, FrameAtLeast(buttonWidthMin));

        CFrameMargins foes = margins;
        foes.Shrink(foes.GetRect().Height() - foesHeight, FRAME_MARGINS_TOP);
        PlaceFoes(foes, gap);
        margins.Shrink(foesHeight, FRAME_MARGINS_BOTTOM);
        margins.Place(Child(MISSIONS_LIST), FRAME_MARGINS_FILL);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(SELECT, CTL_BTN_NOTIFY_CLICKED, [&] {
            FrameNotify(m_frame, SELECT_MISSION_NOTIFY_CHOSEN, {GetMission(), GetFoes()});
            FrameDestroy(m_frame);
        });
        notify.On(CANCEL, CTL_BTN_NOTIFY_CLICKED, [&] { FrameDestroy(m_frame); });
        notify.On(MISSIONS_LIST, CTL_FRAMELIST_NOTIFY_SELECTED, [&](uint32_t mission) {
            CtlTextSetCodedText(Child(MISSION_NAME), TextEncodeId(GetName(mission)));
        });
        notify.On(MISSIONS_LIST, CTL_FRAMELIST_NOTIFY_ITEM, [&](const FrameNotifyMsg& item) {
            item.On(GM_CTL_ROW_NOTIFY_ACTIVATED, [&] { CtlBtnClick(Child(SELECT)); });
        });
        notify.On(FOES, CTL_DROPLIST_NOTIFY_SELECTED, [&](size_t index) {
            CtlTextMlSetCodedText(CtlViewGetPage(Child(FOES_WHY)),
                                  TextEncodeId(index ? *m_choice.foes[index - 1].description
                                                     : TextId{TEXT_SELECT_FOES_ANY_WHY}));
        });
    }

private:
    void PlaceFoes(CFrameMargins& margins, float gap) const {
        margins.Shrink(gap, FRAME_MARGINS_LEFT | FRAME_MARGINS_BOTTOM);
        margins.Shrink(FrameGetFontHeight(m_frame), FRAME_MARGINS_TOP);
        margins.PlaceRow(Child(MISSION_NAME));
        margins.Shrink(gap, FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP);
        CFrameMargins label = margins;
        label.Shrink(label.GetRect().Height() - FrameMeasureUnbounded(Child(FOES)).y, FRAME_MARGINS_BOTTOM);
        margins.Shrink(
            label.Place(Child(FOES_LABEL), FRAME_MARGINS_LEFT | FRAME_MARGINS_CENTER).Width() + gap,
            FRAME_MARGINS_LEFT);
        margins.PlaceRow(Child(FOES));
        margins.Shrink(gap, FRAME_MARGINS_LEFT | FRAME_MARGINS_RIGHT | FRAME_MARGINS_TOP);
        margins.Place(Child(FOES_WHY), FRAME_MARGINS_FILL);
    }

    void CreateFoes() const {
        AddText(MISSION_NAME, TEXT_SELECT_ANY, {.textStyle = TEXT_STYLE_HEADER2});
        AddText(FOES_LABEL, TEXT_SELECT_FOES);
        Create(FOES, UiCtlDropListProc(), FRAME_STYLE_PARENT_LAYOUT);
        CtlDropListAddItem(Child(FOES), TextEncodeId(TEXT_SELECT_FOES_ANY));
        for (const PartyFoeOption& foes : m_choice.foes)
            CtlDropListAddItem(Child(FOES), TextEncodeId(*foes.name));
        CtlDropListSelect(Child(FOES), 0);
        Create(FOES_WHY, UiCtlViewProc({0, CtlTextMlProc(TextEncodeId(TEXT_SELECT_FOES_ANY_WHY))}),
               CTL_VIEW_STYLE_SCROLL_ON_RIGHT);
    }

    uint32_t GetMission() const {
        const uint32_t mission = CtlFrameListGetSelection(Child(MISSIONS_LIST)).value_or(ANY);
        return mission == ANY ? *m_choice.missions[RandomGetUnsigned() % m_choice.missions.Count()] : mission;
    }
    uint32_t GetFoes() const {
        if (m_choice.foes.IsEmpty()) return 0;
        const size_t index = CtlDropListGetSelection(Child(FOES)).value_or(0);
        return m_choice.foes[index ? index - 1 : RandomGetUnsigned() % m_choice.foes.Count()].value;
    }

    PartyMissionChoice m_choice;
};

}  // namespace

constinit const TFrameProc<const PartyMissionChoice*> GmSelectMissionProc =
    FrameProcOf<CSelectMission>("GmSelectMission");
