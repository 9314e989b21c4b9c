// The teams of a match, each on a card of its own, for the first seconds in its map. On the interactive
// thread.
#pragma once

class IGmView;

// They come after the cinematic with which the map may begin.
void GmMatchJoin(IGmView& view);
