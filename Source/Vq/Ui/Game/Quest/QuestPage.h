// What the log tells about a quest, or about the mission at hand: its steps, and who wants them done. On the
// interactive thread.
//
//     CtlViewSetPage(Child(DETAILS), 0, QuestPageProc(QUEST_MISSION));
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Engine/Text/CodedString.h"
#include "Vq/Char/Cli/CharRecords.h"
#include "Vq/Protocol/CharQuestMsg.h"

// Stands for the mission among the ids of quests.
constexpr uint32_t QUEST_MISSION = CHAR_QUESTS;
extern const TFrameProc<uint32_t> QuestPageProc;

// "?" where the server has left it out.
CodedView QuestGetName(const CharQuest& quest);
