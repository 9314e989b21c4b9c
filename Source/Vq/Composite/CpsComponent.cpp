#include "Vq/Composite/CpsComponent.h"

#include "Base/File/PendingFile.h"
#include "Vq/Composite/CpsCache.h"

bool CCompositeComponent::SetId(uint32_t compositeId) {
    if (compositeId == m_id) return false;
    m_id = compositeId;
    m_awaited.Clear();
    return true;
}

HGrTexture CCompositeComponent::Load(const CpsCanvas& canvas, ECpsFile file) {
    const FileId fileId = GetRecord()->GetFile(canvas.sex, file);
    if (!fileId) return {};
    auto [texture, isPlaceholder] = CpsCacheGetTexture(
        fileId, canvas.resolution == CPS_RESOLUTION_HALF ? CPS_CACHE_HALF : CPS_CACHE_PLACEHOLDER);
    if (isPlaceholder) m_awaited.Add(fileId);
    return std::move(texture);
}

void CCompositeComponent::Blit(const CpsCanvas& canvas, ECompositeComponent component) {
    const CpsRecord& record = *GetRecord();
    m_awaited.Clear();

    // Armour is dyed only where its record allows it, but the body's tints apply everywhere.
    if (const HGrTexture skin = Load(canvas, CPS_FILE_SKIN)) {
        const HGrTexture mask = Load(canvas, CPS_FILE_SKIN_MASK);
        const bool isTinted = !record.IsItem() || mask || record.flags & CPS_RECORD_TINTS_SKIN;
        // The number of blended copies in a frame is limited, and there is nothing below the body itself.
        const bool liesOnSkin = record.IsItem() || component == COMPOSITE_HAIR;
        CpsTexBlit(canvas, COMPOSITE_BLIT_SKIN, component,
                   {skin, mask, isTinted ? skinTint : std::nullopt, liesOnSkin ? uint32_t{GR_BLT_BLEND} : 0});
    }
    if (const HGrTexture dress = Load(canvas, CPS_FILE_DRESS)) {
        const HGrTexture mask = Load(canvas, CPS_FILE_DRESS_MASK);
        CpsTexBlit(canvas, COMPOSITE_BLIT_DRESS, component,
                   {dress, mask, !record.IsItem() || mask ? dressTint : std::nullopt, 0});
    }
}

bool CCompositeComponent::HasArrived() const {
    // Also resumes downloads that were cancelled.
    bool hasArrived = true;
    for (const FileId file : m_awaited) {
        if (FileExists(file)) continue;
        FileRequest(file);
        hasArrived = false;
    }
    return hasArrived;
}
