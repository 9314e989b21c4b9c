#include "Platform/Direct3d/Soft/SoftImage.h"

#include <cmath>

CSoftImage::CSoftImage(Coord2u size, uint32_t levels, bool isCube, ESoftTexel kind)
    : m_size(size), m_levels(levels), m_isCube(isCube), m_kind(kind) {
    PlaceLevels();
    const size_t texels = static_cast<size_t>(m_faceStride) * (isCube ? SOFT_CUBE_FACES : 1);
    m_lines.SetCountRaw(texels * sizeof(uint32_t) / sizeof(CacheLine));
}

CSoftImage::CSoftImage(Coord2u size, uint32_t levels, ESoftTexel kind, CSoftRows::Decode decode)
    : m_size(size), m_levels(levels), m_isCube(false), m_kind(kind) {
    PlaceLevels();
    m_rows = std::make_shared<CSoftRows>(m_faceStride, size.y, levels, std::move(decode));
}

void CSoftImage::PlaceLevels() {
    ASSERT(m_levels && m_levels <= SOFT_LEVELS_MAX);
    for (uint32_t level = 0; level < m_levels; ++level) {
        const auto [width, height] = SoftGetLevelSize(m_size, level);
        m_levelStarts[level] = m_faceStride;
        m_faceStride += static_cast<int32_t>(SoftGetPitch(width) * (height + 1));
    }
}

void CSoftImage::FillWithZeros(uint32_t part, uint32_t parts) {
    const size_t lines = m_lines.Count();
    std::fill(m_lines.data() + lines * part / parts, m_lines.data() + lines * (part + 1) / parts,
              CacheLine{});
}

SoftPlane CSoftImage::GetPlane(uint32_t level, uint32_t face) {
    ASSERT(!m_rows);
    return GetPlane(m_lines.data()->texels, level, face);
}

SoftPlane CSoftImage::GetPlane(uint32_t* texels, uint32_t level, uint32_t face) const {
    const Coord2u size = SoftGetLevelSize(m_size, level);
    return {texels + m_levelStarts[level] + face * static_cast<size_t>(m_faceStride), SoftGetPitch(size.x),
            size, m_kind};
}

void CSoftImage::NeedRows(uint32_t level, float top, float bottom) const {
    const SoftPlane plane = GetPlane(m_rows->GetTexels(), level, 0);
    const auto height = static_cast<int32_t>(plane.size.y);
    // Includes the neighbouring rows that a filter mixes.
    const auto first = static_cast<int32_t>(std::floor(top * static_cast<float>(height) - 1)),
               last = static_cast<int32_t>(std::floor(bottom * static_cast<float>(height) + 1));
    if (last - first >= height) return m_rows->Need(level, plane, 0, plane.size.y - 1);
    // Wraps around: the last row is above the first one.
    const auto wrap = [&](int32_t row) { return static_cast<uint32_t>((row % height + height) % height); };
    if (wrap(first) <= wrap(last)) return m_rows->Need(level, plane, wrap(first), wrap(last));
    m_rows->Need(level, plane, wrap(first), plane.size.y - 1);
    m_rows->Need(level, plane, 0, wrap(last));
}

void CSoftImage::NeedAllRows() const {
    for (uint32_t level = 0; level < m_levels; ++level) NeedRows(level, 0, 1);
}

void CSoftImage::FindSolidColor() {
    m_solidColor.reset();
    const uint32_t color = *GetTexels();
    for (uint32_t face = 0; face < (m_isCube ? SOFT_CUBE_FACES : 1); ++face) {
        for (uint32_t level = 0; level < m_levels; ++level) {
            const SoftPlane plane = GetPlane(level, face);
            for (uint32_t y = 0; y < plane.size.y; ++y)
                if (std::ranges::any_of(std::span(plane.GetRow(y), plane.size.x),
                                        [&](uint32_t texel) { return texel != color; }))
                    return;
        }
    }
    m_solidColor = color;
}
