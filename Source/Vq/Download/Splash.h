// What the player sees while the game's data is brought up to date: a picture, a progress bar and two short
// texts. It needs no file, and shows the picture as soon as the archive has it. It draws over the whole of
// the default device's target, on the interactive thread.
#pragma once

#include "Engine/Gr/Fnt/GrFont.h"
#include "Engine/Gr/Texture/GrTextureSheet.h"
#include "Vq/Download/DownloadStats.h"

constexpr Coord2u SPLASH_SIZE = {640, 360};

// A PNG or JPEG file, as ARGB 8888.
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
    bool m_hasLooked = false;  // and found a file, good or bad
    TArray<HGrModel> m_models;
};
