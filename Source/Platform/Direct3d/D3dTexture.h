// Textures and their surfaces. A surface without a texture is the only level of a hidden one.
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
    SoftTarget GetTarget();                                 // only in the default pool
    std::byte* GetBytes() { return ShareBytes()->data(); }  // in the surface's format
    const std::shared_ptr<ByteArray>& ShareBytes();
    // Decodes this level's part of a rectangle in the first level.
    void Decode(const TRect<uint32_t>& rect, const SoftPlane& plane);

private:
    CD3dTexture& m_texture;
    uint32_t m_level, m_face;
    D3dSurfaceDesc m_desc;
    std::shared_ptr<ByteArray> m_bytes;  // shared with threads that decode them
    std::optional<uint32_t> m_lockFlags;
    bool m_isLockable = false;  // even in the default pool
};

class CD3dTexture final : public ID3dTexture, public std::enable_shared_from_this<CD3dTexture> {
public:
    // The caller must have checked the description.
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

    // Moves a managed texture to video memory. Returns false if there isn't enough, even after evicting
    // others.
    bool Use();
    void Evict();
    // The decoded texels, up to date.
    std::shared_ptr<CSoftImage>& GetImage();
    // Drops the decoded texels if they haven't been used for a while. The surfaces keep the encoded bytes,
    // which are much smaller.
    void DropIdleImage();
    // Copies the dirty parts to an image whose first level is `firstLevel` of this texture. If pending draws
    // use the image, it is replaced by a copy.
    void Upload(std::shared_ptr<CSoftImage>& image, uint32_t firstLevel);
    // Waits until other threads no longer read the surfaces' bytes or write the image.
    void FinishDecoding();
    bool IsDecodedInParts() const { return m_image && m_image->IsDecodedInParts(); }
    D3dMemory& GetMemory() const { return *m_memory; }

private:
    uint32_t GetFaces() const { return m_desc.isCube ? SOFT_CUBE_FACES : 1; }
    uint64_t GetVideoBytes() const;
    void FillWithZeros();
    // Whether the texture takes so much memory that it is decoded in parts, as usually only a part is
    // visible.
    bool IsLarge() const { return !m_desc.isCube && m_desc.size.x * m_desc.size.y >= 1024 * 1024; }
    TArray<std::shared_ptr<const ByteArray>> SharePictures();  // bytes of each face's kept levels
    void DecodeAll();
    void DecodeInParts();
    void DropImage();

    std::shared_ptr<D3dMemory> m_memory;
    D3dTextureDesc m_desc;
    TArray<CD3dSurface> m_surfaces;  // all levels of the first face, then of the next one
    std::unique_ptr<CD3dClaim> m_claim;
    std::shared_ptr<CSoftImage> m_image;  // created when needed
    std::optional<TRect<uint32_t>> m_dirty;
    std::optional<uint64_t> m_decoding;  // the renderer's job that decodes the image
    uint32_t m_detail = 0, m_priority = 0;
    uint64_t m_lastUse = 0;
    uint32_t m_lastUseMs = 0;
};
