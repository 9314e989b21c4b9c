#include "Vq/Char/Cli/CharQuests.h"

void CCharQuests::Listen(CMsgChannel& channel) {
    using Self = CCharQuests;
    channel.Register(
        MsgHandlers<&Self::OnTake, &Self::OnAdd, &Self::OnFinish, &Self::OnFinished, &Self::OnDescribe,
                    &Self::OnObjectives, &Self::OnReturn, &Self::OnMoveMarker, &Self::OnRemove,
                    &Self::OnActive, &Self::OnObjectiveAdd, &Self::OnObjectiveDone, &Self::OnObjectiveText>(),
        *this);
}

void CCharQuests::Reset() {
    m_quests.Clear();
    m_active.reset();
    m_awaited.reset();
    m_outdated.Clear();
    ClearObjectives();
}

void CCharQuests::Abandon(uint32_t quest) {
    if (Find(quest)) MsgConnSend(m_host.GetConn(), CharMsgQuestAbandon{quest});
}

void CCharQuests::RequestDescription(uint32_t quest) {
    if (Find(quest)) MsgConnSend(m_host.GetConn(), CharMsgQuestAskDescription{quest});
}

void CCharQuests::SetActive(uint32_t id) {
    const CharQuest* quest = Find(id);
    if (!quest) return;
    const bool isUnmarked = !quest->marker;
    Choose(id, isUnmarked);
    if (!isUnmarked) FrameBroadcastMsg(UI_MSG_CHAR_CHALLENGE_ACTIVE_MARKER, quest);
    MsgConnSend(m_host.GetConn(), CharMsgQuestChoose{id, isUnmarked});
}

void CCharQuests::SetMissionActive() {
    Choose({}, false);
    FrameBroadcastMsg(UI_MSG_CHAR_CHALLENGE_ACTIVE_CLEAR);
    MsgConnSend(m_host.GetConn(), CharMsgQuestChooseMission{});
}

void CCharQuests::Choose(std::optional<uint32_t> quest, bool isAnswered) {
    m_active = quest;
    if (const auto before = std::exchange(m_awaited, isAnswered ? quest : std::nullopt))
        m_outdated.Add(*before);
}

// FindOrAdd can't fail: the table has room for every id that a message can contain.
CharQuest& CCharQuests::Put(uint32_t id, const CharMsgQuestTitles& titles, const CharMsgQuestMarker& marker) {
    CharQuest& quest = *m_quests.FindOrAdd(id);
    quest.group = GameMsgGetCoded(titles.group);
    quest.name = GameMsgGetCoded(titles.name);
    quest.giver = GameMsgGetCoded(titles.giver);
    quest.giverMission = titles.giverMission;
    return *MoveMarker(id, marker);
}

CharQuest* CCharQuests::FindForServer(uint32_t id) {
    CharQuest* quest = m_quests.Find(id);
    if (!quest) CharRefuse("Quest %u isn't in the log", id);
    return quest;
}

CharQuest* CCharQuests::MoveMarker(uint32_t id, const CharMsgQuestMarker& marker) {
    CharQuest* quest = FindForServer(id);
    if (!quest) return nullptr;
    quest->marker = marker.place.Get();
    quest->markerMission = marker.mission;
    return quest;
}

void CCharQuests::OnTake(const CharMsgQuestTake& message) {
    const bool isNew = !Find(message.quest);
    CharQuest& quest = Put(message.quest, message.titles, message.marker);
    if (isNew) quest.flags = message.flags;
    m_active = quest.id;
    // The log keeps the old flags, but the broadcast has the new ones.
    CharQuest told = quest;
    told.flags = message.flags;
    FrameBroadcastMsg(UI_MSG_CHAR_CHALLENGE_ADD, &told);
}

void CCharQuests::OnAdd(const CharMsgQuestAdd& message) {
    CharQuest& quest = Put(message.quest, message.titles, {GAME_MSG_NOWHERE, MISSIONS});
    quest.flags = message.flags;
    FrameBroadcastMsg(UI_MSG_CHAR_CHALLENGE_ADD, &quest);
}

void CCharQuests::OnFinish(const CharMsgQuestFinish& message) {
    m_finished.Set(message.quest);
    OnRemove({message.quest});
}

void CCharQuests::OnFinished(const CharMsgQuestsFinished& message) {
    m_finished.SetBytes(std::as_bytes(std::span(message.words)));
}

void CCharQuests::OnDescribe(const CharMsgQuestDescribe& message) {
    CharQuest* quest = FindForServer(message.quest);
    if (!quest) return;
    quest->flags |= CHAR_CHALLENGE_FLAG_DESC_FILLED;
    quest->description = GameMsgGetCoded(message.description);
    OnObjectives({message.quest, message.objectives});
}

void CCharQuests::OnObjectives(const CharMsgQuestObjectives& message) {
    CharQuest* quest = FindForServer(message.quest);
    if (!quest || !(quest->flags & CHAR_CHALLENGE_FLAG_DESC_FILLED)) return;
    quest->objectives = GameMsgGetCoded(message.objectives);
    FrameBroadcastMsg(UI_MSG_CHAR_CHALLENGE_DESC, quest);
}

void CCharQuests::OnReturn(const CharMsgQuestReturn& message) {
    CharQuest* quest = MoveMarker(message.quest, message.marker);
    if (!quest) return;
    quest->flags |= CHAR_CHALLENGE_FLAG_RETURN;
    FrameBroadcastMsg(UI_MSG_CHAR_CHALLENGE_MARKER, quest);
}

void CCharQuests::OnMoveMarker(const CharMsgQuestMoveMarker& message) {
    const CharQuest* quest = MoveMarker(message.quest, message.marker);
    if (quest && quest->id == m_active) FrameBroadcastMsg(UI_MSG_CHAR_CHALLENGE_ACTIVE_MARKER, quest);
}

void CCharQuests::OnRemove(const CharMsgQuestRemove& message) {
    m_quests.Remove(message.quest);
    if (m_active == *message.quest) m_active.reset();
    FrameBroadcastMsg(UI_MSG_CHAR_CHALLENGE_REMOVE, message.quest);
}

void CCharQuests::OnActive(const CharMsgQuestActive& message) {
    const CharQuest* quest = MoveMarker(message.quest, message.marker);
    if (!quest) return;
    // Answers come in order. If the player has chosen another quest since, this one is outdated.
    if (const auto old = std::ranges::find(m_outdated, quest->id); old != m_outdated.end())
        return m_outdated.RemoveAt(0, static_cast<size_t>(old - m_outdated.begin()) + 1);
    if (m_awaited == quest->id) {
        m_awaited.reset();
        m_outdated.Clear();
    }
    m_active = quest->id;
    FrameBroadcastMsg(UI_MSG_CHAR_CHALLENGE_ACTIVE, quest);
}

void CCharQuests::OnObjectiveAdd(const CharMsgObjectiveAdd& message) {
    if (const CharObjective* objective =
            m_objectives.Add({message.id, message.flags, CodedString(GameMsgGetCoded(message.text))}))
        FrameBroadcastMsg(UI_MSG_CHAR_MISSION_OBJECTIVE_ADD, objective);
}

void CCharQuests::OnObjectiveDone(const CharMsgObjectiveDone& message) {
    CharObjective* objective = m_objectives.Find(message.id);
    if (!objective) return;
    objective->flags |= CHAR_OBJECTIVE_DONE;
    FrameBroadcastMsg(UI_MSG_CHAR_MISSION_OBJECTIVE_DONE, message.id);
}

void CCharQuests::OnObjectiveText(const CharMsgObjectiveText& message) {
    CharObjective* objective = m_objectives.Find(message.id);
    if (!objective) return;
    objective->text = GameMsgGetCoded(message.text);
    FrameBroadcastMsg(UI_MSG_CHAR_MISSION_OBJECTIVE_TEXT, message.id);
}
