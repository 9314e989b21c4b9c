#include "Vq/Ui/Game/Notices/GmLabel.h"

#include "Engine/Event/Event.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Notices/Assets.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"
#include "Vq/Ui/Game/Panels/GmInventoryMsg.h"
#include "Vq/Ui/Game/Panels/GmMissionStatusRect.h"
#include "Vq/Ui/Msg/UiMsgCinematic.h"
#include "Vq/Ui/Msg/UiMsgGuild.h"
#include "Vq/Ui/Widgets/Assets.h"

namespace {

constexpr TFrameMsg<> LABEL_MSG_DISMISS;

struct LabelParams {
    UiLabel label;
    float barHeight;
};

class CLabel final : public CUiPanel {
    // Child codes, and the codes of the timers that fade them in.
    enum { TITLE, SUBTITLE, TIMER_END };
    static constexpr float USUAL_SECONDS = 4, FADE_SECONDS = 2, GAP = 12;

public:
    // The label's texts are valid only during this call.
    void OnFrameCreate(const LabelParams& params) {
        const UiLabel& label = params.label;
        m_barHeight = params.barHeight;
        FrameIgnoreMouse(m_frame);
        AddLine(TITLE, label.text, TEXT_STYLE_BANNER, label.color);
        AddLine(SUBTITLE, label.subText, label.isEmphasized ? TEXT_STYLE_HEADER2 : TEXT_STYLE_BANNER_SUB,
                label.color);
        FrameSetTimer(m_frame, TITLE, 0);
        FrameSetTimer(m_frame, SUBTITLE, 1);
        FrameSetTimer(m_frame, TIMER_END, label.seconds > 0 ? label.seconds : USUAL_SECONDS);
        FrameRegisterMsg(m_frame, LABEL_MSG_DISMISS);
    }

    void OnFrameTimer(const FrameMsgTimer& timer) override {
        if (timer.code == TIMER_END) return FrameFadeOpacity(m_frame, 1, 0, FADE_SECONDS, FRAME_FADE_DESTROY);
        FrameFadeOpacity(Child(timer.code), 0, 1, FADE_SECONDS);
        // Places the label again, after windows that open on arrival.
        FrameInvalidateLayout(m_frame);
    }

    // The label leaves the middle of the view free, for the player's figure and others with their names. If
    // the mission's clock and scores are in the way, it stands just below them.
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        constexpr float PEOPLE_SHARE = 0.65f;
        const Coord2f room = layout.size - Coord2f{0, m_barHeight};
        const Coord2f title = FrameMeasure(Child(TITLE), room),
                      subtitle = FrameMeasure(Child(SUBTITLE), room);
        const float width = std::max(title.x, subtitle.x), height = title.y + subtitle.y + GAP;
        const float usual = (room.y * (1 + PEOPLE_SHARE) - height) / 2;
        const RectF place = {(room.x - width) / 2, usual, (room.x + width) / 2, usual + height};
        const FrameId view = FrameGetParent(m_frame), summary = FrameGetChild(view, CONTROL_SCORE_SUMMARY);
        float y = usual;
        for (const RectF& rect :
             {GmMissionStatusGetRect(view), summary ? FrameGetScreenRect(summary) : RectF()})
            if (!MathRectIsEmpty(MathRectIntersect(place, rect))) y = std::min(y, rect.y0 - GAP - height);
        // If the window of waiting items is in the way, the label stands beside it.
        const FrameId waiting = FrameGetChild(view, GmChildCode(DLG_INV_AUXILIARY));
        const RectF window = waiting ? FrameGetScreenRect(waiting) : RectF();
        float middle = room.x / 2;
        if (MathRectOverlap({place.x0, y, place.x1, y + height}, window)) {
            const float reach = GAP + width / 2;
            middle = window.x0 + window.x1 > room.x ? window.x0 - reach : window.x1 + reach;
        }
        FrameSetPosSize(Child(SUBTITLE), {middle - subtitle.x / 2, y}, subtitle);
        FrameSetPosSize(Child(TITLE), {middle - title.x / 2, y + subtitle.y + GAP}, title);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(LABEL_MSG_DISMISS, [&] {
            for (const uint32_t timer : {TITLE, SUBTITLE, TIMER_END}) FrameKillTimer(m_frame, timer);
            FrameFadeOpacity(m_frame, 1, 0, 1, FRAME_FADE_DESTROY);
        });
    }

private:
    void AddLine(uint32_t code, CodedView text, int32_t style, uint32_t color) const {
        constexpr uint32_t centered = CTLTEXT_STYLE_CENTER | CTLTEXT_STYLE_VCENTER;
        FrameSetOpacity(AddText(code, text.IsEmpty() ? TextEncodeId(TEXT_ID_EMPTY) : text,
                                {style, color, GR_FONT_FLAG_OUTLINE, centered}),
                        0);
    }

    float m_barHeight = 0;
};
constinit const TFrameProc<LabelParams> LabelProc = FrameProcOf<CLabel>("GmLabel");

// Texts for a place, by its mission's icon, which is usually the mission's type.
constexpr TextId NO_KIND = TEXT_ID_EMPTY;
constexpr TextId KINDS_OF_PLACES[] = {TEXT_PLACE_COMPETITIVE,
                                      TEXT_PLACE_ARENA,
                                      TEXT_PLACE_COUNTRY,
                                      NO_KIND,
                                      NO_KIND,
                                      TEXT_PLACE_MISSION,
                                      TEXT_PLACE_MISSION,
                                      TEXT_PLACE_TRAINING,
                                      TEXT_PLACE_TOURNAMENT,
                                      TEXT_PLACE_TRIAL,
                                      TEXT_PLACE_OUTPOST,
                                      TEXT_PLACE_CHALLENGE,
                                      TEXT_PLACE_ARENA,
                                      TEXT_PLACE_TOWN,
                                      TEXT_PLACE_COUNTRY,
                                      TEXT_PLACE_ARENA,
                                      NO_KIND,
                                      NO_KIND,
                                      TEXT_PLACE_DUNGEON,
                                      TEXT_PLACE_INTERNATIONAL};

// Shows a label for the player's place, if that is an outpost or open land.
void ShowLocation(FrameId parent) {
    const uint32_t mission = MissionCliGetMissionId(), icon = GmApiGetMissionMapIcon(mission);
    const bool isOpenLand =
        icon == MISSION_TYPE_COUNTRY || icon == MISSION_TYPE_FRONTIER || icon == MISSION_TYPE_DUNGEON;
    if (mission == MISSION_UNANNOUNCED || (!isOpenLand && !MissionCliIsInOutpost())) return;

    const MissionClientData& data = ConstMissionGetClientData(mission);
    UiLabel label = {
        .text = TextEncodeId(data.name),
        .subText = TextEncodeId(icon < std::size(KINDS_OF_PLACES) ? KINDS_OF_PLACES[icon] : NO_KIND),
        .seconds = 6};
    if (const Guild& host = GuildCliGet(GuildCliGetHostGuildId());
        icon == MISSION_TYPE_GUILD_HALL && host.id) {
        label.subText = TextEncodeId(TEXT_GUILD_WITH_TAG, host.name.View(), host.tag.View());
        label.isEmphasized = true;
    }
    if (const GuildLocation* holder = data.factionThreshold ? GuildCliLocationFind(mission) : nullptr) {
        label.subText =
            TextEncodeId(TEXT_PLACE_HELD_BY, label.subText,
                         TextEncodeId(TEXT_GUILD_WITH_TAG, holder->name.View(), holder->tag.View()));
        label.isEmphasized = true;
    }
    GmLabelCreate(parent, CONTROL_ANIM_MONITOR, label);
}

class CLabels {
public:
    explicit CLabels(IGmView& view) : m_view(view) {
        view.On(GM_VIEW_MSG_BUILT, [this](const GmViewBuilt& built) {
            m_waitsForCinematic = built.beginsWithCinematic;
            if (!m_waitsForCinematic) ShowLocationSoon();
        });
        view.On(UI_MSG_CINEMATIC_START, [this] {
            if (!std::exchange(m_isInCinematic, true)) FrameBroadcastMsg(LABEL_MSG_DISMISS);
        });
        view.On(UI_MSG_CINEMATIC_END, [this] {
            m_isInCinematic = false;
            if (std::exchange(m_waitsForCinematic, false)) ShowLocationSoon();
        });
        view.On(LABEL_MSG_DISMISS, [this] { m_arrival.reset(); });
        view.On(UI_MSG_LABEL_SHOW,
                [&](const UiLabel& label) { GmLabelCreate(view.frame, CONTROL_ANIM_MONITOR, label); });
    }

private:
    // Waits until the client knows whether a guild holds the place.
    void ShowLocationSoon() {
        constexpr float DELAY_SECONDS = 3;
        m_arrival = EventTimerAdd(DELAY_SECONDS, [this] { ShowLocation(m_view.frame); });
    }

    IGmView& m_view;
    bool m_isInCinematic = false, m_waitsForCinematic = false;
    EventTimer m_arrival;
};

}  // namespace

void GmLabelCreate(FrameId parent, uint32_t childCode, const UiLabel& label, float barHeight) {
    FrameBroadcastMsg(LABEL_MSG_DISMISS);
    FrameCreate(parent, FRAME_STYLE_FILL_PARENT, childCode, LabelProc({label, barHeight}));
}

std::shared_ptr<void> GmLabelJoin(IGmView& view) { return std::make_shared<CLabels>(view); }
