#include "Vq/Ui/Game/Party/PtAddHero.h"

#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Party/Assets.h"
#include "Vq/Ui/Game/Party/PtUtil.h"
#include "Vq/Ui/Game/Status/GmAgentLabel.h"

namespace {

class CAddHero final : public CUiPanel {
    enum { LIST };

public:
    void OnFrameCreate() {
        const FrameId list =
            Create(LIST, UiCtlDropListProc(), FRAME_STYLE_MEASURED | CTL_DROPLIST_STYLE_SINGLE_LINE);
        CtlDropListSetMaxHeight(list, 150);
        Fill();
        FrameRegisterMsg(m_frame, UI_MSG_CHAR_HERO_ACTIVATED, UI_MSG_CHAR_HERO_DATA_ADDED,
                         UI_MSG_HERO_REMOVED, UI_MSG_HERO_DISABLED, UI_MSG_HERO_ENABLED);
    }
    // The list begins left of the heroes' bars, or it would cut their names.
    void Arrange(CFrameMargins& margins) override {
        margins.Shrink(20, FRAME_MARGINS_LEFT);
        margins.PlaceRow(Child(LIST));
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(LIST, CTL_DROPLIST_NOTIFY_SELECTED, [&](size_t index) {
            const auto hero = CtlDropListGetItemData<uint32_t>(Child(LIST), index);
            CtlDropListSelect(Child(LIST), 0);
            if (hero) CharCliHeroAdd(hero);
        });
    }
    void OnMessage(FrameMsg& msg) override {
        if (msg.IsBroadcast()) Fill();
    }

private:
    static CodedString GetName(const CharHeroData& data) {
        return CodedString(data.name.IsEmpty() ? TextEncodeId(ConstHeroGetClientData(data.hero).name)
                                               : TextEncodeId(TEXT_ID_LITERAL, data.name.View()));
    }

    void Fill() const {
        const FrameId list = Child(LIST);
        CtlDropListClear(list);
        CtlDropListAddItem(list, TextEncodeId(TEXT_PT_ADD_HERO), 0u);
        for (uint32_t profession = 1; profession < CHAR_PROFESSIONS; ++profession)
            for (const CharHeroData& data : CharCliGetHeroPool()) {
                if (data.agent || data.primary != profession) continue;
                const CodedString professions(
                    GmPosseProfessionText({data.primary, data.secondary, data.level}));
                const CodedString line(TextEncodeId(TEXT_PT_MEMBER, professions, GetName(data)));
                (data.isDisabled ? CtlDropListAddDisabledItem : CtlDropListAddItem)(list, line, data.hero);
            }
        CtlDropListSelect(list, 0);
    }
};

}  // namespace

constinit const TFrameProc<> PtAddHeroProc = FrameProcOf<CAddHero>("PtAddHero");

bool PtAddHeroIsOffered() {
    constexpr size_t heroesMax = 7;
    const bool isHere = MissionCliIsInOutpost() && !MissionCliIsObserver() &&
                        !(MissionCliGetMissionFlags() & MISSION_FLAG_NO_HEROES);
    return isHere && !PartyCliIsMembershipLocked() && PtPartyGetSize(PARTY_OWN) < PtGetMaxPartySize() &&
           CharCliGetHeroes().size() < std::min(CharCliGetHeroPool().size(), heroesMax);
}
