#include "Vq/Main/Modules.h"

#include "Vq/Clients/All/Clients.h"
#include "Vq/Main/Frames.h"
#include "Vq/Main/MainWindow.h"
#include "Vq/Main/Models.h"
#include "Vq/Main/Network.h"
#include "Vq/Main/Sound.h"
#include "Vq/Main/Texts.h"

void ModulesRegisterState() {
    ClientsRegister();
}

namespace {

Result<ModuleState> GameStateStart() { return ClientsStart(); }

using ModuleStart = Result<ModuleState> (*)();
constexpr ModuleStart MODULES[] = {
    MainWindowOpen, SoundStart, TextsStart, ModelsStart, NetworkStart, GameStateStart, FramesStart,
};

}  // namespace

Result<void> ModuleRun::Start() {
    for (const ModuleStart start : MODULES) {
        auto module = TRY(start());
        m_running.Add(std::move(module));
    }
    return {};
}

ModuleRun::~ModuleRun() {
    while (!m_running.IsEmpty()) m_running.Pop();
}
