#include "Vq/Ui/Game/Map/GmMapTag.h"

#include "Engine/Frame/Input/FrameCursor.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Ui/Game/Chart/GmMapPlaces.h"
#include "Vq/Ui/Game/Map/Assets.h"
#include "Vq/Ui/Game/Map/GmMapLocation.h"
#include "Vq/Ui/Game/Map/GmMapTagPicture.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"
#include "Vq/Ui/Msg/UiMsgGuild.h"
#include "Vq/Ui/Msg/UiMsgParty.h"

namespace {

GmMapTagState GetState(uint32_t mission, bool isSmall, bool isHovered) {
    const MissionClientData& data = ConstMissionGetClientData(mission);
    const bool inHardMode = PartyCliIsHardMode();
    const auto has = [&](ECharMissionSet normal, ECharMissionSet hard) {
        return CharCliGetMissions(inHardMode ? hard : normal).Test(mission);
    };
    return {.mission = mission,
            .world = data.world,
            .flags = data.flags,
            .icon = GmApiGetMissionMapIcon(mission),
            .isSmall = isSmall,
            .isHovered = isHovered,
            .inHardMode = inHardMode,
            .hasFirstGoal = has(CHAR_MISSIONS_FIRST_GOAL, CHAR_MISSIONS_HARD_FIRST_GOAL),
            .hasSecondGoal = has(CHAR_MISSIONS_SECOND_GOAL, CHAR_MISSIONS_HARD_SECOND_GOAL),
            .isCleared = CharCliGetMissionsCleared().Test(mission),
            .medal = CharCliGetMissionMedal(mission, inHardMode),
            .faction = GmMapGetMissionFaction(mission)};
}

class CTag final : public CFrameClass {
public:
    static FrameRecipe Base() { return GmMapTagPictureProc(); }

    void OnFrameCreate(uint32_t mission) {
        m_mission = mission;
        if (GmMapGetTravelMask(mission) & MAP_TRAVEL_MASK_TRAVEL)
            FrameSetCursorArt(m_frame, PICTURE_CURSOR_TRAVEL, {0, 0});
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_SNAP, 0);
        FrameRegisterMsg(m_frame, UI_MSG_FRONTIERS_CHANGED, UI_MSG_PARTY_MODE, UI_MSG_CHAR_UNLOCKS,
                         UI_MSG_CHAR_CHALLENGE_REMOVE, UI_MSG_MISSION_CLEARED);
        Update();
    }

    void OnFrameMouseFocus(bool) override { Update(); }
    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (mouse.button == MOUSE_LEFT)
            FrameNotify(m_frame, mouse.flags & FRAME_MOUSE_DOUBLE_CLICK ? MAP_LOCATION_NOTIFY_DOUBLE_CLICK
                                                                        : MAP_LOCATION_NOTIFY_CLICK);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(MAP_LOCATION_MSG_SET_SMALL, [&](bool isSmall) {
            m_isSmall = isSmall;
            Update();
        });
        msg.On(UI_MSG_FRONTIERS_CHANGED, [&] { Update(); });
        msg.On(UI_MSG_PARTY_MODE, [&] { Update(); });
        msg.On(UI_MSG_CHAR_UNLOCKS, [&] { Update(); });
        msg.On(UI_MSG_CHAR_CHALLENGE_REMOVE, [&] { Update(); });
        msg.On(UI_MSG_MISSION_CLEARED, [&] { Update(); });
    }

private:
    void Update() {
        const GmMapTagState state = GetState(m_mission, m_isSmall, FrameHasMouseFocus(m_frame));
        // On the overview a click goes through the tag to the map, which zooms in.
        constexpr uint32_t ALWAYS_OPEN = MISSION_FLAG_TRAVEL_TO_SUCCESSOR | MISSION_FLAG_BY_PORT;
        const bool isOpen = state.icon != MISSION_TYPE_COUNTRY && (!m_isSmall || state.flags & ALWAYS_OPEN);
        FrameSetMouseFlags(m_frame, isOpen ? FRAME_MOUSE_FLAGS_DEFAULT : 0,
                           isOpen ? 0 : FRAME_MOUSE_FLAGS_ALL);
        const GuildLocation* holder = GuildCliLocationFind(m_mission);
        SendToBase(MAP_TAG_PICTURE_MSG_SHOW,
                   {GmMapGetTagImages(state), state.faction, holder ? holder->tabard.emblem : 0});
    }

    uint32_t m_mission = MISSIONS;
    bool m_isSmall = false;
};

}  // namespace

constinit const TFrameProc<uint32_t> GmMapCtlLocationTagProc = FrameProcOf<CTag>("GmMapCtlLocationTag");
