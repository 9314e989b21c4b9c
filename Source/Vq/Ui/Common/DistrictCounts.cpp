#include "Vq/Ui/Common/DistrictCounts.h"

#include <map>

#include "Base/Rtl/Time.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Ui/Msg/UiMsgRoot.h"

namespace {

constexpr uint32_t CURRENT_MS = 31'000, KEPT_MS = 301'000;

struct Query {
    std::array<uint32_t, NET_LANGUAGES> counts = {};
    std::optional<uint32_t> answerMs;
    bool isPending = false;

    bool IsYoungerThan(uint32_t ms) const { return answerMs && TimeGetMs() - *answerMs < ms; }
};

std::map<std::pair<uint32_t, int32_t>, Query> s_queries;  // by mission and territory

void OnAnswer(const NetDistrictCounts& answer) {
    const auto found = s_queries.find({answer.mission, answer.key});
    if (!answer.result && found != s_queries.end()) {
        Query& query = found->second = {.answerMs = TimeGetMs()};
        std::ranges::transform(answer.counts, query.counts.begin(),
                               [](uint32_t count) { return std::min(count, DISTRICT_COUNT_MAX); });
        return FrameBroadcastMsg(UI_MSG_DISTRICT_COUNTS, {answer.mission, answer.key});
    }
    if (!answer.result) return;

    // A failure needn't name its request, so every pending one ends.
    TArray<UiDistrictCounts> failed;
    for (auto& [key, query] : s_queries)
        if (std::exchange(query.isPending, false)) failed.Add({key.first, key.second, true});
    std::erase_if(s_queries, [](const auto& entry) { return !entry.second.answerMs; });
    for (const UiDistrictCounts& each : failed) FrameBroadcastMsg(UI_MSG_DISTRICT_COUNTS, each);
}

}  // namespace

CDistrictCounts::CDistrictCounts() : m_onAnswer(EventRegister(NET_EVENT_DISTRICT_COUNTS, OnAnswer)) {}
CDistrictCounts::~CDistrictCounts() { DistrictCountsClear(); }

EDistrictCounts DistrictCountsGetState(uint32_t mission, int32_t territory) {
    const auto found = s_queries.find({mission, territory});
    if (found == s_queries.end()) return DISTRICT_COUNTS_UNKNOWN;
    const Query& query = found->second;
    return !query.answerMs || query.IsYoungerThan(CURRENT_MS) ? DISTRICT_COUNTS_CURRENT
                                                              : DISTRICT_COUNTS_EXPIRED;
}

std::optional<uint32_t> DistrictCountsGet(uint32_t mission, int32_t territory, uint32_t language) {
    const auto found = s_queries.find({mission, territory});
    if (found == s_queries.end() || !found->second.answerMs) return {};
    return language < NET_LANGUAGES ? found->second.counts[language] : 0;
}

void DistrictCountsRequest(uint32_t mission, int32_t territory) {
    Query& query = s_queries[{mission, territory}];
    if (query.isPending || query.IsYoungerThan(CURRENT_MS)) return;
    if (!NetGameClientIsLoggedIn()) NetGameClientLogin();
    query.isPending = true;
    NetGameClientQueryDistrictCounts(MissionCliGetMissionTypeGroup(mission, false), mission, territory);
}

void DistrictCountsClear() { s_queries.clear(); }

void DistrictCountsPurge() {
    std::erase_if(s_queries, [](const auto& entry) { return !entry.second.IsYoungerThan(KEPT_MS); });
}
