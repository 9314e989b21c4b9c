// Textures and their surfaces. A surface by itself is the one level of a texture that nobody sees.
#pragma once

#include "Platform/Direct3d/D3dMemory.h"
#include "Platform/Direct3d/D3dResources.h"
#include "Platform/Direct3d/Soft/SoftImage.h"

class CD3dSurface final : public ID3dSurface {
public:
    CD3dSurface(CD3dTexture& texture, uint32_t level, uint32_t face, const D3dSurfaceDesc& desc)
        : m_texture(texture), m_level(level), m_face(face), m_desc(desc) {}

    const D3dSurfaceDesc& GetDesc() const override { return m_desc; }
    ED3dResult Lock(D3dLockedRect& locked, uint32_t flags) override;
    ED3dResult Unlock() override;

    const CD3dTexture& GetTexture() const { return m_texture; }
    uint32_t GetLevel() const { return m_level; }
    void AllowLocks() { m_isLockable = true; }
    SoftTarget GetTarget();                                 // of the default pool
    std::byte* GetBytes() { return ShareBytes()->data(); }  // in its format
    const std::shared_ptr<ByteArray>& ShareBytes();
    // What a rectangle of the first level is here, into the plane.
    void Decode(const TRect<uint32_t>& rect, const SoftPlane& plane);

private:
    CD3dTexture& m_texture;
    uint32_t m_level, m_face;
    D3dSurfaceDesc m_desc;
    std::shared_ptr<ByteArray> m_bytes;  // shared with who decodes them
    std::optional<uint32_t> m_lockFlags;
    bool m_isLockable = false;  // though it is of the default pool
};

class CD3dTexture final : public ID3dTexture, public std::enable_shared_from_this<CD3dTexture> {
public:
    // The description was checked.
    static TD3dMade<CD3dTexture> Create(std::shared_ptr<D3dMemory> memory, const D3dTextureDesc& desc,
                                        D3dMultisample multisample = {});
    CD3dTexture(std::shared_ptr<D3dMemory> memory, const D3dTextureDesc& desc, D3dMultisample multisample);
    ~CD3dTexture() { Evict(); }

    const D3dTextureDesc& GetDesc() const override { return m_desc; }
    std::shared_ptr<ID3dSurface> GetSurface(uint32_t level, uint32_t face) override;
    ED3dResult AddDirtyRect(const TRect<uint32_t>& rect) override;
    void SetDetail(uint32_t skippedLevels) override;
    void SetPriority(uint32_t priority) override { m_priority = priority; }
    void Preload() override { Use(); }
    bool IsInVideoMemory() const override { return m_claim != nullptr; }

    // Brings a managed one into video memory; false when nothing makes room for it.
    bool Use();
    void Evict();
    // What video memory holds, up to date.
    std::shared_ptr<CSoftImage>& GetImage();
    // Lets go of that if it wasn't used for a while. The surfaces' bytes stay, and take a fraction of it.
    void DropIdleImage();
    // Copies what is dirty into an image whose first level is this one's `firstLevel`. Draws that wait keep
    // the image as it was, and another takes its place.
    void Upload(std::shared_ptr<CSoftImage>& image, uint32_t firstLevel);
    // Until then other threads read the surfaces' bytes, and write the image.
    void FinishDecoding();
    bool IsDecodedInParts() const { return m_image && m_image->IsDecodedInParts(); }
    D3dMemory& GetMemory() const { return *m_memory; }

private:
    uint32_t GetFaces() const { return m_desc.isCube ? SOFT_CUBE_FACES : 1; }
    uint64_t GetVideoBytes() const;
    void FillWithZeros();
    // So that it takes much memory, and mostly a part of it is seen.
    bool IsLarge() const { return !m_desc.isCube && m_desc.size.x * m_desc.size.y >= 1024 * 1024; }
    TArray<std::shared_ptr<const ByteArray>> SharePictures();  // of the levels that are kept, for each face
    void DecodeAll();
    void DecodeInParts();
    void DropImage();

    std::shared_ptr<D3dMemory> m_memory;
    D3dTextureDesc m_desc;
    TArray<CD3dSurface> m_surfaces;  // the levels of one face after the other
    std::unique_ptr<CD3dClaim> m_claim;
    std::shared_ptr<CSoftImage> m_image;  // made when something needs it
    std::optional<TRect<uint32_t>> m_dirty;
    std::optional<uint64_t> m_decoding;  // the renderer's job
    uint32_t m_detail = 0, m_priority = 0;
    uint64_t m_lastUse = 0;
    uint32_t m_lastUseMs = 0;
};
