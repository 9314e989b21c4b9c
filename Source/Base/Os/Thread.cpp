#include "Base/Os/Thread.h"

#include <pthread.h>

#include <csignal>
#include <string>

#include "Base/Os/Crash.h"

std::jthread ExeThreadCreate(const char* name, std::function<void(std::stop_token)> function) {
    // What asks the program to end is for its first thread. A thread inherits the mask of its maker.
    sigset_t endings, previous;
    sigemptyset(&endings);
    for (const int signal : {SIGINT, SIGTERM, SIGHUP}) sigaddset(&endings, signal);
    pthread_sigmask(SIG_BLOCK, &endings, &previous);
    std::jthread thread(
        [function = std::move(function), name = std::string(name).substr(0, 15)](std::stop_token stop) {
            pthread_setname_np(pthread_self(), name.c_str());
            const CrashThreadStack stack;
            function(std::move(stop));
        });
    pthread_sigmask(SIG_SETMASK, &previous, nullptr);
    return thread;
}
