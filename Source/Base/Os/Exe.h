// The running program, the machine and the folders that belong to the user.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

std::u16string ProgramGetShortName();
uint32_t ProgramGetBuild();  // raised with each release; saved states of other builds are dropped

// Gives the program those of its standard streams that it was started without. The first file that it opens
// would take their place, and get what is meant for the terminal. Call it before any opens.
void ExeOpenMissingStreams();

// The program file's full path, as it was at the start.
std::string ExeGetPath();
// Starts a program that goes on without this one: its name, which is looked up in the user's PATH, and its
// arguments. No shell reads them. It may get a file to read from. False, with the reason in the log, when it
// doesn't start. When it ends with a failure, another thread tells.
bool ExeStart(const std::vector<std::string>& command, int input = 0, std::function<void()> onFailed = {});
// Has the program file started again when this program ends. True when it can be: then the caller quits.
bool OsPatchRelaunch();
// Does that, if it was asked for. The last thing before the end, when nothing is locked any more.
void ExeFinishRelaunch(std::vector<std::string> arguments);

// Templates, chat logs, screenshots, the log; and settings. Neither folder need exist yet. The variable
// TESSARINE_HOME names another one for both, as ./run does for each player of the sandbox.
std::string InGetUserDataPath();
std::string InGetUserConfigPath();
// Where all of the user's programs keep such data, each in a folder of its own.
std::string ExeGetSharedDataPath();
// Puts another folder in the place of both, or with an empty path the usual ones again. While no other thread
// asks for them.
void InSetUserFolder(std::string path);

struct MemStatus {
    uint32_t physicalMiB;
    uint32_t availableMiB;  // what programs can still get without swapping
};
MemStatus ExeMemGetStatus();
// Bytes of the graphics card that has the most; 0 when none tells.
uint64_t OsGetVideoMemory();
