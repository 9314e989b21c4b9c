// The deck builder, where the player composes the skill bar of their character or of a hero. It holds nothing
// but whose build it shows, and all that are open follow each other in that. On the interactive thread.
//
//     Create(SKILLS, GmDeckBuilderProc({.agent = hero, .parts = DECK_BUILDER_PART_SKILLS}));
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Ui/Game/Panels/GmSkillMsg.h"

// Without an agent it shows whom the roster has selected, or else the controlled character.
extern const TFrameProc<GmDeckBuilderParams> GmDeckBuilderProc;

// In each game view.
class IGmView;
void GmDeckBuilderJoin(IGmView& view);
