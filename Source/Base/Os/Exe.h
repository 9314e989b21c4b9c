// The running program, the machine and the folders that belong to the user.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

std::u16string ProgramGetShortName();
uint32_t ProgramGetBuild();  // raised with each release; saved states of other builds are dropped

// The program file's full path.
std::string ExeGetPath();
// Starts a program that goes on without this one: its name, which is looked up in the user's PATH, and its
// arguments. No shell reads them. False, with the reason in the log, when it doesn't start.
bool ExeStart(const std::vector<std::string>& command);
// Starts the program file again, without arguments. True when it runs: then the caller quits.
bool OsPatchRelaunch();

// Templates, chat logs, screenshots, the log; and settings. Neither folder need exist yet.
std::string InGetUserDataPath();
std::string InGetUserConfigPath();

struct MemStatus {
    uint32_t physicalMiB;
    uint32_t availableMiB;  // what programs can still get without swapping
};
MemStatus ExeMemGetStatus();
