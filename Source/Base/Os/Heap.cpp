#include "Base/Os/Heap.h"

#include <malloc.h>

void HeapTrim() {
    const auto heap = mallinfo2();
    if (heap.fordblks > heap.uordblks / 2) malloc_trim(0);
}
