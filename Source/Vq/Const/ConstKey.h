// The names of keys and of the commands that can be bound to them. Both share a range of codes: the keys of
// Key.h below 128, then the commands, which stand in Keys/Assets.txt.
//
//     CtlTextSetCodedText(label, ConstKeyGetName(CONST_KEY_SKILL1 + slot));        "Use Skill 3"
#pragma once

#include "Engine/Text/CodedString.h"
#include "Vq/Const/Keys/Assets.h"

// A key that types a character is named by that, according to the player's keyboard.
CodedView ConstKeyGetName(uint32_t key);
CodedView ConstKeyGetDescription(uint32_t command);
