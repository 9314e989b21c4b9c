#include "Vq/Ui/Game/Observe/ObAutoPool.h"

#include <algorithm>

#include "Base/Rtl/Random.h"

namespace {

void Shuffle(TArray<uint32_t>& games) {
    const size_t count = games.Count();
    for (size_t i = count; i-- > 0;) std::swap(games[i], games[RandomGetUnsigned() % count]);
}

bool Has(std::span<const uint32_t> games, uint32_t game) { return std::ranges::count(games, game) != 0; }

}  // namespace

void CObAutoPool::Update(std::span<const uint32_t> games) {
    m_fresh.RemoveIf([&](uint32_t game) { return !Has(games, game); });
    for (size_t i = m_used.Count(); i-- > 0;) {
        if (Has(games, m_used[i])) continue;
        m_used.RemoveAt(i);
        if (i < m_cursor) --m_cursor;
    }
    for (const uint32_t game : games)
        if (!Has(m_fresh, game) && !Has(m_used, game)) m_fresh.Add(game);
    Shuffle(m_fresh);
}

uint32_t CObAutoPool::Pick() {
    const auto fresh = std::ranges::find_if(m_fresh, [&](uint32_t game) { return !IsExcluded(game); });
    if (fresh != m_fresh.end()) {
        m_last = *fresh;
        m_fresh.RemoveSwap(static_cast<size_t>(fresh - m_fresh.begin()));
        m_used.Add(m_last);
        return m_last;
    }
    if (m_used.IsEmpty()) return 0;
    const size_t last = m_used.Count() - 1;
    bool mayShuffle = m_cursor < last;
    for (;;) {
        if (m_cursor) {
            --m_cursor;
        } else if (std::exchange(mayShuffle, false)) {
            m_cursor = last;
            Shuffle(m_used);
        }
        const uint32_t game = m_used[m_cursor];
        if (game != m_last && !IsExcluded(game)) return m_last = game;
        if (!m_cursor && !mayShuffle) return 0;
    }
}

bool CObAutoPool::IsExcluded(uint32_t game) const { return Has(m_excluded, game); }
