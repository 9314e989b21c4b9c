#include "Vq/Ui/Game/Map/GmMapLocation.h"

#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Const/ConstWorldMap.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Chart/GmMapPlaces.h"
#include "Vq/Ui/Game/Map/GmMapQuest.h"
#include "Vq/Ui/Game/Map/GmMapTag.h"
#include "Vq/Ui/Msg/UiMsgParty.h"

namespace {

class CLocation final : public CUiPanel {
    enum { TAG, NAME };
    static constexpr uint32_t QUEST_COLOR = 0xFF00FF00;

public:
    void OnFrameCreate(uint32_t mission) {
        ASSERT(mission < MISSIONS);
        m_mission = mission;
        FrameIgnoreMouse(m_frame);
        const uint32_t mask = GmMapGetTravelMask(mission);
        if (mask & MAP_TRAVEL_MASK_NAME) {
            AddText(NAME, ConstMissionGetClientData(mission).name,
                    {.textStyle = mask & MAP_TRAVEL_MASK_ICON ? TEXT_STYLE_HEADER2 : TEXT_STYLE_HEADER1,
                     .styles = FRAME_STYLE_MEASURED});
            FrameSetLayer(Child(NAME), 1);
        }
        UpdateTag();
        ColorName();
        FrameRegisterMsg(m_frame, UI_MSG_PARTY_MODE);
        GmMapRegisterQuest(m_frame);
    }

    void Arrange(CFrameMargins& margins) override {
        constexpr uint32_t ABOVE_THE_LAST =
            FRAME_MARGINS_BOTTOM | FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_Y;
        margins.Place(Child(NAME), ABOVE_THE_LAST);
        margins.Place(Child(TAG), ABOVE_THE_LAST);
    }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        CUiPanel::OnFrameMeasure(available, desired);
        // The room above the tag is as high as the name below, so that the tag lies in the middle.
        if (const FrameId tag = Child(TAG)) desired.y += desired.y - FrameMeasureUnbounded(tag).y;
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(TAG, MAP_LOCATION_NOTIFY_CLICK, [&] { FrameNotify(m_frame, MAP_LOCATION_NOTIFY_CLICK); });
        notify.On(TAG, MAP_LOCATION_NOTIFY_DOUBLE_CLICK,
                  [&] { FrameNotify(m_frame, MAP_LOCATION_NOTIFY_DOUBLE_CLICK); });
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(MAP_LOCATION_MSG_SET_SMALL, [&](bool isSmall) {
            m_isSmall = isSmall;
            if (const FrameId name = Child(NAME)) FrameShow(name, !isSmall);
            if (const FrameId tag = Child(TAG)) FrameSendMsg(tag, MAP_LOCATION_MSG_SET_SMALL, isSmall);
        });
        msg.On(UI_MSG_PARTY_MODE, [&] { UpdateTag(); });
        if (GmMapIsQuestChange(msg)) ColorName();
    }

private:
    void UpdateTag() {
        const MissionClientData& data = ConstMissionGetClientData(m_mission);
        const uint32_t mask = GmMapGetTravelMask(m_mission);
        const bool showsCleared =
            data.type == MISSION_TYPE_COUNTRY && data.flags & MISSION_FLAG_SHOWS_CLEARED;
        const bool isWanted = mask & MAP_TRAVEL_MASK_ICON || (showsCleared && PartyCliIsHardMode());
        if (isWanted == FrameIsValid(Child(TAG))) return;
        if (!isWanted) return FrameDestroy(Child(TAG));
        const FrameId tag = Create(TAG, GmMapCtlLocationTagProc(m_mission), FRAME_STYLE_MEASURED);
        if (m_isSmall) FrameSendMsg(tag, MAP_LOCATION_MSG_SET_SMALL, true);
        if (!Child(NAME)) FrameSetTip(tag, 0, UiTipTextProc(TextEncodeId(data.name)));
    }

    // Marks the name of the place where the active quest leads.
    void ColorName() {
        const uint32_t goal = GmMapGetActiveQuestMission();
        const bool isGoal =
            goal == m_mission || (m_mission == MISSION_WITH_INNER_PART && goal == MISSION_INNER_PART);
        if (const FrameId name = Child(NAME)) CtlTextSetColor(name, isGoal ? QUEST_COLOR : 0);
    }

    uint32_t m_mission = MISSIONS;
    bool m_isSmall = false;
};

}  // namespace

constinit const TFrameProc<uint32_t> GmMapCtlLocationProc = FrameProcOf<CLocation>("GmMapCtlLocation");
