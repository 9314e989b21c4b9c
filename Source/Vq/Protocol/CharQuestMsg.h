// The player's quest log, and the objectives of the current mission.
#pragma once

#include "Vq/Protocol/GameFields.h"

constexpr uint32_t CHAR_QUESTS = 64 * 32;  // the size of the set of finished quests
using CharMsgQuest = TMsgBelow<uint32_t, CHAR_QUESTS>;

// The server uses further flags itself.
enum ECharQuestFlags : uint32_t {
    CHAR_CHALLENGE_FLAG_DESC_FILLED = 0x1,
    CHAR_CHALLENGE_FLAG_RETURN = 0x2,       // done, except for the way back
    CHAR_CHALLENGE_FLAG_GUIDE = 0x4,        // leads to other quests, and is listed before them
    CHAR_CHALLENGE_FLAG_KEPT = 0x8,         // can't be abandoned
    CHAR_CHALLENGE_FLAG_OF_MISSION = 0x10,  // belongs to the current mission
    CHAR_CHALLENGE_FLAG_OF_STORY = 0x20,    // belongs to the main story
    CHAR_CHALLENGE_FLAG_OF_KIND = 0x40,     // the group isn't a region, but a kind of quest
};
enum ECharObjectiveFlags : uint32_t { CHAR_OBJECTIVE_BULLET = 0x1, CHAR_OBJECTIVE_DONE = 0x2 };

struct CharMsgQuestMarker {
    GameMsgPlace place;
    GameMsgMissionOrNone mission;
};
struct CharMsgQuestTitles {
    TGameMsgCoded<8> group, name, giver;
    GameMsgMissionOrNone giverMission;
};

// A new quest, which becomes the active one.
MSG_TO_CLIENT(GAME, 0x49, CharMsgQuestTake) {
    CharMsgQuest quest;
    CharMsgQuestMarker marker;
    uint32_t flags;
    CharMsgQuestTitles titles;
};
MSG_TO_CLIENT(GAME, 0x50, CharMsgQuestAdd) {
    CharMsgQuest quest;
    uint32_t flags;
    CharMsgQuestTitles titles;

    bool IsValid() const { return !(flags & CHAR_CHALLENGE_FLAG_DESC_FILLED); }
};
MSG_TO_CLIENT(GAME, 0x4a, CharMsgQuestFinish) { CharMsgQuest quest; };
MSG_TO_CLIENT(GAME, 0x4b, CharMsgQuestsFinished) { TMsgList<uint32_t, CHAR_QUESTS / 32> words; };
MSG_TO_CLIENT(GAME, 0x4c, CharMsgQuestDescribe) {
    CharMsgQuest quest;
    TGameMsgCoded<128> description, objectives;
};
MSG_TO_CLIENT(GAME, 0x54, CharMsgQuestObjectives) {
    CharMsgQuest quest;
    TGameMsgCoded<128> objectives;
};
// The quest is done, except for the way back to this place.
MSG_TO_CLIENT(GAME, 0x4d, CharMsgQuestReturn) {
    CharMsgQuest quest;
    CharMsgQuestMarker marker;
};
MSG_TO_CLIENT(GAME, 0x51, CharMsgQuestMoveMarker) {
    CharMsgQuest quest;
    CharMsgQuestMarker marker;
};
MSG_TO_CLIENT(GAME, 0x52, CharMsgQuestRemove) { CharMsgQuest quest; };
MSG_TO_CLIENT(GAME, 0x53, CharMsgQuestActive) {
    CharMsgQuest quest;
    CharMsgQuestMarker marker;
};

MSG_TO_CLIENT(GAME, 0xbb, CharMsgObjectiveAdd) {
    uint32_t id, flags;
    TGameMsgCoded<128> text;
};
MSG_TO_CLIENT(GAME, 0xbc, CharMsgObjectiveDone) { uint32_t id; };
MSG_TO_CLIENT(GAME, 0xbd, CharMsgObjectiveText) {
    uint32_t id;
    TGameMsgCoded<128> text;
};

MSG_TO_SERVER(GAME, 0x11, CharMsgQuestAbandon) { CharMsgQuest quest; };
MSG_TO_SERVER(GAME, 0x12, CharMsgQuestAskDescription) { CharMsgQuest quest; };
MSG_TO_SERVER(GAME, 0x13, CharMsgQuestChooseMission){};
MSG_TO_SERVER(GAME, 0x14, CharMsgQuestChoose) {
    CharMsgQuest quest;
    bool needsMarker;
};
