#include "Vq/Ui/Game/Skills/GmCtlSkStat.h"

#include "Engine/Controls/Basic/CtlText.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameMargins.h"
#include "Vq/Const/ConstTxtStyle.h"
#include "Vq/Ui/Controls/Assets.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Skills/Assets.h"
#include "Vq/Ui/Game/Skills/GmSkHelpers.h"

namespace {

struct Stat {
    uint32_t icon = 0;
    TTextId<0, 1> name = {TEXT_ID_UNKNOWN};
    std::optional<CodedView> value = {};  // none if the skill has no such cost
};

Stat Describe(const GmSkillStat& asked) {
    const SkillData& skill = ConstSkillGetData(asked.skill);
    const auto number = [](int64_t value) {
        return value > 0 ? std::optional(TextEncodeId(TEXT_ID_NUMBER, value)) : std::nullopt;
    };
    const auto when = [](bool isThere, CodedView text) {
        return isThere ? std::optional(text) : std::nullopt;
    };
    switch (asked.stat) {
        case GM_SKILL_STAT_ADRENALINE: return {4, TEXT_SKILL_STAT_ADRENALINE, number(GmSkGetStrikes(skill))};
        case GM_SKILL_STAT_ENERGY:
            return {1, TEXT_SKILL_STAT_ENERGY, number(ConstSkillGetEnergy(skill.energyIndex))};
        case GM_SKILL_STAT_SACRIFICE:
            return {7, TEXT_SKILL_STAT_SACRIFICE,
                    when(skill.healthSacrifice,
                         TextEncodeId(TEXT_PERCENT, TextEncodeId(TEXT_ID_NUMBER, skill.healthSacrifice)))};
        case GM_SKILL_STAT_ACTIVATION:
            return {2, TEXT_SKILL_STAT_ACTIVATION,
                    when(skill.activationSeconds > 0, GmSkFormatQuarters(skill.activationSeconds))};
        case GM_SKILL_STAT_RECHARGE:
            return {3, TEXT_SKILL_STAT_RECHARGE,
                    number(skill.rechargeSeconds == SKILL_RECHARGE_NEVER ? 0 : skill.rechargeSeconds)};
        case GM_SKILL_STAT_UPKEEP:
            return {0, TEXT_SKILL_STAT_UPKEEP,
                    when(skill.values[2].low == SKILL_VALUE_UPKEEP, TextEncodeId(TEXT_NEGATIVE_NUMBER, 1))};
        case GM_SKILL_STAT_EXTRA_COST:
            return {10, TEXT_SKILL_STAT_EXTRA,
                    number(skill.flags & SKILLFLAG_EXTRA_COST ? skill.extraCost : 0)};
        default: return {};
    }
}

class CSkStat final : public CFrameClass {
    enum { VALUE };
    static constexpr float ICON = 16;

public:
    void OnFrameCreate(const GmSkillStat& asked) {
        const Stat stat = Describe(asked);
        m_icon = stat.icon;
        const CodedView text = stat.value.value_or(TextEncodeId(TEXT_ID_EMPTY));
        const FrameId value =
            Create(VALUE, CtlTextProc(text), CTLTEXT_STYLE_SINGLE_LINE | FRAME_STYLE_MEASURED);
        FrameSetTextStyle(value, TEXT_STYLE_EMPHASIS);
        FrameIgnoreMouse(value);
        FrameSetTip(m_frame, 0, UiTipTextProc(TextEncodeId(stat.name, text)));
    }

    void Arrange(CFrameMargins& margins) override {
        margins.Shrink(ICON, FRAME_MARGINS_RIGHT);
        if (!margins.IsMeasuring()) margins.Shrink(4, FRAME_MARGINS_TOP);
        margins.Place(Child(VALUE), FRAME_MARGINS_RIGHT | FRAME_MARGINS_CENTER);
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (!update.HasLayer(FRAME_CONTENT_BACKGROUND)) return;
        const Coord2u cell = PICTURE_SKILL_STATS.cellDims, cells = PICTURE_SKILL_STATS.cells;
        const auto [right, middle] = Coord2f{update.size.x, update.size.y / 2};
        FrameAddArt(m_frame, {right - ICON, middle - ICON / 2, right, middle + ICON / 2}, PICTURE_SKILL_STATS,
                    {m_icon % cells.x * cell.x, m_icon / cells.x * cell.y}, cell, FRAME_CONTENT_BACKGROUND);
    }

private:
    uint32_t m_icon = 0;
};

}  // namespace

bool GmSkHasStat(uint32_t skill, EGmSkillStat stat) { return Describe({skill, stat}).value.has_value(); }

GmSkStatColumns GmSkGetStatColumns(uint32_t skill) {
    const auto first = [&](std::initializer_list<EGmSkillStat> stats) -> std::optional<EGmSkillStat> {
        for (const EGmSkillStat stat : stats)
            if (GmSkHasStat(skill, stat)) return stat;
        return std::nullopt;
    };
    return {first({GM_SKILL_STAT_UPKEEP, GM_SKILL_STAT_SACRIFICE, GM_SKILL_STAT_EXTRA_COST}),
            first({GM_SKILL_STAT_ENERGY, GM_SKILL_STAT_ADRENALINE}), first({GM_SKILL_STAT_ACTIVATION}),
            first({GM_SKILL_STAT_RECHARGE})};
}

constinit const TFrameProc<GmSkillStat> GmCtlSkStatProc = FrameProcOf<CSkStat>("GmCtlSkStat");
