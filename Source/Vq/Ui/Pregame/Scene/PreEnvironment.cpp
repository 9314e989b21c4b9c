#include "Vq/Ui/Pregame/Scene/PreEnvironment.h"

bool PreEnvironmentWantsModulate2x(uint32_t choice) {
    constexpr uint32_t secondChapter = 1;
    return choice != secondChapter;
}

std::unique_ptr<PreEnvironment> PreEnvironmentCreate(uint32_t) { return nullptr; }
