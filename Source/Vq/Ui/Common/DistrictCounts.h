// How many districts a map has in a territory, by language. The server is asked at most twice a minute, and
// UI_MSG_DISTRICT_COUNTS tells of each answer or failure. On the interactive thread.
//
//     if (DistrictCountsGetState(mission, territory) != DISTRICT_COUNTS_CURRENT) DistrictCountsRequest(mission, territory);
#pragma once

#include "Vq/Net/Cli/NetEvents.h"

// Holds the counts for the functions below. Must be made in the thread's event context.
class CDistrictCounts {
public:
    CDistrictCounts();
    ~CDistrictCounts();

private:
    EventHandler m_onAnswer;
};

constexpr uint32_t DISTRICT_COUNT_MAX = 0xFFF;

enum EDistrictCounts {
    DISTRICT_COUNTS_UNKNOWN,
    DISTRICT_COUNTS_CURRENT,  // or asked for the first time
    DISTRICT_COUNTS_EXPIRED,
};
EDistrictCounts DistrictCountsGetState(uint32_t mission, int32_t territory);
// Nothing until the server has answered once.
std::optional<uint32_t> DistrictCountsGet(uint32_t mission, int32_t territory, uint32_t language);
void DistrictCountsRequest(uint32_t mission, int32_t territory);

void DistrictCountsClear();
// Forgets counts that are five minutes old, and requests without an answer.
void DistrictCountsPurge();
