// The log's page about a quest or the current mission: its steps, and who wants them done. On the interactive
// thread.
//
//     CtlViewSetPage(Child(DETAILS), 0, QuestPageProc(QUEST_MISSION));
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Engine/Text/CodedString.h"
#include "Vq/Char/Cli/CharRecords.h"
#include "Vq/Protocol/CharQuestMsg.h"

// The mission's id among those of quests.
constexpr uint32_t QUEST_MISSION = CHAR_QUESTS;
extern const TFrameProc<uint32_t> QuestPageProc;

// "?" if the server hasn't sent the name.
CodedView QuestGetName(const CharQuest& quest);
