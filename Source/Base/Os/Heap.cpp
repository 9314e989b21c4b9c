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

void HeapTrim() {
    const auto heap = mallinfo2();
    if (heap.fordblks > heap.uordblks / 2) malloc_trim(0);
}

void HeapUseLargePages(char** arguments) {
    constexpr char variable[] = "GLIBC_TUNABLES", setting[] = "glibc.malloc.hugetlb";
    const char* found = std::getenv(variable);
    const std::string others = found ? std::string(found) + ":" : "";
    if (others.find(setting) != std::string::npos || !AreLargePagesOnRequest()) return;
    setenv(variable, (others + setting + "=1").c_str(), 1);
    execv(ExeGetPath().c_str(), arguments);  // if that fails, small pages do as well
}
