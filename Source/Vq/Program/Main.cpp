#include <csignal>
#include <cstdio>

#include "Base/Os/Exe.h"
#include "Base/Os/Heap.h"
#include "Base/Os/LogSinks.h"
#include "Base/Os/Window/MessageBox.h"
#include "Base/Rtl/Log.h"
#include "Engine/Event/Event.h"
#include "Vq/Alert/Alert.h"
#include "Vq/Main/Client.h"
#include "Vq/Param/Param.h"

namespace {

constexpr int EXIT_WRONG_SWITCH = 2;

volatile std::sig_atomic_t s_isToldToEnd = false;

// The first signal makes the client quit. A second one ends the process, in case the client hangs.
void OnSignal(int signal) {
    std::signal(signal, SIG_DFL);
    s_isToldToEnd = true;
    EventQuit();
    WindowCloseMessageBox();
}

}  // namespace

int main(int argc, char** argv) {
    ExeOpenMissingStreams();
    HeapUseLargePages(argv);
    HeapReturnLargeBlocks();
    if (const auto parsed = ParamParse(std::span(argv, static_cast<size_t>(argc)).subspan(1)); !parsed) {
        std::fprintf(stderr, "%s\n", parsed.Error().c_str());
        return EXIT_WRONG_SWITCH;
    }
    if (ParamGetFlag(PARAM_FLAG_HELP)) {
        std::printf("%s", ParamListSwitches().c_str());
        return EXIT_SUCCESS;
    }
    // Whoever reads the log may go, and files may have a limit: writing then fails, and the game goes on.
    for (const int signal : {SIGPIPE, SIGXFSZ}) std::signal(signal, SIG_IGN);
    // The diagnostics have nothing to save, so signals end them at once.
    if (!ParamGetFlag(PARAM_FLAG_DIAG))
        for (const int signal : {SIGINT, SIGTERM, SIGHUP}) std::signal(signal, OnSignal);

    LogToTerminal(ParamGetFlag(PARAM_FLAG_LOG) ? LOG_DEBUG : LOG_PLAYER);
    if (ParamGetFlag(PARAM_FLAG_NOPATCHUI) || !ParamGetString(PARAM_STRING_PLAYBACK).empty())
        AlertSetUnattended();
    if (const auto result = ClientRun(); !result) {
        // A script that sends signals closes no box.
        if (s_isToldToEnd) AlertSetUnattended();
        AlertShow(result.Error());
        return EXIT_FAILURE;
    }
    // After a playback, starting the client again would start another session.
    if (!ParamGetString(PARAM_STRING_PLAYBACK).empty()) return EXIT_SUCCESS;
    std::vector<std::string> arguments = ParamGetArguments();
    if (ParamGetFlag(PARAM_FLAG_LOG)) arguments.push_back("-log");
    ExeFinishRelaunch(std::move(arguments));
    return EXIT_SUCCESS;
}
