// The teams of a match, each on a card, for the first seconds on its map. On the interactive thread.
#pragma once

class IGmView;

// Shows the cards, after the cinematic with which the map may begin.
void GmMatchJoin(IGmView& view);
