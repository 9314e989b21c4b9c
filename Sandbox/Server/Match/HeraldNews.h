// What the herald can tell: each reply sends one thing that nothing else in the sandbox causes, such as
// hints, unlocks, medals and countdowns.
#pragma once

#include "Sandbox/Server/Char/Talk.h"

void HeraldTellNews(CTalk& talk);
