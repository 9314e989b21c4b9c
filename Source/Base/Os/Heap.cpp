#include "Base/Os/Heap.h"

#include <malloc.h>

void HeapTrim() { malloc_trim(0); }
