// Which match a client that watches by itself is to see next: each once, in a random order, and then again.
// On the interactive thread.
//
//     pool.Update(keysOfOpenGroups);
//     pool.SetExcluded(keysOfClosedGroups);
//     if (const uint32_t game = pool.Pick()) MissionCliObserveGame(game);
#pragma once

#include "Base/Rtl/Array.h"

class CObAutoPool {
public:
    // Those that were known keep their turn.
    void Update(std::span<const uint32_t> games);
    // They keep theirs too, but aren't picked.
    void SetExcluded(std::span<const uint32_t> games) { m_excluded.Assign(games); }
    // Never the same twice in a row, and 0 when there is no other.
    uint32_t Pick();

private:
    bool IsExcluded(uint32_t game) const;

    TArray<uint32_t> m_fresh, m_used;  // not picked yet, and picked
    TArray<uint32_t> m_excluded;
    size_t m_cursor = 0;  // The next of the used is the one before it.
    uint32_t m_last = 0;
};
