#include "Engine/Gr/Texture/GrTextureData.h"

#include <algorithm>

#include "Base/Rtl/Log.h"
#include "Base/Rtl/Math.h"
#include "Engine/Gr/Img/ImgMip.h"

namespace {

constexpr uint32_t CURSOR_DIMS = 32;
constexpr uint32_t PLACEHOLDER_DIMS = 4;

TList<CGrTextureData, &CGrTextureData::dirtyLink> s_dirty;
uint32_t s_generation;

uint32_t CompleteFlags(uint32_t flags) {
    if (flags & (GR_TEXTURE_CURSOR | DDI_TEXTURE_RENDER_TARGET)) flags |= GR_TEXTURE_NO_MIPS;
    if (flags & GR_TEXTURE_NO_MIPS) flags |= GR_TEXTURE_FULL_DETAIL;
    if (flags & GR_TEXTURE_ENABLE_MODIFICATION) flags |= GR_TEXTURE_BLIT_SOURCE;
    return flags;
}

}  // namespace

CGrTexture::CGrTexture(GrTextureDataRef data, std::function<void()> onRelease)
    : m_onRelease(std::move(onRelease)) {
    SetData(std::move(data));
}

CGrTexture::~CGrTexture() {
    if (m_onRelease) m_onRelease();
    SetData(nullptr);
}

void CGrTexture::SetData(GrTextureDataRef data) {
    if (m_data) {
        CGrTextureData& old = GetData();
        ASSERT(old.ownerCount);
        --old.ownerCount;
        if (old.sharedTexture == this) old.sharedTexture = nullptr;
    }
    m_data = std::move(data);
    if (!m_data) return;
    CGrTextureData& now = GetData();
    ASSERT(!now.ownerCount || now.IsModifiable() || now.IsRenderTarget());
    ++now.ownerCount;
}

void CGrTexture::MakeUnique() {
    CGrTextureData& data = GetData();
    if (data.ownerCount == 1) {
        IGrTextureUncache(data);
        return;
    }
    SetData(IGrTextureClone(m_data));
    ++s_generation;
}

uint32_t IGrTextureGetGeneration() { return s_generation; }

CGrTextureData::CGrTextureData(uint32_t textureFlags, EDdiTextureType textureType)
    : CGrIdObject(DDI_ID_TEXTURE), type(textureType), flags(CompleteFlags(textureFlags)) {}

CGrTextureData::~CGrTextureData() {
    IGrTextureDropChanges(*this);
    IGrTextureUncache(*this);
}

uint32_t CGrTextureData::CalcLevels(Coord2u size, uint32_t requested) const {
    if (requested && flags & GR_TEXTURE_FORCE_MIP_LEVELS) return requested;
    return flags & GR_TEXTURE_NO_MIPS ? 1 : ImgCalcLevelCount(size);
}

void CGrTextureData::SetImage(CImage newImage, uint32_t provided) {
    if (flags & GR_TEXTURE_CURSOR && newImage.GetDims() != Coord2u{CURSOR_DIMS, CURSOR_DIMS}) {
        LogPrintf(LOG_ERROR, "Cursor dimensions must be %ux%u", CURSOR_DIMS, CURSOR_DIMS);
        return;
    }
    uint32_t wanted = CalcLevels(newImage.GetDims(), provided);
    // Formats whose levels can't be made keep those that they came with.
    if (!ImgMipIsPossible(newImage.GetFormat())) wanted = std::min(wanted, provided);
    if (newImage.GetLevels() != wanted) {
        CImage fitted(newImage.GetFormat(), newImage.GetDims(), wanted, newImage.GetFaces());
        for (uint32_t face = 0; face < newImage.GetFaces(); ++face)
            for (uint32_t level = 0; level < std::min(wanted, provided); ++level) {
                const auto bits = std::as_const(newImage).GetBits(level, face);
                std::copy_n(bits.data(), bits.size(), fitted.GetBits(level, face).data());
            }
        newImage = std::move(fitted);
    }
    for (uint32_t face = 0; provided < wanted && face < newImage.GetFaces(); ++face)
        ImgMipGenerate(newImage.GetView(face), provided);
    image = std::move(newImage);
    SetLayout(image.GetFormat(), image.GetDims(), image.GetLevels());
}

void CGrTextureData::SetLayout(EGrFormat newFormat, Coord2u newDims, uint32_t newLevels) {
    format = newFormat;
    dims = newDims;
    levels = newLevels;
    isReady = true;
    MarkChanged();
}

void CGrTextureData::SetPlaceholder() {
    isValid = false;
    CImage transparent(GR_FORMAT_DXT1, {PLACEHOLDER_DIMS, PLACEHOLDER_DIMS}, 0,
                       type == DDI_TEXTURE_CUBE ? 6 : 1);
    for (uint32_t face = 0; face < transparent.GetFaces(); ++face)
        for (uint32_t level = 0; level < transparent.GetLevels(); ++level)
            std::ranges::fill(transparent.GetBits(level, face), std::byte(0xFF));
    // Also in place of a cursor, whose drivers make do with what they get.
    image = std::move(transparent);
    SetLayout(image.GetFormat(), image.GetDims(), flags & GR_TEXTURE_NO_MIPS ? 1 : image.GetLevels());
}

void CGrTextureData::Restore() {
    if (image || !isValid || !(flags & DDI_TEXTURE_TRANSFER_DEVICE) || !isReady) return;
    // The image is the same, so drivers that have it, or are just asking for it, needn't make theirs anew.
    const bool wasChanged = std::exchange(isChanged, true);
    IGrTextureReload(*this);
    isChanged = wasChanged;
    if (!isValid) MarkChanged();
}

void CGrTextureData::MarkChanged() {
    dirtyLink.Unlink();
    dirtyRect.reset();
    if (std::exchange(isChanged, true)) return;
    DdiIdRelease(DDI_ID_TEXTURE, GetId());
}

void CGrTextureData::MarkDirty(const TRect<uint32_t>& rect) {
    if (isChanged) return;
    if (!dirtyRect) {
        dirtyRect = rect;
        s_dirty.LinkTail(*this);
        return;
    }
    dirtyRect = MathRectUnion(*dirtyRect, rect);
}

void IGrTextureFlushDirty() {
    while (CGrTextureData* data = s_dirty.Head()) {
        DdiIdNotifyTextureRect(data->GetId(), *data->dirtyRect);
        data->dirtyRect.reset();
        data->dirtyLink.Unlink();
    }
}
