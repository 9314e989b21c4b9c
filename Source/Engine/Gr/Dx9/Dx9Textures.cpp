#include "Engine/Gr/Dx9/Dx9Textures.h"

#include <cstring>
#include <tuple>

#include "Base/Rtl/Log.h"
#include "Engine/Gr/Img/ImgBlt.h"

namespace {

constexpr uint32_t CUBE_FACES = 6;
constexpr uint32_t BLOCK_SIDE = 4;  // of DXT

uint32_t GetFaces(const DdiTextureInfo& info) { return info.type == DDI_TEXTURE_CUBE ? CUBE_FACES : 1; }

D3dTextureDesc Describe(const DdiTextureInfo& info) {
    return {.size = info.dims,
            .levels = info.levels,
            .format = Dx9FormatToD3d(info.format),
            .isCube = info.type == DDI_TEXTURE_CUBE};
}

// False when the level can't be locked.
template <class Write>
bool WriteLevel(CDx9Device& device, const Dx9Texture& texture, uint32_t level, uint32_t face,
                uint32_t lockFlags, Write write) {
    const std::shared_ptr<ID3dSurface> surface = texture.object->GetSurface(level, face);
    D3dLockedRect locked;
    if (!device.Note(surface->Lock(locked, lockFlags))) return false;
    write(ImgView(texture.info.format, surface->GetDesc().size, locked.bits, locked.pitch));
    return device.Check(surface->Unlock());
}

TRect<uint32_t> GrowToBlocks(const TRect<uint32_t>& rect, Coord2u dims) {
    const auto down = [](uint32_t v) { return v / BLOCK_SIDE * BLOCK_SIDE; };
    const auto up = [&](uint32_t v, uint32_t limit) { return std::min(down(v + BLOCK_SIDE - 1), limit); };
    return {down(rect.x0), down(rect.y0), up(rect.x1, dims.x), up(rect.y1, dims.y)};
}

}  // namespace

uint32_t CDx9Textures::Bind(std::span<const uint32_t> textureIds, float depth) {
    const auto count = static_cast<uint32_t>(textureIds.size());
    for (; m_boundCount > count; --m_boundCount) m_states.SetTexture(m_boundCount - 1, nullptr);
    m_boundCount = count;

    uint32_t cubeMask = 0;
    for (uint32_t sampler = count; sampler-- > 0;) {
        if (textureIds[sampler] == DDI_INVALID_ID) {
            m_states.SetTexture(sampler, nullptr);
            continue;
        }
        Dx9Texture& texture = Get(textureIds[sampler]);
        texture.nearestUse = std::min(texture.nearestUse, depth);
        m_states.SetTexture(sampler, texture.object);
        if (texture.info.type == DDI_TEXTURE_CUBE) cubeMask |= 1u << sampler;
    }
    return cubeMask;
}

Dx9Texture& CDx9Textures::Get(uint32_t textureId) {
    if (textureId >= m_textures.Count()) m_textures.SetCount(textureId + 1);
    if (!m_textures[textureId]) {
        m_textures[textureId] = std::make_unique<Dx9Texture>();
        Create(*m_textures[textureId], textureId);
    }
    Dx9Texture& texture = *m_textures[textureId];
    if (texture.lastFrame != m_frame) {
        texture.lastFrame = m_frame;
        texture.nearestUse = std::numeric_limits<float>::infinity();
        m_used.Add(&texture);
    }
    return texture;
}

void CDx9Textures::Create(Dx9Texture& texture, uint32_t textureId) {
    DdiTextureInfo& info = texture.info = m_core.services.textures.GetInfo(textureId);
    DdiIdSetResident(m_core.deviceId, DDI_ID_TEXTURE, textureId);
    if (info.type == DDI_TEXTURE_CUBE && !(m_device.GetAdapter().caps & GR_CAPS_CUBE_MIPS)) info.levels = 1;
    const std::optional<EGrFormat> format = m_device.GetFormats().Choose(info);
    if (texture.IsRenderTarget()) return CreateTarget(texture, format);
    if (!format) return CreatePlaceholder(texture);

    info.format = *format;
    texture.leftOutLevels = DrvGetSkippedLevels(info, m_detail);
    info.dims = ImgCalcLevelDims(info.dims, texture.leftOutLevels);
    info.levels -= texture.leftOutLevels;
    texture.object = m_device.Take(m_device->CreateTexture(Describe(info)));
    if (!texture.object)
        return LogPrintfThrottled(LOG_ERROR, "A texture of %u x %u has no storage", info.dims.x, info.dims.y);
    Upload(texture, textureId);
    if (info.flags & GR_TEXTURE_PRELOAD) {
        texture.object->SetPriority(1);
        texture.object->Preload();
    }
}

void CDx9Textures::CreateTarget(Dx9Texture& texture, std::optional<EGrFormat> format) {
    if (!format) {
        const CDx9Formats& formats = m_device.GetFormats();
        return LogPrintf(LOG_ERROR,
                         "Format %u, BB format %u, Tex formats 0x%x, Rt formats 0x%x, devCaps 0x%x",
                         texture.info.format, m_device.GetPresentation().format, formats.GetTextureMask(),
                         formats.GetTargetMask(), m_device.GetAdapter().caps | formats.GetCaps());
    }
    texture.info.format = *format;
    D3dTextureDesc desc = Describe(texture.info);
    desc.usage = format == GR_FORMAT_INTZ ? D3D_USAGE_DEPTH_STENCIL : D3D_USAGE_RENDER_TARGET;
    desc.pool = D3D_POOL_DEFAULT;
    texture.object =
        m_device.MakeRoomFor([&] { return m_device->CreateTexture(desc); }, m_core.releaseBuffers).object;
}

// Transparent, in place of an image that the device takes in no format.
void CDx9Textures::CreatePlaceholder(Dx9Texture& texture) {
    DdiTextureInfo& info = texture.info;
    info = {info.type, GR_FORMAT_ARGB4444, {4, 4}, 1, info.flags};
    texture.object = m_device.Take(m_device->CreateTexture(Describe(info)));
    for (uint32_t face = 0; texture.object && face < GetFaces(info); ++face)
        WriteLevel(m_device, texture, 0, face, 0, [](const ImgView& level) {
            std::memset(level.bits[0], 0, static_cast<size_t>(level.strides[0]) * level.dims.y);
        });
}

void CDx9Textures::Upload(const Dx9Texture& texture, uint32_t textureId) {
    IDdiTextures& core = m_core.services.textures;
    for (uint32_t face = 0; face < GetFaces(texture.info); ++face) {
        const ImgConstView image = core.GetImage(textureId, face);
        for (uint32_t i = texture.leftOutLevels;
             i < std::min(image.levels, texture.leftOutLevels + texture.info.levels); ++i)
            WriteLevel(m_device, texture, i - texture.leftOutLevels, face, 0,
                       [&](const ImgView& level) { ImgBlt(level, image.Sub(i, 1)); });
    }
    core.ReleaseBits(textureId);
}

void CDx9Textures::Update(uint32_t textureId, const TRect<uint32_t>& changed) {
    if (textureId >= m_textures.Count() || !m_textures[textureId]) return;
    const Dx9Texture& texture = *m_textures[textureId];
    if (!texture.object || texture.IsRenderTarget()) return;
    const DdiTextureInfo& info = texture.info;
    const ImgConstView image = m_core.services.textures.GetImage(textureId);
    // What can't be brought up to date is read as a whole when it is next needed.
    if (image.levels != texture.leftOutLevels + info.levels ||
        ImgCalcLevelDims(image.dims, texture.leftOutLevels) != info.dims || info.type != DDI_TEXTURE_2D ||
        !ImgBltIsPossible(info.format, image.format))
        return Destroy(textureId);

    const std::optional<TRect<uint32_t>> rect = DrvGetLevelRect(changed, image.dims, texture.leftOutLevels);
    if (!rect) return;
    for (uint32_t i = 0; i < info.levels; ++i) {
        const std::optional<TRect<uint32_t>> touched = DrvGetLevelRect(*rect, info.dims, i);
        const auto write = [&](const ImgView& level) {
            const TRect<uint32_t> part = GrowToBlocks(*touched, level.dims);
            ImgBlt(level.Crop(part), image.Sub(texture.leftOutLevels + i, 1).Crop(part));
        };
        if (touched && !WriteLevel(m_device, texture, i, 0, D3D_LOCK_NO_DIRTY, write))
            return Destroy(textureId);
    }
    m_device.Check(texture.object->AddDirtyRect(*rect));
}

void CDx9Textures::Destroy(uint32_t textureId) {
    if (textureId >= m_textures.Count() || !m_textures[textureId]) return;
    const std::unique_ptr<Dx9Texture> texture = std::move(m_textures[textureId]);
    if (texture->lastFrame == m_frame)
        m_used.RemoveIf([&](const Dx9Texture* used) { return used == texture.get(); });
}

void CDx9Textures::SetDetail(uint32_t skippedLevels) {
    if (std::exchange(m_detail, skippedLevels) == skippedLevels) return;
    // The textures are made again, with the levels that are wanted now.
    for (uint32_t id = 0; id < m_textures.Count(); ++id)
        if (m_textures[id] && !(m_textures[id]->info.flags & GR_TEXTURE_FULL_DETAIL)) Destroy(id);
}

void CDx9Textures::EndFrame() {
    uint64_t bytes = 0;
    for (const Dx9Texture* texture : m_used) bytes += texture->object ? texture->GetBytes() : 0;
    const uint64_t screenBytes = m_device.GetScreenBytes();
    DrvCountMemory(bytes, screenBytes);
    m_budget.Keep(m_used, screenBytes, screenBytes + bytes);
    m_used.Clear();
    if (!++m_frame) m_frame = 1;
}

void CDx9Textures::ReleaseTargets() {
    for (const auto& texture : m_textures)
        if (texture && texture->IsRenderTarget()) texture->object.reset();
}

void CDx9Textures::Restore() {
    TArray<uint32_t> ids;
    for (uint32_t id = 0; id < m_textures.Count(); ++id)
        if (m_textures[id] && !m_textures[id]->object) ids.Add(id);
    // What matters most and what is hardest to place goes first.
    std::ranges::sort(ids, std::greater(), [this](uint32_t id) {
        const Dx9Texture& texture = *m_textures[id];
        return std::tuple(texture.IsRenderTarget(), texture.info.flags & GR_TEXTURE_PRELOAD,
                          texture.GetBytes());
    });
    for (const uint32_t id : ids) {
        // The core may have let it go, with the command to destroy it still on its way.
        if (DdiIdFind(DDI_ID_TEXTURE, id))
            Create(*m_textures[id], id);
        else
            Destroy(id);
    }
}
