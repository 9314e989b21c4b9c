// The steps of a quest, as its objectives tell them. On the interactive thread.
//
//     CQuestSteps m_steps{m_frame, [this] { Show(); }};                                             a member
//     m_steps.Follow(quest);                                     at first, and whenever the quest has changed
//     for (const QuestStep& step : m_steps.Get()) ...
#pragma once

#include "Engine/Frame/FrameText.h"

struct CharQuest;

struct QuestStep {
    std::u16string text;  // markup
    bool isDone;
};
// Each follows a tag: {s}, or {sc} when it is done.
TArray<QuestStep> QuestCutSteps(std::u16string_view objectives);

class CQuestSteps {
public:
    // `onChange` comes when Get has another answer.
    CQuestSteps(FrameId frame, std::function<void()> onChange)
        : m_objectives(frame, std::move(onChange), nullptr, TEXT_FORM_MARKUP) {}

    // Of no quest there are none. Asks the server for what it hasn't told yet.
    void Follow(const CharQuest* quest);
    TArray<QuestStep> Get() const { return QuestCutSteps(m_objectives.Get()); }

private:
    std::optional<uint32_t> m_quest, m_asked;
    CFrameText m_objectives;
};
