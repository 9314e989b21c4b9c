// Counts what a program allocates, for tests and benchmarks that promise none. It replaces the global
// operator new, so only one file of a program includes it.
#pragma once

#include <cstdlib>
#include <new>

inline thread_local size_t g_allocationCount;

// How often this thread has allocated so far.
inline size_t AllocationsGetCount() { return g_allocationCount; }

// The GPU's driver uses this one, and gives the memory back to the delete below.
[[gnu::noinline]] void* operator new(size_t size, const std::nothrow_t&) noexcept {
    ++g_allocationCount;
    return std::malloc(size ? size : 1);
}
[[gnu::noinline]] void* operator new(size_t size) {
    if (void* memory = operator new(size, std::nothrow)) return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }
