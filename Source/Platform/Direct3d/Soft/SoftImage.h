// The texels of a texture or render target, with all levels and faces.
#pragma once

#include <array>
#include <memory>
#include <optional>

#include "Base/Rtl/Array.h"
#include "Platform/Direct3d/Soft/SoftRows.h"

constexpr uint32_t SOFT_CUBE_FACES = 6;

class CSoftImage {
public:
    // The texels are uninitialised.
    CSoftImage(Coord2u size, uint32_t levels, bool isCube, ESoftTexel kind);
    // A read-only image whose rows are decoded when they are needed.
    CSoftImage(Coord2u size, uint32_t levels, ESoftTexel kind, CSoftRows::Decode decode);
    // Fills one of `parts` equal parts.
    void FillWithZeros(uint32_t part, uint32_t parts);

    SoftPlane GetPlane(uint32_t level, uint32_t face);

    Coord2u GetSize() const { return m_size; }
    uint32_t GetLevels() const { return m_levels; }
    bool IsCube() const { return m_isCube; }
    ESoftTexel GetKind() const { return m_kind; }
    // Sets the colour that GetSolidColor returns, if all texels are equal. Call it again after a change of
    // the texels.
    void FindSolidColor();
    std::optional<uint32_t> GetSolidColor() const { return m_solidColor; }
    const uint32_t* GetTexels() const { return m_rows ? m_rows->GetTexels() : m_lines.data()->texels; }
    // In texels: the start of each level within a face, and the distance between faces.
    const std::array<int32_t, SOFT_LEVELS_MAX>& GetLevelStarts() const { return m_levelStarts; }
    int32_t GetFaceStride() const { return m_faceStride; }

    bool IsDecodedInParts() const { return m_rows != nullptr; }
    // Whether samplers must call NeedRows or NeedAllRows before reading.
    bool MissesRows() const { return m_rows && m_rows->AreMissing(); }
    // Decodes the rows that a filter reads between `top` and `bottom`, where 1 is the full height.
    void NeedRows(uint32_t level, float top, float bottom) const;
    void NeedAllRows() const;

private:
    struct alignas(64) CacheLine {
        uint32_t texels[16];
    };

    void PlaceLevels();
    SoftPlane GetPlane(uint32_t* texels, uint32_t level, uint32_t face) const;

    Coord2u m_size;
    uint32_t m_levels;
    bool m_isCube;
    ESoftTexel m_kind;
    std::array<int32_t, SOFT_LEVELS_MAX> m_levelStarts = {};
    int32_t m_faceStride = 0;
    std::optional<uint32_t> m_solidColor;
    TArray<CacheLine> m_lines;
    std::shared_ptr<CSoftRows> m_rows;  // replaces m_lines in images that are decoded in parts
};

// A plane, with the image that owns its texels.
struct SoftTarget {
    std::shared_ptr<CSoftImage> image;
    SoftPlane plane;
};
