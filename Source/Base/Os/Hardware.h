// Tells a faulty machine from a faulty program: overheated processors and bad memory make clients fail in
// ways that nobody can find in the code.
#pragma once

#include <cstdint>

// Computes and remembers things whose result is known, at most once in the interval. False when something
// came out wrong. Takes some milliseconds.
bool OsCheckHardware(uint32_t intervalMs);
