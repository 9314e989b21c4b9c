// What the character client knows of players, and of the classes of non-player characters.
#pragma once

#include "Base/Rtl/Array.h"
#include "Vq/Protocol/CharAccountMsg.h"
#include "Vq/Protocol/CharEventMsg.h"

// A player's has no files, model value or level.
struct CharClassData {
    FileId modelFile = 0, skinFile = 0;
    uint32_t modelValue = 0;  // see CharModelValue
    uint32_t appearance = 0;
    uint32_t flags = 0;  // ECharClassFlags
    ECharProfession primary = CHAR_PROFESSION_NONE, secondary = CHAR_PROFESSION_NONE;
    uint32_t level = 0;
};

struct CharPlayer {
    uint32_t id = 0;
    AgentId agent = 0;
    CharClassData data;
    std::u16string name;
    CodedString codedName;
    uint32_t titleTier = 0, badgeBits = 0;
    uint32_t leader = 0;  // of their party
    // As a leader.
    uint32_t partySize = 0;
    TArray<uint32_t> followers;
};

// Of a non-player character that is built like a player's. All 0 for any other.
struct CharLook {
    uint32_t appearance = 0;
    // A composite id with its dye's material in the upper half, and the dye. An id of 0 is no part.
    std::array<uint32_t, CHAR_LOOK_PARTS> models = {}, colors = {};
};

struct CharAcctData {
    std::u16string name;
    CharAcctValues values;
};
