// Starts the interface and what it needs: window, sound, models and the frame engine, all by the player's
// preferences. In the interactive context, after the network and game-state clients.
//
//     UiScreensSet(screens);
//     const std::shared_ptr<void> interface = TRY(UiInitialize());
//     UiCreateRoot();
//     context.Run();
#pragma once

#include <memory>

#include "Base/Rtl/Result.h"
#include "Engine/Gr/Device/GrDevice.h"

// The interface runs for as long as the returned object exists. With a device, it draws there and opens no
// window. The error text is for the player.
Result<std::shared_ptr<void>> UiInitialize(HGrDevice device = {});
// Creates the frame "Root", which begins with the log-in.
void UiCreateRoot();
