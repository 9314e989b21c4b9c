// The whole client, for what only its windows show. Starting it takes seconds, so one serves many inputs:
// what is found may need those before it.
#pragma once

#include <sanitizer/lsan_interface.h>

#include <cstdlib>
#include <filesystem>

#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"

// Its place. Nobody takes the last one apart, as static objects that it needs end too early for that; only
// its files go.
inline std::optional<CPlayStage>& FuzzGetClient() {
    static auto& s_client = *new std::optional<CPlayStage>;
    static const int s_onExit = std::atexit([] {
        if (const char* folder = std::getenv("TESSARINE_HOME")) std::filesystem::remove_all(folder);
        __lsan_do_leak_check();
        std::_Exit(0);
    });
    ASSERT(!s_onExit);
    return s_client;
}
