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

// Before the event context exists: modules that keep their state in it say so here.
void ModulesRegisterState();

// A running module. Destroying it stops it.
using ModuleState = std::shared_ptr<void>;

// Which screens the client has.
UiScreens ModulesGetScreens();

struct ModuleDesc {
    CNetLoop& loop;
    NetServers servers;
    UiScreens screens = ModulesGetScreens();
    HGrDevice device = {};  // in place of a window
};

class ModuleRun {
public:
    ModuleRun() = default;
    // The last one stops first.
    ~ModuleRun();
    ModuleRun(const ModuleRun&) = delete;
    ModuleRun& operator=(const ModuleRun&) = delete;

    // The first failure ends it.
    Result<void> Start(const ModuleDesc& desc);

private:
    TArray<ModuleState> m_running;
};
