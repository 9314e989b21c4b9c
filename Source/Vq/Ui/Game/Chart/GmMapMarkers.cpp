#include "Vq/Ui/Game/Chart/GmMapMarkers.h"

#include "Vq/Const/ConstColor.h"
#include "Vq/Ui/Game/Chart/GmMapChart.h"
#include "Vq/Ui/Game/Chart/GmMapPlaces.h"

namespace {

constexpr uint32_t ICON_SIZE = 32, SHEET_COLUMNS = 4, SHEET_SIZE = SHEET_COLUMNS * ICON_SIZE;
constexpr uint32_t SHEET_CELLS = SHEET_COLUMNS * SHEET_COLUMNS;
constexpr uint32_t CHANGEABLE = GR_TEXTURE_ENABLE_MODIFICATION | GR_TEXTURE_NO_MIPS | GR_TEXTURE_FULL_DETAIL;

// The cell's corner in its texture.
Coord2u GetCorner(uint32_t cell) {
    return Coord2u{cell % SHEET_COLUMNS, cell % SHEET_CELLS / SHEET_COLUMNS} * ICON_SIZE;
}

HGrTexture MakeBlankIcon() {
    CImage image(GR_FORMAT_ARGB8888, {ICON_SIZE, ICON_SIZE}, 1);
    std::ranges::fill(image.GetBits(), std::byte{});
    return GrTextureCreate(std::move(image), GR_TEXTURE_NO_MIPS);
}

}  // namespace

bool GmMapIsMarkerShown(const CharMarker& marker) {
    return marker.flags & CHAR_MARKER_ON_UNEXPLORED || GmMapIsFullyRevealed() ||
           GmMapIsExplored(GmMapWorldToMap(GmMapGetPlace(), marker.point.Xy()));
}

bool CGmMapMarkers::Update() {
    if (!m_isStale) return false;
    m_isStale = false;
    m_shown.Clear();
    for (const CharMarker& marker : CharCliGetMarkers())
        if (!(m_neededFlags & ~marker.flags) && GmMapIsMarkerShown(marker))
            m_shown.Add({marker.id, marker.point.Xy(), PaintCell(marker)});
    return true;
}

uint32_t CGmMapMarkers::PaintCell(const CharMarker& marker) {
    Cell* cell = m_cells.Find(marker.id);
    if (!cell) {
        auto index = static_cast<uint32_t>(m_cells.GetAll().size());
        if (index == CELLS_MAX) {
            // All cells are taken, so one of them must belong to a marker that has gone.
            const auto isGone = [](const Cell& other) { return !CharCliMarkerGet(other.marker); };
            const auto gone = std::ranges::find_if(m_cells.GetAll(), isGone);
            ASSERT(gone != m_cells.GetAll().end());
            index = m_cells.Remove(gone->marker)->index;
        }
        cell = m_cells.Add({marker.id, index});
        if (index / SHEET_CELLS == m_sheets.Count()) AddSheet();
    }
    if (cell->icon == marker.icon && cell->colorId == marker.colorId) return cell->index;
    cell->icon = marker.icon;
    cell->colorId = marker.colorId;

    // Clears the cell first, since the icon may be smaller than the last one. A larger icon is cut off.
    const HGrTexture& sheet = m_sheets[cell->index / SHEET_CELLS].texture;
    const Coord2u corner = GetCorner(cell->index);
    GrTextureCopy(sheet, corner, MakeBlankIcon());
    if (!marker.icon) return cell->index;
    const HGrTexture icon = GrTextureCreateFromFile(marker.icon, CHANGEABLE);
    if (marker.colorId) GrTextureAdjust(icon, ConstColorGetAgentColorRecord(marker.colorId));
    GrTextureBlt(sheet, corner, icon, {0, 0, ICON_SIZE, ICON_SIZE});
    return cell->index;
}

void CGmMapMarkers::AddSheet() {
    const HGrTexture texture =
        GrTextureCreateEmpty(GR_FORMAT_ARGB8888, {SHEET_SIZE, SHEET_SIZE}, 0, CHANGEABLE);
    m_sheets.Add({texture, CGmMapQuads(texture)});
    m_models.Add(m_sheets[m_sheets.Count() - 1].icons.GetModel());
}

void CGmMapMarkers::Draw(std::span<const Icon> icons, float halfSize) {
    for (Sheet& sheet : m_sheets) sheet.quads.Clear();
    for (const auto& [cell, center, color] : icons) {
        const auto [x, y] = GetCorner(cell);
        constexpr float TEXEL = 1.0f / SHEET_SIZE;
        const RectF uv = {float(x) * TEXEL, float(y) * TEXEL, float(x + ICON_SIZE) * TEXEL,
                          float(y + ICON_SIZE) * TEXEL};
        m_sheets[cell / SHEET_CELLS].quads.Add({center, color, uv});
    }
    for (const Sheet& sheet : m_sheets) sheet.icons.Set(sheet.quads, halfSize);
}
