// The whole client, with all its modules and screens, steered as a player would against the whole sandbox: on
// one thread, on a clock that the test steps, and with all files there. Its tests link Tests.Vq.ClientStage.
//
//     CClientStage stage({.draws = true});
//     stage.Play(u"Ada Quill");                              // past the screens before the game, into the town
//     stage.ui.Key(KEY_F1 + 11);
//     EXPECT_EQ(stage.ui.Audit(), "");
//     stage.Photograph("GameMenu");                          // Build/Gallery/GameMenu.png
//
// Time passes through `ui` (Wait, WaitFor). Other players and the server's side are those of GameStage.h.
#pragma once

#include "Tests/UiTest/UiTest.h"
#include "Tests/Vq/GameStage/GameStage.h"
#include "Vq/Main/Modules.h"

struct ClientStageDesc {
    Coord2u size = {1280, 720};  // in pixels
    bool draws = false;          // with a real driver, for pictures; that takes its time
    EGrInterface interface = GR_INTERFACE_GLES3;
    IDdiDriver* driver = nullptr;  // in place of the one that records
    std::vector<std::string> switches = {};
    std::u16string preferences = {};  // as a profile's text
    UiScreens screens = ModulesGetScreens();
    bool isByPortal = false;
    std::string recording = {};  // an event file that the session is written to
};

// The CPU time of this thread, which other programs don't lengthen.
double ClientStageGetThreadSeconds();

// What has to be there before the interface is.
class CClientStageGround {
protected:
    CClientStageGround(const ClientStageDesc& desc, const std::string& folder);
    ~CClientStageGround();

    CDdiRecorder m_recorder;
    const EGrInterface m_interface;
    HGrDevice m_screen;
    EventHandler m_onResize, m_onStep;
};

class CClientStage final : public CGameStage, private CClientStageGround {
public:
    // The client begins at the log-in.
    explicit CClientStage(const ClientStageDesc& desc = {});
    ~CClientStage();

    // Choose and BeginPlay do what the pre-game screen does when the player asks, whether or not the client
    // has that screen. Choose logs the character's account in; BeginPlay returns as soon as the game has been
    // asked for.
    void Choose(const Character& character);
    void BeginPlay(const Character& character, uint32_t mission = MISSIONS);
    // Does both, with a new account and character, and returns when the loading screen has gone.
    Character Play(std::u16string_view name = u"Ada Quill", uint32_t mission = MISSION_TOWN,
                   uint32_t profession = 1);
    void WaitForGame();

    FrameId GetGameFrame() const;
    // The next frame, as Build/Gallery/NAME.png. Nothing unless it draws.
    void Photograph(std::string_view name);
    // For measurements with the real driver: whether it draws the screen in every frame, and how much of the
    // thread's time it has taken so far.
    void Watch(bool isWatched);
    double GetDriverSeconds() const;

    UiTest ui;
    // What the client has asked the browser for; none is started.
    std::vector<std::string> openedAddresses;

private:
    const bool m_draws;
    std::optional<ModuleRun> m_modules;
};
