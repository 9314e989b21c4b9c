// What the build makes of the table of commands, Assets.txt beside this file: their codes (EConstKey) and
// these records.
#pragma once

#include "Base/Os/Window/Key.h"
#include "Engine/Text/CodedString.h"

constexpr uint32_t CONST_KEY_FIRST = 128;  // lower codes are those of keys
constexpr uint32_t CONST_KEY_NONE = 298;   // no command has this code

// By code. A text without parameters shows no numbers.
struct ConstCommand {
    uint32_t code;
    TextId name, description;
    uint32_t numbers[2];
};
struct ConstDefaultKey {
    uint32_t key, command;
};
