// A player who does anything, with any device, and yet stays in the game. `choose` gives a number below its
// argument.
#pragma once

#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"

// Does one thing.
void PlayAtRandom(CPlayStage& stage, const std::function<uint32_t(uint32_t)>& choose);

// Something that takes a click, which chance alone would seldom hit: in any window, and mostly in the last.
FrameId ChooseButton(UiTest& ui, const std::function<uint32_t(uint32_t)>& choose);

// What is used on other things, and what it is used on.
void GiveTools(CPlayer& player);
// Everybody who has something to say.
TArray<AgentId> ListSpeakers(const CGame& game);
// False when he has left with somebody.
bool GoTo(CPlayer& player, AgentId agent);
