// The image behind textures, and the textures that handles refer to. Several textures may show one image;
// whoever changes his gets a copy first.
#pragma once

#include <functional>
#include <optional>

#include "Base/File/PendingFile.h"
#include "Base/Rtl/List.h"
#include "Engine/Gr/Ddi/DdiId.h"
#include "Engine/Gr/Texture/IGrTexture.h"

class CGrTextureData;
using GrTextureDataRef = THandle<CGrTextureData>;

class CGrTexture final : public CHandleObject {
public:
    CGrTexture(GrTextureDataRef data, std::function<void()> onRelease = nullptr);
    ~CGrTexture() override;

    CGrTextureData& GetData() const { return *HandleGetObject(m_data); }
    const GrTextureDataRef& GetDataRef() const { return m_data; }
    // Before a change: the image afterwards belongs to this texture alone.
    void MakeUnique();

private:
    void SetData(GrTextureDataRef data);

    GrTextureDataRef m_data;
    const std::function<void()> m_onRelease;
};

class CGrTextureData final : public CGrIdObject {
public:
    CGrTextureData(uint32_t flags, EDdiTextureType type = DDI_TEXTURE_2D);
    ~CGrTextureData() override;

    // Takes the image, of which the file or caller filled the first `provided` levels, and makes the others.
    void SetImage(CImage image, uint32_t provided);
    // A texture without an image: a render target, or one that the first blit will fill.
    void SetLayout(EGrFormat format, Coord2u dims, uint32_t levels);
    // Transparent, in place of a file that can't be had.
    void SetPlaceholder();

    bool IsModifiable() const { return flags & GR_TEXTURE_ENABLE_MODIFICATION; }
    bool IsRenderTarget() const { return flags & DDI_TEXTURE_RENDER_TARGET; }
    bool IsReady() const { return isReady && !changeCount; }
    uint32_t CalcLevels(Coord2u size, uint32_t requested) const;
    // Reads the file again when the image was released. Afterwards there still may be none.
    void Restore();

    // Drivers make their copies anew when they next need them.
    void MarkChanged();
    // Drivers copy this part again.
    void MarkDirty(const TRect<uint32_t>& rect);
    void MarkAllDirty() { MarkDirty({0, 0, dims.x, dims.y}); }

    const EDdiTextureType type;
    uint32_t flags;
    EGrFormat format = GR_FORMATS;
    Coord2u dims{};
    uint32_t levels = 0;
    CImage image;
    bool isReady = false;
    bool isChanged = false;  // wholly, since a driver last asked for its description
    bool isValid = true;     // not a placeholder
    uint32_t ownerCount = 0;
    CGrTexture* sharedTexture = nullptr;  // the one of all who don't mean to change the image
    uint32_t changeCount = 0;             // that wait and need it, to change it or to read it
    uint32_t heldRound = 0;               // the last round in which such a change had to go on waiting
    uint32_t neededRound = 0;             // and the last one that needed the image itself
    std::optional<TRect<uint32_t>> dirtyRect;
    TLink<CGrTextureData> dirtyLink;

    // For an image that comes from a file
    FilePath path;
    CPendingFile file;
    bool isCached = false;
    uint32_t polledFrame = 0;
    TLink<CGrTextureData> loadLink;
};

// Files (GrTextureLoad.cpp)

GrTextureDataRef IGrTextureLoad(const FilePath& path, uint32_t flags, EDdiTextureType type);
// Nobody else finds the image by its name any more.
void IGrTextureUncache(CGrTextureData& data);
void IGrTextureReload(CGrTextureData& data);
// Waits for a read that has begun.
void IGrTextureFinishLoad(CGrTextureData& data);

// Changes (GrTextureChange.cpp)

using GrTextureChange = std::function<void(CGrTextureData& target, const CGrTextureData* source)>;
// Makes the change at once when nothing hinders it, else when its turn comes. `cost` counts toward the limit
// of a frame.
void IGrTextureChange(CGrTextureData& target, const GrTextureDataRef& source, uint32_t cost,
                      GrTextureChange change);
// Makes everything now that the image waits for.
void IGrTextureFinishChanges(CGrTextureData& data);
void IGrTextureDropChanges(CGrTextureData& target);
GrTextureDataRef IGrTextureClone(const GrTextureDataRef& source);
void IGrTextureRunChanges();

// The part of `source` that starts at its level, into the target. The rectangle is within the source.
void IGrTextureBlt(CGrTextureData& target, Coord2u destPos, const CGrTextureData& source,
                   TRect<uint32_t> sourceRect, uint32_t sourceLevel, uint32_t bltFlags);
void IGrTextureBlt(CGrTextureData& target, Coord2u destPos, const ImgConstView& source,
                   TRect<uint32_t> sourceRect, uint32_t bltFlags);
