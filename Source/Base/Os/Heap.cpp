#include "Base/Os/Heap.h"

#include <malloc.h>
#include <unistd.h>

#include <cstdlib>
#include <fstream>
#include <string>

#include "Base/Os/Exe.h"

namespace {

// Else they are there for all programs, or for none.
bool AreLargePagesOnRequest() {
    std::string choices;
    std::getline(std::ifstream("/sys/kernel/mm/transparent_hugepage/enabled"), choices);
    return choices.find("[madvise]") != std::string::npos;
}

}  // namespace

void HeapReturnLargeBlocks() {
    // What each frame takes is smaller, and stays.
    constexpr int largeBytes = 1 << 20, spareBytes = 16 << 20;
    mallopt(M_MMAP_THRESHOLD, largeBytes);
    mallopt(M_TRIM_THRESHOLD, spareBytes);
}

void HeapTrim() {
    const auto heap = mallinfo2();
    if (heap.fordblks > heap.uordblks / 2) malloc_trim(0);
}

void HeapUseLargePages(char** arguments) {
    constexpr char variable[] = "GLIBC_TUNABLES", found[] = "TESSARINE_FOUND_TUNABLES",
                   setting[] = "glibc.malloc.hugetlb";
    const auto restore = [&] {
        const std::string others = std::getenv(found);
        if (others.empty())
            unsetenv(variable);
        else
            setenv(variable, others.c_str(), 1);
        unsetenv(found);
    };
    if (std::getenv(found)) return restore();

    const char* value = std::getenv(variable);
    const std::string others = value ? value : "";
    if (others.find(setting) != std::string::npos || !AreLargePagesOnRequest()) return;
    setenv(found, others.c_str(), 1);
    setenv(variable, (others + (others.empty() ? "" : ":") + setting + "=1").c_str(), 1);
    execv(ExeGetPath().c_str(), arguments);
    restore();  // small pages do as well
}
