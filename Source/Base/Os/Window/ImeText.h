// The input method's view of the edit box: it composes in a text that only the edit box knows whole. The edit
// box learns of events later than they are taken from the queue, so this follows what they will do to its
// text.
#pragma once

#include "Base/Os/Window/Input.h"
#include "Base/Os/Window/InputQueue.h"

// The composition alone, as the system reports it: ImeTextFollow puts it into the edit box's text. Positions
// count from its start, and an empty one ends it.
void ImeTextPostComposition(ImeComposition composition);

// The queue calls these: before it asks for news, and for each event that it hands out.
void ImeTextBeginRound();
void ImeTextFollow(InputEvent& event);
