// The records of the character client, which alone changes them. CharCli.h has the functions that return
// them.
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

// For a player there are no files, model value or level.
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
    uint32_t leader = 0;  // the leader of the player's party
    // Only for a leader.
    uint32_t partySize = 0;
    TArray<uint32_t> followers;
};

// The look of a non-player character that is built like a player's. All 0 for others.
struct CharLook {
    uint32_t appearance = 0;
    // Each model is a composite id, with the dye's material in the upper half. Id 0 stands for no part.
    std::array<uint32_t, CHAR_LOOK_PARTS> models = {}, colors = {};
};

// Attributes, buffs and skills

struct CharAttrib {
    ECharAttrib attribute;
    int32_t baseValue = 0;                      // the rank that was bought with points
    int32_t value = 0;                          // including bonuses; may be negative
    uint32_t cost = 0;                          // the points that lowering the rank returns
    std::optional<uint32_t> costIncrease = {};  // nothing if the rank can't be raised
};

struct CharBuffSource {
    uint32_t skill, rank, buffId;
    AgentId targetAgent;
};

// A buff on an agent. It is either maintained by a source, or ends after a time.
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
    uint32_t adrenalineShown = 0;  // follows when the player has seen the blow that gave it
    ERecharge recharge = READY;
    uint32_t rechargeEndMs = 0;  // by TimeGetMs
    bool isDisabled = false;     // a hero doesn't use the skill by itself

    // At least 1 until the server declares the skill ready.
    uint32_t GetRechargeMs() const;
};

// Heroes and pets

struct CharHeroData {
    uint32_t hero;
    AgentId agent;  // 0 while the hero isn't in the world
    uint32_t level;
    ECharProfession primary, secondary;
    std::array<uint32_t, 2> composites;
    bool isFemale, isDisabled;
    // Only for a mercenary, whose appearance isn't 0.
    CharHeroLook look;
    TMsgText<20> name;
};

struct CharHero {
    uint32_t hero;
    AgentId agent;
    uint32_t inventory, aiMode;
    std::optional<AgentPoint> flag = {};  // where the player has sent the hero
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
    // Valid with CHAR_CHALLENGE_FLAG_DESC_FILLED.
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

// CHAR_TITLE_FLAG_TENTHS adds a decimal.
CodedView CharFormatTitleValue(uint32_t flags, uint32_t value);

constexpr uint32_t CHAR_SCORE_TEAMS = 32;
using CharScoreSlice = std::array<uint32_t, CHAR_SCORES_TEAM>;

// The account

struct CharAcctData {
    std::u16string name;
    CharAcctValues values;
};
