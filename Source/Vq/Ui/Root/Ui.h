// Starts the interface, and all that it shows the game with: window, sound, models and the frame engine, each
// as the player's preferences have it. In the interactive context, after the network and game-state clients.
//
//     UiScreensSet(screens);
//     const std::shared_ptr<void> interface = TRY(UiInitialize());
//     UiCreateRoot();
//     context.Run();
#pragma once

#include <memory>

#include "Base/Rtl/Result.h"
#include "Engine/Gr/Device/GrDevice.h"

// It runs until what this returns goes. With a device, it draws there and opens no window. The failure is for
// the player.
Result<std::shared_ptr<void>> UiInitialize(HGrDevice device = {});
// The frame "Root", which begins with the log-in.
void UiCreateRoot();
