// The screen shown while the game's data is being updated: a picture, a progress bar and two short texts. It
// needs no files, and shows the picture once the archive has it. It fills the default device's target. On the
// interactive thread.
#pragma once

#include "Base/Rtl/Result.h"
#include "Engine/Gr/Fnt/GrFont.h"
#include "Engine/Gr/Texture/GrTextureSheet.h"
#include "Vq/Download/DownloadStats.h"

constexpr Coord2u SPLASH_SIZE = {640, 360};

// Decodes a PNG or JPEG file to ARGB 8888.
Result<CImage> SplashDecodePicture(std::span<const std::byte> file);

class CSplash {
public:
    void Draw(const DownloadStats& stats, bool isDiskFull);

private:
    void LookForPicture();
    void AddBox(const RectF& rect, uint32_t color);
    void AddText(std::string_view text, float x, bool endsThere);

    const HGrFont m_font = GrFontCreateDefault();
    std::optional<GrSheetPlace> m_picture;
    bool m_hasLooked = false;  // a picture file was found, even if it is damaged
    TArray<HGrModel> m_models;
};
