// The two kinds of a summary's body. Each shows one build for as long as it lives.
#pragma once

#include "Vq/Ui/Game/Templates/TemplatesSummary.h"

template <class Data>
struct TTemplatesPart {
    Data data;
    AgentId agent = 0;
};
// Both take the summary's styles.
extern const TFrameProc<TTemplatesPart<AccountTemplateDataSkill>> TemplatesSummarySkillProc;
extern const TFrameProc<TTemplatesPart<AccountTemplateDataEquip>> TemplatesSummaryEquipProc;
