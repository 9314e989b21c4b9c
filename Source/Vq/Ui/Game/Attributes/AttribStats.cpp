#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Char/CharData.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Ui/Controls/UiCtlProgress.h"
#include "Vq/Ui/Controls/UiCtlText.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Attributes/Assets.h"
#include "Vq/Ui/Game/Attributes/AttribPages.h"
#include "Vq/Ui/Game/HudBase/GmHudBase.h"

namespace {

// A tip whose text comes from a function, which is called again when one of the statistics changes.
FrameRecipe MakeStatTip(CodedString (*getText)(), std::initializer_list<ECharStat> stats) {
    class CStatTip final : public UiTip {
    public:
        CStatTip(CodedString (*getText)(), const TArray<ECharStat>& stats)
            : m_getText(getText), m_stats(stats) {}

        CodedString GetText() override { return m_getText(); }
        bool OnMessage(FrameMsg& msg) override {
            bool isOther = false;
            msg.On(UI_MSG_CHAR_STAT_CHANGED,
                   [&](uint32_t stat) { isOther = std::ranges::count(m_stats, stat) != 0; });
            return isOther;
        }
        TArray<FrameMsgId> GetMessages() override { return {&UI_MSG_CHAR_STAT_CHANGED}; }

    private:
        CodedString (*const m_getText)();
        const TArray<ECharStat> m_stats;
    };
    return UiTipFactoryProc(
        [getText, stats = TArray<ECharStat>(stats)] { return std::make_unique<CStatTip>(getText, stats); });
}

CodedString DescribeExperience() {
    const uint32_t experience = CharCliGetStat(CHAR_STAT_EXPERIENCE);
    const uint32_t missing = CharDataExperienceGetLevel(experience).atNext - experience;
    constexpr uint32_t highestLevel = 20;
    return CodedString(CharCliGetStat(CHAR_STAT_LEVEL) < highestLevel
                           ? TextEncodeId(TEXT_EXPERIENCE_TO_LEVEL, missing)
                           : TextEncodeId(TEXT_EXPERIENCE_TO_POINT, missing));
}

CodedString DescribeLevel() { return CodedString(TextEncodeId(TEXT_STAT_LEVEL_TIP)); }

CodedString DescribeSkillPoints() {
    const uint32_t earned = CharCliGetStat(CHAR_STAT_SKILL_POINTS_EARNED);
    const uint32_t left = CharCliGetStat(CHAR_STAT_SKILL_POINTS);
    return CodedString(TextEncodeId(TEXT_STAT_SKILL_POINTS_TIP, earned - std::min(earned, left), earned));
}

class CStats final : public CUiPanel {
    enum { BAR, LEVEL, SKILL_POINTS };

public:
    void OnFrameCreate() {
        const FrameId bar = Create(BAR, UiCtlProgressStatProc(), FRAME_STYLE_MEASURED);
        UiCtlProgressStatSetSkin(bar, UI_STAT_SKIN_EXPERIENCE);
        FrameSetMouseFlags(bar, FRAME_MOUSE_FLAG_HOVER | FRAME_MOUSE_FLAG_LEFT, 0);
        FrameSetTip(bar, 0, MakeStatTip(DescribeExperience, {CHAR_STAT_EXPERIENCE, CHAR_STAT_LEVEL}));
        FrameSetTipPlacement(bar, FRAME_TIP_TOP, FRAME_TIP_BOTTOM);
        const auto add = [&](uint32_t code, TextId name, const FrameRecipe& tip) {
            UiCtlStatSetName(Create(code, UiCtlStatProc(), FRAME_STYLE_MEASURED), TextEncodeId(name));
            FrameSetTip(Child(code), 0, tip);
        };
        add(LEVEL, TEXT_STAT_LEVEL, MakeStatTip(DescribeLevel, {}));
        add(SKILL_POINTS, TEXT_STAT_SKILL_POINTS,
            MakeStatTip(DescribeSkillPoints, {CHAR_STAT_SKILL_POINTS, CHAR_STAT_SKILL_POINTS_EARNED}));
        Show();
        FrameRegisterMsg(m_frame, UI_MSG_CHAR_STAT_CHANGED);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_CHAR_STAT_CHANGED, [&] { Show(); });
    }

    void Arrange(CFrameMargins& margins) override {
        CFrameMargins row = margins;
        row.Place(Child(LEVEL), FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X);
        row.Place(Child(SKILL_POINTS), FRAME_MARGINS_RIGHT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X);
        margins.Shrink(FrameMeasureUnbounded(Child(LEVEL)).y, FRAME_MARGINS_TOP);
        margins.PlaceRow(Child(BAR));
    }

private:
    void Show() const {
        GmShowExperience(Child(BAR));
        CtlProgressSetCodedText(Child(BAR),
                                TextEncodeId(TEXT_EXPERIENCE, CharCliGetStat(CHAR_STAT_EXPERIENCE)));
        const auto show = [&](uint32_t code, ECharStat stat) {
            UiCtlStatSetNumber(Child(code), static_cast<int32_t>(CharCliGetStat(stat)));
        };
        show(LEVEL, CHAR_STAT_LEVEL);
        show(SKILL_POINTS, CHAR_STAT_SKILL_POINTS);
    }
};

}  // namespace

constinit const TFrameProc<> AttribStatsProc = FrameProcOf<CStats>("AttribStats");
