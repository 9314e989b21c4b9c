// How a line of text goes into textures. It is cut into bands that are narrow enough for a page, and the
// bands lie below each other on as many pages as they need. Each band begins with a column that the one
// before it ends with, and each has a row to spare below, so that texels can be blended where bands meet.
#pragma once

#include "Base/Rtl/Coord.h"

constexpr uint32_t FNT_PAGE_SIDE = 256;

struct FntBand {
    RectI clip;       // in pixels of the line; begins one column before what is new in it
    Coord2u offset;   // on its page
    uint32_t column;  // of what can be seen of the line, where the band is drawn
};
struct FntPage {
    Coord2u dims;
    uint32_t firstBand, bandsEnd;
};

class CFntBands {
public:
    // `clip` is what can be seen of the line, in pixels from its top left corner. When that is nothing, there
    // is one empty band.
    explicit CFntBands(const RectI& clip);

    uint32_t GetPageCount() const { return (m_count + m_perPage - 1) / m_perPage; }
    FntPage GetPage(uint32_t page) const;
    FntBand GetBand(uint32_t band) const;

private:
    RectI m_clip;
    uint32_t m_height;  // on a page
    uint32_t m_count;
    uint32_t m_perPage;
};

// What a rectangle leaves of a line. `dims` are the line's pixels; position, height and rectangle are in
// other units, with y up.
RectI FntCalcClip(Coord2u dims, Coord2f position, float height, const RectF& rect);
