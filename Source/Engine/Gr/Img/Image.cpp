#include "Engine/Gr/Img/Image.h"

#include "Base/Rtl/Math.h"

namespace {

// Levels and faces start on a whole vector register.
constexpr uint64_t ALIGNMENT = 16;

}  // namespace

uint32_t ImgCalcLevelCount(Coord2u dims) {
    ASSERT(dims.x && dims.y);
    const uint32_t side = std::max(dims.x, dims.y);
    const uint32_t top = MathHighBitPos(side);
    const bool roundsUp = top && side >> (top - 1) & 1;
    return top + 1 + roundsUp;
}

uint32_t ImgCalcStride(EGrFormat format, uint32_t width) {
    const Coord2u block = ImgFmtGetBlockDims(format);
    return MathNextMultiplePow2(width, block.x) * block.y * ImgFmtGetBits(format) / 8;
}

uint64_t ImgCalcLevelSize(EGrFormat format, Coord2u dims, uint32_t level) {
    const Coord2u block = ImgFmtGetBlockDims(format);
    const Coord2u size = ImgCalcLevelDims(dims, level);
    const uint64_t width = MathNextMultiplePow2<uint64_t>(size.x, block.x);
    const uint64_t height = MathNextMultiplePow2<uint64_t>(size.y, block.y);
    return width * height * ImgFmtGetBits(format) / 8;
}

CImage::CImage(EGrFormat format, Coord2u dims, uint32_t levels, uint32_t faces)
    : m_format(format), m_faces(faces), m_dims(dims) {
    ASSERT(faces && !(faces > 1 && ImgFmtClassify(format) & IMG_FMT_PALETTED));
    if (ImgFmtClassify(format) & IMG_FMT_PALETTED) m_palette = std::make_unique<ImgPalette>();
    Resize(dims, levels);
}

void CImage::SetLevels(Coord2u dims, uint32_t levels) {
    ASSERT(m_data && m_faces == 1);
    const uint32_t before = m_levels;
    const Coord2u dimsBefore = m_dims;
    Resize(dims, levels);
    ASSERT(m_levels >= before ? GetDims(m_levels - before) == dimsBefore
                              : ImgCalcLevelDims(dimsBefore, before - m_levels) == m_dims);
}

void CImage::Resize(Coord2u dims, uint32_t levels) {
    ASSERT(ImgDimsAreValid(dims));
    const uint32_t full = ImgCalcLevelCount(dims);
    m_dims = dims;
    m_levels = levels && levels < full ? levels : full;
    // The smallest level comes first, so a chain that gains or loses its largest ones keeps the others in
    // place.
    const uint64_t bytes =
        CalcOffset(0) + MathNextMultiplePow2(ImgCalcLevelSize(m_format, dims, 0), ALIGNMENT);
    void* data = std::realloc(m_data.get(), bytes * m_faces);
    ASSERT(data);
    [[maybe_unused]] auto* old = m_data.release();
    m_data.reset(static_cast<std::byte*>(data));
    m_faceBytes = bytes;
}

uint64_t CImage::CalcOffset(uint32_t level) const {
    uint64_t offset = 0;
    for (uint32_t smaller = m_levels; --smaller > level;)
        offset += MathNextMultiplePow2(ImgCalcLevelSize(m_format, m_dims, smaller), ALIGNMENT);
    return offset;
}

std::span<const std::byte> CImage::GetBits(uint32_t level, uint32_t face) const {
    ASSERT(level < m_levels && face < m_faces);
    return {m_data.get() + m_faceBytes * face + CalcOffset(level), ImgCalcLevelSize(m_format, m_dims, level)};
}

std::span<std::byte> CImage::GetBits(uint32_t level, uint32_t face) {
    const auto bits = std::as_const(*this).GetBits(level, face);
    return {const_cast<std::byte*>(bits.data()), bits.size()};
}

ImgView CImage::GetView(uint32_t face) {
    ImgView view;
    view.format = m_format;
    view.levels = m_levels;
    view.dims = m_dims;
    view.palette = m_palette.get();
    for (uint32_t level = 0; level < m_levels; ++level) {
        view.bits[level] = GetBits(level, face).data();
        view.strides[level] = ImgCalcStride(m_format, GetDims(level).x);
    }
    return view;
}

ImgConstView CImage::GetView(uint32_t face) const { return const_cast<CImage*>(this)->GetView(face); }
