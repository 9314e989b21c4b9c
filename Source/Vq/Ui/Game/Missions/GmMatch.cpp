#include "Vq/Ui/Game/Missions/GmMatch.h"

#include <set>

#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Const/ConstColor.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Mission/MsnTeam.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Doll/GmDoll.h"
#include "Vq/Ui/Game/Doll/GmPortrait.h"
#include "Vq/Ui/Game/Missions/Assets.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"
#include "Vq/Ui/Msg/UiMsgCinematic.h"
#include "Vq/Ui/Widgets/Assets.h"

namespace {

struct Card {
    uint32_t party;
    float delaySeconds;
};

class CTeamCard final : public CUiPanel {
    enum { NAME, KIND, RATING, CAPE };
    enum { TIMER_APPEAR, TIMER_LEAVE };
    static constexpr float CAPE_EDGE = 96, WIDTH = 300, GAP = 4;

public:
    static FrameRecipe Base() { return UiCtlTipProc(); }

    void OnFrameCreate(const Card& card) {
        FrameIgnoreMouse(m_frame);
        AddText(NAME, MissionCliGetTeamName(card.party), {.textStyle = TEXT_STYLE_HEADER2});
        if (const uint32_t kind = MissionCliGetTeamKind(card.party); kind < TEAM_KIND_NONE)
            AddText(KIND, TextEncodeId(UiGetKindText(static_cast<int32_t>(kind))),
                    {.textStyle = TEXT_STYLE_HEADER1});
        AddText(RATING, DescribeRating(card.party));
        CreateCape(card.party);
        FrameSetOpacity(m_frame, 0);
        FrameSetTimer(m_frame, TIMER_APPEAR, card.delaySeconds);
    }

    void OnFrameTimer(const FrameMsgTimer& timer) override {
        constexpr float shownSeconds = 10;
        if (timer.code == TIMER_LEAVE) return FrameFadeOpacity(m_frame, 1, 0, 0.5f, FRAME_FADE_DESTROY);
        FrameFadeOpacity(m_frame, 0, 1, 1);
        FrameSetTimer(m_frame, TIMER_LEAVE, shownSeconds);
    }

    void OnFrameMeasure(Coord2f, Coord2f& desired) override { desired = {WIDTH, CAPE_EDGE}; }
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        constexpr float indent = CAPE_EDGE + GAP;
        FrameSetPosSize(Child(CAPE), {}, {CAPE_EDGE, CAPE_EDGE});
        for (float top = CAPE_EDGE; const uint32_t code : {NAME, KIND, RATING}) {
            if (!Child(code)) continue;
            Coord2f size = FrameMeasure(Child(code), {layout.size.x - indent, 0});
            if (code == NAME) size.y = std::min(size.y, 2 * FrameGetFontHeight(Child(code)));
            FrameSetPosSize(Child(code), {indent, top - size.y}, size);
            top -= size.y + GAP;
        }
    }

private:
    // The server's "rating" is the place on the ladder, and its "rank" the points.
    static CodedView DescribeRating(uint32_t party) {
        constexpr uint32_t pointsAtFirst = 1000;
        const uint32_t place = MissionCliGetTeamRating(party), points = MissionCliGetTeamRank(party);
        return TextEncodeId(
            MissionCliGetMissionType() == MISSION_TYPE_DUEL ? TEXT_MATCH_RATING_OF_DUEL : TEXT_MATCH_RATING,
            points ? points : pointsAtFirst,
            place ? TextEncodeId(TEXT_ID_NUMBER, place) : TextEncodeId(TEXT_NONE));
    }

    // Shows only the figure's cape, from behind.
    void CreateCape(uint32_t party) const {
        constexpr uint32_t allButCape = ~(1u << COMPOSITE_CAPE);
        const uint32_t color = MissionCliGetTeamColor(party);
        const MsnTeamGuild* guild = MissionCliGetTeamGuildInfo(party);
        const FrameId doll =
            FrameIgnoreMouse(Create(CAPE, GmFadingDollProc(),
                                    FRAME_STYLE_PARENT_LAYOUT | DOLL_STYLE_BACKGROUND |
                                        DOLL_STYLE_TEXTURE_RES | DOLL_STYLE_NORMALIZE_HEIGHT));
        FrameAddClass(doll, UiCtlPanelProc().WithFlags(UI_CTL_PANEL_OUTLINE));
        FrameSendMsg(doll, DOLL_MSG_SET_HIDDEN_PARTS, allButCape);
        FrameSendMsg(doll, DOLL_MSG_SET_BACKGROUND_COLOR, {ConstColorGetAgentColorA(color), true});
        FrameSendMsg(doll, DOLL_MSG_SET_TABARD, guild ? std::optional(guild->tabard) : std::nullopt);
        FrameSendMsg(doll, DOLL_MSG_SET_TEAM_COLOR, color);
        FrameSendMsg(doll, DOLL_MSG_SET_FRAMING, {DOLL_PRESET_BACK, true});
    }
};
constinit const TFrameProc<Card> TeamCardProc = FrameProcOf<CTeamCard>("GmMatchTeam");

// The teams, by the first party of each. Those without a rating come last.
TArray<uint32_t> GetTeams() {
    const TArray<uint32_t> keys = MissionCliEnumTeams();
    TArray<uint32_t> parties;
    for (const uint32_t key : std::set<uint32_t>(keys.begin(), keys.end()))
        parties.Add(MissionCliFindTeam(key));
    std::ranges::stable_sort(parties, {}, [](uint32_t party) { return MissionCliGetTeamRating(party) - 1; });
    return parties;
}

// The cards stand on a circle, the first at its top.
class CMatchPanel final : public CFrameClass {
    // The server tells of the teams shortly before or after the map is shown.
    static constexpr float WAIT_SECONDS = 1;

public:
    void OnFrameCreate() {
        FrameIgnoreMouse(m_frame);
        FrameSetTimer(m_frame, 0, WAIT_SECONDS);
    }

    void OnFrameTimer(const FrameMsgTimer&) override {
        constexpr float firstDelay = 2 - WAIT_SECONDS, nextDelay = 0.2f;
        const TArray<uint32_t> parties = GetTeams();
        m_count = static_cast<uint32_t>(parties.Count());
        if (m_count < 2) return FrameDestroy(m_frame);
        for (uint32_t i = 0; i < m_count; ++i)
            Create(i, TeamCardProc({parties[i], firstDelay + (m_count > 2 ? nextDelay * float(i) : 0)}),
                   FRAME_STYLE_PARENT_LAYOUT);
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const float radius = m_count > 4 ? 240 : m_count > 2 ? 200 : 100;
        for (const FrameId card : CtlGetChildren(m_frame)) {
            const float angle = 2 * MATH_PI * float(FrameGetChildCode(card)) / float(m_count);
            const Coord2f size = FrameMeasure(card, layout.size);
            const Coord2f middle = layout.size * 0.5f + Coord2f{std::sin(angle), std::cos(angle)} * radius;
            FrameSetPosSize(card, middle - size * 0.5f, size);
        }
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(notify.childCode, FRAME_NOTIFY_DESTROYED, [&] {
            if (CtlGetChildren(m_frame).Count() <= 1) FrameDestroy(m_frame);
        });
    }

private:
    uint32_t m_count = 0;
};
constinit const TFrameProc<> MatchProc = FrameProcOf<CMatchPanel>("GmMatch");

bool IsMatchOfTeams() {
    const EMissionType type = MissionCliGetMissionType();
    return MissionCliIsInGameMap() && (type == MISSION_TYPE_GUILD_BATTLE || type == MISSION_TYPE_TEAM_ARENA ||
                                       type == MISSION_TYPE_DUEL);
}

}  // namespace

void GmMatchJoin(IGmView& view) {
    if (!IsMatchOfTeams()) return;
    const auto show = [&] {
        view.children.Create(CONTROL_ANIM_MONITOR, MatchProc(),
                             {FRAME_STYLE_FILL_PARENT | FRAME_STYLE_POPUP});
    };
    const auto waits = std::make_shared<bool>(false);
    view.On(GM_VIEW_MSG_BUILT, [=](const GmViewBuilt& built) {
        *waits = built.beginsWithCinematic;
        if (!*waits) show();
    });
    view.On(UI_MSG_CINEMATIC_END, [=] {
        if (std::exchange(*waits, false)) show();
    });
}
