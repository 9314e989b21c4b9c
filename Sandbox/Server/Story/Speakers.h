// What the sandbox's people have to say. Their replies are how a player tries things out.
#pragma once

#include "Sandbox/Server/Char/Talk.h"

// Stories, the tour, other shapes, and emotes.
void SpeakerElder(CTalk& talk);
// The controls that the player has chosen with him, in each map anew.
void SpeakerRestoreControls(CPlayer& player);
bool SpeakerHasTouchControls(const CPlayer& player);
// The drover takes tusks in exchange.
void SpeakerDrover(CTalk& talk);
// A page that says only this.
CTalk::Page SpeakerSaying(TextId text);
// A word in passing, over the speaker's head.
void SpeakerPasserBy(CTalk& talk);
