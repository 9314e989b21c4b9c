// The table by which the root knows the screens. Vq/Ui/Screen/UiScreens.h says what each row takes.
#include "Vq/Main/Modules.h"
#include "Vq/Main/Panels.h"
#include "Vq/Ui/Game/Panels/GmContext.h"
#include "Vq/Ui/Pregame/Select/UiReconnect.h"

UiScreens ModulesGetScreens() {
    UiScreens screens;
    // Before the game
    screens.reconnect = &DlgReconnectProc;

    // The game view and its panels
    screens.createGameContext = [] { return GmContextCreate(ModulesGetPanels()); };

    // The options and the store

    return screens;
}
