#include "Vq/Ui/Game/Quest/QuestPage.h"

#include "Base/Rtl/Log.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Ui/Controls/UiCtlDisplay.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Quest/Assets.h"
#include "Vq/Ui/Game/Quest/QuestSteps.h"

namespace {

struct Line {
    CodedString text;
    bool isDone, hasBullet;
};
constexpr TFrameMsg<Line> LINE_MSG_SET;

class CLine final : public CUiPanel {
    enum { BULLET, TEXT };

public:
    void OnFrameCreate(const Line& line) {
        Create(BULLET, UiCtlBulletProc(), FRAME_STYLE_MEASURED);
        AddMarkup(TEXT, CodedView());
        Show(line);
    }
    void OnFrameGetInsets(FrameInsets& insets) override { insets = {0, 1, 0, 1}; }
    void Arrange(CFrameMargins& margins) override {
        if (FrameIsShown(Child(BULLET)))
            margins.Place(Child(BULLET), FRAME_MARGINS_TOP | FRAME_MARGINS_LEFT | FRAME_MARGINS_CONSUME_X);
        margins.Place(Child(TEXT), FRAME_MARGINS_FILL_X | FRAME_MARGINS_TOP);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(LINE_MSG_SET, [&](const Line& line) { Show(line); });
    }

private:
    void Show(const Line& line) {
        FrameShow(Child(BULLET), line.hasBullet);
        FrameSendMsg(Child(BULLET), UI_CTL_BULLET_MSG_SET_LIT, line.isDone);
        CtlTextMlSetColor(Child(TEXT), line.isDone ? UI_COLOR_DISABLED : UI_COLOR_TEXT);
        CtlTextMlSetFontFlags(Child(TEXT), line.isDone ? uint32_t{GR_FONT_FLAG_STRIKE} : 0);
        CtlTextMlSetCodedText(Child(TEXT), line.text);
    }
};
constinit const TFrameProc<Line> LineProc = FrameProcOf<CLine>("QuestLine");

class CPage final : public CUiPanel {
    enum { STEPS, GIVER, DESCRIPTION };

public:
    void OnFrameCreate(uint32_t id) {
        m_id = id;
        Create(STEPS, CtlFrameListProc(), FRAME_STYLE_MEASURED);
        if (id == QUEST_MISSION) {
            FrameRegisterMsg(m_frame, UI_MSG_CHAR_MISSION_OBJECTIVE_ADD, UI_MSG_CHAR_MISSION_OBJECTIVE_DONE,
                             UI_MSG_CHAR_MISSION_OBJECTIVE_TEXT);
            return ShowObjectives();
        }
        AddText(GIVER, CodedView(), {.color = UI_COLOR_GOLD});
        AddMarkup(DESCRIPTION, CodedView());
        FrameRegisterMsg(m_frame, UI_MSG_CHAR_CHALLENGE_ADD, UI_MSG_CHAR_CHALLENGE_DESC);
        ShowQuest();
    }

    void Arrange(CFrameMargins& margins) override {
        const float gap = FrameGetFontHeight(m_frame);
        margins.PlaceRow(Child(STEPS));
        if (!Child(GIVER)) return;
        margins.Shrink(gap, FRAME_MARGINS_TOP);
        if (FrameIsShown(Child(GIVER))) {
            margins.PlaceRow(Child(GIVER));
            margins.Shrink(gap, FRAME_MARGINS_TOP);
        }
        margins.PlaceRow(Child(DESCRIPTION));
    }

    void OnMessage(FrameMsg& msg) override {
        for (const auto* change : {&UI_MSG_CHAR_CHALLENGE_ADD, &UI_MSG_CHAR_CHALLENGE_DESC})
            msg.On(*change, [&](const CharQuest* quest) {
                if (quest->id == m_id) ShowQuest();
            });
        msg.On(UI_MSG_CHAR_MISSION_OBJECTIVE_ADD, [&](const CharObjective*) { ShowObjectives(); });
        for (const auto* change : {&UI_MSG_CHAR_MISSION_OBJECTIVE_DONE, &UI_MSG_CHAR_MISSION_OBJECTIVE_TEXT})
            msg.On(*change, [&](uint32_t) { ShowObjectives(); });
    }

private:
    void ShowQuest() {
        const CharQuest* quest = CharCliQuestFind(m_id);
        m_steps.Follow(quest);
        if (!quest) return;
        const CodedView place = quest->giverMission < MISSIONS
                                    ? TextEncodeId(ConstMissionGetClientData(quest->giverMission).name)
                                    : CodedView(),
                        giver = quest->giver;
        const bool hasBoth = !place.IsEmpty() && !giver.IsEmpty();
        FrameShow(Child(GIVER), !place.IsEmpty() || !giver.IsEmpty());
        CtlTextSetCodedText(Child(GIVER),
                            hasBoth ? TextEncodeId(TEXT_QUEST_FROM_IN, place, giver)
                                    : TextEncodeId(TEXT_QUEST_FROM, place.IsEmpty() ? giver : place));
        CtlTextMlSetCodedText(Child(DESCRIPTION), quest->description);
        if (quest->flags & CHAR_CHALLENGE_FLAG_DESC_FILLED && quest->description.IsEmpty())
            LogPrintf(LOG_ERROR, "No description text found for challenge %u", m_id);
    }
    void ShowSteps() {
        TArray<Line> lines;
        for (const QuestStep& step : m_steps.Get())
            lines.Add({CodedString(TextEncodeId(TEXT_ID_LITERAL, TextMarkup(step.text))), step.isDone, true});
        Show(lines);
    }
    void ShowObjectives() {
        TArray<Line> lines;
        for (const CharObjective& objective : CharCliGetObjectives())
            lines.Add({objective.text.IsEmpty() ? CodedString(TextEncodeId(TEXT_ID_UNKNOWN)) : objective.text,
                       (objective.flags & CHAR_OBJECTIVE_DONE) != 0,
                       (objective.flags & CHAR_OBJECTIVE_BULLET) != 0});
        Show(lines);
    }

    void Show(const TArray<Line>& lines) const {
        const FrameId list = Child(STEPS);
        for (uint32_t i = 0; i < lines.Count(); ++i)
            if (const FrameId line = CtlFrameListGetItemFrameId(list, i))
                FrameSendMsg(line, LINE_MSG_SET, lines[i]);
            else
                CtlFrameListAddItem(list, 0, i, LineProc(lines[i]));
        for (uint32_t i = lines.Count(); CtlFrameListGetItemFrameId(list, i); ++i)
            CtlFrameListDeleteItem(list, i);
    }

    uint32_t m_id = 0;
    CQuestSteps m_steps{m_frame, [this] { ShowSteps(); }};
};

}  // namespace

constinit const TFrameProc<uint32_t> QuestPageProc = FrameProcOf<CPage>("QuestPage");

CodedView QuestGetName(const CharQuest& quest) {
    return quest.name.IsEmpty() ? TextEncodeId(TEXT_ID_UNKNOWN) : quest.name;
}
