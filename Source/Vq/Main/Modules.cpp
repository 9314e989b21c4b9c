#include "Vq/Main/Modules.h"

#include "Engine/Agent/Agent.h"
#include "Engine/Text/Text.h"
#include "Vq/Main/Agents.h"
#include "Vq/Main/Frames.h"
#include "Vq/Main/MainWindow.h"
#include "Vq/Main/Models.h"
#include "Vq/Main/Network.h"
#include "Vq/Main/Sound.h"
#include "Vq/Main/Texts.h"

void ModulesRegisterState() {
    TextContextRegister();
    AgentContextRegister();
}

namespace {

using ModuleStart = Result<ModuleState> (*)();
constexpr ModuleStart MODULES[] = {
    MainWindowOpen, SoundStart, TextsStart, ModelsStart, NetworkStart, AgentsStart, FramesStart,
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
