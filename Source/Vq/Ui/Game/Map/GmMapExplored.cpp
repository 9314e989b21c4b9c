#include "Vq/Ui/Game/Map/GmMapExplored.h"

#include <algorithm>
#include <bit>

#include "Vq/Char/Cli/CharCli.h"

TRect<uint32_t> CGmMapExplored::Update() {
    const Coord2u dims = CharCliGetExploredDims();
    const std::span<const uint32_t> words = CharCliGetExploredBits();
    TRect<uint32_t> changed = {~0u, ~0u, 0, 0};
    if (dims == m_dims)
        for (uint32_t i = 0; i < words.size(); ++i) {
            const uint32_t difference = words[i] ^ m_words[i];
            if (!difference) continue;
            const uint32_t x = i * 32 % dims.x, y = i * 32 / dims.x;
            changed = MathRectUnion(
                changed, {x + std::countr_zero(difference), y, x + 32 - std::countl_zero(difference), y + 1});
        }
    else
        changed = {0, 0, std::max(dims.x, m_dims.x), std::max(dims.y, m_dims.y)};
    m_dims = dims;
    m_words.Assign(words);
    return changed;
}

uint32_t CGmMapExplored::CountAround(Coord2u cell) const {
    const auto [x, y] = cell;
    // At the edge x - 1 wraps round to a number that is too large, so IsExplored says no.
    return IsExplored(x - 1, y - 1) + IsExplored(x, y - 1) + IsExplored(x - 1, y) + IsExplored(x, y);
}
