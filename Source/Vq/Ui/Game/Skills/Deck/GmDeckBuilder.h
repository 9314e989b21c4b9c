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

constexpr uint32_t DECK_BUILDER_PART_ROSTER = 0x1;
constexpr uint32_t DECK_BUILDER_PART_SKILLS = 0x2;
constexpr uint32_t DECK_BUILDER_PART_ATTRIBUTES = 0x8;
constexpr uint32_t DECK_BUILDER_PART_PROFESSIONS = 0x10;  // with the menu of templates
