#include "Vq/Ui/Game/Observe/ObGame.h"

#include "Base/Rtl/Time.h"
#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Const/ConstColor.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Const/ConstObserve.h"
#include "Vq/Const/ConstTime.h"
#include "Vq/Mission/Cli/MissionCliBoards.h"
#include "Vq/Ui/Game/Controls/GmCtlRow.h"
#include "Vq/Ui/Game/Observe/Assets.h"
#include "Vq/Ui/Icons/UiTabard.h"
#include "Vq/Ui/Widgets/UiMissionImage.h"

namespace {

bool IsEvent(const ObservedGame& game) {
    return game.matchType >= OBSERVE_TYPE_FIRST_EVENT && game.matchType <= OBSERVE_TYPE_LAST_EVENT;
}

std::optional<uint32_t> GetIcon(const ObservedGame& game) {
    enum : uint32_t { ARENA, RUINS, DEPTHS, SEALED, TOURNAMENT = 22, DUEL = 28, FEAST, SKIRMISH };
    constexpr uint32_t EVENTS[] = {TOURNAMENT, 23, 24, 4, 5, 6, 7, 8, 9, 10, 11, 12, FEAST, DUEL};
    if (game.matchType - OBSERVE_TYPE_FIRST_EVENT < std::size(EVENTS))
        return EVENTS[game.matchType - OBSERVE_TYPE_FIRST_EVENT];
    const MissionClientData& mission = ConstMissionGetClientData(game.mission);
    if (mission.type == MISSION_TYPE_GUILD_BATTLE) return ARENA;
    if (mission.type == MISSION_TYPE_DUEL) return SKIRMISH;
    if (game.mission == MISSION_WITH_MATCH_ICON) return SEALED;
    if (!mission.stage) return {};
    return mission.stage < 7 ? RUINS : DEPTHS;
}

CodedString GetTitle(const ObservedGame& game) {
    switch (game.teams.Count()) {
        case 1:
            return CodedString(
                TextEncodeId(TEXT_OBSERVE_TEAMS, game.teams[0].name, TextEncodeId(TEXT_OBSERVE_NO_TEAM)));
        case 2: return CodedString(TextEncodeId(TEXT_OBSERVE_TEAMS, game.teams[0].name, game.teams[1].name));
    }
    return CodedString(TextEncodeId(TEXT_ID_UNKNOWN));
}

class CGameEntry final : public CGmListRow {
    enum { ICON, EVENT, TITLE };
    static constexpr float ICON_SIZE = 24, GAP = 4;

    void Build() override {
        const ObservedGame* game = MissionCliObserveFindGame(GetId());
        if (!game) return;
        if (const std::optional<uint32_t> icon = GetIcon(*game))
            Create(ICON, CtlImageListProc({UiArtGetImages<PICTURE_OBSERVE_ICONS>(), icon}),
                   FRAME_STYLE_PARENT_LAYOUT);
        if (IsEvent(*game))
            AddText(EVENT, ConstObserveGetMatchTypeName(game->matchType),
                    {.textStyle = TEXT_STYLE_HEADER1, .styles = CTLTEXT_STYLE_SINGLE_LINE});
        GmCtlRowSetTitle(m_frame, AddText(TITLE, GetTitle(*game), {.fontFlags = GR_FONT_FLAG_GLOW}));
    }
    // A row never changes: a match stays as it began.
    void Refresh() override {}

    void Arrange(CFrameMargins& margins) override {
        margins.Shrink(GAP, FRAME_MARGINS_EDGES);
        if (Child(ICON))
            margins.Place(Child(ICON), FRAME_MARGINS_LEFT | FRAME_MARGINS_CENTER,
                          {FrameExactly(ICON_SIZE), FrameExactly(ICON_SIZE)});
        margins.Shrink(ICON_SIZE + GAP, FRAME_MARGINS_LEFT);
        margins.PlaceRow(Child(EVENT));
        margins.PlaceRow(Child(TITLE), {.height = FrameAtLeast(Child(EVENT) ? 0 : ICON_SIZE)});
    }
};

// On each side a team's tabard with its name towards the middle, and below them the mission.
class CGameCard final : public CUiPanel {
    enum { TEAM_1, TEAM_2, VERSUS, MISSION, TIME, TABARD_1, TABARD_2, PICTURE };
    static constexpr float PICTURE_SIZE = 96, TABARD_WIDTH = 30, TABARD_HEIGHT = 60, GAP = 6;
    static constexpr uint32_t MINUTE_MS = 60'000;

public:
    void OnFrameCreate() {
        for (const uint32_t team : {TEAM_1, TEAM_2})
            AddText(team, TEXT_ID_EMPTY, {.textStyle = TEXT_STYLE_HEADER2, .styles = CTLTEXT_STYLE_VCENTER});
        AddText(VERSUS, TEXT_OBSERVE_VERSUS,
                {.fontFlags = GR_FONT_FLAG_GLOW, .styles = CTLTEXT_STYLE_VCENTER});
        AddText(MISSION, TEXT_ID_EMPTY,
                {.textStyle = TEXT_STYLE_HEADER1, .styles = CTLTEXT_STYLE_SINGLE_LINE});
        AddText(TIME, TEXT_ID_EMPTY, {.styles = CTLTEXT_STYLE_SINGLE_LINE});
        for (const uint32_t tabard : {TABARD_1, TABARD_2})
            Create(tabard, UiTabardProc(), FRAME_STYLE_PARENT_LAYOUT);
        Create(PICTURE, UiMissionImageProc(MISSIONS), FRAME_STYLE_PARENT_LAYOUT);
        Show(0);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(OB_GAME_CARD_MSG_SET_GAME, [&](uint32_t game) { Show(game); });
    }
    void OnFrameTimer(const FrameMsgTimer&) override { ShowTime(); }

    void Arrange(CFrameMargins& margins) override {
        margins.Shrink(GAP, FRAME_MARGINS_TOP);
        margins.Place(Child(PICTURE), FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X,
                      {FrameExactly(PICTURE_SIZE), FrameExactly(PICTURE_SIZE)});
        margins.Shrink(GAP, FRAME_MARGINS_LEFT);
        CFrameMargins teams = margins;
        const FrameMarginsParams tabard = {FrameExactly(TABARD_WIDTH), FrameExactly(TABARD_HEIGHT)};
        teams.Place(Child(TABARD_1), FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X,
                    tabard);
        teams.Place(Child(TABARD_2), FRAME_MARGINS_RIGHT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X,
                    tabard);
        teams.Shrink(GAP, FRAME_MARGINS_LEFT | FRAME_MARGINS_RIGHT);
        const float versus = FrameMeasureUnbounded(Child(VERSUS)).x;
        const FrameMarginsParams name = {
            FrameExactly(std::max(0.0f, (teams.GetRect().Width() - versus) / 2 - GAP)),
            FrameExactly(TABARD_HEIGHT)};
        teams.Place(Child(TEAM_1), FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X, name);
        teams.Place(Child(TEAM_2), FRAME_MARGINS_RIGHT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X, name);
        teams.Place(Child(VERSUS), FRAME_MARGINS_CENTER | FRAME_MARGINS_TOP,
                    {.height = FrameExactly(TABARD_HEIGHT)});
        margins.Shrink(TABARD_HEIGHT + GAP, FRAME_MARGINS_TOP);
        margins.Place(Child(TIME), FRAME_MARGINS_RIGHT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X);
        margins.Shrink(GAP, FRAME_MARGINS_RIGHT);
        margins.PlaceRow(Child(MISSION));
    }

private:
    void Show(uint32_t key) {
        const ObservedGame* game = MissionCliObserveFindGame(key);
        for (const FrameId child : CtlGetChildren(m_frame)) FrameShow(child, game != nullptr);
        if (!game) return FrameKillTimer(m_frame, 0);
        for (const uint32_t side : {0u, 1u}) ShowTeam(*game, side);
        FrameShow(Child(VERSUS), !game->teams.IsEmpty());
        m_beganMs = TimeGetMs() - game->elapsedMinutes * MINUTE_MS;
        ShowTime();
        CtlTextSetCodedText(Child(MISSION), TextEncodeId(ConstMissionGetClientData(game->mission).name));
        FrameSendMsg(Child(PICTURE), UI_MISSION_IMAGE_MSG_SET_MISSION, game->mission);
    }

    // The time goes on by itself until the next list arrives.
    void ShowTime() const {
        const uint32_t minutes = (TimeGetMs() - m_beganMs) / MINUTE_MS;
        CtlTextSetCodedText(Child(TIME),
                            TextEncodeId(TEXT_OBSERVE_TIME, ConstTimeFormatElapsed(minutes * 60)));
        FrameRestartTimer(m_frame, 0, 30);
    }

    void ShowTeam(const ObservedGame& game, uint32_t side) const {
        const FrameId name = Child(TEAM_1 + side), tabard = Child(TABARD_1 + side);
        if (side < game.teams.Count()) {
            const ObservedTeam& team = game.teams[side];
            CtlTextSetCodedText(name, team.name);
            CtlTextSetColor(name, team.colorId ? ConstColorGetAgentColorC(team.colorId) : UI_COLOR_TEXT);
            FrameSendMsg(tabard, UI_TABARD_MSG_SET,
                         {team.colorId ? team.colorId : CONST_COLOR_TEAM_NEUTRAL, team.tabard});
            return;
        }
        const bool isLone = !game.teams.IsEmpty();
        CtlTextSetCodedText(name, TextEncodeId(isLone ? TextId{TEXT_OBSERVE_NO_TEAM} : TEXT_ID_EMPTY));
        CtlTextSetColor(name, UI_COLOR_TEXT);
        FrameSendMsg(tabard, UI_TABARD_MSG_SET, isLone ? UiTabard{CONST_COLOR_TEAM_NEUTRAL} : UiTabard{});
    }

    uint32_t m_beganMs = 0;
};

}  // namespace

constinit const TFrameProc<uint32_t> ObGameEntryProc = FrameProcOf<CGameEntry>("ObGameEntry");
constinit const TFrameProc<> ObGameCardProc = FrameProcOf<CGameCard>("ObGameCard");

uint32_t ObGameGetGroup(const ObservedGame& game) {
    constexpr uint8_t GROUPS[OBSERVE_CATEGORIES] = {0, 7, 3, 4, 5, 8, 9, 6, 2, 1};
    if (game.category != OBSERVE_BY_TYPE) return GROUPS[game.category];
    return IsEvent(game) ? OB_GROUP_EVENTS : OB_GROUP_OF_TYPES + game.matchType;
}

CodedView ObGameGetGroupTitle(const ObservedGame& game) {
    if (game.category != OBSERVE_BY_TYPE) return TextEncodeId(ConstObserveGetCategoryName(game.category));
    if (IsEvent(game)) return TextEncodeId(TEXT_OBSERVE_EVENTS);
    const TextId type = ConstObserveGetMatchTypeName(game.matchType);
    return type == TEXT_ID_NONE ? TextEncodeId(TEXT_OBSERVE_TYPE, game.matchType) : TextEncodeId(type);
}
