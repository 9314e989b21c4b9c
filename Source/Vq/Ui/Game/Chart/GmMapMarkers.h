// The server's markers, as all maps show them: a small icon for each, in its colour, where the ground is
// explored. The icons share a few textures, and drawing them costs a call for each of these.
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
    uint32_t cell;  // where its icon is
};
// Whether the player has seen where it stands, or may know of it all the same.
bool GmMapIsMarkerShown(const CharMarker& marker);

class CGmMapMarkers {
public:
    // Only markers with all of these ECharMarkerFlags count.
    explicit CGmMapMarkers(uint32_t neededFlags = 0) : m_neededFlags(neededFlags) {}

    void Invalidate() { m_isStale = true; }
    // Looks at all that the client knows, if need be. Whether it has.
    bool Update();
    std::span<const GmMapMarker> GetShown() const { return m_shown; }

    struct Icon {
        uint32_t cell;
        Coord2f center;                // where the models have it
        uint32_t color = 0xFFFF'FFFF;  // ARGB
    };
    void Draw(std::span<const Icon> icons, float halfSize);
    std::span<const HGrModel> GetModels() const { return m_models; }

private:
    // An icon keeps its place while there is room, so that nothing flickers when its marker comes and goes.
    struct Cell {
        uint32_t marker;
        uint32_t index;
        FileId icon = 0;
        uint32_t colorId = 0;
    };
    static constexpr uint32_t CELLS_MAX = 4096;  // as many markers as the client keeps

    uint32_t PaintCell(const CharMarker& marker);
    void AddSheet();

    const uint32_t m_neededFlags;
    bool m_isStale = true;
    TArray<GmMapMarker> m_shown;
    TSortedArray<Cell, &Cell::marker, CELLS_MAX> m_cells;
    struct Sheet {
        HGrTexture texture;
        CGmMapQuads icons;
        TArray<GmMapQuad> quads = {};  // while they are being drawn
    };
    TArray<Sheet> m_sheets;
    TArray<HGrModel> m_models;
};
