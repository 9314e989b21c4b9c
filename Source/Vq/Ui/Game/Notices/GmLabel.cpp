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
#include "Vq/Ui/Msg/UiMsgCinematic.h"
#include "Vq/Ui/Msg/UiMsgGuild.h"
#include "Vq/Ui/Widgets/Assets.h"

namespace {

constexpr TFrameMsg<> LABEL_MSG_DISMISS;

class CLabel final : public CUiPanel {
    // Child codes, and the codes of the timers that fade them in.
    enum { TITLE, SUBTITLE, TIMER_END };
    static constexpr float USUAL_SECONDS = 4, FADE_SECONDS = 2, GAP = 12;

public:
    // The label's texts are valid only during this call.
    void OnFrameCreate(const UiLabel& label) {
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
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const Coord2f title = FrameMeasure(Child(TITLE), layout.size),
                      subtitle = FrameMeasure(Child(SUBTITLE), layout.size);
        const float y = (layout.size.y - title.y - subtitle.y - GAP) / 2;
        FrameSetPosSize(Child(SUBTITLE), {(layout.size.x - subtitle.x) / 2, y}, subtitle);
        FrameSetPosSize(Child(TITLE), {(layout.size.x - title.x) / 2, y + subtitle.y + GAP}, title);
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
                                {.textStyle = style, .color = color, .styles = centered}),
                        0);
    }
};
constinit const TFrameProc<UiLabel> LabelProc = FrameProcOf<CLabel>("GmLabel");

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
            // A hall's label names the guild, of which the client may hear late.
            m_waitsForGuild = MissionCliGetMissionType() == MISSION_TYPE_GUILD_HALL &&
                              !GuildCliGet(GuildCliGetHostGuildId()).id;
            ShowLocationSoon();
        });
        view.On(UI_MSG_CINEMATIC_START, [this] {
            if (!std::exchange(m_isInCinematic, true)) FrameBroadcastMsg(LABEL_MSG_DISMISS);
        });
        view.On(UI_MSG_CINEMATIC_END, [this] {
            m_isInCinematic = false;
            if (std::exchange(m_waitsForCinematic, false)) ShowLocationSoon();
        });
        const auto showWithGuild = [this] {
            if (std::exchange(m_waitsForGuild, false)) ShowLocationSoon();
        };
        view.On(UI_MSG_GUILD_JOINED, showWithGuild);
        view.On(UI_MSG_GUILD_CLEARED, showWithGuild);
        view.On(LABEL_MSG_DISMISS, [this] { m_arrival.reset(); });
        view.On(UI_MSG_LABEL_SHOW,
                [&](const UiLabel& label) { GmLabelCreate(view.frame, CONTROL_ANIM_MONITOR, label); });
    }

private:
    // Waits until the client knows whether a guild holds the place.
    void ShowLocationSoon() {
        constexpr float DELAY_SECONDS = 3;
        if (m_waitsForCinematic || m_waitsForGuild) return;
        m_arrival = EventTimerAdd(DELAY_SECONDS, [this] { ShowLocation(m_view.frame); });
    }

    IGmView& m_view;
    bool m_isInCinematic = false, m_waitsForCinematic = false, m_waitsForGuild = false;
    EventTimer m_arrival;
};

}  // namespace

void GmLabelCreate(FrameId parent, uint32_t childCode, const UiLabel& label) {
    FrameBroadcastMsg(LABEL_MSG_DISMISS);
    FrameCreate(parent, FRAME_STYLE_FILL_PARENT, childCode, LabelProc(label));
}

std::shared_ptr<void> GmLabelJoin(IGmView& view) { return std::make_shared<CLabels>(view); }
