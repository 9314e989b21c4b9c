#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"

#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Map/Map.h"
#include "Sandbox/Server/Entry/Travel.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Protocol/MissionPlayMsg.h"
#include "Vq/Ui/Game/Camera/GmCam.h"
#include "Vq/Ui/Game/Panels/GmContext.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

namespace {

constexpr uint32_t STEP_MS = 100;

// The root takes a plain function for the context.
GmPanels s_panels;
HGrCamera s_camera;

ClientStageDesc Describe(const PlayStageDesc& desc) {
    s_panels = desc.panels;
    s_panels.onRender.Add([](float) { s_camera = GrCameraGet(); });
    s_panels.whileInView.Add(
        [](IGmView&) { return std::shared_ptr<void>(nullptr, [](void*) { s_camera = {}; }); });
    ClientStageDesc client = {
        .size = desc.size, .draws = desc.draws, .interface = desc.interface, .driver = desc.driver};
    client.screens.createGameContext = [] { return GmContextCreate(s_panels); };
    return client;
}

Coord2f Project(FrameId view, const Coord3f& point) {
    return FrameNdcToLocal(view, GrTransformPointToScreen(s_camera, point));
}

}  // namespace

CPlayStage::CPlayStage(const PlayStageDesc& desc) : m_client(Describe(desc)) {
    const Character character = desc.makeCharacter(m_client);
    m_client.Choose(character);
    m_client.BeginPlay(character, MISSION_TOWN);
    m_client.WaitForGame();
    WaitForMap(MISSION_TOWN);
    if (desc.mission != MISSION_TOWN) Travel(desc.mission);
}

FrameId CPlayStage::GetView() const {
    constexpr uint32_t viewCode = 6;
    return FrameGetChild(m_client.GetGameFrame(), viewCode);
}

void CPlayStage::Wait(float seconds) {
    for (uint32_t ms = 0; static_cast<float>(ms) < seconds * 1000; ms += STEP_MS) ui.Step(STEP_MS);
}

bool CPlayStage::WaitFor(const std::function<bool()>& condition, float seconds) {
    for (uint32_t ms = 0; !condition(); ms += STEP_MS) {
        if (static_cast<float>(ms) > seconds * 1000) return false;
        ui.Step(STEP_MS);
    }
    return true;
}

void CPlayStage::WaitForMap(uint32_t mission) {
    ASSERT(WaitFor([&] { return MissionCliGetMissionId() == mission && GetView(); }, 90));
    FrameEnableRender3d(GetView(), false);
    m_client.WaitForGame();
}

void CPlayStage::Travel(uint32_t mission) {
    ASSERT(TravelSend(m_client.GetPlayer(), {mission, mission != MISSION_TOWN}));
    WaitForMap(mission);
}

void CPlayStage::Command(uint32_t command, uint32_t modifiers, float seconds) {
    std::array<uint32_t, KEYS> table;
    std::ranges::copy(FrameGetKeyRemap(), table.begin());
    const uint32_t before = std::exchange(table[KEY_PAUSE], command);
    FrameSetKeyRemap(table);
    if (seconds > 0) {
        ui.KeyDown(KEY_PAUSE);
        Wait(seconds);
        ui.KeyUp(KEY_PAUSE);
    } else {
        ui.Key(KEY_PAUSE, modifiers);
    }
    table[KEY_PAUSE] = before;
    FrameSetKeyRemap(table);
}

Coord2f CPlayStage::GetScreenPoint(AgentId agent) const {
    return Project(GetView(), AvGetPosition(agent) - Coord3f{0, 0, 0.6f * AvGetHeight(agent)});
}
Coord2f CPlayStage::GetScreenPoint(Coord2f ground) const {
    return Project(GetView(), {ground.x, ground.y, MapGetTerrainAltitude(ground)});
}

void CPlayStage::Photograph(std::string_view name) {
    FrameEnableRender3d(GetView(), true);
    m_client.Photograph(name);
    FrameEnableRender3d(GetView(), false);
}

void CPlayStage::SetTouchLayout(bool isOn) {
    MsgConnSend(m_client.GetPlayer(), MissionMsgConfigValue{std::u16string_view(u"MobileHUD"), isOn});
    m_client.Settle();
    FrameBroadcastMsg(UI_MSG_GAME_VIEW_REBUILD, UI_GAME_VIEW_REBUILD_LAYOUT);
    ui.Step();
}

CActor& CPlayStage::TalkTo(EFolk folk) {
    CActor& speaker = Find(folk);
    m_client.Teleport(speaker.game.FindPointNear(speaker.GetPoint(), 60));
    AvSetTarget(speaker.agent);
    CharCliTalk(speaker.agent, false);
    return speaker;
}

void CPlayStage::Reply(std::initializer_list<TextId> replies) {
    for (const TextId reply : replies) {
        WaitFor([&] { return ui.ShowsText(reply); });
        ui.FindText(reply).Click();
        Wait(0.3f);
    }
}

CActor& CPlayStage::Find(EFolk folk) const {
    TArray<CActor*> actors = GetOwn().game.GetActors();
    actors.RemoveIf([&](CActor* actor) { return actor->isDead || FolkGetKind(*actor) != folk; });
    ASSERT(!actors.IsEmpty());
    return **std::ranges::min_element(actors, {},
                                      [&](CActor* actor) { return GetOwn().GetDistance(*actor); });
}

Coord2f CPlayStage::GetAhead(float distance, float sideways) const {
    const Coord3f view = GmCamGetViewDir();
    const Coord2f forward = MathNormalize(Coord2f{view.x, view.y});
    return GetOwn().GetPoint().Xy() + forward * distance + Coord2f{forward.y, -forward.x} * sideways;
}

CActor& CPlayStage::AddAhead(EFolk folk, float distance, uint32_t team) {
    const Coord2f at = GetAhead(distance, -distance / 8);
    CActor& actor = FolkAdd(GetOwn().game, folk, FolkGetSpot({at.x, at.y, 0}), team);
    ASSERT(WaitFor([&] { return AvValidate(actor.agent); }));
    Wait(0.3f);
    return actor;
}
