// The two kinds of content of a summary. Each frame shows one build, which doesn't change.
#pragma once

#include "Vq/Ui/Game/Templates/TemplatesSummary.h"

template <class Data>
struct TTemplatesPart {
    Data data;
    AgentId agent = 0;
};
// Take the summary's styles.
extern const TFrameProc<TTemplatesPart<AccountTemplateDataSkill>> TemplatesSummarySkillProc;
extern const TFrameProc<TTemplatesPart<AccountTemplateDataEquip>> TemplatesSummaryEquipProc;
