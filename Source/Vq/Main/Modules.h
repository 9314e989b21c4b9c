// The client's modules: which there are, and in which order they start and stop. Each does its work in a
// frame through the handlers that it registers when it starts (EVENT_TICK, EVENT_RENDER):
//
//     Result<ModuleState> SoundStart() { return std::make_shared<Sound>(); }       listed in Modules.cpp
#pragma once

#include <memory>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Result.h"

// Before the event context exists: modules that keep their state in it say so here.
void ModulesRegisterState();

// A running module. Destroying it stops it.
using ModuleState = std::shared_ptr<void>;

class ModuleRun {
public:
    ModuleRun() = default;
    // The last one stops first.
    ~ModuleRun();
    ModuleRun(const ModuleRun&) = delete;
    ModuleRun& operator=(const ModuleRun&) = delete;

    // The first failure ends it.
    Result<void> Start();

private:
    TArray<ModuleState> m_running;
};
