#include "Platform/Direct3d/Soft/SoftImage.h"

void SoftPlane::RepeatEdges() const {
    for (uint32_t y = 0; y < size.y; ++y) GetRow(y)[size.x] = GetRow(y)[0];
    std::copy_n(GetRow(0), size.x + 1, GetRow(size.y));
}

CSoftImage::CSoftImage(Coord2u size, uint32_t levels, bool isCube, ESoftTexel kind)
    : m_size(size), m_levels(levels), m_isCube(isCube), m_kind(kind) {
    ASSERT(levels && levels <= SOFT_LEVELS_MAX);
    for (uint32_t level = 0; level < levels; ++level) {
        const auto [width, height] = SoftGetLevelSize(size, level);
        m_levelStarts[level] = m_faceStride;
        m_faceStride += static_cast<int32_t>(SoftGetPitch(width) * (height + 1));
    }
    const size_t texels = static_cast<size_t>(m_faceStride) * (isCube ? SOFT_CUBE_FACES : 1);
    m_lines.SetCountRaw(texels * sizeof(uint32_t) / sizeof(CacheLine));
}

void CSoftImage::FillWithZeros(uint32_t part, uint32_t parts) {
    const size_t lines = m_lines.Count();
    std::fill(m_lines.data() + lines * part / parts, m_lines.data() + lines * (part + 1) / parts,
              CacheLine{});
}

SoftPlane CSoftImage::GetPlane(uint32_t level, uint32_t face) {
    const Coord2u size = SoftGetLevelSize(m_size, level);
    uint32_t* texels = reinterpret_cast<uint32_t*>(m_lines.data());
    return {texels + m_levelStarts[level] + face * static_cast<size_t>(m_faceStride), SoftGetPitch(size.x),
            size, m_kind};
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
