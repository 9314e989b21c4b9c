// A part of a player's figure: a record of the data file, and the colours in which it is painted.
#pragma once

#include "Vq/Composite/CpsTex.h"
#include "Vq/Composite/Data/CpsData.h"

class CCompositeComponent {
public:
    // Returns whether the part has changed. Keeps the colours.
    bool SetId(uint32_t compositeId);
    uint32_t GetId() const { return m_id; }
    const CpsRecord* GetRecord() const { return CpsDataGetItem(m_id); }

    // Tints for the part's two pictures. Hair counts as dress.
    std::optional<GrColorAdjust> dressTint, skinTint;

    void Blit(const CpsCanvas& canvas, ECompositeComponent component);
    // IsWaiting: whether placeholders were painted. HasArrived: whether all their files have come since.
    bool IsWaiting() const { return !m_awaited.IsEmpty(); }
    bool HasArrived() const;

private:
    HGrTexture Load(const CpsCanvas& canvas, ECpsFile file);

    uint32_t m_id = 0;
    TArray<FileId> m_awaited;
};
