// The whole client in a map, with what tests of the game view and its panels do all the time. Its tests link
// Tests.Vq.Ui.Game.Fixture.
//
//     CPlayStage stage({.mission = MISSION_COUNTRY});
//     const AgentId wolf = stage.AddAhead(FOLK_WOLF, 300, TEAM_MONSTERS);
//     stage.ui.ClickAt(stage.GetScreenPoint(wolf));
//     stage.Command(CONST_KEY_TARGET_CLEAR);
#pragma once

#include <cstdlib>

#include "Engine/Gr/Scene/GrTransform.h"
#include "Sandbox/Server/Char/Folk.h"
#include "Tests/Vq/ClientStage/ClientStage.h"
#include "Vq/Main/Panels.h"
#include "Vq/Ui/Game/Panels/GmCodes.h"

struct PlayStageDesc {
    uint32_t mission = MISSION_TOWN;
    GmPanels panels = ModulesGetPanels();
    bool draws = std::getenv("TESSARINE_PICTURES") != nullptr;  // for Photograph, which takes its time
    EGrInterface interface = GR_INTERFACE_GLES3;
    IDdiDriver* driver = nullptr;  // in place of the one that records
    Coord2u size = {1280, 720};
    std::function<Character(CClientStage&)> makeCharacter = [](CClientStage& client) {
        return client.MakeCharacter(u"Ada Quill");
    };
};

class CPlayStage {
    CClientStage m_client;

public:
    explicit CPlayStage(const PlayStageDesc& desc = {});

    CClientStage& client = m_client;
    UiTest& ui = m_client.ui;

    FrameId GetView() const;
    FrameId GetChild(uint32_t code) const { return FrameGetChild(GetView(), code); }
    FrameId GetDialog(const GmDialogBase& dialog) const { return GetChild(GmChildCode(dialog)); }

    // Time passes in long steps. The second fails when it hasn't come true.
    void Wait(float seconds);
    bool WaitFor(const std::function<bool()>& condition, float seconds = 30);
    // Until the view of another map stands.
    void WaitForMap(uint32_t mission);
    void Travel(uint32_t mission);

    // Presses a key that is bound to it for the moment, and may hold it.
    void Command(uint32_t command, uint32_t modifiers = 0, float seconds = 0);
    // Where the last frame showed it: an agent's chest, or a point of the ground.
    Coord2f GetScreenPoint(AgentId agent) const;
    Coord2f GetScreenPoint(Coord2f ground) const;
    // The world is drawn only for these: Build/Gallery/NAME.png.
    void Photograph(std::string_view name);
    void SetTouchLayout(bool isOn);

    // Goes to somebody and talks to him.
    CActor& TalkTo(EFolk folk);
    // Chooses these, each as soon as it is offered.
    void Reply(std::initializer_list<TextId> replies);

    // The server's side
    CActor& GetOwn() const { return *m_client.GetPlayer().GetActor(); }
    CActor& Find(EFolk folk) const;
    // So far from the player, where the camera looks.
    Coord2f GetAhead(float distance, float sideways = 0) const;
    CActor& AddAhead(EFolk folk, float distance, uint32_t team);
};
