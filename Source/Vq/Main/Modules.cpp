#include "Vq/Main/Modules.h"

#include "Vq/Clients/All/Clients.h"
#include "Vq/Main/Network.h"
#include "Vq/Ui/Root/Ui.h"

void ModulesRegisterState() { ClientsRegister(); }

namespace {

Result<ModuleState> GameStateStart(const ModuleDesc&) { return ClientsStart(); }

Result<ModuleState> InterfaceStart(const ModuleDesc& desc) {
    UiScreensSet(desc.screens);
    const ModuleState interface = TRY(UiInitialize(desc.device));
    UiCreateRoot();
    return interface;
}

using ModuleStart = Result<ModuleState> (*)(const ModuleDesc& desc);
constexpr ModuleStart MODULES[] = {NetworkStart, GameStateStart, InterfaceStart};

}  // namespace

Result<void> ModuleRun::Start(const ModuleDesc& desc) {
    for (const ModuleStart start : MODULES) {
        auto module = TRY(start(desc));
        m_running.Add(std::move(module));
    }
    return {};
}

ModuleRun::~ModuleRun() {
    while (!m_running.IsEmpty()) m_running.Pop();
}
