// The two kinds of a summary's body. Each shows one build for as long as it lives.
#pragma once

#include "Engine/Frame/Layout/FrameMargins.h"
#include "Vq/Ui/Game/Templates/TemplatesSummary.h"

template <class Data>
struct TTemplatesPart {
    Data data;
    AgentId agent = 0;
};
// Both take the summary's styles.
extern const TFrameProc<TTemplatesPart<AccountTemplateDataSkill>> TemplatesSummarySkillProc;
extern const TFrameProc<TTemplatesPart<AccountTemplateDataEquip>> TemplatesSummaryEquipProc;

constexpr uint32_t TEMPLATES_STYLE_IN_LAYOUT = FRAME_STYLE_PARENT_LAYOUT | FRAME_STYLE_PARENT_SIZE;
// One under the other, each as wide as there is room.
constexpr uint32_t TEMPLATES_MARGINS_LINE =
    FRAME_MARGINS_TOP | FRAME_MARGINS_FILL_X | FRAME_MARGINS_CONSUME_Y;
