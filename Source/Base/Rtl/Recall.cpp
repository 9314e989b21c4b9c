#include "Base/Rtl/Recall.h"

#include <utility>

static thread_local IRecall* t_recall;

CRecallScope::CRecallScope(IRecall* recall) : m_previous(std::exchange(t_recall, recall)) {}
CRecallScope::~CRecallScope() { t_recall = m_previous; }

void RecallBytes(std::span<std::byte> answer) {
    if (t_recall) t_recall->Recall(answer);
}

void RecallFail(std::string reason) {
    if (t_recall) t_recall->Fail(std::move(reason));
}
