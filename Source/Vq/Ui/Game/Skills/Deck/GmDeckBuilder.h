// The deck builder, where the player composes the skill bar of his character or a hero. It keeps only the
// agent whose build it shows. When that changes, all open deck builders follow. On the interactive thread.
//
//     Create(SKILLS, GmDeckBuilderProc({.agent = hero, .parts = DECK_BUILDER_PART_SKILLS}));
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Ui/Game/Panels/GmSkillMsg.h"

// Without an agent it shows the roster's selection or, failing that, the controlled character.
extern const TFrameProc<GmDeckBuilderParams> GmDeckBuilderProc;

// Joins the deck builder to a game view (GmFeature.h).
class IGmView;
void GmDeckBuilderJoin(IGmView& view);
