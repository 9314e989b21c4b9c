// The flags that send the party and its heroes somewhere, by their commands: 0 is the party, 1 to 7 are the
// heroes in their order, and COMPASS_AI_COMMAND_NONE is none. On the interactive thread.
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
// Whether there is somebody to send, and a game to do it in.
bool CompassFlagIsAvailable(uint32_t command);
// Asks the server. No point takes the flag away.
void CompassFlagPlace(uint32_t command, const std::optional<AgentPoint>& point);
void CompassFlagClearAll();
// Puts into the world what the client knows of them.
void CompassFlagShowAll();

// The buttons, which fan out below the disc: the party, three heroes, and one that takes all flags away.

constexpr uint32_t COMPASS_BUTTONS = 4, COMPASS_BUTTON_CLEAR = COMPASS_BUTTONS;
// Whether there are any.
bool CompassButtonsAreWanted();
std::optional<uint32_t> CompassButtonFind(const CompassDisc& disc, Coord2f framePoint);
// Whether the point is on the ground that they stand on.
bool CompassFanHolds(const CompassDisc& disc, Coord2f framePoint);
CodedView CompassButtonDescribe(uint32_t button);  // for its tip

struct CompassButtonsState {
    std::optional<uint32_t> hovered;
    uint32_t command;  // whose flag is in the player's hand
};
// Their ground is PICTURE_COMPASS_FAN.
void CompassButtonsDraw(FrameId frame, const CompassDisc& disc, const CompassButtonsState& state,
                        uint32_t layer);
