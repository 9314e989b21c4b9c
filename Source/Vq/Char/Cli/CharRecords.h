// What the character client knows, record by record. It alone changes them; CharCli.h has the questions.
#pragma once

#include "Base/Rtl/Array.h"
#include "Vq/Protocol/CharAccountMsg.h"
#include "Vq/Protocol/CharAttribMsg.h"
#include "Vq/Protocol/CharEventMsg.h"
#include "Vq/Protocol/CharHeroMsg.h"
#include "Vq/Protocol/CharSkillMsg.h"
#include "Vq/Protocol/CharStatMsg.h"
#include "Vq/Ui/Msg/UiMsgChar.h"

// Players and characters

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

// Attributes, buffs and skills

struct CharAttrib {
    ECharAttrib attribute;
    int32_t baseValue = 0;                      // the rank that points bought
    int32_t value = 0;                          // with bonuses; may be negative
    uint32_t cost = 0;                          // what lowering it gives back
    std::optional<uint32_t> costIncrease = {};  // none when it can't be raised
};

struct CharBuffSource {
    uint32_t skill, rank, buffId;
    AgentId targetAgent;
};

// Either kept up by a source, or timed.
struct CharBuffTarget {
    uint32_t skill, rank, buffId;
    AgentId sourceAgent = 0;
    float seconds = 0;
    uint32_t startMs = 0;  // by TimeGetMs
};

struct CharSkillSlot {
    static constexpr uint32_t RECHARGE_NEVER_MS = INT32_MAX;
    enum ERecharge : uint8_t { READY, RECHARGING, NEVER_READY };

    CharSkillCopy skill = {};
    uint32_t adrenaline = 0;
    uint32_t adrenalineShown = 0;  // follows when the blow that gave it has been seen
    ERecharge recharge = READY;
    uint32_t rechargeEndMs = 0;  // by TimeGetMs
    bool isDisabled = false;     // a hero doesn't use it unasked

    // At least 1 until the server says that it is ready.
    uint32_t GetRechargeMs() const;
};

// Heroes and pets

struct CharHeroData {
    uint32_t hero;
    AgentId agent;  // 0 while it isn't out in the world
    uint32_t level;
    ECharProfession primary, secondary;
    std::array<uint32_t, 2> composites;
    bool isFemale, isDisabled;
    // Of a mercenary, whose appearance isn't 0.
    CharHeroLook look;
    TMsgText<20> name;
};

struct CharHero {
    uint32_t hero;
    AgentId agent;
    uint32_t inventory, aiMode;
    std::optional<AgentPoint> flag = {};  // where it was sent
    AgentId target = 0;
};

struct CharPet {
    AgentId agent, owner;
    CodedString name;
    std::array<uint32_t, 2> composites;
    uint32_t aiMode;
    AgentId target = 0;
};

// Quests and maps

struct CharQuest {
    uint32_t id;
    uint32_t flags;
    CodedString group, name, giver;
    uint32_t giverMission;
    std::optional<AgentPoint> marker;
    uint32_t markerMission;
    // With CHAR_CHALLENGE_FLAG_DESC_FILLED.
    CodedString description, objectives;
};

struct CharObjective {
    uint32_t id, flags;
    CodedString text;
};

struct CharMarker {
    uint32_t id;
    AgentPoint point;
    uint32_t colorId, flags;
    FileId icon;
    CodedString name;
};

// Titles and scores

struct CharTitle {
    CharTitleProgress progress;
    CodedString progressFormat, tipFormat;
};

struct CharTitleTier {
    uint32_t id, flags, value;
    CodedString name;
};

// With a decimal when the flags have CHAR_TITLE_FLAG_TENTHS.
CodedView CharFormatTitleValue(uint32_t flags, uint32_t value);

constexpr uint32_t CHAR_SCORE_TEAMS = 32;
using CharScoreSlice = std::array<uint32_t, CHAR_SCORES_TEAM>;

// The account

struct CharAcctData {
    std::u16string name;
    CharAcctValues values;
};
