// The client's modules: which there are, and in which order they start and stop. Each does its work in a
// frame through the handlers that it registers when it starts (EVENT_TICK, EVENT_RENDER).
// Modules.cpp lists them:
//
//     Result<ModuleState> NetworkStart(const ModuleDesc& desc) { return std::make_shared<Network>(desc); }
#pragma once

#include <memory>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Result.h"
#include "Engine/Gr/Device/GrDevice.h"
#include "Vq/Net/Servers/Servers.h"
#include "Vq/Ui/Screen/UiScreens.h"

// Registers the state that modules keep in contexts. Call it before the event context is made.
void ModulesRegisterState();

// A running module. Destroying it stops it.
using ModuleState = std::shared_ptr<void>;

// The client's screens.
UiScreens ModulesGetScreens();

struct ModuleDesc {
    CNetLoop& loop;
    NetServers servers;
    UiScreens screens = ModulesGetScreens();
    HGrDevice device = {};  // used instead of a new window, if set
};

class ModuleRun {
public:
    ModuleRun() = default;
    // Stops the modules, the last one first.
    ~ModuleRun();
    ModuleRun(const ModuleRun&) = delete;
    ModuleRun& operator=(const ModuleRun&) = delete;

    // Starts the modules in order, up to the first that fails.
    Result<void> Start(const ModuleDesc& desc);

private:
    TArray<ModuleState> m_running;
};
