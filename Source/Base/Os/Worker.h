// Short jobs beside the interactive thread: reading files, unpacking, laying out text. Jobs start in the
// order in which they were posted, and several run at once. A job hands its result over by itself, for
// example by posting an event; it may wait for a disk, but never for another job. Who looks whether it is
// done asks through Base/Rtl/Recall.h, so that sessions can be repeated.
#pragma once

#include <chrono>
#include <functional>

// Any thread may post. The workers start with the first job.
void WorkerPost(std::function<void()> job);

// Lets everything posted so far finish, also what those jobs post, and ends the workers. When a job still
// runs after the timeout, the log says "Deadlock on shutdown" and this returns false: then the process
// should end without destroying what the job may use.
bool WorkerStop(std::chrono::milliseconds timeout = std::chrono::seconds(10));
