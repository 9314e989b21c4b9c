// Threads of one's own, for what runs as long as its module does: sound decoding, sockets. Anything shorter
// is a job for a worker (see Worker.h).
#pragma once

#include <functional>
#include <thread>

// The function ends soon after its token is stopped, which destroying the thread does before it joins.
// Debuggers and the crash report show the name, of which the system keeps 15 characters.
std::jthread ExeThreadCreate(const char* name, std::function<void(std::stop_token)> function);
