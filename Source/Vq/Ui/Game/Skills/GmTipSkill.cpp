#include "Vq/Ui/Game/Skills/GmTipSkill.h"

#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiInput.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Skills/Assets.h"
#include "Vq/Ui/Game/Skills/GmCtlSkStat.h"
#include "Vq/Ui/Game/Skills/GmSkHelpers.h"
#include "Vq/Ui/Pref/UiPref.h"

namespace {

// The costs and times, from the right.
constexpr EGmSkillStat STATS[] = {
    GM_SKILL_STAT_RECHARGE,   GM_SKILL_STAT_ACTIVATION, GM_SKILL_STAT_ADRENALINE, GM_SKILL_STAT_ENERGY,
    GM_SKILL_STAT_EXTRA_COST, GM_SKILL_STAT_SACRIFICE,  GM_SKILL_STAT_UPKEEP,
};

class CTipSkill final : public CUiPanel {
    enum { DESCRIPTION = GM_CTL_SKILL_STAT_TYPES + 1, NAME };  // the codes of the costs are their types
    static constexpr float STAT_WIDTH = 35, STAT_OVERHANG = 4, LEAST_WIDTH = 200, NAME_GAP = 2,
                           HEADING_GAP = 5;

public:
    static FrameRecipe Base() { return UiCtlTipProc(); }

    void OnFrameCreate(const TipSkillMsgCreate& tip) {
        m_tip = tip;
        for (const EGmSkillStat stat : STATS)
            if (GmSkHasStat(tip.skill, stat))
                FrameIgnoreMouse(Create(stat, GmCtlSkStatProc({tip.skill, stat}), FRAME_STYLE_MEASURED));
        FrameIgnoreMouse(AddMarkup(NAME, ConstSkillGetData(tip.skill).name, {.color = UI_COLOR_GOLD}));
        FrameIgnoreMouse(AddMarkup(DESCRIPTION, Describe(), {.color = UI_COLOR_TEXT}));
        FrameRegisterMsg(m_frame, UI_MSG_PREF_CHANGED, UI_MSG_ATTRIB_CHANGED, UI_MSG_TITLE_CHANGED);
    }

    void OnMessage(FrameMsg& msg) override {
        if (GmSkChangesDescription(msg, m_tip.skill, m_tip.agent))
            CtlTextMlSetCodedText(Child(DESCRIPTION), Describe());
    }

    void OnFrameMeasure(Coord2f, Coord2f& desired) override {
        const Coord2f heading = MeasureHeading();
        const float width = std::max(heading.x, FrameMeasure(Child(DESCRIPTION), {LEAST_WIDTH, 0}).x);
        desired = {width, heading.y + FrameMeasure(Child(DESCRIPTION), {width, 0}).y};
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const auto putAtTop = [&](FrameId child, float x, Coord2f size) {
            FrameSetPosSize(child, {x, layout.size.y - size.y}, size);
        };
        putAtTop(Child(NAME), 0, FrameMeasureUnbounded(Child(NAME)));
        float left = layout.size.x;
        ForEachStat([&](FrameId stat, Coord2f size) { putAtTop(stat, left -= size.x, size); });
        FrameSetPosSize(Child(DESCRIPTION), {},
                        {layout.size.x, std::max(layout.size.y - MeasureHeading().y, 0.f)});
    }

private:
    template <class Function>
    void ForEachStat(Function function) const {
        for (const EGmSkillStat stat : STATS) {
            if (!Child(stat)) continue;
            const Coord2f size = FrameMeasureUnbounded(Child(stat));
            function(Child(stat), Coord2f{std::max(size.x, STAT_WIDTH), size.y});
        }
    }

    // The size of name and costs, with the gap below them.
    Coord2f MeasureHeading() const {
        Coord2f heading = FrameMeasureUnbounded(Child(NAME));
        ForEachStat([&](FrameId, Coord2f size) {
            heading = {heading.x + size.x, std::max(heading.y, size.y - STAT_OVERHANG)};
        });
        return heading + Coord2f{NAME_GAP, HEADING_GAP};
    }

    CodedView Describe() const {
        const std::optional<uint32_t> rank = m_tip.agent ? GmSkGetRank(m_tip.skill, m_tip.agent) : m_tip.rank;
        const CodedView text =
            rank ? GmSkGetDescriptionAtRank(m_tip.skill, *rank) : GmSkGetDescription(m_tip.skill);
        if (m_tip.hint == TipSkillMsgCreate::NO_HINT) return text;
        const bool uses = m_tip.hint == TipSkillMsgCreate::HERO_USES;
        return TextConcatId(TextConcatId(text, TEXT_PARAGRAPH),
                            uses ? TEXT_SKILL_HERO_USES : TEXT_SKILL_HERO_WAITS,
                            UiInputGetKeyOrCommandName(CONST_KEY_ACTION_SUPPRESS));
    }

    TipSkillMsgCreate m_tip = {};
};

}  // namespace

constinit const TFrameProc<TipSkillMsgCreate> GmTipSkillProc = FrameProcOf<CTipSkill>("GmTipSkill");
