#include "Vq/Ui/Game/Score/ScoreSummary.h"

#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Char/Cli/CharScoreTeams.h"
#include "Vq/Const/ConstColor.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/HudBase/CompassQuestEffect.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"

namespace {

constexpr TFrameMsg<UiScoreSummary> SUMMARY_MSG_SET;

class CScoreSummary final : public CUiPanel {
    enum { TEAM_A, TEAM_B, PULSE_A, PULSE_B, LINE };

public:
    // The dark panel keeps the texts readable in front of the world.
    static FrameRecipe Base() {
        return UiCtlPanelProc().WithFlags(UI_CTL_PANEL_DARK | UI_CTL_PANEL_HALF_OPACITY);
    }

    void OnFrameCreate(const UiScoreSummary& summary) {
        FrameIgnoreMouse(m_frame);
        Show(summary);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(SUMMARY_MSG_SET, [&](const UiScoreSummary& summary) { Show(summary); });
    }

    // Takes all the width that there is.
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        CUiPanel::OnFrameMeasure(available, desired);
        desired.x = available.x;
    }
    void Arrange(CFrameMargins& margins) override {
        CFrameMargins left = margins, right = margins;
        const float half = margins.GetRect().Width() / 2;
        left.Shrink(half, FRAME_MARGINS_RIGHT);
        right.Shrink(half, FRAME_MARGINS_LEFT);
        const float height =
            std::max(left.PlaceRow(Child(TEAM_A)).Height(), right.PlaceRow(Child(TEAM_B)).Height());
        margins.Shrink(height, FRAME_MARGINS_TOP);
        margins.PlaceRow(Child(LINE));
    }

private:
    void Show(const UiScoreSummary& summary) {
        constexpr uint32_t SHARED = CTLTEXT_STYLE_VCENTER | CTLTEXT_STYLE_SINGLE_LINE;
        const bool hasTeams = summary.colorIds[0] || summary.colorIds[1];
        if (hasTeams) {
            for (const uint32_t side : {0u, 1u}) {
                const CodedView text = summary.texts[side];
                const bool isNew = !Child(side);
                if (isNew)
                    AddText(side, TEXT_ID_EMPTY,
                            {.textStyle = TEXT_STYLE_BANNER,
                             .fontFlags = GR_FONT_FLAG_OUTLINE,
                             .styles = SHARED | (side ? CTLTEXT_STYLE_RIGHT : 0)});
                if (!text.IsEmpty()) CtlTextSetCodedText(Child(side), text);
                if (const uint32_t color = summary.colorIds[side])
                    CtlTextSetColor(Child(side), ConstColorGetAgentColorC(color));
                if (!isNew && !text.IsEmpty() && !m_texts[side].IsEmpty() && text != m_texts[side])
                    Pulse(side);
            }
        } else {
            for (const uint32_t code : {TEAM_A, TEAM_B}) FrameDestroy(Child(code));
            if (!Child(LINE))
                AddText(LINE, TEXT_ID_EMPTY,
                        {.textStyle = TEXT_STYLE_HEADER2,
                         .color = UI_COLOR_WHITE,
                         .fontFlags = GR_FONT_FLAG_OUTLINE,
                         .styles = SHARED | CTLTEXT_STYLE_CENTER});
            CtlTextSetCodedText(Child(LINE), summary.texts[0]);
        }
        for (const uint32_t side : {0u, 1u}) m_texts[side] = CodedString(summary.texts[side]);
        FrameInvalidateLayout(m_frame);
        FrameInvalidateSize(m_frame);
    }

    // A pulse at the outer end of a side's text.
    void Pulse(uint32_t side) const {
        constexpr float INSET = 12, SIZE_MIN = 24;
        const FramePosSize text = FrameGetPosSize(Child(side));
        FrameDestroy(Child(PULSE_A + side));
        const FrameId pulse =
            Create(PULSE_A + side, CompassQuestEffectProc(std::max(text.size.y, SIZE_MIN) * 2),
                   FRAME_STYLE_PARENT_LAYOUT);
        FrameSetPosSize(pulse, text.position + Coord2f{side ? text.size.x - INSET : INSET, text.size.y / 2},
                        {1, 1});
    }

    std::array<CodedString, 2> m_texts;
};
constinit const TFrameProc<UiScoreSummary> ScoreSummaryProc = FrameProcOf<CScoreSummary>("ScoreSummary");

}  // namespace

void ScoreSummaryJoin(IGmView& view) {
    view.On(UI_MSG_SCORE_SUMMARY, [&](const UiScoreSummary& summary) {
        if (view.children.Has(CONTROL_SCORE_SUMMARY))
            return view.children.Send(CONTROL_SCORE_SUMMARY, SUMMARY_MSG_SET, summary);
        view.children.Create(CONTROL_SCORE_SUMMARY, ScoreSummaryProc(summary),
                             {FRAME_STYLE_PARENT_LAYOUT, 3});
    });
    view.On(GM_VIEW_MSG_BUILT, [](const GmViewBuilt&) { CharCliScoreAnnounceSummary(); });
}
