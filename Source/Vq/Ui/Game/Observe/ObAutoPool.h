// Chooses the next match for a client that watches by itself: each match once, in a random order, and then
// all again. On the interactive thread.
//
//     pool.Update(keysOfOpenGroups);
//     pool.SetExcluded(keysOfClosedGroups);
//     if (const uint32_t game = pool.Pick()) MissionCliObserveGame(game);
#pragma once

#include "Base/Rtl/Array.h"

class CObAutoPool {
public:
    // Sets the matches to choose from. Those that are known already keep their turn.
    void Update(std::span<const uint32_t> games);
    // Excluded matches aren't picked, but keep their turn.
    void SetExcluded(std::span<const uint32_t> games) { m_excluded.Assign(games); }
    // Never picks the same match twice in a row. Returns 0 if there is no other.
    uint32_t Pick();

private:
    bool IsExcluded(uint32_t game) const;

    TArray<uint32_t> m_fresh, m_used;  // not picked yet, and already picked
    TArray<uint32_t> m_excluded;
    size_t m_cursor = 0;  // the entry of m_used after the next one
    uint32_t m_last = 0;
};
