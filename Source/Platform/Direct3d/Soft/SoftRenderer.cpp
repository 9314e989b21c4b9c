#include "Platform/Direct3d/Soft/SoftRenderer.h"

namespace {

constexpr uint32_t PARCEL_PRIMITIVES = 2048;
constexpr uint32_t DRAW_WEIGHT = 16;   // starting a draw costs as much as this many primitives
constexpr uint32_t PARCELS_MAX = 128;  // then the pass is drawn, which limits the memory
constexpr size_t SPARE_DRAWS = 128;    // passes with more draws aren't reused
constexpr uint32_t BAND_ROWS = 32;

SOFT_KERNEL void Fill(const SoftPlane& plane, RectI rect, uint32_t value, uint32_t keptBits) {
    for (int32_t y = rect.y0; y < rect.y1; ++y) {
        uint32_t* row = plane.GetRow(static_cast<uint32_t>(y));
        if (keptBits)
            for (int32_t x = rect.x0; x < rect.x1; ++x) row[x] = (row[x] & keptBits) | value;
        else
            for (int32_t x = rect.x0; x < rect.x1; ++x) row[x] = value;
    }
}

void ClearTile(const SoftPass& pass, uint32_t tile, const SoftClear& clear) {
    const RectI whole = SoftGetTileRect(pass, tile);
    const RectI rect = {std::max(whole.x0, clear.rect.x0), std::max(whole.y0, clear.rect.y0),
                        std::min(whole.x1, clear.rect.x1), std::min(whole.y1, clear.rect.y1)};
    if (clear.color) Fill(pass.color.plane, rect, *clear.color, 0);
    if (!clear.depth && !clear.stencil) return;
    const SoftPlane& plane = pass.depth.plane;
    const auto depth = static_cast<uint32_t>(clear.depth.value_or(0) * SoftGetDepthMax(plane.kind));
    Fill(plane, rect, depth << SOFT_STENCIL_BITS | clear.stencil.value_or(0),
         (clear.depth ? 0 : ~uint32_t{SOFT_STENCIL_MAX}) | (clear.stencil ? 0 : SOFT_STENCIL_MAX));
}

}  // namespace

CSoftRenderer::CSoftRenderer(uint32_t threads) : m_crew(threads) { m_members.SetCount(threads); }

CSoftRenderer::~CSoftRenderer() { Finish(); }

void CSoftRenderer::SetTargets(const SoftTarget& color, const SoftTarget& depth) {
    if (color.plane.texels == m_pass->color.plane.texels && depth.plane.texels == m_pass->depth.plane.texels)
        return;
    Flush();
    m_pass->color = color;
    m_pass->depth = depth;
    const Coord2u size = color.plane.size;
    m_pass->tiles = {(size.x + SOFT_TILE_SIZE - 1) / SOFT_TILE_SIZE,
                     (size.y + SOFT_TILE_SIZE - 1) / SOFT_TILE_SIZE};
}

void CSoftRenderer::Clear(const SoftClear& clear) {
    if (!m_pass->draws.IsEmpty()) Flush();
    m_pass->clears.Add(clear);
}

void CSoftRenderer::Draw(SoftDraw&& draw, std::span<const Coord4f, D3D_VERTEX_CONSTANTS> vertexConstants,
                         std::span<const Coord4f, SOFT_PIXEL_REGISTERS> pixelConstants) {
    draw.vertexUniforms = KeepUniforms(*draw.vertexProgram, vertexConstants);
    draw.pixelUniforms = KeepUniforms(*draw.pixelProgram, pixelConstants);
    draw.keepUniforms = KeepUniforms(draw.pixelProgram->keep, pixelConstants);
    if (draw.vertexProgram->looksUp) {
        draw.table = static_cast<uint32_t>(m_pass->tables.Count());
        m_pass->tables.Append(vertexConstants);
        for (const auto& [index, value] : draw.vertexProgram->definitions)
            m_pass->tables[draw.table + index] = value;
    }
    if (m_pass->draws.Count() == SPARE_DRAWS) m_pass->draws.Reserve(m_lastLarge);
    Pack(m_pass->draws.Emplace(std::move(draw)).primitives);
    if (m_pass->parcelStarts.Count() >= PARCELS_MAX) Flush();
}

uint32_t CSoftRenderer::KeepUniforms(const SoftProgram& program, std::span<const Coord4f> constants) {
    const size_t first = m_pass->uniforms.Count();
    m_pass->uniforms.SetCountRaw(first + program.uniforms.Count());
    float* kept = m_pass->uniforms.data() + first;
    const auto* values = reinterpret_cast<const float*>(constants.data());
    for (const SoftProgram::Source& uniform : program.uniforms) *kept++ = values[uniform.id];
    return static_cast<uint32_t>(first);
}

// Distributes the last draw to parcels.
void CSoftRenderer::Pack(uint32_t primitives) {
    for (uint32_t first = 0; first < primitives;) {
        if (!m_room) {
            m_pass->parcelStarts.Add(static_cast<uint32_t>(m_pass->slices.Count()));
            m_room = PARCEL_PRIMITIVES;
        }
        const uint32_t count = std::min(primitives - first, m_room);
        m_pass->slices.Add({static_cast<uint32_t>(m_pass->draws.Count() - 1), first, count});
        m_room -= std::min(m_room, count + DRAW_WEIGHT);
        first += count;
    }
}

void CSoftRenderer::Flush() {
    TakeBack();
    if (m_pass->clears.IsEmpty() && m_pass->draws.IsEmpty()) return;
    while (m_begunParcels + m_pass->parcelStarts.Count() > 2 * PARCELS_MAX) {
        m_crew.Wait(m_begun.front().job);
        TakeBack();
    }

    SoftPass& pass = *m_pass;
    pass.parcels.SetCount(pass.parcelStarts.Count());
    m_lastJob = m_crew.Add({
        .preparations = static_cast<uint32_t>(pass.parcels.Count()),
        .prepare =
            [&pass, this](uint32_t parcel, uint32_t member) {
                pass.parcels[parcel] = m_parcels.Take();
                m_members[member].geometry.Prepare(pass, pass.GetSlices(parcel), *pass.parcels[parcel]);
            },
        .tasks = pass.tiles.x * pass.tiles.y,
        .work =
            [&pass, this](uint32_t tile, uint32_t member) {
                for (const SoftClear& clear : pass.clears) ClearTile(pass, tile, clear);
                SoftDrawTile(pass, tile, m_members[member].room);
            },
        .end =
            [&pass, this] {
                for (std::unique_ptr<SoftParcel>& parcel : pass.parcels)
                    m_parcels.GiveBack(std::move(parcel));
                pass.parcels.Clear();
                pass.color.plane.RepeatEdges();
                if (pass.depth.image) pass.depth.plane.RepeatEdges();
            },
    });
    m_begunParcels += pass.parcelStarts.Count();
    m_begun.push_back({std::move(m_pass), m_lastJob});

    m_pass = m_passes.Take();
    m_pass->color = pass.color;
    m_pass->depth = pass.depth;
    m_pass->tiles = pass.tiles;
    m_room = 0;
}

// Releases everything that finished passes point to. Done on the caller's thread, so that the caller's
// reference counts are reliable.
void CSoftRenderer::TakeBack() {
    while (!m_begun.empty() && m_crew.HasEnded(m_begun.front().job)) {
        std::unique_ptr<SoftPass> pass = std::move(m_begun.front().pass);
        m_begun.pop_front();
        m_begunParcels -= pass->parcelStarts.Count();
        // A frame has few large passes. If they were reused, eventually all passes would be as large as the
        // largest.
        if (pass->draws.Count() > SPARE_DRAWS) {
            m_lastLarge = pass->draws.Count();
            continue;
        }
        pass->color = pass->depth = {};
        pass->clears.Clear();
        pass->draws.Clear();
        pass->uniforms.Clear();
        pass->tables.Clear();
        pass->slices.Clear();
        pass->parcelStarts.Clear();
        m_passes.GiveBack(std::move(pass));
    }
}

void CSoftRenderer::Finish() {
    SetTargets({}, {});
    m_crew.Wait(m_lastJob);
    TakeBack();
}

uint64_t CSoftRenderer::AddBefore(uint32_t parts, std::function<void(uint32_t part)> prepare,
                                  std::function<void()> end) {
    return m_lastJob = m_crew.Add(
               {.preparations = parts,
                .prepare = [prepare = std::move(prepare)](uint32_t part, uint32_t) { prepare(part); },
                .tasks = 1,
                .work = [end = std::move(end)](uint32_t, uint32_t) { end(); }});
}

uint64_t CSoftRenderer::AddForRows(uint32_t rows,
                                   std::function<void(uint32_t first, uint32_t end)> function) {
    Flush();
    return m_lastJob = m_crew.Add({.tasks = (rows + BAND_ROWS - 1) / BAND_ROWS,
                                   .work = [rows, function = std::move(function)](uint32_t band, uint32_t) {
                                       function(band * BAND_ROWS, std::min((band + 1) * BAND_ROWS, rows));
                                   }});
}
