// The player's quest log, and the objectives of the present mission. Either one quest or the mission is
// active: maps and the compass show its marker.
#pragma once

#include "Base/Rtl/BitArray.h"
#include "Vq/Char/Cli/CharHost.h"
#include "Vq/Char/Cli/CharRecords.h"
#include "Vq/Protocol/CharQuestMsg.h"

class CCharQuests {
public:
    explicit CCharQuests(ICharHost& host) : m_host(host) {}
    void Listen(CMsgChannel& channel);
    // Keeps which quests are finished.
    void Reset();
    void ClearObjectives() { m_objectives.Clear(); }

    // Records are valid until the next message.
    std::span<const CharQuest> GetAll() const { return m_quests.GetAll(); }
    const CharQuest* Find(uint32_t quest) const { return m_quests.Find(quest); }
    const CharQuest* GetActive() const { return m_active ? Find(*m_active) : nullptr; }
    const CBitArray& GetFinished() const { return m_finished; }
    std::span<const CharObjective> GetObjectives() const { return m_objectives.GetAll(); }

    // These do nothing if the quest has left the log.
    void Abandon(uint32_t quest);
    void RequestDescription(uint32_t quest);
    void SetActive(uint32_t quest);
    void SetMissionActive();

private:
    void OnTake(const CharMsgQuestTake& message);
    void OnAdd(const CharMsgQuestAdd& message);
    void OnFinish(const CharMsgQuestFinish& message);
    void OnFinished(const CharMsgQuestsFinished& message);
    void OnDescribe(const CharMsgQuestDescribe& message);
    void OnObjectives(const CharMsgQuestObjectives& message);
    void OnReturn(const CharMsgQuestReturn& message);
    void OnMoveMarker(const CharMsgQuestMoveMarker& message);
    void OnRemove(const CharMsgQuestRemove& message);
    void OnActive(const CharMsgQuestActive& message);
    void OnObjectiveAdd(const CharMsgObjectiveAdd& message);
    void OnObjectiveDone(const CharMsgObjectiveDone& message);
    void OnObjectiveText(const CharMsgObjectiveText& message);

    CharQuest& Put(uint32_t id, const CharMsgQuestTitles& titles, const CharMsgQuestMarker& marker);
    CharQuest* FindForServer(uint32_t id);
    CharQuest* MoveMarker(uint32_t id, const CharMsgQuestMarker& marker);
    void Choose(std::optional<uint32_t> quest, bool isAnswered);

    ICharHost& m_host;
    TSortedArray<CharQuest, &CharQuest::id, CHAR_QUESTS> m_quests;
    std::optional<uint32_t> m_active;
    // The chosen quest for which an answer is still due, and quests chosen earlier whose answers are
    // outdated.
    std::optional<uint32_t> m_awaited;
    TArray<uint32_t> m_outdated;
    CBitArray m_finished;
    TSortedArray<CharObjective, &CharObjective::id, 256> m_objectives;
};
