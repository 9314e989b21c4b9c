// The program's heap as the system sees it.
#pragma once

// Gives back what has been freed. It may take as long as a frame, so call it where one more isn't noticed.
void HeapTrim();
