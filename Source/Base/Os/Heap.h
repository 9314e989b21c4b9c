// The program's heap as the system sees it.
#pragma once

// Gives back what has been freed, if that is a third of the heap or more. Less is soon wanted again, and
// takes the system longer to clear than it is worth. It may take as long as a frame, so call it where one
// more isn't noticed.
void HeapTrim();
