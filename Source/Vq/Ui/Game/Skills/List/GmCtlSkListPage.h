// What scrolls in a list of skills: the groups and their entries. It is the page of a view, and answers the
// list's messages about skills, selection, user and memory. For the list alone.
#pragma once

#include "Vq/Ui/Game/Skills/List/GmCtlSkList.h"

// With the list's style.
extern const TFrameProc<> GmCtlSkListPageProc;
