#include "Vq/Ui/Game/Quest/QuestTracker.h"

#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/Assets.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Protocol/CharQuestMsg.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Quest/Assets.h"
#include "Vq/Ui/Game/Quest/QuestSteps.h"
#include "Vq/Ui/Widgets/UiMissionImage.h"

namespace {

class CTracker final : public CUiPanel {
    enum { ICON, LABEL };
    static constexpr size_t STEPS_MAX = 3;
    static constexpr float WIDTH = 275, ICON_SIZE = 32, GAP = 10;
    // The title, and three steps of which one may take two lines.
    static constexpr Coord2f LABEL_SIZE_MAX = {WIDTH - ICON_SIZE, 104};

public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= FRAME_STYLE_PARENT_LAYOUT;
        return {};
    }

    void OnFrameCreate() {
        FrameIgnoreMouse(m_frame);
        FrameIgnoreMouse(AddMarkup(LABEL, CodedView(),
                                   {.textStyle = TEXT_STYLE_HEADER1, .fontFlags = GR_FONT_FLAG_SHADOW}));
        FrameSetLayer(FrameIgnoreMouse(Create(ICON, CtlImgProc())), 1);
        FrameAddClass(Child(ICON), UiCtlPanelProc().WithFlags(UI_CTL_PANEL_OUTLINE));
        for (const FrameMsgId change : CHANGES) FrameRegisterMsg(m_frame, change);
        Refresh();
    }

    void OnFrameRect(const FrameMsgRectChanged& rect) override {
        const float middle = FrameConvertPoint(m_frame, rect.size * 0.5f, {}).x;
        if (const bool isLeft = middle < FrameGetScreenSize().x / 2;
            std::exchange(m_isLeft, isLeft) != isLeft)
            FrameInvalidateLayout(m_frame);
    }
    void OnFrameMeasure(Coord2f, Coord2f& desired) override {
        desired = {WIDTH, std::max(ICON_SIZE, FrameMeasure(Child(LABEL), LABEL_SIZE_MAX).y)};
    }
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const auto [width, height] = layout.size;
        const Coord2f label = FrameMeasure(Child(LABEL), LABEL_SIZE_MAX);
        FrameSetPosSize(Child(LABEL), {m_isLeft ? ICON_SIZE + GAP : 0, height - label.y}, label);
        FrameSetPosSize(Child(ICON), {m_isLeft ? 0 : width - ICON_SIZE, height - ICON_SIZE},
                        {ICON_SIZE, ICON_SIZE});
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(LABEL, CTL_TEXTML_NOTIFY_DECODED, [&] { FrameInvalidateLayout(m_frame); });
    }

    void OnMessage(FrameMsg& msg) override {
        if (std::ranges::count(CHANGES, msg.GetId())) Refresh();
    }

private:
    static constexpr FrameMsgId CHANGES[] = {
        &UI_MSG_CHAR_CHALLENGE_ADD,          &UI_MSG_CHAR_CHALLENGE_DESC,
        &UI_MSG_CHAR_CHALLENGE_ACTIVE_CLEAR, &UI_MSG_CHAR_CHALLENGE_ACTIVE_MARKER,
        &UI_MSG_CHAR_CHALLENGE_REMOVE,       &UI_MSG_CHAR_CHALLENGE_ACTIVE,
        &UI_MSG_CHAR_MISSION_OBJECTIVE_ADD,  &UI_MSG_CHAR_MISSION_OBJECTIVE_DONE,
        &UI_MSG_CHAR_MISSION_OBJECTIVE_TEXT};

    // A mission's objectives have priority over quests, even if they are all done.
    void Refresh() {
        const std::span<const CharObjective> objectives = CharCliGetObjectives();
        const CharQuest* quest = objectives.empty() ? CharCliQuestGetActive() : nullptr;
        m_steps.Follow(quest);
        if (quest) return ShowQuest();

        TArray<CodedString> steps;
        for (const CharObjective& objective : objectives)
            if (!(objective.flags & CHAR_OBJECTIVE_DONE) && !objective.text.IsEmpty())
                steps.Add(objective.text);
        if (steps.IsEmpty()) {
            FrameShow(Child(ICON), false);
            return CtlTextMlSetCodedText(Child(LABEL), TextEncodeId(TEXT_ID_EMPTY));
        }
        const MissionClientData& mission = ConstMissionGetClientData(MissionCliGetMissionId());
        Show(TextEncodeId(mission.name), mission.picture, steps);
    }

    void ShowQuest() {
        const CharQuest* quest = CharCliQuestGetActive();
        if (!quest || !CharCliGetObjectives().empty()) return;
        TArray<CodedString> steps;
        for (const QuestStep& step : m_steps.Get())
            if (!step.isDone) steps.Add(CodedString(TextEncodeId(TEXT_ID_LITERAL, TextMarkup(step.text))));
        if (!(quest->flags & CHAR_CHALLENGE_FLAG_DESC_FILLED) || quest->giverMission >= MISSIONS)
            return Show(quest->name.IsEmpty() ? quest->giver : quest->name, 0, steps);
        const MissionClientData& place = ConstMissionGetClientData(quest->giverMission);
        // The place's picture comes with the first step.
        Show(quest->name.IsEmpty() ? TextEncodeId(place.name) : quest->name,
             steps.IsEmpty() ? 0 : place.picture, steps);
    }

    void Show(CodedView title, FileId picture, std::span<const CodedString> steps) {
        steps = steps.first(std::min(steps.size(), STEPS_MAX));
        const auto takeStep = [&]() -> CodedView {
            if (steps.empty()) return TextEncodeId(TEXT_ID_EMPTY);
            const CodedString& step = steps[0];
            steps = steps.subspan(1);
            return step;
        };
        // Without a title the first step takes its place.
        if (title.IsEmpty()) title = takeStep();
        CodedView text = TextEncodeId(TEXT_QUEST_TRACKED, title, takeStep());
        for (const CodedString& step : steps) text = TextEncodeId(TEXT_QUEST_TRACKED_NEXT, text, step);
        CtlTextMlSetCodedText(Child(LABEL), text);

        FrameShow(Child(ICON), true);
        if (!picture) picture = PICTURE_MISSION_NOWHERE.fileId;
        if (std::exchange(m_picture, picture) != picture)
            CtlImgSetTexture(Child(ICON), {UiPictureMaterialCreate(picture), {ICON_SIZE, ICON_SIZE}});
    }

    bool m_isLeft = true;
    FileId m_picture = 0;
    CQuestSteps m_steps{m_frame, [this] { ShowQuest(); }};
};

}  // namespace

constinit const TFrameProc<> QuestTaskTrackerProc = FrameProcOf<CTracker>("QuestTaskTracker");
