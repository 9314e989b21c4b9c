// The program's heap as the system sees it.
#pragma once

// From now on large blocks go back to the system as soon as they are freed. Else the heap would keep their
// places, and small blocks would settle there.
void HeapReturnLargeBlocks();

// Gives back what has been freed, if that is a third of the heap or more. Less is soon wanted again, and
// takes the system longer to clear than it is worth. It may take as long as a frame, so call it where one
// more isn't noticed.
void HeapTrim();

// Has the heap use large pages. The system clears one in a fraction of the time that it takes for as much
// memory in small ones, which is most of what a new map costs. This can only be said before a program starts,
// so it starts again, once. Programs that it starts later find nothing of that. Call it first, with main's
// arguments as they came.
void HeapUseLargePages(char** arguments);
