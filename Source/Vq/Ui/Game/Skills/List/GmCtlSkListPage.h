// The scrolling part of a list of skills: the groups and their entries. It is the page of a view, and takes
// the list's messages about skills, selection, user and memory. For the list alone.
#pragma once

#include "Vq/Ui/Game/Skills/List/GmCtlSkList.h"

// Takes the list's styles.
extern const TFrameProc<> GmCtlSkListPageProc;
