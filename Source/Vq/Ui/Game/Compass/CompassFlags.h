// The flags that send the party and its heroes to a place, by their commands: 0 is the party's, 1 to 7 are
// those of the heroes in their order, and COMPASS_AI_COMMAND_NONE is none. On the interactive thread.
//
//     if (CompassFlagIsAvailable(command)) CompassFlagPlace(command, point);
#pragma once

#include "Base/Rtl/Coord.h"
#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Text/CodedString.h"
#include "Vq/Ui/Game/Compass/CompassDisc.h"
#include "Vq/Ui/Game/Panels/GmMapMsg.h"

constexpr uint32_t COMPASS_FLAGS = COMPASS_AI_COMMAND_NONE;

AgentId CompassFlagGetHero(uint32_t command);  // 0 for none
std::optional<AgentPoint> CompassFlagGet(uint32_t command);
// Whether the command has somebody to send, in a game map.
bool CompassFlagIsAvailable(uint32_t command);
// Asks the server to place the flag or, without a point, to take it away.
void CompassFlagPlace(uint32_t command, const std::optional<AgentPoint>& point);
void CompassFlagClearAll();
// Shows all flags that the client knows of in the world.
void CompassFlagShowAll();

// The buttons in a fan below the disc: the party, three heroes, and one that takes all flags away.

constexpr uint32_t COMPASS_BUTTONS = 4, COMPASS_BUTTON_CLEAR = COMPASS_BUTTONS;
// Whether the buttons are shown.
bool CompassButtonsAreWanted();
std::optional<uint32_t> CompassButtonFind(const CompassDisc& disc, Coord2f framePoint);
// Whether the point lies on the buttons' ground.
bool CompassFanHolds(const CompassDisc& disc, Coord2f framePoint);
CodedView CompassButtonDescribe(uint32_t button);  // the button's tip

struct CompassButtonsState {
    std::optional<uint32_t> hovered;
    uint32_t command;  // the flag that the player is placing
};
// Draws the buttons, on the ground PICTURE_COMPASS_FAN.
void CompassButtonsDraw(FrameId frame, const CompassDisc& disc, const CompassButtonsState& state,
                        uint32_t layer);
