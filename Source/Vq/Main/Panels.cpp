#include "Vq/Main/Panels.h"

// Vq/Ui/Game/Panels/GmPanels.h says what each row takes.
GmPanels ModulesGetPanels() {
    GmPanels panels;

    // Targets, conversations and touch

    // Skills and templates

    // The HUD, the chat and texts over agents

    // Maps

    // Items and merchants

    // Parties, battles and observing

    // The character, friends and guilds

    return panels;
}
