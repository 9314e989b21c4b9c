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
#include "Vq/Ui/Game/Panels/GmApi.h"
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
    static constexpr float CAPE_EDGE = 96, WIDTH = 390, GAP = 4;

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
        float top = layout.size.y;
        const float edge = std::min(CAPE_EDGE, top);
        FrameSetPosSize(Child(CAPE), {0, top - edge}, {edge, edge});
        for (const uint32_t code : {NAME, KIND, RATING}) {
            if (!Child(code)) continue;
            const float indent = edge + GAP;
            Coord2f size = FrameMeasure(Child(code), {layout.size.x - indent, 0});
            if (code == NAME) size.y = std::min(size.y, 2 * FrameGetFontHeight(Child(code)));
            // A low card with a long name has no room for the rating.
            FrameShow(Child(code), size.y <= top + GAP);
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

// Two cards stand side by side at the top, clear of the clock, the scores and the fight. More stand on a
// circle, the first at its top. An observer has panels at the top but no skills at the bottom, so his cards
// stand in a row there.
class CMatchPanel final : public CFrameClass {
    // The server tells of the teams shortly before or after the map is shown.
    static constexpr float WAIT_SECONDS = 1;
    static constexpr float GAP = 4;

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
        if (MissionCliIsObserver()) return PlaceInRow(layout.size, GetRoomBelow(layout.size));
        if (m_count == 2) return PlaceInRow(layout.size, GetRoomAbove(layout.size));
        const float radius = m_count > 4 ? 240 : 200;
        // With an odd number, the lowest two cards stand side by side.
        const float widest =
            m_count % 2 ? 2 * radius * std::sin(MATH_PI / float(m_count)) - GAP : layout.size.x;
        for (const FrameId card : CtlGetChildren(m_frame)) {
            const float angle = 2 * MATH_PI * float(FrameGetChildCode(card)) / float(m_count);
            Coord2f size = FrameMeasure(card, layout.size);
            size.x = std::min(size.x, widest);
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
    static RectF GetRoomAbove(Coord2f size) {
        // A name of two lines leaves hardly any room for the rating.
        constexpr float COMPASS = 188, TOUCH_CORNER = 76, SCORES = 95, EDGE = GAP / 2;
        const bool isTouch = GmViewIsTouchLayout();
        return {isTouch ? COMPASS : GAP, size.y - SCORES + EDGE, size.x - (isTouch ? TOUCH_CORNER : COMPASS),
                size.y - EDGE};
    }
    // The room below the map, beside the menu and the chat.
    static RectF GetRoomBelow(Coord2f size) {
        constexpr float HEIGHT = 80, CONNECTION = 28;
        RectF room = {GAP, GAP, size.x - CONNECTION, GAP + HEIGHT};
        for (const uint32_t code : {CONTROL_START_MENU, CONTROL_CHAT})
            if (const FrameId part = GmViewGet().children.Get(code)) {
                const RectF rect = FrameGetScreenRect(part);
                if (rect.y0 < room.y1) room.x0 = std::max(room.x0, rect.x1 + GAP);
            }
        return room;
    }

    // Centres the cards on the screen, as far as the room allows.
    void PlaceInRow(Coord2f size, const RectF& room) const {
        const auto count = static_cast<float>(m_count);
        for (const FrameId card : CtlGetChildren(m_frame)) {
            const Coord2f wanted = FrameMeasure(card, size);
            const float width = std::max(std::min(wanted.x, (room.Width() + GAP) / count - GAP), 1.0f);
            const float row = count * (width + GAP) - GAP,
                        x = std::max(std::min((size.x - row) / 2, room.x1 - row), room.x0),
                        height = std::min(wanted.y, room.Height());
            FrameSetPosSize(card, {x + float(FrameGetChildCode(card)) * (width + GAP), room.y1 - height},
                            {width, height});
        }
    }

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
