// The figure of a card, and its clothes. Until their files are there, it wears a new character's.
//
//     PreSlot slot = {character.name, model, summary};
//     slot.Build();
//     if (slot.awaitsFiles) slot.Poll();          // now and then
#pragma once

#include "Vq/Mission/MsnSummary.h"
#include "Vq/Ui/Figure/UiChModel.h"

struct PreSlot {
    std::u16string name = {};
    UiChModelPtr model = {};  // null for a free slot
    CharacterSummary summary = {};
    bool awaitsFiles = false;

    // Gives the model the summary's body and clothes.
    void Build();
    void Poll();
};
