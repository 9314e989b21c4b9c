#include "Vq/Ui/Game/Quest/QuestSteps.h"

#include "Base/Rtl/Str.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Char/Cli/CharRecords.h"
#include "Vq/Protocol/CharQuestMsg.h"

TArray<QuestStep> QuestCutSteps(std::u16string_view objectives) {
    constexpr std::pair<std::u16string_view, bool> tags[] = {{u"{s}", false}, {u"{sc}", true}};
    TArray<QuestStep> steps;
    while (!objectives.empty()) {
        bool isDone = false;
        for (const auto& [tag, meansDone] : tags)
            if (!StrCmpI(objectives.substr(0, tag.size()), tag)) {
                isDone = meansDone;
                objectives.remove_prefix(tag.size());
                break;
            }
        if (objectives.empty()) break;
        const size_t length = std::min(objectives.find(u'{', 1), objectives.size());
        steps.Add({std::u16string(objectives.substr(0, length)), isDone});
        objectives.remove_prefix(length);
    }
    return steps;
}

void CQuestSteps::Follow(const CharQuest* quest) {
    const std::optional<uint32_t> id = quest ? std::optional(quest->id) : std::nullopt;
    // Clears the last quest's text, which would stay until the new one is decoded.
    if (std::exchange(m_quest, id) != id) m_objectives.SetPlain({});
    if (!quest) return;
    if (quest->flags & CHAR_CHALLENGE_FLAG_DESC_FILLED) {
        m_asked.reset();
        return m_objectives.SetCoded(quest->objectives);
    }
    if (std::exchange(m_asked, id) != id) CharCliQuestRequestDescription(quest->id);
}
