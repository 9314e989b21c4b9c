// The page with the player's points with each faction.
#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstChar.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Controls/UiCtlProgress.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Attributes/Assets.h"
#include "Vq/Ui/Game/Attributes/AttribPages.h"

namespace {

struct Faction {
    TTextId<1, 0> total;
    const HFrameImageList& (*getIcon)();
};
constexpr Faction FACTIONS[CHAR_FACTIONS] = {{TEXT_FACTION_TOTAL_0, UiArtGetImages<PICTURE_FACTION_0>},
                                             {TEXT_FACTION_TOTAL_1, UiArtGetImages<PICTURE_FACTION_1>},
                                             {TEXT_FACTION_TOTAL_2, UiArtGetImages<PICTURE_FACTION_2>},
                                             {TEXT_FACTION_TOTAL_3, UiArtGetImages<PICTURE_FACTION_3>}};

class CFactionTip final : public UiTip {
public:
    explicit CFactionTip(uint32_t faction) : m_faction(faction) {}

    CodedString GetText() override {
        return CodedString(
            TextEncodeId(FACTIONS[m_faction].total, CharCliGetStat(CharFactionGetEverEarned(m_faction))));
    }
    bool OnMessage(FrameMsg& msg) override {
        bool isOther = false;
        msg.On(UI_MSG_CHAR_STAT_CHANGED,
               [&](uint32_t stat) { isOther = stat == CharFactionGetEverEarned(m_faction); });
        return isOther;
    }
    TArray<FrameMsgId> GetMessages() override { return {&UI_MSG_CHAR_STAT_CHANGED}; }

private:
    const uint32_t m_faction;
};

class CFactionRow final : public CAttribPageRow {
    enum { ICON, BAR, NAME };
    static constexpr float ICON_SIDE = 32;

private:
    void BuildRow() override {
        Create(ICON, CtlImageListProc({FACTIONS[GetId()].getIcon(), 0}));
        AddText(NAME, ConstCharGetFactionText(GetId()), {.color = UI_COLOR_GOLD});
        UiCtlProgressStatSetSkin(Create(BAR, UiCtlProgressStatProc(), FRAME_STYLE_MEASURED),
                                 UI_STAT_SKIN_STANDING);
        FrameSetTip(m_frame, 0,
                    UiTipFactoryProc([faction = GetId()] { return std::make_unique<CFactionTip>(faction); }));
        FrameSetTipPlacement(m_frame, FRAME_TIP_TOP | FRAME_TIP_LEFT, FRAME_TIP_BOTTOM | FRAME_TIP_LEFT);
        FrameRegisterMsg(m_frame, UI_MSG_CHAR_STAT_CHANGED, UI_MSG_CHAR_FACTION_MAX[GetId()]);
    }

    void ShowRecord() const override {
        const uint32_t points = CharCliGetStat(CHAR_FACTION_STATS[GetId()]),
                       most = CharCliGetFactionMax(GetId());
        CtlProgressSetMax(Child(BAR), most);
        CtlProgressSetCurr(Child(BAR), points);
        CtlProgressSetCodedText(Child(BAR), TextEncodeId(TEXT_FACTION_POINTS, points, most));
    }

    void OnRowMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_CHAR_STAT_CHANGED, [&](uint32_t stat) {
            if (stat == CHAR_FACTION_STATS[GetId()]) ShowRecord();
        });
        msg.On(UI_MSG_CHAR_FACTION_MAX[GetId()], [&] { ShowRecord(); });
    }

    void ArrangeRow(CFrameMargins& margins) override {
        CFrameMargins words = margins;
        words.Place(Child(ICON), FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X,
                    {FrameExactly(ICON_SIDE), FrameExactly(ICON_SIDE)});
        words.Shrink(4, FRAME_MARGINS_LEFT);
        words.PlaceRow(Child(NAME));
        words.PlaceRow(Child(BAR));
        margins = words;
    }
};
constinit const TFrameProc<uint32_t> FactionRowProc = FrameProcOf<CFactionRow>("AttribFactionRow");

class CFactionPage final : public CAttribRowPage {
public:
    void OnFrameCreate() {
        CAttribRowPage::OnFrameCreate();
        FrameRegisterMsg(m_frame, UI_MSG_CHAR_STAT_CHANGED);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_CHAR_STAT_CHANGED, [&](uint32_t stat) {
            if (stat == CharFactionGetEverEarned(FACTION_SETTERS) ||
                stat == CharFactionGetEverEarned(FACTION_PRISERS))
                List();
        });
    }

private:
    // The factions of the far coast are listed only there, or once the player has earned their points.
    void List() const override {
        TArray<uint32_t> factions = {FACTION_YARD};
        const auto hasDealtWith = [](uint32_t faction) {
            return CharCliGetStat(CharFactionGetEverEarned(faction)) != 0;
        };
        constexpr uint32_t theirs[] = {FACTION_SETTERS, FACTION_PRISERS, FACTION_GUILDHALL};
        if (MissionCliGetMissionWorld() == WORLD_FAR_COAST || std::ranges::any_of(theirs, hasDealtWith))
            for (const uint32_t faction : theirs) factions.Add(faction);
        Follow(factions, FactionRowProc);
    }
};

}  // namespace

constinit const TFrameProc<> AttribPageFactionProc = FrameProcOf<CFactionPage>("AttribPageFaction");
