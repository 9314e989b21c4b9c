// The steps of a quest, cut from the text of its objectives. On the interactive thread.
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
// Each step begins with a tag: {s}, or {sc} if it is done.
TArray<QuestStep> QuestCutSteps(std::u16string_view objectives);

class CQuestSteps {
public:
    // `onChange` is called when the result of Get has changed.
    CQuestSteps(FrameId frame, std::function<void()> onChange)
        : m_objectives(frame, std::move(onChange), nullptr, TEXT_FORM_MARKUP) {}

    // Null has no steps. Asks the server for objectives that it hasn't sent yet.
    void Follow(const CharQuest* quest);
    TArray<QuestStep> Get() const { return QuestCutSteps(m_objectives.Get()); }

private:
    std::optional<uint32_t> m_quest, m_asked;
    CFrameText m_objectives;
};
