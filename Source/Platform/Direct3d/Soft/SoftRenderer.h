// Gathers clears and draws for one target, and does them on all cores: first the geometry in parcels, then
// the pixels in tiles. The picture doesn't depend on how many threads there are. Calls come from one thread.
#pragma once

#include "Platform/Direct3d/Soft/SoftCrew.h"
#include "Platform/Direct3d/Soft/SoftGeometry.h"

struct SoftClear {
    RectI rect;
    std::optional<uint32_t> color;  // as the target holds it
    std::optional<float> depth;
    std::optional<uint8_t> stencil;
};

class CSoftRenderer {
public:
    explicit CSoftRenderer(uint32_t threads);

    // For what follows. The depth is none, or at least as large.
    void SetTargets(const SoftTarget& color, const SoftTarget& depth);
    void Clear(const SoftClear& clear);
    // The constants are copied; what the draw points to must stay as it is until Finish. Its viewport lies
    // inside the target, and isn't empty.
    void Draw(SoftDraw&& draw, std::span<const Coord4f, D3D_VERTEX_CONSTANTS> vertexConstants,
              std::span<const Coord4f, SOFT_PIXEL_REGISTERS> pixelConstants);
    // Afterwards the targets hold everything, and the renderer points to nothing.
    void Finish();

    // Calls the function for bands of rows, on all cores.
    void ForRows(uint32_t rows, const std::function<void(uint32_t first, uint32_t end)>& function);

private:
    struct alignas(64) Member {
        CSoftGeometry geometry;
        CSoftRegisters registers;
    };

    uint32_t KeepUniforms(const SoftProgram& program, std::span<const Coord4f> constants);
    void Pack(uint32_t primitives);
    void Flush();
    void ClearTile(uint32_t tile, const SoftClear& clear) const;

    SoftPass m_pass;
    TArray<SoftClear> m_clears;    // before all draws
    TArray<SoftParcel> m_parcels;  // more than are used, which keep their memory
    uint32_t m_usedParcels = 0;
    uint32_t m_room = 0;  // for primitives in the last of them
    TArray<Member> m_members;
    CSoftCrew m_crew;
};
