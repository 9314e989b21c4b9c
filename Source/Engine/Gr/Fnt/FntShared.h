// What all fonts have in common, for as long as there is one: texture sheets, colour ramps, and the clock by
// which unused glyphs age.
#pragma once

#include <memory>

#include "Base/Rtl/List.h"
#include "Engine/Gr/Fnt/FntColor.h"
#include "Engine/Gr/Texture/GrTextureSheet.h"

class CGrFont;

class CFntShared {
public:
    // The one that the other fonts have, or a new one.
    static std::shared_ptr<CFntShared> Get();

    // In the first sheet that has room. Models that wait to be drawn keep their places until then.
    GrSheetPlace Place(Coord2u dims, const ImgConstView& image);
    const TArray<HGrTextureSheet>& GetSheets() const { return m_sheets; }
    void CountBuild() { ++m_buildCount; }
    uint32_t GetNowMs() const { return m_nowMs; }

    CFntRamps ramps;

private:
    CFntShared();
    // Tells who builds the same texts again in every frame.
    void EndFrame();

    TArray<HGrTextureSheet> m_sheets;
    uint32_t m_nowMs;           // when the last frame ended
    uint32_t m_buildCount = 0;  // in this frame
    uint32_t m_busyFrames = 0;
    uint32_t m_excess = 0;
};
