// What the wild player does. Each deed chooses its details, and does nothing where it makes no sense. A new
// one needs a row in Wild.cpp.
#pragma once

#include "Tests/Vq/Main/Player/Session.h"

namespace WildDeeds {

using Deed = void(CSession& session, const Choose& choose);

// With any device
Deed UseHands, ClickInWindow, UseThing, Drag, PressCommand, OpenWindow, LookThrough, Write, Rest;
// In the world
Deed Talk, MeanSomething, Travel, HearCleo, Hunt, SetOut, FightMatch, WatchMatch;
// Before the game, where he goes for it
Deed Leave, ChangeCharacter, LogInWrongly, MakeCharacter, Rename, Shop;
// Settings
Deed SetPreference, SetWindow, SetLanguage, SetTouchLayout, SetKeys;
// The line
Deed SetLine, CutLine, MixMessages;

}  // namespace WildDeeds
