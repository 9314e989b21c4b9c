// The links of the help guide's groups. For the guide alone.
#pragma once

#include <span>

#include "Base/Rtl/Array.h"
#include "Engine/Frame/Msg/FrameId.h"
#include "Engine/Frame/Msg/FrameMsg.h"
#include "Engine/Text/CodedString.h"

enum EHelpGroup : uint32_t {
    HELP_GROUP_QUESTS,
    HELP_GROUP_GUILDS,
    HELP_GROUP_MISSIONS,
    HELP_GROUP_SKILLS,
    HELP_GROUP_CHARACTER,
    HELP_GROUP_PAGES,
    HELP_GROUPS,
};

struct HelpEntry {
    CodedString text;
    std::function<void(FrameId link)> setSubject;  // sets the target of a UiCtlWebLink
};
TArray<HelpEntry> HelpEntriesMake(EHelpGroup group);
// The ids of the broadcasts after which the group's links may have changed.
std::span<const FrameMsgId> HelpEntriesGetTriggers(EHelpGroup group);
