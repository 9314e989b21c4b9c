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

// The first signal asks the client to end; a second one takes its usual effect, in case the client hangs.
void OnSignal(int signal) {
    std::signal(signal, SIG_DFL);
    EventQuit();
    WindowCloseMessageBox();
}

}  // namespace

int main(int argc, char** argv) {
    HeapUseLargePages(argv);
    HeapReturnLargeBlocks();
    if (const auto parsed = ParamParse(std::span(argv, static_cast<size_t>(argc)).subspan(1)); !parsed) {
        std::fprintf(stderr, "%s", parsed.Error().c_str());
        return EXIT_WRONG_SWITCH;
    }
    if (ParamGetFlag(PARAM_FLAG_HELP)) {
        std::printf("%s", ParamListSwitches().c_str());
        return EXIT_SUCCESS;
    }
    // The diagnostics have nothing to save.
    if (!ParamGetFlag(PARAM_FLAG_DIAG))
        for (const int signal : {SIGINT, SIGTERM, SIGHUP}) std::signal(signal, OnSignal);

    LogToTerminal(ParamGetFlag(PARAM_FLAG_LOG) ? LOG_DEBUG : LOG_PLAYER);
    if (ParamGetFlag(PARAM_FLAG_NOPATCHUI) || !ParamGetString(PARAM_STRING_PLAYBACK).empty())
        AlertSetUnattended();
    if (const auto result = ClientRun(); !result) {
        AlertShow(result.Error());
        return EXIT_FAILURE;
    }
    // Its session's client started again, which is another session.
    if (!ParamGetString(PARAM_STRING_PLAYBACK).empty()) return EXIT_SUCCESS;
    std::vector<std::string> arguments = ParamGetArguments();
    if (ParamGetFlag(PARAM_FLAG_LOG)) arguments.push_back("-log");
    ExeFinishRelaunch(std::move(arguments));
    return EXIT_SUCCESS;
}
