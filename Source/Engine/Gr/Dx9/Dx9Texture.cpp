#include "Engine/Gr/Dx9/Dx9Texture.h"

#include <algorithm>

namespace {

constexpr size_t LOSSES_MAX = 4;  // in one frame
constexpr uint32_t CALM_FRAMES = 600;
constexpr uint64_t HEADROOM_BYTES = 1 << 20;

// The textures that have lost least come first, and of these the farthest.
bool LosesBefore(const Dx9Texture* a, const Dx9Texture* b) {
    return a->skippedLevels != b->skippedLevels ? a->skippedLevels < b->skippedLevels
                                                : a->nearestUse > b->nearestUse;
}

bool CanLose(const Dx9Texture* texture) {
    const DdiTextureInfo& info = texture->info;
    return texture->object && !(info.flags & GR_TEXTURE_NO_MIPS) &&
           texture->skippedLevels < DrvGetSkippedLevels(info, std::numeric_limits<uint32_t>::max());
}

}  // namespace

void CDx9TextureBudget::Keep(std::span<Dx9Texture*> used, uint64_t screenBytes, uint64_t totalBytes) {
    // No loss of detail would be enough.
    if (screenBytes >= m_bytes * 7 / 8) return;
    if (totalBytes > m_bytes) {
        m_framesWithin = 0;
        Reduce(used, totalBytes);
    } else if (m_framesWithin < CALM_FRAMES) {
        ++m_framesWithin;
    } else {
        Restore(used, totalBytes);
    }
}

void CDx9TextureBudget::Reduce(std::span<Dx9Texture*> used, uint64_t totalBytes) const {
    const std::span able(used.begin(), std::partition(used.begin(), used.end(), CanLose));
    std::ranges::sort(able, LosesBefore);
    for (Dx9Texture* texture : able.first(std::min(able.size(), LOSSES_MAX))) {
        if (totalBytes <= m_bytes) break;
        const uint64_t before = texture->GetBytes();
        texture->SetDetail(texture->skippedLevels + 1);
        totalBytes -= before - texture->GetBytes();
    }
}

void CDx9TextureBudget::Restore(std::span<Dx9Texture*> used, uint64_t totalBytes) const {
    Dx9Texture* next = nullptr;
    for (Dx9Texture* texture : used)
        if (texture->skippedLevels && (!next || LosesBefore(next, texture))) next = texture;
    if (!next) return;
    const uint64_t growth = DrvGetTextureBytes(next->info, next->skippedLevels - 1) - next->GetBytes();
    if (totalBytes + growth + HEADROOM_BYTES < m_bytes) next->SetDetail(next->skippedLevels - 1);
}
