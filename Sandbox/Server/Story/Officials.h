// The people of the town whom a player looks for when he wants something done.
#pragma once

class CGame;

void OfficialsAdd(CGame& game);
