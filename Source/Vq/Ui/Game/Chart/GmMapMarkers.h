// The server's markers on all maps: a small coloured icon for each, where the ground is explored. The icons
// share a few textures, with one draw call for each texture.
//
//     m_markers.Invalidate();                           on UI_MSG_MARKER_CHANGED and UI_MSG_EXPLORED_CHANGED
//
//     if (m_markers.Update() || HasMoved()) {                                                  in each frame
//         for (const GmMapMarker& marker : m_markers.GetShown()) m_icons.Add({marker.cell, Place(marker)});
//         m_markers.Draw(m_icons, 16);
//     }
//     GrDeviceRenderModels(m_markers.GetModels());
#pragma once

#include "Base/Rtl/SortedArray.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Ui/Game/Chart/GmMapQuads.h"

struct GmMapMarker {
    uint32_t id;
    Coord2f worldPoint;
    uint32_t cell;  // its icon's place in the textures
};
// Whether the player has explored the marker's place, or may see it anyway.
bool GmMapIsMarkerShown(const CharMarker& marker);

class CGmMapMarkers {
public:
    // Leaves out markers that don't have all of these ECharMarkerFlags.
    explicit CGmMapMarkers(uint32_t neededFlags = 0) : m_neededFlags(neededFlags) {}

    void Invalidate() { m_isStale = true; }
    // Reads the client's markers if they may have changed. Returns whether it did.
    bool Update();
    std::span<const GmMapMarker> GetShown() const { return m_shown; }

    struct Icon {
        uint32_t cell;
        Coord2f center;                // in the model's coordinates
        uint32_t color = 0xFFFF'FFFF;  // ARGB
    };
    void Draw(std::span<const Icon> icons, float halfSize);
    std::span<const HGrModel> GetModels() const { return m_models; }

private:
    // An icon's cell is kept while there is room, so that nothing flickers when its marker comes and goes.
    struct Cell {
        uint32_t marker;
        uint32_t index;
        FileId icon = 0;
        uint32_t colorId = 0;
    };
    static constexpr uint32_t CELLS_MAX = 4096;  // the most markers that the client keeps

    uint32_t PaintCell(const CharMarker& marker);
    void AddSheet();

    const uint32_t m_neededFlags;
    bool m_isStale = true;
    TArray<GmMapMarker> m_shown;
    TSortedArray<Cell, &Cell::marker, CELLS_MAX> m_cells;
    struct Sheet {
        HGrTexture texture;
        CGmMapQuads icons;
        TArray<GmMapQuad> quads = {};  // used while drawing
    };
    TArray<Sheet> m_sheets;
    TArray<HGrModel> m_models;
};
